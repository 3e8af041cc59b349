/*
 * Draws the teeth of the combs as lines in one of two diagrams and carries what the user does
 * there back to the combs. BringDiagram makes or ends the window according to the flags, and
 * UpdateDiagram turns feet, tips and signs into pairs of position and value. One kind of diagram
 * has a curve for each wire, the older kind a layer for each element, and these numbers lead from
 * a notification back to the elements. Colours are kept in the element, so that a comb takes its
 * colour up again at the next refresh.
 */
#include "VEXApplicationFrame.h"
#include "VEXFrmWindow.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyUnitServices.h"
#include "VEXMsgCatalog.h"

namespace {

// Colours are packed as red, green, blue and opacity from the highest byte down. The palette
// repeats after five: number 6 gives index 5 % 5 = 0, the red of number 1.
unsigned GetPaletteColour(int number) { // from 1
  constexpr unsigned palette[] = {0xFF0000FF, 0x00FF00FF, 0x0000FFFF, 0xFFFF00FF, 0xFFFFFFFF};
  return palette[(number - 1) % std::size(palette)];
}

} // namespace

// Can be called at each refresh: a diagram that is already there is kept, with its colours and
// modes, and one no longer wanted is ended together with the running points it was steering.
// Without a main window none is made, and a later refresh tries again.
void VEXKyCurvatureAnalysis::BringDiagram() {
  const bool isThere = _diagram || _oldDiagram;
  if (!Has(DiagramShown)) {
    if (!isThere)
      return;
    DeleteDiagram();
    RemovePointAnalysis();
    return;
  }
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  VEXFrmWindow* window = frame ? frame->GetMainWindow() : nullptr;
  if (isThere || !window)
    return;
  _isOldDiagram ? MakeOldDiagram(window) : MakeNewDiagram();
  // A diagram may be wanted while the analysis itself is hidden; its cursor is then switched off,
  // as there are no combs in view to follow it.
  if (!Has(Shown))
    SetCursorActivity(0);
}

void VEXKyCurvatureAnalysis::DeleteDiagram() {
  _diagram.reset();
  _oldDiagram.reset();
}

void VEXKyCurvatureAnalysis::SetDiagramVisibility(int visibility) {
  // VEXDlgHide is tested by name beside 0, so callers may pass either a plain truth value or the
  // constant of the dialogs.
  const bool isShown = visibility != 0 && visibility != VEXDlgHide;
  if (_diagram)
    _diagram->SetVisibility(isShown ? VEXDlgShow : VEXDlgHide);
  else if (_oldDiagram)
    _oldDiagram->SetVisibility(isShown);
}

void VEXKyCurvatureAnalysis::SetCursorActivity(int on) {
  if (_oldDiagram)
    _oldDiagram->SetCursorActivity(on != 0, 1);
  if (_diagram)
    _diagram->Active2DCursor(on);
}

// Does nothing while the flag is set but no window could be made, so UpdateCombs need not ask
// first.
void VEXKyCurvatureAnalysis::UpdateDiagram() {
  if (!Has(DiagramShown))
    return;
  if (_diagram)
    UpdateNewDiagram();
  else if (_oldDiagram)
    UpdateOldDiagram();
}

/// The line of an element: position and value of each tooth. A straight place has no radius that could be drawn.
std::vector<float> VEXKyCurvatureAnalysis::GetPoints(Element& element) const {
  VEXMathSetOfPointsND *feet, *tips;
  VEXMathSetOfLongs* signs;
  element.comb->GetData(feet, tips, signs);
  std::vector<float> points;
  VEXMathPoint foot, tip;
  for (int i = 0; feet && i < feet->GetNumberOfPoints(); ++i) {
    feet->GetPoint(i, foot);
    tips->GetPoint(i, tip);
    // The tips stand at the unscaled value from their feet, so the distance is the curvature or
    // radius itself, and the sign puts it above or below the axis. A distance of 4 with sign -1 is
    // drawn at -4. With sign 0 a curvature becomes 0, whereas a radius becomes infinite.
    const double value = foot.DistanceTo(tip);
    const bool isStraight = VEXKyCombValues::IsInfinite(value) || (Has(Radius) && signs->GetLong(i) == 0);
    points.push_back(static_cast<float>(GetToothPosition(element, i)));
    points.push_back(isStraight ? std::numeric_limits<float>::infinity()
                                : static_cast<float>(value * signs->GetLong(i)));
  }
  return points;
}

