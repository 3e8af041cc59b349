/*
 * Joins the widget and the drawing core, and keeps the list of viewers and the current one. A
 * viewer enters the list when it is constructed and leaves it through Leave(), which can be
 * reached from the destructor, from the loss of the last reference or from a requested
 * destruction. Most other methods translate between the core's types and those of callers, or pass
 * lights and texture to the lights object and mark the view for redrawing.
 */
#include "VEXViewer.h"

#include "VEXCleaner.h"
#include "VEXEventScope.h"
#include "VEXMouseEvent.h"
#include "VEXViewerHand.h"
#include "VEXViewerLights.h"

namespace {

struct Viewers {
  std::vector<VEXViewer*> all;
  VEXViewer* current = nullptr;
};

Viewers& TheViewers() {
  // Allocated and not deleted, so that a viewer which ends while the program shuts down still
  // finds the list.
  static Viewers& viewers = *new Viewers;
  return viewers;
}

} // namespace

VEXViewer::VEXViewer(VEXDialog* parent, const VEXString& name, std::uint64_t style, int width, int height,
                     VEXViewpoint* main)
    : VEXClass(parent, name, style), VEXVizViewer(static_cast<float>(width), static_cast<float>(height), main),
      _window(VEXVar<VEXGraphicWindow>::Take(new VEXGraphicWindow(this))),
      _lights(std::make_unique<VEXViewerLights>()) {
  TheViewers().all.push_back(this);
}

VEXViewer::~VEXViewer() { Leave(); }

VEXViewer* VEXViewer::GetCurrentViewer() { return TheViewers().current; }

void VEXViewer::SetCurrentViewer(VEXViewer* viewer) { TheViewers().current = viewer; }

const std::vector<VEXViewer*>& VEXViewer::GetViewers() { return TheViewers().all; }

void VEXViewer::Leave() {
  // Several ways of ending lead here, one often after another; the flag lets the event go out
  // once. The list and the current viewer are updated before it, so listeners no longer find this
  // viewer there.
  if (std::exchange(_left, true))
    return;
  std::erase(TheViewers().all, this);
  if (TheViewers().current == this)
    TheViewers().current = nullptr;
  GetCallbackManager()->DispatchCallbacks(VIEWER_DESTROYED);
}

void VEXViewer::LastReferenceGone() {
  // Leave() has already run, so only the base class has work left.
  if (_left)
    return VEXDlgFrame::LastReferenceGone();
  const VEXEventScope event;
  // Without this reference, a listener that takes and drops one would bring the count to zero
  // again, and with _left set that goes straight to the base class.
  AddRef(); // who hears of its end finds it whole
  Leave();
  VEXCleaner::DeleteOnTransactionEnd(this);
}

void VEXViewer::RequestDelayedDestruction() {
  VEXViewerHand::LetGo(*this);
  Leave();
  VEXDlgFrame::RequestDelayedDestruction();
}

void VEXViewer::GetViewport(float x1x2y1y2[4]) const {
  float left, bottom, width, height;
  GetMainViewpoint()->GetViewport(left, bottom, width, height);
  // A viewport without size means the whole window, whose size is filled in here.
  if (width <= 0 || height <= 0)
    GetGraphicSize(width, height);
  // Both x come before both y: left 10, bottom 20, width 300 and height 200 give 10, 310, 20, 220.
  const float corners[] = {left, left + width, bottom, bottom + height};
  std::copy(corners, corners + 4, x1x2y1y2);
}

void VEXViewer::GetViewpointCoordinatesFromPixel(const VEXViewpoint* viewpoint, const VEXMathPoint2Df& pixel,
                                                 VEXMathPoint2Df& out) const {
  // Takes the near end of the mouse line and drops its z.
  const VEXMathPoint at = GetMouseLine(pixel, viewpoint).GetOrigin();
  out = {static_cast<float>(at.x), static_cast<float>(at.y)};
}

void VEXViewer::ComputeModelFromDeviceEvent(const VEXMouseEvent* event, const VEXViewpoint* viewpoint,
                                            VEXMathPointf& near, VEXMathPointf& far) const {
  const VEXMathLine line = GetMouseLine(event->GetPosition(), viewpoint);
  // Parameters 0 and 1 are the ends of the line. For a camera at distance 1000 they come from its
  // near plane at 100 and its far plane at 1900.
  near = VEXMathPointf(line.EvalPoint(0));
  far = VEXMathPointf(line.EvalPoint(1));
}

void VEXViewer::GetLightSourceReps(VEX3DLightSourceRep*& first, VEX3DLightSourceRep*& second) const {
  first = _lights->Get(0);
  second = _lights->Get(1);
}

void VEXViewer::SetLightSourceReps(VEX3DLightSourceRep* first, VEX3DLightSourceRep* second) {
  _lights->Take(first, second);
  Mark();
}

void VEXViewer::GetGlobalAmbientLight(float& r, float& g, float& b) const {
  r = _lights->ambient[0], g = _lights->ambient[1], b = _lights->ambient[2];
}

void VEXViewer::SetGlobalAmbientLight(float r, float g, float b) {
  _lights->ambient = {r, g, b};
  Mark();
}

VEXBaseUnknown* VEXViewer::GetTexture() const { return _lights->texture; }

void VEXViewer::SetTexture(VEXBaseUnknown* texture) {
  _lights->texture = texture;
  Mark();
}

VEXLighting VEXViewer::GetLighting() const { return _lights->See(GetMain3DViewpoint()); }

void VEXViewer::GetSize(int& width, int& height) const {
  float w, h;
  GetGraphicSize(w, h);
  // Fractions are cut off, not rounded: 799.6 becomes 799.
  width = static_cast<int>(w);
  height = static_cast<int>(h);
}

void VEXViewer::WriteSvg(std::ostream& out) const {
  const_cast<VEXViewer*>(this)->VEXVizViewer::WriteSvg(out); // which may have to draw first
}
