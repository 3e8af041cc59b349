/*
 * Shows layers of reps from a main viewpoint, with overlay viewpoints and furtive reps above them,
 * and answers what lies under the mouse. Draw() marks the picture as outdated and draws at once
 * only outside an event; otherwise DrawMarked or the next request for the items does it. Drawing
 * and picking share DrawOn, each with its own render, so both walk the same reps in the same
 * order. Mouse acts go first to listeners of the window and then to the hand.
 */
#include "VEXVizViewer.h"

#include <algorithm>

#include "VEXCallbackManager.h"
#include "VEXEventScope.h"
#include "VEXGraphicWindow.h"
#include "VEXMeasuringRender.h"
#include "VEXMouseEvent.h"
#include "VEXPalette.h"
#include "VEXPickingRender.h"
#include "VEXRecordingRender.h"
#include "VEXScopeExit.h"
#include "VEXSvgPicture.h"
#include "VEXViewerHand.h"
#include "VEXVisManager.h"

namespace {
std::vector<VEXVizViewer*>& AllViewers() {
  static auto& viewers = *new std::vector<VEXVizViewer*>;
  return viewers;
}
} // namespace

VEXVizViewer::VEXVizViewer(float width, float height, VEXViewpoint* main)
    : _width(width), _height(height),
      _main(main ? VEXViewpoint_var(main) : VEXViewpoint_var(VEX3DViewpoint_var::Take(new VEX3DViewpoint))),
      _camera(dynamic_cast<VEX3DViewpoint*>(GetMainViewpoint())),
      _flat(dynamic_cast<VEX2DViewpoint*>(GetMainViewpoint())), _hand(std::make_unique<VEXViewerHand>(*this)) {
  // From here on changes of the viewpoint publish and redraw; without a viewer Changed() returns
  // early.
  _main->_viewer = this;
  AllViewers().push_back(this);
}

VEXVizViewer::~VEXVizViewer() {
  std::erase(AllViewers(), this);
  // Ends while the viewer it refers to is still whole.
  _hand.reset();
  VEXVisManager::GetVisManager()->DetachAll(this);
  // Viewpoints can be held elsewhere and outlive the viewer, so they must not keep pointing at it.
  _main->_viewer = nullptr;
  for (const Overlay& overlay : _overlays)
    overlay.viewpoint->_viewer = nullptr;
}

// Only 1 chooses the upper layer; any other number, such as 0 or 5, means the lower one.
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
  // Keeps the overlays sorted by placement, newcomers after their equals: adding 0 to 0, 0, 1 puts
  // it third, just before the 1. DrawOn relies on this order.
  const auto behind = std::find_if(_overlays.begin(), _overlays.end(),
                                   [placement](const Overlay& overlay) { return overlay.placement > placement; });
  _overlays.insert(behind, {viewpoint, placement});
}

void VEXVizViewer::RemoveViewpoint(VEXViewpoint* viewpoint) {
  // The list may hold the last reference, and the viewpoint is still written to after it is
  // erased.
  const VEXViewpoint_var kept(viewpoint);
  if (std::erase_if(_overlays, [viewpoint](const Overlay& overlay) { return overlay.viewpoint == viewpoint; })) {
    viewpoint->_viewer = nullptr;
    Mark();
  }
}

VEX2DViewpoint* VEXVizViewer::GetOverlayViewpoint() {
  if (!_overlay) {
    _overlay = VEX2DViewpoint_var::Take(new VEX2DViewpoint);
    AddViewpoint(_overlay, 0);
  }
  return _overlay;
}

void VEXVizViewer::SetGraphicSize(float width, float height) {
  _width = width;
  _height = height;
  Draw();
}

// Furtive reps

VEXVizViewer::Furtive* VEXVizViewer::FindFurtive(const VEXRepPath& path) {
  for (Furtive& furtive : _furtive)
    if (furtive.viewpoint == path.GetViewpoint() && (*furtive.rep)[0] == path.GetRep())
      return &furtive;
  return nullptr;
}

// The pointer to member names the flag to change. An entry is made when the first flag goes on and
// lasts while either is on, so a rep that is both an overlay and switched on stays when one of
// them ends.
void VEXVizViewer::ChangeFurtive(const VEXRepPath* path, bool Furtive::*kind, bool on) {
  if (!path || !path->GetRep())
    return;
  Furtive* furtive = FindFurtive(*path);
  if (!furtive && on) {
    furtive = &_furtive.emplace_back(path->GetViewpoint(), std::make_unique<VEXRepList>([this] { Mark(); }));
    furtive->rep->Add(path->GetRep());
  }
  if (furtive)
    furtive->*kind = on;
  std::erase_if(_furtive, [](const Furtive& one) { // taken away, or its rep has gone
    return one.rep->Size() == 0 || !(one.isOverlay || one.isSwitchedOn);
  });
  Mark();
}

