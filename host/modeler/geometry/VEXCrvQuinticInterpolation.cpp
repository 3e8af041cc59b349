#include "VEXCrvQuinticInterpolation.h"

#include <algorithm>

#include "VEXInterpolation.h"
#include "VEXKernel.h"
#include "VEXPointSets.h"

namespace {

using Point = VEXCrvQuinticInterpolation::Point;

/// What an arc takes over at a point.
struct Node {
  double at;
  gp_Pnt point;
  gp_Vec first, second;
};

/// The speeds of a cubic through the points, turned to the tangents that are wanted.
std::vector<Node> FindNodes(const std::vector<Point>& points, const std::vector<double>& at) {
  std::vector<gp_Pnt> places;
  for (const Point& one : points)
    places.push_back(VEXToKernel(one.point));
  Handle(Geom_BSplineCurve) curve = VEXInterpolate(places, at);
  std::vector<std::optional<gp_Vec>> tangents;
  for (std::size_t i = 0; i < points.size(); ++i)
    tangents.push_back(
        points[i].tangent && points[i].tangent->Norm() > 0
            ? std::optional(VEXToKernel(*points[i].tangent).Normalized() * curve->DN(at[i], 1).Magnitude())
            : std::nullopt);
  if (std::any_of(tangents.begin(), tangents.end(), [](const auto& tangent) { return tangent.has_value(); }))
    curve = VEXInterpolate(places, at, tangents);
  std::vector<Node> nodes;
  const double near = 1e-9 * (at.back() - at.front());
  for (std::size_t i = 0; i < points.size(); ++i) {
    Node node{at[i], places[i], curve->DN(at[i], 1), {}};
    // A wanted tangent makes the cubic bend in two ways there.
    node.second =
        (curve->DN(std::max(at[i] - near, at.front()), 2) + curve->DN(std::min(at[i] + near, at.back()), 2)) / 2;
    const double speed = node.first.Magnitude();
    if (points[i].toCentre && speed > 0) {
      const gp_Vec along = node.first / speed, wanted = VEXToKernel(*points[i].toCentre);
      const gp_Vec across = wanted - along * wanted.Dot(along);
      if (across.Magnitude() > 1e-9 * wanted.Magnitude())
        node.second = across.Normalized() * (speed * speed / wanted.Magnitude()) + along * node.second.Dot(along);
    }
    nodes.push_back(node);
  }
  return nodes;
}

Handle(Geom_BSplineCurve) JoinArcs(const std::vector<Node>& nodes) {
  const int arcs = static_cast<int>(nodes.size()) - 1;
  TColgp_Array1OfPnt poles(1, 5 * arcs + 1);
  TColStd_Array1OfReal knots(1, arcs + 1);
  TColStd_Array1OfInteger times(1, arcs + 1);
  times.Init(5);
  times.ChangeFirst() = times.ChangeLast() = 6;
  for (int i = 0; i <= arcs; ++i) {
    const Node& node = nodes[static_cast<std::size_t>(i)];
    knots(i + 1) = node.at;
    const int here = 5 * i + 1;
    poles(here) = node.point;
    for (const int side : {-1, 1}) {
      if (i + side < 0 || i + side > arcs)
        continue;
      const double step = nodes[static_cast<std::size_t>(i + side)].at - node.at; // to the neighbour, with its sign
      const gp_Vec once = node.first * (step / 5);
      poles(here + side) = node.point.Translated(once);
      poles(here + 2 * side) = node.point.Translated(once * 2 + node.second * (step * step / 20));
    }
  }
  const Handle(Geom_BSplineCurve) curve = new Geom_BSplineCurve(poles, knots, times, 5);
  for (int i = 2; i <= arcs; ++i)
    curve->RemoveKnot(i, 3, 1e-9); // two derivatives run through
  return curve;
}

std::vector<Point> PointsOf(const VEXMathSetOfPointsND& set, const double* params, const VEXMathSetOfPointsND* tangents,
                            const VEXMathSetOfPointsND* curvatures, const int* constraints) {
  std::vector<Point> points;
  const auto vector = [](const VEXMathSetOfPointsND* from, int i) -> std::optional<VEXMathVector> {
    if (!from || i >= from->GetNumberOfPoints())
      return std::nullopt;
    VEXMathPoint value;
    from->GetPoint(i, value);
    return value - VEXMathPoint();
  };
  for (int i = 0; i < set.GetNumberOfPoints(); ++i) {
    Point& one = points.emplace_back();
    set.GetPoint(i, one.point);
    if (params)
      one.at = params[i];
    if (constraints && (constraints[i] & 1))
      one.tangent = vector(tangents, i);
    if (constraints && (constraints[i] & 2))
      one.toCentre = vector(curvatures, i);
  }
  return points;
}

} // namespace

int VEXCrvQuinticInterpolation::Run() {
  _made = {};
  VEXPointRow row{3, {}};
  std::vector<Point> points;
  for (const Point& one : _points) // a point that is where the one before is adds nothing
    if (points.empty() || one.point.DistanceTo(points.back().point) > 1e-9) {
      points.push_back(one);
      row.points.insert(row.points.end(), {one.point.x, one.point.y, one.point.z});
    }
  if (points.size() < 2)
    return 0;
  std::vector<double> at = VEXSpreadParameters(row);
  if (points.front().at)
    for (std::size_t i = 0; i < points.size(); ++i)
      at[i] = *points[i].at;
  _made = VEXKernelRef(VEXGuard([&] { return JoinArcs(FindNodes(points, at)); }).get());
  return 0;
}

VEXNurbsCurve* VEXCrvQuinticInterpolation::GetCurve(VEXGeoFactory* factory) const {
  const auto made = Handle(Geom_Curve)::DownCast(Handle(Standard_Transient)(_made.Get()));
  if (made.IsNull())
    return nullptr;
  const Handle(Geom_Curve) copy = Handle(Geom_Curve)::DownCast(made->Copy());
  return static_cast<VEXNurbsCurve*>(factory->Hold<VEXCurve>(VEXWrap(factory, copy)));
}

VEXCrvQuinticInterpolation* VEXCreateCrvQuinticInterpolation(VEXSoftwareConfiguration* configuration,
                                                             const VEXMathSetOfPointsND* points, const double* params,
                                                             const VEXMathSetOfPointsND* tangents,
                                                             const VEXMathSetOfPointsND* curvatures,
                                                             const int* constraints, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXCrvQuinticInterpolation>(
                      configuration, PointsOf(*points, params, tangents, curvatures, constraints)),
                  skill);
}
VEXCrvQuinticInterpolation* VEXCreateCrvQuinticInterpolation(const VEXMathSetOfPointsND* points, const double* params,
                                                             const VEXMathSetOfPointsND* tangents,
                                                             const VEXMathSetOfPointsND* curvatures,
                                                             const int* constraints, VEXSkillValue skill) {
  return VEXCreateCrvQuinticInterpolation(nullptr, points, params, tangents, curvatures, constraints, skill);
}
