/*
 * Stands between the owner of a diagram and its numbered viewers. Calls go down to the viewer or
 * layer they name, and come to nothing, 0 or null when there is none. AddData only hands the
 * points over; Reframe works them out and draws them, whereas DrawAndReframe draws one viewer as
 * it was last worked out. Upwards, the viewers' notifications are turned into the diagram's own
 * for the father, while a scale option changed in the panel goes into the style of every viewer.
 */
#include "VEXKyDlgCurveDiagram.h"

#include <cmath>

#include "VEXKyNextName.h"

namespace {

/// The X of a curve's points. They need neither grow nor differ.
class Abscissas {
public:
  // Holds a reference, so the points must outlive this object. x and y alternate: six floats are
  // three points.
  explicit Abscissas(const std::vector<float>& points) : _points(points), _n(static_cast<int>(points.size() / 2)) {}
  float operator[](int i) const { return _points[2 * static_cast<std::size_t>(i)]; }

  /// The next point in this direction, 1 or -1, with another X; -1 without one.
  int FindOther(int i, int step) const {
    // Points with the same X are skipped: for 1, 1, 2 the one after point 0 is point 2.
    int other = i + step;
    while (other >= 0 && other < _n && (*this)[other] == (*this)[i])
      other += step;
    // Backwards the loop ends at -1 by itself; only a run past the last point has to be turned
    // into -1.
    return other < _n ? other : -1;
  }
  /// From the first point on as long as they come nearer.
  int FindNearest(float x) const {
    // Needs at least one point. The walk ends at the first that isn't nearer, so a tie keeps the
    // earlier one: with 0 and 1, x = 0.5 gives point 0. For 0, 1, 5, 2 and x = 2 it ends at point
    // 1, as 5 is farther away.
    int nearest = 0;
    for (int next = FindOther(0, 1); next >= 0 && GetDistance(next, x) < GetDistance(nearest, x);
         next = FindOther(nearest, 1))
      nearest = next;
    return nearest;
  }
  /// Nearer than a third of the way to the neighbour on that side, or beyond the ends.
  bool IsNear(int i, float x) const {
    const bool isRight = x > (*this)[i];
    // Beyond the ends there is no neighbour to measure against, so any distance will do.
    if (isRight ? (*this)[_n - 1] <= x : (*this)[0] >= x)
      return true;
    const int neighbour = FindOther(i, isRight ? 1 : -1);
    // Between points at 0 and 3, x = 0.9 is near the first, as 3 / 3 is at least 0.9, but 1.2 is
    // not. An x right on the point has the distance 0 and is near.
    return neighbour < 0 || GetDistance(neighbour, (*this)[i]) / 3 >= GetDistance(i, x);
  }

private:
  float GetDistance(int i, float x) const { return std::fabs(x - (*this)[i]); }

  const std::vector<float>& _points;
  int _n;
};

} // namespace

VEXKyDlgCurveDiagram::VEXKyDlgCurveDiagram(VEXDialog* parent, VEXCommand* father, VEXUnicodeString title,
                                           unsigned char style)
    : VEXCommand(father, VEXKyNextName<"CurveDiagram">()),
      _panel(new VEXKyDlgDiagramPanel(parent, this, style, title)) {
  AddAnalyseNotificationCB(_panel, VEXKyDlgDiagramPanel::VEXKyVeskNotification::ClassName(),
                           &VEXKyDlgCurveDiagram::TheyKilledMe);
  AddAnalyseNotificationCB(_panel, VEXKyDlgDiagramPanel::VEXKyReframeNotification::ClassName(),
                           &VEXKyDlgCurveDiagram::ReframeCB);
  AddAnalyseNotificationCB(_panel, VEXKyDlgDiagramPanel::VEXKyScaleChangedNotification::ClassName(),
                           &VEXKyDlgCurveDiagram::ScaleChanged);
}

VEXKyDlgCurveDiagram::~VEXKyDlgCurveDiagram() { _panel->RequestDelayedDestruction(); }

int VEXKyDlgCurveDiagram::AddViewer() { return Take(new VEXKy2DViewer(this, _viewers.Size() + 1)); }

int VEXKyDlgCurveDiagram::AddViewer(VEXUnicodeString name) {
  return Take(new VEXKy2DViewer(this, _viewers.Size() + 1, name.ConvertToChar()));
}

