/*
 * Keeps two curves with the limits of the part they share, and builds on request one merged edge
 * curve for that part. A new side takes its curve's present limits; the setters may narrow them
 * later, and UpdateMergedCurve searches between whatever is then stored. A tolerance must have
 * been set through SetNeighborsTolerance before that. The pair holds plain pointers to the merged
 * curve and its points, so copies share them and only one copy may call RemoveMergedCurve.
 */
#include "VEXKyPairOfCurves.h"

#include <algorithm>
#include <memory>

#include "VEXKyBorderOrientation.h"
#include "VEXTemporary.h"
#include "VEXTryConfusionCrvCrv.h"
#include "VEXXHContext.h"

VEXKyPairOfCurves::VEXKyPairOfCurves(VEXCurve* curve1, VEXCurve* curve2) : _sides{Side(curve1), Side(curve2)} {}

VEXKyPairOfCurves::Side::Side(VEXCurve* curve) : curve(curve) {
  VEXCrvLimits limits;
  if (curve)
    curve->GetLimits(limits);
  // With any other status, start and end stay default-constructed.
  if (limits.GetStatus() == 0)
    limits.GetExtremities(start, end);
}

void VEXKyPairOfCurves::Side::SetEdgeAndFace(VEXEdge* newEdge, VEXFace* newFace) {
  edge = newEdge;
  face = newFace;
  const bool isBorder = edge && face;
  // Without both edge and face the two orientations fall back to 1, which also undoes an earlier
  // SetOrientationMat2.
  material =
      isBorder ? VEXKyGetOrientationOfBorder(edge, face, curve, VEXKyGetSideOfBorder(edge, face, curve)) : short(1);
  faceOnSurface = isBorder ? VEXKyGetOrientationOnSurface(face) : short(1);
}

bool VEXKyPairOfCurves::Side::IsSameAs(const Side& other) const {
  // Limits are compared with their direction: the same stretch taken from end to start is a
  // different side. Surface, edge, face and tolerance do not count.
  return curve == other.curve && start == other.start && end == other.end;
}

int VEXKyPairOfCurves::IsEqualTo(const VEXKyPairOfCurves* other) const {
  // Checking the other pair is enough: a null curve on this side cannot match a curve that is not
  // null.
  if (!other || !other->GetCurve1() || !other->GetCurve2())
    return 0;
  const Side(&others)[2] = other->_sides;
  return (_sides[0].IsSameAs(others[0]) && _sides[1].IsSameAs(others[1])) ||
         (_sides[0].IsSameAs(others[1]) && _sides[1].IsSameAs(others[0]));
}

// The merged curve

namespace {

/// What two curves have in common. It leaves the factory unless it is kept, the points before the curve.
struct Common {
  VEXTemporary<VEXEdgeCurve> curve;
  VEXTemporary<VEXPointOnEdgeCurve> start, end;

  /// From low to high on one of the curves; beyond its end where it is closed and the part runs on over that.
  std::pair<double, double> GetRangeOn(const VEXCurve* member) const {
    VEXCrvLimits limits;
    curve->GetMemberLimits(member, limits);
    return {limits.GetLow().GetParam(), limits.GetHigh().GetParam()};
  }
};

std::unique_ptr<Common> FindCommon(VEXGeoFactory* factory, VEXCurve* first, const VEXCrvLimits& limitsOfFirst,
                                   VEXCurve* second, const VEXCrvLimits& limitsOfSecond, double tolerance) {
  std::unique_ptr<Common> common;
  VEXXHContext::Run([&] {
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    const std::unique_ptr<VEXTryConfusionCrvCrv> test(
        VEXCreateTryConfusionCrvCrv(factory, configuration, first, limitsOfFirst, second, limitsOfSecond, tolerance));
    test->SetStableRefCurve(1);
    VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
    // The results go into temporaries at once, so whatever the caller does not keep is removed
    // again. No curve leaves the result null, which means nothing in common.
    if (VEXEdgeCurve* curve = test->GetEdgeCurve(start, end))
      common.reset(new Common{VEXTemporary(curve), VEXTemporary(start), VEXTemporary(end)});
  });
  return common;
}

/// Whether a part of a curve covers another. One that lies over the seam of a closed curve may be counted on from
/// either end of that.
bool Covers(const std::pair<double, double>& part, const std::pair<double, double>& other, double turn,
            double tolerance) {
  // With a turn of 10, the part 8 to 12 covers 0 to 1: not as it stands, but shifted by 10 the
  // other is 10 to 11. A part as long as the whole turn covers anything, wherever it starts.
  const auto covers = [&](double shift) {
    return part.first <= other.first + shift + tolerance && part.second >= other.second + shift - tolerance;
  };
  return covers(0) || covers(turn) || covers(-turn) || part.second - part.first >= turn - tolerance;
}

/// The shorter one of what either curve finds; null when they only overlap.
std::unique_ptr<Common> Choose(std::unique_ptr<Common> ofFirst, std::unique_ptr<Common> ofSecond, const VEXCurve* first,
                               const VEXCrvLimits& limits, short level, double tolerance) {
  if (!ofFirst || !ofSecond)
    return nullptr;
  // Both parts are measured on the first curve, as parameters of different curves could not be
  // compared.
  const auto part = ofFirst->GetRangeOn(first), other = ofSecond->GetRangeOn(first);
  const double turn = std::abs(limits.GetHigh().GetParam() - limits.GetLow().GetParam());
  // If the first finds 2 to 8 and the second 3 to 7, this test fails and the next one picks the
  // second. If each covers the other, the first wins.
  if (Covers(other, part, turn, tolerance))
    return ofFirst;
  return level == 1 || Covers(part, other, turn, tolerance) ? std::move(ofSecond) : nullptr;
}

} // namespace

int VEXKyPairOfCurves::UpdateMergedCurve(short level) {
  // Cleared before any return, so a failed call leaves null pointers and not the previous result.
  _merged = nullptr;
  _ends[0] = _ends[1] = nullptr;
  const Side &first = _sides[0], &second = _sides[1];
  VEXGeoFactory* factory = first.curve ? first.curve->GetContainer() : nullptr;
  // SetMergedCurve stores a tolerance too, but does not raise this flag.
  if (!_isToleranceSet || !factory || !second.curve)
    return 0;
  const VEXCrvLimits limits(first.start, first.end), limitsOfSecond(second.start, second.end);
  auto common = FindCommon(factory, first.curve, limits, second.curve, limitsOfSecond, _tolerance);
  if (level < 2)
    common =
        Choose(std::move(common), FindCommon(factory, second.curve, limitsOfSecond, first.curve, limits, _tolerance),
               first.curve, limits, level, factory->GetToleranceObject().GetParametricTolerance());
  if (!common)
    return 0;
  // Keep takes the objects out of their temporaries; otherwise they would be removed when common
  // goes.
  _merged = common->curve.Keep();
  _ends[0] = common->start.Keep();
  _ends[1] = common->end.Keep();
  return 1;
}

void VEXKyPairOfCurves::RemoveMergedCurve() {
  // Each temporary dies at the end of its statement, so the points are gone before the curve, and
  // the exchange leaves no pointer to them behind.
  for (VEXPointOnEdgeCurve*& end : _ends)
    VEXTemporary(std::exchange(end, nullptr));
  VEXTemporary(std::exchange(_merged, nullptr));
}
