/*
 * Compares the faces of two inputs and gathers the pairs of edges that belong together, by the
 * tolerance or, in mode 0, by gap, overlap and direction. Run clears the results, stops early when
 * the inputs can't be near, and goes through CompareFaces and CompareEdges to the test of a single
 * pair. The pairs end up in _pairs, which GetNextPairOfCurves and GetMeanAngle read, so Run has to
 * come first. Where the inputs are not near, a face can be tested against its mirror image; that
 * sets _areNeighbors but adds no pair.
 */
#include "VEXKySurfConnectionOper.h"

#include <algorithm>
#include <map>
#include <vector>

#include "VEXDistanceMin.h"
#include "VEXKyBoxTest.h"
#include "VEXKyPairOfBorders.h"
#include "VEXKyTopologyServices.h"
#include "VEXTryConfusionCrvCrv.h"
#include "VEXXHContext.h"

VEXKySurfConnectionOper::~VEXKySurfConnectionOper() = default;

int VEXKySurfConnectionOper::GetNextPairOfCurves(VEXKyPairOfCurves*& pair) const {
  return _areNeighbors ? _pairs.GetNext(pair) : 0;
}

// Measures the last pair again at each call. Run does not reset _meanAngle, so without pairs, or
// when the measuring fails, the answer is the angle of an earlier success.
double VEXKySurfConnectionOper::GetMeanAngle() {
  if (!_pairs.IsEmpty()) {
    VEXKyOneBorderOper border(_pairs.GetLast());
    border.SetNumberOfPoints(10);
    if (border.Run())
      _meanAngle = border.GetMeanAngle();
  }
  return _meanAngle;
}

void VEXKySurfConnectionOper::Run() {
  _pairs.DropAll();
  _areNeighbors = 0;
  _leastMeanDistance = VEXMathInfinite;
  // A blend skips this test and may join faces that lie far apart. The mirror is tried only inside
  // AreNear, so it is skipped along with it.
  if (!_isForBlend && !AreNear())
    return;
  VEXListPtrVEXCell borders[2];
  for (int side = 0; side < 2 && HasBodies(); ++side)
    VEXTopBodyTools::GetDomainBoundingCells(_bodies[side], 1, borders[side]);
  for (VEXCell* face1 : GetSearched(0, 2))
    for (VEXCell* face2 : GetSearched(1, 2))
      CompareFaces(static_cast<VEXFace*>(face1), static_cast<VEXFace*>(face2), borders);
}

bool VEXKySurfConnectionOper::AreNear() {
  // The image is tried only when the inputs can't meet by themselves, as || stops at the first
  // true. MeetsItsImage also sets _border and _areNeighbors, so swapping the two would change
  // results.
  return VEXKyMayMeet(GetSearched(0, 2), GetSearched(1, 2), _mode ? _tolerance : 0) || MeetsItsImage();
}

// Borders

namespace {

/// Of a face; with others given, only those among them.
VEXListPtrVEXBaseUnknown GetEdges(const VEXFace* face, const VEXListPtrVEXCell* among) {
  VEXListPtrVEXBaseUnknown edges;
  VEXXHContext::Run([&] {
    // Null takes all borders, whereas an empty list lets none through.
    for (const VEXCellIterator::Entry& border : face->GetBorders())
      if (!among || among->Locate(border.cell))
        edges.Append(border.cell);
  });
  return edges;
}

/// What a face takes up: that of its borders. A spline's holds the control points of whole arcs, however little of them
/// the face has.
struct Extent {
  VEXMathBox box;
  std::vector<VEXMathBox> holes; // all outlines but the greatest

