#include "VEXTopBlend.h"

#include "VEXBlendSurfaces.h"
#include "VEXKernelGuard.h"
#include "VEXRingAlignment.h"
#include "VEXWholeSkin.h"
#include "VEXXHContext.h"

namespace {

const VEXDomain* FindWire(const VEXBody* body) {
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    if (body->GetDomain(i)->GetDimension() == 1)
      return body->GetDomain(i);
  throw VEXError("A border of a blend is a wire");
}

/// Corners are paired when there are as many on both sides.
void PairCorners(VEXBorderWay& first, VEXBorderWay& second) {
  std::vector<double> corners = first.GetCorners();
  const std::vector<double> others = second.GetCorners();
  if (corners.size() != others.size())
    return;
  for (std::size_t i = 0; i < corners.size(); ++i)
    corners[i] = (corners[i] + others[i]) / 2;
  first.PutCorners(corners);
  second.PutCorners(corners);
}

/// Both by length, unless the strip between them takes fewer arcs where the first one keeps its own.
void RunTogether(VEXBlendSide sides[2], double tolerance) {
  VEXBlendSide keeping[] = {sides[0], sides[1]};
  for (const int i : {0, 1})
    sides[i].way.RoundLengths();
  const bool areLawsEven = sides[0].HasEvenLaws() && sides[1].HasEvenLaws(); // others run by length
  if (areLawsEven && keeping[1].way.FollowLengths(keeping[0].way) &&
      VEXCountArcsBetween(keeping, tolerance) < VEXCountArcsBetween(sides, tolerance))
    std::copy(keeping, keeping + 2, sides);
}

constexpr int pointsRound = 64;

/// A closed border: points round it, and the way that it is left on the whole, as from the end of a tube. None where it
/// is left to all sides, as the border of a hole.
struct Ring {
  std::vector<VEXMathPoint> points;
  VEXMathPoint middle;
  VEXMathVector normal{0, 0, 0}, away{0, 0, 0};
};

VEXMathVector AreaRound(const std::vector<VEXMathPoint>& points, const VEXMathPoint& middle) {
  VEXMathVector area(0, 0, 0);
  for (std::size_t i = 0; i < points.size(); ++i)
    area = area + ((points[i] - middle) ^ (points[(i + 1) % points.size()] - middle)) / 2;
  return area;
}

Ring ReadRing(VEXBorderWay way, const VEXBody* support) {
  Ring ring;
  VEXMathVector sum(0, 0, 0);
  for (int i = 0; i < pointsRound; ++i) {
    ring.points.push_back(way.GetPoint(double(i) / pointsRound));
    sum = sum + (ring.points.back() - VEXMathPoint());
  }
  ring.middle = VEXMathPoint() + sum / pointsRound;
  ring.normal = AreaRound(ring.points, ring.middle);
  ring.normal.Normalize();
  if (!support)
    return ring;
  VEXXHContext::Run([&] { // it may lie elsewhere, where only the place counts
    constexpr int some = 8;
    way.LeaveSupport(support);
    for (int i = 0; i < some; ++i)
      ring.away = ring.away + way.Leave((i + 0.5) / some).away / some;
  });
  ring.away = ring.away.Norm() > 0.3 ? ring.away / ring.away.Norm() : VEXMathVector(0, 0, 0);
  return ring;
}

VEXMathVector Mirror(const VEXMathVector& vector, const VEXMathVector& across) {
  const double size = across.SquareNorm();
  return size > 1e-12 ? vector - across * (2 * (vector * across) / size) : vector;
}

/// The first ring carried to the second one along a bend between them, without being spun.
std::vector<VEXMathPoint> CarryRing(const Ring& first, const Ring& second) {
  const VEXMathVector way = second.middle - first.middle;
  const auto direction = [](const Ring& ring, const VEXMathVector& away, const VEXMathVector& towards) {
    return away.Norm() > 0 ? away : ring.normal * towards < 0 ? -ring.normal : ring.normal;
  };
  const VEXMathVector from = direction(first, first.away, way), to = direction(second, -second.away, way + from);
  const VEXMathVector turn = to - Mirror(from, way);
  std::vector<VEXMathPoint> carried;
  for (const VEXMathPoint& point : first.points)
    carried.push_back(second.middle + Mirror(Mirror(point - first.middle, way), turn));
  return carried;
}

/// How much room a blend that joins two rings so leaves half way.
double GetRoom(const Ring& first, const Ring& second, const VEXRingAlignment& as) {
  const auto n = first.points.size(), start = static_cast<std::size_t>(std::lround(as.start * static_cast<double>(n)));
  std::vector<VEXMathPoint> halfWay;
  VEXMathVector sum(0, 0, 0);
  for (std::size_t i = 0; i < n; ++i) {
    const VEXMathPoint &one = first.points[i], &other = second.points[(as.isTurned ? start + n - i : start + i) % n];
    halfWay.push_back(one + (other - one) / 2 + (first.away + second.away) * (one.DistanceTo(other) / 8));
    sum = sum + (halfWay.back() - VEXMathPoint());
  }
  return AreaRound(halfWay, VEXMathPoint() + sum / static_cast<double>(n)).Norm();
}

/// Places that face each other are joined, unless a tube between the rings would have no room in its bend.
VEXRingAlignment AlignRings(const Ring& first, const Ring& second, bool mayTurn) {
  const VEXRingAlignment facing = VEXAlignRings(first.points, second.points, mayTurn),
                         bent = VEXAlignRings(CarryRing(first, second), second.points, mayTurn);
  return GetRoom(first, second, bent) > 1.2 * GetRoom(first, second, facing) ? bent : facing;
}

} // namespace

