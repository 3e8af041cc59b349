/*
 * Shows a text in the lower right of a viewer while the stretch mode is on. ShowStretchString sets
 * up a 2D viewpoint for it or takes it away, and RefreshStretchScaleTextRep rebuilds the text
 * inside that viewpoint. A text exists only together with the viewpoint, so it is removed first.
 * The viewer may close in between, which is why its remembered address is compared but not
 * followed.
 */
#include "VEXKyStretchValueServices.h"

#include <algorithm>

#include "VEXGraphicWindow.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXMsgCatalog.h"
#include "VEXNavigation3DViewer.h"

namespace {

constexpr float FromTheRight = 65, FromBelow = 40; // pixels

// Stays 0, which means no label, when there are no settings.
int GetModeOfStretch() {
  int mode = 0;
  if (VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings())
    settings->GetStretchMode(mode);
  return mode;
}

// Prefers the main viewpoint if it is a 3D one; the cast gives null for another kind or for none,
// and the viewer's main 3D viewpoint is taken instead.
VEX3DViewpoint* CameraOf(const VEXVizViewer& viewer) {
  auto* main = dynamic_cast<VEX3DViewpoint*>(viewer.GetMainViewpoint());
  return main ? main : viewer.GetMain3DViewpoint();
}

} // namespace

VEXKyStretchValueServices::~VEXKyStretchValueServices() {
  RemoveText();
  // Goes through the open viewers instead of using _shownIn, which may point to a closed one.
  if (_viewpoint)
    for (VEXViewer* viewer : VEXViewer::GetViewers())
      if (dynamic_cast<VEXNavigation3DViewer*>(viewer))
        viewer->RemoveViewpoint(_viewpoint);
}

void VEXKyStretchValueServices::ShowStretchString(float ratio, VEXVizViewer*& viewer) {
  if (!viewer)
    return;
  if (!GetModeOfStretch()) {
    RemoveStretchRep(viewer);
    return;
  }
  if (IsShownSomewhere()) {
    // Taken out and added again without a new text; ratio is ignored on this path.
    if (viewer == _shownIn) { // or a new one in its place
      viewer->RemoveViewpoint(_viewpoint);
      viewer->AddViewpoint(_viewpoint, 1);
    }
    return;
  }
  RemoveStretchRep(viewer); // it went with its view
  _shownIn = viewer;
  _viewpoint = VEX2DViewpoint_var::Take(new VEX2DViewpoint);
  viewer->AddViewpoint(_viewpoint, 1);
  RefreshStretchScaleTextRep(ratio, viewer);
}

// Looks for the remembered address among the cores of the open viewers, so a closed viewer is
// never dereferenced.
bool VEXKyStretchValueServices::IsShownSomewhere() const {
  const std::vector<VEXViewer*>& open = VEXViewer::GetViewers();
  return _viewpoint &&
         std::any_of(open.begin(), open.end(), [this](VEXViewer* one) { return one->GetCore() == _shownIn; });
}

void VEXKyStretchValueServices::RefreshStretchScaleTextRep(float ratio, VEXVizViewer*& viewer) {
  if (!viewer || !_viewpoint)
    return;
  // Removed before the conditions are checked, so a ratio of 1 or a mode other than 1 leaves the
  // viewpoint without a text. The checks for camera and support also protect Place, which uses
  // both unchecked.
  RemoveText();
  const VEX3DViewpoint* camera = CameraOf(*viewer);
  if (ratio == 1.0f || GetModeOfStretch() != 1 || !camera || camera->GetState() != 0 || !viewer->GetSupport())
    return;
  VEXMsgCatalog catalogue;
  catalogue.LoadMsgCatalog("VEXKyStretchValueServices");
  _text =
      new VEX2DAnnotationTextRep(VEXMathPoint2Df(), catalogue.GetCatalogMsg("DisplayStretch.Title"), VEXBottomRight);
  _viewpoint->AddRep(_text);
  Place(*viewer);
}

void VEXKyStretchValueServices::RemoveStretchRep(VEXVizViewer*& viewer) {
  if (!viewer || !_viewpoint)
    return;
  viewer->RemoveViewpoint(_viewpoint);
  // Must come before the viewpoint is released, because RemoveText still calls it.
  RemoveText();
  _viewpoint = VEX2DViewpoint_var();
}

void VEXKyStretchValueServices::RemoveText() {
  if (!_text)
    return;
  _viewpoint->RemoveRep(_text);
  _text->Destroy();
  _text = nullptr;
}

/// Into the lower right corner of what the camera fills.
void VEXKyStretchValueServices::Place(VEXVizViewer& viewer) {
  float width, height, left, bottom, partWidth, partHeight;
  viewer.GetGraphicSize(width, height);
  CameraOf(viewer)->GetViewport(left, bottom, partWidth, partHeight);
  const bool isPart = partWidth > 0 && partHeight > 0;
  // With a window 1000 wide and a part from 100 to 700, dx is 1000 + 65 - 100 - 600 = 365: the 300
  // free pixels at the right plus the margin. A part without an area counts as the whole window.
  const float dx = isPart ? width + FromTheRight - left - partWidth : FromTheRight;
  const float dy = isPart ? bottom + FromBelow : FromBelow;
  const float sx = viewer.GetSupport()->GetXResolution(), sy = viewer.GetSupport()->GetYResolution();
  _viewpoint->SetProjection(width, height, sx, sy);
  _viewpoint->SetOrigin(_viewpoint->ComputePointFromOffset(dx, dy, width, height, sx, sy));
}
