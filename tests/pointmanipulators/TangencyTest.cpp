/*
 * Drives an angle arc and a tension ruler by simulated mouse, menu and panel input, then compares
 * the values they hold and the events they send. The scenes start at 30 degrees and a tension of
 * 0.5 unless a test says otherwise, so the arc is taken at 15 degrees, its middle, and the cursor
 * at half of the ruler. Reading the events also empties their list, which is why some tests read
 * them and drop the result before the gesture that counts. Values are changed by drags, clicks,
 * menus, typed numbers and direct calls, and each way has to respect the same ranges and modes.
 */
#include "Tangency.h"
#include "VEXIKyBaseComponentManipulator.h"
#include "VEXKyTangencyManip.h"
#include "VEXViewer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// The mirrored placement turns the sense of rotation on the screen. An angle whose sign came from
// the screen and not from the part would run the wrong way there.
const VEXMathTransformation alsoMirrored[] = {
    VEXMathTransformation(), ShownTurned(), VEXMathTransformation(VEXMathPlane(VEXMathPoint(), VEXMathI))}; // mirrored
constexpr int Both = VEXKyTgMgtAngle | VEXKyTgMgtTension;
} // namespace

TEST(TangencyTest, BothHandlesFollowTheHandWhereverThePartIsShown) {
  for (const VEXMathTransformation& placement : alsoMirrored) {
    TangencyHand scene(Both, placement);
    scene.hand.Move(scene.OnCursor(0.5));
    scene.hand.Drag(scene.OnCursor(0.5), scene.OnCursor(0.75), VEXNoKey, 2);
    EXPECT_NEAR(scene.tangency->GetTension(), 0.75, 1e-3);
    EXPECT_THAT(scene.Told(), ElementsAre("TensionPreActivate", "TensionBeginManip", "TensionManip", "TensionManip",
                                          "TensionEndManip"));
    // The arc is held at 15 degrees, not at its end, so the way of the hand counts and not its
    // place: 30 + (35 - 15) = 50.
    scene.hand.Drag(scene.OnArc(15), scene.OnArc(35), VEXNoKey, 2);
    EXPECT_NEAR(scene.tangency->GetAngle(), 50, 0.1);
    EXPECT_THAT(scene.Told(),
                ElementsAre("AnglePreActivate", "AngleBeginManip", "AngleManip", "AngleManip", "AngleEndManip"));
    // Turning the angle must leave the tension from the first drag alone.
    EXPECT_NEAR(scene.tangency->GetTension(), 0.75, 1e-3);
  }
}

TEST(TangencyTest, BeyondItsRangeTheCursorWaitsForTheHand) {
  TangencyHand scene(VEXKyTgMgtTension);
  scene.hand.Move(scene.OnCursor(0.5));
  scene.hand.Down();
  // At 1.2 and 1.6 the value stays at 1, and also at 1.1 on the way back; it moves again only once
  // the hand is within the ruler. If the surplus were forgotten, the way back from 1.6 to 0.8
  // would take the value to 0.2.
  for (const double tension : {0.9, 1.2, 1.6, 1.1, 0.8}) {
    scene.hand.Move(scene.OnCursor(tension));
    EXPECT_NEAR(scene.tangency->GetTension(), std::min(tension, 1.0), 1e-3);
  }
  scene.hand.Up();
}

TEST(TangencyTest, WithTwoViewsOpenTheCursorFollowsTheHand) {
  TangencyHand scene(VEXKyTgMgtTension);
  VEXViewer* other = scene.hand.View();
  scene.hand.OpenView();
  scene.hand.Scale(0.5); // the ruler is as long in pixels
  scene.hand.Centre({0, 0, 0});
  // In this view the ruler measures 80 mm instead of 160, so places on it lie half as far from the
  // origin: a tension of 0.5 is at (40, -7, 0).
  const auto onCursor = [&](double tension) { return VEXMathO + (scene.OnCursor(tension) - VEXMathO) / 2; };
  scene.hand.Move(onCursor(0.5));
  scene.hand.Down();
  for (const double tension : {0.6, 0.75, 0.9}) {
    // Drawing the first view between two moves gives it a chance to bring its own ruler length
    // into the running drag. The tension must go on being measured in the view where the hand is.
    other->Draw();
    scene.hand.Move(onCursor(tension));
    EXPECT_NEAR(scene.tangency->GetTension(), tension, 1e-3);
  }
  scene.hand.Up();
}

