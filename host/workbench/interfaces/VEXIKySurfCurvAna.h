#pragma once

#include "VEXClass.h"
#include "VEXMathDirection.h"
#include "VEXMathPoint.h"

/// An analysis that colours surfaces by their curvature. It hears the extremes after each face.
class VEXIKySurfCurvAna : public VEXClass<VEXIKySurfCurvAna, VEXBaseUnknown> {
public:
  virtual HRESULT SetSignedExtremeValues(double largestNegative, double smallestNegative, double smallestPositive,
                                         double largestPositive) = 0;
  /// Values, places, normals, then the two principal curvatures, each at the minimum and at the maximum.
  virtual HRESULT SetMinMaxLocations(double& minimum, double& maximum, VEXMathPoint& lowest, VEXMathPoint& highest,
                                     VEXMathDirection& normalOfLowest, VEXMathDirection& normalOfHighest,
                                     double* firstCurvatures, double* secondCurvatures) = 0;
};
using VEXIKySurfCurvAna_var = VEXVar<VEXIKySurfCurvAna>;
