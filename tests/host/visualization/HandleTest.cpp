/*
 * Moves a mouse over handles in a 3D view and checks what their father hears and where the handles
 * end up. A test adds handles, lets the mouse click or drag, and compares the texts that the
 * father has collected; reading them with Heard() also empties the list, so a comparison covers
 * what came since the last one. Through the father's look callback a test can act while a
 * notification is being delivered. Distances follow from the scale: a drag of 40 pixels is 10 mm,
 * and up on the screen is +Y in the default view.
 */
#include <random>

#include "Hand.h"
#include "VEX3DIndicator.h"
#include "VEX3DVisuHandle.h"
#include "VEXCallbackManager.h"
#include "VEXDlgWindow.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXModelNotifications.h"
#include "VEXNavigation3DViewer.h"
#include "VEXVisManager.h"

namespace {

using Style = VEXManipulationGeometry::ManipulationStyle;
constexpr Style None = Style::NoManipulation, Direction = Style::AlongDirection, Plane = Style::InPlane;

/// Seen along -Z: the origin is at pixel (400, 300), four pixels are 1 mm.
class HandleTest : public Handled {
protected:
  // Puts the rep into the viewer just for a child of the father. A handle added to another handle
  // is shown through that one's rep, so adding it here too would be a second way to the same rep.
  VEX3DVisuHandle* Add(VEXCommand* to, const char* name, Style style, const VEXMathPointf& at = {}) {
    auto* handle = new VEX3DVisuHandle(to, name, 1, 1, 1, new VEX3DPointRep(at), style);
    if (to == &father)
      viewer.AddRep(handle->GetRep());
    return handle;
  }
  static VEXMathAxis At(double x, double y = 0, double z = 0) { return {{x, y, z}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}; }
  static double X(const VEXCommand& handle) {
    return static_cast<const VEX3DVisuHandle&>(handle).GetPosition().GetOrigin().x;
  }
};

} // namespace

TEST_F(HandleTest, AClickAndADragAreToldInOrder) {
  Add(&father, "moves", Plane);
  Add(&father, "stays", None, {25, 0, 0});
  // A click is a move, a press and a release. With a style it also begins and ends a manipulation,
  // without one it ends as EndActivate.
  mouse.Click(400, 300);
  EXPECT_EQ(father.Heard(),
            (Texts{"moves Preactivate", "moves Activate", "moves BeginManipulate", "moves EndManipulate"}));
  // The second handle is at 25 mm, which is 400 + 4 * 25 = pixel 500.
  mouse.Click(500, 300);
  EXPECT_EQ(father.Heard(),
            (Texts{"moves EndPreactivate", "stays Preactivate", "stays Activate", "stays EndActivate"}));
  mouse.Move(501, 300);
  mouse.Move(600, 300);
  EXPECT_EQ(father.Heard(), (Texts{"stays Move", "stays EndPreactivate"}));
  mouse.Drag(400, 300, 401.5, 300); // no more than a click may move
  // The drag of 1.5 pixels gives as many events as a click: Preactivate, Activate, BeginManipulate
  // and EndManipulate, with no Manipulate between them.
  EXPECT_EQ(father.Heard().size(), 4u);
  // The handle is still hovered from before, so this starts with Move and not with Preactivate.
  // Four moves give four Manipulate, and the handle ends at 10 mm, pixel 440, where the next click
  // looks for it.
  mouse.Drag(400, 300, 440, 300, 4);
  EXPECT_EQ(father.Heard(), (Texts{"moves Move", "moves Activate", "moves BeginManipulate", "moves Manipulate",
                                   "moves Manipulate", "moves Manipulate", "moves Manipulate", "moves EndManipulate"}));
  mouse.Click(440, 300);
  father.Heard();
  mouse.Act(VEXMouseSecondPress, 440, 300);
  mouse.Act(VEXMouseRelease, 440, 300);
  EXPECT_EQ(father.Heard(), (Texts{"moves Edit", "moves EndEdit"}));
}

