/*
 * Keeps the layers of one plot and takes their points through a fixed chain: Update starts again
 * from the data, applies logarithm, inversion and shift, measures the common window, fits the
 * layers to it if asked and stretches them to the range shown. It only computes; JustDraw and
 * DrawAndReframe then exchange the reps, so they must come after it. What the frame and the layers
 * notify arrives here, and cursor moves, drops, removals and colours are told on to the father.
 */
#include "VEXKy2DViewer.h"

#include <memory>

#include "VEXKyDiagramText.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyNextName.h"
#include "VEXNavigation2DViewer.h"

VEXKy2DViewer::VEXKy2DViewer(VEXCommand* father, int number)
    : VEXKy2DViewer(father, number, VEXKyDiagramText("DefaultViewerName").ConvertToChar()) {}

VEXKy2DViewer::VEXKy2DViewer(VEXCommand* father, int number, VEXString name)
    : VEXCommand(father, VEXKyNextName<"MainViewer">()) {
  CommonTors(father, number, name);
}

// A shape of 2 gives a widget of 500 by 250, one that isn't positive a square. With a null father,
// or one that is no diagram, the cast gives null and _shape stays -1.
void VEXKy2DViewer::CommonTors(VEXCommand* father, int number, VEXString widgetName) {
  _number = number;
  auto* diagram = dynamic_cast<VEXKyDlgCurveDiagram*>(father);
  if (diagram)
    _shape = diagram->GetDefaultStrech();
  constexpr int Width = 500;
  const int height = _shape > 0 ? static_cast<int>(Width / _shape) : Width;
  _widget =
      new VEXNavigation2DViewer(diagram ? diagram->GetDialogFrame() : nullptr, widgetName, 0x4C0000, Width, height, 0);
  _ownsWidget = !diagram;
  if (diagram)
    diagram->UpdatePanel(_widget);

  _frame = new VEXKyStrechRectangle(this, _maxWindow);
  AddAnalyseNotificationCB(_frame, VEXKyStrechRectangle::VEXKyStrechNotification::ClassName(),
                           &VEXKy2DViewer::UserStrech);
  AddAnalyseNotificationCB(_frame, VEXKyStrechRectangle::VEXKyMarkerNotification::ClassName(),
                           &VEXKy2DViewer::Intersect);
  AddAnalyseNotificationCB(_frame, VEXKyStrechRectangle::VEXKyXDropNotification::ClassName(), &VEXKy2DViewer::Drop);
}

VEXKy2DViewer::~VEXKy2DViewer() { // frame and layers stand below it and end with it
  if (_ownsWidget)
    _widget->RequestDelayedDestruction();
}

int VEXKy2DViewer::AddLayer() {
  // A null slot is one that RemoveLayer left. Locate gives its position from 1, or 0 when there is
  // none and the list has to grow.
  int number = _layers.Locate(nullptr);
  if (!number) {
    _layers.Append(nullptr);
    number = _layers.Size();
  }
  auto* layer = new VEXKy2DLayer(this, number);
  _layers[number] = layer;
  // The number goes along as callback data, because Drop reads the layer from there and not from
  // the notification.
  AddAnalyseNotificationCB(layer, VEXKy2DLayer::VEXKyDiagramLayerDrop::ClassName(), &VEXKy2DViewer::Drop,
                           VEXDataOfInt(number));
  AddAnalyseNotificationCB(layer, VEXKy2DLayer::VEXKyDiagramRemoveLayer::ClassName(), &VEXKy2DViewer::Remove);
  AddAnalyseNotificationCB(layer, VEXKy2DLayer::VEXKyDiagramColorNotification::ClassName(),
                           &VEXKy2DViewer::ChangeColor);
  return number;
}

// Shows nothing until the caller asks for Update and a drawing, whereas AddParticularData updates
// by itself.
void VEXKy2DViewer::AddData(float* points, int n, int layer) {
  if (VEXKy2DLayer* one = GetLayer(layer))
    one->AddData(points, n);
}

void VEXKy2DViewer::AddParticularData(int* indices, int n, int layer) {
  if (VEXKy2DLayer* one = GetLayer(layer)) {
    one->AddParticularData(indices, n);
    Update();
  }
}

int VEXKy2DViewer::GetLayerNumber() const {
  return static_cast<int>(std::count_if(_layers.begin(), _layers.end(), [](const auto* layer) { return layer; }));
}

/// The layer stays alive until the event is over, but shows nothing more.
void VEXKy2DViewer::Release(VEXKy2DLayer* layer) {
  RemoveRep(layer->GetLastRep());
  RemoveRep(layer->GetMarker());
  layer->RequestDelayedDestruction();
}

void VEXKy2DViewer::RemoveLayer(int layer) {
  VEXKy2DLayer* removed = GetLayer(layer);
  if (!removed)
    return;
  Release(removed);
  // The slot is emptied before Update, so that the common window is measured without this layer
  // and JustDraw doesn't add its rep again.
  _layers[layer] = nullptr;
  Update();
  JustDraw();
}

