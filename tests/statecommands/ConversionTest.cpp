/*
 * Tests the conversion of selected features into splines, run by a command that allows
 * approximation. Shapes are built with Open CASCADE, turned into features and selected, and then
 * Convert runs on the selection. What has an exact spline form is done at once and the command
 * stays in its state "Main"; the rest moves it to "StateApproximation", where a panel waits for OK
 * or Cancel. The tests follow the counts of features and bodies, and whether the selection now
 * holds the results, through undo, redo and the end of the command.
 */
#include <gmock/gmock.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Solid.hxx>
#include <gp_Cylinder.hxx>

#include "Cells.h"
#include "SweepCommand.h"
#include "VEXCommandSelector.h"
#include "VEXEventScope.h"
#include "VEXGeoFactory.h"
#include "VEXIAlias.h"
#include "VEXIDescendants.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXNurbs.h"
#include "VEXPlane.h"
#include "VEXTopCreation.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* Panel = "ApproxManagerDialogName"; // of the conversion
constexpr unsigned Converts = VEXKyBaseStateCommand::WithApproximation | VEXKyBaseStateCommand::WithOKAndCancel;

class Conversion : public testing::Test {
protected:
  // Each shape becomes a body in the factory of the part and then a feature of its own.
  VEXISpecObject_var Make(const TopoDS_Shape& shape) { return hand.Add(VEXBodyOf(hand.Factory(), shape)); }
  VEXISpecObject_var Line(double y) { return Make(BRepBuilderAPI_MakeEdge(gp_Pnt(0, y, 0), gp_Pnt(10, y, 0))); }
  VEXISpecObject_var Pipe() { // a quarter of a cylinder
    const gp_Cylinder round(gp_Ax3(gp_Pnt(0, 30, 0), gp::DX()), 4);
    // The face covers a quarter turn of radius 4 and 10 along the axis. It is the sample for what
    // needs the panel, whereas a line doesn't.
    return Make(BRepBuilderAPI_MakeFace(round, 0, M_PI / 2, 0, 10).Face());
  }
  SweepCommand* Start(unsigned flags = Converts) {
    auto* command = new SweepCommand(flags);
    hand.Start(command);
    return command;
  }
  void Select(std::initializer_list<VEXISpecObject_var> features) {
    hand.Editor()->GetCSO()->Empty();
    for (VEXISpecObject_var feature : features)
      AddElementToCSO(feature);
  }
  // Works on the member command, so a test that has ended it must assign a new one before calling
  // this again.
  void Convert(int flags = 1) {
    const VEXEventScope act;
    command->RunObjectsConversion(nullptr, 0, flags);
  }
  std::vector<VEXISpecObject_var> Selected() {
    std::vector<VEXISpecObject_var> features;
    for (const VEXPathElement_var& path : hand.Editor()->GetCSO()->GetElements())
      features.push_back(GetFeature(path));
    return features;
  }
  int CountFeatures() { return VEXIDescendants_var(hand.Document()->GetPart())->GetNumberOfChildren(); }
  // Counts bodies in the factory as well as features, because a conversion that was given up could
  // leave a body that no feature shows.
  int CountBodies() {
    const auto& members = hand.Factory()->GetMembers();
    return static_cast<int>(
        std::ranges::count_if(members, [](VEXGeometry* one) { return dynamic_cast<VEXBody*>(one) != nullptr; }));
  }
  static bool IsSpline(const VEXISpecObject_var& feature) { return IsANupbsBody(FindBodyInSpec(feature), 1); }

  VEXDriver hand;
  // Starts the command during construction, which needs hand and therefore has to stand below it.
  SweepCommand* command = Start();
};

} // namespace

