/*
 * Paints a colour on a polygon that fills a small 2D view and opens a colour editor when it is
 * clicked. The colour manager is shared by all frames, so the static _editing lets OpenPanel close
 * another frame's panel before it opens its own. Picked colours run from the manager through
 * ColorPickedCB to ColorChangedCB, which repaints the swatch and tells the father. OK, Cancel,
 * closing the window and destruction all end in ClosePanel.
 */
#include "VEXKyDlgColorFrame.h"

#include "VEX2DManipulator.h"
#include "VEX2DPolygonRep.h"
#include "VEX2DViewer.h"
#include "VEXColorManager.h"
#include "VEXKyNotification.h"
#include "VEXPalette.h"

namespace {

/// Covers the whole view.
VEX2DPolygonRep* MakeSwatch(VEX2DViewer& viewer) {
  // The viewport lists both x values before both y values, while the corners below are x, y pairs
  // that go round the rectangle.
  float x1x2y1y2[4];
  viewer.GetViewport(x1x2y1y2);
  const auto [x1, x2, y1, y2] = x1x2y1y2;
  viewer.ReframeOn(x1, x2, y1, y2);
  const float corners[] = {x1, y1, x2, y1, x2, y2, x1, y2};
  return new VEX2DPolygonRep(corners, 4, 1);
}

} // namespace

VEXKyDlgColorFrame* VEXKyDlgColorFrame::_editing = nullptr;

// _swatch is made from _viewer, so the class must go on declaring _viewer first: members are
// initialised in the order of their declaration, not of this list.
VEXKyDlgColorFrame::VEXKyDlgColorFrame(VEXDialog* parent, const VEXString& name, unsigned char, int width, int height)
    : VEXClass(parent, name, 0xC0001), _viewer(new VEX2DViewer(this, name, 0xC0000, width, height, 0)),
      _swatch(MakeSwatch(*_viewer)), _manipulator(new VEX2DManipulator(this, "ColorManipulator", nullptr, 2, 0)),
      _edited(Event<VEXKyNotification>()) {
  _viewer->SetGridConstraints(0, 0, 1, 1, 30);
  _viewer->AddRep(_swatch);
  _manipulator->AddRepToManipulate(_swatch);
  SetColor(_color);
  AddAnalyseNotificationCB(_manipulator, VEXManipulator::GetVEXActivate(), &VEXKyDlgColorFrame::ManipulatorActivatedCB);
}

VEXKyDlgColorFrame::~VEXKyDlgColorFrame() {
  // Without this, _editing and the callback on the shared manager could still refer to a frame
  // that is gone.
  ClosePanel();
  _swatch->Destroy();
}

void VEXKyDlgColorFrame::SetColor(unsigned rgba) {
  _color = rgba;
  _swatch->SetColor(VEXPalette::ByParts);
  // The default 0xFF0000FF is split into red 255, green 0, blue 0 and alpha 255.
  _swatch->SetColorRGBA(rgba >> 24, rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255);
  _viewer->Draw();
}

void VEXKyDlgColorFrame::SetColor(unsigned r, unsigned g, unsigned b, unsigned a) {
  // Each part keeps its low eight bits only, so 256 becomes 0 and cannot spill into the
  // neighbouring part.
  SetColor((r & 255) << 24 | (g & 255) << 16 | (b & 255) << 8 | (a & 255));
}

const char* VEXKyDlgColorFrame::GetColorFActivateNotification() const { return VEXManipulator::GetVEXActivate(); }
VEXNotification* VEXKyDlgColorFrame::GetColorFEditNotification() const { return _edited; }
void VEXKyDlgColorFrame::TellEdit() { SendNotification(GetFather(), _edited); }

void VEXKyDlgColorFrame::ManipulatorActivatedCB(VEXCommand*, VEXNotification* click, void*) {
  SendNotification(GetFather(), click); // for who waits for the click alone
  if (VEXColorManager::GetColorManager()) {
    // A panel that is already ending cannot be shown again, so it counts as none and a new one is
    // made.
    if (!_panel || _panel->IsEnding())
      OpenPanel();
    _panel->SetVisibility(VEXDlgShow);
  }
  TellEdit();
}

void VEXKyDlgColorFrame::OpenPanel() {
  if (_editing)
    _editing->ClosePanel();
  _editing = this;
  VEXColorManager* manager = VEXColorManager::GetColorManager();
  // Brings a byte to the range 0 to 1, so 51 becomes 0.2. Alpha is not handed to the manager.
  const auto part = [this](int shift) { return static_cast<float>(_color >> shift & 255) / 255; };
  manager->SetInitialColor(part(24), part(16), part(8));
  manager->SetCurrentColor(part(24), part(16), part(8));
  _panel = new VEXVisColorEditorPanel(this, "ColorEditor", 0);
  AddAnalyseNotificationCB(_panel, _panel->GetDiaOKNotification(), &VEXKyDlgColorFrame::ColorEditorOKCB,
                           VEXDataOfInt(1));
  for (VEXNotification* left : {_panel->GetDiaCANCELNotification(), _panel->GetWindCloseNotification()})
    AddAnalyseNotificationCB(_panel, left, &VEXKyDlgColorFrame::ColorEditorCancelCB, VEXDataOfInt(2));
  // Added after the manager has received the starting colour, so that setting it is not taken for
  // a pick.
  AddCallback(manager, VEXColorManager::NEW_COLOR_CHANGED(), &VEXKyDlgColorFrame::ColorPickedCB);
}

void VEXKyDlgColorFrame::ClosePanel() {
  // Another frame may be the one editing by now; its entry must stay.
  if (_editing == this)
    _editing = nullptr;
  if (VEXColorManager* manager = VEXColorManager::GetColorManager())
    RemoveCallbacksOn(manager, VEXColorManager::NEW_COLOR_CHANGED());
  // _panel is emptied first, so a second call finds nothing to destroy. The destruction is delayed
  // because OK and Cancel arrive here from a notification of the panel itself.
  if (const VEXVar<VEXVisColorEditorPanel> panel = std::exchange(_panel, {}))
    panel->RequestDelayedDestruction();
}

void VEXKyDlgColorFrame::ColorPickedCB(const char* event, void* publisher, VEXNotification* notification, void* data,
                                       int) {
  ColorChangedCB(event, publisher, notification, data, 0);
}

void VEXKyDlgColorFrame::ColorChangedCB(const char*, void*, VEXNotification*, void*, int kind) {
  if (const VEXColorManager* manager = VEXColorManager::GetColorManager(); manager && kind != 2) {
    float r, g, b;
    manager->GetCurrentColor(r, g, b);
    // Fractions are cut off, so 0.5 gives 127. The new colour gets alpha 255, whatever it had
    // before.
    const auto whole = [](float part) { return static_cast<unsigned>(part * 255); };
    SetColor(whole(r), whole(g), whole(b), 255);
  }
  TellEdit();
}

void VEXKyDlgColorFrame::ColorEditorOKCB(VEXCommand*, VEXNotification* notification, void* data) {
  // Takes the manager's colour once more while the panel is still there, so the father also hears
  // of the final choice.
  ColorChangedCB(nullptr, nullptr, notification, data, 0);
  ClosePanel();
}

void VEXKyDlgColorFrame::ColorEditorCancelCB(VEXCommand*, VEXNotification*, void*) { ClosePanel(); }
