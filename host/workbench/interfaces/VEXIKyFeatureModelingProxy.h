/*
 * Declares the calls that write NURBS geometry into a feature. A surface takes a knot vector for
 * each of its two directions and a curve only one, while both take their points as a grid.
 */
#pragma once

#include "VEXClass.h"

class VEXKnotVector;
class VEXMathGridOfPoints;

/// A feature that takes NURBS geometry written into it.
class VEXIKyFeatureModelingProxy : public VEXClass<VEXIKyFeatureModelingProxy, VEXBaseUnknown> {
public:
  virtual HRESULT SetSurface(int, const VEXMathGridOfPoints&, const VEXKnotVector* u, const VEXKnotVector* v,
                             int rational, const double* weights) = 0;
  virtual HRESULT SetCurve(int, const VEXMathGridOfPoints&, const VEXKnotVector*, int rational,
                           const double* weights) = 0;
};
using VEXIKyFeatureModelingProxy_var = VEXVar<VEXIKyFeatureModelingProxy>;
