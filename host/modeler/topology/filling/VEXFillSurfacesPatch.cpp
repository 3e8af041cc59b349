/*
 * Turns one, two or four sides of a contour into the four borders of a single patch; any other
 * number gives a null surface. The borders refer to the sides, which must outlive them.
 */
#include "VEXFillSurfaces.h"

VEXPatchSide VEXFillSide::AsPatchSide(double from, double to) const {
  const auto at = [from, to](double t) { return from + t * (to - from); };
  VEXPatchSide part{[this, at](double t) { return GetPoint(at(t)); },
                    [this, at, to, from](double t) { return way.GetDerivative(at(t)) * (to - from); }, nullptr};
  if (isTangent)
    part.inwards = [this, at](double t) { return way.Leave(at(t)).away; };
  // Joints at the ends are left out; one at 0.75 in the part from 0.5 to 1 comes to 0.5.
  for (const double joint : way.GetJoints())
    if (joint > from && joint < to)
      part.joints.push_back((joint - from) / (to - from));
  return part;
}

Handle(Geom_BSplineSurface)
    VEXFillWithPatch(const VEXFillSides& sides, const VEXMathPoint* through, double tolerance, bool mayLackNormals) {
  const std::size_t n = sides.size();
  if (n != 4 && n != 2 && n != 1)
    return {};
  VEXPatchSide borders[4];
  // Two sides are halved, one is quartered: with n = 2, border 3 is sides[1] from 0.5 to 1.
  const std::size_t parts = 4 / n;
  for (std::size_t i = 0; i < 4; ++i) {
    const double from = static_cast<double>(i % parts), number = static_cast<double>(parts);
    borders[i] = sides[i / parts].AsPatchSide(from / number, (from + 1) / number);
    borders[i].isByLength = n != 4;
  }
  return VEXMakePatch(borders, through, tolerance, mayLackNormals);
}