VEXTopBlend::VEXTopBlend(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second, VEXBody* support1,
                         VEXBody* support2)
    : VEXTopOperator(factory, data), _borders{{first, support1}, {second, support2}},
      _tolerance(factory->GetResolution()) {}

VEXTopBlend::Border& VEXTopBlend::At(int border) {
  if (border != 1 && border != 2)
    throw VEXError("A blend has the borders 1 and 2");
  return _borders[border - 1];
}

bool VEXTopBlend::IsSecondTurned() const {
  const VEXBorderWay first(FindWire(_borders[0].wire), false), second(FindWire(_borders[1].wire), false);
  if (first.IsClosed() && second.IsClosed()) // their ends tell nothing
    return AlignRings(ReadRing(first, _borders[0].support), ReadRing(second, _borders[1].support), true).isTurned;
  const auto way = [&](double a, double b) { return first.GetPoint(a).DistanceTo(second.GetPoint(b)); };
  return way(0, 1) + way(1, 0) < way(0, 0) + way(1, 1);
}

/// Where the second border has to begin, both being closed, for the start of the first to face it.
VEXMathPoint VEXTopBlend::FindSecondStart() {
  const VEXBorderWay first(FindWire(_borders[0].wire), false, GetDirection(1) < 0),
      second(FindWire(_borders[1].wire), false, GetDirection(2) < 0);
  return second.GetPoint(
      AlignRings(ReadRing(first, _borders[0].support), ReadRing(second, _borders[1].support), false).start);
}

int VEXTopBlend::GetOrientation(int border) {
  At(border);
  return border == 2 && IsSecondTurned() ? -1 : 1;
}

void VEXTopBlend::SetOrientation(int border, int orientation) { At(border).orientation = orientation < 0 ? -1 : 1; }

int VEXTopBlend::GetDirection(int border) {
  const int given = At(border).orientation;
  return given != 0 ? given : GetOrientation(border);
}

void VEXTopBlend::SetBorderAngle(int border, int end, int angle) {
  if (end != 1 && end != 2)
    throw VEXError("A border of a blend has the ends 1 and 2");
  At(border).angles[end - 1] = angle;
}

/// Curves that lie on no surface are as good.
bool VEXTopBlend::IsIsoparametric() const {
  for (const Border& border : _borders) {
    VEXListPtrVEXCell edges;
    border.wire->GetAllCells(edges, 1);
    for (VEXCell* edge : edges)
      if (VEXEdgeCurve* curve = static_cast<VEXEdge*>(edge)->GetCurve()) // a tip may lack one
        if (auto* on = dynamic_cast<VEXPCurve*>(curve->GetReferenceCurve()); on && on->GetIsoType() == 0)
          return false;
  }
  return true;
}

/// Answers whether its own sides are to go on from those of the supports everywhere.
bool VEXTopBlend::LeaveSupports(VEXBlendSide sides[2]) {
  bool allFollow = true;
  for (const int i : {0, 1}) {
    if (sides[i].level == 0)
      continue;
    sides[i].way.LeaveSupport(sides[i].support);
    sides[i].way.LeaveTowards([&](double ratio) { return sides[1 - i].way.GetPoint(ratio); });
    bool follow[] = {_borders[i].angles[0] == 1, _borders[i].angles[1] == 1};
    allFollow = allFollow && follow[0] && follow[1];
    if (GetDirection(i + 1) < 0)
      std::swap(follow[0], follow[1]);
    sides[i].way.MeetAtJoints(follow);
  }
  return allFollow;
}

int VEXTopBlend::Run() {
  _made = {};
  SetResult(nullptr);
  const auto side = [&](int border) -> VEXBlendSide {
    const Border& given = At(border);
    return {VEXBorderWay(FindWire(given.wire), _byLength, GetDirection(border) < 0), given.support,
            std::clamp(given.level, 0, 2), given.tension, given.push};
  };
  VEXBlendSide sides[] = {side(1), side(2)};
  if (sides[0].way.IsClosed() && sides[1].way.IsClosed())
    sides[1].way.BeginAt(FindSecondStart());
  if (_byLength)
    PairCorners(sides[0].way, sides[1].way);
  Handle(Geom_BSplineSurface) surface;
  if (GetType(_type) == 1) {
    VEXBlendSide lines[] = {sides[0], sides[1]};
    if (_byLength)
      for (VEXBlendSide& one : lines)
        one.way.RoundLengths(); // they only tell to which side the lines lead
    if (LeaveSupports(lines))
      surface = VEXBlendIsoparametrically(lines);
  }
  if (surface.IsNull()) {
    const double tolerance = std::max(_tolerance, GetFactory()->GetResolution());
    if (_byLength)
      RunTogether(sides, tolerance);
    LeaveSupports(sides);
    surface = VEXBlendFreely(sides, tolerance);
  }
  SetResult(VEXMakeWholeSkin(GetFactory(), surface));
  VEXNoteSpannedBorders(_made, _borders, Result());
  return 0;
}

VEXTopBlend* VEXCreateTopBlend(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second,
                               VEXBody* support1, VEXBody* support2) {
  return new VEXTopBlend(factory, data, first, second, support1, support2);
}