// One curve for each wire

void VEXKyCurvatureAnalysis::MakeNewDiagram() {
  _diagram.reset(new VEXKy2DDiagram(this, VEXKy2DDiagram::Curvature));
  _diagram->SetCurvatureParameters(&_parameters);
  const auto listen = [this](VEXNotification* notification, auto method, void* data = nullptr) {
    AddAnalyseNotificationCB(_diagram.get(), notification, method, data);
  };
  listen(_diagram->GetExitNotification(), &VEXKyCurvatureAnalysis::DiagramClosed);
  listen(_diagram->GetColorNotification(), &VEXKyCurvatureAnalysis::DiagramColored);
  // Both highlight notifications share one method; the data, 1 or null, tells it whether to switch
  // on or off.
  listen(_diagram->GetHighlightNotification(), &VEXKyCurvatureAnalysis::DiagramHighlighted, VEXDataOfInt(1));
  listen(_diagram->GetNoHighlightNotification(), &VEXKyCurvatureAnalysis::DiagramHighlighted);
  listen(_diagram->GetRunningPointNotification(), &VEXKyCurvatureAnalysis::DiagramCursorMoved);
  listen(_diagram->GetCreateDropNotification(), &VEXKyCurvatureAnalysis::DiagramDropped);
}

void VEXKyCurvatureAnalysis::SetDiagramLabels() {
  const auto get = [](const char* name, const char* part) {
    const VEXString key = VEXString("Viewer.") + VEXString(name) + VEXString(part) + VEXString(".Title");
    return VEXMsgCatalog::BuildMessage("VEXKy2DDiagramMainPanel", key, VEXUnicodeString(name) + part);
  };
  const char* const value = Has(Radius) ? "Radius" : "Curvature";
  const char* const position = Has(ByLength) ? "CurvilinearAbscissa" : "Parameter";
  VEXUnicodeString unit;
  GetCurrentLengthUnit(unit);
  // With millimetres as the current unit a radius is labelled mm and a curvature mm-1. The
  // parameter has no unit, so its label stays empty.
  _diagram->SetYLabel(get(value, ""), get(value, "Symbol"), Has(Radius) ? unit : unit + "-1");
  _diagram->SetXLabel(get(position, ""), get(position, "Symbol"), Has(ByLength) ? unit : VEXUnicodeString());
}

void VEXKyCurvatureAnalysis::UpdateNewDiagram() {
  SetDiagramLabels();
  for (std::size_t i = 0; i < _wires.size(); ++i)
    ShowInNewDiagram(static_cast<int>(i + 1), _wires[i]);
  _diagram->Draw();
  _diagram->SetVisibility(VEXDlgShow);
}

