#pragma once

#include "VEXCldCell.h"
#include "VEXMathPlane.h"

/// A line of measured points, in order.
class VEXCldScan : public VEXClass<VEXCldScan, VEXCldCell> {
public:
  static constexpr unsigned TypeCode = 0x0D212005;
  void AddPoint(float x, float y, float z) {
    _xyz.insert(_xyz.end(), {x, y, z});
    Change();
  }
  void Invert();                                            // the last point becomes the first
  void AttachPlane(VEXMathPlane* plane) { _plane = plane; } // the caller's, kept as a pointer
  VEXMathPlane* GetPlane() const { return _plane; }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  VEXMathPlane* _plane = nullptr;
};
using VEXCldScan_var = VEXVar<VEXCldScan>;