TEST_F(HandleTest, ItGoesOnFromWhereItsOwnerPutIt) {
  VEX3DVisuHandle* handle = Add(&father, "handle", Plane);
  std::vector<double> read;
  father.look = [&](VEXVueNotification& event, VEXCommand& sender) {
    if (!event.IsAKindOf(VEXManipulate::ClassName()))
      return;
    read.push_back(X(sender));
    // Halving the position during the drag shows what the next move builds on. The first move
    // leads to 4, which becomes 2; the second adds 4 to that and reads 6, which becomes 3. Counted
    // from the start of the drag it would read 8.
    handle->SetPosition(At(read.back() / 2));
  };
  mouse.Drag(400, 300, 432, 300, 2); // twice by 4
  ASSERT_EQ(read.size(), 2u);
  EXPECT_NEAR(read[0], 4, 1e-4);
  EXPECT_NEAR(read[1], 6, 1e-4);
  EXPECT_NEAR(X(*handle), 3, 1e-4);
}

TEST_F(HandleTest, ADragMovesByStyleAlsoInPerspective) {
  const struct {
    const char* name;
    Style style;
    VEXMathPoint to;
  } cases[] = {{"along", Direction, {10, 0, 0}}, {"in", Plane, {10, 5, 0}}};
  for (const VEXProjectionType type : {VEXParallelProjection, VEXConicProjection})
    for (const auto& [name, style, to] : cases)
      for (const int moves : {1, 20}) {
        // The camera is set anew in each pass. With a stretch of 2 the 20 pixels to the right are
        // 2 * 5 = 10 mm, while the 20 pixels up stay 5 mm. One move or twenty must give the same
        // end, so no error may add up on the way.
        Camera().SetProjectionType(type);
        Camera().SetStretchRatio(2);
        VEX3DVisuHandle* handle = Add(&father, name, style);
        handle->SetTranslationDirection({1, 0, 0});
        mouse.Drag(400, 300, 420, 280, moves); // 10 to the right in the stretched view, 5 up
        EXPECT_LT(handle->GetPosition().GetOrigin().DistanceTo(to), 1e-3) << name;
        // The handle is gone when this scope closes at the end of the pass; otherwise the next one
        // would share its place with it.
        const VEXEventScope event;
        handle->RequestDelayedDestruction();
      }
}

TEST_F(HandleTest, ItWaitsForAHandThatHasPassedTheEndOfItsLine) {
  Camera().SetProjectionType(VEXConicProjection);
  // The camera looks along +Y and slightly down, so the handle's line runs away from the viewer
  // towards a horizon. A pointer high enough above that aims at no point of the line in front of
  // the camera.
  Camera().SetDirections({0, 1, -0.3f}, {0, 0, 1});
  VEX3DVisuHandle* handle = Add(&father, "handle", Direction);
  handle->SetTranslationDirection({0, 1, 0});
  // Three moves of 600 pixels upwards, the last far outside the window. The handle must be found
  // at its start and not at some huge or mirrored distance.
  mouse.Drag(400, 300, 400, -1500, 3);
  EXPECT_LT(handle->GetPosition().GetOrigin().DistanceTo({0, 0, 0}), 1e-3);
}

TEST_F(HandleTest, AHandleTurnsAboutALineAndAPoint) {
  for (const Style style : {Style::AboutLine, Style::AboutPoint}) {
    VEX3DVisuHandle* handle = Add(&father, "handle", style);
    handle->SetPosition(At(10));
    handle->SetRotationLine({{}, VEXMathDirection(0, 0, 1)});
    // From 10 mm right of the centre to 10 mm above it is a quarter turn about Z. It takes (10, 0,
    // 0) to (0, 10, 0) and the first direction from X to Y, for both styles.
    mouse.Drag(440, 300, 400, 260);
    const VEXMathAxis axis = handle->GetPosition();
    EXPECT_LT(axis.GetOrigin().DistanceTo({0, 10, 0}), 1e-3) << style;
    EXPECT_NEAR(axis.GetFirstDirection().y, 1, 1e-4) << style;
    const VEXEventScope event;
    handle->RequestDelayedDestruction();
  }
}