void VEXKyCurvatureAnalysis::ShowInNewDiagram(int number, Wire& wire) {
  std::vector<float> points;
  // Both lists hold indices into the joined points of the wire and start at its first point. Take
  // elements of 5 and 4 points with particular teeth 2 and 1: the limits become 0, 4, 8 and the
  // particular points 0, 2, 4, 5, 6, 8, as the second element starts at index 5.
  std::vector<int> limits{0}, particular{0};
  bool hasParticular = false, isPlanar = Has(InOwnPlanes) && !Has(KeepsPlanes);
  for (Element* element : wire.elements) {
    const int first = static_cast<int>(points.size() / 2);
    const std::vector<float> own = GetPoints(*element);
    if (own.empty())
      continue;
    points.insert(points.end(), own.begin(), own.end());
    const int last = static_cast<int>(points.size() / 2) - 1;
    isPlanar = isPlanar && element->isPlanar;
    VEXRawCollint teeth;
    VEXRawColldouble positions;
    element->GetFunctional().GetParticulars(teeth, positions);
    // The start of a later element is added only once an earlier one had particular teeth; the
    // start of the wire is in the list already.
    if (hasParticular && first > 0)
      particular.push_back(first);
    // Tooth numbers count within their element, so they are shifted by its first index. Tooth 0 is
    // left out, being covered by the start.
    for (const int tooth : teeth)
      if (tooth > 0)
        particular.push_back(first + tooth);
    hasParticular = hasParticular || teeth.Size() > 0;
    if (hasParticular)
      particular.push_back(last);
    limits.push_back(last);
  }
  // A curve the diagram already holds keeps the colour and show mode chosen there; only a new one
  // takes its colour from the palette and mode 0. The number has to stay that of the wire, since
  // the handlers find the wire by it.
  const bool isKnown = _diagram->GetNbCurves() >= number;
  const unsigned colour = isKnown ? _diagram->GetCurveColor(number) : GetPaletteColour(number);
  const auto data = VEXKy2DDiagramCurveData_var::Take(
      new VEXKy2DDiagramCurveData(points.data(), static_cast<int>(points.size() / 2), particular.data(),
                                  hasParticular ? static_cast<int>(particular.size()) : 0, colour, wire.featureColour,
                                  number, isPlanar, isKnown ? _diagram->GetShowMode(number) : 0));
  data->SetCrvLimitIndexPts(limits.data(), static_cast<int>(limits.size()));
  isKnown ? _diagram->ModifyData(data) : _diagram->AddData(data);
  for (Element* element : wire.elements)
    SetColour(*element, colour);
}

void VEXKyCurvatureAnalysis::SetColour(Element& element, unsigned rgba) {
  element.colour = rgba;
  element.comb->SetGlobalColor(rgba);
}

// What a hand does there

void VEXKyCurvatureAnalysis::DiagramClosed(VEXCommand*, VEXNotification*, void*) {
  static_cast<void>(_oldDiagram.release()); // it ends by itself
  _diagram.reset();
  VEXKyCurvatureParameters changed = _parameters;
  changed.SetFlag(SwitchDiagram);
  SetParameters(&changed);
  // This runs over all elements kept, not just those in use, so that none comes back highlighted
  // when it is used again.
  for (const auto& element : _elements)
    element->comb->SetHighlightMode(0);
  AskForRedraw();
  Publish(ANALYSIS_CLOSE_DIAGRAM());
}

void VEXKyCurvatureAnalysis::DiagramColored(VEXCommand*, VEXNotification* notification, void*) {
  const auto* chosen = dynamic_cast<VEXKy2DDiagramColorNotification*>(notification);
  if (!chosen)
    return;
  const bool isForAll = chosen->GetMode() == VEXKy2DDiagramColorNotification::FeatureColors;
  for (int i = 0; i < static_cast<int>(_wires.size()); ++i) {
    // Curve numbers count from 0 in this notification, unlike those given to the diagram.
    if (!isForAll && i != chosen->GetCurveId())
      continue;
    const Wire& wire = _wires[static_cast<std::size_t>(i)];
    if (isForAll && wire.featureColour == 0) // it belongs to no feature
      continue;
    for (Element* element : wire.elements)
      SetColour(*element, isForAll ? wire.featureColour : chosen->GetColor());
    wire.elements.front()->comb->UpdateVisu();
  }
}

void VEXKyCurvatureAnalysis::DiagramHighlighted(VEXCommand*, VEXNotification* notification, void* on) {
  const auto* highlighted = dynamic_cast<VEXKy2DDiagramHighlightNotification*>(notification);
  const auto* left = dynamic_cast<VEXKy2DDiagramNoHighlightNotification*>(notification);
  // Here too the curve number counts from 0, while GetWire counts from 1. A notification of
  // neither kind yields -1 + 1 = 0, for which there is no wire.
  const Wire* wire = GetWire((highlighted ? highlighted->GetCurveId() : left ? left->GetCurveId() : -1) + 1);
  if (!wire)
    return;
  for (Element* element : wire->elements)
    element->comb->SetHighlightMode(on ? 1 : 0);
  wire->elements.front()->comb->UpdateVisu();
}