// Empties the list itself, so numbers begin at 1 again. Unlike RemoveLayer it neither updates nor
// draws.
void VEXKy2DViewer::RemoveAllLayers() {
  RemoveReps();
  ForEachLayer([this](VEXKy2DLayer* layer) { Release(layer); });
  _layers.RemoveAll();
}

void VEXKy2DViewer::ScaleLayers(VEXKy2DLayer::Scaling mode) {
  ForEachLayer([mode](VEXKy2DLayer* layer) { layer->Scale(mode); });
}

void VEXKy2DViewer::SetLayersMaxWindow(float* window) {
  ForEachLayer([window](VEXKy2DLayer* layer) { layer->SetMaxWindow(window); });
}

void VEXKy2DViewer::SetLayersStrech(float* window) {
  ForEachLayer([window](VEXKy2DLayer* layer) {
    layer->SetStrech(window);
    layer->strech();
  });
}

/// An empty range is widened, so that what lies in it is seen in the middle. Answers whether one was.
bool VEXKy2DViewer::TakeMaxWindow() {
  bool isFirst = true;
  ForEachLayer([&](VEXKy2DLayer* layer) {
    if (!layer->HasPlace())
      return;
    const std::unique_ptr<const float[]> window(layer->GetInitialWindow());
    // The first layer with a place replaces the former window instead of joining it, otherwise the
    // window could never shrink. Even places hold minima, odd ones maxima.
    for (int i = 0; i < 4; ++i)
      _maxWindow[i] = isFirst      ? window[i]
                      : i % 2 == 0 ? std::min(_maxWindow[i], window[i])
                                   : std::max(_maxWindow[i], window[i]);
    isFirst = false;
  });
  auto& [xmin, xmax, ymin, ymax] = _maxWindow;
  const bool noWidth = xmin == xmax, noHeight = ymin == ymax;
  const auto widen = [](float& low, float& high, float half) {
    // At 1000000 neighbouring floats are 0.0625 apart, so a half of 0.01 would vanish; it becomes
    // 10 instead.
    half = std::max(half, std::abs(low) * 1e-5f); // less is lost beside a great value
    low -= half;
    high += half;
  };
  // x comes first, because the height below is derived from the width, which must not be 0 by
  // then.
  if (noWidth)
    widen(xmin, xmax, 0.01f);
  // With x from 0 to 10, every y at 5 and a shape of 2, half is 10 / 2 / 2 = 2.5 and y runs from
  // 2.5 to 7.5.
  if (noHeight)
    widen(ymin, ymax, (xmax - xmin) / 2 / (_shape > 0 ? _shape : 1));
  return noWidth || noHeight;
}

/// The first points decide for good.
void VEXKy2DViewer::ChooseStretch(bool wasWidened) {
  // As long as all layers are empty this stays false, and the next Update chooses again.
  ForEachLayer([this](const VEXKy2DLayer* layer) { _isStretchChosen |= !layer->GetData().empty(); });
  std::copy_n(_maxWindow, 4, _stretch);
  constexpr float slimmest = 10; // that can be read
  const float ratio = (_maxWindow[1] - _maxWindow[0]) / (_maxWindow[3] - _maxWindow[2]);
  if ((wasWidened || _shape <= 0) && ratio <= slimmest && ratio >= 1 / slimmest)
    return;
  // Makes the range as high as the window is wide, then widens it by the shape. With x 0 to 100, y
  // 0 to 1 and a shape of 2, ratio is 100: y becomes 0 to 100 and x 0 to 200, which is 2 to 1.
  for (int i = 0; i < 4; ++i)
    _stretch[i] *= i >= 2 ? ratio : _shape > 0 ? _shape : 1;
}

void VEXKy2DViewer::Update() {
  if (!GetLayerNumber())
    return;
  // Without this the transforms below would be applied on top of those of the last Update.
  ForEachLayer([](VEXKy2DLayer* layer) { layer->ResetPoints(); });
  if (_style.GetLog() == VEXKy2DViewerStyle::Logarithmic)
    ScaleLayers(VEXKy2DLayer::LogY);
  if (_style.GetInv() == VEXKy2DViewerStyle::Inverse)
    ScaleLayers(VEXKy2DLayer::InverseY);
  if (_style.GetOrigin() == VEXKy2DViewerStyle::AtOrigin)
    ScaleLayers(VEXKy2DLayer::ToOrigin);
  // Measured after the steps that change the values themselves and before the fitting, which needs
  // the common window as its target.
  const bool wasWidened = TakeMaxWindow();
  if (!_isStretchChosen)
    ChooseStretch(wasWidened);
  SetLayersMaxWindow(_maxWindow);
  if (_style.GetXScale() == VEXKy2DViewerStyle::XFitted)
    ScaleLayers(VEXKy2DLayer::ScaleX);
  if (_style.GetYScale() == VEXKy2DViewerStyle::YFitted)
    ScaleLayers(VEXKy2DLayer::ScaleY);
  _frame->SetArea(_stretch);
  _frame->SetWindow(_maxWindow);
  SetLayersStrech(_stretch);
}

