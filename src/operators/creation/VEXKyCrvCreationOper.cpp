/*
 * Makes an edge from points in one of three ways: with the points as poles of a NURBS curve, by
 * interpolation through them, or by smoothing near them. Setting the points sizes the lists of
 * tangents and curvatures, so vectors have to come after the points. Run chooses the way by
 * creation type and software level. Three of the four makers end in MakeEdge, while
 * SmoothNearPoints gets its body from the smoothing itself.
 */
#include "VEXKyCrvCreationOper.h"

#include <memory>

#include "VEXCrvQuinticInterpolation.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologyServices.h"
#include "VEXLiss.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

VEXKyCrvCreationOper::VEXKyCrvCreationOper(VEXGeoFactory* factory, VEXTopData* data)
    : _factory(factory), _data(data), _maxDeviation(factory ? factory->GetResolution() : 0.001) {}

void VEXKyCrvCreationOper::SetPoints(const VEXMathSetOfPointsND& points) {
  // Has to compare before the points are replaced, since CountPoints reads the old set.
  if (points.GetNumberOfPoints() != CountPoints())
    SetDeviations(nullptr);
  _points.emplace(points);
  for (Vectors* vectors : {&_tangents, &_curvatures})
    vectors->assign(static_cast<std::size_t>(CountPoints()), std::nullopt);
}

void VEXKyCrvCreationOper::GetPoints(VEXMathSetOfPointsND& points) const {
  if (_points)
    points = *_points;
}

void VEXKyCrvCreationOper::Set(Vectors& vectors, int point, const VEXMathVector& vector) {
  // Points count from 1, the list from 0. A number outside it is ignored, as is any number before
  // there are points.
  if (point >= 1 && point <= static_cast<int>(vectors.size()))
    vectors[static_cast<std::size_t>(point - 1)] = vector;
}

const VEXMathVector* VEXKyCrvCreationOper::Get(const Vectors& vectors, std::size_t i) {
  // Callers subtract 1 without a check: point 0 wraps round to the largest size_t, so this one
  // comparison turns away both sides of the range.
  return i < vectors.size() && vectors[i] ? &*vectors[i] : nullptr;
}

void VEXKyCrvCreationOper::SetTangentVectors(const VEXMathVector* onePerPoint) {
  // Reads as many vectors as there are points, so the array must be that long. Null leaves the
  // tangents as they are.
  if (onePerPoint)
    _tangents.assign(onePerPoint, onePerPoint + _tangents.size());
}

void VEXKyCrvCreationOper::SetCurvatureVectors(const VEXMathVector* onePerPoint) {
  if (onePerPoint)
    _curvatures.assign(onePerPoint, onePerPoint + _curvatures.size());
}

void VEXKyCrvCreationOper::GetTangentVector(int point, VEXMathVector& tangent) const {
  if (const VEXMathVector* known = Get(_tangents, static_cast<std::size_t>(point) - 1))
    tangent = *known;
}

void VEXKyCrvCreationOper::GetCurvatureVector(int point, VEXMathVector& curvature) const {
  const auto i = static_cast<std::size_t>(point) - 1;
  if (const VEXMathVector* known = Get(_curvatures, i); known && Get(_tangents, i))
    curvature = *known;
}

void VEXKyCrvCreationOper::SetMaxNumberOfArcs(int arcs) {
  if (_imposed.empty())
    _maxArcs = arcs;
}

void VEXKyCrvCreationOper::SetDeviations(const double* onePerPoint) {
  _imposed.clear();
  // With five points, deviations 0, 0, 0.01, 0, 0 impose points 2 and 4 and allow 3 arcs. The
  // zeros at both ends impose nothing, and 0.01 raises a maximum of 0.001. The maximum never falls
  // here.
  for (int i = 0; onePerPoint && i < CountPoints(); ++i)
    if (onePerPoint[i] == 0 && i > 0 && i < CountPoints() - 1)
      _imposed.push_back(i + 1);
    else
      _maxDeviation = std::max(_maxDeviation, onePerPoint[i]);
  if (!_imposed.empty())
    _maxArcs = static_cast<int>(_imposed.size()) + 1;
}

