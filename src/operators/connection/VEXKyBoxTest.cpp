/*
 * Rules out pairs of shapes that lie too far apart, by comparing their bounding boxes only. The
 * list version asks the pair version about one pair after another until one answers yes, so an
 * empty list meets nothing.
 */
#include "VEXKyBoxTest.h"

#include <algorithm>

#include "VEXXHContext.h"

namespace {

VEXMathBox GetBox(const VEXGeometry* shape) {
  VEXMathBox box;
  if (!shape || !VEXXHContext::Run([&] { shape->GetBoundingBox(box); }))
    return {};
  return box;
}

double GetMargin(const VEXMathBox& box) {
  const VEXMathVector size = box.GetHigh() - box.GetLow();
  return 0.03 * std::max({size.x, size.y, size.z});
}

} // namespace

bool VEXKyMayMeet(const VEXGeometry* shape, const VEXGeometry* other, double widening) {
  VEXMathBox box = GetBox(shape);
  const VEXMathBox otherBox = GetBox(other);
  if (box.IsEmpty() || otherBox.IsEmpty())
    return false;
  const VEXMathVector wider(widening, widening, widening);
  box.SetExtremities(box.GetLow() - wider, box.GetHigh() + wider);
  // The first box is measured after widening: a side of 10 widened by 1 is 12 long and gives a
  // margin of 0.36.
  return box.IsIntersecting(otherBox, std::max(GetMargin(box), GetMargin(otherBox)));
}

bool VEXKyMayMeet(const VEXListPtrVEXCell& some, const VEXListPtrVEXCell& others, double widening) {
  return std::any_of(some.begin(), some.end(), [&](const VEXCell* one) {
    return std::any_of(others.begin(), others.end(),
                       [&](const VEXCell* other) { return VEXKyMayMeet(one, other, widening); });
  });
}
