/*
 * Checks arrows that can be clicked and turned, alone and in a set. An arrow only reports a click
 * to its father; the owner decides whether to turn it by calling FlipArrow. Seen reads the colours
 * drawn on either side of the origin, and Told filters what the father heard.
 */
#include <gmock/gmock.h>

#include "Placement.h"
#include "VEXDriver.h"
#include "VEXIKyInteractor.h"
#include "VEXKySetOfFlipArrow.h"
#include "VEXWitness.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const VEXMathDirectionf Right(1, 0, 0), Up(0, 1, 0);

struct FlipArrowScene {
  explicit FlipArrowScene(const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0));
    hand.Scale(0.25); // of a millimetre to a pixel
    hand.Centre({0, 0, 0});
  }
  VEXKyFlipArrow* Add(unsigned char preview = 0, unsigned char highlight = 0, VEXMathDirectionf* other = nullptr) {
    // The arrow starts at the origin, pointing right, and its father is the ear that records the
    // notifications.
    return new VEXKyFlipArrow(&ear, {0, 0, 0}, Right, VEXGraphicAttributeSet(), 20, 5, 15, 2, preview, highlight, 1,
                              other);
  }
  /// The colours of what is drawn to the right and to the left of the origin, without twins.
  std::vector<int> Seen() const {
    // Looks only at pixels more than 10 from the centre (400, 300) sideways and less than 5 in
    // height. A side where nothing is drawn stays 0, and the last item drawn on a side decides its
    // colour.
    int right = 0, left = 0;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      for (const auto& pixel : item.pixels)
        if (std::abs(pixel.x - 400) > 10 && std::abs(pixel.y - 300) < 5)
          (pixel.x > 400 ? right : left) = static_cast<int>(item.attributes.GetColor());
    // Left comes first, so {0, 253} means an arrow to the right only.
    return {left, right};
  }
  std::vector<std::string> Told() { // by arrows and sets
    std::vector<std::string> told = ear.Heard();
    // The blank before the name matches the notification's class and not that of the sender.
    std::erase_if(told, [](const std::string& each) { return each.find(" VEXKyArrow") == std::string::npos; });
    return told;
  }
  VEXDriver hand;
  VEXWitness ear;
};

} // namespace

TEST(FlipArrowTest, AClickIsToldAndTheOwnerTurnsIt) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    FlipArrowScene scene(placement);
    VEXKyFlipArrow* arrow = scene.Add();
    EXPECT_THAT(scene.Seen(), ElementsAre(0, 253));
    scene.hand.Click({10, 0, 0});
    EXPECT_THAT(scene.Told(), ElementsAre(testing::EndsWith(" VEXKyArrowActivateNotification")));
    // The click alone has not turned it.
    EXPECT_FALSE(arrow->IsArrowFlipped());
    arrow->FlipArrow();
    EXPECT_THAT(scene.Seen(), ElementsAre(253, 0));
    VEXMathPointf origin;
    VEXMathDirectionf shown, other;
    // The third argument receives the opposite of the direction that is shown.
    arrow->GetAttributes(origin, shown, &other);
    EXPECT_EQ(shown.x, -1);
    EXPECT_EQ(other.x, 1);
    scene.hand.Click({10, 0, 0});
    EXPECT_THAT(scene.Told(), IsEmpty()) << "there it isn't any more";
    scene.hand.DoubleClick({-10, 0, 0});
    EXPECT_THAT(scene.Told(), testing::Contains(testing::EndsWith("VEXKyArrowEditNotification")));
    arrow->FlipArrow();
    EXPECT_THAT(scene.Seen(), ElementsAre(0, 253));
  }
}

TEST(FlipArrowTest, HoveringShowsTheOtherOneToo) {
  FlipArrowScene scene;
  scene.Add(1, 1);
  scene.hand.Move({10, 0, 0});
  // While the mouse is on the arrow the opposite one is previewed in the same colour; once it has
  // left, only the arrow itself remains.
  EXPECT_THAT(scene.Seen(), ElementsAre(240, 240));
  scene.hand.Move({10, 60, 0});
  EXPECT_THAT(scene.Seen(), ElementsAre(0, 241));
}

