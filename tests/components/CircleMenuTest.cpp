/*
 * Drives a menu that offers overlapping candidates as texts round a point, using a real view and a
 * simulated mouse. Scene builds three surfaces, offers them along with an extra button and shows
 * the menu; tests then move or click at fixed pixels and look at the menu's value, the highlighted
 * set and the surfaces drawn. The value follows the mouse until a click sets the output.
 */
#include <gmock/gmock.h>

#include "LifeCycleObject.h"
#include "Placement.h"
#include "VEXDriver.h"
#include "VEXKyCircleTextMenu.h"
#include "VEXKyModelServices.h"

namespace {

// A pixel is a quarter of a millimetre.
const VEXSpot first(430, 277), second(440, 300), third(430, 323), button(400, 252), away(100, 100);

struct Scene {
  // The placement moves the model and the camera alike, so the pixel positions above hold for a
  // turned model, too.
  explicit Scene(const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    const auto candidates = VEXSO_var::Take(new VEXSO);
    for (int i = 0; i < 3; ++i) {
      // The four poles are the corners of a 50 mm square at the left, 100 mm above the previous
      // one and clear of the menu at the origin.
      VEXMathGridOfPoints poles(2, 2);
      for (int k = 0; k < 4; ++k)
        poles.SetPoint(k / 2, k % 2, VEXMathPoint(-300 + 50 * (k / 2), 100 * i + 50 * (k % 2), 0));
      features[i] = hand.AddSurface(poles);
      paths[i] = VEXPathElement_var::Take(BuildPathFromSpec(features[i]));
      candidates->AddElement(paths[i]);
    }
    hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0));
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    menu = VEXVar<VEXKyCircleTextMenu>::Take(new VEXKyCircleTextMenu("Menu"));
    menu->SetPositionAndSupports({0, 0, 0}, candidates);
    menu->AddExplicitButton("Other...");
    menu->ShowMenu();
  }
  /// The candidates that are really drawn.
  std::string Seen() const {
    // Builds a string such as "13" when the first and third are drawn. Leaving the inner loop
    // after a match keeps a candidate from being counted twice.
    std::string seen;
    for (int i = 0; i < 3; ++i)
      for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
        if (item.kind == VEXDrawnItem::Faces && item.rep && features[i]->IsEqual(item.rep->GetId().GetObject())) {
          seen += static_cast<char>('1' + i);
          break;
        }
    return seen;
  }
  int CountHighlighted() const { return hand.Editor()->GetHSO()->GetSize(); }

  // Declared first, so the menu, the paths and the features are released before the driver goes.
  VEXDriver hand;
  VEXISpecObject_var features[3];
  VEXPathElement_var paths[3];
  VEXVar<VEXKyCircleTextMenu> menu;
};

} // namespace

TEST(CircleMenuTest, ACandidateThatWasRemovedCanNotBeChosen) {
  Scene scene;
  scene.hand.Move(second);
  EXPECT_EQ(scene.menu->GetValue(), scene.paths[1]);
  // The menu already had this candidate as its value, so it must notice the removal by itself; a
  // click on its text then yields nothing, while the others still work.
  LifeCycleObject_var(scene.features[1])->remove();
  EXPECT_EQ(scene.menu->GetValue(), nullptr);
  scene.hand.Click(second);
  EXPECT_EQ(scene.menu->GetValue(), nullptr);
  scene.hand.Click(third);
  EXPECT_EQ(scene.menu->GetValue(), scene.paths[2]);
}

TEST(CircleMenuTest, TheCandidateUnderTheMouseIsShownAlone) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    Scene scene(placement);
    // Even a hidden candidate is shown while the mouse is on its text. Once the mouse leaves it is
    // hidden again, hence "13" rather than "123".
    HideSpec(scene.features[1]);
    scene.hand.Move(second);
    EXPECT_EQ(scene.Seen(), "2");
    EXPECT_TRUE(scene.hand.Editor()->GetHSO()->IsMember(scene.paths[1]));
    scene.hand.Move(third);
    EXPECT_EQ(scene.Seen(), "3");
    EXPECT_EQ(scene.CountHighlighted(), 1);
    scene.hand.Move(away);
    EXPECT_EQ(scene.Seen(), "13");
    EXPECT_EQ(scene.CountHighlighted(), 0);
    EXPECT_EQ(scene.menu->GetValue(), nullptr);
  }
}

