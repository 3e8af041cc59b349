/*
 * Checks three kinds of global setting: the spelling of feature types and names, the texts of the
 * order menu, and flags read from the environment or from the host's levels. The string checks
 * stand alone. The flag tests change process-wide state through setenv and the level manager, so
 * they share a fixture whose TearDown restores the unset state that their first expectations start
 * from.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "VEXKyDegreeModificationKeys.h"
#include "VEXKyFeatureVocabulary.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXMsgCatalog.h"
#include "VEXUILevelManager.h"

// The names of a regular feature follow from one word.
#define EXPECT_FEATURE(word)                                                                                           \
  EXPECT_STREQ(VEXKy##word##FeatType.ConvertToChar(), "Ky" #word "Feature");                                           \
  EXPECT_STREQ(VEXKy##word##FeatName.ConvertToChar(), "VEXKy" #word "FeatureName")

// Words that follow the pattern go through the macro: Fill must give "KyFillFeature" and
// "VEXKyFillFeatureName". The names below the macro calls break that pattern and are therefore
// spelled out in full.
TEST(FeatureVocabulary, SpellsTypesAsTheCataloguesDo) {
  EXPECT_FEATURE(CCKAnalysis);
  EXPECT_FEATURE(3DCurve);
  EXPECT_FEATURE(IsoparamCurve);
  EXPECT_FEATURE(Fill);
  EXPECT_FEATURE(IntersectPhk);
  EXPECT_FEATURE(Intersection);
  EXPECT_STREQ(VEXKyQMSMainLTType.ConvertToChar(), "QMSMainLT");
  EXPECT_STREQ(VEXKyQMSCommonGeomLTType.ConvertToChar(), "QMSCommonLT");
  EXPECT_STREQ(VEXKyMovingFrameFeatType.ConvertToChar(), "KyQMSMovingFrameFeature");
  EXPECT_STREQ(VEXKyMovingFrameType.ConvertToChar(), "KyMovingFrameFeature");
  EXPECT_STREQ(VEXKySubMirrorAnalysisFeatName.ConvertToChar(), "KySubMirrorFeatureName");
  EXPECT_STREQ(VEXKyFeaturesSUCatName.ConvertToChar(), "VEXKyFeaturesStartUps.feat");
}

TEST(FeatureVocabulary, OrderMenusHaveTheirTexts) {
  using Keys = VEXKyDegreeModificationKeys;
  for (const VEXString& key :
       {Keys::ArcsMessage, Keys::DegreeMessage, Keys::ParametricCurveMessage, Keys::AutoDegree, Keys::AutoDegreeMessage,
        Keys::EditOrders, Keys::LinkOrders, Keys::Title, Keys::TitleU, Keys::TitleV})
    EXPECT_FALSE(VEXMsgCatalog::BuildMessage(Keys::Catalogue, key).IsEmpty()) << key.ConvertToChar();
}

namespace {

class BehaviourFlags : public testing::Test {
protected:
  // Runs after a failed expectation too, so a variable set in one test cannot turn the defaults
  // checked at the start of the next.
  void TearDown() override {
    for (const char* name : {"VEXKyOldDashBoard", "VEXKyBreakIsoparam_OLD_DEPRECATED", "QXT_OUTPUT_DEPRECATED"})
      unsetenv(name);
    VEXUILevelManager::SetActive("MirrorAnalysis", 0);
  }
};

} // namespace

TEST_F(BehaviourFlags, FollowTheEnvironmentWhateverItHolds) {
  EXPECT_FALSE(VEXKyRWQLevelManager::GetOldDashBoard());
  EXPECT_TRUE(VEXKyRWQLevelManager::GetBreakIsoparam());
  EXPECT_TRUE(VEXKyRWQLevelManager::GetNQRR19SP6());
  EXPECT_TRUE(VEXKyRWQLevelManager::GetNQRK9R19DressUpNewDefaultVariant());
  EXPECT_TRUE(VEXKyRWQLevelManager::GetR18SP1UserDirectionGapMatching());
  // Being set is what counts: the value "0" still turns the dashboard flag on, while setting the
  // other variable turns its flag off.
  setenv("VEXKyOldDashBoard", "0", 1);
  setenv("VEXKyBreakIsoparam_OLD_DEPRECATED", "", 1);
  EXPECT_TRUE(VEXKyRWQLevelManager::GetOldDashBoard());
  EXPECT_FALSE(VEXKyRWQLevelManager::GetBreakIsoparam());
}

TEST_F(BehaviourFlags, HandOverWhatTheVariableHolds) {
  char* value = nullptr;
  EXPECT_FALSE(VEXKyRWQLevelManager::GetQXT_OUTPUT(&value));
  // With the variable unset the pointer keeps its null.
  EXPECT_EQ(value, nullptr);
  setenv("QXT_OUTPUT_DEPRECATED", "/tmp/out", 1);
  EXPECT_TRUE(VEXKyRWQLevelManager::GetQXT_OUTPUT(&value));
  EXPECT_STREQ(value, "/tmp/out");
  // The caller owns the returned text and releases it with free, so it has to come from the malloc
  // family.
  std::free(value);
}

TEST_F(BehaviourFlags, MirrorAnalysisIsAlsoALevelOfTheHost) {
  EXPECT_FALSE(VEXKyRWQLevelManager::GetMirrorAnalysis());
  VEXUILevelManager::SetActive("MirrorAnalysis", 1);
  EXPECT_TRUE(VEXKyRWQLevelManager::GetMirrorAnalysis());
}
