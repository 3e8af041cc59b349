#pragma once

#include "VEXDlgFrame.h"
#include "VEXGraphicWindow.h"
#include "VEXVizViewer.h"

class VEX3DLightSourceRep;
class VEXMouseEvent;
class VEXViewerLights;

/// A viewer as a widget.
class VEXViewer : public VEXClass<VEXViewer, VEXDlgFrame>, public VEXVizViewer {
public:
  VEXViewer(VEXDialog* parent, const VEXString& name, std::uint64_t style, int width, int height,
            VEXViewpoint* main = nullptr); // null: one in space
  ~VEXViewer() override;

  static VEXViewer* GetCurrentViewer(); // that of the current window; null possible
  static void SetCurrentViewer(VEXViewer*);
  static const std::vector<VEXViewer*>& GetViewers(); // in order of creation
  /// Published when the viewer is about to end, still whole, but current no more.
  static inline const char* const VIEWER_DESTROYED = "VEXViewer::VIEWER_DESTROYED";

  VEXVizViewer* GetCore() { return this; }
  VEXGraphicWindow* GetSupport() const override { return _window; }
  VEXCommand* GetCommand() override { return this; }
  void GetViewport(float x1x2y1y2[4]) const; // of the main viewpoint, in pixels
  void GetViewpointCoordinatesFromPixel(const VEXViewpoint*, const VEXMathPoint2Df& pixel, VEXMathPoint2Df& out) const;
  /// Where the mouse is, seen from a viewpoint: the near end of the line under it and the far one.
  void ComputeModelFromDeviceEvent(const VEXMouseEvent*, const VEXViewpoint*, VEXMathPointf& near,
                                   VEXMathPointf& far) const;

  // The viewer's lights: at first two that follow the view. Both null: only the light that comes from everywhere.
  void GetLightSourceReps(VEX3DLightSourceRep*& first, VEX3DLightSourceRep*& second) const;
  void SetLightSourceReps(VEX3DLightSourceRep* first, VEX3DLightSourceRep* second); // takes them, ends the former
  void GetGlobalAmbientLight(float& r, float& g, float& b) const;
  void SetGlobalAmbientLight(float r, float g, float b);
  VEXBaseUnknown* GetTexture() const; // what mirrors in all that is shown, such as a VEXNeonMap; null possible
  void SetTexture(VEXBaseUnknown*);
  void ResetTexture() { SetTexture(nullptr); }
  VEXLighting GetLighting() const override;

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream& out) const override;
  void RequestDelayedDestruction() override;

protected:
  void LastReferenceGone() override;
  void Resize(int width, int height) override { SetGraphicSize(static_cast<float>(width), static_cast<float>(height)); }

private:
  void Leave();

  VEXVar<VEXGraphicWindow> _window;
  std::unique_ptr<VEXViewerLights> _lights;
  bool _left = false;
};
