/*
 * Moves a point over the faces of _SupportBody and changes the face when another one lies under
 * the hand. A move enters ComputeLocationOnGeometry, which asks CheckPositionValidity; this looks
 * for the face with FindFace and, if it is another, makes it the geometry, sets the reference at
 * the crossing and puts the point there. If the face stays, the base class moves the point along
 * it, with _isSearched holding back a second search. Distances are measured through temporary
 * bodies, so a search needs _GeoFactory.
 */
#include "VEXKyIsoParamPointTranslator.h"

#include <algorithm>

#include "VEXDistanceToBox.h"
#include "VEXFacePosition.h"
#include "VEXIntersection.h"
#include "VEXKyPointOnSurface.h"
#include "VEXKyScreen.h"
#include "VEXKyTopologyServices.h"
#include "VEXScopeExit.h"
#include "VEXTemporary.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

double GetDistanceToBox(const VEXFace* face, const VEXMathPoint& point) {
  VEXMathBox box;
  // 0 means that the face cannot be ruled out by its box, so FindFace measures it exactly.
  if (face->IsInfinite() || !VEXXHContext::Run([&] { face->GetBoundingBox(box); }))
    return 0;
  return VEXDistanceToBox(point, box);
}

bool IsOnFace(const VEXSurParam& param, VEXFace* face) {
  constexpr short outside = 1;
  VEXPositionPtFaceOperator position(nullptr, {param}, face);
  position.Run();
  return position.GetLocation() != outside;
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
  // The limits of the surface stand in when those of the face cannot be had.
  VEXXHContext::Run([&] { face->GetLimits(limits); });
  StandOn(std::make_unique<VEXKyPointOnSurface>(face->GetSurface(), limits), setNow);
}

// Which face is under the hand

double VEXKyIsoParamPointTranslator::Measure(VEXCell* cell, const VEXMathPoint& point, VEXMathPoint* foot) const {
  // Remains infinite when the measuring fails, so such a cell loses against a measured one.
  double distance = VEXMathInfinite;
  VEXBody *alone = nullptr, *from = nullptr;
  VEXPoint *place = _GeoFactory->CreatePoint(point), *given = nullptr, *on = nullptr;
  // Runs on every way out. What was built on others goes before them: the bodies before the point
  // at place.
  const VEXScopeExit remove([&] {
    for (VEXGeometry* made : std::initializer_list<VEXGeometry*>{given, on, alone, from, place})
      _GeoFactory->Remove(made);
  });
  VEXXHContext::Run([&] {
    VEXTopData data;
    from = CreateVertexFromPoint(place);
    CreateBodyFromCell(_GeoFactory, cell, 0, alone, &data);
    VEXDistanceMinBodyBody nearest(_GeoFactory, &data, from, alone);
    distance = nearest.GetDistance();
    if (!foot)
      return;
    nearest.GetPoints(given, on);
    *foot = on->GetMathPoint();
  });
  return distance;
}

VEXFace* VEXKyIsoParamPointTranslator::FindFace(const VEXMathPoint& point) const {
  if (!_GeoFactory || !_SupportBody)
    return nullptr;
  VEXListPtrVEXCell faces;
  _SupportBody->GetAllCells(faces, 2);

  // The present face gives the first bound; only what lies nearer has to be measured.
  const bool isOnBody = _Face && _Face->BelongsTo(_SupportBody);
  const double resolution = _GeoFactory->GetResolution(), present = isOnBody ? Measure(_Face, point) : VEXMathInfinite;
  double least = present;
  std::vector<std::pair<double, VEXFace*>> measured;
  for (VEXCell* cell : faces) {
    auto* face = static_cast<VEXFace*>(cell);
    // The box gives a lower bound of the distance: with 2 as the least so far, a box 5 away is
    // skipped, while one 1 away has its face measured.
    if (face != _Face && GetDistanceToBox(face, point) > least + resolution)
      continue;
    const double distance = face == _Face ? present : Measure(face, point);
    if (distance < resolution)
      return face;
    least = std::min(least, distance);
    measured.emplace_back(distance, face);
  }
  std::vector<VEXFace*> nearest;
  // Checked again against the final bound, since it may have sunk after a face was noted. With a
  // resolution of 0.001, faces at 2 and 2.0005 both stay and FindSeen decides.
  for (const auto& [distance, face] : measured)
    if (distance <= least + resolution)
      nearest.push_back(face);
  return nearest.size() > 1 ? FindSeen(nearest, point) : nearest.empty() ? nullptr : nearest.front();
}

