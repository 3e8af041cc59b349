#pragma once

#include "VEXKy2DLayer.h"
#include "VEXKy2DViewerStyle.h"
#include "VEXKyStrechRectangle.h"

class VEXKyDlgCurveDiagram;
class VEXNavigation2DViewer;

/// One plot of a diagram: its layers, numbered from 1, in a frame with a cursor. The number of a removed layer is given
/// to the next one.
class VEXKy2DViewer : public VEXCommand {
public:
  // What the diagram hears.
  class VEXKyCursorNotification : public VEXKyCursorMoveNotification<VEXKyCursorNotification> {
    using VEXKyCursorMoveNotification::VEXKyCursorMoveNotification;
  };
  class VEXKyCursorDropped : public VEXKyDropNotification<VEXKyCursorDropped> {
    using VEXKyDropNotification::VEXKyDropNotification;
  };
  class VEXKyRemoveLayer : public VEXKyLayerNotification<VEXKyRemoveLayer> {
    using VEXKyLayerNotification::VEXKyLayerNotification;
  };
  class VEXKyColorLayer : public VEXKyLayerColorNotification<VEXKyColorLayer> {
    using VEXKyLayerColorNotification::VEXKyLayerColorNotification;
  };

  VEXKy2DViewer(VEXCommand* father, int number); // a diagram, or null: it stands alone
  VEXKy2DViewer(VEXCommand* father, int number, VEXString name);
  VEXKy2DViewer(const VEXKy2DViewer&) = delete;
  ~VEXKy2DViewer() override;
  void CommonTors(VEXCommand* father, int number, VEXString widgetName);

  int AddLayer();
  void AddData(float* points, int n, int layer);
  void AddParticularData(int* indices, int n, int layer);
  VEXKy2DLayer* GetLayer(int layer) { return _layers[layer]; } // null possible
  int GetLayerNumber() const;                                  // how many there are
  int GetTotalLayerNumber() const { return _layers.Size(); }   // with the numbers that wait for a new one
  void RemoveLayer(int layer);
  void RemoveAllLayers();

  void Update(); // works out what is to be drawn, and draws nothing
  void AddReps();
  void RemoveReps();
  void RemoveRep(VEX2DRep*);
  void Draw();
  void JustDraw();
  void DrawAndReframe();
  void GetMaxWindow() { TakeMaxWindow(); }
  void ScaleLayers(VEXKy2DLayer::Scaling);
  void SetLayersMaxWindow(float* window);
  void SetLayersStrech(float* window);
  VEXKy2DViewerStyle* GetViewerStyle() { return &_style; }

  void SetCursorPosition(float x) { _frame->SetCursorX(x, 0); }
  void SetDropSensitivity(unsigned long sensitivity) { _frame->SetDropSensitivity(sensitivity); }
  void SetSnap(int kind, float* point) { _frame->SetSnap(kind, point); }
  bool IsSnapping() const { return _frame->IsSnapping(); } // a marked point is hovered
  void SetCursorActivity(unsigned char on) { _frame->SetCursorActivity(on); }
  unsigned char GetCursorActivity() const { return _frame->GetCursorActivity(); }
  void SetXLabel(VEXUnicodeString& label) { _frame->SetXLabel(label); }
  void SetYLabel(VEXUnicodeString& label) { _frame->SetYLabel(label); }

  void UserStrech(VEXCommand*, VEXNotification*, void*);
  void Intersect(VEXCommand*, VEXNotification*, void*);
  void Drop(VEXCommand*, VEXNotification*, void* layer); // 0: by the frame
  void Remove(VEXCommand*, VEXNotification*, void*);
  void ChangeColor(VEXCommand*, VEXNotification*, void*);

private:
  template <class Act> void ForEachLayer(Act act) {
    for (VEXKy2DLayer* layer : _layers)
      if (layer)
        act(layer);
  }
  void AddLayerReps();
  void Release(VEXKy2DLayer*);
  bool TakeMaxWindow();
  void ChooseStretch(bool wasWidened);

  int _number = 0;
  float _shape = -1; // width over height of the range shown at first; none when it isn't positive
  VEXVar<VEXNavigation2DViewer> _widget;
  bool _ownsWidget = false;
  VEXListPtrVEXKy2DLayer _layers;
  VEXKy2DViewerStyle _style;
  VEXKyStrechRectangle* _frame = nullptr;
  // {xmin, xmax, ymin, ymax}: of all layers together, and what is shown for it
  float _maxWindow[4] = {1, 1, 1, 1}, _stretch[4] = {1, 1, 1, 1};
  bool _isStretchChosen = false;
};

using VEXListPtrVEXKy2DViewer = VEXListPtr<VEXKy2DViewer>;
