#include "VEXCurve.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIREdge.h"
#include "VEXKyFeatureBehavior.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXLine.h"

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
