#pragma once

#include <vector>

#include "VEX4x4Matrix.h"
#include "VEXNotification.h"
#include "VEXString.h"
#include "VEXVisPropertiesValues.h"

class VEXPathElement;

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
  VEXModify(VEXBaseUnknown* object, const GUID&, int = 1) : VEXClass(object) {}
  virtual VEXModify* Clone() const { return new VEXModify(*this); }
};

/// The object was shown or hidden.
class VEXModifyShowAttribut : public VEXClass<VEXModifyShowAttribut, VEXModify> {
public:
  VEXModifyShowAttribut(VEXBaseUnknown* object, VEXShowAttribut now, VEXShowAttribut, unsigned = 0)
      : VEXClass(object, VEXBaseUnknown::ClassId()), _now(now) {}
  VEXModify* Clone() const override { return new VEXModifyShowAttribut(*this); }
  VEXShowAttribut GetShow() const { return _now; }

private:
  VEXShowAttribut _now;
};

/// The object is to be shown anew.
class VEXModifyUpdate : public VEXClass<VEXModifyUpdate, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXModifyUpdate(*this); }
};

enum VEXVisuModeType { VEXVisuModeOn = 1, VEXVisuModeOff = 2 };

/// A way of showing the object is switched.
class VEXModifyVisuMode : public VEXClass<VEXModifyVisuMode, VEXModify> {
public:
  VEXModifyVisuMode(VEXBaseUnknown* object, const char* mode, VEXVisuModeType type, VEXPathElement* path)
      : VEXClass(object, VEXBaseUnknown::ClassId()), _mode(mode), _type(type), _path(path) {}
  VEXModify* Clone() const override { return new VEXModifyVisuMode(*this); }
  const char* GetMode() const { return _mode.ConvertToChar(); }
  VEXVisuModeType GetType() const { return _type; }
  VEXPathElement* GetPath() const { return _path; } // read during the event only

private:
  VEXString _mode;
  VEXVisuModeType _type;
  VEXPathElement* _path;
};

/// The object is shown elsewhere.
class VEXModifyMatrix : public VEXClass<VEXModifyMatrix, VEXModify> {
public:
  VEXModifyMatrix(VEXBaseUnknown* object, const VEX4x4Matrix& matrix)
      : VEXClass(object, VEXBaseUnknown::ClassId()), _matrix(matrix) {}
  VEXModify* Clone() const override { return new VEXModifyMatrix(*this); }
  const VEX4x4Matrix& GetMatrix() const { return _matrix; }

private:
  VEX4x4Matrix _matrix;
};

/// Colour, opacity or another visual property of the object has changed.
class VEXModifyVisProperties : public VEXClass<VEXModifyVisProperties, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXModifyVisProperties(*this); }
};

/// Several events at once. It owns none of them.
class VEXSOVisuEvents : public VEXClass<VEXSOVisuEvents, VEXNotification> {
public:
  void Add(VEXModelEntityNotification* event) {
    if (event)
      _events.push_back(event);
  }
  int GetSize() const { return static_cast<int>(_events.size()); }
  VEXModelEntityNotification* GetEvent(int i) const { // from 0
    return i >= 0 && i < GetSize() ? _events[static_cast<std::size_t>(i)] : nullptr;
  }

private:
  std::vector<VEXModelEntityNotification*> _events;
};
