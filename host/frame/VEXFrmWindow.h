#pragma once

#include "VEXDlgWindow.h"
#include "VEXNavigation3DViewer.h"

class VEXFrmEditor;
class VEXSelector;

/// A window on a document, or the application's own, which has no editor and no viewer. A new one is current.
class VEXFrmWindow : public VEXClass<VEXFrmWindow, VEXDlgWindow> {
public:
  VEXFrmWindow(VEXFrmEditor*, const VEXString& name, int width, int height);
  ~VEXFrmWindow() override;

  VEXViewer* GetViewer() const { return _viewer; }
  VEXFrmEditor* GetEditor() const { return _editor; }
  bool UserClose() override; // the window and its viewer end
  void RequestDelayedDestruction() override;

protected:
  void Resize(int width, int height) override; // the viewer fills it, also when it gets smaller

private:
  void Leave();
  VEXFrmEditor* _editor;
  VEXViewer* _viewer = nullptr;
  VEXSelector* _selector = nullptr;
};
