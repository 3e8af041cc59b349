// How far a curve is from its neighbour: an analysis that follows both, with a comb between them and a diagram, whose
// cursor leads a mark along the comb. Before and after a control point has been moved.

#include <string>

#include "VEXDistanceMin.h"
#include "VEXDriver.h"
#include "VEXFillDictionary.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyDynDistance.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyCombManager.h"
#include "VEXKyDynAnalysisBaseImpl.h"
#include "VEXKyDynDist2DDiagram.h"
#include "VEXMathBox.h"
#include "VEXPartContainer.h"

namespace {

VEXStartUp& distanceFeature = VEXStartUp::Declare("DistanceOfCurves", "Examples.feat");

/// Measures from the first curve to the second.
class CurveDistance : public VEXClass<CurveDistance, VEXKyDynAnalysisBaseImpl> {
public:
  static constexpr const char* Extends = "DistanceOfCurves";
  ~CurveDistance() override {
    if (_comb)
      _comb->RequestDelayedDestruction();
  }

  void Begin(VEXFrmEditor* editor, const VEXISpecObject_var& from, const VEXISpecObject_var& to) {
    Init();
    _comb = new VEXKyCombManager(1, 1, editor);
    _comb->SetState(VEXKyCombShown | VEXKyCombTeeth | VEXKyCombEnvelope | VEXKyCombLengths | VEXKyCombGlobalExtremes, 1,
                    0);
    _curves.Append(from);
    _curves.Append(to);
    VEXListValVEXISpecObject_var added, removed;
    SetListAndCB(_curves, added, removed);
  }
  void ShowIn(VEXKyDynDist2DDiagram* diagram) {
    _diagram = diagram;
    Refresh({});
  }
  /// Coarsely while the view moves.
  HRESULT Refresh(const VEXISpecObject_var&) override {
    const int last = GetComputationQuality() == VEXKyCoarse ? 15 : 60;
    const VEXVar<VEXCurve> from = _curves[1], to = _curves[2];
    VEXCrvLimits limits;
    from->GetLimits(limits);
    VEXMathSetOfPointsND *feet, *tips;
    VEXMathSetOfLongs* signs;
    _comb->ResetDatas(last + 1);
    _comb->GetData(feet, tips, signs);
    std::vector<double> distances;
    VEXMathBox box;
    for (int i = 0; i <= last; ++i) {
      const VEXMathPoint foot = from->EvalPoint(from->CreateParam(double(i) / last));
      VEXDistanceMinPtCrv nearest(nullptr, _configuration, foot, to);
      feet->AddPoint(foot);
      tips->AddPoint(nearest.GetMathPoint());
      distances.push_back(nearest.GetDistance());
      box.Add(foot);
    }
    const auto [least, greatest] = std::minmax_element(distances.begin(), distances.end());
    _comb->Set(feet, tips, box, *least, *greatest, static_cast<const unsigned*>(nullptr), 1);
    _diagram->CleanAllLayers();
    _diagram->AddData(feet, distances.data());
    _diagram->RefreshDiagram();
    return S_OK;
  }
  VEXKyCombManager* GetComb() const { return _comb; }
  VEXListValVEXISpecObject_var& GetCurves() { return _curves; }

private:
  VEXKyCombManager* _comb = nullptr;
  VEXKyDynDist2DDiagram* _diagram = nullptr;
  VEXListValVEXISpecObject_var _curves;
};

class DistanceOfFeature : public VEXTIE<VEXIKyDynDistance, CurveDistance> {
public:
  using VEXTIE::VEXTIE;
  static VEXBaseUnknown* Create(VEXBaseUnknown* analysis) { return new DistanceOfFeature(analysis); }
  HRESULT RefreshDistance(const VEXISpecObject_var& input) override { return Self()->Refresh(input); }
  HRESULT GetCombManager(VEXKyCombManager*& comb, int) override { return comb = Self()->GetComb(), S_OK; }
  VEXListValVEXISpecObject_var* GetSpecSourceElements() override { return &Self()->GetCurves(); }
  HRESULT GetOptions(int&, int&, unsigned&, double&, double&, int&, int&) override { return S_OK; }
  HRESULT SetOptions(unsigned, double) override { return S_OK; }
};
const VEXFillDictionary bound[]{
    {CurveDistance::MetaObject(), CurveDistance::MetaObject()},
    {CurveDistance::MetaObject(), VEXIKyDynDistance::MetaObject(), &DistanceOfFeature::Create},
};

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(800, 500);
  const VEXISpecObject_var curve = driver.AddCurve({{0, 0, 0}, {40, 30, 0}, {80, -10, 0}, {120, 20, 0}});
  const VEXISpecObject_var other = driver.AddCurve({{0, 40, 0}, {40, 55, 0}, {80, 30, 0}, {120, 50, 0}});
  driver.Look({0, 0, -1}, {0, 1, 0});
  driver.Scale(0.22); // with room for the labels
  driver.Centre({60, 30, 0});

  const VEXISpecObject_var feature(driver.Document()->GetPartContainer()->Create(distanceFeature, "Distance"));
  const VEXVar<CurveDistance> analysis = feature;
  analysis->Begin(driver.Editor(), curve, other);
  VEXIKyDynDistance_var distance = feature;
  auto* owner = new VEXCommand;
  auto* diagram = new VEXKyDynDist2DDiagram(owner, distance);
  analysis->ShowIn(diagram);

  auto* window = dynamic_cast<VEXKy2DDiagram*>(diagram->GetCommandList().front());
  window->UserMoveCursor(65);
  driver.Save(folder + "/distance_diagram_1_before.svg");
  VEXVar<VEXNurbsCurve>(other)->SetOneControlPoint(3, {80, 75, 0});
  VEXIGeometricalElement_var(other)->GeometryChanged();
  window->UserMoveCursor(65);
  driver.Save(folder + "/distance_diagram_2_after.svg");
  owner->RequestDelayedDestruction();
}
