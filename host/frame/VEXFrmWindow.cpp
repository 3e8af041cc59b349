/*
 * Ties a window to an editor: it builds the viewer, attaches the document to it, starts the
 * selector and becomes the current window. A click in the viewer makes it current again. Closing
 * goes through RequestDelayedDestruction, which first leaves the editor and the layout, then hands
 * panels on, then ends the viewer. Without an editor it is a plain dialog window with none of
 * this.
 */
#include "VEXFrmWindow.h"

#include "VEXEventScope.h"
#include "VEXFrmEditor.h"
#include "VEXFrmLayout.h"
#include "VEXMouseEvent.h"
#include "VEXSelector.h"
#include "VEXVisManager.h"

namespace {

/// Makes a window current when it is clicked. Ends with its father.
class CurrentByClick : public VEXClass<CurrentByClick, VEXCommand> {
public:
  CurrentByClick(VEXCommand* father, VEXFrmWindow& window) : VEXClass(father, "CurrentByClick"), _window(window) {
    AddCallback(window.GetViewer()->GetSupport(), VEXGraphicWindow::DEVICE_ACTION, &CurrentByClick::MouseActed);
  }

private:
  void MouseActed(const char*, void*, VEXNotification* event, void*, int) {
    const auto* mouse = dynamic_cast<const VEXMouseEvent*>(event);
    VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
    // Moves and releases do not switch windows, and a click in the current window needs nothing.
    if (!mouse || mouse->GetAct() == VEXMouseMove || mouse->GetAct() == VEXMouseRelease || !layout ||
        layout->GetCurrentWindow() == &_window)
      return;
    layout->Activate(&_window);
    // What lies under the mouse was taken as the other window shows it. A handle may come there, then be taken.
    for (int move = 0; move < 2; ++move)
      _window.GetViewer()->GetCore()->UserMouse(VEXMouseMove, mouse->GetPosition().x, mouse->GetPosition().y,
                                                mouse->GetModifier());
  }

  VEXFrmWindow& _window;
};

/// Panels that commands have opened over a window go over to the next one when it closes.
void HandPanelsOn(const VEXFrmWindow& window) {
  VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  for (VEXDialog* panel : window.GetChildren())
    if (dynamic_cast<VEXDlgWindow*>(panel) && panel->GetFather() != &window)
      panel->SetParent(layout ? layout->GetCurrentWindow() : nullptr);
}

} // namespace

VEXFrmWindow::VEXFrmWindow(VEXFrmEditor* editor, const VEXString& name, int width, int height)
    : VEXClass(nullptr, name), _editor(editor) {
  UserResize(width, height);
  if (!editor)
    return;
  _viewer = new VEXNavigation3DViewer(this, "Viewer", 0, width, height);
  _viewer->FrameAtFirst(false);
  Attach4Sides(_viewer);
  VEXVisManager::GetVisManager()->Attach(editor->GetDocument(), _viewer->GetCore());
  _selector = new VEXSelector(*editor, *_viewer);
  // Its father is the selector, so Leave ends both together.
  new CurrentByClick(_selector, *this);
  editor->Enter(this);
  // Comes last, since Activate makes the layout use both the viewer and the editor of this window
  // at once.
  if (VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout())
    layout->Activate(this);
  else
    VEXViewer::SetCurrentViewer(_viewer);
}

VEXFrmWindow::~VEXFrmWindow() { Leave(); }

void VEXFrmWindow::Leave() {
  // Both RequestDelayedDestruction and the destructor come here; a null _editor means that this
  // has been done or was never needed.
  if (!_editor)
    return;
  _selector->RequestDelayedDestruction();
  std::exchange(_editor, nullptr)->Leave(this);
  if (VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout())
    layout->Leave(this);
}

bool VEXFrmWindow::UserClose() {
  const VEXEventScope act;
  if (!VEXDlgWindow::UserClose())
    return false;
  RequestDelayedDestruction();
  return true;
}

void VEXFrmWindow::Resize(int width, int height) {
  // With a viewer the size is meant for the picture inside, not for the window around it.
  if (!_viewer)
    return VEXDlgWindow::Resize(width, height);
  _viewer->SetGraphicSize(static_cast<float>(width), static_cast<float>(height));
}

void VEXFrmWindow::RequestDelayedDestruction() {
  // Must come first: the layout then already names the next window, to which HandPanelsOn moves
  // the panels.
  Leave();
  HandPanelsOn(*this);
  if (_viewer)
    _viewer->RequestDelayedDestruction(); // while the window is whole
  _viewer = nullptr;
  VEXDlgWindow::RequestDelayedDestruction();
}