TEST(FlipArrowTest, WhatIsHiddenStaysHiddenWhenItTurns) {
  FlipArrowScene scene;
  VEXKyFlipArrow* arrow = scene.Add();
  const VEXIKyInteractor_var interactor(arrow);
  ASSERT_TRUE(interactor);
  interactor->SetShowMode(0);
  // Turning rebuilds what is drawn and must not bring a hidden arrow back.
  arrow->FlipArrow();
  EXPECT_THAT(scene.Seen(), ElementsAre(0, 0));
  scene.hand.Click({-10, 0, 0});
  EXPECT_THAT(scene.Told(), IsEmpty());
  // To be seen it has to be both enabled and shown: showing it while disabled has no effect until
  // Enable.
  interactor->Disable(nullptr, nullptr);
  interactor->SetShowMode(1);
  EXPECT_THAT(scene.Seen(), ElementsAre(0, 0));
  interactor->Enable(nullptr, nullptr);
  EXPECT_THAT(scene.Seen(), ElementsAre(253, 0));
  arrow->SetShowMode(VEXKyFlipArrow::Hidden);
  EXPECT_THAT(scene.Seen(), ElementsAre(0, 0));
}

TEST(FlipArrowTest, CopiesStandByThemselves) {
  FlipArrowScene scene;
  VEXKyFlipArrow* arrow = scene.Add();
  arrow->FlipArrow();
  // Takes over the turned state but gets a name of its own. When the original turns back, one
  // stands on each side.
  auto* copy = new VEXKyFlipArrow(*arrow);
  EXPECT_NE(copy->GetName(), arrow->GetName());
  arrow->FlipArrow();
  EXPECT_THAT(scene.Seen(), ElementsAre(253, 253));
  EXPECT_TRUE(copy->IsArrowFlipped());
  arrow->CleanDependencies();
  // Cleaning twice, and turning after it, must do no harm; only the copy is left, on the left.
  arrow->CleanDependencies();
  arrow->FlipArrow(); // no harm
  EXPECT_THAT(scene.Seen(), ElementsAre(253, 0));
  // The copy is still turned, so being given the direction -Right it points to the right.
  copy->UpdateArrow({0, 0, 0}, -Right, nullptr);
  EXPECT_THAT(scene.Seen(), ElementsAre(0, 253));
  *copy = *scene.Add();
  EXPECT_FALSE(copy->IsArrowFlipped());
}

TEST(FlipArrowTest, ASetKnowsWhichArrowSpoke) {
  FlipArrowScene scene;
  VEXKySetOfFlipArrow set(&scene.ear);
  // The last argument says whether the set passes on what its arrows tell.
  const auto add = [&](float x, unsigned char relay) {
    set.Add({x, 0, 0}, Up, VEXGraphicAttributeSet(), 20, 5, 15, 2, 0, 0, 0, nullptr, relay);
  };
  for (const float x : {-50.f, 0.f, 50.f})
    add(x, 1);
  const VEXUnicodeString items[] = {"Keep", "Turn", "Drop"};
  // Gives items to the third arrow only, so a right click on the second one opens no menu.
  set.SetTextItemsOnArrow(3, 3, items);
  scene.hand.RightClick({0, 10, 0});
  EXPECT_THAT(scene.hand.Menu(), IsEmpty());
  scene.hand.RightClick({50, 10, 0});
  scene.hand.Choose("Drop");
  int position = 0, item = 0;
  set.GetNumItemSelected(position, item);
  // Arrows count from 1 but items from 0: "Drop" is the third item, number 2.
  EXPECT_EQ(position, 3);
  EXPECT_EQ(item, 2);

  set.Remove(1);
  // There is no arrow 7, and asking to remove it changes nothing.
  set.Remove(7);
  scene.Told();
  scene.hand.Click({50, 10, 0});
  // The arrow at 50 was the third and moved up when the first was removed.
  EXPECT_EQ(set.GetNumArrowSender(), 2) << "one before it is gone";
  EXPECT_THAT(scene.Told(), ElementsAre("VEXKySetOfFlipArrow VEXKyArrowActivateNotification"));
  add(-50, 0);
  // This arrow was added with relay 1, yet it is silent now: the last arrow added decides for the
  // whole set.
  scene.hand.Click({50, 10, 0});
  EXPECT_THAT(scene.Told(), IsEmpty());
  EXPECT_EQ(set.GetArrow(4), nullptr);

  // The father empties the set while an arrow of it is still telling, so the set must survive
  // losing the sender in the middle of the call.
  scene.ear.Then([&](VEXCommand*, VEXNotification*) { set.RemoveAll(); });
  scene.hand.DoubleClick({50, 10, 0});
  EXPECT_EQ(set.GetNbArrows(), 0);
}
