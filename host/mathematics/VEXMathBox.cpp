/*
 * Grows a box around points and other boxes, and tests two boxes for overlap axis by axis.
 */
#include "VEXMathBox.h"

void VEXMathBox::SetExtremities(const VEXMathPoint& low, const VEXMathPoint& high) {
  // Drops the old extent; the two additions then sort each coordinate, so the corners may come in
  // any order.
  _empty = true;
  Add(low);
  Add(high);
}

void VEXMathBox::Add(const VEXMathPoint& p) {
  // The first point replaces both corners, else the initial origin would stay inside.
  if (std::exchange(_empty, false)) {
    _low = _high = p;
    return;
  }
  _low = {std::min(_low.x, p.x), std::min(_low.y, p.y), std::min(_low.z, p.z)};
  _high = {std::max(_high.x, p.x), std::max(_high.y, p.y), std::max(_high.z, p.z)};
}

void VEXMathBox::Add(const VEXMathBox& other) {
  if (other._empty)
    return;
  Add(other._low);
  Add(other._high);
}

int VEXMathBox::IsIntersecting(const VEXMathBox& other, double margin) const {
  const auto meet = [margin](double low1, double high1, double low2, double high2) {
    return low1 <= high2 + margin && low2 <= high1 + margin;
  };
  return !_empty && !other._empty && meet(_low.x, _high.x, other._low.x, other._high.x) &&
         meet(_low.y, _high.y, other._low.y, other._high.y) && meet(_low.z, _high.z, other._low.z, other._high.z);
}