// Both AddViewer methods number the viewer Size() + 1 before it is appended here, so its number is
// also its position and the answer.
int VEXKyDlgCurveDiagram::Take(VEXKy2DViewer* viewer) {
  _viewers.Append(viewer);
  AddAnalyseNotificationCB(viewer, VEXKy2DViewer::VEXKyColorLayer::ClassName(), &VEXKyDlgCurveDiagram::ChangeColor);
  AddAnalyseNotificationCB(viewer, VEXKy2DViewer::VEXKyRemoveLayer::ClassName(),
                           &VEXKyDlgCurveDiagram::ApplyRemoveLayer);
  AddAnalyseNotificationCB(viewer, VEXKy2DViewer::VEXKyCursorNotification::ClassName(),
                           &VEXKyDlgCurveDiagram::CursorModification);
  AddAnalyseNotificationCB(viewer, VEXKy2DViewer::VEXKyCursorDropped::ClassName(), &VEXKyDlgCurveDiagram::Drop);
  return _viewers.Size();
}

// Null without such a viewer as well as for a number whose layer was removed, so callers need one
// check.
VEXKy2DLayer* VEXKyDlgCurveDiagram::GetLayer(int viewer, int layer) {
  VEXKy2DViewer* one = GetViewer(viewer);
  return one ? one->GetLayer(layer) : nullptr;
}

void VEXKyDlgCurveDiagram::CleanViewer(int viewer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    one->RemoveAllLayers();
}

int VEXKyDlgCurveDiagram::AddLayer(int viewer) {
  VEXKy2DViewer* one = GetViewer(viewer);
  return one ? one->AddLayer() : 0;
}

int VEXKyDlgCurveDiagram::GetLayerNumber(int viewer) {
  const VEXKy2DViewer* one = GetViewer(viewer);
  return one ? one->GetLayerNumber() : 0;
}

VEXKy2DLayerStyle* VEXKyDlgCurveDiagram::GetLayerStyle(int viewer, int layer) {
  VEXKy2DLayer* one = GetLayer(viewer, layer);
  return one ? one->GetLayerStyle() : nullptr;
}

void VEXKyDlgCurveDiagram::AddData(float* points, int n, int viewer, int layer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    one->AddData(points, n, layer);
}

void VEXKyDlgCurveDiagram::AddParticularData(int* indices, int n, int viewer, int layer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    one->AddParticularData(indices, n, layer);
}

/// The owner hears of the cursors meanwhile and may add viewers, or end the diagram.
void VEXKyDlgCurveDiagram::Reframe() {
  RunAsDelivery([this] {
    // Goes through a copy of the list, because a viewer added meanwhile would change _viewers
    // under the loop.
    for (VEXKy2DViewer* viewer : VEXListPtrVEXKy2DViewer(_viewers)) {
      viewer->Update();
      viewer->DrawAndReframe();
    }
  });
}

void VEXKyDlgCurveDiagram::DrawAndReframe(int viewer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    RunAsDelivery([one] { one->DrawAndReframe(); });
}

void VEXKyDlgCurveDiagram::SetCursorPosition(float x, int viewer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    one->SetCursorPosition(x);
}

void VEXKyDlgCurveDiagram::SetCursorPosition(int index, int viewer, int layer) {
  const VEXKy2DLayer* one = GetLayer(viewer, layer);
  if (!one)
    return;
  // The index counts points, not floats. Without points the cursor goes to 0; an index out of
  // range leaves it where it is.
  const std::vector<float>& points = one->GetShownData();
  if (points.empty())
    SetCursorPosition(0.f, viewer);
  else if (index >= 0 && index < static_cast<int>(points.size() / 2))
    SetCursorPosition(Abscissas(points)[index], viewer);
}

void VEXKyDlgCurveDiagram::GetIndiceRunningPoint(float x, int viewer, int layer, int& index) {
  const VEXKy2DLayer* one = GetLayer(viewer, layer);
  // The index is then left untouched, so the caller has to give it a value beforehand.
  if (!one || one->GetData().empty())
    return;
  const Abscissas points(one->GetShownData());
  index = points.FindNearest(x);
  const bool isNear = points.IsNear(index, x);
  // -1 tells that x lies between two points, too far from the nearest; the cursor then stays free.
  if (!isNear)
    index = -1;
  else if (!GetViewer(viewer)->IsSnapping())
    SetCursorPosition(points[index], viewer);
  // The cursor can be dropped only where it stands for a point.
  GetViewer(viewer)->SetDropSensitivity(isNear ? VEXDlgEnable : VEXDlgDisable);
}

