#include "VEXCurve.h"
#include "VEXDriver.h"
#include "VEXFillDictionary.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIREdge.h"
#include "VEXKyFeatureBehavior.h"
#include "VEXKyFeatureEdit.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXLine.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"

namespace {

/// What a type's attribute takes; one null when the list is left as it was.
std::vector<const GUID*> Accepted(const char* type, const char* attribute) {
  VEXRawCollPV interfaces;
  interfaces.Append(nullptr);
  VEXKyFeatureBehavior().GetReplacableIID(type, attribute, interfaces);
  std::vector<const GUID*> found;
  for (void* each : interfaces)
    found.push_back(static_cast<const GUID*>(each));
  return found;
}
template <class... Interfaces> std::vector<const GUID*> Those() { return {&Interfaces::ClassId()...}; }

/// The editor of one type of features.
template <const char* const& type> struct Edit : VEXClass<Edit<type>, VEXKyFeatureEdit> {
  static constexpr const char* Extends = type;
  VEXCommand* CreateEditCommand(VEXPathElement*) override { return new VEXCommand(nullptr, type); }
};
constexpr const char *known = "KyPatchFeature", *late = "TestOfLateType", *strange = "TestOfNoFeature";
VEXStartUp* const behaviourTypes[] = {
    &VEXStartUp::Declare(known, "Tests.feat"), &VEXStartUp::Declare("QMSMainLT", "Tests.feat"),
    &VEXStartUp::Declare(late, "Tests.feat", "QMSMainLT"), &VEXStartUp::Declare(strange, "Tests.feat")};
const VEXFillDictionary boundBehaviours[]{{Edit<known>::MetaObject(), VEXIEdit::MetaObject()},
                                          {Edit<late>::MetaObject(), VEXIEdit::MetaObject()},
                                          {Edit<strange>::MetaObject(), VEXIEdit::MetaObject()}};

} // namespace

TEST(FeatureBehaviorTest, AnInputIsReplacedByElementsOfItsKind) {
  EXPECT_EQ(Accepted("KyFrfSweepFeature", "GuideComponent"), (Those<VEXIMfMonoDimResult, VEXCurve, VEXLine>()));
  EXPECT_EQ(Accepted("KyFillFeature", "BoundaryWire"), (Those<VEXIMfMonoDimResult, VEXCurve, VEXLine>()));
  EXPECT_EQ(Accepted("KyCstMatchFeature", "OffsetDir"), (Those<VEXLine>()));
  EXPECT_EQ(Accepted("KyIntersectionFeature", "Any"), Those<>()) << "nothing of it can be replaced";
  EXPECT_EQ(Accepted("KyMainMirrorFeature", "Any"), Those<>());
  const std::vector<const GUID*> untouched{nullptr};
  EXPECT_EQ(Accepted("KyCstMatchFeature", "offsetdir"), untouched);
  EXPECT_EQ(Accepted("KyNoFeature", "OffsetDir"), untouched);
  EXPECT_EQ(Accepted("KyBreakSurfaceFeature", "CutElement"), untouched);
  setenv("VEXKyBreakFeature", "1", 1);
  EXPECT_EQ(Accepted("KyBreakSurfaceFeature", "CutElement"), (Those<VEXIMfBiDimResult>()));
  unsetenv("VEXKyBreakFeature");
}

TEST(FeatureBehaviorTest, OnlyFeaturesOfTheWorkbenchAreOpened) {
  VEXDriver hand;
  for (VEXStartUp* type : {behaviourTypes[0], behaviourTypes[2], behaviourTypes[3]}) {
    const VEXIEdit_var edit(hand.Document()->GetPartContainer()->Create(*type, ""));
    ASSERT_TRUE(edit);
    const auto opened = VEXVar<VEXCommand>::Take(edit->Activate(nullptr));
    EXPECT_EQ(opened != nullptr, type != behaviourTypes[3]) << type->GetMetaObject()->GetName();
  }
}
