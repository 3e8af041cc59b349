#pragma once

#include "VEXKyParticularTeeth.h"
#include "VEXMathSetOfPointsND.h"

/// Finds the places of a comb where its values are extreme or change sides. What is given by pointer stays the
/// caller's.
class VEXKyCombParameters {
public:
  VEXKyCombParameters(VEXMathSetOfPointsND* feet, VEXMathSetOfPointsND* tips, VEXMathSetOfLongs* signs,
                      int state); // VEXKyCombState
  virtual ~VEXKyCombParameters() = default;

  void SetResolution(double resolution) { _resolution = resolution; }
  void SetAbsMaxUserDist(double longest) { _longest = longest; }
  void SetLogMode(int on) { _isLogarithmic = on != 0; }
  void SetSigns(VEXMathSetOfLongs* signs) { _signs = signs; }
  void SetState(int state) { _state = static_cast<unsigned>(state); }
  void SetMinMax(double least, double greatest); // what is below the resolution counts as 0

  /// Adds feet of teeth to five sets: local minima, local maxima, global minima, global maxima, inflections.
  void GetParticulars(VEXMathSetOfPointsND** sets);

private:
  VEXMathSetOfPointsND *_feet, *_tips;
  VEXMathSetOfLongs* _signs;
  unsigned _state;
  double _longest = VEXMathInfinite, _resolution, _least = 0, _greatest = 1;
  bool _isLogarithmic = false;
};