TEST_F(HandleTest, AChainIsOneTargetThatTheTopmostMoves) {
  VEX3DVisuHandle* main = Add(&father, "main", Plane);
  VEX3DVisuHandle* arrow = Add(main, "arrow", Direction, {10, 0, 0});
  VEX3DVisuHandle* mark = Add(main, "mark", None, {0, 10, 0});
  arrow->SetTranslationDirection({1, 0, 0});
  mouse.Move(400, 300);
  EXPECT_EQ(main->GetActiveChild(), nullptr);
  // Going from the main handle to its child is a Move within one target, not an EndPreactivate and
  // a new Preactivate. Which part is meant is told by GetActiveChild().
  mouse.Move(440, 300);
  EXPECT_EQ(main->GetActiveChild(), arrow);
  EXPECT_EQ(father.Heard(), (Texts{"main Preactivate", "main Move"}));
  // The pointer goes 5 mm right and 5 mm up, but the arrow lets through just the part along X.
  mouse.Drag(440, 300, 460, 280);
  EXPECT_LT(main->GetPosition().GetOrigin().DistanceTo({5, 0, 0}), 1e-3); // by the arrow's style
  // The chain has moved by 5 mm, so the mark at (0, 10) is now seen at pixel (420, 260). Its drag
  // adds (5, 5) to (5, 0).
  mouse.Drag(420, 260, 440, 240);                                         // the mark has none: by that of the main one
  EXPECT_EQ(main->GetActiveChild(), mark);
  EXPECT_LT(main->GetPosition().GetOrigin().DistanceTo({10, 5, 0}), 1e-3);
  for (const std::string& heard : father.Heard())
    EXPECT_EQ(heard.substr(0, 5), "main ");
  // The arrow's own 10 mm and the chain's 10 mm make 20 mm, pixel 480.
  EXPECT_EQ(viewer.GetDrawnItems().at(1).pixels[0].x, 480); // the arrow has moved along
}

TEST_F(HandleTest, TakenOutOfItsChainItIsSeenButNotHit) {
  VEX3DVisuHandle* main = Add(&father, "main", Plane);
  VEX3DVisuHandle* arrow = Add(main, "arrow", Direction, {10, 0, 0});
  Add(&father, "behind", Plane, {10, 0, -5});
  // Holds a reference to the arrow for the time in which it has no father.
  const VEXVar<VEXCommand> kept(arrow);
  arrow->SetFather(nullptr);
  EXPECT_EQ(viewer.GetDrawnItems().size(), 3u);
  // The handle behind is at the same pixel but 5 mm deeper. It is hit although the arrow is drawn
  // in front of it, and it loses the pointer again once the arrow is back in its chain.
  mouse.Move(440, 300);
  EXPECT_EQ(father.Heard(), Texts{"behind Preactivate"});
  arrow->SetFather(main);
  mouse.Move(440, 301);
  EXPECT_EQ(father.Heard(), (Texts{"behind EndPreactivate", "main Preactivate"}));
}

TEST_F(HandleTest, WhatIsBuiltAnewUnderThePointerStaysHovered) {
  VEX3DVisuHandle* handle = Add(&father, "handle", Plane);
  father.look = [&](VEXVueNotification&, VEXCommand&) {
    // Replaces the shown part during each notification, so the part that was hit no longer exists
    // at the next move. The hover has to belong to the handle and not to that part.
    handle->GetRep()->GetChild(0)->Destroy();
    handle->GetRep()->AddChild(new VEX3DPointRep({}));
  };
  mouse.Move(400, 300);
  mouse.Move(401, 300);
  EXPECT_EQ(father.Heard(), (Texts{"handle Preactivate", "handle Move"}));
}