TEST(TangencyTest, SeenFromTheSideTheAngleFollowsTheHandToo) {
  for (const bool perspective : {false, true})
    for (const double by : {90., -150.}) {
      TangencyHand scene(VEXKyTgMgtAngle, ShownTurned());
      scene.hand.Look(ShownTurned() * VEXMathDirection(-0.3, 0.7, -0.8), ShownTurned() * VEXMathK, perspective);
      scene.hand.Scale(1);
      scene.hand.Centre({0, 0, 0});
      // The whole way is made in one move, so the angle has to come from where the hand's line of
      // sight meets the plane of the arc. Distances on the screen are foreshortened here and would
      // give another result than 120 or -120.
      scene.hand.Drag(scene.OnArc(15), scene.OnArc(15 + by), VEXNoKey, 1);
      EXPECT_NEAR(scene.tangency->GetAngle(), 30 + by, 1e-3);
    }
}

TEST(TangencyTest, ASlowHandMayTurnTheAngleAllTheWayRound) {
  TangencyHand scene(VEXKyTgMgtAngle);
  scene.Attenuate();
  const auto turn = [&scene](double from, double by) {
    scene.hand.Move(scene.OnArc(from));
    scene.hand.Down();
    // Ten moves of 24 degrees each leave no doubt about the direction, whereas a single leap of
    // 240 could as well be one of -120.
    for (int i = 1; i <= 10; ++i)
      scene.hand.Move(scene.OnArc(from + by * i / 10));
    scene.hand.Up();
  };
  turn(15, 240);
  // The hand's way counts by half: 30 + 240 / 2 = 150.
  EXPECT_NEAR(scene.tangency->GetAngle(), 150, 0.1);
  turn(100, 100);
  // 150 + 100 / 2 = 200, which is told as 200 - 360 = -160.
  EXPECT_NEAR(scene.tangency->GetAngle(), -160, 0.1) << "beyond half a turn it is one to the other side";
}

TEST(TangencyTest, AClickWithoutModesTurnsTheAngleRound) {
  // Half a turn is added or taken away so that the result stays within -180 to 180: 30 - 180 =
  // -150, but -30 + 180 = 150.
  const struct { double before, after; } cases[] = {{30, -150}, {-30, 150}, {180, 0}};
  for (const auto& c : cases) {
    TangencyHand scene(VEXKyTgMgtAngle, {}, 1, c.before);
    scene.hand.Move(scene.OnArc(c.before / 2));
    // Drops what the arrival of the hand on the arc has told, so that only the events of the click
    // remain.
    scene.Told();
    scene.hand.Click(scene.OnArc(c.before / 2));
    EXPECT_EQ(scene.tangency->GetAngle(), c.after);
    EXPECT_THAT(scene.Told(), ElementsAre("AngleBeginManip", "AngleManip", "AngleEndManip"));
  }
}

TEST(TangencyTest, ClicksGoThroughTheModes) {
  const struct {
    int style;
    VEXKeys keys;
    // A plain click goes forwards and starts again at 0 after 2; with Shift the same circle is run
    // backwards. When the angle is ruled by modes, 0 is left out and the clicks change between 1
    // and 2.
    std::vector<int> modes;
  } cases[] = {{Both, VEXNoKey, {1, 2, 0, 1}},
               {Both, VEXShift, {2, 1, 0, 2}},
               {Both | VEXKyTgMgtAngleByModes, VEXNoKey, {2, 1, 2, 1}}};
  for (const auto& c : cases) {
    TangencyHand scene(c.style, {}, 3, 60);
    std::vector<int> angles;
    for (std::size_t i = 0; i < c.modes.size(); ++i) {
      // Asked before each click, because the click before may have closed or opened the arc and so
      // changed where the hand can take hold.
      const bool isNamed = scene.tangency->GetAngleMode() != 0;
      scene.hand.Click(isNamed ? scene.OnText(60) : scene.OnArc(30), c.keys);
      angles.push_back(scene.tangency->GetAngleMode());
    }
    EXPECT_EQ(angles, c.modes);
  }
}

