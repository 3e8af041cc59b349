#include "Cells.h"
#include "SwollenNet.h"
#include "VEXBRepAccess.h"
#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXGeoFactory.h"
#include "VEXIDescendants.h"
#include "VEXKyCPServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKyReportBaseStateCommand.h"

namespace {

struct Matching : VEXKyReportBaseStateCommand {
  Matching() : VEXKyReportBaseStateCommand("Matching", 0, VEXCommandMode(3)) {
    _agentFlags = WithApproximation | WithOKAndCancel | KeepsOriginals;
    _panel = new VEXDlgDialog(nullptr, "Panel", VEXDlgDiaOK | VEXDlgDiaCancel);
    _panel->SetFather(this);
    Init();
  }
  void BuildGraph() override {
    GetInitialState("Main");
    VEXKyReportBaseStateCommand::BuildGraph();
  }
  using VEXKyReportBaseStateCommand::_duplicatedBodies;
  using VEXKyReportBaseStateCommand::_editedFeature;
  using VEXKyReportBaseStateCommand::_journals;
  using VEXKyReportBaseStateCommand::CancelCreations;
  using VEXKyReportBaseStateCommand::CleanDuplicatedBody;
  using VEXKyReportBaseStateCommand::DuplicateInitialBody;
  using VEXKyReportBaseStateCommand::GetTopData;
  using VEXKyReportBaseStateCommand::RunObjectsConversion;
  using VEXKyReportBaseStateCommand::UpdateFeature;
};

struct ReportCommandTest : testing::Test {
  ReportCommandTest() { hand.Start(command); }
  template <class Act> static void InEvent(Act act) {
    const VEXEventScope event;
    act();
  }
  static double HeightOf(const VEXISpecObject_var& sheet) {
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(sheet, poles, 1, 0);
    return poles(1, 1).z;
  }
  /// Refers to a border of a sheet by what it is, not by where it lies.
  static VEXIBRepAccess_var ReferTo(const VEXISpecObject_var& sheet) {
    return VEXBRepDecode(VEXCell_var(All<VEXEdge>(FindBodyInSpec(sheet))[1]), VEXIGeometricalElement_var(sheet));
  }
  static bool Holds(const VEXIBRepAccess_var& reference, const VEXISpecObject_var& sheet) {
    VEXListPtrVEXCell cells;
    reference->GetCells(cells);
    return cells.Size() == 1 && cells[1]->BelongsTo(FindBodyInSpec(sheet));
  }

  VEXDriver hand;
  VEXISpecObject_var sheets[2] = {hand.AddSurface(Poles(0, 0)), hand.AddSurface(Poles(50, 0))};
  Matching* command = new Matching;
};

} // namespace

TEST_F(ReportCommandTest, EachInputHasACopyAndAContextUntilItIsCleaned) {
  for (const int i : {1, 2, 3}) {
    VEXBody* copy = nullptr;
    VEXTopData* context = command->GetTopData(i < 3 ? i : 9); // an unknown one gets the next
    EXPECT_EQ(command->DuplicateInitialBody(FindBodyInSpec(sheets[i % 2]), copy, i, context), S_OK);
    command->_duplicatedBodies.Append(copy);
  }
  const VEXListPtrVEXBody copies = command->_duplicatedBodies;
  VEXTopData* const third = command->GetTopData(3);
  const auto lives = [this](VEXBody* body) { return hand.Factory()->GetMembers().count(body) > 0; };
  InEvent([&] {
    EXPECT_EQ(command->CleanDuplicatedBody(0), E_FAIL);
    EXPECT_EQ(command->CleanDuplicatedBody(2), S_OK);
  });
  EXPECT_TRUE(lives(copies[1]) && !lives(copies[2]) && lives(copies[3]));
  EXPECT_EQ(command->GetTopData(2), third);
  EXPECT_EQ(command->_journals.Size(), 3);
  hand.Cancel("Panel");
  EXPECT_FALSE(lives(copies[1]) || lives(copies[3]));
}

TEST_F(ReportCommandTest, WithNothingConvertedThereIsNothingToTakeBack) {
  VEXBody* copy = nullptr;
  ASSERT_EQ(command->DuplicateInitialBody(FindBodyInSpec(sheets[0]), copy, 2, command->GetTopData(2)), S_OK);
  command->_duplicatedBodies.Append(copy);
  AddElementToCSO(sheets[1]);
  command->CancelCreations();
  EXPECT_EQ(hand.Editor()->GetCSO()->GetSize(), 1);
  EXPECT_TRUE(command->_journals[2]);
  EXPECT_FALSE(command->_journals[3]);
}

TEST_F(ReportCommandTest, AResultIsToldFromTheStateBefore) {
  const VEXIBRepAccess_var reference = ReferTo(sheets[0]);
  for (const double height : {3.0, 6.0}) { // the second time from the first result
    VEXBody* result = nullptr;
    InEvent([&] {
      ASSERT_EQ(command->DuplicateInitialBody(FindBodyInSpec(sheets[0]), result, 1, command->GetTopData(1)), S_OK);
      const VEXKnotVector arc(2);
      VEXKyCPServices::ModifyGeometry(All<VEXFace>(result)[0]->GetSurface(), Poles(0, height), &arc, &arc, 0, nullptr,
                                      1, 0);
      command->_editedFeature = sheets[0];
      command->UpdateFeature(0, VEXBody_var(result), 1, nullptr);
      command->_editedFeature = nullptr;
    });
    EXPECT_EQ(FindBodyInSpec(sheets[0]), result);
    EXPECT_EQ(HeightOf(sheets[0]), height);
    EXPECT_TRUE(Holds(reference, sheets[0]));
  }
}

TEST_F(ReportCommandTest, EachOriginalTakesOverWhatWasMadeOfIt) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  const VEXIBRepAccess_var references[] = {ReferTo(sheets[0]), ReferTo(sheets[1])};
  for (VEXISpecObject_var& sheet : sheets)
    AddElementToCSO(sheet);
  InEvent([&] { command->RunObjectsConversion(nullptr, 0, 1); });
  const VEXKnotVector arc(2);
  for (int i = 0; i < 2; ++i) // copies are selected now
    VEXKyCPServices::ModifyGeometry(GetFeature(hand.Editor()->GetCSO()->GetElement(i + 1)), Poles(50 * i, 5 + i), &arc,
                                    &arc, 0, nullptr, 1, 0);
  settings->SetKeepOriginal(0, 1);
  hand.OK("Panel");
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(HeightOf(sheets[i]), 5 + i);
    EXPECT_TRUE(Holds(references[i], sheets[i]));
  }
  EXPECT_EQ(VEXIDescendants_var(hand.Document()->GetPart())->GetNumberOfChildren(), 2);
}