void VEXKyCrvCreationOper::GetSymmetryPlane(VEXMathPlane& plane) const {
  if (_symmetryPlane)
    plane = *_symmetryPlane;
}

void VEXKyCrvCreationOper::Run() {
  const int level = VEXKyGetLevel(_data ? _data->GetSoftwareConfiguration() : nullptr, ModifCrvCreation);
  const bool canRun = _factory && CountPoints() >= 2;
  // An unknown type leaves the earlier result standing, whereas a missing factory or fewer than
  // two points clears it below.
  if (canRun && _type != VEXKyControlPoints && _type != VEXKyThroughPoints && _type != VEXKyNearPoints)
    return;
  _result = nullptr;
  if (!canRun)
    return;
  if (_type == VEXKyControlPoints)
    _result = TakeAsControlPoints(level);
  else if (_type == VEXKyThroughPoints)
    _result = GoThroughPoints();
  else
    _result = level >= 1 ? SmoothNearPoints(level) : StayNearPoints();
}

/// The curve stays only as long as the edge.
VEXBody* VEXKyCrvCreationOper::MakeEdge(VEXCurve* curve) const {
  const VEXTemporary<VEXCurve> released(curve);
  VEXEdge* edge = nullptr;
  return CreateEdgeFromCurve(_factory, curve, edge, nullptr, _data);
}

VEXBody* VEXKyCrvCreationOper::TakeAsControlPoints(int level) const {
  const int number = CountPoints(), maxOrder = level == 0 ? 8 : std::max(_maxOrder, 0);
  // Without data to work with, the points themselves become the poles.
  VEXMathSetOfPointsND set = *_points;
  if (_data) {
    const auto last = static_cast<std::size_t>(number) - 1;
    // Only the vectors of the first and last point count here; inner ones have no effect on
    // control points.
    GetControlPointsFromVectors(_data, *_points, Get(_tangents, 0), Get(_curvatures, 0), Get(_tangents, last),
                                Get(_curvatures, last), set, maxOrder);
  }
  VEXMathSetOfPoints poles(number);
  for (int i = 0; i < number; ++i) {
    VEXMathPoint pole;
    set.GetPoint(i, pole);
    poles.SetPoint(i, pole);
  }
  // Matters at level 0 only. Four points give degree 3 and 4 - 3 = 1; eight give degree 5 and 8 -
  // 5 = 3.
  const int degree = std::min(number - 1, 5);
  const VEXKnotVector knots =
      level == 0 ? VEXKnotVector(degree, 0, number - degree) : GetKnotsOfControlPoints(_data, number, maxOrder);
  return MakeEdge(_factory->CreateNurbsCurve(knots, 0, poles, nullptr));
}

VEXBody* VEXKyCrvCreationOper::GoThroughPoints() const {
  const int number = CountPoints();
  VEXMathSetOfPointsND tangents(3, number), curvatures(3, number);
  std::vector<int> constraints;
  for (std::size_t i = 0; i < _tangents.size(); ++i) {
    const VEXMathVector *tangent = Get(_tangents, i), *curvature = Get(_curvatures, i);
    // The sets need an entry for every point to stay in step with it, so a missing vector is
    // filled with VEXMathI. The code below tells what counts: 0 neither, 1 the tangent, 2 the
    // curvature, 3 both.
    tangents.AddPoint(VEXMathO + (tangent ? *tangent : VEXMathI));
    curvatures.AddPoint(VEXMathO + (curvature ? *curvature : VEXMathI));
    constraints.push_back((tangent ? 1 : 0) + (curvature ? 2 : 0));
  }
  const std::unique_ptr<VEXCrvQuinticInterpolation> interpolation(
      VEXCreateCrvQuinticInterpolation(&*_points, nullptr, &tangents, &curvatures, constraints.data(), 1));
  interpolation->SetOption(1);
  interpolation->Run();
  return MakeEdge(interpolation->GetCurve(_factory));
}

