/*
 * Keeps the drawing of a viewer as a list of items and renews it lazily: a change marks the
 * viewer, and DrawNow runs at once or, while an event is open, when GetDrawnItems or DrawMarked
 * next asks. Drawing and picking both go through DrawOn with different renders, so a pick meets
 * what is drawn. The viewers stand in one list, through which a mouse act brings marked ones up to
 * date before its event is published.
 */
#include "VEXVizViewer.h"

#include <algorithm>

#include "VEXCallbackManager.h"
#include "VEXEventScope.h"
#include "VEXGraphicWindow.h"
#include "VEXMeasuringRender.h"
#include "VEXMouseEvent.h"
#include "VEXPickingRender.h"
#include "VEXRecordingRender.h"
#include "VEXScopeExit.h"
#include "VEXSvgPicture.h"
#include "VEXVisManager.h"

namespace {
std::vector<VEXVizViewer*>& AllViewers() {
  // Allocated once and never deleted, so a viewer destroyed while the program ends still finds the
  // list.
  static auto& viewers = *new std::vector<VEXVizViewer*>;
  return viewers;
}
} // namespace

VEXVizViewer::VEXVizViewer(float width, float height)
    : _width(width), _height(height), _camera(VEX3DViewpoint_var::Take(new VEX3DViewpoint)) {
  _camera->_viewer = this;
  AllViewers().push_back(this);
}

VEXVizViewer::~VEXVizViewer() {
  std::erase(AllViewers(), this);
  VEXVisManager::GetVisManager()->DetachAll(this);
  // Others may hold the viewpoints longer than the viewer lives, so their way back to it is cut.
  _camera->_viewer = nullptr;
  for (const Overlay& overlay : _overlays)
    overlay.viewpoint->_viewer = nullptr;
}

void VEXVizViewer::AddRep(VEXRep* rep, int layer) { _layers[layer == 1].Add(rep); }

void VEXVizViewer::RemoveRep(VEXRep* rep) {
  for (VEXRepList& layer : _layers)
    layer.Remove(rep);
}

void VEXVizViewer::AddViewpoint(VEXViewpoint* viewpoint, int placement) {
  if (!viewpoint || viewpoint->_viewer == this)
    return;
  if (viewpoint->_viewer)
    viewpoint->_viewer->RemoveViewpoint(viewpoint);
  viewpoint->_viewer = this;
  Mark();
  // Finds the first overlay of a higher placement: a new 0 among 0, 0, 1 becomes the third, and
  // equal ones keep the order in which they came.
  const auto behind = std::find_if(_overlays.begin(), _overlays.end(),
                                   [placement](const Overlay& overlay) { return overlay.placement > placement; });
  _overlays.insert(behind, {viewpoint, placement});
}

void VEXVizViewer::RemoveViewpoint(VEXViewpoint* viewpoint) {
  // Holds the viewpoint while its overlay is erased, which may drop the last other reference,
  // because _viewer is written afterwards.
  const VEXViewpoint_var kept(viewpoint);
  if (std::erase_if(_overlays, [viewpoint](const Overlay& overlay) { return overlay.viewpoint == viewpoint; })) {
    viewpoint->_viewer = nullptr;
    Mark();
  }
}

void VEXVizViewer::SetGraphicSize(float width, float height) {
  _width = width;
  _height = height;
  Draw();
}

void VEXVizViewer::DrawOn(VEXRender& render) {
  render.DrawFrom(*_camera, _layers[0], VEXRender::Scene);
  render.DrawFrom(*_camera, _camera->GetReps(), VEXRender::Scene);
  render.DrawFrom(*_camera, _layers[1], VEXRender::OverScene);
  for (const Overlay& overlay : std::vector(_overlays))
    render.DrawFrom(*overlay.viewpoint, overlay.viewpoint->GetReps(),
                    overlay.placement == 1 ? VEXRender::InFront : VEXRender::OverScene);
}

void VEXVizViewer::Draw() {
  _marked = true;
  if (!VEXEventScope::IsOpen())
    DrawNow();
}

void VEXVizViewer::DrawNow() {
  if (std::exchange(_drawing, true))
    return; // a rep asks for a redraw while it is drawn
  // Declared before the scope and so destroyed after it: a Mark() caused by the end of the scope
  // is still ignored.
  const VEXScopeExit over([this] { _drawing = false; });
  const VEXEventScope scope; // what ends while it is drawn stays readable
  VEXVisManager::GetVisManager()->Commit();
  if (_framesAtFirst)
    Reframe();
  // Cleared before the reps are drawn, so that a Draw() that one of them calls leaves the viewer
  // marked for the next look.
  _marked = false;
  VEXRecordingRender render(_width, _height, GetMMInSupportUnit());
  DrawOn(render);
  _items = render.TakeItems();
}

bool VEXVizViewer::IsAnyOpen() { return !AllViewers().empty(); }

void VEXVizViewer::DrawMarked() {
  for (VEXVizViewer* viewer : std::vector(AllViewers()))
    if (viewer->_marked)
      viewer->DrawNow();
}

void VEXVizViewer::Reframe() {
  VEXVisManager::GetVisManager()->Commit();
  VEXMeasuringRender render(_width, _height, GetMMInSupportUnit());
  render.DrawFrom(*_camera, _layers[0], VEXRender::Scene);
  // Nothing to show yet: _framesAtFirst stays set and the next drawing tries again.
  if (render.GetBox().IsEmpty())
    return;
  _framesAtFirst = false;
  _camera->Frame(render.GetBox(), _width, _height, GetMMInSupportUnit());
}

const std::vector<VEXDrawnItem>& VEXVizViewer::GetDrawnItems() {
  if (_marked)
    DrawNow();
  return _items;
}

std::vector<VEXPick> VEXVizViewer::Pick(float x, float y) {
  const VEXEventScope scope;
  VEXVisManager::GetVisManager()->Commit();
  VEXPickingRender render(_width, _height, GetMMInSupportUnit(), x, y);
  DrawOn(render);
  return render.TakePicks();
}

void VEXVizViewer::UserMouse(int act, float x, float y, unsigned keys) {
  {
    const VEXEventScope event;
    DrawMarked();
    _mouse = {x, y};
    // Forgets the picks of an earlier act, even of one inside the same surrounding event.
    _pickedIn = 0;
    VEXGraphicWindow* support = GetSupport();
    const auto publish = [support](VEXMouseEvent&& event) {
      support->GetCallbackManager()->DispatchCallbacks(VEXGraphicWindow::DEVICE_ACTION, &event);
    };
    if (support && act == VEXMouseEvent::Move)
      publish(VEXMotionEvent(support, VEXMouseEvent::Move, _mouse, keys));
    else if (support)
      publish(VEXMouseEvent(support, VEXMouseEvent::Act(act), _mouse, keys));
  }
  if (!VEXEventScope::IsOpen())
    DrawMarked();
}

const std::vector<VEXPick>& VEXVizViewer::GetPicks() {
  // Number 0 is never taken as a match, so without an event each call picks again.
  const unsigned event = VEXEventScope::GetNumber();
  if (!event || event != _pickedIn)
    _picks = Pick(_mouse.x, _mouse.y);
  _pickedIn = event;
  return _picks;
}

void VEXVizViewer::WriteSvg(std::ostream& out) {
  // Comes before the projector is asked for, because a pending drawing may reframe the camera.
  const std::vector<VEXDrawnItem>& items = GetDrawnItems();
  VEXSvgPicture(items, _camera->GetProjector(_width, _height, GetMMInSupportUnit()), _width, _height).Write(out);
}