TEST(TangencyTest, ANamedModeHoldsItsValueUntilOneIsTyped) {
  TangencyHand scene(Both, {}, 3);
  scene.tangency->SetTensionMode(1, 1);
  EXPECT_THAT(scene.Told(), ElementsAre("TensionMode"));
  scene.hand.Move(scene.OnCursor(0.5));
  scene.Told();
  scene.hand.Drag(scene.OnCursor(0.5), scene.OnCursor(0.75));
  EXPECT_EQ(scene.tangency->GetTension(), 0.5);
  EXPECT_THAT(scene.Told(), IsEmpty());
  // Asking for the panel a second time must not open another one beside the first, which shows
  // when it is closed below.
  for (int i = 0; i < 2; ++i) {
    scene.hand.RightClick(scene.OnCursor(0.5));
    scene.hand.Choose("CursorEditContext");
  }
  scene.Told();
  // The typed number equals the one already held, yet it counts as a choice: the mode goes back to
  // 0 and the owner is told.
  scene.hand.Type("Spinner", "0.5");
  EXPECT_EQ(scene.tangency->GetTensionMode(), 0);
  EXPECT_THAT(scene.Told(), ElementsAre("TensionManip"));
  scene.hand.Close();
  EXPECT_THROW(scene.hand.Widget("Spinner"), std::runtime_error) << "one panel for each value";
}

TEST(TangencyTest, ItsPanelsShowWhatItsOwnerSets) {
  TangencyHand scene(Both);
  scene.hand.RightClick(scene.OnArc(15));
  scene.hand.Choose("AngleEditContext");
  scene.tangency->Set({0, 0, 0}, VEXMathK, VEXMathI, 75, 0.25, 0, 0);
  // The panel was opened at 30 degrees. One step from its field gives 76 only if the field has
  // followed the owner to 75; a stale field would give 31.
  scene.hand.Arrow("Spinner", 1);
  EXPECT_EQ(scene.tangency->GetAngle(), 76);
}

TEST(TangencyTest, ItsMenusOfferWhatItsStyleAllows) {
  const struct {
    int style;
    bool isAngle;
    std::vector<std::string> items;
  } cases[] = {
      {Both,
       false,
       {"CursorEditContext", "CursorInvertContext", "CursorSepContext", "CursorOption_1", "CursorOption_2"}},
      {Both | VEXKyTgMgtNoInvert, false, {"CursorEditContext", "CursorSepContext", "CursorOption_1", "CursorOption_2"}},
      {Both,
       true,
       {"AngleEditContext", "AngleSepContext", "AngleSnapContext", "AngleSepBisContext", "AngleOption_1",
        "AngleOption_2"}},
      {Both | VEXKyTgMgtAngleByModes, true, {"AngleOption_2"}},
  };
  for (const auto& c : cases) {
    TangencyHand scene(c.style, {}, 2);
    // Sets the angle to 0, so that the text, the place to take hold of in this style, stands at 0
    // degrees, where the right click goes.
    if (c.style & VEXKyTgMgtAngleByModes)
      scene.tangency->SetAngle(0, 0);
    scene.hand.RightClick(!c.isAngle                         ? scene.OnCursor(0.5)
                          : c.style & VEXKyTgMgtAngleByModes ? scene.OnText(0)
                                                             : scene.OnArc(15));
    std::vector<std::string> items;
    for (const VEXDlgMenuItem* item : scene.hand.Menu())
      items.push_back(item->GetName().ConvertToChar());
    EXPECT_EQ(items, c.items);
    scene.Told();
    scene.hand.Choose(c.items.back().c_str());
    // Option names count from 1 and modes from 0, so the last item, option 2, leads to mode 1.
    EXPECT_EQ(c.isAngle ? scene.tangency->GetAngleMode() : scene.tangency->GetTensionMode(), 1);
  }
}