VEXBody* VEXKyCrvCreationOper::StayNearPoints() {
  // This way takes tangents at the two ends only; inner tangents and all curvatures are left out.
  const VEXMathVector *start = Get(_tangents, 0), *end = Get(_tangents, _tangents.size() - 1);
  VEXMathSetOfPointsNDTwoTangents points(3, CountPoints(), start ? *start : VEXMathVector(),
                                         end ? *end : VEXMathVector());
  points.AddSet(*_points);
  const std::unique_ptr<VEXLiss> smoothing(CreateLiss(_factory, &points, _maxDeviation, 1));
  // The degree is one less than the order, so 6 gives 5. Orders below 2 count as 2, which keeps
  // the degree at 1 or more.
  smoothing->SetDegree(std::max(_order, 2) - 1);
  smoothing->SetMaxArcs(_maxArcs);
  smoothing->SetEndTangents(1);
  const std::vector<int> codes(_imposed.size(), 2);
  smoothing->SetImposedPoints(static_cast<int>(_imposed.size()), _imposed.data(), codes.data());
  smoothing->Run();
  return MakeEdge(smoothing->GetCurve());
}

VEXBody* VEXKyCrvCreationOper::SmoothNearPoints(int level) {
  const std::unique_ptr<VEXMultiSmoothing> smoothing(VEXCbtCreateMultiSmoothing(_factory, _data, 1, &*_points, 0));
  // A maximum order goes before a fixed one. SetOrder puts it back to 0, and so returns to the
  // fixed degree.
  if (_maxOrder > 0)
    smoothing->SetMaxDegree(std::max(_maxOrder, 2) - 1);
  else
    smoothing->SetDegree(std::max(_order, 2) - 1);
  smoothing->SetTolerance(1, _maxDeviation);
  if (level >= 3)
    smoothing->SetToleranceMode(1, 1);
  // The limit on arcs is passed on only where no inner point is imposed.
  if (_imposed.empty())
    smoothing->SetMaxArcs(_maxArcs);
  for (const int end : {1, CountPoints()})
    smoothing->SetPointConstraint(1, end);
  for (const int point : _imposed) {
    smoothing->SetPointConstraint(1, point);
    smoothing->SetImposed(1, point);
  }
  for (int point = 1; point <= CountPoints(); ++point) {
    const auto i = static_cast<std::size_t>(point) - 1;
    // A zero vector has no direction to normalise, so it counts as not given.
    if (const VEXMathVector* tangent = Get(_tangents, i); tangent && tangent->SquareNorm() > 0) {
      // Once the vector counted as it is, then only its direction, now both apart.
      const VEXMathVector direction = VEXMathDirection(*tangent);
      // A tangent (0, 0, 2) goes in as (0, 0, 2) with 1 below level 4, as (0, 0, 1) with 1 at
      // level 4, and as (0, 0, 1) with 2 from level 5 on.
      smoothing->SetTangent(1, point, level < 4 ? tangent : &direction, level < 5 ? 1 : tangent->Norm());
    }
    if (const VEXMathVector* curvature = Get(_curvatures, i); curvature && curvature->SquareNorm() > 0) {
      const double radius = curvature->Norm();
      // The vector's length is the radius. From a tenth of VEXMathInfinite upwards it is passed as
      // 0.
      smoothing->SetCurvature(1, point, radius < 0.1 * VEXMathInfinite ? radius : 0, VEXMathDirection(*curvature));
    }
  }
  smoothing->SetParameterization(_parameterization, 0.25);
  smoothing->SetIterations(_iterations);
  VEXBody* result = nullptr;
  VEXXHContext::Run([&] {
    smoothing->Run();
    result = smoothing->GetResult();
  });
  return result;
}
