#pragma once

#include "VEXDialogAgent.h"
#include "VEXMathPoint.h"

class VEX2DCustomRep;
class VEX3DViewpoint;
class VEXMouseEvent;
class VEXViewer;

/// A rectangle dragged over a view, which then fills the window with it: each of its two axes gets a scale of its own.
/// With Control the rectangle grows about the point that was pressed.
class VEXKyTrapDlgAgent : public VEXDialogAgent {
public:
  VEXKyTrapDlgAgent(VEXViewer*, const VEXString& name);
  VEXKyTrapDlgAgent(const VEXKyTrapDlgAgent&); // without the rectangle under way
  VEXKyTrapDlgAgent& operator=(const VEXKyTrapDlgAgent&) = delete;
  ~VEXKyTrapDlgAgent() override;

  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;
  void InitializeAcquisition() override;
  unsigned char IsOutputSet() override;
  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override { return VEXStatusChangeRCCompleted; }
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override { return VEXStatusChangeRCCompleted; }
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void AfterUndo() override {}
  void AfterRedo() override {}
  void Reset() override {}
  void DisplayTrap() {}

  // By how much the last rectangle was enlarged; 1 for one that was too small.
  float GetScaleX() const;
  float GetScaleY() const;
  float GetReferenceZoom(); // each call takes the last enlargement away once more
  int GetValidStretch() const { return _validStretch; }

  // What the view looks like, to come back to it.
  void GetViewerCarac(float& zoom, VEXMathPointf& origin, float& scaleX, float& scaleY) const;
  void SetViewerCarac(float zoom, const VEXMathPointf& origin, float scaleX, float scaleY, int applyZoom,
                      float referenceZoom, int apply);
  void BackViewerCarac(float, const VEXMathPointf& origin, float scaleX, float scaleY, int applyZoom);

  void ResetControlMode() { _controlMode = 0; }
  static int GetFlagNext0rPreviousView() { return _FlagNext0rPreviousView; }
  static void SetFlagNext0rPreviousView(int flag) { _FlagNext0rPreviousView = flag; }

private:
  struct Size {
    float width, height;
  };
  Size GetWindow() const;
  VEX3DViewpoint* GetCamera() const; // null possible
  VEXMathPoint2Df GetHalf() const;   // of the rectangle, in pixels
  void ListenToViewer();
  void ViewerCloses(const char*, void*, VEXNotification*, void*, int);

  void BeginTrap(const VEXMouseEvent&);
  void StretchTrap(const VEXMouseEvent&);
  void EndTrap();
  void FindCentre();
  void KeepScales();
  void ShowTrap();
  void HideTrap();
  VEXMathPoint2Df OnOverlay(float x, float y) const;

  VEXViewer* _viewer; // null once it has closed
  int _started = 0;
  VEX2DCustomRep* _trap = nullptr;
  float _zoom = 1, _scaleX = 1, _scaleY = 1, _referenceZoom = 1;
  Size _window{};
  int _validStretch = 1;
  VEXMathPoint2Df _pressPoint;                         // on the overlay
  VEXMathPoint2Df _pressPixel, _currentPixel, _centre; // in the window
  VEXMathPointf _origin;
  VEXMathPointf _currentPoint; // on the overlay
  int _controlMode = 0;
  int _outputSet = 0;
  static inline int _FlagNext0rPreviousView = 0;
};
using VEXKyTrapDlgAgent_var = VEXVar<VEXKyTrapDlgAgent>;