TEST(TangencyTest, AnInvertedCursorRunsTheOtherWay) {
  TangencyHand scene(VEXKyTgMgtTension);
  scene.hand.RightClick(scene.OnCursor(0.5));
  scene.hand.Choose("CursorInvertContext");
  EXPECT_THAT(scene.Told(), testing::Contains("Invert"));
  // Inverting turns the ruler by half a turn about the origin: the cursor at (80, -14) is now at
  // (-80, 14). 40 mm from the origin on a ruler of 160 is 0.25.
  scene.hand.Drag({-80, 14, 0}, {-40, 14, 0});
  EXPECT_NEAR(scene.tangency->GetTension(), 0.25, 1e-3);
}

TEST(TangencyTest, AnAngleSnapsOntoLinesAndNormalsOfPlanes) {
  for (const VEXMathTransformation& placement : alsoMirrored)
    for (const bool isLine : {true, false}) {
      TangencyHand scene(VEXKyTgMgtAngle, placement);
      VEXGeoFactory* factory = scene.hand.Factory();
      if (isLine)
        scene.hand.Add(factory->CreateLine(VEXMathPoint(0, 200, 0), VEXMathPoint(200, 0, 0)));
      else
        scene.hand.Add(factory->CreatePlane(VEXMathPlane({100, 100, 0}, VEXMathDirection(-1, 1, 2))));
      // The line x + y = 200 passes through this point and leads down at -45 degrees. The normal
      // (-1, 1, 2), laid flat into the plane of the arc, has the same slope, though it points to
      // 135.
      const VEXMathPoint over(100, 100, 0);
      scene.hand.Drag(scene.OnArc(15), over);
      // Without snapping only the way counts: the target lies at 45 degrees, so 30 + (45 - 15) =
      // 60.
      EXPECT_NEAR(scene.tangency->GetAngle(), 60, 0.1) << "when nobody asks for it";
      scene.hand.RightClick(scene.OnArc(15));
      scene.hand.Choose("AngleSnapContext");
      scene.hand.Drag(scene.OnArc(15), over);
      EXPECT_NEAR(scene.tangency->GetAngle(), -45, 1e-6);
      scene.tangency->SetAngleSnapMode(0);
    }
}

TEST(TangencyTest, AnAngleSnapsOntoStraightCurvesOnAFlatFace) {
  for (const bool isEdge : {true, false}) {
    TangencyHand scene(VEXKyTgMgtAngle);
    VEXMathGridOfPoints poles(2, 2); // its first border leads down from left to right
    // The corners are (0, 200), (100, 300), (200, 0) and (300, 100). The border from the first to
    // the third passes through (100, 100) at -45 degrees. The separate line passes through (110,
    // 110), which is inside the face, so there the curve has to be found although the face lies
    // under the hand too.
    for (int k = 0; k < 4; ++k)
      poles(k / 2, k % 2) = {k / 2 * 200. + k % 2 * 100, 200. - k / 2 * 200 + k % 2 * 100, 0};
    scene.hand.AddSurface(poles);
    if (!isEdge)
      scene.hand.Add(scene.hand.Factory()->CreateLine(VEXMathPoint(0, 220, 0), VEXMathPoint(220, 0, 0)));
    scene.tangency->SetAngleSnapMode(1);
    scene.hand.Drag(scene.OnArc(15), isEdge ? VEXMathPoint(100, 100, 0) : VEXMathPoint(110, 110, 0));
    EXPECT_NEAR(scene.tangency->GetAngle(), -45, 1e-6) << isEdge;
    scene.tangency->SetAngleSnapMode(0);
  }
}