void VEXKyCurvatureAnalysis::DiagramCursorMoved(VEXCommand*, VEXNotification* notification, void*) {
  const auto* moved = dynamic_cast<VEXKy2DDiagramRunningPointNotification*>(notification);
  if (!moved)
    return;
  // One cursor moves a point on each wire. The position is converted for each of them, as their
  // lengths or parameters differ, and the redraw is asked for once after the last.
  for (int i = 1; i <= static_cast<int>(_wires.size()); ++i) {
    const Wire& wire = *GetWire(i);
    const double x = GetOwnPosition(wire, moved->GetXValue(), moved->IsPercentage());
    CreatePointAnalysis(GetNumber(*wire.elements.front()), x, i, 0);
  }
  AskForRedraw();
}

void VEXKyCurvatureAnalysis::DiagramDropped(VEXCommand*, VEXNotification* notification, void*) {
  const auto* dropped = dynamic_cast<VEXKy2DDiagramDropPointNotification*>(notification);
  if (!dropped)
    return;
  std::vector<VEXMathPoint> points;
  // Curve number 0 stands for all curves, and the others count from 1. With three wires, 0 drops
  // three points and 2 drops one on the second wire.
  for (int i = 1; i <= static_cast<int>(_wires.size()); ++i)
    if (dropped->GetCurveId() == 0 || dropped->GetCurveId() == i)
      points.push_back(
          GetPoint(FindPlace(*GetWire(i), GetOwnPosition(*GetWire(i), dropped->GetXValue(), dropped->IsPercentage()))));
  DropPoints(points);
}

// The place has to name an element, as it is used without a test.
VEXMathPoint VEXKyCurvatureAnalysis::GetPoint(const Place& place) {
  VEXCurve* curve = place.element->GetCurve();
  return curve->EvalPoint(curve->CreateParam(place.parameter));
}

// The older diagram: one layer for each element

void VEXKyCurvatureAnalysis::MakeOldDiagram(VEXDialog* mainWindow) {
  constexpr unsigned char style = 14;
  _oldDiagram.reset(new VEXKyDlgCurveDiagram(mainWindow, this, _diagramTitle, style));
  _oldDiagram->AddViewer(_diagramTitle);
  VEXUnicodeString x = VEXMsgCatalog::BuildMessage("VEXKyCurvatureDiagram", "Viewer.TitleAxisX");
  VEXUnicodeString y = VEXMsgCatalog::BuildMessage("VEXKyCurvatureDiagram", "Viewer.TitleAxisY");
  _oldDiagram->SetViewerXLabel(x, 1);
  _oldDiagram->SetViewerYLabel(y, 1);
  const auto listen = [this](const char* event, auto method) {
    AddAnalyseNotificationCB(_oldDiagram.get(), event, method);
  };
  using Diagram = VEXKyDlgCurveDiagram;
  listen(Diagram::VEXKyEndNotification::ClassName(), &VEXKyCurvatureAnalysis::DiagramClosed);
  listen(Diagram::VEXKyXMoved::ClassName(), &VEXKyCurvatureAnalysis::OldDiagramCursorMoved);
  listen(Diagram::VEXKyXDropped::ClassName(), &VEXKyCurvatureAnalysis::OldDiagramDropped);
  listen(Diagram::VEXKyColorLayer::ClassName(), &VEXKyCurvatureAnalysis::OldDiagramColored);
}

