/*
 * Lets an analysis root feature list and remove its children by handing both calls to the
 * descendants interface of the feature that the face extends. The start-up is declared and the
 * face bound while the namespace's constants are initialised.
 */
#include "VEXFeatureFace.h"
#include "VEXIDescendants.h"
#include "VEXIKyDynAnalysisRootNode.h"
#include "VEXStartUp.h"

namespace {

constexpr const char* AnalysisCatalogue = "VEXKyDynAnalysisStartUps.feat";
const VEXStartUp& startUp = VEXStartUp::Declare("KyDynAnalysisRootNodeFeature", AnalysisCatalogue);

class VEXKyDynAnalysisRootNode : public VEXFeatureFace<VEXKyDynAnalysisRootNode, VEXIKyDynAnalysisRootNode> {
public:
  static constexpr const char* Extends = "KyDynAnalysisRootNodeFeature";
  void GetChildren(const char* interfaceName, VEXListValVEXISpecObject_var& children) override {
    VEXIDescendants_var(&Feature())->GetChildren(interfaceName, children);
  }
  void RemoveChild(const VEXISpecObject_var& child) override { VEXIDescendants_var(&Feature())->Remove(child); }
};
const VEXFillDictionary boundNode = VEXBind<VEXKyDynAnalysisRootNode, VEXIKyDynAnalysisRootNode>();

} // namespace