TEST_F(Conversion, WhatHasAnExactFormIsReplacedAtOnce) {
  const VEXISpecObject_var line = Line(0), spline = hand.AddCurve({{0, 5, 0}, {5, 9, 0}, {10, 5, 0}});
  Select({spline, line});
  Convert();
  // Line, spline and the new spline made of the line: the original stays in the part.
  ASSERT_EQ(CountFeatures(), 3);
  EXPECT_FALSE(IsSpline(line));
  ASSERT_EQ(Selected().size(), 2u);
  const std::string name = VEXIAlias_var(Selected()[1])->GetAlias().ConvertToChar();
  const std::vector<VEXDlgNotifyRecord> told = hand.Messages();
  ASSERT_EQ(told.size(), 1u);
  EXPECT_THAT(told[0].message.ConvertToChar(), testing::HasSubstr(name + " is a polynomial spline"));
  // What is a spline already keeps its place in the selection untouched, and the copy takes the
  // place of the line.
  EXPECT_EQ(Selected()[0], spline);
  EXPECT_TRUE(IsSpline(Selected()[1]));
  EXPECT_EQ(command->GetCurrentState()->GetName(), "Main");
  hand.Undo();
  EXPECT_EQ(CountFeatures(), 2);
  hand.Redo();
  EXPECT_EQ(CountFeatures(), 3);
  EXPECT_EQ(command->GetCurrentState()->GetName(), "Main");
  // The converted copy was made for this command alone, so Escape removes it again.
  hand.Escape();
  EXPECT_EQ(CountFeatures(), 2) << "nothing came of it";
  command = Start();
  // Prepares the answer to the question that the conversion asks; with this one the line is not
  // converted.
  hand.Answer(2);
  Select({line});
  Convert();
  EXPECT_EQ(CountFeatures(), 2) << "it was refused";
  EXPECT_EQ(command->GetConversionResult(), 0);
  // A refused conversion must leave no step behind that a redo could bring in.
  hand.Redo();
  EXPECT_EQ(CountFeatures(), 2) << "for good";
}

TEST_F(Conversion, WhileThePanelIsOpenItCanEndInEveryWay) {
  const VEXISpecObject_var pipe = Pipe();
  const int bodies = CountBodies();
  const struct {
    const char* name;
    std::function<void()> end;
    // How many features and bodies the way adds: 1 for OK, 0 for the others.
    int made;
  } ways[] = {{"taken", [&] { hand.OK(Panel); }, 1},
              {"given up", [&] { hand.Cancel(Panel); }, 0},
              {"undone",
               [&] {
                 hand.Undo();
                 hand.Redo(); // what was never finished is not begun again
                 EXPECT_EQ(command->GetCurrentState()->GetName(), "Main");
               },
               0},
              {"command ended", [&] { hand.Escape(); }, 0}};
  for (const auto& [name, end, made] : ways) {
    SCOPED_TRACE(name);
    if (!VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand())
      command = Start();
    Select({pipe});
    Convert();
    ASSERT_EQ(command->GetCurrentState()->GetName(), "StateApproximation");
    const VEXVar<SweepCommand> kept = command;
    end();
    EXPECT_EQ(CountFeatures(), 1 + made);
    EXPECT_EQ(CountBodies(), bodies + made);
    // Whichever way was taken, the panel must be closed, so pressing its OK throws.
    EXPECT_THROW(hand.OK(Panel), std::runtime_error);
    if (made) {
      EXPECT_TRUE(IsSpline(Selected()[0]));
      // Leads back to the pipe alone, from which the next round counts.
      hand.Undo();
      EXPECT_EQ(CountFeatures(), 1);
    }
  }
}

TEST_F(Conversion, APanelClosedMeanwhileReturns) {
  Select({Pipe()});
  Convert();
  // The command's own panel is closed while the conversion waits. It has to be back after that is
  // finished, or the last OK would find nothing to press.
  hand.Close("SweepPanel");
  hand.OK(Panel);
  hand.OK("SweepPanel");
  EXPECT_FALSE(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand());
}

TEST_F(Conversion, AFaceOfASolidBecomesASplineOfItsOwn) {
  VEXISpecObject_var solid = Make(BRepPrimAPI_MakeCylinder(10, 20).Solid());
  VEXBody* const body = FindBodyInSpec(solid);
  for (VEXFace* face : All<VEXFace>(body)) {
    // Only a label for failures; the loop asks the command's state whether a panel is open.
    const bool isFlat = dynamic_cast<VEXPlane*>(face->GetSurface());
    Select({});
    AddElementToCSO(solid, body, face, 2);
    Convert();
    // The flat ends are converted at once, the round side waits for its panel.
    if (command->GetCurrentState()->GetName() != "Main")
      hand.OK(Panel);
    ASSERT_EQ(Selected().size(), 1u);
    EXPECT_NE(Selected()[0], solid);
    EXPECT_EQ(All<VEXFace>(FindBodyInSpec(Selected()[0])).size(), 1u);
    EXPECT_TRUE(IsSpline(Selected()[0])) << isFlat;
  }
  // The solid itself and one spline for each of its three faces.
  EXPECT_EQ(CountFeatures(), 4);
  EXPECT_EQ(FindBodyInSpec(solid), body);
  EXPECT_EQ(All<VEXFace>(body).size(), 3u);
}

