#pragma once

#include "VEXNotification.h"
#include "VEXVisPropertiesValues.h"

/// Something has happened to an object of the model.
class VEXModelEntityNotification : public VEXClass<VEXModelEntityNotification, VEXNotification> {
public:
  explicit VEXModelEntityNotification(VEXBaseUnknown* object) : _object(object) {}
  VEXBaseUnknown* GetObject() const { return _object; }

private:
  VEXBaseUnknown_var _object;
};

/// The object has changed, seen through one of its interfaces.
class VEXModify : public VEXClass<VEXModify, VEXModelEntityNotification> {
public:
  VEXModify(VEXBaseUnknown* object, const GUID& interfaceId, int = 1) : VEXClass(object), _interfaceId(interfaceId) {}
  virtual VEXModify* Clone() const { return new VEXModify(*this); }
  const GUID& GetInterfaceId() const { return _interfaceId; }

private:
  GUID _interfaceId;
};

/// The object was shown or hidden.
class VEXModifyShowAttribut : public VEXClass<VEXModifyShowAttribut, VEXModify> {
public:
  VEXModifyShowAttribut(VEXBaseUnknown* object, VEXShowAttribut now, VEXShowAttribut before, unsigned = 0)
      : VEXClass(object, VEXBaseUnknown::ClassId()), _now(now), _before(before) {}
  VEXModify* Clone() const override { return new VEXModifyShowAttribut(*this); }
  VEXShowAttribut GetShow() const { return _now; }
  VEXShowAttribut GetFormerShow() const { return _before; }

private:
  VEXShowAttribut _now, _before;
};

/// Colour, opacity or another visual property of the object has changed.
class VEXModifyVisProperties : public VEXClass<VEXModifyVisProperties, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXModifyVisProperties(*this); }
};