TEST_F(HandleTest, ItHearsThatThePointerHasLeftItsView) {
  VEXViewer* other = nullptr;
  {
    const VEXEventScope act;
    other = new VEXNavigation3DViewer(new VEXDlgWindow(nullptr, "window"), "other", 0, 800, 600);
  }
  VEX3DVisuHandle* handle = Add(&father, "handle", Plane);
  // The same rep is now shown in two viewers, and the father hears of both.
  other->AddRep(handle->GetRep());
  Mouse there(*other);
  mouse.Move(400, 300);
  there.Move(10, 10);
  EXPECT_EQ(father.Heard(), (Texts{"handle Preactivate", "handle EndPreactivate"}));
  mouse.Move(400, 300);
  mouse.Act(VEXMousePress, 400, 300);
  father.Heard();
  // The press in the first view holds the handle, so a move in the other one must not end its
  // hover.
  there.Move(10, 10);
  EXPECT_EQ(father.Heard(), Texts{}) << "it is still held";
  mouse.Act(VEXMouseRelease, 400, 300);
  there.Move(400, 300);
  father.Heard();
  {
    const VEXEventScope act;
    // The pointer now rests on the handle in the second view. Ending the window must report that
    // the handle is left, although no further mouse move comes.
    other->GetParent()->RequestDelayedDestruction();
  }
  EXPECT_EQ(father.Heard(), Texts{"handle EndPreactivate"});
}

TEST_F(HandleTest, ItIsDrawnInItsMatrixWhichCountsOnceInAChain) {
  const VEX4x4Matrix shift(VEXMathTransformation(VEXMathVector(100, 0, 0)));
  VEX3DVisuHandle* main = Add(&father, "main", Plane);
  VEX3DVisuHandle* child = Add(main, "child", None, {0, 10, 0});
  main->GetRep()->SetMatrix(shift);
  // Both parts carry the same shift of 100 mm. Counted once it puts the child at 400 + 4 * 100 =
  // 800; counted twice it would be 1200.
  child->GetRep()->SetMatrix(shift);
  const auto across = [&](std::size_t i) { return viewer.GetDrawnItems().at(i).pixels[0].x; };
  main->SetPosition(At(100)); // the origin of the part that is shown moved
  EXPECT_EQ(across(0), 800);
  EXPECT_EQ(across(1), 800);
  VEXVisManager::GetVisManager()->Attach(main, &viewer);
  VEXVisManager::GetVisManager()->Inform(VEXModifyMatrix(main, VEX4x4Matrix()));
  EXPECT_EQ(across(0), 800);
  // A matrix sent through the manager comes on top of the position: 100 - 50 = 50 mm is pixel 600.
  // The position itself stays at 100.
  VEXVisManager::GetVisManager()->Inform(
      VEXModifyMatrix(main, VEX4x4Matrix(VEXMathTransformation(VEXMathVector(-50, 0, 0)))));
  EXPECT_EQ(across(1), 600);
  EXPECT_EQ(main->GetPosition().GetOrigin().x, 100);
  // The manager is shared beyond this test, so the viewer is detached before it goes.
  VEXVisManager::GetVisManager()->Detach(main, &viewer);
}

TEST_F(HandleTest, ALentManipulatorGivesItsStylesAndActsAsTheHandle) {
  // Opens the protected style, so that the test can change it after the handle was built.
  struct Switch : VEX3DManipulator {
    using VEX3DManipulator::VEX3DManipulator;
    void Set(Style style) { _firstStyle = style; }
  };
  auto* lent = new Switch(nullptr, "lent", nullptr, None, None);
  auto* handle = new VEX3DVisuHandle(&father, "handle", 1, 1, 1, new VEX3DPointRep({}), None, lent);
  viewer.AddRep(handle->GetRep());
  mouse.Click(400, 300);
  EXPECT_EQ(father.Heard(), (Texts{"handle Preactivate", "handle Activate", "handle EndActivate"}));
  // The style is set after the handle has taken the manipulator, so the handle has to look it up
  // at the time of the drag.
  lent->Set(Plane);
  mouse.Drag(400, 300, 440, 300);
  EXPECT_NEAR(X(*handle), 10, 1e-3);
  father.Heard();
  viewer.SetManipulatorToActive(lent);
  // The drag starts on empty background. As the active manipulator the lent one still gets it, and
  // the handle moves on by 10 mm.
  mouse.Drag(10, 10, 50, 10); // wherever the mouse is
  EXPECT_NEAR(X(*handle), 20, 1e-3);
  viewer.RemoveManipulatorToActive(lent);
  mouse.Move(10, 10);
  EXPECT_EQ(father.Heard().back(), "handle EndPreactivate");
}