  // Gathers one box for each loop; their sum is the box of the face. Loops with diagonals of 100,
  // 20 and 5 leave the last two as holes. A face without borders gives its own bounding box and
  // has no holes.
  explicit Extent(const VEXFace* face) {
    std::map<const VEXLoop*, VEXMathBox> outlines;
    VEXXHContext::Run([&] {
      for (const VEXCellIterator::Entry& border : face->GetBorders()) {
        VEXMathBox one;
        border.cell->GetBoundingBox(one);
        outlines[border.loop].Add(one);
      }
      if (outlines.empty())
        face->GetBoundingBox(box);
    });
    for (const auto& [loop, outline] : outlines)
      box.Add(outline), holes.push_back(outline);
    if (!holes.empty())
      holes.erase(std::max_element(holes.begin(), holes.end(), [](const VEXMathBox& one, const VEXMathBox& other) {
        return one.GetDiagonal() < other.GetDiagonal();
      }));
  }
  VEXMathPoint GetMiddle() const { return box.GetLow() + (box.GetHigh() - box.GetLow()) / 2; }
  // Widens the hole by 3% of its diagonal on each side, 3 for a diagonal of 100. The other box is
  // inside when adding it leaves the diagonal exactly as it was. The hole comes by value, so the
  // stored one stays unwidened.
  bool HasInHole(const Extent& other) const {
    return std::any_of(holes.begin(), holes.end(), [&](VEXMathBox hole) {
      const VEXMathVector margin = VEXMathVector(1, 1, 1) * (0.03 * hole.GetDiagonal());
      hole.SetExtremities(hole.GetLow() - margin, hole.GetHigh() + margin);
      VEXMathBox both = hole;
      both.Add(other.box);
      return both.GetDiagonal() == hole.GetDiagonal();
    });
  }
};

/// From the middle of a face to the nearest place of another one.
double MeasureWay(const VEXFace* from, const VEXFace* to) {
  double way = 0;
  VEXXHContext::Run([&] {
    VEXSurLimits limits[2];
    from->GetLimits(limits[0]), to->GetLimits(limits[1]);
    VEXSurParam middle;
    // This is the middle of the parameter limits, so on a trimmed face it may fall into a hole.
    middle.SetParam(0.5, 0.5, limits[0]);
    const std::unique_ptr<VEXDistanceMinPtSur> nearest(
        VEXCreateDistanceMinLim(nullptr, nullptr, from->GetSurface()->EvalPoint(middle), to->GetSurface(), limits[1]));
    way = nearest->GetDistance();
  });
  return way;
}

/// What the gap between two faces is compared with. Their surfaces may go on far beyond them, or be one and the same.
/// Faces one above the other have their middles near to each other, but so has a face with what closes its hole. Turned
/// ones have theirs on the axis, also side by side: there the ways over to each other tell more.
double GetSize(const VEXFace* face1, const VEXFace* face2) {
  const Extent one(face1), other(face2);
  const double size = std::min(one.box.GetDiagonal(), other.box.GetDiagonal());
  if (one.HasInHole(other) || other.HasInHole(one))
    return size;
  const double ways = MeasureWay(face1, face2) + MeasureWay(face2, face1);
  // The smaller diagonal is the upper bound. With diagonals of 100 and 60, middles 5 apart and
  // ways of 2 each, the size is min(60, max(5, 4)) = 5.
  return std::min(size, std::max(one.GetMiddle().DistanceTo(other.GetMiddle()), ways));
}

} // namespace

void VEXKySurfConnectionOper::CompareFaces(VEXFace* face1, VEXFace* face2, const VEXListPtrVEXCell borders[2]) {
  if (HasBodies() && !_isForBlend && !VEXKyMayMeet(face1, face2, _mode ? _tolerance : 0))
    return;
  VEXListPtrVEXBaseUnknown edges1, edges2;
  // Two given cells replace the search, and short ones among them are kept. One alone has no
  // effect here; the first then serves the mirror only.
  if (HasCells() && _neighbors[0] && _neighbors[1]) {
    edges1.Append(_neighbors[0]);
    edges2.Append(_neighbors[1]);
  } else {
    VEXListPtrVEXBaseUnknown all1 = GetEdges(face1, HasBodies() ? &borders[0] : nullptr),
                             all2 = GetEdges(face2, HasBodies() ? &borders[1] : nullptr);
    if (HasBodies())
      edges1 = all1, edges2 = all2;
    else
      FilterSubCells(&all1, &all2, &edges1, &edges2);
    if (_ignoresShortEdges && (HasBodies() || !_common)) {
      DropShortEdges(edges1);
      DropShortEdges(edges2);
    }
  }
  // The pairs join _pairs only after all edges of these faces were compared. For a blend
  // BelongTogether may empty _pairs meanwhile, and that must hit only those of earlier faces.
  Pairs::List found = CompareEdges(edges1, face1, edges2, face2);
  _areNeighbors |= !found.empty();
  _pairs.Add(std::move(found));
}

void VEXKySurfConnectionOper::DropShortEdges(VEXListPtrVEXBaseUnknown& edges) const {
  VEXListPtrVEXBaseUnknown kept;
  // An edge exactly as long as the tolerance stays; with 0.3 one of 0.29 goes.
  for (VEXBaseUnknown* edge : edges)
    if (static_cast<VEXEdge*>(edge)->GetLength() >= _tolerance)
      kept.Append(edge);
  edges = kept;
}

