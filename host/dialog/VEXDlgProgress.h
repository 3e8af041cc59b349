/*
 * Declares a bar whose size is set from outside instead of following from a caption. Set the range
 * before stepping, as SetRange puts the position back to the start.
 */
#pragma once

#include "VEXDlgControl.h"

/// A bar that grows step by step.
class VEXDlgProgress : public VEXClass<VEXDlgProgress, VEXDlgControl> {
public:
  using VEXClass::VEXClass;

  void SetRectDimensions(int x, int y, int width, int height) { _width = width, _height = height; }
  void SetRange(int first, int last);
  void SetStep(int step) { _step = step; }
  void StepIt();
  int GetPosition() const { return _position; } // it stops at the end

  void GetSize(int& width, int& height) const override { width = _width, height = _height; }
  void WriteSvg(std::ostream&) const override;

private:
  // With these defaults ten steps fill the bar.
  int _width = 200, _height = 20, _first = 0, _last = 100, _step = 10, _position = 0;
};
