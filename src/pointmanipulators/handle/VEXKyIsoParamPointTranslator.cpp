#include "VEXKyIsoParamPointTranslator.h"

#include <algorithm>

#include "VEXDistanceToBox.h"
#include "VEXKyPointOnSurface.h"
#include "VEXKyTopologyServices.h"
#include "VEXScopeExit.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

double GetDistanceToBox(const VEXFace* face, const VEXMathPoint& point) {
  VEXMathBox box;
  if (face->IsInfinite() || !VEXXHContext::Run([&] { face->GetBoundingBox(box); }))
    return 0;
  return VEXDistanceToBox(point, box);
}

} // namespace

VEXKyIsoParamPointTranslator::VEXKyIsoParamPointTranslator(VEXCommand* father, VEXBody* support)
    : VEXClass(father, 0, 0, VEXSymbolType(5), 1, 0), _SupportBody(support) {}

VEXKyIsoParamPointTranslator::~VEXKyIsoParamPointTranslator() {
  if (VEXGeoFactory* factory = _SupportBody ? _SupportBody->GetContainer() : nullptr)
    factory->Remove(_SupportBody);
}

void VEXKyIsoParamPointTranslator::UpdateSupportBody(VEXBody* body) {
  if (_SupportBody) {
    if (!_GeoFactory)
      return;
    _GeoFactory->Remove(_SupportBody);
    _Face = nullptr;
  }
  _SupportBody = body;
}

void VEXKyIsoParamPointTranslator::SetGeometry(VEXGeometry* geometry, const VEXGeoFactory* factory,
                                               unsigned char setNow) {
  auto* face = dynamic_cast<VEXFace*>(geometry);
  if (!geometry) {
    _Face = nullptr;
    return VEXKyPointTranslator::SetGeometry(nullptr, factory, setNow);
  }
  if (!face || !face->GetSurface())
    return CloseDialog();
  _Face = face;
  VEXSurLimits limits;
  face->GetSurface()->GetLimits(limits);
  VEXXHContext::Run([&] { face->GetLimits(limits); });
  StandOn(std::make_unique<VEXKyPointOnSurface>(face->GetSurface(), limits), setNow);
}

// Which face is under the hand

double VEXKyIsoParamPointTranslator::Measure(VEXFace* face, VEXBody* point, VEXMathPoint* foot) const {
  double distance = VEXMathInfinite;
  VEXBody* alone = nullptr;
  VEXPoint *given = nullptr, *on = nullptr;
  const VEXScopeExit remove([&] {
    for (VEXGeometry* made : std::initializer_list<VEXGeometry*>{given, on, alone})
      _GeoFactory->Remove(made);
  });
  VEXXHContext::Run([&] {
    VEXTopData data;
    CreateBodyFromCell(_GeoFactory, face, 0, alone, &data);
    VEXDistanceMinBodyBody nearest(_GeoFactory, &data, point, alone);
    distance = nearest.GetDistance();
    if (!foot)
      return;
    nearest.GetPoints(given, on);
    *foot = on->GetMathPoint();
  });
  return distance;
}

VEXFace* VEXKyIsoParamPointTranslator::FindFace(const VEXMathPoint& point, VEXMathPoint& foot) const {
  if (!_GeoFactory || !_SupportBody)
    return nullptr;
  VEXCartesianPoint* place = _GeoFactory->CreatePoint(point);
  VEXBody* body = nullptr;
  const VEXScopeExit remove([&] {
    _GeoFactory->Remove(body);
    _GeoFactory->Remove(place);
  });
  VEXXHContext::Run([&] { body = CreateVertexFromPoint(place); });
  if (!body)
    return nullptr;
  VEXListPtrVEXCell faces;
  _SupportBody->GetAllCells(faces, 2);

  // The present face gives the first bound; only what lies nearer has to be measured.
  const bool isOnBody = _Face && _Face->BelongsTo(_SupportBody);
  const double resolution = _GeoFactory->GetResolution(), present = isOnBody ? Measure(_Face, body) : VEXMathInfinite;
  double bound = present, least = VEXMathInfinite;
  VEXFace* best = nullptr;
  for (VEXCell* cell : faces) {
    auto* face = static_cast<VEXFace*>(cell);
    if (face != _Face && GetDistanceToBox(face, point) > std::max(bound, resolution))
      continue;
    const double distance = face == _Face ? present : Measure(face, body);
    bound = std::min(bound, distance);
    if (distance >= least && best)
      continue;
    least = distance;
    best = face;
    if (distance < resolution)
      break;
  }
  if (best && best != _Face)
    Measure(best, body, &foot);
  return best;
}

unsigned char VEXKyIsoParamPointTranslator::CheckPositionValidity(const VEXMathPoint& point) {
  if (!VEXKyPointTranslator::CheckPositionValidity(point))
    return 0;
  if (_isSearched)
    return 1;
  VEXMathPoint foot = point;
  VEXFace* face = FindFace(point, foot);
  if (!face || face == _Face)
    return 1;
  SetGeometry(face, _GeoFactory, 0);
  VEXSurParam param;
  GetPosition(param);
  GetSnapTargetPosition(face->GetSurface(), foot, foot, param, VEXCurve_var());
  Set(param, &_Directions2D[0], &_Directions2D[1], 0, 1);
  return 1;
}

unsigned char VEXKyIsoParamPointTranslator::ComputeLocationOnGeometry(const VEXMathVector& way, unsigned char byStep,
                                                                      short direction, unsigned char fromDialog) {
  const VEXFace* before = _Face;
  if (const unsigned char valid = CheckPositionValidity(_Axis.GetOrigin() + way); valid != 1)
    return valid;
  if (_Face != before)
    return 1; // it is there already
  _isSearched = true;
  const VEXScopeExit searchAgain([this] { _isSearched = false; });
  return VEXKyPointTranslator::ComputeLocationOnGeometry(way, byStep, direction, fromDialog);
}

unsigned char VEXKyIsoParamPointTranslator::CheckSurParamValidity(VEXSurParam& param) {
  VEXSurParam now;
  GetPosition(now);
  VEXSurParam inside = now;
  VEXKyPointTranslator::CheckSurParamValidity(inside);
  const double outside = std::max(std::abs(inside.GetU() - now.GetU()), std::abs(inside.GetV() - now.GetV()));
  if (!(param == now) && outside <= _ParameterTolerance)
    VEXKyPointTranslator::CheckSurParamValidity(param);
  return 1;
}
