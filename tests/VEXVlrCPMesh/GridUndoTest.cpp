/*
 * Checks that a changed control net can be taken back and repeated, through undo records and
 * through back-ups. Write changes the feature, while Record just notes the nets before and after;
 * a test needs both to imitate an edit. Grid reads the feature again, so the checks see what
 * really arrived there.
 */
#include "Nets.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXGeoFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPURTransaction.h"
#include "VEXKyDocumentServices.h"

namespace {

struct GridUndoTest : testing::Test {
  VEXMathGridOfPoints Grid() const {
    VEXMathGridOfPoints grid;
    VEXKyCPServices::DecodeSpecGrid(sheet, grid, 1, 0);
    return grid;
  }
  void Write(const VEXMathGridOfPoints& grid) const {
    // The feature's present knots and weights are written back with the new points, so that
    // nothing but the net changes.
    const VEXKyCPNetData data(sheet);
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(sheet, grid, data.u.get(), data.v.get(), data.rational,
                                              data.weights.get(), 1, 0),
              S_OK);
  }
  VEXKyCPURTransaction* Record(const VEXMathGridOfPoints& before, const VEXMathGridOfPoints& after) const {
    const VEXKyCPNetData data(sheet);
    auto* record =
        new VEXKyCPURTransaction(sheet, before, data.u.get(), data.v.get(), data.rational, data.weights.get());
    record->SetRedoData(after, data.u.get(), data.v.get(), data.rational, data.weights.get());
    return record;
  }

  VEXDriver hand;
  const VEXMathGridOfPoints flat = Net(3, 3);
  // Built from hand and flat, so it must be declared after them. The weight of 3 in the middle
  // shows whether weights get lost.
  VEXISpecObject_var sheet = [this] {
    const double weights[] = {1, 1, 1, 1, 3, 1, 1, 1, 1};
    return hand.Add(hand.Factory()->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 1, flat, weights));
  }();
};

} // namespace

TEST_F(GridUndoTest, AChangeGoesBackAndForth) {
  VEXMathGridOfPoints raised = flat;
  raised(1, 1).z = 7;
  {
    const VEXEventScope event;
    // The step must be open before the record is made, or the record reports E_FAIL as in the next
    // test.
    VEXDiaNoEngine::NewTransaction();
    Write(raised);
    EXPECT_EQ(Record(flat, raised)->IsOK(), S_OK);
  }
  // The second round shows that a redo leaves the record ready for another undo.
  for (int i = 0; i < 2; ++i) {
    hand.Undo();
    EXPECT_EQ(Grid()(1, 1), flat(1, 1));
    hand.Redo();
    EXPECT_EQ(Grid()(1, 1), raised(1, 1));
  }
  EXPECT_EQ(VEXKyCPNetData(sheet).weights[4], 3);
}

TEST_F(GridUndoTest, ARecordOutsideAStepIsItsMakersOwn) {
  // Both sides hold the flat net, so whenever the record writes, the height of 2 is gone.
  const auto record = VEXVar<VEXKyCPURTransaction>::Take(Record(flat, flat));
  EXPECT_EQ(record->IsOK(), E_FAIL);
  VEXMathGridOfPoints raised = flat;
  raised(0, 0).z = 2;
  Write(raised);
  VEXOsmSetOfVEXISpecObject touched, *set = &touched;
  record->mRedo(0, &set); // not undone
  EXPECT_EQ(Grid()(0, 0), raised(0, 0));
  record->mRefuse(&set);
  EXPECT_EQ(Grid()(0, 0), flat(0, 0));
  EXPECT_TRUE(touched.Contains(sheet));
  Write(raised);
  record->mRefuse(&set); // only once
  EXPECT_EQ(Grid()(0, 0), raised(0, 0));
  EXPECT_EQ(record->UpdateGeometry(VEXKyRedoSide), S_OK);
  EXPECT_EQ(Grid()(0, 0), flat(0, 0));
}

TEST_F(GridUndoTest, ABackUpWithoutKnotsTakesThoseOfTheFeature) {
  VEXMathGridOfPoints raised = flat;
  raised(2, 1).z = 5;
  VEXKyGridBackUp saved;
  saved.SetGrid(raised, sheet);
  const double weights[] = {1, 2, 3, 4, 5, 6, 7, 8, 9};
  const VEXKnotVector knots(2);
  saved.SetData(&knots, &knots, 1, weights);
  // Duplicate takes the points but not the knots and weights. Refresh then uses those of the
  // feature, and the weight stays 3 instead of 5.
  const std::unique_ptr<VEXKyBackUp> copy(saved.Duplicate());
  copy->Refresh();
  EXPECT_EQ(Grid()(2, 1), raised(2, 1));
  EXPECT_EQ(VEXKyCPNetData(sheet).weights[4], 3); // as before
  const VEXKyGridBackUp whole(saved);             // has its own
  // Emptying the source first proves that the copy holds data of its own: its weight of 5 still
  // arrives.
  saved.CleanData();
  VEXKyGridBackUp(whole).Refresh();
  EXPECT_EQ(VEXKyCPNetData(sheet).weights[4], 5);
}

TEST_F(GridUndoTest, ACurveThroughPointsHasRecordsOfItsOwn) {
  const auto datums = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr));
  const auto factory = VEXIKyFeaturesFactory_var::Take(GetKyFeaturesFactory(nullptr));
  VEXListValVEXISpecObject_var points;
  for (const double x : {0., 10., 30.})
    points.Append(datums->CreatePoint({x, x * x / 30, 0}));
  sheet = factory->Create3DCurve(points);
  const VEXMathGridOfPoints grid = Grid();
  // The net before is a straight one, unlike the curve. Had the undo written it, the second
  // control point would differ; instead the feature is reported as touched and keeps the net that
  // its points give.
  const auto record = VEXVar<VEXKyCPURTransaction>::Take(Record(Net(grid.GetNbRows(), 1), grid));
  VEXOsmSetOfVEXISpecObject touched, *set = &touched;
  record->mRefuse(&set);
  EXPECT_TRUE(touched.Contains(sheet));
  EXPECT_EQ(Grid()(1, 0), grid(1, 0));
}
