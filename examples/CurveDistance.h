/*
 * Samples the distance from points along one curve to the nearest points of a second one, and
 * hands the result to a comb and, where one is set, to a diagram. Begin has to come first, because
 * it makes the comb that Init, Show and Refresh use without a check. After that, Refresh works out
 * all samples anew each time, while Show switches comb and diagram together. The tie class passes
 * calls on the interface to this same object, and the table at the end binds the two.
 */
#pragma once

#include "VEXDistanceMin.h"
#include "VEXFillDictionary.h"
#include "VEXIKyDynDistance.h"
#include "VEXKyCombManager.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyDynAnalysisBaseImpl.h"
#include "VEXKyDynDist2DDiagram.h"
#include "VEXMathBox.h"
#include "VEXNurbsCurve.h"
#include "VEXStartUp.h"

/// A feature that measures from one curve to another: it follows both, with a comb between them and a diagram. Deleted,
/// it takes them along.
class CurveDistance : public VEXClass<CurveDistance, VEXKyDynAnalysisBaseImpl> {
public:
  static constexpr const char* Extends = "DistanceOfCurves";
  static inline VEXStartUp& type = VEXStartUp::Declare(Extends, "Examples.feat");
  ~CurveDistance() override {
    // Null if the feature goes before Begin has run.
    if (_comb)
      _comb->RequestDelayedDestruction();
  }

  void Begin(VEXFrmEditor* editor, const VEXISpecObject_var& from, const VEXISpecObject_var& to) {
    _comb = new VEXKyCombManager(1, 1, editor);
    // The order counts: the list is read from index 1, and Refresh measures from entry 1 to entry
    // 2.
    _curves.Append(from);
    _curves.Append(to);
    VEXListValVEXISpecObject_var added, removed;
    SetListAndCB(_curves, added, removed);
    Init();
  }
  void ShowIn(VEXKyDynDist2DDiagram* diagram) { // null before that is ended
    _diagram = diagram;
    Refresh({});
  }

  // When Begin calls this, no diagram is set, so the first samples are taken by ShowIn.
  HRESULT Init() override {
    const HRESULT result = VEXKyDynAnalysisBaseImpl::Init();
    Show(true);
    if (_diagram)
      Refresh({});
    return result;
  }
  HRESULT Clean(int how) override {
    Show(false);
    return VEXKyDynAnalysisBaseImpl::Clean(how);
  }
  /// Coarsely while the view moves.
  HRESULT Refresh(const VEXISpecObject_var&) override {
    // The index of the last sample: 16 points or 61, both ends included.
    const int last = GetComputationQuality() == VEXKyCoarse ? 15 : 60;
    const VEXVar<VEXCurve> from = _curves[1], to = _curves[2];
    VEXCrvLimits limits;
    from->GetLimits(limits);
    VEXMathSetOfPointsND *feet, *tips;
    VEXMathSetOfLongs* signs;
    // The reset is told how many points will follow, before the loop adds them to the sets from
    // GetData.
    _comb->ResetDatas(last + 1);
    _comb->GetData(feet, tips, signs);
    std::vector<double> distances;
    VEXMathBox box;
    for (int i = 0; i <= last; ++i) {
      // With last = 60, i = 15 gives 0.25; without the cast, integer division would give 0 up to
      // the last point.
      const VEXMathPoint foot = from->EvalPoint(from->CreateParam(double(i) / last));
      VEXDistanceMinPtCrv nearest(nullptr, _configuration, foot, to);
      feet->AddPoint(foot);
      tips->AddPoint(nearest.GetMathPoint());
      distances.push_back(nearest.GetDistance());
      box.Add(foot);
    }
    // These are iterators, and they can be read because the loop has put in at least 16 distances.
    const auto [least, greatest] = std::minmax_element(distances.begin(), distances.end());
    _comb->Set(feet, tips, box, *least, *greatest, static_cast<const unsigned*>(nullptr), 1);
    if (_diagram) {
      // Otherwise the values of the last refresh would stay beside the new ones.
      _diagram->CleanAllLayers();
      _diagram->AddData(feet, distances.data());
      _diagram->RefreshDiagram();
    }
    return S_OK;
  }
  /// Without one of its curves it shows nothing, until that is back.
  void OnSubscription(const char*, void*, VEXNotification*, void*, int) override { Show(false); }
  HRESULT RefreshByCaller(VEXKyUpdateCaller caller, const char*, void*, VEXNotification*, void*, int) override {
    if (caller == VEXKyFeatureCaller) // an undo or redo
      Show(GetDocumentFromSpec(_curves[1]) && GetDocumentFromSpec(_curves[2]));
    return S_OK;
  }
  VEXKyCombManager* GetComb() const { return _comb; }
  VEXListValVEXISpecObject_var& GetCurves() { return _curves; }

private:
  void Show(bool on) {
    const int look = VEXKyCombTeeth | VEXKyCombEnvelope | VEXKyCombLengths | VEXKyCombGlobalExtremes;
    _comb->SetState(on ? VEXKyCombShown | look : VEXKyCombShown, on, 0);
    if (_diagram)
      _diagram->SetShowMode(on);
  }

  VEXKyCombManager* _comb = nullptr;
  // Not owned, so the destructor leaves it alone.
  VEXKyDynDist2DDiagram* _diagram = nullptr;
  VEXListValVEXISpecObject_var _curves;
};

class DistanceOfFeature : public VEXTIE<VEXIKyDynDistance, CurveDistance> {
public:
  using VEXTIE::VEXTIE;
  static VEXBaseUnknown* Create(VEXBaseUnknown* analysis) { return new DistanceOfFeature(analysis); }
  HRESULT RefreshDistance(const VEXISpecObject_var& input) override { return Self()->Refresh(input); }
  HRESULT GetCombManager(VEXKyCombManager*& comb, int) override { return comb = Self()->GetComb(), S_OK; }
  // The feature's own list and no copy: a change to it changes what Refresh measures.
  VEXListValVEXISpecObject_var* GetSpecSourceElements() override { return &Self()->GetCurves(); }
  HRESULT GetOptions(int&, int&, unsigned&, double&, double&, int&, int&) override { return S_OK; }
  HRESULT SetOptions(unsigned, double) override { return S_OK; }
};
inline const VEXFillDictionary distanceBound[]{
    {CurveDistance::MetaObject(), CurveDistance::MetaObject()},
    {CurveDistance::MetaObject(), VEXIKyDynDistance::MetaObject(), &DistanceOfFeature::Create},
};
