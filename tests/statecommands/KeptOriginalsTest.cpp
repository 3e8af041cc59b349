#include <gmock/gmock.h>

#include "Cells.h"
#include "LifeCycleObject.h"
#include "SweepCommand.h"
#include "VEXBRepAccess.h"
#include "VEXEventScope.h"
#include "VEXIDescendants.h"
#include "VEXIKyFeature.h"
#include "VEXIMmiPartInfrastructurePreferencesAtt.h"
#include "VEXIPrtManagement.h"
#include "VEXISpecAttrAccess.h"
#include "VEXKyCPServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXNurbs.h"
#include "VEXOsmSUHandler.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"
#include "VEXTopCreation.h"

namespace {

using Preferences = VEXIMmiPartInfrastructurePreferencesAtt;

class Originals : public testing::Test {
protected:
  ~Originals() override { Preferences::UserSetDatumMode(0); }
  static VEXMathGridOfPoints Net(double height) {
    VEXMathGridOfPoints poles(3, 3);
    for (int n = 0; n < 9; ++n)
      poles(n / 3, n % 3) = {10.0 * (n / 3), 10.0 * (n % 3), n == 4 ? height : 0};
    return poles;
  }
  static double HeightOf(const VEXISpecObject_var& sheet) {
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(sheet, poles, 1, 0);
    return poles(1, 1).z;
  }
  /// A feature of the workbench that stands nowhere yet.
  VEXISpecObject_var Sweep() {
    VEXStartUp::Declare("SweptSheet", "Tests.feat", "KyFeatureSuperType")
        .Attribute("Support", 23, 1)
        .Build([](VEXSpecObject& made) {
          const VEXKnotVector arc(2);
          VEXFace* face = nullptr;
          VEXGeoFactory* factory = made.GetPartContainer()->GetGeoFactory();
          made.SetBody(CreateFaceFromSurface(factory, factory->CreateNurbsSurface(arc, arc, 0, Net(1), nullptr), face));
        });
    VEXISpecObject_var made;
    VEXOsmSUHandler("SweptSheet", "", "Tests.feat").Instanciate(made, hand.Document()->GetPartContainer(), "Sheet");
    made->Update();
    Tree()->Remove(made);
    return made;
  }
  VEXIDescendants_var Tree() { return VEXIDescendants_var(hand.Document()->GetPart()); }
  VEXISpecObject_var Selected() { return GetFeature(hand.Editor()->GetCSO()->GetElement(1)); }

  /// A command that works on a copy, which it selects.
  void Copy(VEXISpecObject_var& sheet) {
    VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetKeepOriginal(1, 1);
    auto* command = new SweepCommand(SweepCommand::WithApproximation | SweepCommand::WithOKAndCancel |
                                     SweepCommand::KeepsOriginals);
    hand.Start(command);
    hand.Editor()->GetCSO()->Empty();
    AddElementToCSO(sheet);
    const VEXEventScope act;
    command->RunObjectsConversion(nullptr, 0, 1);
  }

  VEXDriver hand;
};

} // namespace

TEST_F(Originals, TheyTakeTheWorkOverWhenTheyAreNotToBeKeptAfterAll) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  for (const bool areKept : {true, false}) {
    VEXISpecObject_var sheet = hand.AddSurface(Net(0));
    const VEXCell_var border = All<VEXEdge>(FindBodyInSpec(sheet)).front();
    const VEXIBRepAccess_var reference = VEXBRepDecode(border, VEXIGeometricalElement_var(sheet));
    const int before = Tree()->GetNumberOfChildren();
    Copy(sheet);
    const VEXISpecObject_var copy = Selected();
    ASSERT_NE(copy, sheet);
    const VEXKnotVector arc(2);
    VEXKyCPServices::ModifyGeometry(copy, Net(5), &arc, &arc, 0, nullptr, 1, 0);
    settings->SetKeepOriginal(areKept, 1);
    hand.OK("SweepPanel");
    EXPECT_EQ(HeightOf(sheet), areKept ? 0 : 5);
    EXPECT_EQ(Tree()->GetNumberOfChildren(), before + areKept);
    VEXListPtrVEXCell cells;
    reference->GetCells(cells);
    ASSERT_EQ(cells.Size(), 1);
    EXPECT_TRUE(cells[1]->BelongsTo(FindBodyInSpec(sheet)));
  }
  settings->SetKeepOriginal(0, 1);
}

TEST_F(Originals, TheWorkOutlivesOneThatIsRemovedMeanwhile) {
  VEXISpecObject_var sheet = hand.AddSurface(Net(0));
  Copy(sheet);
  const VEXISpecObject_var copy = Selected();
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetKeepOriginal(0, 1);
  {
    const VEXEventScope act;
    LifeCycleObject_var(sheet)->remove();
  }
  hand.OK("SweepPanel");
  EXPECT_GT(Tree()->GetPosition(copy), 0);
}

