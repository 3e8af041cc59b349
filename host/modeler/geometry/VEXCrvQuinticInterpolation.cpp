/*
 * Lays a curve of degree 5 through points, with tangents and curvatures where they are wanted.
 * PointsOf gathers the input for each point, and Run drops repeated points and settles the
 * parameters. FindNodes then derives two derivatives at each point from a cubic, and JoinArcs
 * builds the arcs between them into one spline. The result is kept in the operator, and GetCurve
 * hands out copies of it.
 */
#include "VEXCrvQuinticInterpolation.h"

#include <algorithm>
#include <array>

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
  // This first cubic knows nothing of the wanted tangents; it supplies a speed for each point.
  Handle(Geom_BSplineCurve) curve = VEXInterpolate(places, at);
  std::vector<std::optional<gp_Vec>> tangents;
  // Only the direction of a wanted tangent counts. With (0, 0, 5) wanted and a speed of 2 the node
  // gets (0, 0, 2). A tangent of length 0 counts as none.
  for (std::size_t i = 0; i < points.size(); ++i)
    tangents.push_back(
        points[i].tangent && points[i].tangent->Norm() > 0
            ? std::optional(VEXToKernel(*points[i].tangent).Normalized() * curve->DN(at[i], 1).Magnitude())
            : std::nullopt);
  if (std::any_of(tangents.begin(), tangents.end(), [](const auto& tangent) { return tangent.has_value(); }))
    curve = VEXInterpolate(places, at, tangents);
  std::vector<Node> nodes;
  // A small distance to either side of a point, at which the bend before and after it is read and
  // averaged. At the ends it is held within the curve.
  const double near = 1e-9 * (at.back() - at.front());
  for (std::size_t i = 0; i < points.size(); ++i) {
    Node node{at[i], places[i], curve->DN(at[i], 1), {}};
    // A wanted tangent makes the cubic bend in two ways there.
    node.second =
        (curve->DN(std::max(at[i] - near, at.front()), 2) + curve->DN(std::min(at[i] + near, at.back()), 2)) / 2;
    const double speed = node.first.Magnitude();
    // The length of this vector is the radius. The part of the second derivative across the
    // tangent becomes speed squared over radius, so speed 2 and radius 4 give 1; the part along
    // the tangent stays as it was.
    if (points[i].toCentre && speed > 0) {
      const gp_Vec along = node.first / speed, wanted = VEXToKernel(*points[i].toCentre);
      const gp_Vec across = wanted - along * wanted.Dot(along);
      // A vector along the tangent, or one of length 0, gives no direction to bend in, so the
      // cubic's bend stays.
      if (across.Magnitude() > 1e-9 * wanted.Magnitude())
        node.second = across.Normalized() * (speed * speed / wanted.Magnitude()) + along * node.second.Dot(along);
    }
    nodes.push_back(node);
  }
  return nodes;
}

/// The control points of one arc alone.
std::array<gp_Pnt, 6> MakeArc(const Node& from, const Node& to) {
  // At its ends a Bezier arc of degree 5 has 5 times its first leg as first derivative and 20
  // times the second difference of its points as second one. Solved for the points, this gives
  // step / 5 and step * step / 20.
  const double step = to.at - from.at;
  const auto next = [step](const Node& node, double sign) {
    const gp_Vec once = node.first * (sign * step / 5), bend = node.second * (step * step / 20);
    return std::pair(node.point.Translated(once), node.point.Translated(once * 2 + bend));
  };
  const auto [second, third] = next(from, 1);
  // Seen from the far end the first derivative counts backwards, while the bend keeps its sign.
  // The pair comes out from the end inwards, hence fifth before fourth.
  const auto [fifth, fourth] = next(to, -1);
  return {from.point, second, third, fourth, fifth, to.point};
}

/// On threefold knots, through which two derivatives run.
Handle(Geom_BSplineCurve) JoinArcs(const std::vector<Node>& nodes) {
  const int arcs = static_cast<int>(nodes.size()) - 1;
  // The knots count 6 at each end and 3 between arcs, less degree + 1: two arcs have 15 - 6 = 9
  // poles.
  TColgp_Array1OfPnt poles(1, 3 * arcs + 3);
  TColStd_Array1OfReal knots(1, arcs + 1);
  TColStd_Array1OfInteger times(1, arcs + 1);
  times.Init(3);
  times.ChangeFirst() = times.ChangeLast() = 6;
  // Knots have to rise strictly, or the kernel refuses the curve; so no two nodes may share a
  // parameter.
  knots(1) = nodes.front().at;
  int last = 0;
  for (int i = 1; i <= arcs; ++i) {
    const auto node = nodes.begin() + i;
    knots(i + 1) = node->at;
    const std::array<gp_Pnt, 6> arc = MakeArc(node[-1], node[0]);
    if (i == 1)
      poles(++last) = arc[0], poles(++last) = arc[1];
    poles(++last) = arc[2], poles(++last) = arc[3];
    // The points next to a joint are not poles themselves. One pole replaces them, on the leg from
    // the fourth to the fifth point, prolonged by the ratio of both steps to this one: steps of 2
    // and 3 give 5 / 2 = 2.5.
    if (i == arcs)
      poles(++last) = arc[4], poles(++last) = arc[5];
    else // where the last leg of this arc's polygon meets the first one of the next arc's
      poles(++last) =
          arc[3].Translated(gp_Vec(arc[3], arc[4]) * ((node[1].at - node[-1].at) / (node[0].at - node[-1].at)));
  }
  return new Geom_BSplineCurve(poles, knots, times, 5);
}

// In a constraint, 1 asks for the tangent, 2 for the curvature and 3 for both. Without constraints
// the tangents and curvatures are ignored, and a point beyond the end of their set has none.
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
  // Emptied first, so that too few points or a failure leave no curve of an earlier run behind.
  _made = {};
  VEXPointRow row{3, {}};
  std::vector<Point> points;
  // The distance is taken from the last point that was kept, so a chain of tiny steps is not lost
  // as a whole. A dropped point takes its parameter and constraints with it.
  for (const Point& one : _points) // a point that is where the one before is adds nothing
    if (points.empty() || one.point.DistanceTo(points.back().point) > 1e-9) {
      points.push_back(one);
      row.points.insert(row.points.end(), {one.point.x, one.point.y, one.point.z});
    }
  // Reported as done all the same; GetCurve then returns null.
  if (points.size() < 2)
    return 0;
  std::vector<double> at = VEXSpreadParameters(row);
  // PointsOf gives a parameter to all points or to none, so the first one tells for all. Given
  // parameters replace the spread ones.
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
  // A copy, so that changes to one returned curve reach neither the stored result nor the curves
  // handed out later.
  const Handle(Geom_Curve) copy = Handle(Geom_Curve)::DownCast(made->Copy());
  return static_cast<VEXNurbsCurve*>(factory->Hold<VEXCurve>(VEXWrap(factory, copy)));
}

VEXCrvQuinticInterpolation* VEXCreateCrvQuinticInterpolation(VEXSoftwareConfiguration* configuration,
                                                             const VEXMathSetOfPointsND* points, const double* params,
                                                             const VEXMathSetOfPointsND* tangents,
                                                             const VEXMathSetOfPointsND* curvatures,
                                                             const int* constraints, VEXSkillValue skill) {
  // The set of points must be there, while the other inputs may be null. Parameters and
  // constraints, if given, need an entry for each point of the set, repeated ones included.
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
