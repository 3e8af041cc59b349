/*
 * Shows sampled distances as one curve of a 2D diagram and places its cursor by measuring along
 * the wire in space. CreateNew2DDiagram makes the window and subscribes to its events; without it,
 * updating, cursor and removal do nothing. UpdateNew2DDiagram sends the samples as they stand, so
 * it has to be called again after they change. For the cursor, Run turns two sample places into a
 * share of the wire's length, which PutCursorAt multiplies by that length.
 */
#include "VEXKyDistanceDiagram.h"

#include <cmath>

#include "VEXApplicationFrame.h"
#include "VEXIVisProperties.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyUnitServices.h"
#include "VEXMsgCatalog.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

constexpr unsigned Lengths = 0x4, AlongCurve = 0x800000; // flags of the parameters

VEXUnicodeString TitleOf(const std::string& key) {
  return VEXMsgCatalog::BuildMessage("VEXKy2DDiagramMainPanel", ("Viewer." + key + ".Title").c_str(), key.c_str());
}

unsigned ColourOf(const VEXISpecObject_var& curve) { // 0xRRGGBBAA
  const VEXIVisProperties_var properties(curve);
  if (!properties)
    return 0;
  VEXVisPropertiesValues values;
  unsigned red = 0, green = 0, blue = 0, opacity = 0;
  properties->GetPropertiesAtt(values, VEXIVisProperties::Colour, VEXIVisProperties::Lines);
  properties->GetPropertiesAtt(values, VEXIVisProperties::Opacity, VEXIVisProperties::Lines);
  values.GetColor(red, green, blue);
  values.GetOpacity(opacity);
  // Red 255, green 128, blue 0 and opacity 255 give 0xFF8000FF.
  return red << 24 | green << 16 | blue << 8 | opacity;
}

bool IsClosed(VEXBody* wire) {
  VEXListValVEXMathPoint ends;
  GetAllExtremities(VEXBody_var(wire), ends);
  // A wire without extremities is taken as closed.
  return ends.Size() == 0;
}

/// The part of a wire's length between the first sample and another, the way the samples run.
class Run {
public:
  Run(VEXBody* wire, VEXTopData* data, int samples, const std::function<VEXMathPoint(int)>& placeOf)
      : _wire(wire), _data(data), _samples(samples), _placeOf(placeOf), _isClosed(IsClosed(wire)) {}

  /// Where a closed wire ends it begins too: there the nearer side of it counts. False: it can't be told.
  bool Measure(int sample, bool isBehindMiddle, double& part) const {
    double first = 0, next = 0, here = 0;
    if (!FindRatio(0, first) || !FindRatio(sample, here))
      return false;
    part = here - first;
    // On an open wire the direction does not matter: ratios 0.7 and 0.2 give 0.5 either way.
    if (!_isClosed)
      return part = std::abs(part), true;
    // The step to the second sample tells the direction, rounded so that it takes the short way
    // over the seam. From 0.9 to 0.1 is -0.8, which becomes 0.2: forwards. From 0.9 to 0.8 stays
    // -0.1: backwards, and the part is negated. With a single sample, or a second one that can't
    // be found, forwards is assumed.
    if (_samples > 1 && FindRatio(1, next) && next - first - std::round(next - first) < 0)
      part = -part;
    // Brings the part into one turn: from 0.9 forwards to 0.1 is -0.8, which becomes 0.2.
    part -= std::floor(part);
    // Close to the first sample the ratio can't tell the start from a full turn, so the caller's
    // hint decides: 1 behind the middle, otherwise 0.
    if (const double tolerance = VEXGetDefaultTolerance().GetParametricTolerance();
        part < tolerance || part > 1 - tolerance)
      part = isBehindMiddle;
    return true;
  }

private:
  bool FindRatio(int sample, double& ratio) const {
    // Stays false when the host fails, so Measure gives up and the cursor is not moved.
    bool isFound = false;
    VEXXHContext::Run(
        [&] { isFound = VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(_wire, _data, _placeOf(sample), ratio); });
    return isFound;
  }

  VEXBody* _wire;
  VEXTopData* _data;
  int _samples;
  // Only a reference: the caller's function has to outlive this object, which PutCursorAt ensures
  // by using it within one statement.
  const std::function<VEXMathPoint(int)>& _placeOf;
  bool _isClosed;
};

} // namespace

// The diagram