/// A surface that reaches beyond its face is cut back in the copy alone.
TEST_F(Originals, TheyKeepTheirHiddenMargins) {
  VEXGeoFactory* const factory = hand.Factory();
  VEXNurbsSurface* surface = factory->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, Net(0), nullptr);
  const VEXSurLimits seen(surface->CreateParam(0.1, 0.2), surface->CreateParam(0.8, 0.9));
  for (int side = 0; side < 4; ++side)
    surface->SetExtrapolated(side, seen);
  VEXTopSkin skin(factory, nullptr, surface, seen);
  skin.Run();
  VEXISpecObject_var sheet = hand.Add(skin.GetResult());
  const auto hasMargins = [&](const VEXISpecObject_var& feature) {
    return VEXKyGeomFilter(factory, nullptr).IsExtrapolated(FindBodyInSpec(feature), nullptr, nullptr) != 0;
  };
  std::vector<VEXIBRepAccess_var> borders;
  for (VEXEdge* edge : All<VEXEdge>(FindBodyInSpec(sheet)))
    borders.push_back(VEXBRepDecode(VEXCell_var(edge), VEXIGeometricalElement_var(sheet)));
  const VEXMathPoint corner = All<VEXVertex>(FindBodyInSpec(sheet))[0]->GetMathPoint();
  Copy(sheet);
  EXPECT_TRUE(hasMargins(sheet));
  EXPECT_FALSE(hasMargins(Selected()));
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetKeepOriginal(0, 1);
  hand.OK("SweepPanel");
  EXPECT_FALSE(hasMargins(sheet));
  std::vector<VEXCell*> found;
  for (const VEXIBRepAccess_var& border : borders) {
    VEXListPtrVEXCell cells;
    border->GetCells(cells);
    ASSERT_EQ(cells.Size(), 1);
    EXPECT_TRUE(cells[1]->BelongsTo(FindBodyInSpec(sheet)));
    EXPECT_FALSE(std::ranges::count(found, cells[1]));
    found.push_back(cells[1]);
  }
  EXPECT_TRUE(std::ranges::any_of(All<VEXVertex>(FindBodyInSpec(sheet)), [&](const VEXVertex* vertex) {
    return vertex->GetMathPoint().DistanceTo(corner) < 1e-3;
  }));
}

/// People want no history: what a command edits becomes a datum, and who stood on it stands on that.
TEST_F(Originals, AFeatureIsReplacedByADatumThatOthersReferTo) {
  const VEXISpecObject_var features[] = {Sweep(), Sweep(), Sweep()}; // the last one stands on the first
  for (const VEXISpecObject_var& feature : features)
    Tree()->Append(feature);
  const VEXISpecAttrAccess_var inputs(features[2]);
  inputs->SetSpecObject(inputs->GetKey("Support"), features[0]);
  Preferences::UserSetDatumMode(1);
  auto* command = new SweepCommand;
  command->_editMode = 1;
  command->_editedFeature = features[0];
  hand.Start(command);
  hand.OK("SweepPanel");
  const VEXISpecObject_var datum = inputs->GetSpecObject(inputs->GetKey("Support"));
  ASSERT_TRUE(datum);
  EXPECT_NE(datum, features[0]);
  EXPECT_FALSE(VEXIKyFeature_var(datum));
  EXPECT_EQ(HeightOf(datum), 1);
  EXPECT_EQ(Tree()->GetPosition(datum), 1);
  EXPECT_EQ(Tree()->GetPosition(features[2]), 3);
  EXPECT_EQ(Tree()->GetPosition(features[0]), 0);
}

TEST_F(Originals, ACancelledCommandReplacesNothing) {
  Preferences::UserSetDatumMode(1);
  const VEXISpecObject_var feature = Sweep();
  Tree()->Append(feature);
  const struct {
    const char* how;
    unsigned char editMode;
    std::function<void()> end;
  } ways[] = {{"Cancel", 1, [&] { hand.Cancel("SweepPanel"); }},
              {"Escape", 1, [&] { hand.Escape(); }},
              {"Cancel of a new one", 0, [&] { hand.Cancel("SweepPanel"); }}};
  for (const auto& [how, editMode, end] : ways) {
    auto* command = new SweepCommand;
    command->_editMode = editMode;
    command->_editedFeature = editMode ? feature : Sweep();
    hand.Start(command);
    end();
    EXPECT_EQ(Tree()->GetNumberOfChildren(), 1) << how;
    EXPECT_EQ(Tree()->GetPosition(feature), 1) << how;
  }
}

TEST_F(Originals, ANewFeatureEntersThePartWithOrWithoutHistory) {
  for (const int mode : {0, 1}) {
    Preferences::UserSetDatumMode(mode);
    const VEXISpecObject_var before = hand.AddCurve({{0, 0, 0}, {10, 0, 0}});
    hand.AddCurve({{0, 5, 0}, {10, 5, 0}});
    VEXIPrtManagement_var(hand.Document()->GetPart())->SetCurrentFeature(before);
    auto* command = new SweepCommand;
    hand.Start(command);
    const VEXISpecObject_var made = Sweep();
    {
      const VEXEventScope act;
      command->_editedFeature = made;
      command->UpdateFeature(1, VEXBody_var());
    }
    EXPECT_EQ(Tree()->GetPosition(made), Tree()->GetPosition(before) + 1);
    hand.OK("SweepPanel");
    EXPECT_EQ(Tree()->GetPosition(made) == 0, mode == 1);
    EXPECT_EQ(HeightOf(Selected()), 1);
    EXPECT_EQ(bool(VEXIKyFeature_var(Selected())), mode == 0);
  }
}
