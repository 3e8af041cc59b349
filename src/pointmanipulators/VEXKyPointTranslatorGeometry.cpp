/*
 * Puts the point on a geometry or takes it off. SetGeometry finds out what it was given and hands
 * it to one of four methods, which replace the old geometry, set the limits, the starting
 * parameter and the direction mode, and place the point at once if asked. The kind kept beside the
 * geometry is 0 for none, 1 for a surface, 2 for a curve, 3 for an edge, 4 for a wire and 5 for a
 * cloud. The reference position is set anew only when the kind changes.
 */
#include "VEXCldBody.h"
#include "VEXCldProjectionManager.h"
#include "VEXCloudOfPoints.h"
#include "VEXKyPointTranslator.h"
#include "VEXXHContext.h"

void VEXKyPointTranslator::SetGeometry(VEXGeometry* geometry, const VEXGeoFactory*, unsigned char setNow) {
  const int before = _GeometryKind;
  if (geometry && geometry == _Geometry)
    return;
  if (!geometry) {
    ReplaceGeometry(nullptr, 0);
  } else if (auto* body = dynamic_cast<VEXBody*>(geometry)) {
    // Only a body whose first domain has dimension 1 is taken as a wire; with another body the
    // point stays on what it had.
    if (body->GetDomain(1) && body->GetDomain(1)->GetDimension() == 1)
      StandOnWire(body, setNow);
  } else if (const auto* edge = dynamic_cast<VEXEdge*>(geometry)) {
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    // The limits must run from low to high, so an edge with its ends at 5 and 2 gets the limits 2
    // to 5.
    if (VEXCurve* curve = edge->GetCurve())
      StandOnCurve(curve, end < start ? VEXCrvLimits(end, start) : VEXCrvLimits(start, end), 3, setNow);
    else
      _GeometryKind = 3;
  } else if (auto* curve = dynamic_cast<VEXCurve*>(geometry)) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    StandOnCurve(curve, limits, 2, setNow);
  } else if (auto* surface = dynamic_cast<VEXSurface*>(geometry)) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    StandOnSurface(surface, limits, setNow);
  } else if (dynamic_cast<VEXCloudOfPoints*>(geometry) || dynamic_cast<VEXCldBody*>(geometry)) {
    StandOnCloud(geometry, setNow);
  }
  if (_GeometryKind != before)
    CloseDialog(); // it was made for another kind
}

void VEXKyPointTranslator::ReplaceGeometry(VEXGeometry* geometry, int kind) {
  // The lines and the loaded cloud belong to the old geometry, so they go before _Geometry and
  // _GeometryKind are overwritten. The unloading answers the Load in StandOnCloud.
  RemovePLines(false);
  if (IsOnCloud())
    VEXCldProjectionManager::Unload(_Geometry);
  _Geometry = geometry;
  _GeometryKind = kind;
}

void VEXKyPointTranslator::StandOnWire(VEXBody* wire, unsigned char setNow) {
  const bool isOther = _GeometryKind != 4;
  ReplaceGeometry(wire, 4);
  // Lengths are not offered in the panel on a wire, where the position is a ratio from 0 to 1 and
  // starts at 0.
  _State &= ~(AlwaysHasLengths | OffersLengths);
  _ScalarPosition = 0;
  if (isOther)
    SetInitialPosition(_ScalarPosition);
  _LowU = _LowV = _HighV = 0;
  _HighU = 1;
  RefreshPannel(1);
  _DirectionMode = 0;
  if (setNow)
    Set(_ScalarPosition, 0);
}

void VEXKyPointTranslator::StandOnCurve(VEXCurve* curve, const VEXCrvLimits& limits, int kind, unsigned char setNow) {
  const bool isOther = _GeometryKind != kind;
  ReplaceGeometry(curve, kind);
  _CurveLimits = limits;
  _CurveLimits.GetExtremities(_LowU, _HighU);
  _LowV = _HighV = 0;
  _CurveParam = _CurveLimits.GetLow();
  if (isOther)
    SetInitialPosition(_CurveParam);
  RefreshPannel(1);
  _DirectionMode = 0;
  if (setNow)
    Set(_CurveParam);
}

void VEXKyPointTranslator::StandOnSurface(VEXSurface* surface, const VEXSurLimits& limits, unsigned char setNow) {
  const bool isOther = _GeometryKind != 1;
  ReplaceGeometry(surface, 1);
  _SurfaceLimits = limits;
  _SurfaceLimits.GetExtremities(_LowU, _LowV, _HighU, _HighV);
  _SurfaceParam = _SurfaceLimits.GetLow();
  RefreshPannel(1);
  if (isOther)
    SetInitialPosition(_SurfaceParam);
  // The two directions start along U and V, and MoveOnSurface turns moves along them into shares
  // of the U and V spans.
  _Directions2D[0] = VEXMathDirection2D(1, 0);
  _Directions2D[1] = VEXMathDirection2D(0, 1);
  _DirectionMode = 1;
  CreatePLines(1);
  if (setNow)
    Set(_SurfaceParam, &_Directions2D[0], &_Directions2D[1], 0, 1);
}

void VEXKyPointTranslator::StandOnCloud(VEXGeometry* cloud, unsigned char setNow) {
  const bool isOther = _GeometryKind != 5;
  ReplaceGeometry(cloud, 5);
  // Comes after ReplaceGeometry, which would otherwise unload the cloud when the point was already
  // on one.
  VEXCldProjectionManager::Load(cloud);
  _State &= ~(AlwaysHasLengths | OffersLengths);
  if (isOther)
    SetInitialPosition(_Axis.GetOrigin());
  _LowU = _LowV = 0;
  _HighU = _HighV = 1;
  RefreshPannel(1);
  _DirectionMode = 1;
  if (setNow)
    Set(_Axis.GetOrigin(), nullptr, nullptr, nullptr, nullptr, 1);
}

void VEXKyPointTranslator::SetPositionOnCloud(const VEXMathPoint& point, const VEXGeometry* cloud) {
  if (!cloud || !IsOnCloud() || !CheckPositionValidity(point))
    return;
  VEXMathPoint foot = point;
  VEXMathVector normal;
  // Stays false if the projection fails, and the point then keeps the position asked for instead
  // of a foot on the cloud.
  bool isFound = false;
  VEXXHContext::Run(
      [&] { isFound = VEXCldProjectionManager::Project(point, const_cast<VEXGeometry*>(cloud), foot, normal); });
  _Axis.SetOrigin(isFound ? foot : point);
  const VEXMathPlane tangent(_Axis.GetOrigin(), VEXMathDirection(normal));
  _Directions[0] = tangent.GetFirstDirection();
  _Directions[1] = tangent.GetSecondDirection();
  // The last two directions are the opposites of the first two, which ComputeLocationOnGeometry
  // counts on when it folds the four into two.
  _Directions[2] = -_Directions[0];
  _Directions[3] = -_Directions[1];
  PlaceHandle();
  UpdateDirections(1);
  if (GetState(RefreshesItself))
    UpdateVisu();
  RefreshPannel(1);
  // The first position given to the point becomes its reference; later ones leave it alone.
  if (!_InitialPositionSet)
    SetInitialPosition(_Axis.GetOrigin());
  ManageRelativeMode(2);
}
