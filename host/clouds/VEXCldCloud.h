#pragma once

#include "VEXCldCell.h"

/// Measured points in no order.
class VEXCldCloud : public VEXClass<VEXCldCloud, VEXCldCell> {
public:
  static constexpr unsigned TypeCode = 0x0D211005;
  void SetPoints(int number, const float* xyz) { // in place of what it had
    _xyz.assign(xyz, xyz + 3 * static_cast<std::size_t>(number));
    Change();
  }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
};
using VEXCldCloud_var = VEXVar<VEXCldCloud>;
