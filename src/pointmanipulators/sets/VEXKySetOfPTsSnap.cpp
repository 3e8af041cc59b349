/*
 * Moves a frozen grid point to a snap target and draws what is about to happen. Freezing may
 * record the direction of the handle, and from then on both the preview and the move itself
 * project the target onto that direction, so that they agree. Both need a frozen point inside the
 * grid and exactly one target. The move then goes through the handle and the usual notifications,
 * as if the point had been dragged.
 */
#include "VEX3DCustomRep.h"
#include "VEX3DPointRep.h"
#include "VEXCommandSelector.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKySetOfPTs.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

namespace {

// Compared with squared distances, so points up to 0.001 apart count as the same.
constexpr double sameSquare = 1e-6;

VEX3DCustomRep* DrawCircle(const VEXMathPoint& centre, float radius, unsigned colour, unsigned lineType) {
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(colour);
  attributes.SetThickness(1);
  attributes.SetLineType(lineType);
  auto* rep = new VEX3DCustomRep;
  rep->AddGP(new VEXKyCircleOnScreenGP(centre, radius), attributes);
  return rep;
}

/// A point that is snapped, or its target.
VEX3DBagRep* DrawMark(const VEXMathPoint& at) {
  auto* point = new VEX3DPointRep(VEXMathPointf(at), VEXSymbolType(4));
  point->SetColor(VEXPalette::Highlight);
  auto* mark = new VEX3DBagRep;
  mark->SetPickMode(1);
  mark->AddChild(point);
  mark->AddChild(DrawCircle(at, 3, VEXPalette::Highlight, VEXLineType::Solid));
  return mark;
}

} // namespace

HRESULT VEXKySetOfPTs::SetTargetMode(unsigned char mode) {
  return _ptrPT ? _ptrPT->SetVisibilityMode(mode != 1) : E_FAIL;
}

HRESULT VEXKySetOfPTs::SetSnapMode(unsigned char mode) {
  _snapMode = mode;
  return S_OK;
}

HRESULT VEXKySetOfPTs::GetSnapMode(unsigned char& mode) const {
  mode = _snapMode;
  return S_OK;
}

HRESULT VEXKySetOfPTs::FreezeSnapSelection(unsigned char freeze, unsigned char confirm) {
  if (_ptrPT) {
    _ptrPT->SetVisibilityMode(freeze != 1);
    if (freeze != 1) {
      // Letting go forgets the direction, so that it cannot bind the next snap.
      _snapDirection.reset();
    } else if (confirm == 1) {
      VEXMathVector along;
      // When the handle has no manipulated direction, an older one is cleared and the point may go
      // right to the target. A freeze without confirmation leaves the recorded direction as it is.
      _snapDirection = SUCCEEDED(_ptrPT->GetManipulatedDirection(along)) ? std::optional(along) : std::nullopt;
      if (IsInGrid(_frozenRow, _frozenColumn))
        _ptrPT->SetPosition(_grid(_frozenRow, _frozenColumn), 0, 0, 0);
    }
    _ptrPT->FreezeSnapSelection(freeze);
  }
  return VEXKySnapVisuExt::FreezeSnapSelection(freeze, confirm);
}

VEXMathPoint VEXKySetOfPTs::ComputeSnapTarget(const VEXMathPoint& point, const VEXMathPoint& target) const {
  // From (0, 0, 0) along (1, 0, 0), a target at (3, 4, 0) gives (3, 0, 0): the point gets as near
  // as its direction allows.
  return _snapDirection ? VEXMathLine::WithStep(point, *_snapDirection).Project(target) : target;
}

HRESULT VEXKySetOfPTs::ComputeSnap() {
  if (!IsInGrid(_frozenRow, _frozenColumn))
    return E_FAIL;
  const VEXMathPoint point = _grid(_frozenRow, _frozenColumn);
  if (_snapTargetCount != 1 || !_snapTargets || point.SquareDistanceTo(*_snapTargets) <= sameSquare)
    return S_OK;
  const VEXMathPoint target = ComputeSnapTarget(point, *_snapTargets);
  if (!_ptrPT)
    return S_OK;
  // A point outside the selection replaces it; one inside leaves the other selected points as they
  // are. SetSelection then brings the marks in the figure into line.
  if (_selection && !_selection->IsSelected(_frozenRow, _frozenColumn)) {
    _selection->Empty();
    _selection->SetSelected(_frozenRow, _frozenColumn, 1);
    SetSelection(VEXVar(_selection));
  }
  // The current point must be right before the notification goes out, because the father asks then
  // which point has moved.
  _currentRow = _frozenRow, _currentColumn = _frozenColumn;
  // The handle may stand elsewhere, so it is first put on the grid point and starts from there.
  _ptrPT->SetPosition(point, 0, 0, 0);
  _ptrPT->SetPosition(target, 1, 1, _snapMode);
  SendNotification(GetFather(), _modifyNotification);
  if (VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance())
    SendNotification(selector, _endNotification);
  return S_OK;
}

HRESULT VEXKySetOfPTs::CreateSelectSnapRep(VEX3DRep*& rep) {
  if (!IsInGrid(_frozenRow, _frozenColumn))
    return E_FAIL;
  const VEXMathPoint point = _grid(_frozenRow, _frozenColumn);
  auto* bag = new VEX3DBagRep;
  rep = bag;
  bag->AddChild(DrawMark(point));
  if (_snapTargetCount != 1 || !_snapTargets)
    return E_FAIL;
  if (point.SquareDistanceTo(*_snapTargets) <= sameSquare)
    return S_OK;
  // The line bends at the place the point will reach: with the numbers above it runs (0, 0, 0),
  // (3, 0, 0), (3, 4, 0). Without a direction the last two coincide.
  const VEXMathPoint way[] = {point, ComputeSnapTarget(point, *_snapTargets), *_snapTargets};
  bag->AddChild(DrawMark(way[2]));
  bag->AddChild(DrawCircle(way[1], 2, VEXPalette::Indigo, VEXLineType::Dotted));
  auto* line = new VEXKy3DPolylineRep(way, 3, 0);
  line->SetColor(VEXPalette::Indigo);
  line->SetLineType(_snapMode ? VEXLineType::Solid : VEXLineType::Dotted);
  line->SetThickness(1);
  bag->AddChild(line);
  return S_OK;
}

HRESULT VEXKySetOfPTs::CreateHighlightSnapRep(VEX3DRep*& rep) {
  VEXMathPoint point;
  VEXMathVector along;
  rep = nullptr;
  // Nothing is highlighted while the handle has a manipulated direction; rep is null then.
  if (!_ptrPT || FAILED(_ptrPT->GetPosition(point)) || SUCCEEDED(_ptrPT->GetManipulatedDirection(along)))
    return E_FAIL;
  rep = DrawMark(point);
  return S_OK;
}
