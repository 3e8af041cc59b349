/*
 * Turns mouse events and the current view into geometry for dragging points, and sets the cursor
 * meanwhile. GetScreenCharacteristics builds a plane from the viewpoint's directions; handed to
 * GetMousePosition, it gives the sight line through the mouse something to meet. ChangeCursor
 * takes its cursor from the user's settings.
 */
#include "VEXCompanion.h"
#include "VEXIndicator.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXTolerance.h"
#include "VEXViewer.h"

namespace {

/// The host's cursors for the user's choices, from 0.
constexpr int resetsCursor = 0, usualCursor = 2;
constexpr int cursors[] = {1, 2, resetsCursor, 4, 7, 9, 10, 12, 14, 32};

// Without settings the choice is 1, which gives cursor 2. Choice 3 gives cursor 4; 10 or more lies
// outside the table and falls back to usualCursor.
int GetWantedCursor() {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  const unsigned choice = settings ? settings->GetMouseCursorType() : 1;
  return choice < std::size(cursors) ? cursors[choice] : usualCursor;
}

VEXMathPoint MeetPlane(const VEXIndicationSegment& underMouse, const VEXMathPlane& plane) {
  double parameter = 0; // without a crossing, the end at the eye
  Intersect(underMouse.GetLine(), plane, VEXGetDefaultTolerance().GetIntersectionTolerance(), parameter);
  return underMouse.GetLine().EvalPoint(parameter);
}

} // namespace

HRESULT ChangeCursor(unsigned char manipulating) {
  VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  if (!viewer)
    return E_FAIL;
  // Just the value 1 asks for the user's cursor. Choice 2 maps to resetsCursor, so it takes the
  // reset branch even while manipulating.
  if (const int cursor = manipulating == 1 ? GetWantedCursor() : resetsCursor; cursor != resetsCursor)
    viewer->SetCursor(cursor);
  else
    viewer->ResetCursor();
  return S_OK;
}

HRESULT GetMousePosition(const VEXCommand* from, const VEXNotification* notification, const VEXMathPlane& plane,
                         VEXMathPoint& position) {
  auto* command = const_cast<VEXCommand*>(from);
  auto* event = const_cast<VEXNotification*>(notification);
  if (const auto underMouse = VEXGetCompanion<VEXIndicationSegment>(command, event)) {
    position = MeetPlane(*underMouse, plane);
    return S_OK;
  }
  if (auto* told = dynamic_cast<VEXVueNotification*>(event)) {
    const VEXPickPath* path = told->GetPath();
    if (!path)
      return E_FAIL;
    // The pick's own point is taken as it is; the plane plays no part here.
    position = path->GetIntersectionPoint();
    return S_OK;
  }
  auto* indicator = dynamic_cast<VEXIndicator*>(command);
  const VEXIndicationSegment* underMouse =
      indicator && dynamic_cast<VEXViewerEvent*>(event) ? indicator->GetIndicateEvent(event) : nullptr;
  if (!underMouse)
    return E_FAIL;
  position = MeetPlane(*underMouse, plane);
  return S_OK;
}

// Without a viewer or its main viewpoint, width, height, mmInSupportUnit and viewpoint keep what
// the caller put in them, so initialise them first; the result is S_OK all the same.
HRESULT GetScreenCharacteristics(VEXMathPlane& plane, float& width, float& height, float& mmInSupportUnit,
                                 float& stretchRatio, VEX3DViewpoint& viewpoint) {
  const VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  VEX3DViewpoint seen;
  if (viewer && viewer->GetMain3DViewpoint()) {
    seen = *viewer->GetMain3DViewpoint();
    viewpoint = seen;
    viewer->GetGraphicSize(width, height);
    mmInSupportUnit = viewer->GetMMInSupportUnit();
  }
  const VEXMathDirection up(seen.GetUpDirection()), sight(seen.GetSightDirection());
  // With up (0,0,1) and sight (0,1,0) the first direction is (-1,0,0), which points to the left of
  // the screen.
  plane = VEXMathPlane(VEXMathO, up ^ sight, up);
  stretchRatio = seen.GetStretchRatio();
  return S_OK;
}
