/*
 * Checks that a click on a surface makes a line that runs across it, along a border and through
 * the spot clicked. The command Drawing has a single state that leads back to itself, so one
 * command can take several clicks, and it keeps the last line for the tests to look at. Scene
 * supplies a sheet, sets the view to a known scale and centre, and starts that command. The tests
 * follow the line from its preview under the mouse to the finished feature, its undo and a second
 * pick of it.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <gp_Pln.hxx>

#include "LifeCycleObject.h"
#include "SupportedCurves.h"
#include "VEXDialogState.h"
#include "VEXElementAndSupportSelAgent.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIDescendants.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXMathBox.h"
#include "VEXRep.h"
#include "VEXStateCommand.h"

namespace {

class Drawing : public VEXStateCommand {
public:
  Drawing()
      : VEXStateCommand("Drawing"),
        agent(new VEXElementAndSupportSelAgent("Line", VEXCurveOnSurfaces, 1, 0x100000, 0x820000, 0)) {
    agent->SetIsoparametricCurveCreationMode(1);
  }
  void BuildGraph() override {
    VEXDialogState* state = GetInitialState("Line");
    state->AddDialogAgent(agent);
    AddTransition(state, state, IsOutputSetCondition(agent), Action(&Drawing::Take));
  }
  int Take(void*) {
    line = VEXISpecObject_var(agent->GetValue());
    // Clears the agent's output after the line has been kept, so that the next click can fire the
    // same transition again.
    agent->InitializeAcquisition();
    return 1;
  }
  VEXElementAndSupportSelAgent* agent;
  VEXISpecObject_var line;
};

struct Scene : SupportedCurves {
  explicit Scene(const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    hand.Scale(1);
    hand.Centre({50, 50, 0});
    hand.Start(command = new Drawing);
  }
  // Colour 240 is what tells the previewed line from the other items drawn.
  int CountPreviewed() const {
    int count = 0;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      count += item.attributes.GetColor() == 240;
    return count;
  }
  // As a member with an initializer the sheet is made before the constructor's body runs, so it is
  // there before the part is placed and the command starts.
  VEXISpecObject_var sheet = AddSheet(0, 0, 100);
  Drawing* command;
};

} // namespace

TEST(IsoparametricPickTest, ALineRunsThroughTheClickAlongTheNearestBorder) {
  const VEXMathTransformation moved = VEXMathTransformation(VEXMathVector(40, 30, 20)) *
                                      VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathDirection(1, 0, 0)), 30);
  const struct {
    // The click at (60, 10) is 10 from the border y = 0, its nearest, so the line runs at y = 10.
    // The one at (91, 40) is 9 from x = 100, so its line runs at x = 91.
    VEXMathPoint click, from, to;
  } cases[] = {{{60, 10, 0}, {0, 10, 0}, {100, 10, 0}}, {{91, 40, 0}, {91, 0, 0}, {91, 100, 0}}};
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), moved})
    for (const auto& c : cases) {
      Scene scene(placement);
      scene.hand.Click(c.click);
      const VEXBody* body = FindBodyInSpec(scene.command->line);
      ASSERT_TRUE(body && !(scene.command->line == scene.sheet));
      VEXMathBox box;
      body->GetBoundingBox(box);
      // The line is parallel to an axis of the part, so the two corners of its box are its ends.
      // They are the same for both placements, since the body is measured in the part.
      EXPECT_LT(box.GetLow().DistanceTo(c.from), 0.1);
      EXPECT_LT(box.GetHigh().DistanceTo(c.to), 0.1);
      EXPECT_TRUE(VEXI3DGeoVisu_var(scene.command->line)->GetRep()->IsHighlighted()) << "it has been picked";
    }
}

TEST(IsoparametricPickTest, TheLineIsSeenBeforeItIsMadeAndNothingIsLeft) {
  Scene scene;
  const int objects = scene.hand.Factory()->GetNumberOfObjects();
  scene.hand.Move({60, 11, 0});
  scene.hand.Move({60, 10, 0});
  EXPECT_GT(scene.CountPreviewed(), 0);
  // A preview is drawn without adding an object to the factory.
  EXPECT_EQ(scene.hand.Factory()->GetNumberOfObjects(), objects);
  scene.hand.Move({-50, -50, 0});
  EXPECT_EQ(scene.CountPreviewed(), 0);
  scene.hand.Move({60, 10, 0});
  scene.hand.Escape();
  EXPECT_EQ(scene.CountPreviewed(), 0);
  EXPECT_EQ(scene.hand.Factory()->GetNumberOfObjects(), objects);
  EXPECT_TRUE(scene.hand.Editor()->GetISO()->GetElements().empty());
}

TEST(IsoparametricPickTest, OneUndoTakesBackAllThatAClickHasMade) {
  Scene scene;
  const VEXIDescendants_var tree(scene.hand.Document()->GetPart());
  const int before = tree->GetNumberOfChildren();
  scene.hand.Click({60, 10, 0});
  // Without this the check after the undo would also pass if the click had made nothing.
  EXPECT_GT(tree->GetNumberOfChildren(), before);
  scene.hand.Undo();
  EXPECT_EQ(tree->GetNumberOfChildren(), before);
}

TEST(IsoparametricPickTest, ALineClickedAgainIsTakenItself) {
  Scene scene;
  scene.hand.Click({60, 10, 0});
  const VEXISpecObject_var line = scene.command->line;
  scene.hand.Click({60, 10, 0});
  EXPECT_TRUE(line && scene.command->line == line);
}

TEST(IsoparametricPickTest, WhereNoLineRunsNothingIsTaken) {
  Scene scene;
  scene.hand.Click({101, 101, 0}); // beside a corner
  EXPECT_FALSE(scene.command->line);
}

TEST(IsoparametricPickTest, OfJoinedFacesThePickedOneGetsTheLineThatWasSeen) {
  Scene scene;
  // The sheet covers the same area as the plate built next, so it has to go for the clicks to meet
  // the plate.
  LifeCycleObject_var(scene.sheet)->remove();
  BRepBuilderAPI_Sewing plate;
  // Two faces of 50 by 100 that meet at x = 50.
  for (const double x : {0, 50})
    plate.Add(BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), x, x + 50, 0, 100).Shape());
  plate.Perform();
  scene.hand.Add(VEXBodyOf(scene.hand.Factory(), plate.SewedShape()));
  scene.hand.Move({70, 80, 0});
  scene.hand.Move({70, 90, 0});
  // With no previewed pixel at all these values stay as they are, and both checks below fail.
  double low = 1e9, high = 0;
  for (const VEXDrawnItem& item : scene.hand.View()->GetCore()->GetDrawnItems())
    for (const VEXMathPoint& pixel : item.attributes.GetColor() == 240 ? item.pixels : VEXSharedRow<VEXMathPoint>()) {
      low = std::min(low, pixel.x);
      high = std::max(high, pixel.x);
    }
  // One unit is one pixel here and the view's centre, x = 50, lies at pixel 400, so x = 100 lies
  // at 450. A line across both faces would begin at 350.
  EXPECT_NEAR(low, 400, 1); // x = 50
  EXPECT_NEAR(high, 450, 1);
  scene.hand.Click({70, 90, 0});
  ASSERT_TRUE(scene.command->line);
  VEXMathBox box;
  FindBodyInSpec(scene.command->line)->GetBoundingBox(box);
  EXPECT_LT(box.GetLow().DistanceTo({50, 90, 0}), 0.1);
  EXPECT_LT(box.GetHigh().DistanceTo({100, 90, 0}), 0.1);
}
