/*
 * Collects the faces and edges of two inputs that may meet within the tolerance, then decides by
 * the distance of edge ends from surfaces whether the inputs are neighbours. Run looks both ways,
 * faces of the first against edges of the second and the reverse. One pair with a near end is
 * enough to make the whole collected list available through GetNextPair.
 */
#include "VEXKySurCrvConnectionOper.h"

#include <algorithm>

#include "VEXDistanceMin.h"
#include "VEXKyBoxTest.h"
#include "VEXXHContext.h"

void VEXKySurCrvConnectionOper::Run() {
  _found.clear();
  // Of a body the edges of its wires, not the borders of its faces
  const auto getEdges = [this](int side) {
    VEXListPtrVEXCell edges;
    if (!HasBodies())
      return GetSearched(side, 1);
    for (int i = 1; i <= _bodies[side]->GetNumberOfDomains(); ++i)
      if (const VEXDomain* domain = _bodies[side]->GetDomain(i); domain->GetDimension() == 1)
        for (VEXCell* edge : domain->Collect(1))
          edges.Append(edge);
    return edges;
  };
  Collect(GetSearched(0, 2), getEdges(1), true);
  Collect(GetSearched(1, 2), getEdges(0), false);
  _areNeighbors =
      std::any_of(_found.begin(), _found.end(), [this](const auto& pair) { return Reaches(pair.first, pair.second); });
}

void VEXKySurCrvConnectionOper::Collect(const VEXListPtrVEXCell& faces, const VEXListPtrVEXCell& edges,
                                        bool areFacesFirst) {
  for (VEXCell* face : faces)
    for (VEXCell* edge : edges)
      if (areFacesFirst ? VEXKyMayMeet(face, edge, _tolerance) : VEXKyMayMeet(edge, face, _tolerance))
        _found.emplace_back(static_cast<VEXFace*>(face), static_cast<VEXEdge*>(edge));
}

/// With an end, as far as the whole surface goes.
bool VEXKySurCrvConnectionOper::Reaches(const VEXFace* face, const VEXEdge* edge) const {
  bool isNear = false;
  VEXXHContext::Run([&] {
    for (const VEXVertex* end : {edge->GetStartVertex(), edge->GetEndVertex()}) {
      const std::unique_ptr<VEXDistanceMinPtSur> distance(
          VEXCreateDistanceMin(nullptr, nullptr, end->GetMathPoint(), face->GetSurface()));
      // Either end will do, and a distance equal to the tolerance still counts.
      isNear |= distance->GetDistance() <= _tolerance;
    }
  });
  return isNear;
}

int VEXKySurCrvConnectionOper::GetNextPair(VEXFace*& face, VEXEdge*& edge) const {
  if (!_areNeighbors)
    return 0;
  auto next = _found.begin();
  // The caller's pair is the position in the list. An unknown pair answers 0 and stays as it is;
  // after the last one the nulls make the next call start over.
  if (face && edge) {
    next = std::find(_found.begin(), _found.end(), std::pair(face, edge));
    if (next == _found.end())
      return 0;
    if (++next == _found.end())
      face = nullptr, edge = nullptr;
  }
  if (next == _found.end())
    return 0;
  std::tie(face, edge) = *next;
  return 1;
}
