/*
 * Finds what a dragged point can snap to under the mouse and draws where that would lead it.
 * SearchSnapTarget collects the picked paths and tries vertices, grid elements, curves and shown
 * figures in that order until one fits. A hit leaves the target in _PickedTargetPoint, and the
 * support derives _SnapPoint and _snapPlace from it; ShowTarget then reads these, so it must run
 * last. The GetSnapTargetPosition overloads do the geometry of leading a target onto directions, a
 * curve, a surface or a wire. SnapToMinCorner works apart from this search and really moves the
 * point to a near end.
 */
#include "VEX3DLineRep.h"
#include "VEX3DPointRep.h"
#include "VEXCompanion.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXIBRepAccess.h"
#include "VEXIRepBRepPHVGridLine.h"
#include "VEXIRepBRepPHVGridPoint.h"
#include "VEXKy3DExtendedLineRep.h"
#include "VEXKy3DLineGP.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKyPartsAlong.h"
#include "VEXKyPointOnCurve.h"
#include "VEXKyPointOnSurface.h"
#include "VEXKyPointOnWire.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyShowInPart.h"
#include "VEXKyTopologyServices.h"
#include "VEXLineType.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"
#include "VEXSO.h"
#include "VEXUILevelManager.h"
#include "VEXXHContext.h"

namespace {

enum SnapTargets { Points = 2, Lines = 4, OwnFigures = 8 }; // bits of the snapping mode

} // namespace

/// What one move of a drag looks for and has found.
struct VEXKyPointTranslator::SnapSearch {
  // 0 for no single direction, otherwise 1 to 4 as an entry of _Directions counted from one.
  short direction;
  bool wantsPoints, wantsLines, wantsFigures;
  // hasTriedVertex is also set when the vertex was refused; it tells ShowTarget that _PickPoint
  // belongs to this search.
  bool hasTriedVertex = false, isGridLine = false;
  VEXMathDirection lineDirection;
};

// Shift turns each answer round. With mode 2, points snap and lines don't; with Shift held, lines
// and own figures snap and points don't.
bool VEXKyPointTranslator::IsSnapping(int mode, int bits) const { return ((mode & bits) != 0) != (_ShiftKeyOn != 0); }

void VEXKyPointTranslator::GetSnapTargetPath(VEXPathElement*& path) const {
  // Without a target path the caller's pointer is left untouched, so it has to be initialised
  // before the call.
  if (!_SnapTargetPath)
    return;
  path = _SnapTargetPath;
  // The caller gets a reference of its own and has to release it.
  path->AddRef();
}

void VEXKyPointTranslator::SearchSnapTarget(VEXCommand* sender, VEXNotification* notification, short direction,
                                            int mode) {
  SnapSearch search{.direction = direction,
                    .wantsPoints = IsSnapping(mode, Points),
                    .wantsLines = IsSnapping(mode, Lines),
                    .wantsFigures = IsSnapping(mode, OwnFigures)};
  // Ignored paths are dropped once here, so the vertex, grid and curve searches needn't ask again.
  // Without a companion the list stays empty and only SnapOnReps can still find something.
  std::vector<VEXPathElement_var> under;
  if (const auto all = VEXGetCompanion<VEXSO>(sender, notification, VEXManipulator::PickAllUnder))
    for (const VEXPathElement_var& path : all->GetElements())
      if (!IsIgnored(path))
        under.push_back(path);
  // Tries one kind of target on the paths in pick order and keeps the path of the first hit.
  // SnapOnReps doesn't go through here, so its hits set no path.
  const auto isTarget = [&](auto snap) {
    for (const VEXPathElement_var& path : under)
      if ((this->*snap)(search, path)) {
        _SnapTargetPath = path;
        return true;
      }
    return false;
  };
  // The kind outweighs the pick order: a vertex on the last path wins over a curve on the first.
  // The grid has no condition here because SnapOnGrid checks points and lines itself.
  if ((search.wantsPoints && isTarget(&VEXKyPointTranslator::SnapOnVertex)) ||
      isTarget(&VEXKyPointTranslator::SnapOnGrid) ||
      (search.wantsLines && isTarget(&VEXKyPointTranslator::SnapOnCurve)) ||
      (search.wantsFigures && SnapOnReps(search, notification)))
    ShowTarget(search);
}