void VEXKyCurvatureAnalysis::UpdateOldDiagram() {
  constexpr int viewer = 1;
  // Layers left over from a larger set are emptied, not removed, so a layer's number remains that
  // of its element. With five layers and three elements, layers 4 and 5 lose their data.
  for (int layer = _count + 1; layer <= _oldDiagram->GetLayerNumber(viewer); ++layer)
    _oldDiagram->AddData(nullptr, 0, viewer, layer);
  for (int layer = 1; layer <= _count; ++layer) {
    Element& element = *GetElement(layer);
    // The style is set just once, when the layer is made; a colour chosen later thus survives
    // updates and is read back into the comb below.
    if (_oldDiagram->GetLayerNumber(viewer) < layer) {
      _oldDiagram->AddLayer(viewer);
      if (VEXKy2DLayerStyle* style = _oldDiagram->GetLayerStyle(viewer, layer)) {
        style->SetPlotType(VEXKy2DLayerStyle::Line);
        style->SetPointType(VEXSymbolType(12));
        style->SetColor(GetPaletteColour(layer));
        style->UpdateAttribute();
      }
    }
    std::vector<float> points = GetPoints(element);
    const int number = static_cast<int>(points.size() / 2);
    _oldDiagram->AddData(points.data(), number, viewer, layer);
    VEXRawCollint teeth;
    VEXRawColldouble positions;
    element.GetFunctional().GetParticulars(teeth, positions);
    // The ends of the line are added around the particular teeth: ten points with teeth 3 and 7
    // give 0, 3, 7, 9. Without such teeth the count passed is 0 and the two ends are ignored.
    std::vector<int> particular{0};
    particular.insert(particular.end(), teeth.begin(), teeth.end());
    particular.push_back(number - 1);
    _oldDiagram->AddParticularData(particular.data(), teeth.Size() ? static_cast<int>(particular.size()) : 0, viewer,
                                   layer);
    if (const VEXKy2DLayerStyle* style = _oldDiagram->GetLayerStyle(viewer, layer))
      SetColour(element, style->GetColor());
  }
  _oldDiagram->DrawAndReframe(viewer);
  _oldDiagram->Reframe();
}

void VEXKyCurvatureAnalysis::OldDiagramColored(VEXCommand*, VEXNotification* notification, void*) {
  const auto* chosen = dynamic_cast<VEXKyDlgCurveDiagram::VEXKyColorLayer*>(notification);
  Element* element = chosen ? GetElement(chosen->GetLayerID()) : nullptr;
  if (!element)
    return;
  // Each component is limited to its byte, as a larger value would spill into its neighbour. Red
  // 300, green 128 and blue 0 become 0xFF8000FF, with full opacity.
  const auto component = [](int value) { return static_cast<unsigned>(std::clamp(value, 0, 255)); };
  SetColour(*element, component(chosen->GetRed()) << 24 | component(chosen->GetGreen()) << 16 |
                          component(chosen->GetBlue()) << 8 | 0xFF);
}

void VEXKyCurvatureAnalysis::OldDiagramCursorMoved(VEXCommand*, VEXNotification* notification, void*) {
  const auto* moved = dynamic_cast<VEXKyDlgCurveDiagram::VEXKyXMoved*>(notification);
  if (!moved)
    return;
  // The same position goes to each element by itself, with -1 in place of a wire number; no
  // conversion is needed because it is a part of the element's own run. A position of 0.5 thus
  // lies halfway along each.
  for (int i = 1; i <= _count; ++i)
    CreatePointAnalysis(i, moved->GetXValue(), -1, 0);
  AskForRedraw();
}

void VEXKyCurvatureAnalysis::OldDiagramDropped(VEXCommand*, VEXNotification* notification, void*) {
  const auto* dropped = dynamic_cast<VEXKyDlgCurveDiagram::VEXKyXDropped*>(notification);
  if (!dropped)
    return;
  std::vector<VEXMathPoint> points;
  // Layer number 0 stands for all layers, any other for the element of that number.
  for (int i = 1; i <= _count; ++i)
    if (dropped->GetLayerID() == 0 || dropped->GetLayerID() == i)
      points.push_back(GetPoint(FindPlace(*GetElement(i), dropped->GetXValue())));
  DropPoints(points);
}
