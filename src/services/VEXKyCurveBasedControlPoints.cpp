/*
 * Moves the control points next to the ends of a NURBS curve so that it leaves them with given
 * tangents and second derivatives. Two End objects work on one shared array of points and one knot
 * vector, so the order matters: both impose their conditions, the modification then settles the
 * curve, and only after that are very short tangents lengthened.
 */
#include <vector>

#include "VEXCrvVertexG2Modification.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKySoftwareModifications.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

namespace {

int GetLevel(VEXTopData* data) {
  return VEXKyGetLevel(data ? data->GetSoftwareConfiguration() : nullptr, ModifControlPointsFromVectors);
}

/// One arc while the degree allows it, else evenly spaced ones.
VEXKnotVector KnotsFor(int points, int level, int maximalOrder) {
  // The highest degree is 6 at level 0. At other levels it is one less than the maximal order, but
  // at least 1, and 15 if that order is 0 or above 15.
  const int most = level == 0 ? 6 : maximalOrder != 0 && maximalOrder < 16 ? std::max(maximalOrder - 1, 1) : 15;
  // At level 0, 7 points give degree 6 and one arc, while 10 points exceed the limit and give
  // degree 5 with 10 - 5 = 5 arcs.
  const int degree = points - 1 <= most ? points - 1 : std::min(most, 5);
  return VEXKnotVector(degree, 0, points - degree);
}

/// One end of a row of control points; everything counts from there inwards.
class End {
public:
  End(std::vector<VEXMathPoint>& points, const VEXKnotVector& knots, bool isLast)
      : _points(points), _knots(knots), _isLast(isLast) {}

  /// Places the control points beside the end. Answers the order that is fixed: -1 none, 1 tangent, 2 curvature.
  int Impose(const VEXMathVector* tangent, const VEXMathVector* second) {
    if (!tangent || tangent->Norm() == 0 || _points.size() < 3)
      return -1;
    // The tangent follows the direction of the curve, which at the last end points away from the
    // other control points.
    _inwards = _isLast ? -*tangent : *tangent;
    const int degree = _knots.GetDegree();
    const double first = GetKnot(1);
    // The first derivative at an end is the degree times the step to the next control point,
    // divided by the length of the first arc. For degree 5, an arc of 1 and a tangent of length
    // 10, the step is 2.
    Point(1) = Point(0) + _inwards * (first / degree);
    if (!second || second->Norm() == 0 || _points.size() < 4 || degree < 2)
      return 1;
    // A second derivative of nearly infinite size is taken as zero.
    const VEXMathVector bend = second->Norm() < 0.1 * VEXMathInfinite ? *second : VEXMathVector();
    const double reach = _knots.GetNumberOfKnots() > 2 && GetMultiplicity(1) < 2 ? GetKnot(2) : first;
    // Solves the end formula of the second derivative for the third point. With that derivative
    // zero, a first step of 2 and knots at 1 and 2, this point lies 4 beyond the second. In a
    // single arc, or at a multiple knot, the reach is the first arc itself.
    Point(2) = Point(1) + (bend * (first / (degree * (degree - 1))) + (Point(1) - Point(0)) / first) * reach;
    return 2;
  }

  /// A tangent too short to be seen still shows the way.
  void KeepTangent(double resolution) {
    // The direction is zero if Impose accepted no tangent, and then nothing moves.
    if (_inwards.SquareNorm() > 0 && Point(1).DistanceTo(Point(0)) < resolution)
      Point(1) += _inwards.Normalize() * (2 * resolution);
  }

private:
  VEXMathPoint& Point(std::size_t i) { return _points[_isLast ? _points.size() - 1 - i : i]; }
  // Knots count from 1. Of 6 knots, the last end sees number 6 as its 0 and number 5 as its 1.
  int Rank(int i) const { return _isLast ? _knots.GetNumberOfKnots() - i : i + 1; }
  double GetKnot(int i) const { return std::abs(_knots.GetKnot(Rank(i)) - _knots.GetKnot(Rank(0))); }
  int GetMultiplicity(int i) const { return _knots.GetKnotMultiplicity(Rank(i)); }

  std::vector<VEXMathPoint>& _points;
  const VEXKnotVector& _knots;
  const bool _isLast;
  VEXMathVector _inwards;
};

} // namespace

VEXKnotVector GetKnotsOfControlPoints(VEXTopData* data, int number, int maximalOrder) {
  return KnotsFor(number, GetLevel(data), maximalOrder);
}

HRESULT GetControlPointsFromVectors(VEXTopData* data, const VEXMathSetOfPointsND& given,
                                    const VEXMathVector* startTangent, const VEXMathVector* startSecond,
                                    const VEXMathVector* endTangent, const VEXMathVector* endSecond,
                                    VEXMathSetOfPointsND& result, int maximalOrder) {
  const int level = GetLevel(data);
  result = given;
  // Second derivatives alone have no effect; the points are then returned as given.
  if (!startTangent && !endTangent)
    return S_OK;
  const int number = result.GetNumberOfPoints();
  const auto factory = GetCurrentGeoFactory();
  if (number < 2 || !factory)
    return E_FAIL;

  std::vector<VEXMathPoint> points(static_cast<std::size_t>(number));
  for (int i = 0; i < number; ++i)
    result.GetPoint(i, points[static_cast<std::size_t>(i)]);
  // Copied before the ends move anything, since the way back to these positions is needed below.
  const std::vector<VEXMathPoint> free = points;
  const VEXKnotVector knots = KnotsFor(number, level, maximalOrder);
  End start(points, knots, false), end(points, knots, true);
  const int startOrder = start.Impose(startTangent, startSecond), endOrder = end.Impose(endTangent, endSecond);
  VEXMathSetOfVectors back(number); // for what no end holds
  for (int i = 0; i < number; ++i)
    back.SetVector(i, free[static_cast<std::size_t>(i)] - points[static_cast<std::size_t>(i)]);

  const bool done = VEXXHContext::Run([&] {
    const VEXTemporary<VEXNurbsCurve> curve(
        factory->CreateNurbsCurve(knots, 0, VEXMathSetOfPoints(number, points.data()), nullptr));
    const std::unique_ptr<VEXCrvVertexG2Modification> settled(VEXCreateCrvVertexG2Modification(
        factory, data ? data->GetSoftwareConfiguration() : nullptr, curve, startOrder, endOrder, back, 0));
    for (int i = 0; i < number; ++i)
      curve->GetOneControlPoint(i + 1, points[static_cast<std::size_t>(i)]);
  });
  if (!done)
    return E_FAIL;
  start.KeepTangent(factory->GetResolution());
  end.KeepTangent(factory->GetResolution());
  // The first and last points are never replaced, so the ends stay exactly as given.
  for (int i = 1; i < number - 1; ++i)
    result.ReplacePoint(i, points[static_cast<std::size_t>(i)]);
  return S_OK;
}
