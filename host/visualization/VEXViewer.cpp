/*
 * Registers each viewer in one shared list and remembers which is current. A viewer leaves both
 * when its delayed destruction is requested or, failing that, in its destructor.
 */
#include "VEXViewer.h"

namespace {

struct Viewers {
  std::vector<VEXViewer*> all;
  VEXViewer* current = nullptr;
};

Viewers& TheViewers() {
  // Never deleted, so viewers that end late in the shutdown can still leave the list.
  static Viewers& viewers = *new Viewers;
  return viewers;
}

} // namespace

VEXViewer::VEXViewer(VEXDialog* parent, const VEXString& name, std::uint64_t style, int width, int height,
                     unsigned long)
    : VEXClass(parent, name, style), _core(VEXVar<VEXVizViewer>::Take(new VEXVizViewer(width, height))),
      _window(VEXVar<VEXGraphicWindow>::Take(new VEXGraphicWindow(this))) {
  _core->SetSupport(_window);
  TheViewers().all.push_back(this);
}

VEXViewer::~VEXViewer() {
  Leave();
  // The core is counted and may be held elsewhere, so it must let go of a window that points back
  // to this viewer.
  _core->SetSupport(nullptr);
}

VEXViewer* VEXViewer::GetCurrentViewer() { return TheViewers().current; }

void VEXViewer::SetCurrentViewer(VEXViewer* viewer) { TheViewers().current = viewer; }

const std::vector<VEXViewer*>& VEXViewer::GetViewers() { return TheViewers().all; }

void VEXViewer::Leave() {
  // A second call finds nothing to erase and returns, so VIEWER_DESTROYED is published only once.
  if (!std::erase(TheViewers().all, this))
    return;
  if (TheViewers().current == this)
    TheViewers().current = nullptr;
  // Comes last, so callbacks no longer find this viewer in the list or as the current one.
  GetCallbackManager()->DispatchCallbacks(VIEWER_DESTROYED);
}

void VEXViewer::RequestDelayedDestruction() {
  Leave();
  VEXDlgFrame::RequestDelayedDestruction();
}

void VEXViewer::GetSize(int& width, int& height) const {
  float w, h;
  GetGraphicSize(w, h);
  // The casts cut off fractions: 799.6 becomes 799.
  width = static_cast<int>(w);
  height = static_cast<int>(h);
}
