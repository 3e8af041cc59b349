#pragma once

#include "VEXClass.h"

class VEXViewer;

/// What a viewer draws on.
class VEXGraphicWindow : public VEXClass<VEXGraphicWindow, VEXBaseUnknown> {
public:
  explicit VEXGraphicWindow(VEXViewer* viewer) : _viewer(viewer) {}

  VEXViewer* GetViewer() const { return _viewer; }
  float GetWidth() const;
  float GetHeight() const;
  float GetXResolution() const; // pixels in a millimetre
  float GetYResolution() const;

private:
  VEXViewer* _viewer;
};
