/*
 * Compares where two cells lie by their boxes and by marks: five points along an edge, the centre
 * of a face. Boxes sort out what is far apart, coinciding marks settle the plain cases, and only
 * the marks left over are measured against the other's curve or surface. Marks are worked out when
 * first asked for and kept with the cell.
 */
#include "VEXCellPlace.h"

#include <algorithm>

#include "VEXDistanceMin.h"
#include "VEXDistanceToBox.h"
#include "VEXFacePosition.h"
#include "VEXPartTolerance.h"
#include "VEXXHContext.h"

VEXCellPlace::VEXCellPlace(const VEXCell* cell) : _cell(cell), _resolution(VEXToleranceOf(cell).GetResolution()) {
  VEXXHContext::Run([&] {
    if (!cell->IsInfinite())
      cell->GetBoundingBox(_box);
  });
}

bool VEXCellPlace::IsNear(const VEXCellPlace& other, double reach) const {
  return _box.IsIntersecting(other._box, std::max(reach, _resolution));
}

bool VEXCellPlace::IsSame(const VEXCellPlace& other) const {
  const auto isNear = [near = _resolution](const VEXMathPoint& a, const VEXMathPoint& b) {
    return a.DistanceTo(b) <= near;
  };
  if (!isNear(_box.GetLow(), other._box.GetLow()) || !isNear(_box.GetHigh(), other._box.GetHigh()))
    return false;
  const Marks &mine = GetMarks(), &its = other.GetMarks();
  // The same edge may run the other way in the other body. The ratios lie evenly about 0.5, so its
  // marks are then the same ones in reverse order. Without marks nothing is the same, not even the
  // cell itself.
  return !mine.empty() && (std::equal(mine.begin(), mine.end(), its.begin(), its.end(), isNear) ||
                           std::equal(mine.begin(), mine.end(), its.rbegin(), its.rend(), isNear));
}

namespace {

/// An edge that is a point has none: it lies on all that meet there, and is no piece of them.
std::vector<VEXMathPoint> MarksOn(const VEXEdge& edge, double resolution) {
  std::vector<VEXMathPoint> marks;
  VEXCrvParam start, end, at;
  edge.GetParams(start, end);
  // The ends are left out, since neighbouring edges share them and would seem to lie on each other
  // there.
  for (const double ratio : {0.01, 0.25, 0.5, 0.75, 0.99}) {
    at.SetParam(ratio, start, end);
    marks.push_back(edge.GetCurve()->EvalPoint(at));
  }
  // A closed edge passes this test as a real one: its first and last marks are close together, but
  // the one at 0.5 is not.
  const bool isPoint = std::all_of(marks.begin(), marks.end(), [&](const VEXMathPoint& mark) {
    return mark.DistanceTo(marks.front()) <= resolution;
  });
  return isPoint ? std::vector<VEXMathPoint>() : marks;
}

} // namespace

/// Kept with the cell, which is looked at when it comes and when it goes.
const VEXCellPlace::Marks& VEXCellPlace::GetMarks() const {
  if (!_marks)
    _marks = &_cell->Derive<Marks>([this] {
      const auto marks = std::make_shared<Marks>();
      VEXXHContext::Run([&] {
        VEXMathPoint centre;
        _cell->GetCentre(centre); // fails where an edge has no curve
        const auto* edge = dynamic_cast<const VEXEdge*>(_cell);
        *marks = {edge ? MarksOn(*edge, _resolution) : std::vector{centre}};
      });
      return marks;
    });
  return *_marks;
}

double VEXCellPlace::GetDistance(const VEXMathPoint& point) const {
  if (const auto* edge = dynamic_cast<const VEXEdge*>(_cell)) {
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    VEXDistanceMinPtCrv nearest(nullptr, nullptr, point, edge->GetCurve());
    nearest.SetLimits(VEXCrvLimits(start, end));
    return nearest.GetDistance();
  }
  const auto* face = static_cast<const VEXFace*>(_cell);
  VEXDistanceMinPtSur nearest(nullptr, nullptr, point, face->GetSurface());
  const VEXSurParam foot = nearest.GetParam();
  // The surface may go on beyond the face, so a foot outside its bounds counts as infinitely far,
  // which GetPartOn turns into 0.
  return VEXPositionOnFace(face, foot.GetU(), foot.GetV()) < 0 ? nearest.GetDistance() : VEXMathInfinite;
}

double VEXCellPlace::GetPartOn(const VEXCellPlace& other, double reach) const {
  const Marks &marks = GetMarks(), &its = other.GetMarks();
  double part = 0;
  for (const VEXMathPoint& mark : marks) {
    const auto isHere = [&](const VEXMathPoint& one) { return one.DistanceTo(mark) <= _resolution; };
    if (std::any_of(its.begin(), its.end(), isHere)) // as most are, and need no search
      part += 1;
    else if (!its.empty() && VEXDistanceToBox(mark, other._box) <= std::max(reach, _resolution))
      VEXXHContext::Run([&] {
        const double distance = other.GetDistance(mark);
        // With a reach of 10, a mark that is off by 4 counts 0.6. If three of five marks coincide,
        // one counts 0.6 and one nothing, the part is 3.6 / 5 = 0.72. Without a reach the quotient
        // is infinite, and the mark counts 0.
        part += distance <= _resolution ? 1 : std::max(0.0, 1 - distance / reach);
      });
  }
  return marks.empty() ? 0 : part / static_cast<double>(marks.size());
}

/// A single mark may also be within the reach of a neighbour: then both have to lie on each other.
double VEXCellPlace::GetCommonPart(const VEXCellPlace& other, double reach) const {
  const double own = GetPartOn(other, reach), its = other.GetPartOn(*this, reach);
  // The larger part lets a piece be found on the whole: a short edge within a long one has 1 of
  // its own marks there, even if few of the long one's lie on it.
  return reach > 0 && GetMarks().size() == 1 ? std::min(own, its) : std::max(own, its);
}
