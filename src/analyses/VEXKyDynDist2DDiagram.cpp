/*
 * Plots distances over the way along the measured points and ties the cursor on that curve to the
 * comb of the analysis. The constructor settles which of two kinds of diagram is used, and both
 * draw from the same samples. Data comes in through AddData and appears with RefreshDiagram. In
 * the other direction, a cursor event is turned into a sample number, which is handed to the comb.
 * The comb is asked of the analysis anew for each event, so it may be missing at any time.
 */
#include "VEXKyDynDist2DDiagram.h"

#include <algorithm>

#include "VEXApplicationFrame.h"
#include "VEXIAlias.h"
#include "VEXKyCombManager.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXMathConstant.h"

namespace {

constexpr unsigned DiagramOption = 0x400; // of the analysis: whether it shows one

// The counter is shared by all diagrams and never goes back, so a name does not return while the
// program runs: the first ends in 1, the second in 2.
VEXString NextDiagramName() {
  static int number = 0;
  return ("VEXKyDynDist2DDiagram" + std::to_string(++number)).c_str();
}

// Without a comb the pointers stay null and the number is 0, so callers need no test of their own.
// Nothing is freed here.
struct Teeth {
  explicit Teeth(VEXKyCombManager* comb) {
    if (comb)
      comb->GetData(feet, tips, signs);
  }
  int GetNumber() const { return feet ? feet->GetNumberOfPoints() : 0; }
  VEXMathSetOfPointsND *feet = nullptr, *tips = nullptr;
  VEXMathSetOfLongs* signs = nullptr;
};

} // namespace

VEXKyDynDist2DDiagram::VEXKyDynDist2DDiagram(VEXCommand* father, VEXIKyDynDistance_var& analysis)
    : VEXClass(father, NextDiagramName()), _analysis(analysis), _isOld(VEXKyRWQLevelManager::GetOld2DDiagram()) {
  // The newer kind exists from the start and is merely shown or hidden; the older one waits for
  // SetShowMode.
  if (!_isOld)
    CreateNew2DDiagram();
}

VEXKyDynDist2DDiagram::~VEXKyDynDist2DDiagram() {
  RemoveDiagram();
  RemoveNew2DDiagram();
}

VEXKyCombManager* VEXKyDynDist2DDiagram::GetComb() {
  VEXKyCombManager* comb = nullptr;
  if (_analysis)
    _analysis->GetCombManager(comb, 1);
  return comb;
}

VEXISpecObject_var VEXKyDynDist2DDiagram::GetMeasuredFeature() {
  // The list counts from 1, so this is the first measured element.
  const VEXListValVEXISpecObject_var* measured = _analysis ? _analysis->GetSpecSourceElements() : nullptr;
  return measured ? (*measured)[1] : VEXISpecObject_var();
}

// The older kind of diagram

void VEXKyDynDist2DDiagram::CreateDiagram() {
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  if (_oldDiagram || !frame)
    return;
  // AddData appends and starts its way at 0 again, so samples left from an earlier showing would
  // mix with the new ones.
  _samples.Clear();
  if (!frame->GetMainWindow())
    return;
  const VEXIAlias_var feature(_analysis);
  _oldDiagram = new VEXKyDlgCurveDiagram(frame->GetMainWindow(), this,
                                         feature ? feature->GetAlias() : "2D_Diagram_for_distance_analysis", 16);
  _oldDiagram->SetDefaultStrech(2); // twice as wide as high
  _viewer = _oldDiagram->AddViewer();
  _layer = _oldDiagram->AddLayer(_viewer);
  if (VEXKy2DLayerStyle* style = _oldDiagram->GetLayerStyle(_viewer, _layer)) {
    style->SetPointType(VEXSymbolDetectedPoint);
    style->SetPlotType(VEXKy2DLayerStyle::Line);
  }
  // RemoveDiagram must take back these same three events; one added here has to be added there.
  AddAnalyseNotificationCB(_oldDiagram, VEXKyDlgCurveDiagram::VEXKyEndNotification::ClassName(),
                           &VEXKyDynDist2DDiagram::CBCloseDiagram);
  AddAnalyseNotificationCB(_oldDiagram, VEXKyDlgCurveDiagram::VEXKyXMoved::ClassName(),
                           &VEXKyDynDist2DDiagram::CallbackRunningPointFromDiagram);
  AddAnalyseNotificationCB(_oldDiagram, VEXKyDlgCurveDiagram::VEXKyXDropped::ClassName(),
                           &VEXKyDynDist2DDiagram::CallbackDropFromDiagram);
}

