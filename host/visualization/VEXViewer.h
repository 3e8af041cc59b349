/*
 * Puts a viewing core into a dialog widget. Most calls go straight to the core, while the widget
 * adds its place in the dialog, the list of viewers and the notice of its end. The core and the
 * window are made in the constructor and held for the viewer's whole life.
 */
#pragma once

#include "VEXDlgFrame.h"
#include "VEXGraphicWindow.h"
#include "VEXVizViewer.h"

/// A viewer as a widget. The viewing itself is done by its core.
class VEXViewer : public VEXClass<VEXViewer, VEXDlgFrame> {
public:
  VEXViewer(VEXDialog* parent, const VEXString& name, std::uint64_t style, int width, int height, unsigned long = 0);
  ~VEXViewer() override;

  static VEXViewer* GetCurrentViewer(); // that of the current window; null possible
  // Stores the bare pointer and takes no reference; a viewer that leaves resets it to null if it
  // is the current one.
  static void SetCurrentViewer(VEXViewer*);
  // This is the live list, not a copy: creating or ending a viewer changes it, so a loop that may
  // do either should run over a copy.
  static const std::vector<VEXViewer*>& GetViewers(); // in order of creation
  /// Published when the viewer is about to end, still whole, but current no more.
  static inline const char* const VIEWER_DESTROYED = "VEXViewer::VIEWER_DESTROYED";

  // The viewer keeps its own reference; a caller who needs the core for longer must hold one too.
  VEXVizViewer* GetCore() const { return _core; }
  VEXGraphicWindow* GetSupport() const { return _core->GetSupport(); }

  void AddRep(VEXRep* rep, int layer = 0) { _core->AddRep(rep, layer); }
  void RemoveRep(VEXRep* rep) { _core->RemoveRep(rep); }
  void AddViewpoint(VEXViewpoint* viewpoint, int placement) { _core->AddViewpoint(viewpoint, placement); }
  void RemoveViewpoint(VEXViewpoint* viewpoint) { _core->RemoveViewpoint(viewpoint); }
  VEXViewpoint* GetMainViewpoint() const { return _core->GetMainViewpoint(); }
  VEX3DViewpoint* GetMain3DViewpoint() const { return _core->GetMain3DViewpoint(); }
  void GetGraphicSize(float& width, float& height) const { _core->GetGraphicSize(width, height); }
  void SetGraphicSize(float width, float height) { _core->SetGraphicSize(width, height); }
  float GetMMInSupportUnit() const { return _core->GetMMInSupportUnit(); }
  void Draw() { _core->Draw(); }
  void Reframe() { _core->Reframe(); }
  void UserMouse(int act, float x, float y, unsigned keys) { _core->UserMouse(act, x, y, keys); }
  void GetMousePosition(float& x, float& y) const { _core->GetMousePosition(x, y); }
  const std::vector<VEXPick>& GetPicks() { return _core->GetPicks(); }

  // The graphic size of the core, cut to whole pixels.
  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream& out) const override { _core->WriteSvg(out); }
  // Leaves the list and publishes VIEWER_DESTROYED at once, before the frame handles the delayed
  // end.
  void RequestDelayedDestruction() override;

protected:
  // A new widget size goes on to the core, so both stay in step.
  void Resize(int width, int height) override { SetGraphicSize(static_cast<float>(width), static_cast<float>(height)); }

private:
  // Shared by the destructor and the delayed destruction; only the first call has an effect.
  void Leave();

  // Members end in reverse order, so the window's reference is released before the core's. The
  // destructor has by then detached the window from the core.
  VEXVar<VEXVizViewer> _core;
  VEXVar<VEXGraphicWindow> _window;
};