bool VEXKyPointTranslator::IsIgnored(VEXPathElement* path) const {
  if (const VEXISpecObject_var spec = path; _SpecToIgnore && spec == _SpecToIgnore)
    return true;
  // The path is asked for its body only if there is one to ignore; otherwise access stays null and
  // the answer is no.
  const VEXIBRepAccess_var access = _BodyToIgnore ? VEXIBRepAccess_var(path) : VEXIBRepAccess_var();
  VEXBody_var body;
  // If Run reports failure, the body isn't compared and the path remains a candidate.
  return access && VEXXHContext::Run([&] { body = VEXBody_var::Take(access->GetBody()); }) && body == _BodyToIgnore;
}

// Targets

bool VEXKyPointTranslator::SnapOnVertex(SnapSearch& search, VEXPathElement* path) {
  const VEXIBRepAccess_var access = path;
  VEXCell_var cell;
  VEXBody_var body;
  if (!access || !VEXXHContext::Run([&] {
        cell = VEXCell_var::Take(access->GetSelectedCell());
        body = VEXBody_var::Take(access->GetBody());
      }))
    return false;
  // _VertexToIgnore is tested first, so that a null one can't match a null cell.
  if (!body || (_VertexToIgnore && cell == _VertexToIgnore))
    return false;
  VEXMathPlane plane;
  VEXMathPoint eye;
  // The plane and the eye only fill the signature; the ManageSnapping below uses neither them nor
  // the viewer and the two numbers.
  const bool isFound = ManageSnapping(body, cell, search.direction, plane, eye, nullptr, 0, 0);
  // Remembers where the point stands, for ShowTarget to compare with the snap point. This happens
  // even if the cell was no vertex.
  _PickPoint = _Axis.GetOrigin();
  search.hasTriedVertex = true;
  return isFound;
}

unsigned char VEXKyPointTranslator::ManageSnapping(VEXBody_var& body, VEXCell_var& cell, short direction, VEXMathPlane&,
                                                   VEXMathPoint&, VEX3DViewer*, double, double) {
  // The cast gives null for an edge, a face or a missing cell, and then nothing is changed.
  const VEXVertex_var vertex = dynamic_cast<VEXVertex*>(static_cast<VEXCell*>(cell));
  if (!body || !vertex)
    return 0;
  ComputeSnapTarget(body, vertex, vertex->GetMathPoint(), direction);
  return 1;
}

void VEXKyPointTranslator::ComputeSnapTarget(const VEXBody_var& body, const VEXVertex_var& vertex,
                                             const VEXMathPoint& point, short direction) {
  _PickedTargetPoint = point;
  // The target is first treated as a mere point in space. SnapToVertex gets the same two results
  // afterwards, so what it writes from the topology stands.
  TakeTarget(direction, nullptr);
  if (body && vertex)
    _support->SnapToVertex(body, vertex, _SnapPoint, _snapPlace);
}

void VEXKyPointTranslator::TakeTarget(short direction, const VEXCurve_var& crossing) {
  _support->SnapTo(*this, _PickedTargetPoint, direction, crossing, _SnapPoint, _snapPlace);
}

bool VEXKyPointTranslator::SnapOnGrid(SnapSearch& search, VEXPathElement* path) {
  if (!VEXUILevelManager::PHV_TOLVAN())
    return false;
  VEXBaseUnknown_var grid;
  // On one path a grid point is preferred to a grid line, which is tried only if no point was
  // found or wanted.
  if (search.wantsPoints)
    grid = VEXIRepBRepPHVGridPoint_var(path);
  if (!grid && search.wantsLines)
    grid = VEXIRepBRepPHVGridLine_var(path);
  if (const VEXVar<VEXLine> line = grid) {
    const VEXMathLine along = line->GetMathLine();
    // The target is the line's origin, not the spot under the mouse; the line itself goes along as
    // the crossing curve.
    _PickedTargetPoint = along.GetOrigin();
    search.lineDirection = along.GetDirection();
    search.isGridLine = true;
    TakeTarget(search.direction, static_cast<VEXLine*>(line));
    return true;
  }
  // Also null when grid is, so a path without a wanted grid element ends here.
  const VEXPoint_var point = grid;
  if (!point)
    return false;
  _PickedTargetPoint = point->GetMathPoint();
  TakeTarget(search.direction, nullptr);
  return true;
}