void VEXKyDynDist2DDiagram::RemoveDiagram() {
  if (!_oldDiagram)
    return;
  // The diagram is destroyed with a delay, so the callbacks go first; otherwise its last events
  // could still arrive here.
  for (const char* event :
       {VEXKyDlgCurveDiagram::VEXKyEndNotification::ClassName(), VEXKyDlgCurveDiagram::VEXKyXMoved::ClassName(),
        VEXKyDlgCurveDiagram::VEXKyXDropped::ClassName()})
    RemoveAnalyseNotificationCB(_oldDiagram, event);
  _oldDiagram->RequestDelayedDestruction();
  _oldDiagram = nullptr;
}

// What it shows

void VEXKyDynDist2DDiagram::AddData(const VEXMathSetOfPointsND* points, const double* distances) {
  // Null input counts as no points. The test below holds for an empty range, so the method then
  // returns at once.
  const int number = points && distances ? points->GetNumberOfPoints() : 0;
  if (std::all_of(distances, distances + number, [](double distance) { return std::abs(distance) == VEXMathInfinite; }))
    return;
  // Points at 0, 3 and 7 with distances 1, none and 2 give the samples (0, 1) and (7, 2). If the
  // first point has none instead, the way starts at the second: with distances none, 1 and 2 the
  // samples are (0, 1) and (4, 2).
  double way = 0; // grows over places without distance too
  bool isFirst = true;
  VEXMathPoint former, here;
  for (int i = 0; i < number; ++i) {
    points->GetPoint(i, here);
    if (!isFirst)
      way += static_cast<float>(here.DistanceTo(former));
    former = here;
    if (distances[i] == -VEXMathInfinite)
      continue;
    _samples.Add(way, static_cast<float>(distances[i]));
    isFirst = false;
  }
}

void VEXKyDynDist2DDiagram::RefreshDiagram() {
  UpdateNew2DDiagram();
  if (!_oldDiagram || !_samples.GetSize())
    return;
  std::vector<float> pairs = _samples.GetPairs();
  _oldDiagram->AddData(pairs.data(), _samples.GetSize(), _viewer, _layer);
  _oldDiagram->Reframe();
}

int VEXKyDynDist2DDiagram::GetShowMode() { return _oldDiagram || IsNew2DDiagramShown(); }

// Hiding the older kind destroys it, and showing it again builds an empty one; the newer kind
// keeps existing.
void VEXKyDynDist2DDiagram::SetShowMode(int show) {
  if (_isOld)
    return show ? CreateDiagram() : RemoveDiagram();
  ShowNew2DDiagram(show != 0);
}

void VEXKyDynDist2DDiagram::SetCursorActivity(unsigned char on) {
  if (_diagram)
    _diagram->Active2DCursor(on);
  if (_oldDiagram)
    _oldDiagram->SetCursorActivity(on, _viewer);
}

void VEXKyDynDist2DDiagram::SetCursorPosition(int sample) {
  if (_oldDiagram)
    _oldDiagram->SetCursorPosition(sample, _viewer, _layer);
  const Teeth teeth(GetComb());
  // The number of feet is the upper limit; a sample beyond it leaves the cursor of the newer kind
  // where it is.
  if (sample < teeth.GetNumber())
    PutCursorAt(sample, [&teeth](int tooth) {
      VEXMathPoint foot;
      teeth.feet->GetPoint(tooth, foot);
      return foot;
    });
}

