#pragma once

#include "VEXDlgSlider.h"

/// Numbers as in TypeOfUnit; only lengths change the values.
enum TypeOfUnity : int { NoUnity = 0, LengthUnity = 1, AngleUnity = 2 };

/// A slider whose lengths are millimetres for the program and metres for the host.
class VEXKyDlgSlider : public VEXDlgSlider {
public:
  VEXKyDlgSlider(VEXDialog* parent, const VEXString& name, std::uint64_t style, TypeOfUnity);

  void SetTypeOfUnit(TypeOfUnity);
  float SetCurrentValue(float value, int notify); // answers the host's value
  float GetCurrentValue() const;
  void SetRange(float minimum, float maximum, int steps);
  void SetRange(float minimum, float maximum, float steps); // converted as well, then cut to a whole number
  void GetRange(float& minimum, float& maximum, int& steps) const;

private:
  double ConvertFromCurrentUnitToModel(double) const;
  double ConvertFromModelToCurrentUnit(double) const;

  TypeOfUnity _kind;
};