/// Whoever hears of an event ends, adds, detaches and activates anything; the sanitizers watch.
TEST_F(HandleTest, SurvivesWhateverItsCallbacksDo) {
  std::mt19937 dice;
  // May give null, when the father has no children or the chosen child is no manipulator.
  const auto any = [&]() -> VEXManipulator* {
    const std::vector<VEXCommand*>& all = father.GetCommandList();
    return all.empty() ? nullptr : dynamic_cast<VEXManipulator*>(all[dice() % all.size()]);
  };
  const auto disturb = [&] {
    // Whole millimetres from 0 to 4 are pixels 400 to 416 across and 300 down to 284, all within
    // the square in which the mouse moves below.
    const VEXMathPointf at(static_cast<float>(dice() % 5), static_cast<float>(dice() % 5), 0);
    auto* one = any();
    auto* handle = dynamic_cast<VEX3DVisuHandle*>(one);
    switch (dice() % 10) {
    case 0:
    case 1:
      Add(&father, "new", dice() % 2 ? Plane : None, at);
      break;
    case 2:
      if (handle && !handle->IsEnding())
        Add(handle, "child", Direction, at);
      break;
    case 3:
      if (one)
        one->RequestDelayedDestruction();
      break;
    case 4:
      if (handle && !handle->GetCommandList().empty())
        handle->GetCommandList().front()->RequestDelayedDestruction();
      break;
    case 5:
      viewer.SetManipulatorToActive(dice() % 2 ? one : nullptr);
      break;
    case 6:
      viewer.SetIndicator(dice() % 2 ? new VEX3DIndicator(&father, "indicator", viewer.GetMain3DViewpoint()) : nullptr,
                          static_cast<int>(dice() % 2));
      break;
    case 7:
      if (handle && handle->GetRep()->GetChild(0))
        handle->GetRep()->GetChild(0)->Destroy();
      break;
    default:
      viewer.Draw();
    }
  };
  // The sender is asked for an object between two disturbances, so it may already be about to end
  // when it answers.
  father.look = [&](VEXVueNotification& event, VEXCommand& sender) {
    disturb();
    VEXBaseUnknown_var::Take(sender.SendObject(VEXGraphicElementIntersection::ClassName(), &event));
    disturb();
  };
  for (unsigned i = 0; i < 30000; ++i) {
    // Seeding anew every 3000 steps gives ten fixed sequences of dice, so a run repeats the same
    // choices.
    if (i % 3000 == 0)
      dice.seed(i);
    if (i % 10 == 0)
      disturb();
    const int acts[] = {VEXMouseMove,    VEXMouseMove,        VEXMousePress,
                        VEXMouseRelease, VEXMouseSecondPress, VEXMouseRightPress};
    mouse.Act(acts[dice() % 6], 395 + static_cast<int>(dice() % 30), 275 + static_cast<int>(dice() % 30));
    // Clears the father regularly, so that handles do not pile up. The list is copied first
    // because ending children can change it.
    if (father.GetCommandList().size() > 30 || i % 50 == 0) {
      const VEXEventScope event;
      for (VEXCommand* child : std::vector(father.GetCommandList()))
        child->RequestDelayedDestruction();
    }
  }
  // Guards against a run in which hardly anything was hit and nothing was tested.
  EXPECT_GT(father.heard.size(), 1000u);
  // The callback refers to locals of this test, while the fixture ends the remaining children
  // after they are gone.
  father.look = nullptr;
}