/// The curve on which the point slides would lead it nowhere but to its ends. These are picked first beside them, but
/// are no curves.
bool VEXKyPointTranslator::SnapOnCurve(SnapSearch& search, VEXPathElement* path) {
  const VEXCurve_var curve = path;
  const VEXVar<VEXGraphicElementIntersection> picked = path;
  const VEXIBRepAccess_var access = path;
  if (!curve || !picked || _support->IsOn(curve) || (access && access->GetDimension() == 0))
    return false;
  // Of the targets in this search, only this one comes from the pick itself and has to pass
  // through ToPart.
  _PickedTargetPoint = _part.ToPart(picked->GetIntersectionPoint());
  TakeTarget(search.direction, curve);
  return true;
}

/// Points and lines that other interactors show, also under something else of theirs. The last one along a path counts.
bool VEXKyPointTranslator::SnapOnReps(SnapSearch& search, VEXNotification* notification) {
  const auto* drag = dynamic_cast<VEXManipulate*>(notification);
  // Other notifications than a drag carry no act here, so they find no figures.
  VEXViewAct* act = drag ? drag->GetAct() : nullptr;
  if (!act)
    return false;
  for (const VEXPick& pick : act->GetPicks()) {
    std::optional<VEXMathPoint> target;
    for (const VEXRep* rep : pick.reps)
      if (const auto* point = dynamic_cast<const VEXKy3DPointRep*>(rep); point && point != _PointRep)
        target = point->GetAbsolutePosition();
      else if (const auto* line = dynamic_cast<const VEXKy3DExtendedLineRep*>(rep))
        target = line->GetAbsoluteCenter();
    if (!target)
      continue;
    // Without body and vertex, ComputeSnapTarget skips the step for topology.
    ComputeSnapTarget(nullptr, nullptr, *target, search.direction);
    return true;
  }
  return false;
}

// Where targets lead

void VEXKyPointTranslator::GetSnapTargetPosition(const VEXMathPoint& target, short direction, VEXMathPoint& result) {
  const VEXMathPoint from = _Axis.GetOrigin();
  const VEXMathVector way = target - from;
  if (direction || _DirectionMode == 0) {
    const VEXMathDirection along = _Directions[direction ? direction - 1 : 0];
    // The target is projected onto the line through the present position. From (0,0,0) with target
    // (3,4,0) and direction x, the product is 3 and the result (3,0,0); the opposite direction
    // gives -3 times -x, the same point.
    result = from + along * (way * along);
  } else if (_DirectionMode == 1) {
    const auto [first, second] = VEXKyGetPartsAlong(way, _Directions[0], _Directions[1]);
    result = from + _Directions[0] * first + _Directions[1] * second;
  } else
    result = target;
}

void VEXKyPointTranslator::GetSnapTargetPosition(const VEXCurve* curve, const VEXMathPoint& target,
                                                 VEXMathPoint& result, VEXCrvParam& param, const VEXCurve_var&) {
  const auto* own = dynamic_cast<const VEXKyPointOnCurve*>(_support.get());
  // The support's limits apply only if the point slides on this very curve; any other curve is
  // searched with none.
  VEXKyPointOnCurve::FindNearest(curve, own && own->IsOn(curve) ? &own->GetLimits() : nullptr, target, result, param);
}

void VEXKyPointTranslator::GetSnapTargetPosition(const VEXSurface* surface, const VEXMathPoint& target,
                                                 VEXMathPoint& result, VEXSurParam& param, const VEXCurve_var&) {
  // As with curves, limits count only for the surface on which the point stands.
  const auto* own = surface == GetGeometry() ? dynamic_cast<const VEXKyPointOnSurface*>(_support.get()) : nullptr;
  VEXKyPointOnSurface::FindNearest(surface, own ? &own->GetLimits() : nullptr, target, result, param);
}

