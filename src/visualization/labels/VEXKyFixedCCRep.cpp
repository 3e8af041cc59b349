/*
 * Turns up to three values into arrows with their text, kept by index. Modify drops the former
 * arrows, builds one for each value that is not below the resolution and fits the bounding element
 * around the points. DrawShading goes through them backwards, so the distance is drawn last.
 */
#include "VEXKyFixedCCRep.h"

#include "VEXError.h"
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyUnitServices.h"

namespace {

constexpr int arrowLength = 5; // millimetres

double GetSmallestShown() {
  const auto part = GetCurrentGeoFactory();
  const VEXTolerance& tolerance = part ? part->GetToleranceObject() : VEXGetDefaultTolerance();
  // Modify has already dropped its arrows when this throws, so the rep is then left without them.
  if (tolerance.IsErroneous())
    throw VEXToleranceError("The tolerances of the part cannot be trusted.");
  return tolerance.GetResolution();
}

VEXUnicodeString Write(int index, double value) {
  VEXUnicodeString text;
  // The index chooses the unit. A percentage is rounded to two decimals: 12.346 becomes
  // floor(1235.1) / 100 = 12.35.
  if (index == 0)
    GetLengthInCurrentUnit(value, text, VEXKyWithUnitSuffix);
  else if (index == 1)
    GetAngleInCurrentUnit(value, text, VEXKyWithUnitSuffix);
  else
    text.BuildFromNum(std::floor((value + 0.005) * 100) / 100, "%g%%");
  return text;
}

} // namespace

void VEXKyFixedCCRep::Modify(const double* values, const VEXMathPoint* points, const VEXMathDirection* directions,
                             short lastIndex) {
  for (auto& arrow : _arrows)
    arrow.reset();
  const int n = std::min<int>(lastIndex + 1, _arrows.size());
  if (!values || !points || !directions || n < 1)
    return;
  const double smallest = GetSmallestShown();
  VEXMathVector sum;
  for (int i = 0; i < n; ++i) {
    // Added before the test below, so the point of a value too small to show still counts for the
    // centre.
    sum += points[i] - points[0];
    if (std::abs(values[i]) < smallest)
      continue;
    const VEXMathDirection way = i == 1 ? -directions[i] : directions[i];
    _arrows[i].reset(
        new VEXKyFixedArrowGP(VEXMathPointf(points[i]), VEXMathDirectionf(way), arrowLength, arrowLength, 0, 1, 1, 0));
    _arrows[i]->AssociateText(Write(i, values[i]), 1);
  }
  // Points at x = 0, 0 and 6 give the centre 2 and the farthest distance 4, thus a radius of 1.25
  // * 4 = 5.
  const VEXMathPoint centre = points[0] + sum / n;
  double farthest = 0;
  for (int i = 0; i < n; ++i)
    farthest = std::max(farthest, centre.DistanceTo(points[i]));
  SetBoundingElement({VEXMathPointf(centre), static_cast<float>(1.25 * farthest), arrowLength + 30});
}

void VEXKyFixedCCRep::DrawShading(VEXRender& render, int) {
  if (IsSeenBy(render))
    for (auto arrow = _arrows.rbegin(); arrow != _arrows.rend(); ++arrow)
      render.DrawPrimitive(arrow->get());
}
