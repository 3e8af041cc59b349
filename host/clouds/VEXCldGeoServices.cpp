/*
 * Compares each scan with the one before it and inverts it if the two run against each other.
 * Closed scans are compared by the axis they turn about, since their start and end nearly meet; if
 * either is open, the ways from start to end decide.
 */
#include "VEXCldGeoServices.h"

#include "VEXMathPoint.h"

namespace {

/// The way of a scan: from its start to its end, and the axis that it runs round.
struct Way {
  VEXMathVector along, around;
  double size = 0;

  explicit Way(const VEXCldScan& scan) {
    const VEXCldGenEntity::Run xyz = scan.GetRuns().front();
    const auto point = [&](std::size_t i) { return VEXMathPoint(xyz[i], xyz[i + 1], xyz[i + 2]); };
    // With fewer than two points both vectors stay zero, the product is 0 and nothing is turned.
    if (xyz.size() < 6)
      return;
    along = point(xyz.size() - 3) - point(0);
    for (std::size_t i = 3; i + 3 < xyz.size(); i += 3) {
      // The sum over the fan of triangles from the first point changes its sign with the direction
      // of the scan.
      around += (point(i) - point(0)) ^ (point(i + 3) - point(0));
      size = std::max(size, point(i).DistanceTo(point(0)));
    }
  }
  bool IsClosed() const { return along.Norm() < 0.1 * size; }
};

} // namespace

void VEXCldGeoServices::ScansOrientation(VEXCldSetOfScans*& set) {
  if (!set)
    return;
  const VEXCldScan* before = nullptr;
  for (VEXCldScan* scan : set->GetScans()) {
    if (before) {
      // Read after the scan before has been turned, so one turn carries on down the set.
      const Way one(*before), next(*scan);
      const bool isRound = one.IsClosed() && next.IsClosed();
      if ((isRound ? one.around * next.around : one.along * next.along) < 0)
        scan->Invert();
    }
    before = scan;
  }
}
