#pragma once

#include "VEXGeoFactory.h"
#include "VEXPartContainer.h"

/// The document of a part: its features and its geometry, gone with the last reference.
class VEXDocument : public VEXClass<VEXDocument, VEXBaseUnknown> {
public:
  static VEXDocument* CreatePart(const VEXUnicodeString& name);
  ~VEXDocument() override;

  VEXISpecObject_var GetPart() const { return VEXISpecObject_var(_container->GetPart()); }
  VEXGeoFactory* GetGeoFactory() const { return _factory; } // no reference added
  VEXPartContainer* GetPartContainer() const { return _container; }

private:
  VEXDocument();
  VEXGeoFactory_var _factory;
  VEXPartContainer_var _container;
};
using VEXDocument_var = VEXVar<VEXDocument>;
