#pragma once

#include "VEXBody.h"
#include "VEXClass.h"
#include "VEXIPHKDirection.h"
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
  /// At a ratio of the length from the reference point, or from the start, to the end of the curve.
  virtual VEXISpecObject_var CreatePointOnCurve(const VEXISpecObject_var& curve, const VEXISpecObject_var& reference,
                                                const VEXIPqxParm_var& ratio, int, int) = 0;
  /// Away from the reference point, or from the middle. Without a surface it is built later.
  virtual VEXISpecObject_var CreatePointOnSurface(const VEXISpecObject_var& surface,
                                                  const VEXISpecObject_var& reference, const VEXIPHKDirection_var&,
                                                  const VEXIPqxParm_var& length) = 0;
  /// Between two distances from the point.
  virtual VEXISpecObject_var CreateLine(const VEXISpecObject_var& point, const VEXISpecObject_var& direction,
                                        const VEXIPqxParm_var& start, const VEXIPqxParm_var& end, int,
                                        const VEXISpecObject_var& support) = 0;
  virtual VEXISpecObject_var CreateDatum(VEXBody*) = 0;
  virtual VEXISpecObject_var CreateDatum(VEXGeometry* cloud) = 0;
  virtual VEXIPHKExtractSolide* CreateExtract(const VEXISpecObject_var& bRepFeature,
                                              VEXIPHKExtractSolidePropag) = 0; // with a reference
};
using VEXIPHKFactory_var = VEXVar<VEXIPHKFactory>;