// What a hand does in the diagram

int VEXKyDynDist2DDiagram::GetIndiceRunningPoint(VEXNotification* event) {
  // The newer kind is searched in the samples kept here, while the older kind searches its own
  // curve. Any other event leaves -1.
  int sample = -1;
  if (const auto* moved = dynamic_cast<VEXKy2DDiagramRunningPointNotification*>(event))
    sample = _samples.FindNear(moved->GetXValue(), false);
  else if (const auto* dropped = dynamic_cast<VEXKy2DDiagramDropPointNotification*>(event))
    sample = _samples.FindNear(dropped->GetXValue(), false);
  else if (const auto* oldMoved = dynamic_cast<VEXKyDlgCurveDiagram::VEXKyXMoved*>(event); oldMoved && _oldDiagram)
    _oldDiagram->GetIndiceRunningPoint(oldMoved->GetXValue(), _viewer, _layer, sample);
  else if (const auto* oldDropped = dynamic_cast<VEXKyDlgCurveDiagram::VEXKyXDropped*>(event);
           oldDropped && _oldDiagram)
    _oldDiagram->GetIndiceRunningPoint(oldDropped->GetXValue(), _viewer, _layer, sample);
  return sample;
}

void VEXKyDynDist2DDiagram::CallbackRunningPointFromDiagram(VEXCommand*, VEXNotification* event, void*) {
  if (!_samples.GetSize())
    return;
  const int sample = GetIndiceRunningPoint(event);
  VEXKyCombManager* comb = GetComb();
  // This also covers a missing comb, whose number of teeth is 0, so the comb can be used below
  // without a test.
  if (!Teeth(comb).GetNumber())
    return;
  // Between samples the mark is taken away, so it does not stay at the last tooth.
  if (sample >= 0)
    comb->AnalysePoint(sample);
  else
    comb->RemoveAnalysePoint();
}

void VEXKyDynDist2DDiagram::CallbackDropFromDiagram(VEXCommand*, VEXNotification* event, void*) {
  const int sample = GetIndiceRunningPoint(event);
  if (VEXKyCombManager* comb = GetComb())
    comb->CreatePoint(sample);
}

void VEXKyDynDist2DDiagram::CallbackColorFromDiagram(VEXCommand*, VEXNotification* event, void*) {
  const auto* color = dynamic_cast<VEXKy2DDiagramColorNotification*>(event);
  VEXKyCombManager* comb = GetComb();
  if (!color || !comb)
    return;
  comb->SetGlobalColor(color->GetColor());
  comb->UpdateVisu();
}

void VEXKyDynDist2DDiagram::CallbackHighlight3DComb(VEXCommand*, VEXNotification*, void*) {
  if (VEXKyCombManager* comb = GetComb()) {
    comb->SetHighlightMode(1);
    comb->UpdateVisu();
  }
}

void VEXKyDynDist2DDiagram::CallbackNoHighlight3DComb(VEXCommand*, VEXNotification*, void*) {
  if (VEXKyCombManager* comb = GetComb()) {
    comb->SetHighlightMode(0);
    comb->UpdateVisu();
  }
}

/// The analysis shows no diagram from now on. An old one ends by itself.
void VEXKyDynDist2DDiagram::CBCloseDiagram(VEXCommand*, VEXNotification*, void*) {
  // Cleared first, and even without an analysis, so that RemoveDiagram does not ask a diagram that
  // is already ending to end again.
  _oldDiagram = nullptr;
  if (!_analysis)
    return;
  int a = 0, b = 1, c = 2, d = 1;
  unsigned flags = 0;
  double first = 1, second = 50;
  // The options are read first so that the other flags and the first value go back unchanged:
  // 0x401 becomes 0x001.
  _analysis->GetOptions(a, b, flags, first, second, c, d);
  _analysis->SetOptions(flags & ~DiagramOption, first);
}
