#pragma once

#include "VEXDlgControl.h"

class VEXDlgSlider : public VEXClass<VEXDlgSlider, VEXDlgControl> {
public:
  using VEXClass::VEXClass;

  void SetRange(float minimum, float maximum, int steps); // 0 steps: continuous
  void GetRange(float& minimum, float& maximum, int& steps) const;
  float SetCurrentValue(float, int notify); // answers what it has become
  float GetCurrentValue() const { return _value; }
  void SetPrecision(int decimals, int redisplay) { _decimals = decimals; } // at most so many

  VEXNotification* GetSliderDragNotification() { return Event<VEXDlgSliderDragNotification>(); }
  VEXNotification* GetSliderModifyNotification() { return Event<VEXDlgSliderModifyNotification>(); }

  bool UserDrag(float value, int moves); // in equal moves to the step nearest to the value, and released there

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

private:
  float Snap(float) const;

  float _value = 0, _minimum = 0, _maximum = 100;
  int _steps = 0, _decimals = 6;
};
