/*
 * Hands the current viewer to the given function and repeats this when that viewer is destroyed.
 * Window activation matters only while there is none.
 */
#include "VEXKyViewerFollower.h"

#include "VEXFrmLayout.h"
#include "VEXViewer.h"

VEXKyViewerFollower::VEXKyViewerFollower(std::function<void(VEXViewer*)> enter) : _enter(std::move(enter)) {
  AddCallback(VEXFrmLayout::GetCurrentLayout(), VEXFrmLayout::WINDOW_ACTIVATED, &VEXKyViewerFollower::WindowActivated);
  Follow();
}

void VEXKyViewerFollower::Follow() {
  VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  _hasViewer = viewer != nullptr;
  AddCallback(viewer, VEXViewer::VIEWER_DESTROYED, &VEXKyViewerFollower::ViewerClosed);
  _enter(viewer);
}

void VEXKyViewerFollower::WindowActivated(const char*, void*, VEXNotification*, void*, int) {
  // Without this test another window's activation would replace a viewer that still exists.
  if (!_hasViewer)
    Follow();
}