unsigned char VEXKyDlgCurveDiagram::GetCursorActivity(int viewer) {
  const VEXKy2DViewer* one = GetViewer(viewer);
  return one ? one->GetCursorActivity() : 0;
}

void VEXKyDlgCurveDiagram::SetCursorActivity(unsigned char on, int viewer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    one->SetCursorActivity(on);
}

void VEXKyDlgCurveDiagram::SetVisibility(int on) { _panel->SetVisibility(on ? VEXDlgShow : VEXDlgHide); }

void VEXKyDlgCurveDiagram::SetViewerXLabel(VEXUnicodeString& label, int viewer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    one->SetXLabel(label);
}

void VEXKyDlgCurveDiagram::SetViewerYLabel(VEXUnicodeString& label, int viewer) {
  if (VEXKy2DViewer* one = GetViewer(viewer))
    one->SetYLabel(label);
}

// The owner hears of it while the layer still exists: the viewer removes it once this has
// returned, unless the owner already did.
void VEXKyDlgCurveDiagram::ApplyRemoveLayer(VEXCommand*, VEXNotification* notification, void*) {
  if (const auto* layer = dynamic_cast<VEXKy2DViewer::VEXKyRemoveLayer*>(notification)) {
    VEXKyRemoveLayer removed(layer->GetLayerID());
    SendNotification(GetFather(), &removed);
  }
}

// Tells the number of the layer but not of the viewer, as removals and drops do; only cursor moves
// name their viewer.
void VEXKyDlgCurveDiagram::ChangeColor(VEXCommand*, VEXNotification* notification, void*) {
  if (const auto* color = dynamic_cast<VEXKy2DViewer::VEXKyColorLayer*>(notification)) {
    VEXKyColorLayer changed(color->GetRed(), color->GetGreen(), color->GetBlue(), color->GetLayerID());
    SendNotification(GetFather(), &changed);
  }
}

void VEXKyDlgCurveDiagram::CursorModification(VEXCommand*, VEXNotification* notification, void*) {
  const auto* cursor = dynamic_cast<VEXKy2DViewer::VEXKyCursorNotification*>(notification);
  if (!cursor || !GetCursorActivity(1)) // the first viewer's speaks for all
    return;
  VEXKyXMoved moved(cursor->GetXValue(), cursor->GetViewerNumber());
  SendNotification(GetFather(), &moved);
}

void VEXKyDlgCurveDiagram::Drop(VEXCommand*, VEXNotification* notification, void*) {
  if (const auto* cursor = dynamic_cast<VEXKy2DViewer::VEXKyCursorDropped*>(notification)) {
    VEXKyXDropped dropped(cursor->GetXValue(), cursor->GetLayerID());
    SendNotification(GetFather(), &dropped);
  }
}

void VEXKyDlgCurveDiagram::ScaleChanged(VEXCommand*, VEXNotification* notification, void*) {
  const auto* changed = dynamic_cast<VEXKyDlgDiagramPanel::VEXKyScaleChangedNotification*>(notification);
  for (VEXKy2DViewer* viewer : VEXListPtrVEXKy2DViewer(_viewers)) {
    VEXKy2DViewerStyle* style = viewer->GetViewerStyle();
    // Only the option that was changed is read from the panel, the others keep what the style has.
    // A notification of another type counts as FitX.
    switch (changed ? changed->GetTag() : VEXKyDlgDiagramPanel::FitX) {
    case VEXKyDlgDiagramPanel::FitX:
      style->SetXScale(_panel->GetXState());
      break;
    case VEXKyDlgDiagramPanel::FitY:
      style->SetYScale(_panel->GetYState());
      break;
    case VEXKyDlgDiagramPanel::ToOrigin:
      style->SetOrigin(_panel->GetOState());
      break;
    case VEXKyDlgDiagramPanel::LogarithmicY:
      style->SetLog(_panel->GetLState());
      break;
    case VEXKyDlgDiagramPanel::InverseY:
      style->SetInv(_panel->GetIState());
      break;
    }
    // Must precede the drawing, since the option changes the points themselves. JustDraw then
    // keeps the view as it is, without reframing.
    viewer->Update();
    viewer->JustDraw();
  }
}

void VEXKyDlgCurveDiagram::TheyKilledMe(VEXCommand*, VEXNotification*, void*) {
  // The father is told first, while the diagram can still be asked. The destruction is delayed
  // because the panel's notification is still being delivered.
  VEXKyEndNotification ended;
  SendNotification(GetFather(), &ended);
  RequestDelayedDestruction();
}