template <class Act> void VEXKyDistanceDiagram::ForEachCallback(Act act) {
  // Adding and removing both go through this one list, so an event entered here is also
  // unsubscribed.
  if (!_diagram)
    return;
  act(_diagram->GetExitNotification(), &VEXKyDistanceDiagram::CBCloseDiagram);
  act(_diagram->GetRunningPointNotification(), &VEXKyDistanceDiagram::CallbackRunningPointFromDiagram);
  act(_diagram->GetCreateDropNotification(), &VEXKyDistanceDiagram::CallbackDropFromDiagram);
  act(_diagram->GetHighlightNotification(), &VEXKyDistanceDiagram::CallbackHighlight3DComb);
  act(_diagram->GetNoHighlightNotification(), &VEXKyDistanceDiagram::CallbackNoHighlight3DComb);
  act(_diagram->GetColorNotification(), &VEXKyDistanceDiagram::CallbackColorFromDiagram);
}

void VEXKyDistanceDiagram::AddNew2DDiagramCallbacks() {
  ForEachCallback([this](VEXNotification* event, auto method) { AddAnalyseNotificationCB(_diagram, event, method); });
}

void VEXKyDistanceDiagram::RemoveNew2DDiagramCallbacks() {
  ForEachCallback([this](VEXNotification* event, auto) { RemoveAnalyseNotificationCB(_diagram, event); });
}

void VEXKyDistanceDiagram::CreateNew2DDiagram() {
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  if (_diagram || !frame)
    return;
  // A new diagram starts without samples. They are dropped even when the missing main window then
  // prevents it.
  _samples.Clear();
  if (!frame->GetMainWindow())
    return;
  _diagram = new VEXKy2DDiagram(this, VEXKy2DDiagram::Distance);
  VEXKyCurvatureParameters parameters;
  parameters.SetFlag(Lengths | AlongCurve);
  _diagram->SetCurvatureParameters(&parameters);
  AddNew2DDiagramCallbacks();
  _diagram->Active2DCursor(1);
}

void VEXKyDistanceDiagram::RemoveNew2DDiagram() {
  if (!_diagram)
    return;
  // Unsubscribed first, while the diagram can still be asked for its notifications, so that
  // cleaning it calls nothing here.
  RemoveNew2DDiagramCallbacks();
  _diagram->Clean();
  // Destruction is delayed because the diagram's own event may be what led here; the null below
  // keeps later calls off it.
  _diagram->RequestDelayedDestruction();
  _diagram = nullptr;
}

void VEXKyDistanceDiagram::ShowNew2DDiagram(bool on) {
  if (on) {
    CreateNew2DDiagram();
    AddNew2DDiagramCallbacks();
  }
  if (_diagram)
    _diagram->SetVisibility(on ? VEXDlgShow : VEXDlgHide);
  if (!on)
    RemoveNew2DDiagramCallbacks();
}

void VEXKyDistanceDiagram::UpdateNew2DDiagram() {
  if (!_diagram)
    return;
  VEXUnicodeString unit;
  GetCurrentLengthUnit(unit);
  _diagram->SetYLabel(TitleOf("Distance"), TitleOf("DistanceSymbol"), unit);
  _diagram->SetXLabel(TitleOf("CurvilinearAbscissa"), TitleOf("CurvilinearAbscissaSymbol"), unit);
  const std::vector<float> pairs = _samples.GetPairs();
  // Without samples the last index would be -1, but then no limits are passed on.
  const int size = _samples.GetSize(), ends[] = {0, size - 1};
  const auto curve = VEXKy2DDiagramCurveData_var::Take(
      new VEXKy2DDiagramCurveData(pairs.data(), size, nullptr, 0, 0xFFFFFFFF, ColourOf(GetMeasuredFeature()), 1, 0, 0));
  curve->SetCrvLimitIndexPts(ends, size ? 2 : 0);
  // The first update adds the curve and later ones replace it, so the diagram keeps a single one.
  if (_diagram->GetNbCurves() == 0)
    _diagram->AddData(curve);
  else
    _diagram->ModifyData(curve);
  _diagram->Draw();
  _diagram->SetVisibility(VEXDlgShow);
}

void VEXKyDistanceDiagram::PutCursorAt(int sample, const std::function<VEXMathPoint(int)>& placeOf) {
  if (!_diagram || sample < 0 || sample >= _samples.GetSize())
    return;
  VEXBody* wire = FindBodyInSpec(GetMeasuredFeature());
  if (!wire)
    return;
  const VEXKyTopologicalContext context;
  double length = 1, part = 0; // a wire that can't be measured leaves the bare part
  VEXXHContext::Run(
      [&] { length = std::unique_ptr<VEXMassProperties3D>(VEXDynCreateMassProperties3D(context, wire))->GetLength(); });
  // A part of 0.25 on a wire 200 long puts the cursor at 50. The sample's way serves as the hint
  // at the seam: 198 of 200 lies behind the middle and so means the end, not the start.
  if (Run(wire, context, _samples.GetSize(), placeOf).Measure(sample, _samples.GetWay(sample) > length / 2, part))
    _diagram->SetXPositionCursor2D(static_cast<float>(part * length), 1, 1);
}
