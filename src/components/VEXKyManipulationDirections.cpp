/*
 * Vector arithmetic for dragging a point along given directions: which of them the mouse follows,
 * whether they share one plane, and where a free position lands when it is held to them.
 * CorrectPosition tries GetPlane first and turns to the single lines when that fails.
 */
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyTangentPlane.h"

HRESULT GetTranslationDirection(const VEXMathPlane& plane, const VEXMathPoint& current, float ratio,
                                const VEXMathPoint& previous, const VEXMathVector* directions, short count,
                                short& index) {
  const auto map = [&](const VEXMathVector& v) {
    return VEXMathVector2D(v * plane.GetFirstDirection(), ratio * (v * plane.GetSecondDirection()));
  };
  const VEXMathDirection2D motion = map(current - previous); // without one to the right
  short best = -1;
  // Starting at 0 rules out directions across the motion or against it; of equals the first wins.
  // With the motion (1, 0), a direction seen as (3, 4) scores 0.6 and one seen as (2, 0) scores 1.
  double along = 0;
  for (short i = 0; directions && i < count; ++i) {
    const VEXMathVector2D seen = map(directions[i]);
    const double length = seen.Norm();
    // A direction seen from its end has no length to divide by, so it is skipped.
    if (length > VEXGetDefaultTolerance().GetSmallLength() && motion * seen / length > along) {
      along = motion * seen / length;
      best = i;
    }
  }
  if (best < 0)
    return E_FAIL;
  index = best;
  return S_OK;
}

HRESULT GetPlane(const VEXMathPoint& origin, const VEXMathVector* directions, short count, VEXMathPlane& plane) {
  if (!directions || !GetCurrentGeoFactory())
    return E_FAIL;
  VEXMathVector normal;
  // The first usable cross product sets the normal, and later ones must be parallel to it. So x, y
  // and x + y share a plane, but x, y and z don't.
  for (short i = 1; i < count; ++i) {
    if (!VEXKyHavePlane(directions[0], directions[i]))
      continue; // it runs along the first one, so it lies in any plane of that
    const VEXMathVector across = directions[0] ^ directions[i];
    if (normal == VEXMathVector())
      normal = across;
    else if (!across.IsParallel(normal))
      return E_FAIL;
  }
  if (normal == VEXMathVector())
    return E_FAIL;
  plane = VEXMathPlane(origin, VEXMathDirection(normal));
  return S_OK;
}

HRESULT CorrectPosition(const VEXMathPoint& point, const VEXMathPoint& origin, const VEXMathVector* directions,
                        short count, VEXMathPoint& corrected) {
  if (VEXMathPlane plane; SUCCEEDED(GetPlane(origin, directions, count, plane))) {
    corrected = plane.Project(point);
    return S_OK;
  }
  if (!directions || count <= 0)
    return E_FAIL;
  // Without a common plane each line gets its own foot. Along x, y and z from the origin, (5, 1,
  // 0) has the feet (5, 0, 0), (0, 1, 0) and (0, 0, 0); the first is nearest.
  std::vector<VEXMathPoint> feet;
  for (short i = 0; i < count; ++i)
    feet.push_back(VEXMathLine::WithStep(origin, directions[i]).Project(point));
  int nearest = 0;
  point.DistanceTo(feet.data(), count, nearest);
  corrected = feet[static_cast<std::size_t>(nearest)];
  return S_OK;
}
