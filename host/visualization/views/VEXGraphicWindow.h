#pragma once

#include "VEXClass.h"

class VEXRepPath;
class VEXViewer;

/// What a viewer draws on, and where people move the mouse.
class VEXGraphicWindow : public VEXClass<VEXGraphicWindow, VEXBaseUnknown> {
public:
  explicit VEXGraphicWindow(VEXViewer* viewer) : _viewer(viewer) {}

  VEXViewer* GetViewer() const { return _viewer; }
  float GetWidth() const;
  float GetHeight() const;
  float GetXResolution() const; // pixels in a millimetre
  float GetYResolution() const;

  /// Published with a VEXMouseEvent at each act of the mouse; for moves it is a VEXMotionEvent. What lies under the
  /// pointer is asked of the viewer.
  static inline const char* const DEVICE_ACTION = "VEXGraphicWindow::DEVICE_ACTION";
  /// Published with a VEXKeybdEvent when a key goes down or up.
  static inline const char* const KEYBD_EVENT = "VEXGraphicWindow::KEYBD_EVENT";
  void UserKey(int code, int state); // 1 pressed, 0 released

  void DrawRepPath(VEXRepPath*); // over the scene; a second time takes it away

private:
  VEXViewer* _viewer;
};