VEXKySurfConnectionOper::Pairs::List VEXKySurfConnectionOper::CompareEdges(const VEXListPtrVEXBaseUnknown& edges1,
                                                                           VEXFace* face1,
                                                                           const VEXListPtrVEXBaseUnknown& edges2,
                                                                           VEXFace* face2) {
  Pairs::List found;
  if (!face1->GetSurface() || !face2->GetSurface())
    return found;
  for (VEXBaseUnknown* one : edges1)
    for (VEXBaseUnknown* other : edges2) {
      auto *edge1 = dynamic_cast<VEXEdge*>(one), *edge2 = dynamic_cast<VEXEdge*>(other);
      if (!edge1 || !edge2 || !VEXKyMayMeet(edge1, edge2, _mode ? _tolerance : 0))
        continue;
      // Makes a pair with the given tolerance and keeps it only if it passes the test of the mode.
      // Whichever tolerance it was made with, a kept pair carries _tolerance.
      const auto find = [&](double tolerance) {
        auto pair = VEXKyCreatePairOfBorders(edge1, face1, edge2, face2, tolerance);
        const bool isFound =
            pair && (_mode ? VEXKyRunTogether(*pair, _data ? _data->GetSoftwareConfiguration() : nullptr)
                           : BelongTogether(*pair, face1, face2));
        if (isFound)
          pair->SetNeighborsTolerance(_tolerance), found.push_back(std::move(pair));
        return isFound;
      };
      // Only a check in mode 0 has two tries, and the second is made only if the first failed, so
      // two edges are not added twice.
      if (_mode || _isForBlend || !find(-1)) // those that part like a wedge run together only at first
        find(_tolerance);
    }
  return found;
}

/// By the gap against the size of the surfaces, by how much of them face each other, and by their directions.
bool VEXKySurfConnectionOper::BelongTogether(VEXKyPairOfCurves& pair, const VEXFace* face1, const VEXFace* face2) {
  VEXKyOneBorderOper border(&pair);
  border.SetComputationLevel(_level);
  border.SetNumberOfPoints(10);
  if (!border.Run())
    return false;
  if (border.GetOverlappingRate() <= 0.1)
    return false;
  // The inverse falls as the directions differ more: a difference of 4 gives 0.25 and passes, 10
  // gives 0.1 and passes for a blend only. The resolution as lower bound keeps the divisor from
  // being zero.
  if (1 / std::max(_resolution, border.GetMeanBorderDirectionDifference()) <= (_isForBlend ? 0.05 : 0.2))
    return false;
  const double distance = border.GetMeanDistance();
  // A gap below the resolution passes without a look at the size, which also avoids a division by
  // zero. For a size of 90 a gap of 1 gives 0.6 and passes, a gap of 3 gives 0.2 and is refused. A
  // blend is refused only when the size is 0.
  if (distance >= _resolution && GetSize(face1, face2) / distance / 150 <= (_isForBlend ? 0 : 0.3)) // takes longest
    return false;
  if (_isForBlend && distance < _leastMeanDistance) {
    _pairs.DropAll();
    _leastMeanDistance = distance;
  }
  return true;
}

// The mirror

VEXPLine* VEXKySurfConnectionOper::FindMirroredBorder() {
  auto* edge = dynamic_cast<VEXEdge*>(_neighbors[0]);
  auto* face = dynamic_cast<VEXFace*>(_cells[0]);
  VEXPCurve* curve = edge && face ? VEXKyGetCurveOnFace(edge, face) : nullptr;
  if (auto* line = dynamic_cast<VEXPLine*>(curve))
    return line;
  if (!curve || !IsAKindOfSurfaceBorder(curve))
    return nullptr;
  VEXCrvLimits limits;
  VEXSurParam start, end;
  curve->GetLimits(limits);
  curve->EvalParam(limits.GetLow(), start);
  curve->EvalParam(limits.GetHigh(), end);
  // Replaces the curve by a straight line in the parameters between its ends. _ownBorder keeps the
  // line, so the pointer from GetBorder holds only until the next mirror test resets it.
  _ownBorder = std::make_unique<VEXTemporary<VEXPLine>>(curve->GetHome()->CreatePLine(curve->GetSurface(), start, end));
  return *_ownBorder;
}

bool VEXKySurfConnectionOper::MeetsItsImage() {
  if (!_plane || !_cells[0] || !_neighbors[0])
    return false;
  _ownBorder.reset();
  _border = FindMirroredBorder();
  if (!_border)
    return false;
  const VEXKyMirroredBorder::Side image = VEXKyMirrorBorder(_border, _plane, static_cast<VEXFace*>(_cells[0])).image;
  if (!image.border || !VEXKyMayMeet(_border->GetSurface(), image.surface, _mode ? _tolerance : 0))
    return false;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXEdgeCurveComputation> common(
        VEXCreateEdgeCurveComputation(_border->GetHome(), nullptr, _border, image.border));
    common->SetTolerance(_tolerance);
    _areNeighbors = common->GetConfusion();
  });
  // True says only that the image was near enough to be compared. The answer itself is in
  // _areNeighbors, which CompareFaces can still set but not clear.
  return true;
}