void VEXKy2DViewer::AddLayerReps() {
  ForEachLayer([this](VEXKy2DLayer* layer) {
    if (VEX2DRep* rep = layer->GetNewRep())
      _widget->AddRep(rep);
  });
}

void VEXKy2DViewer::AddReps() {
  AddLayerReps();
  _widget->AddRep(_frame->GetNewRep());
}

// The markers stay; Intersect and Release take those away.
void VEXKy2DViewer::RemoveReps() {
  ForEachLayer([this](VEXKy2DLayer* layer) { RemoveRep(layer->GetLastRep()); });
  RemoveRep(_frame->GetLastRep());
}

void VEXKy2DViewer::RemoveRep(VEX2DRep* rep) {
  if (rep)
    _widget->RemoveRep(rep);
}

void VEXKy2DViewer::Draw() { _widget->Draw(); }

void VEXKy2DViewer::JustDraw() {
  RemoveReps();
  AddReps();
  Draw();
}

void VEXKy2DViewer::DrawAndReframe() {
  RemoveReps();
  AddReps();
  const auto [xmin, xmax, ymin, ymax] = _stretch;
  // A margin of a seventh on each side: a range from 0 to 7 is framed from -1 to 8.
  const float dx = (xmax - xmin) / 7, dy = (ymax - ymin) / 7;
  _widget->ReframeOn(xmin - dx, xmax + dx, ymin - dy, ymax + dy);
}

void VEXKy2DViewer::UserStrech(VEXCommand*, VEXNotification* notification, void*) {
  const auto* stretched = dynamic_cast<VEXKyStrechRectangle::VEXKyStrechNotification*>(notification);
  if (!stretched)
    return;
  // Keeps Update from replacing the range set by hand with one of its own.
  _isStretchChosen = true;
  std::copy_n(stretched->GetArea(), 4, _stretch);
  Update();
  AddLayerReps(); // the frame's stay: a hand holds one of them
  Draw();
}

void VEXKy2DViewer::Intersect(VEXCommand*, VEXNotification* notification, void*) {
  const auto* moved = dynamic_cast<VEXKyStrechRectangle::VEXKyMarkerNotification*>(notification);
  if (!moved)
    return;
  ForEachLayer([&](VEXKy2DLayer* layer) {
    // The old marker goes before Intersect sets the next. With an inactive cursor none takes its
    // place, so the markers vanish.
    RemoveRep(layer->GetMarker());
    if (!GetCursorActivity())
      return;
    layer->Intersect(moved->GetPosition());
    _widget->AddRep(layer->GetMarker());
  });
  // Only a move with this flag is told to the father; the markers follow either way.
  if (moved->GetForward()) {
    VEXKyCursorNotification told(moved->GetXValue(), _number);
    SendNotification(GetFather(), &told);
  }
  Draw();
}

// Serves the frame and the layers. The frame's notification brings its own X; for a layer the
// frame is asked where the cursor is.
void VEXKy2DViewer::Drop(VEXCommand*, VEXNotification* notification, void* layer) {
  const auto* byFrame = dynamic_cast<VEXKyStrechRectangle::VEXKyXDropNotification*>(notification);
  VEXKyCursorDropped dropped(byFrame ? byFrame->GetXValue() : _frame->GetRealX(), VEXIntOfData(layer));
  SendNotification(GetFather(), &dropped);
}

void VEXKy2DViewer::Remove(VEXCommand*, VEXNotification* notification, void*) {
  const auto* asked = dynamic_cast<VEXKy2DLayer::VEXKyDiagramRemoveLayer*>(notification);
  if (!asked)
    return;
  const int number = asked->GetLayerID();
  // Kept only to compare addresses. A released layer lives until the event is over, so a new one
  // can't have got the same address meanwhile.
  const VEXKy2DLayer* layer = GetLayer(number);
  VEXKyRemoveLayer removed(number);
  SendNotification(GetFather(), &removed);
  if (GetLayer(number) == layer) // who hears of it may have removed it, and given its number to a new one
    RemoveLayer(number);
}

void VEXKy2DViewer::ChangeColor(VEXCommand*, VEXNotification* notification, void*) {
  const auto* color = dynamic_cast<VEXKy2DLayer::VEXKyDiagramColorNotification*>(notification);
  if (!color)
    return;
  VEXKyColorLayer changed(color->GetRed(), color->GetGreen(), color->GetBlue(), color->GetLayerID());
  SendNotification(GetFather(), &changed);
}
