#pragma once

#include "VEXKy2DViewer.h"
#include "VEXKyDlgDiagramPanel.h"

/// A window with curves: viewers, numbered from 1, each with layers of points and a cursor. Its father hears what a
/// hand does there. What names a viewer or layer that isn't there does nothing.
class VEXKyDlgCurveDiagram : public VEXCommand {
public:
  class VEXKyXMoved : public VEXKyCursorMoveNotification<VEXKyXMoved> {
    using VEXKyCursorMoveNotification::VEXKyCursorMoveNotification;
  };
  class VEXKyXDropped : public VEXKyDropNotification<VEXKyXDropped> { // layer 0: on none
    using VEXKyDropNotification::VEXKyDropNotification;
  };
  class VEXKyRemoveLayer : public VEXKyLayerNotification<VEXKyRemoveLayer> {
    using VEXKyLayerNotification::VEXKyLayerNotification;
  };
  class VEXKyColorLayer : public VEXKyLayerColorNotification<VEXKyColorLayer> {
    using VEXKyLayerColorNotification::VEXKyLayerColorNotification;
  };
  /// The window was closed: the diagram ends.
  class VEXKyEndNotification : public VEXClass<VEXKyEndNotification, VEXNotification> {};

  /// The style is that of VEXKyDlgDiagramPanel.
  VEXKyDlgCurveDiagram(VEXDialog* parent, VEXCommand* father, VEXUnicodeString title, unsigned char style);
  VEXKyDlgCurveDiagram(const VEXKyDlgCurveDiagram&) = delete;
  ~VEXKyDlgCurveDiagram() override;

  int AddViewer();
  int AddViewer(VEXUnicodeString name);
  int GetViewerNumber() const { return _viewers.Size(); }
  void CleanViewer(int viewer); // of all layers

  int AddLayer(int viewer); // 0 without the viewer
  int GetLayerNumber(int viewer);
  VEXKy2DLayerStyle* GetLayerStyle(int viewer, int layer); // null possible
  // Drawn by the next of the two below.
  void AddData(float* points, int n, int viewer, int layer);
  void ModifyData(float* points, int n, int viewer, int layer) { AddData(points, n, viewer, layer); }
  void AddParticularData(int* indices, int n, int viewer, int layer);
  void Reframe();
  void DrawAndReframe(int viewer); // what was last worked out

  void SetCursorPosition(float x, int viewer);
  void SetCursorPosition(int index, int viewer, int layer);
  /// The point of the layer near x, to which the cursor then goes; -1 between the points. Only on a point can it be
  /// dropped.
  void GetIndiceRunningPoint(float x, int viewer, int layer, int& index);
  unsigned char GetCursorActivity(int viewer);
  void SetCursorActivity(unsigned char on, int viewer);

  float GetDefaultStrech() const { return _shape; }
  void SetDefaultStrech(float shape) { _shape = shape; } // of viewers to come: width over height
  void SetVisibility(int on);
  void SetViewerXLabel(VEXUnicodeString& label, int viewer);
  void SetViewerYLabel(VEXUnicodeString& label, int viewer);
  VEXDlgFrame* GetDialogFrame() const { return _panel->GetDialogFrame(); }
  void UpdatePanel(VEXDlgFrame* viewer) { _panel->Update(viewer); }

private:
  int Take(VEXKy2DViewer*);
  VEXKy2DViewer* GetViewer(int viewer) { return _viewers[viewer]; }
  VEXKy2DLayer* GetLayer(int viewer, int layer);

  void ApplyRemoveLayer(VEXCommand*, VEXNotification*, void*);
  void ChangeColor(VEXCommand*, VEXNotification*, void*);
  void CursorModification(VEXCommand*, VEXNotification*, void*);
  void Drop(VEXCommand*, VEXNotification*, void*);
  void ReframeCB(VEXCommand*, VEXNotification*, void*) { Reframe(); }
  void ScaleChanged(VEXCommand*, VEXNotification*, void*);
  void TheyKilledMe(VEXCommand*, VEXNotification*, void*);

  float _shape = -1;
  VEXListPtrVEXKy2DViewer _viewers;
  VEXVar<VEXKyDlgDiagramPanel> _panel; // it may end with its parent
};
