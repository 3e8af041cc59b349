/*
 * Interface for making features in a part, which is an extension of the part container, so callers
 * query the container for it. Points and directions come from parameters, planes from plain
 * geometry.
 */
#pragma once

#include "VEXBody.h"
#include "VEXClass.h"
#include "VEXIPHKExtractSolide.h"
#include "VEXIPqxParm.h"
#include "VEXISpecObject.h"
#include "VEXMathPlane.h"

/// Makes built features; null parameters count as 0.
class VEXIPHKFactory : public VEXClass<VEXIPHKFactory, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var CreatePoint(const VEXIPqxParm_var& x, const VEXIPqxParm_var& y,
                                         const VEXIPqxParm_var& z) = 0;
  virtual VEXISpecObject_var CreateDirection(const VEXIPqxParm_var& x, const VEXIPqxParm_var& y,
                                             const VEXIPqxParm_var& z) = 0;
  virtual VEXISpecObject_var CreatePlane(const VEXMathPoint& origin, const VEXMathDirection& first,
                                         const VEXMathDirection& second) = 0;
  // The body becomes the result as it stands, with no inputs to follow, and its dimension decides
  // the name of the feature.
  virtual VEXISpecObject_var CreateDatum(VEXBody*) = 0;
  virtual VEXISpecObject_var CreateDatum(VEXGeometry* cloud) = 0;
  // The feature is handed over before its first update, so the caller still has to build it.
  virtual VEXIPHKExtractSolide* CreateExtract(const VEXISpecObject_var& bRepFeature,
                                              VEXIPHKExtractSolidePropag) = 0; // with a reference
};
using VEXIPHKFactory_var = VEXVar<VEXIPHKFactory>;
