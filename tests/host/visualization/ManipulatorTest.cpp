/*
 * Drives manipulators and indicators with a mouse, in a 3D scene and in a flat view, and compares
 * the events that their father hears, in order. The father's callback also steps in during
 * delivery: it moves the manipulator, makes another one active, throws, asks the sender for
 * objects or fills a menu. Together the tests fix who receives a press and the moves after it, and
 * that a begun manipulation is ended.
 */
#include "Hand.h"
#include "VEX2DIndicator.h"
#include "VEX2DManipulator.h"
#include "VEX2DPolygonRep.h"
#include "VEX3DIndicator.h"
#include "VEX3DManipulator.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXIndicationSegment.h"
#include "VEXNavigation2DViewer.h"

namespace {

constexpr auto NoWay = VEXManipulationGeometry::NoManipulation, PlaneWay = VEXManipulationGeometry::InPlane;

using ManipulatorTest = Handled;

/// One unit a pixel, 0 on the first.
class FlatTest : public testing::Test {
protected:
  // The range ends one below the number of pixels, so that pixel 0 is unit 0 and pixel 199 is unit
  // 199.
  FlatTest() { view.ReframeOn(0, 199, 0, 99); }
  ~FlatTest() override {
    const VEXEventScope event;
    square->Destroy();
    for (VEXCommand* child : std::vector(father.GetCommandList()))
      child->RequestDelayedDestruction();
  }
  const float corners[8] = {40, 40, 60, 40, 60, 60, 40, 60};
  VEXNavigation2DViewer view{nullptr, "view", 0, 200, 100};
  VEX2DPolygonRep* square = new VEX2DPolygonRep(corners, 4, 1);
  Father father;
  Mouse mouse{view};
};

} // namespace

TEST_F(ManipulatorTest, ItStandsWhereTheHandHasLedItFromItsStart) {
  auto* manipulator = new VEX3DManipulator(&father, "ball", Show(new VEX3DPointRep({})), PlaneWay, NoWay);
  std::vector<double> read;
  father.look = [&](VEXVueNotification& event, VEXCommand&) {
    if (!event.IsAKindOf(VEXManipulate::ClassName()))
      return;
    read.push_back(manipulator->GetPosition().GetOrigin().x);
    // Putting the manipulator back does not change the drag: the second move still reads 8, the
    // whole way of 32 pixels from the start, and not 4.
    manipulator->SetPosition(VEXMathOIJK);
  };
  mouse.Drag(400, 300, 432, 300, 2);
  ASSERT_EQ(read.size(), 2u);
  EXPECT_NEAR(read[0], 4, 1e-4);
  EXPECT_NEAR(read[1], 8, 1e-4);
}

TEST_F(ManipulatorTest, TheBackgroundIsTheIndicators) {
  auto* behind = new VEX3DIndicator(&father, "ground", viewer.GetMain3DViewpoint());
  auto* before = new VEX3DIndicator(&father, "front", viewer.GetMain3DViewpoint());
  new VEXManipulator(&father, "point", Show(new VEX3DPointRep({})));
  // With 0 the indicator gets the pointer where nothing else is hit, so the point still comes
  // first; with 1, further down, it comes before the point.
  viewer.SetIndicator(behind, 0);
  mouse.Move(400, 300);
  // An indicator reports Manipulate for a move of a single pixel.
  mouse.Drag(10, 10, 11, 10);
  EXPECT_EQ(father.Heard(), (Texts{"point Preactivate", "point EndPreactivate", "ground Preactivate", "ground Activate",
                                   "ground BeginManipulate", "ground Manipulate", "ground EndManipulate"}));
  viewer.SetIndicator(before, 1);
  mouse.Move(400, 300);
  EXPECT_EQ(father.Heard(), (Texts{"ground EndPreactivate", "front Preactivate", "front Move"}));
  int mode = 0;
  EXPECT_EQ(viewer.GetIndicator(mode), before);
  EXPECT_EQ(mode, 1);
  {
    const VEXEventScope event;
    // Ending the indicator must also take it out of the viewer, so that the next move reaches the
    // point again.
    before->RequestDelayedDestruction();
  }
  mouse.Move(400, 301);
  EXPECT_EQ(father.Heard(), Texts{"point Preactivate"});
}