TEST(TangencyTest, ValuesAreKeptInTheirRanges) {
  TangencyHand scene(Both);
  // Values are cut off at the limit, not wrapped: 200 becomes 180 and not -160.
  const struct { double angle, tension, angleAfter, tensionAfter; } cases[] = {{200, 1.5, 180, 1}, {-400, -1, -180, 0}};
  for (const auto& c : cases) {
    scene.tangency->SetAngle(c.angle, 1);
    scene.tangency->SetTension(c.tension, 1);
    // Sets the value that is already there, which must send no second event.
    scene.tangency->SetTension(c.tensionAfter, 1);
    EXPECT_EQ(scene.tangency->GetAngle(), c.angleAfter);
    EXPECT_EQ(scene.tangency->GetTension(), c.tensionAfter);
    EXPECT_THAT(scene.Told(), ElementsAre("AngleManip", "TensionManip")) << "once each";
  }
  const double none = std::nan("");
  scene.tangency->SetAngle(none, 1);
  scene.tangency->SetTension(none, 1);
  // The unusable angle makes the whole call void: the valid tension of 0.5 is not taken either,
  // and 0 remains from the last case.
  scene.tangency->Set({5, 0, 0}, VEXMathK, VEXMathI, none, 0.5, 0, 0);
  EXPECT_EQ(scene.tangency->GetAngle(), -180);
  EXPECT_EQ(scene.tangency->GetTension(), 0);
  EXPECT_THAT(scene.Told(), testing::IsEmpty());
}

TEST(TangencyTest, ItIsShownWhileThatIsPossible) {
  TangencyHand scene(Both);
  const auto isShown = [&scene] {
    // The hand first goes away and that is forgotten, because the handle speaks up only when the
    // hand arrives on it. Something heard on arrival means that it is shown.
    scene.hand.Move({300, 200, 0});
    scene.Told();
    scene.hand.Move(scene.OnCursor(0.5));
    return !scene.Told().empty();
  };
  EXPECT_TRUE(isShown());
  VEXIKyBaseComponentManipulator_var(scene.tangency)->SetShowMode(0, 0, 0, 1);
  EXPECT_FALSE(isShown());
  scene.tangency->SetNoShowMode(0);
  EXPECT_TRUE(isShown());
  scene.tangency->SetShowModePossible(0);
  // A request to show it has no effect while showing is not possible.
  scene.tangency->SetNoShowMode(0);
  EXPECT_FALSE(isShown());
  scene.tangency->SetShowModePossible(1);
  EXPECT_FALSE(isShown()) << "the settings hide it";
  scene.tangency->SetDashboardReaction(0x80);
  scene.settings.SetTensionShowStatus(1, 1);
  EXPECT_TRUE(isShown());
}

TEST(TangencyTest, ItMayEndInTheMiddleOfItsEvents) {
  const char* const events[] = {"VEXKyAngleBeginManipNotif",   "VEXKyAngleManipNotif",   "VEXKyAngleEndManipNotif",
                                "VEXKyTensionBeginManipNotif", "VEXKyTensionManipNotif", "VEXKyTensionEndManipNotif"};
  for (const char* last : events)
    for (const bool cleans : {true, false}) {
      TangencyHand scene(Both);
      // The object is ended from within its own event, with the drag still going on. Ending at an
      // angle event leaves the later cursor drag without a partner; ending at a tension event
      // comes after a complete turn of the angle.
      scene.ear.Then([&](VEXCommand*, VEXNotification* told) {
        if (!told->IsAKindOf(last))
          return;
        if (cleans)
          scene.tangency->CleanDependencies();
        else
          scene.tangency->RequestDelayedDestruction();
      });
      scene.hand.Drag(scene.OnArc(15), scene.OnArc(35));
      scene.hand.Drag(scene.OnCursor(0.5), scene.OnCursor(0.75));
      // Takes the hand off the cursor and drops what was heard so far, so that the last click
      // alone decides whether something still answers.
      scene.hand.Move({0, 0, 0});
      scene.Told();
      scene.hand.Click(scene.OnCursor(0.75));
      EXPECT_THAT(scene.Told(), IsEmpty()) << last;
    }
}
