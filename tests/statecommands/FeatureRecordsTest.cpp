#include "SwollenNet.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXFillDictionary.h"
#include "VEXIKyCst.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIKyUndoRedoFeature.h"
#include "VEXKnotVector.h"
#include "VEXKyCPServices.h"
#include "VEXKyCstURTransaction.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyFeatURTransaction.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"

namespace {

std::string asked;
struct Changes : VEXClass<Changes, VEXIKyUndoRedoFeature> {
  static constexpr const char* Extends = "TestOfUndo";
  HRESULT UndoRedo(int direction, int data) override {
    asked += std::to_string(direction) + std::to_string(data) + ' ';
    return S_OK;
  }
};
VEXStartUp& undoable = VEXStartUp::Declare("TestOfUndo", "Tests.feat");
const VEXFillDictionary boundRecords(Changes::MetaObject(), VEXIKyUndoRedoFeature::MetaObject());

/// Runs something as a step of its own.
template <class Act> auto InStep(Act act) {
  const VEXEventScope event;
  VEXDiaNoEngine::NewTransaction();
  return act();
}

} // namespace

TEST(FeatureRecordsTest, AFeatureTakesItsOwnChangesBack) {
  VEXDriver hand;
  const VEXISpecObject_var feature(hand.Document()->GetPartContainer()->Create(undoable, ""));
  InStep([&] { EXPECT_EQ((new VEXKyFeatURTransaction(feature, 7))->IsOK(), S_OK); });
  hand.Undo(), hand.Redo(), hand.Undo();
  EXPECT_EQ(std::exchange(asked, ""), "07 17 07 ");

  const auto record = VEXVar<VEXKyFeatURTransaction>::Take(new VEXKyFeatURTransaction(feature, 8)); // in no step
  EXPECT_EQ(record->IsOK(), E_FAIL);
  VEXOsmSetOfVEXISpecObject touched, *set = &touched;
  record->mRedo(0, &set);
  EXPECT_FALSE(touched.Contains(feature));
  record->mRefuse(&set), record->mRefuse(&set);
  EXPECT_EQ(std::exchange(asked, ""), "08 ") << "back only once";
  EXPECT_TRUE(touched.Contains(feature));

  const auto stranger = VEXBaseUnknown_var::Take(new VEXSO);
  const auto none = VEXVar<VEXKyFeatURTransaction>::Take(new VEXKyFeatURTransaction(stranger, 9));
  none->mRefuse(&set);
  EXPECT_EQ(none->IsOK(), E_FAIL);
  EXPECT_EQ(touched.GetFeatures().Size(), 1);
}

TEST(FeatureRecordsTest, AConstraintLeavesItsBlockAndComesBack) {
  VEXDriver hand;
  const VEXISpecObject_var sheets[] = {hand.AddSurface(Poles(0, 0)), hand.AddSurface(Poles(30, 0))};
  const auto features = VEXIKyFeaturesFactory_var::Take(GetKyFeaturesFactory(nullptr));
  const auto constraints = VEXIKyCstFactory_var::Take(GetKyConstraintsFactory(nullptr));
  VEXISpecObject_var borders[2];
  for (int i = 0; i < 2; ++i) {
    VEXListPtrVEXCell edges;
    FindBodyInSpec(sheets[i])->GetAllCells(edges, 1);
    borders[i] = features->CreateBRepFeature(edges[1], sheets[i]);
  }
  const VEXISpecObject_var match = constraints->CreateMatch(borders[0], borders[1], 1);
  const VEXIKyCst_var member(match);
  const auto isInBlock = [&] { return member->GetBloc() != nullptr; };
  ASSERT_TRUE(isInBlock());

  InStep([&] { new VEXKyCstURTransaction(match, VEXKyCreation); });
  hand.Undo();
  EXPECT_FALSE(isInBlock());
  hand.Redo();
  EXPECT_TRUE(isInBlock());

  InStep([&] {
    new VEXKyCstURTransaction(match, VEXKyDeletion);
    member->SetBloc({});
  });
  hand.Undo();
  EXPECT_TRUE(isInBlock());
  hand.Redo();
  EXPECT_FALSE(isInBlock());
}

TEST(FeatureRecordsTest, AModifiedGridIsWrittenBackAndAgain) {
  VEXDriver hand;
  const VEXISpecObject_var sheet = hand.AddSurface(Poles(0, 0));
  const auto height = [&] {
    VEXMathGridOfPoints grid;
    VEXKyCPServices::DecodeSpecGrid(sheet, grid, 1, 0);
    return grid(1, 1).z;
  };
  InStep([&] {
    new VEXKyCstURTransaction(sheet, VEXKyModification);
    const VEXKnotVector arc(2);
    VEXKyCPServices::ModifyGeometry(sheet, Poles(0, 6), &arc, &arc, 0, nullptr, 1, 0);
  });
  for (int i = 0; i < 2; ++i) {
    hand.Undo();
    EXPECT_NEAR(height(), 0, 1e-9);
    hand.Redo();
    EXPECT_NEAR(height(), 6, 1e-9);
  }
}