TEST_F(ManipulatorTest, MadeActiveDuringAPressItTakesTheDragOver) {
  auto* indicator = new VEX3DIndicator(&father, "front", viewer.GetMain3DViewpoint());
  // It has no rep and cannot be hit, so it can get the drag just by being made active.
  auto* far = new VEX3DManipulator(&father, "far", nullptr, PlaneWay, NoWay);
  far->SetPosition({{50, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}});
  viewer.SetIndicator(indicator, 1);
  father.look = [&](VEXVueNotification& event, VEXCommand& sender) {
    // The switch happens while the indicator's begin is being delivered. From there on the moves
    // go to the other manipulator, and the indicator hears nothing more until its own end, which
    // comes last.
    if (&sender == indicator && event.IsAKindOf(VEXBeginManipulate::ClassName()))
      viewer.SetManipulatorToActive(far);
    if (&sender == indicator && event.IsAKindOf(VEXEndManipulate::ClassName()))
      viewer.RemoveManipulatorToActive(far);
  };
  mouse.Drag(10, 10, 50, 10);
  EXPECT_EQ(father.Heard(),
            (Texts{"front Preactivate", "front Move", "front Activate", "front BeginManipulate", "far BeginManipulate",
                   "far Manipulate", "far EndManipulate", "front EndManipulate"}));
  // It started at 50 and the mouse went 40 pixels, which is 10 mm.
  EXPECT_NEAR(far->GetPosition().GetOrigin().x, 60, 1e-3);
}

TEST_F(ManipulatorTest, ADragOfWhichTheEndFailsIsOverForAll) {
  auto* indicator = new VEX3DIndicator(&father, "front", viewer.GetMain3DViewpoint());
  auto* far = new VEX3DManipulator(&father, "far", nullptr, PlaneWay, NoWay);
  viewer.SetIndicator(indicator, 1);
  bool fails = true;
  father.look = [&](VEXVueNotification& event, VEXCommand& sender) {
    if (&sender == indicator && event.IsAKindOf(VEXBeginManipulate::ClassName()))
      viewer.SetManipulatorToActive(far);
    if (&sender == indicator && event.IsAKindOf(VEXEndManipulate::ClassName()))
      viewer.RemoveManipulatorToActive(far);
    // The flag is tested last, so it is used up by the first end of this manipulator and by no
    // other event. The second drag then runs without a failure.
    if (&sender == far && event.IsAKindOf(VEXEndManipulate::ClassName()) && std::exchange(fails, false))
      throw std::runtime_error("It fails.");
  };
  // The exception has to come out of the mouse call, and yet the indicator must still hear its
  // end.
  EXPECT_THROW(mouse.Drag(10, 10, 50, 10), std::runtime_error);
  EXPECT_EQ(father.Heard().back(), "front EndManipulate");
  // A whole new drag with the usual events shows that no state of the failed one is left. It
  // begins with Move because the indicator is still hovered.
  mouse.Drag(10, 10, 50, 10, 2);
  EXPECT_EQ(father.Heard(), (Texts{"front Move", "front Activate", "front BeginManipulate", "far BeginManipulate",
                                   "far Manipulate", "far Manipulate", "far EndManipulate", "front EndManipulate"}));
}

TEST_F(ManipulatorTest, TheSenderAnswersForWhatGoesWithAnEvent) {
  auto* point = new VEX3DManipulator(&father, "point", Show(new VEX3DPointRep({1, 0, 0})), PlaneWay, NoWay);
  Camera().SetProjectionType(VEXConicProjection);
  VEXIndicationSegment_var line;
  VEXVar<VEXMouseEvent> pointer;
  int asked = 0;
  father.look = [&](VEXVueNotification& event, VEXCommand& sender) {
    // Take() receives the object that SendObject() hands out, and the results outlive the event in
    // the variables outside.
    const auto ask = [&](const char* name) { return VEXBaseUnknown_var::Take(sender.SendObject(name, &event)); };
    line = VEXIndicationSegment_var(ask(VEXIndicationSegment::ClassName()));
    pointer = VEXVar<VEXMouseEvent>(ask(VEXMouseEvent::ClassName()));
    EXPECT_FALSE(ask(VEXTransformationNotification::ClassName()));
    const bool dragged = std::string(event.IsA()).find("Manipulate") != std::string::npos;
    // Events of the hover and the press know the path to what was hit, those of the manipulation
    // do not.
    EXPECT_EQ(event.GetPath() != nullptr, !dragged); // nothing but the point itself
    ++asked;
  };
  mouse.Drag(404, 300, 424, 300);
  // Preactivate, Activate, BeginManipulate, Manipulate and EndManipulate.
  EXPECT_EQ(asked, 5);
  ASSERT_TRUE(line && pointer);
  EXPECT_EQ(pointer->GetPosition().x, 424);
  EXPECT_NEAR(line->GetFirstPoint().z, 900, 1e-3);
  // Halfway along, the line passes the plane of the point: pixel 424 is (424 - 400) / 4 = 6 mm.
  EXPECT_NEAR(line->GetLine().EvalPoint(0.5).x, 6, 1e-3);
  // Without an event there is no pointer to answer with.
  EXPECT_FALSE(VEXBaseUnknown_var::Take(point->SendObject(VEXMouseEvent::ClassName(), nullptr)));
}

