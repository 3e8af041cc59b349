// An analysis of another library: it is computed anew once for each change of a curve's shape, coarsely while the view
// turns.

#include <cstdio>
#include <string>

#include "VEXDriver.h"
#include "VEXFillDictionary.h"
#include "VEXIGeometricalElement.h"
#include "VEXIModelEvents.h"
#include "VEXKyDynAnalysisBaseImpl.h"
#include "VEXModelNotifications.h"
#include "VEXPartContainer.h"

namespace {

VEXStartUp& startUp = VEXStartUp::Declare("BendFeature", "User.feat");

class BendAnalysis : public VEXClass<BendAnalysis, VEXKyDynAnalysisBaseImpl> {
public:
  static constexpr const char* Extends = "BendFeature";
  void Follow(const VEXISpecObject_var& curve) {
    VEXListValVEXISpecObject_var curves, added, removed;
    curves.Append(curve);
    Init();
    SetListAndCB(curves, added, removed);
    SetViewerActivity(VEXKyActive);
  }
  HRESULT Refresh(const VEXISpecObject_var& curve) override {
    // A coarse computation is noted as `c` whether or not a curve is given; otherwise `C` stands
    // for one with a curve and `V` for one without.
    log += GetComputationQuality() == VEXKyCoarse ? 'c' : curve ? 'C' : 'V';
    return S_OK;
  }
  std::string log;
};
// Constructed before main runs, so that the feature created there can be taken as a BendAnalysis.
const VEXFillDictionary bound(BendAnalysis::MetaObject(), BendAnalysis::MetaObject());

} // namespace

int main() {
  VEXDriver hand;
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 5, 0}, {20, 0, 0}});
  const VEXISpecObject_var feature(hand.Document()->GetPartContainer()->Create(startUp, "Bends"));
  const VEXVar<BendAnalysis> analysis = feature;
  analysis->Follow(curve);
  VEXVar<VEXNurbsCurve>(curve)->SetOneControlPoint(2, {10, 9, 0});
  VEXIGeometricalElement_var(curve)->GeometryChanged();
  // Only the look of the curve changes here, which must not lead to a computation: a second `C`
  // would break the expected start `Cc`.
  VEXModifyVisProperties painted(curve, VEXISpecObject::ClassId());
  VEXIModelEvents_var(curve)->Dispatch(painted);
  hand.Turn({0, 0, 1}, 40);
  std::puts(analysis->log.c_str());
  // Skips the first letter and the run of `c` from the turning view. Exactly one `V` may remain,
  // so `CccV` passes and `CccVV` does not.
  const std::size_t turned = analysis->log.find_first_not_of('c', 1);
  return analysis->log.starts_with("Cc") && analysis->log.substr(turned) == "V" ? 0 : 1;
}