/// Past a sharp edge the faces on both sides are equally near. The hand is on that which is seen there; over none of
/// them it stays on its own.
VEXFace* VEXKyIsoParamPointTranslator::FindSeen(const std::vector<VEXFace*>& faces, const VEXMathPoint& hand) const {
  const VEXKyScreen screen;
  const VEXMathLine sight = _part.ToPart(screen.GetSight(_part.ToScene(hand)));
  // In perspective depth counts from the eye, and a hit at 0 or less is not in front of it. In a
  // parallel view the line starts at the hand, so negative depths lie before it and count.
  const double eye = screen.IsPerspective() ? 0 : -VEXMathInfinite;
  const VEXTemporary<VEXCurve> line(_GeoFactory->CreateLine(sight.GetOrigin(), sight.GetDirection()));
  VEXFace *const present = _Face, *seen = std::ranges::count(faces, present) ? present : faces.front();
  double least = VEXMathInfinite;
  for (VEXFace* face : faces)
    VEXXHContext::Run([&] {
      // The whole surface is met, so IsOnFace drops hits beyond the edges; of the rest the least
      // depth wins, 7 before 12.
      VEXIntersection meeting(_GeoFactory, nullptr, line, nullptr, face->GetSurface());
      for (int i = 1; i <= meeting.GetNumberOfPoints(); ++i) {
        VEXSurParam param;
        meeting.GetParam(i, 2, param);
        const double depth = (meeting.GetMathPoint(i) - sight.GetOrigin()) * sight.GetDirection();
        if (depth <= eye || depth >= least || !IsOnFace(param, face))
          continue;
        least = depth;
        seen = face;
      }
    });
  return seen;
}

/// Where the way from another face leads over their border, or onto this one without any.
VEXMathPoint VEXKyIsoParamPointTranslator::FindCrossing(const VEXFace* from, const VEXMathPoint& reached) const {
  VEXListPtrVEXCell borders;
  // _Face must already be the new face here, so SetGeometry comes before this call. Of the common
  // cells only edges are measured; shared vertices are passed over.
  if (from)
    _Face->GetCommonBorder(from, borders);
  double least = VEXMathInfinite;
  VEXMathPoint crossing = reached;
  for (VEXCell* border : borders)
    if (VEXMathPoint foot; border->GetDimension() == 1)
      if (const double distance = Measure(border, reached, &foot); distance < least) {
        least = distance;
        crossing = foot;
      }
  return crossing;
}

VEXSurParam VEXKyIsoParamPointTranslator::FindParam(const VEXMathPoint& point) {
  VEXSurParam param;
  GetPosition(param);
  VEXMathPoint foot;
  GetSnapTargetPosition(_Face->GetSurface(), point, foot, param, VEXCurve_var());
  return param;
}

unsigned char VEXKyIsoParamPointTranslator::CheckPositionValidity(const VEXMathPoint& point) {
  if (!VEXKyPointTranslator::CheckPositionValidity(point))
    return 0;
  const VEXFace_var face = _isSearched || _keepsSupport ? nullptr : FindFace(point), before = _Face;
  if (!face || face == before)
    return 1;
  VEXMathPoint reached = point;
  Measure(face, point, &reached);
  SetGeometry(face, _GeoFactory, 0);
  // The reference is set before the point, so the way on the new face counts from the border and
  // Set does not take its own place as reference.
  SetInitialPosition(FindParam(FindCrossing(before, reached)));
  Set(FindParam(reached), &_Directions2D[0], &_Directions2D[1], 0, 1);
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
  // Cleared on every exit, or later moves would not look for another face.
  const VEXScopeExit searchAgain([this] { _isSearched = false; });
  return VEXKyPointTranslator::ComputeLocationOnGeometry(way, byStep, direction, fromDialog);
}

unsigned char VEXKyIsoParamPointTranslator::CheckSurParamValidity(VEXSurParam& param) {
  VEXSurParam now;
  GetPosition(now);
  // A copy of the present parameter shows whether the point is within its limits now. Only then is
  // a new parameter corrected; if the point is already further out than the tolerance, the new one
  // passes unchanged. The result is 1 either way.
  VEXSurParam inside = now;
  VEXKyPointTranslator::CheckSurParamValidity(inside);
  const double outside = std::max(std::abs(inside.GetU() - now.GetU()), std::abs(inside.GetV() - now.GetV()));
  if (!(param == now) && outside <= _ParameterTolerance)
    VEXKyPointTranslator::CheckSurParamValidity(param);
  return 1;
}
