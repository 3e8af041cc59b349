/*
 * Drags the compass along a straight way of the mouse and tells listeners of what changes.
 * UserDrag cuts the way into steps, turns each pixel into a line through the current viewer, and
 * has the free function Moved work out an axis from the one at the start. A snapping component,
 * when one can be made, may then put another axis in its place before SetPosition stores it and
 * dispatches. Its Start and End enclose all the steps.
 */
#include "VEX3DCompass.h"

#include "VEXEventScope.h"
#include "VEXFillDictionary.h"
#include "VEXI3DCompassSniff.h"
#include "VEXMakePickedObject.h"
#include "VEXMouseMovement.h"
#include "VEXScopeExit.h"
#include "VEXViewer.h"

namespace {

VEXMathLine MouseLine(VEXViewer& viewer, const VEXMathPoint2Df& pixel) {
  float width, height;
  viewer.GetGraphicSize(width, height);
  return viewer.GetMain3DViewpoint()
      ->GetProjector(width, height, viewer.GetMMInSupportUnit())
      .GetMouseLine(pixel.x, pixel.y, 1, 2);
}

// The mode picks the movement: 2 to 4 slide along the first to third direction, 5 to 7 move with
// In, 9 to 11 turn. For 5 to 7 the index is (mode - 3) % 3, so 5 takes the third direction, 6 the
// first and 7 the second.
VEXMathAxis Moved(const VEXMathAxis& axis, int mode, const VEXMathLine& from, const VEXMathLine& to) {
  const VEXMathPoint origin = axis.GetOrigin();
  VEXMathDirection directions[] = {axis.GetFirstDirection(), axis.GetSecondDirection(), axis.GetThirdDirection()};
  const VEXMouseMovement hand(origin, from, to);
  VEXMathVector way;
  if (mode >= 2 && mode <= 4)
    way = directions[mode - 2] * hand.Along(directions[mode - 2]);
  else if (mode >= 5 && mode <= 7)
    way = hand.In(directions[(mode - 3) % 3]);
  else if (mode >= 9 && mode <= 11) {
    // A copy, because the loop below overwrites the array that holds this direction too.
    const VEXMathDirection about = directions[mode - 9];
    const double angle = hand.About({origin, about});
    for (VEXMathDirection& direction : directions)
      direction = VEXMathVector(direction).Rotate(about, angle);
  }
  return {origin + way, directions[0], directions[1], directions[2]};
}

/// Null when no library snaps the compass.
VEXI3DCompassSniff_var MakeSniff() {
  void* made = nullptr;
  if (FAILED(VEXInstantiateComponent("VEXKyDRQ_Move", VEXI3DCompassSniff::ClassId(), &made)))
    return {};
  return VEXI3DCompassSniff_var::Take(static_cast<VEXI3DCompassSniff*>(static_cast<VEXBaseUnknown*>(made)));
}

VEXPathElement_var PathUnder(VEXViewer& viewer, const VEXMathPoint2Df& pixel) {
  // The maker is a pointer that may be null; the path is then empty.
  return VEXPathElement_var(VEXBaseUnknown_var::Take(
      VEXMakePickedObject ? VEXMakePickedObject(VEXPathElement::ClassName(), viewer.Pick(pixel.x, pixel.y)) : nullptr));
}

/// Whether the compass goes elsewhere because it snaps to something.
bool Snap(VEXI3DCompassSniff& sniff, VEXViewer& viewer, const VEXMathPoint2Df& pixel, int mode, VEXMathAxis& axis) {
  int isActive = 0, isChanged = 0;
  sniff.IsActive(&isActive);
  // Picking is left out while the sniffer is inactive, but it is still asked below, with an empty
  // path.
  const VEXPathElement_var under = isActive ? PathUnder(viewer, pixel) : VEXPathElement_var();
  const VEXMathLine line = MouseLine(viewer, pixel);
  const VEXMathDirection sight = line.GetDirection();
  const VEXMathAxis eye(line.GetOrigin(), {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
  VEXMathAxis snapped = axis;
  sniff.SniffManipulation(under, &sight, &eye, &mode, &snapped, &isChanged, nullptr);
  if (isChanged == 1)
    axis = snapped;
  return isChanged == 1;
}

} // namespace

const char* VEX3DCompass::GetEventName(int bit) {
  switch (bit) {
  case StateChanged:
    return "VEXI3DCompass::STATE";
  case LookChanged:
    return "VEXI3DCompass::LOOK";
  case SniffAsked:
    return "VEXI3DCompass::SNIFF_REQUEST";
  case Moved:
    return "VEXI3DCompass::POSITION";
  default:
    return nullptr;
  }
}

void VEX3DCompass::SetPlaneIndex(int index) {
  // GetPlane uses the index on an array of three, so others are ignored without an event.
  if (index >= 0 && index <= 2)
    Set(_plane, index, Moved);
}

void VEX3DCompass::GetPlane(VEXMathPlane& plane) {
  const VEXMathDirection directions[] = {_axis.GetFirstDirection(), _axis.GetSecondDirection(),
                                         _axis.GetThirdDirection()};
  // The second direction wraps round: index 2 gives the third and the first.
  plane = VEXMathPlane(_axis.GetOrigin(), directions[_plane], directions[(_plane + 1) % 3]);
}

void VEX3DCompass::UserDrag(int mode, const VEXMathPoint2Df& from, const VEXMathPoint2Df& to, int moves) {
  VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  if (!viewer)
    return;
  // Each step is reckoned from this copy and the first mouse line, so the steps do not add up.
  const VEXMathAxis start = _axis;
  const VEXMathLine grabbed = MouseLine(*viewer, from);
  const VEXI3DCompassSniff_var sniff = MakeSniff();
  if (sniff)
    sniff->Start();
  const VEXScopeExit released([&] {
    if (sniff)
      sniff->End();
  });
  for (int i = 1; i <= moves && VEXViewer::GetCurrentViewer() == viewer; ++i) { // who hears of a move may close it
    const VEXEventScope event;
    // With 4 moves the parts are 0.25, 0.5, 0.75 and 1, so the last step ends at the target pixel.
    const float part = static_cast<float>(i) / static_cast<float>(moves);
    const VEXMathPoint2Df hand(from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part);
    // The leading colons are needed, since the event named Moved hides the function inside the
    // class. Mode 12 moves only by snapping.
    VEXMathAxis next = mode == 12 ? _axis : ::Moved(start, mode, grabbed, MouseLine(*viewer, hand));
    const bool isSnapped = sniff && Snap(*sniff, *viewer, hand, mode, next);
    if (mode != 12 || isSnapped)
      SetPosition(next);
  }
}
