/*
 * Checks how handles and manipulators answer to mouse gestures, in the view of the part and in a
 * 2D view inside a panel. The fixture puts a handle at the origin of the part, the driver drags
 * it, and the handle reports to the witness, whose record or callback the tests read. A test
 * places the part first and then calls Show, which takes over the placement and resets the scale.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "../modeler/topology/Bodies.h"
#include "VEX2DManipulator.h"
#include "VEX2DPolygonRep.h"
#include "VEX3DPointRep.h"
#include "VEX3DVisuHandle.h"
#include "VEXCompanion.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXNavigation2DViewer.h"
#include "VEXWitness.h"

namespace {

const VEXMathTransformation turnedAndShifted(VEXMathOIJK, VEXMathAxis({100, 0, 0}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1}));

class HandlingTest : public testing::Test {
protected:
  // Runs before the members are destroyed, so the driver is still there. A test may have taken the
  // handle out already, so the removal can come a second time.
  ~HandlingTest() override {
    const VEXEventScope event;
    driver.Editor()->GetISO()->RemoveElement(handle);
    handle->RequestDelayedDestruction();
  }
  // Puts picture and position of the handle at the origin of the part as it is placed now, so it
  // has to come after Place. It leaves one pixel per unit; a test that wants another scale sets it
  // afterwards.
  void Show() {
    const VEXMathTransformation& shown = driver.Editor()->GetModelTransformation();
    handle->GetRep()->SetMatrix(VEX4x4Matrix(shown));
    handle->SetPosition(shown * VEXMathOIJK);
    driver.Editor()->GetISO()->AddElement(handle);
    driver.Scale(1);
  }
  // Takes the position back through the placement, so that the expected values are the same
  // wherever the part is shown.
  VEXMathPoint InPart() {
    return driver.Editor()->GetModelTransformation().GetInverse() * handle->GetPosition().GetOrigin();
  }
  // Reading the witness empties it, so only events since the last reading are counted.
  long Count(const char* event) {
    const std::vector<std::string> heard = witness.Heard();
    return std::count(heard.begin(), heard.end(), std::string("handle ") + event);
  }

  VEXDriver driver;
  VEXWitness witness;
  // Takes the address of the witness, which therefore has to be declared before it.
  VEX3DVisuHandle* handle =
      new VEX3DVisuHandle(&witness, "handle", 1, 1, 1, new VEX3DPointRep({}), VEXManipulationGeometry::InPlane);
};

} // namespace

TEST_F(HandlingTest, AFreeHandleGoesWhereItIsDragged) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), turnedAndShifted})
    for (const int moves : {1, 20}) {
      driver.Place(placement);
      driver.Centre({});
      Show();
      driver.Drag({0, 0, 0}, {10, 5, 0}, VEXNoKey, moves);
      EXPECT_LT(InPart().DistanceTo({10, 5, 0}), 1e-3);
      // Show adds the handle again in the next round.
      driver.Editor()->GetISO()->RemoveElement(handle);
    }
}

TEST_F(HandlingTest, AClickManipulatesNothing) {
  Show();
  driver.Click({0, 0, 0});
  EXPECT_EQ(Count("VEXManipulate"), 0);
  driver.Drag({0, 0, 0}, {40, 0, 0});
  EXPECT_EQ(Count("VEXManipulate"), 4);
}

TEST_F(HandlingTest, WhileAPointIsDraggedWhatLiesUnderItIsKnown) {
  const bodies::File file(bodies::Plate(1, 1));
  driver.Open(file.name);
  driver.Centre({});
  Show();
  std::vector<VEXPathElement_var> firsts;
  // Other events of the handle are passed over. The assertion inside ends only this callback, not
  // the test, so the number of paths is checked again below.
  witness.Then([&](VEXCommand* sender, VEXNotification* event) {
    if (!event->IsAKindOf(VEXManipulate::ClassName()))
      return;
    const auto under = VEXGetCompanion<VEXSO>(sender, event, VEXManipulator::PickAllUnder);
    ASSERT_TRUE(under);
    firsts.emplace_back(under->GetElement(1));
  });
  // After Show, which sets the scale to 1. At 0.1 units per pixel the 0.28 units of the drag are
  // 2.8 pixels.
  driver.Scale(0.1);
  driver.Drag({0, 0, 5}, {0, 0.28, 5}); // 2.8 pixels: the corner is still under the mouse
  ASSERT_GE(firsts.size(), 2u);
  EXPECT_TRUE(VEXVar<VEXVertex>(firsts[0]));
  // Compares the paths themselves and not the two handles to them.
  EXPECT_TRUE(*firsts[0] == *firsts[1]);
}

TEST_F(HandlingTest, AViewOfAPanelIsPointedAtByItsPixels) {
  auto* panel = new VEXDlgWindow(nullptr, "Panel");
  auto* view = new VEXNavigation2DViewer(panel, "View", 0, 200, 100);
  // Shows 200 by 100 units on 200 by 100 pixels, so units and pixels agree until the view is
  // panned or zoomed.
  view->ReframeOn(0, 200, 0, 100);
  const float corners[] = {40, 40, 60, 40, 60, 60, 40, 60};
  auto* square = new VEX2DPolygonRep(corners, 4, 1);
  view->AddRep(square);
  new VEX2DManipulator(&witness, "square", square, 2, 0);
  driver.Click({50, 50}); // in the view of the part
  // Directs the gestures that follow to this view. The click before it went to the view of the
  // part, and the witness heard nothing of it.
  driver.In(view);
  driver.Click({50, 50});
  EXPECT_EQ(witness.Heard(), (std::vector<std::string>{"square VEXPreactivate", "square VEXActivate"}));
  // The order matters: the left edge goes from 40 to 90 and then, zoomed about the middle at 100,
  // to 80. Zoomed first, it would go to -20 and end at 30.
  driver.Pan(50, 0);
  driver.Zoom(2);
  EXPECT_EQ(view->GetDrawnItems().at(0).pixels[0].x, 80); // 40 units from the left, then 10 left of the middle, twice
  // A point of the part has no place in a 2D view, and pixel 201 lies outside a view 200 wide.
  EXPECT_THROW(driver.Click({0, 0, 0}), std::runtime_error);
  EXPECT_THROW(driver.Click({201, 50}), std::runtime_error);
  const VEXEventScope event;
  square->Destroy();
  panel->RequestDelayedDestruction();
  // No pointer to the manipulator was kept; it is the last command made under the witness, after
  // the handle of the fixture.
  witness.GetCommandList().back()->RequestDelayedDestruction();
}