TEST(CircleMenuTest, AClickChoosesAndChangesNothingThatIsSeen) {
  Scene scene;
  scene.hand.Move(first);
  scene.hand.Click(third);
  EXPECT_TRUE(scene.menu->IsOutputSet());
  EXPECT_EQ(scene.Seen(), "123");
  scene.hand.Move(away);
  // The choice has to outlive the cleaning of the menu.
  scene.menu->CleanUpDependencies();
  ASSERT_NE(scene.menu->GetValue(), nullptr);
  // Compares the path elements themselves, not their addresses as the other tests do.
  EXPECT_TRUE(*scene.menu->GetValue() == *scene.paths[2]);
  // Clears the output; since the candidates are gone as well, the click after it can't set it
  // again.
  scene.menu->InitializeAcquisition();
  scene.hand.Click(second);
  EXPECT_FALSE(scene.menu->IsOutputSet()) << "nothing is offered any more";
}

TEST(CircleMenuTest, AfterARightClickAllCandidatesAreSeen) {
  Scene scene;
  // A right click must not leave the others hidden as hovering does.
  scene.hand.RightClick(second);
  scene.hand.Move(away);
  EXPECT_EQ(scene.Seen(), "123");
  EXPECT_EQ(scene.CountHighlighted(), 0);
}

TEST(CircleMenuTest, TheButtonAsksForSomethingElse) {
  Scene scene;
  scene.hand.Move(second);
  scene.hand.Click(button);
  // An output that is set while the value is null is how a caller recognises the button.
  EXPECT_TRUE(scene.menu->IsOutputSet());
  EXPECT_EQ(scene.menu->GetValue(), nullptr);
  EXPECT_EQ(scene.Seen(), "123");
}

TEST(CircleMenuTest, ClearedUnderTheMouseItShowsTheOthersAgain) {
  Scene scene;
  scene.hand.Move(first);
  EXPECT_EQ(scene.Seen(), "1");
  // Taking the candidates away while one is shown alone must bring the others back, as no later
  // mouse move would do so.
  scene.menu->SetPositionAndSupports({0, 0, 0}, nullptr);
  EXPECT_EQ(scene.Seen(), "123");
  EXPECT_EQ(scene.CountHighlighted(), 0);
}

TEST(CircleMenuTest, BesideABorderOfTheViewAllStandInside) {
  // Each centre puts the menu's point 2 pixels from a border of the 800 by 600 view, for instance
  // 400 - 398 = 2 from the left.
  for (const VEXMathPoint& centre : {VEXMathPoint(398, 0, 0), VEXMathPoint(-398, 0, 0), VEXMathPoint(0, -298, 0)}) {
    Scene scene;
    scene.hand.Centre(centre);
    const auto candidates = VEXSO_var::Take(new VEXSO);
    for (const VEXPathElement_var& path : scene.paths)
      candidates->AddElement(path);
    // Set again after the view was moved, so that the places are worked out for the new position.
    scene.menu->SetPositionAndSupports({0, 0, 0}, candidates);
    scene.menu->AddExplicitButton("Other...");
    int texts = 0;
    for (const VEXDrawnItem& item : scene.hand.View()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing) {
        ++texts;
        for (const VEXMathPoint& pixel : item.pixels)
          EXPECT_TRUE(pixel.x >= 0 && pixel.x <= 800 && pixel.y >= 0 && pixel.y <= 600) << pixel.x << ' ' << pixel.y;
      }
    // Three candidates and the button; without this count a text left out would go unnoticed.
    EXPECT_EQ(texts, 4);
  }
}

TEST(CircleMenuTest, SevenStandRoundThePoint) {
  // Counted from 0, place 7 would be the eighth. The result is then empty and must be tested
  // before it is used.
  EXPECT_FALSE(VEXKyGetCirclePlace(7, 9));
  EXPECT_EQ(VEXKyGetCirclePlace(1, 2)->anchor, VEXMiddleLeft);
  EXPECT_LT(VEXKyGetCirclePlace(6, 7)->direction.x, 0);
}