TEST_F(Conversion, ABallWithItsOneFaceBecomesASplineBesideOthers) {
  const VEXISpecObject_var ball = Make(BRepPrimAPI_MakeSphere(gp_Pnt(0, -20, 0), 5).Solid());
  for (const bool isAlone : {true, false}) {
    // Both need the approximation in the second round, and a single OK has to finish them
    // together.
    isAlone ? Select({ball}) : Select({Pipe(), ball});
    Convert();
    hand.OK(Panel);
    ASSERT_EQ(Selected().size(), isAlone ? 1u : 2u);
    for (const VEXISpecObject_var& made : Selected()) {
      EXPECT_NE(made, ball);
      EXPECT_TRUE(IsSpline(made));
    }
  }
  // Still a solid: the conversion worked on its face and left the ball as it was.
  EXPECT_EQ(FindBodyInSpec(ball)->GetDimension(), 3);
}

/// A spline may reach beyond its edge; whoever edits it sees the edge alone.
TEST_F(Conversion, WhatReachesBeyondItsEdgeIsCutBack) {
  const VEXMathPoint poles[] = {{0, 0, 0}, {5, 9, 0}, {10, 0, 0}};
  VEXNurbsCurve* whole = hand.Factory()->CreateNurbsCurve(VEXKnotVector(2), 0, VEXMathSetOfPoints(3, poles), nullptr);
  // With these poles x is 2t(1-t)*5 + t*t*10, which is 10t. The edge begins at t = 0.2, so cutting
  // the curve back moves its first pole from x = 0 to x = 2.
  const VEXCrvLimits seen(whole->CreateParam(0.2), whole->CreateParam(1));
  whole->SetExtrapolated(0, seen);
  VEXCurve* given = whole;
  short along = 1;
  VEXTopWire wire(hand.Factory(), nullptr, 1, &given, &seen, &along);
  wire.Run();
  const VEXISpecObject_var feature = hand.Add(wire.GetResult());
  // Fetches body, edge and curve afresh at each call, since a conversion, an undo or a redo may
  // have exchanged them.
  const auto start = [&] { // of the curve below the edge
    VEXMathGridOfPoints net;
    VEXKyCPServices::DecodeGeometryGrid(GetFirstCurve(All<VEXEdge>(FindBodyInSpec(feature))[0]), net);
    return net(0, 0).x;
  };
  EXPECT_NEAR(start(), 0, 1e-6);
  Select({feature});
  Convert();
  EXPECT_NEAR(start(), 2, 1e-6);
  // The feature is changed in place: there is neither a second one nor a new selection.
  EXPECT_EQ(CountFeatures(), 1);
  EXPECT_EQ(Selected().size(), 1u);
  hand.Undo();
  EXPECT_NEAR(start(), 0, 1e-6);
  hand.Redo();
  EXPECT_NEAR(start(), 2, 1e-6);
}

TEST_F(Conversion, ItRunsByItselfWhereTheCommandWantsThat) {
  Select({Pipe()});
  // The pipe would open the panel otherwise; with Unasked it is approximated at once and without a
  // message.
  Convert(VEXKyBaseStateCommand::In3D | VEXKyBaseStateCommand::Unasked);
  EXPECT_EQ(command->GetCurrentState()->GetName(), "Main");
  EXPECT_EQ(CountFeatures(), 2);
  EXPECT_TRUE(IsSpline(Selected()[0]));
  EXPECT_THAT(hand.Messages(), IsEmpty());
}

/// Another element is picked: what was made of the former one goes, and lines are none that can be edited.
TEST_F(Conversion, ANewSelectionEndsWhatWasMadeOfTheFormerOne) {
  const VEXISpecObject_var line = Line(0), spline = hand.AddCurve({{0, 5, 0}, {5, 9, 0}, {10, 5, 0}});
  Select({line});
  Convert();
  // Line, spline and the copy made of the line.
  ASSERT_EQ(CountFeatures(), 3);
  VEXPathElementAgent picked("Several", nullptr, 0);
  const auto values = VEXSO_var::Take(new VEXSO);
  for (const VEXISpecObject_var& feature : {line, spline})
    values->AddElement(VEXPathElement_var::Take(BuildPathFromSpec(feature)));
  picked.SetListOfValues(values);
  command->ManageSelection(&picked);
  // Of the two that are picked only the spline is taken, and the count below shows that the copy
  // of the line has gone.
  EXPECT_THAT(Selected(), ElementsAre(spline));
  EXPECT_EQ(CountFeatures(), 2);
}
