/*
 * Finds the nearest point on a set of faces, edges and vertices, for queries that move on little
 * by little. Each query first measures the cell that won the last one, then the others whose
 * bounding box is nearer than the best distance so far. A face whose surface foot falls outside it
 * passes the query on to a nested set of its borders, built at the first need. At least one cell
 * must have been added before a query, as the remembered cell is read unconditionally.
 */
#include "VEXNearestCells.h"

#include "VEXDistanceToBox.h"
#include "VEXEdgeSearch.h"
#include "VEXFacePosition.h"

void VEXNearestCells::Add(const VEXCell* cell) {
  Target& target = _all.emplace_back(cell);
  if (const auto* face = dynamic_cast<const VEXFace*>(cell))
    target.follower.emplace(VEXSearch(face->GetSurface()));
}

double VEXNearestCells::GetLeastDistance(const VEXCell& cell, const VEXMathPoint& point) {
  const VEXMathBox& box = cell.Derive<Box>([&cell] {
                                const auto made = std::make_shared<Box>();
                                cell.GetBoundingBox(made->box);
                                return made;
                              })
                              .box;
  // A cell inside its box can't be nearer than the box itself, so Find may skip it by this lower
  // bound.
  return VEXDistanceToBox(point, box);
}

VEXFootOnCells VEXNearestCells::Find(const VEXMathPoint& point) {
  VEXFootOnCells foot = FindOn(_all[_last], point);
  // With a first foot at distance 2, a cell whose box is 3 away is never searched. The start index
  // is copied because _last changes within the loop.
  for (std::size_t i = 0, first = _last; i < _all.size() && _all.size() > 1; ++i)
    if (i != first && GetLeastDistance(*_all[i].cell, point) < foot.distance)
      if (const VEXFootOnCells there = FindOn(_all[i], point); there.distance < foot.distance) {
        foot = there;
        _last = i;
      }
  return foot;
}

VEXFootOnCells VEXNearestCells::FindOn(Target& target, const VEXMathPoint& point) {
  if (target.follower)
    return FindOnFace(target, point);
  if (const auto* edge = dynamic_cast<const VEXEdge*>(target.cell)) {
    const auto answer = VEXSearch(edge).Find(point);
    return {answer.point, answer.distance};
  }
  const VEXMathPoint vertex = static_cast<const VEXVertex*>(target.cell)->GetMathPoint();
  return {vertex, vertex.DistanceTo(point)};
}

VEXFootOnCells VEXNearestCells::FindOnFace(Target& target, const VEXMathPoint& point) {
  const auto answer = target.follower->Find(point);
  // Zero is accepted along with negative values, so only a positive position sends the query to
  // the borders.
  if (VEXPositionOnFace(static_cast<const VEXFace*>(target.cell), answer.u, answer.v) <= 0)
    return {answer.point, answer.distance};
  if (!target.borders) {
    target.borders = std::make_unique<VEXNearestCells>();
    for (const auto& border : target.cell->GetBorders())
      target.borders->Add(border.cell);
  }
  return target.borders->Find(point);
}
