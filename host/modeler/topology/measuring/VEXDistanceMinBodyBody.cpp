/*
 * Finds the least distance between two bodies, along with the places and cells where it occurs.
 * Run first tries MeasurePoint with either body as a lone vertex, which searches the other body
 * cell by cell, and leaves the remaining cases to the kernel. Both ways fill the same distance and
 * pair of feet, index 0 belonging to the first body. The getters call Need before they read these,
 * and PointOn turns a foot into a point on its curve or surface.
 */
#include <BRepExtrema_DistShapeShape.hxx>

#include <algorithm>

#include "VEXEdgeSearch.h"
#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"
#include "VEXTopMeasures.h"

namespace {

/// Whether a cell may come nearer to a point than a distance.
bool MayComeWithin(const VEXCell* cell, const VEXMathPoint& point, double distance) {
  // An endless cell cannot be ruled out by a box.
  if (cell->IsInfinite())
    return true;
  VEXMathBox box;
  cell->GetBoundingBox(box);
  const VEXMathPoint low = box.GetLow(), high = box.GetHigh();
  // Clamping gives the place in the box nearest to the point: x = 5 against a box from 0 to 2
  // becomes 2. The cell lies within its box and cannot be nearer than that.
  const VEXMathPoint nearest(std::clamp(point.x, low.x, high.x), std::clamp(point.y, low.y, high.y),
                             std::clamp(point.z, low.z, high.z));
  return nearest.DistanceTo(point) <= distance;
}

} // namespace

// Returns false, with the results untouched, if body k is not a single vertex, if the other one is
// a solid, or if no foot is found. A solid is left out because only cells up to faces are
// searched, which would give a point inside it the distance to its skin.
bool VEXDistanceMinBodyBody::MeasurePoint(int k) {
  const VEXBody *point = _bodies[k], *other = _bodies[1 - k];
  if (point->GetNumberOfDomains() != 1 || point->GetDimension() != 0 || point->GetDomain(1)->GetNumberOfCells() != 1 ||
      other->GetDimension() > 2)
    return false;
  auto* vertex = static_cast<VEXVertex*>(point->GetDomain(1)->GetCell(1));
  const VEXMathPoint from = vertex->GetMathPoint();
  Foot best;
  double least = -1;
  const auto take = [&](const VEXMathPoint& at, double distance, VEXCell* cell) {
    // A foot at the end of an edge is as far away as the vertex there and is dropped, so the
    // vertex stays the support. The margin absorbs rounding: against 2, a distance of 2 - 5e-10
    // does not win.
    if (least >= 0 && distance >= least - 1e-9) // the lowest cell wins, so vertices come first
      return;
    least = distance;
    best = {at, cell};
  };
  // Going up in dimension also gives an early bound from the vertices, by which MayComeWithin can
  // skip edges and faces before the costlier search.
  for (int dimension = 0; dimension <= 2; ++dimension) {
    VEXListPtrVEXCell cells;
    other->GetAllCells(cells, dimension);
    for (VEXCell* cell : cells)
      if (auto* corner = dynamic_cast<VEXVertex*>(cell)) {
        take(corner->GetMathPoint(), corner->GetMathPoint().DistanceTo(from), cell);
      } else if (least >= 0 && !MayComeWithin(cell, from, least)) {
        continue;
      } else if (auto* edge = dynamic_cast<VEXEdge*>(cell)) {
        const auto foot = VEXSearch(edge).Find(from);
        take(foot.point, foot.distance, cell);
      } else if (auto* face = dynamic_cast<VEXFace*>(cell)) {
        // This searches the whole surface, not just the face. A foot on the border is refused by
        // isInside, since the edges have been measured by then. If the nearest place falls outside
        // the face, another foot farther away may still lie inside, so the others are tried, with
        // the cheap comparison of distances ahead of the classification.
        const VEXNearestOnSurface& search = VEXSearch(face->GetSurface());
        const auto isInside = [face](const auto& foot) { return VEXPositionOnFace(face, foot.u, foot.v) < 0; };
        if (const auto nearest = search.Find(from); search.IsFoot(from, nearest, 1e-7) && isInside(nearest))
          take(nearest.point, nearest.distance, cell);
        else
          for (const auto& foot : search.FindFeet(from, 1e-7))
            if ((least < 0 || foot.distance < least) && isInside(foot))
              take(foot.point, foot.distance, cell);
      }
  }
  if (least < 0)
    return false;
  _distance = least;
  // The vertex goes to the index of its own body, so the order of the feet holds whichever body
  // was the point.
  _feet[k] = {from, vertex};
  _feet[1 - k] = best;
  return true;
}

int VEXDistanceMinBodyBody::Run() {
  _distance = -1;
  VEXGuard([this] {
    // The second call is made only if the first one fails; of two lone vertices, the first body is
    // taken as the point.
    if (MeasurePoint(0) || MeasurePoint(1))
      return;
    BRepExtrema_DistShapeShape between(VEXShape(_bodies[0]), VEXShape(_bodies[1]));
    if (!between.IsDone() || between.NbSolution() < 1)
      throw VEXError("These bodies have no distance");
    // Several pairs of places may share the least distance; the first solution is used.
    _distance = between.Value();
    _feet[0] = {VEXFromKernel(between.PointOnShape1(1)), VEXKnownCell(GetFactory(), between.SupportOnShape1(1))};
    _feet[1] = {VEXFromKernel(between.PointOnShape2(1)), VEXKnownCell(GetFactory(), between.SupportOnShape2(1))};
  });
  return 0;
}

double VEXDistanceMinBodyBody::GetDistance() { return Need(), _distance; }

// The parameters are not kept with the foot but searched anew from its point. A foot on a vertex,
// or without a cell, becomes a free point.
VEXPoint* VEXDistanceMinBodyBody::PointOn(const Foot& foot) const {
  if (const auto* edge = dynamic_cast<VEXEdge*>(static_cast<VEXCell*>(foot.cell)))
    return GetFactory()->CreatePointOnCurve(edge->GetCurve(),
                                            edge->GetCurve()->CreateParam(VEXSearch(edge).Find(foot.point).parameter));
  if (const auto* face = dynamic_cast<VEXFace*>(static_cast<VEXCell*>(foot.cell))) {
    const auto on = VEXSearch(face->GetSurface()).Find(foot.point);
    return GetFactory()->CreatePointOnSurface(face->GetSurface(), face->GetSurface()->CreateParam(on.u, on.v));
  }
  return GetFactory()->CreatePoint(foot.point);
}

void VEXDistanceMinBodyBody::GetPoints(VEXPoint*& first, VEXPoint*& second) {
  Need();
  first = PointOn(_feet[0]);
  second = PointOn(_feet[1]);
}

void VEXDistanceMinBodyBody::GetSupportCells(VEXCell*& first, VEXCell*& second) {
  Need();
  first = _feet[0].cell;
  second = _feet[1].cell;
}

VEXDistanceMinBodyBody* VEXCreateDistanceMinTopo(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first,
                                                 VEXBody* second, VEXSkillValue skill) {
  return VEXReadyTop(std::make_unique<VEXDistanceMinBodyBody>(factory, data, first, second), skill);
}
VEXDistanceMinBodyBody* CreateDistanceMinTopo(VEXGeoFactory* factory, VEXBody* first, VEXBody* second,
                                              VEXSkillValue skill) {
  return VEXCreateDistanceMinTopo(factory, nullptr, first, second, skill);
}