void VEXKyPointTranslator::GetSnapTargetPosition(VEXBody* wire, const VEXMathPoint& target, VEXMathPoint& result,
                                                 double& ratio, const VEXCurve_var& crossing) {
  // Unlike the overloads for curves and surfaces, this one makes use of the crossing curve.
  VEXKyPointOnWire::FindNearest(wire, target, crossing, result, ratio);
}

// The figure that shows where the release would lead

void VEXKyPointTranslator::ShowTarget(const SnapSearch& search) {
  // Without these the hit isn't marked in _Snapped either.
  if (!_GeoFactory || !_InteractiveSet)
    return;
  // Set before the distance test, so a target too near to be drawn still counts as snapped.
  _Snapped = 1;
  // With a resolution of 0.001, points up to 0.1 apart are taken as one. Without hasTriedVertex,
  // _PickPoint could stem from an earlier search.
  if (search.hasTriedVertex && _PickPoint.DistanceTo(_SnapPoint) <= 100 * _GeoFactory->GetResolution())
    return; // there is nothing to be seen between them
  VEXGraphicAttributeSet dashed, thick;
  for (VEXGraphicAttributeSet* look : {&dashed, &thick}) {
    look->SetType(0);
    look->SetColor(VEXPalette::Indigo);
    // Keeps these figures from being picked as targets themselves.
    look->SetNoPick(1);
  }
  dashed.SetLineType(VEXLineType::Dashed);
  dashed.SetThickness(1);
  thick.SetThickness(2);

  _ExtremityRep = new VEX3DBagRep;
  _ExtremityRep->SetPickMode(1);
  auto* place = new VEX3DPointRep(VEXMathPointf(_SnapPoint), VEXSymbolType(3));
  place->SetColor(VEXPalette::Highlight);
  _ExtremityRep->AddChild(place);
  // The grid line is decided first, then Ctrl chooses between the two texts of each case.
  const VEXString key = search.isGridLine ? _ControlKeyOn ? "InfoSnapOnTolvanGeometry" : "InfoSUseTolvanGeometry"
                        : _ControlKeyOn   ? "InfoSnapOnGeometry"
                                          : "InfoSUseGeometry";
  auto* target = new VEX3DCustomRep;
  auto* circle = new VEXKyCircleOnScreenGP(_PickedTargetPoint, search.isGridLine ? 1 : 5);
  circle->AssociateText(VEXMsgCatalog::BuildMessage("VEXKyPointTranslatorDialog", key),
                        VEXMathDirection(_PickedTargetPoint - VEXMathO));
  target->AddGP(circle, dashed);
  // Two strokes from the target, one each way, show how the grid line runs.
  if (search.isGridLine)
    for (const VEXMathDirection& along : {search.lineDirection, -search.lineDirection})
      target->AddGP(new VEXKy3DLineGP(_PickedTargetPoint, along, 5), thick);
  _ExtremityRep->AddChild(target);
  // One dashed line joins the target to the snap point, the other joins the present position to
  // it.
  for (const VEXMathPoint& from : {_PickedTargetPoint, _Axis.GetOrigin()}) {
    auto* line = new VEX3DLineRep(VEXMathPointf(from), VEXMathPointf(_SnapPoint));
    line->SetGraphicAttributeSet(dashed);
    _ExtremityRep->AddChild(line);
  }
  VEXKyShowInPart(_ExtremityRep);
  _ExtremityISO = VEXKy3DISO_var::Take(new VEXKy3DISO(_ExtremityRep));
  _InteractiveSet->AddElement(_ExtremityISO);
}

// The ends of a curve attract

void VEXKyPointTranslator::SnapToMinCorner() {
  double reach = 0;
  if (_SnapToMinCornerMode == 1 && _Settings)
    _Settings->GetMinimumCornerValue(reach);
  // reach stays 0 when the mode is off or there are no settings, which ends the method as a value
  // of 0 from the settings does.
  if (reach == 0 || !_Handle)
    return;
  // The search starts from the handle, not from _Axis.
  if (const auto end = _support->FindEnd(_Handle->GetPosition().GetOrigin(), reach)) {
    Put(*end);
    // Told after Put, so that whoever asks the sender gets the new place.
    Tell(_NOTIF_modify);
  }
}