void VEXVizViewer::AddRepFurtiveOverlay(VEXRepPath* path) { ChangeFurtive(path, &Furtive::isOverlay, true); }

void VEXVizViewer::RemoveRepFurtiveOverlay(VEXRepPath* path) { ChangeFurtive(path, &Furtive::isOverlay, false); }

void VEXVizViewer::SwitchFurtive(VEXRepPath* path) {
  const Furtive* furtive = path ? FindFurtive(*path) : nullptr;
  // Looks at its own flag only, so switching a rep does not disturb a furtive overlay of it.
  ChangeFurtive(path, &Furtive::isSwitchedOn, !(furtive && furtive->isSwitchedOn));
}

/// Each rep once, with the viewpoint that shows it.
std::vector<std::pair<const VEXViewpoint*, VEXRep*>> VEXVizViewer::GetFurtiveReps() const {
  // Duplicates are judged by viewpoint and rep together: one rep seen from two viewpoints is
  // listed twice. A path without viewpoint counts for the main one.
  std::vector<std::pair<const VEXViewpoint*, VEXRep*>> all;
  const auto add = [&all](const VEXViewpoint* viewpoint, const VEXRepList& reps) {
    for (int i = 0; i < reps.Size(); ++i)
      if (const std::pair one(viewpoint, reps[i]); std::find(all.begin(), all.end(), one) == all.end())
        all.push_back(one);
  };
  for (const Furtive& furtive : _furtive)
    add(furtive.viewpoint ? furtive.viewpoint : _main, *furtive.rep);
  if (_flat)
    add(_flat, _flat->GetFurtiveReps());
  for (const Overlay& overlay : _overlays)
    if (const auto* flat = dynamic_cast<const VEX2DViewpoint*>(overlay.viewpoint.operator->()))
      add(flat, flat->GetFurtiveReps());
  return all;
}

// Drawing and picking

void VEXVizViewer::DrawOn(VEXRender& render) {
  std::vector<const VEXRep*> furtive;
  for (const auto& [viewpoint, rep] : GetFurtiveReps())
    furtive.push_back(rep);
  // DrawNow empties this list again before it draws the same reps last, over the scene.
  render.SetAside(std::move(furtive));
  render.DrawFrom(*_main, _layers[0], VEXRender::Scene);
  render.DrawFrom(*_main, _main->GetReps(), VEXRender::Scene);
  render.DrawFrom(*_main, _layers[1], VEXRender::OverScene);
  // Walks a copy, because drawing a rep may add or remove an overlay.
  for (const Overlay& overlay : std::vector(_overlays))
    render.DrawFrom(*overlay.viewpoint, overlay.viewpoint->GetReps(),
                    overlay.placement == 1 ? VEXRender::InFront : VEXRender::OverScene);
}

void VEXVizViewer::Draw() {
  // Marked even when drawn at once, since DrawNow clears the mark. Inside an event ten changes
  // thus cost one drawing.
  _marked = true;
  if (!VEXEventScope::IsOpen())
    DrawNow();
}

void VEXVizViewer::DrawNow() {
  if (std::exchange(_drawing, true))
    return; // a rep asks for a redraw while it is drawn
  const VEXScopeExit over([this] { _drawing = false; });
  const VEXEventScope scope; // what ends while it is drawn stays readable
  VEXVisManager::GetVisManager()->Commit();
  // Reframing has to come before the render is made and the mark is cleared: Frame changes the
  // viewpoint, which calls Draw() and sets the mark again.
  if (_framesAtFirst)
    Reframe();
  // Cleared before the reps are drawn, so a change that one of them makes meanwhile stays marked
  // for the next drawing.
  _marked = false;
  VEXRecordingRender render(_width, _height, GetMMInSupportUnit(), _colours);
  DrawOn(render);
  render.SetAside({});
  for (const auto& [viewpoint, rep] : GetFurtiveReps())
    render.DrawFrom(*viewpoint, rep, VEXRender::OverScene);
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
  // Only the lower layer is measured; the upper one, the viewpoint's own reps and the overlays do
  // not influence the framing.
  render.DrawFrom(*_main, _layers[0], VEXRender::Scene);
  // With nothing to show yet the flag is left alone, so a later drawing tries again.
  if (render.GetBox().IsEmpty())
    return;
  _framesAtFirst = false;
  _main->Frame(render.GetBox(), _width, _height, GetMMInSupportUnit());
}

const std::vector<VEXDrawnItem>& VEXVizViewer::GetDrawnItems() {
  if (_marked)
    DrawNow();
  return _items;
}

