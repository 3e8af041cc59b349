#pragma once

#include <cmath>
#include <vector>

#include "VEXMathConstant.h"

/// The values of a comb: the lengths of its teeth with their signs.
struct VEXKyCombValues {
  std::vector<double> lengths;
  std::vector<int> signs; // 0 leaves a tooth out; they count when there are as many as teeth
  double least = 0, greatest = 1;
  double longest = VEXMathInfinite; // longer teeth are left out
  double resolution = 0;            // what is below is small
  bool smallIsNothing = false;
  bool isClosed = false; // the last tooth is the first one again

  /// Also when it was measured between two points, whose coordinates are rounded at that distance.
  static bool IsInfinite(double value) { return std::abs(value) > VEXMathInfinite * (1 - 1e-9); }
  int GetSign(int tooth) const { return signs.size() == lengths.size() ? signs[tooth] : 1; }
  bool IsLeftOut(int tooth) const { return GetSign(tooth) == 0 || lengths[tooth] > longest; }
  double Round(double value) const { return smallIsNothing && std::abs(value) < resolution ? 0 : value; }
  double GetValue(int tooth) const { return Round(lengths[tooth]) * GetSign(tooth); }
};

enum VEXKyParticularKind {
  VEXKyLocalMinimum,
  VEXKyLocalMaximum,
  VEXKyGlobalMinimum,
  VEXKyGlobalMaximum,
  VEXKyInflection,
  VEXKyOnlyValue // all teeth are equal
};
struct VEXKyParticularTooth {
  int tooth;
  VEXKyParticularKind kind;
};

/// The teeth that stand out. Teeth left out are nobody's neighbours; of equal neighbours the last one stands for all.
/// An inflection is a tooth without value or sign between two of opposite signs.
std::vector<VEXKyParticularTooth> VEXKyFindParticularTeeth(const VEXKyCombValues&);
