/*
 * Builds a checker that compares two surfaces along the merged curve of a pair. The pair must
 * already hold that curve with its end points, and both surfaces, or the result is null. Before
 * the checker is created, the limits of the faces are gathered and the sign of each side is
 * settled, since both are handed over as arguments.
 */
#include "VEXKyBorderChecker.h"

#include "VEXXHContext.h"

std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces>
VEXKyCreateBorderChecker(const VEXKyPairOfCurves& pair, VEXCurve* on1, VEXCurve* on2, short into2,
                         VEXSoftwareConfiguration* configuration, bool needsLimits) {
  VEXEdgeCurve* merged = nullptr;
  VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
  pair.GetMergedCurve(merged);
  pair.GetVerticesPointsOnEdgeCurve(start, end);
  VEXGeoFactory* factory = merged ? merged->GetContainer() : nullptr;
  if (!factory || !start || !end || !pair.GetSurface1() || !pair.GetSurface2())
    return nullptr;
  VEXEdge* edges[2];
  VEXFace* faces[2];
  pair.GetEdgeAndFace1(edges[0], faces[0]);
  pair.GetEdgeAndFace2(edges[1], faces[1]);
  VEXSurLimits limits[2];
  if (faces[0] && faces[1])
    VEXXHContext::Run([&] { faces[0]->GetLimits(limits[0]), faces[1]->GetLimits(limits[1]); });
  // Without this demand, limits that could not be had are no reason to refuse: they go to the
  // checker as null.
  if (needsLimits && (limits[0].GetStatus() != 0 || limits[1].GetStatus() != 0))
    return nullptr;
  const auto given = [](const VEXSurLimits& of) { return of.GetStatus() == 0 ? &of : nullptr; };
  short into1 = 1;
  pair.GetOrientationMat1(into1);
  // Without a curve on its surface a side is followed along the merged curve, which may run against its own.
  auto *border1 = dynamic_cast<VEXPCurve*>(on1), *border2 = dynamic_cast<VEXPCurve*>(on2);
  // If into1 is 1 and the pair's first curve runs against the merged one, -1 is passed; with a
  // curve on the surface the sign stays.
  if (!border1 && merged->GetRelativeOrientation(pair.GetCurve1()) < 0)
    into1 = static_cast<short>(-into1);
  if (!border2 && merged->GetRelativeOrientation(pair.GetCurve2()) < 0)
    into2 = static_cast<short>(-into2);
  return std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces>(
      VEXCreateConnectChecker(factory, configuration, merged, pair.GetSurface1(), pair.GetSurface2(), given(limits[0]),
                              given(limits[1]), nullptr, nullptr, start, end, border1, border2, into1, into2, 1, 1));
}