std::vector<VEXPick> VEXVizViewer::Pick(float x, float y, const VEXVueSender* without) {
  const VEXEventScope scope;
  // Brings pending changes into the reps, so that picking does not meet an outdated state.
  VEXVisManager::GetVisManager()->Commit();
  VEXPickingRender render(_width, _height, GetMMInSupportUnit(), x, y, without);
  DrawOn(render);
  return render.TakePicks();
}

VEXMathLine VEXVizViewer::GetMouseLine(const VEXMathPoint2Df& pixel, const VEXViewpoint* viewpoint) const {
  const VEXViewpoint& from = viewpoint ? *viewpoint : *_main;
  const auto* camera = dynamic_cast<const VEX3DViewpoint*>(&from);
  // A flat viewpoint has no planes, so 0 and 1 serve as the ends of its line.
  const double near = camera ? camera->GetNearPlane() : 0, far = camera ? camera->GetFarPlane() : 1;
  return from.GetProjector(_width, _height, GetMMInSupportUnit()).GetMouseLine(pixel.x, pixel.y, near, far);
}

// The mouse

void VEXVizViewer::SetIndicator(VEXIndicator* indicator, int mode) { _hand->SetIndicator(indicator, mode); }

VEXIndicator* VEXVizViewer::GetIndicator(int& mode) { return _hand->GetIndicator(mode); }

VEXIndicator* VEXVizViewer::GetBackgroundIndicator() { return _hand->GetOwnIndicator(); }

void VEXVizViewer::SetManipulatorToActive(VEXManipulator* manipulator) { _hand->SetActive(manipulator); }

void VEXVizViewer::RemoveManipulatorToActive(VEXManipulator* manipulator) { _hand->RemoveActive(manipulator); }

void VEXVizViewer::SetSelector(VEXManipulator* selector) { _hand->SetSelector(selector); }

void VEXVizViewer::Forget(const VEXVueSender* gone) {
  // Any hand may still refer to the sender, not just that of the viewer where it was shown.
  for (VEXVizViewer* viewer : AllViewers())
    viewer->_hand->Forget(gone);
}

void VEXVizViewer::UserMouse(int act, float x, float y, unsigned keys) {
  {
    // The inner block closes this scope before the check at the end; otherwise an event would
    // always be open there and nothing would be drawn.
    const VEXEventScope event;
    // Earlier changes are drawn first, so that the act meets an up to date picture.
    DrawMarked();
    _mouse = {x, y};
    // Drops the stored picks, which belong to the former position, even if an outer event keeps
    // the same number.
    _pickedIn = 0;
    VEXGraphicWindow* support = GetSupport();
    const auto mouse =
        VEXVar<VEXMouseEvent>::Take(act == VEXMouseMove ? new VEXMotionEvent(support, VEXMouseMove, _mouse, keys)
                                                        : new VEXMouseEvent(support, VEXMouseAct(act), _mouse, keys));
    if (support)
      support->GetCallbackManager()->DispatchCallbacks(VEXGraphicWindow::DEVICE_ACTION, mouse);
    _hand->Follow(mouse);
  }
  // Inside an outer event the drawing is left for later.
  if (!VEXEventScope::IsOpen())
    DrawMarked();
}

const std::vector<VEXPick>& VEXVizViewer::GetPicks() {
  // Read before Pick, which opens a scope of its own. Within event 7 the first call picks and
  // stores 7, and further calls reuse the result; outside events the number is 0 and each call
  // picks anew. The returned list is overwritten by the next pick.
  const unsigned event = VEXEventScope::GetNumber();
  if (!event || event != _pickedIn)
    _picks = Pick(_mouse.x, _mouse.y);
  _pickedIn = event;
  return _picks;
}

void VEXVizViewer::SetBackgroundColor(float r, float g, float b, int) {
  VEXGraphicAttributeSet colour;
  // Clamps and rounds to a byte: 0.5 gives 128, and 1 or more gives 255.
  const auto part = [](float value) { return static_cast<unsigned>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
  colour.SetColorRGBA(part(r), part(g), part(b));
  colour.SetColor(VEXPalette::ByParts);
  _ground = VEXPalette::GetRgba(colour);
  _isGraduated = false;
  Mark();
}

void VEXVizViewer::WriteSvg(std::ostream& out) {
  // Must come before the projector is computed, because a pending drawing may reframe the
  // viewpoint, and the items would then not fit the older projector.
  const std::vector<VEXDrawnItem>& items = GetDrawnItems();
  const VEXProjector scene = _main->GetProjector(_width, _height, GetMMInSupportUnit());
  VEXSvgPicture(items, scene, _width, _height, _isGraduated ? 0 : _ground, GetLighting()).Write(out);
}
