/*
 * Draws two lines through the mouse position in place of the cursor, if the settings ask for it.
 * Build subscribes to the window's device events; each event first erases the old cross, and a
 * mouse motion then draws a new one in an overlay viewpoint. _isDrawn keeps drawing and erasing in
 * pairs, and CleanDependencies takes everything back.
 */
#include "VEXKyCrossHair.h"

#include "VEX2DLineRep.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXMouseEvent.h"
#include "VEXPalette.h"
#include "VEXRepPath.h"
#include "VEXViewer.h"

VEXKyCrossHair::VEXKyCrossHair(VEXCommand* father) : VEXCommand(father, "CrossHairName") { Build(); }

VEXKyCrossHair::~VEXKyCrossHair() { CleanDependencies(); }

HRESULT VEXKyCrossHair::Build() {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  const VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  // The callback number also tells that Build has been here, so a second call does not subscribe
  // again. Having nothing to follow is no failure.
  if (_mouseCallback || !viewer || !settings || settings->GetSelectCrossType() != 1)
    return S_OK;
  _mouseCallback = AddCallback(viewer->GetSupport(), VEXGraphicWindow::DEVICE_ACTION, &VEXKyCrossHair::OnMouseCB);
  return S_OK;
}

/// The overlay knows when its viewer has ended.
VEXViewer* VEXKyCrossHair::GetViewer() const {
  const VEXVizViewer* viewer = _overlay ? _overlay->GetViewer() : nullptr;
  return viewer && viewer->GetSupport() ? viewer->GetSupport()->GetViewer() : nullptr;
}

// The same call puts the lines on the screen and takes them off, so it must run once for each. It
// needs a viewer: Erase checks for one, and Draw has just added the overlay to one.
void VEXKyCrossHair::SwitchDrawing() {
  const auto path = VEXVar<VEXRepPath>::Take(new VEXRepPath(_overlay, _lines));
  path->SetFurtive(1);
  GetViewer()->GetSupport()->DrawRepPath(path);
}

void VEXKyCrossHair::Erase() {
  if (!_isDrawn)
    return;
  // The overlay lets go of the lines even when the viewer has ended; only the drawing depends on
  // it.
  _overlay->RemoveFurtiveRep(_lines);
  if (GetViewer())
    SwitchDrawing();
  _isDrawn = false;
}

void VEXKyCrossHair::CleanDependencies() {
  // Comes first, as it still needs both the lines and the overlay.
  Erase();
  if (_lines)
    _lines->Destroy();
  _lines = nullptr;
  if (VEXViewer* viewer = GetViewer()) {
    viewer->ResetCursor(); // the lines stood for it
    viewer->RemoveViewpoint(_overlay);
  }
  // Released only now, because GetViewer finds the viewer through it.
  _overlay = nullptr;
  RemoveCallback(nullptr, std::exchange(_mouseCallback, 0)); // the number will do, also when the window has ended
}

void VEXKyCrossHair::OnMouseCB(const char*, void*, VEXNotification* notification, void*, int) {
  // Erases on every device event but draws only on a motion, so after a click the cross is gone
  // until the mouse moves.
  Erase();
  const auto* moved = dynamic_cast<VEXMotionEvent*>(notification);
  if (VEXViewer* viewer = moved && moved->GetWindow() ? moved->GetWindow()->GetViewer() : nullptr)
    Draw(viewer);
}

void VEXKyCrossHair::Draw(VEXViewer* viewer) {
  viewer->DefineCursor(1, 1, 0, 0, " ");
  // Overlay and lines are made at the first drawing and used again afterwards.
  if (!_overlay)
    _overlay = VEX2DViewpoint_var::Take(new VEX2DViewpoint);
  viewer->AddViewpoint(_overlay, 0);
  if (!_lines) {
    _lines = new VEX2DBagRep;
    _lines->SetPickMode(1);
  }

  const VEXGraphicWindow* window = viewer->GetSupport();
  const float width = window->GetWidth(), height = window->GetHeight();
  float mouseX = 0, mouseY = 0, x = 0, y = 0;
  viewer->GetMousePosition(mouseX, mouseY);
  _overlay->ComputeModelFromPixel(mouseX, mouseY, width, height, window->GetXResolution(), window->GetYResolution(), x,
                                  y);
  // Each line reaches a full window size to both sides of the mouse: x = 100 and width 800 give
  // -700 to 900, past both edges.
  SetLine(0, {x - width, y}, {x + width, y});
  SetLine(1, {x, y - height}, {x, y + height});
  SwitchDrawing();
  _overlay->AddFurtiveRep(_lines);
  _isDrawn = true;
}

void VEXKyCrossHair::SetLine(int child, const VEXMathPoint2Df& from, const VEXMathPoint2Df& to) {
  // The first time a line is made and appended, later it is only changed. Child 0 must therefore
  // be set before child 1, or the two would change places.
  if (auto* line = dynamic_cast<VEX2DLineRep*>(_lines->GetChild(child))) {
    line->Modify(from, to);
    return;
  }
  auto* line = new VEX2DLineRep(from, to);
  line->SetColor(VEXPalette::ByParts);
  line->SetColorRGBA(175, 175, 175, 255);
  _lines->AddChild(line);
}
