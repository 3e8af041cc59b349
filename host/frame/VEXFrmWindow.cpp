#include "VEXFrmWindow.h"

#include "VEXEventScope.h"
#include "VEXFrmEditor.h"
#include "VEXFrmLayout.h"
#include "VEXSelector.h"
#include "VEXVisManager.h"

namespace {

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
  editor->Enter(this);
  if (VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout())
    layout->Activate(this);
  else
    VEXViewer::SetCurrentViewer(_viewer);
}

VEXFrmWindow::~VEXFrmWindow() { Leave(); }

void VEXFrmWindow::Leave() {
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

void VEXFrmWindow::RequestDelayedDestruction() {
  Leave();
  HandPanelsOn(*this);
  if (_viewer)
    _viewer->RequestDelayedDestruction(); // while the window is whole
  _viewer = nullptr;
  VEXDlgWindow::RequestDelayedDestruction();
}