TEST_F(FlatTest, AClickedSquareIsNotManipulated) {
  auto* manipulator = new VEX2DManipulator(&father, "manip", nullptr, 2, 0);
  view.AddRep(square);
  mouse.Click(50, 50);
  EXPECT_EQ(father.Heard(), Texts{}); // it has no rep yet
  manipulator->AddRepToManipulate(square);
  manipulator->SetPosition({{5, 5}, {1, 0}, {0, 1}});
  mouse.Click(50, 51);
  // Unlike a 3D manipulator, this one does not begin a manipulation for a click alone.
  EXPECT_EQ(father.Heard(), (Texts{"manip Preactivate", "manip Activate"}));
  mouse.Act(VEXMouseSecondPress, 50, 51);
  mouse.Act(VEXMouseRelease, 50, 51);
  EXPECT_EQ(father.Heard(), (Texts{"manip Edit", "manip EndEdit"}));
  mouse.Drag(50, 50, 70, 40, 2);
  EXPECT_EQ(father.Heard(), (Texts{"manip Move", "manip Activate", "manip BeginManipulate", "manip Manipulate",
                                   "manip Manipulate", "manip EndManipulate"}));
  // The drag goes 20 pixels right and 10 up, which is added to the position (5, 5) set above.
  EXPECT_EQ(manipulator->GetPosition().GetOrigin(), VEXMathPoint2D(25, 15)); // upwards for y
}

TEST_F(FlatTest, TheMenuIsFilledByWhoHearsOfIt) {
  new VEX2DManipulator(&father, "manip", square, 2, 0);
  view.AddRep(square);
  father.look = [&](VEXVueNotification& event, VEXCommand&) {
    // The menu is filled while its event is delivered, and what is in it afterwards decides
    // whether it opens.
    if (const auto* context = dynamic_cast<VEXContext*>(&event))
      new VEXDlgPushItem(context->GetContextualMenu(), "item");
  };
  for (int times = 0; times < 2; ++times) {
    mouse.Act(VEXMouseRightPress, 50, 50);
    EXPECT_EQ(father.Heard(), (Texts{"manip Preactivate", "manip Context"}));
    VEXDlgContextualMenu* menu = VEXDlgContextualMenu::GetOpened();
    ASSERT_TRUE(menu);
    EXPECT_EQ(menu->GetItems().size(), 1u); // a new menu each time
    // Choosing an item ends the context and also the hover, since the second round starts with
    // Preactivate again.
    EXPECT_TRUE(menu->UserChoose(menu->GetItems()[0]));
    EXPECT_EQ(father.Heard(), Texts{"manip EndContext"});
  }
  // With no item there is nothing to choose, so EndContext follows at once.
  father.look = nullptr;
  mouse.Act(VEXMouseRightPress, 50, 50);
  EXPECT_EQ(father.Heard(), (Texts{"manip Preactivate", "manip Context", "manip EndContext"})); // nobody fills it
}

TEST_F(FlatTest, AnIndicatorKnowsThePointerInModelUnits) {
  auto* indicator = new VEX2DIndicator(&father, "front", view.GetMain2DViewpoint(), 1, 1);
  view.SetIndicator(indicator, 1);
  std::vector<double> across;
  father.look = [&](VEXVueNotification&, VEXCommand&) { across.push_back(indicator->GetIndication().x); };
  mouse.Drag(20, 30, 21, 30);
  // Preactivate, Move, Activate and BeginManipulate come at pixel 20, Manipulate and EndManipulate
  // at 21. At one unit a pixel these are exact model values.
  EXPECT_EQ(across, (std::vector<double>{20, 20, 20, 20, 21, 21}));
}
