/*
 * Holds what viewpoints share, and gathers changes between BeginModification and EndModification
 * into one event and one redraw.
 */
#include "VEXViewpoint.h"

#include "VEXCallbackManager.h"
#include "VEXVizViewer.h"

// The viewer, the reps and any open modification stay as they are.
VEXViewpoint& VEXViewpoint::operator=(const VEXViewpoint& other) {
  _viewport = other._viewport;
  return *this;
}

void VEXViewpoint::TellRepsChanged() const {
  if (_viewer)
    _viewer->Mark();
}

void VEXViewpoint::AddRep(VEXRep* rep) { _reps.Add(rep); }

void VEXViewpoint::RemoveRep(VEXRep* rep) { _reps.Remove(rep); }

void VEXViewpoint::GetViewport(float& left, float& bottom, float& width, float& height) const {
  left = _viewport.x, bottom = _viewport.y, width = _viewport.width, height = _viewport.height;
}

void VEXViewpoint::SetViewport(const VEXViewport& viewport) {
  _viewport = viewport;
  Changed();
}

void VEXViewpoint::EndModification(int) {
  // Pairs may be nested; only the outermost end publishes, and a surplus end does nothing.
  if (_open > 0 && --_open == 0 && _changed)
    Changed();
}

void VEXViewpoint::Changed() {
  _changed = _open > 0;
  if (_changed || !_viewer)
    return;
  const VEXViewpoint_var self(this); // a listener may close the viewer
  GetCallbackManager()->DispatchCallbacks(VIEWPOINT_MODIFIED);
  // Asked again, since a listener may have detached this viewpoint.
  if (_viewer)
    _viewer->Draw();
}
