/*
 * Answers what a notification is asked about one act of the mouse. Picks are made at the first
 * request and then kept, and GoOnToNextMeant shortens that same list, so later companions describe
 * the new choice.
 */
#include "VEXViewAct.h"

#include "VEXEventScope.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXIndicationSegment.h"
#include "VEXMakePickedObject.h"
#include "VEXVizViewer.h"

VEXViewAct::VEXViewAct(VEXVizViewer& viewer, VEXMouseEvent* mouse)
    : _viewer(viewer), _mouse(mouse), _line(viewer.GetMouseLine(mouse->GetPosition())),
      _event(VEXEventScope::GetNumber()) {}

const std::vector<VEXPick>& VEXViewAct::GetPicks() {
  // The viewer is asked only during the event in which the act was made; later, picks not yet
  // taken count as none.
  if (!_picks && _event == VEXEventScope::GetNumber()) {
    const VEXMathPoint2Df& at = _mouse->GetPosition();
    _picks = _drag.dragged ? _viewer.Pick(at.x, at.y, _drag.dragged) : _viewer.GetPicks();
  }
  static const std::vector<VEXPick> none;
  return _picks ? *_picks : none;
}

bool VEXViewAct::GoOnToNextMeant() {
  const VEXPick* next = _picks ? VEXFindNextMeant(*_picks, _refused) : nullptr;
  if (!next)
    return false;
  // Puts the next choice in front, where the point of intersection is taken from.
  _picks->erase(_picks->begin(), _picks->begin() + (next - _picks->data()));
  return true;
}

VEXBaseUnknown* VEXViewAct::GetCompanion(const char* className) {
  if (!className)
    return nullptr;
  if (_mouse->IsAKindOf(className)) {
    // The caller receives a reference, just as with the objects newly made below.
    _mouse->AddRef();
    return _mouse;
  }
  if (VEXIndicationSegment::MetaObject()->IsAKindOf(className))
    return new VEXIndicationSegment(_line);
  if (VEXGraphicElementIntersection::MetaObject()->IsAKindOf(className))
    return GetPicks().empty() ? nullptr : new VEXGraphicElementIntersection(GetPicks().front().point);
  return VEXMakePickedObject ? VEXMakePickedObject(className, GetPicks()) : nullptr;
}
