/*
 * Turns packed triples of coordinates into one body: the corners go into a temporary curve, and an
 * edge operator makes the result from it.
 */
#include "VEXCldTopServices.h"

#include "VEXTemporary.h"
#include "VEXTopCreation.h"

VEXBody* VEXCldTopServices::CreatePolyline(VEXGeoFactory* factory, const int& number, const double* xyz,
                                           const unsigned char&) {
  std::vector<VEXMathPoint> corners;
  // Only a repeat of the corner just before is dropped: A, A, B, A leaves A, B, A, so a closed
  // outline keeps its last point.
  for (int i = 0; i < number; ++i)
    if (const VEXMathPoint point(xyz + 3 * i); corners.empty() || corners.back() != point)
      corners.push_back(point);
  const int n = static_cast<int>(corners.size());
  if (!factory || n < 2)
    return nullptr;
  const VEXTemporary<VEXNurbsCurve> curve(factory->CreateNurbsCurve({1, 0, n - 1}, 0, {n, corners.data()}, nullptr), 1);
  VEXEdgeOperator edge(factory, nullptr, curve);
  edge.Run();
  return edge.GetResult();
}
