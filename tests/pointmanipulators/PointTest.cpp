/*
 * Checks how a single free point answers the mouse, its menu and its panel, and what its owner
 * hears of it. A gesture is played by the simulated hand, then the position, the last move and the
 * order of the notifications are compared. Where the point is taken decides how it moves: at the
 * centre it goes freely in its plane, farther out along one arrow. The magnet, steps and
 * attenuation then change how much of the hand's way it follows. The last tests end the panel, or
 * the point itself, in the middle of its work.
 */
#include "PointHand.h"
#include "VEXKyPT.h"
#include "VEXKyPTEditDialog.h"

using testing::ElementsAre;

namespace {

struct Point : PointHand {
  explicit Point(VEXKyPTSupportType support, const VEXMathTransformation& placement = {}) : PointHand(placement) {
    point->Build();
    point->SetManipulationSupport(support);
    point->SetPosition({10, 20, 0}, 0, 0, 0);
  }
  VEXMathPoint At() const {
    VEXMathPoint at;
    EXPECT_EQ(point->GetPosition(at), S_OK);
    return at;
  }
  VEXMathVector Moved() const {
    VEXMathVector move;
    point->GetMove(move);
    return move;
  }
  VEXKyPT* point = new VEXKyPT(&ear, 1); // it ends with its father
};

} // namespace

TEST(PointTest, TakenAtItsCentreItMovesInItsPlane) {
  for (const VEXMathTransformation& placement : placements) {
    Point shown(VEXKyCompassPlane, placement);
    // The point is taken 2 right of its centre and keeps this distance: the hand ends at x = 72,
    // the point at 70. The 3 is the number of mouse moves, each of which is told once.
    shown.hand.Drag({12, 20, 0}, {72, 65, 0}, VEXNoKey, 3);
    ExpectAt(shown.At(), {70, 65, 0});
    EXPECT_THAT(shown.Heard(), ElementsAre(begins, moves, moves, moves, ends));
    short index = 0;
    // In a free move no arrow is in use, which is told by a failure and the index -1.
    EXPECT_EQ(shown.point->GetManipulatedDirection(index), E_FAIL);
    EXPECT_EQ(index, -1);
  }
}

TEST(PointTest, TakenFartherOutItMovesAlongThatArrow) {
  for (const VEXMathTransformation& placement : placements) {
    Point shown(VEXKyCompassPlane, placement);
    // Taken 30 above the centre, on the Y arrow: of the hand's way (10, 40) only the 40 counts.
    shown.hand.Drag({10, 50, 0}, {20, 90, 0});
    ExpectAt(shown.At(), {10, 60, 0});
    VEXMathVector along;
    EXPECT_EQ(shown.point->GetManipulatedDirection(along), S_OK);
    EXPECT_LT((along - VEXMathJ).Norm(), 1e-6);
  }
}

TEST(PointTest, ItIsTakenAlsoWhereTheMouseStandsAcrossItsArrows) {
  const VEXMathVector upAndDown[] = {VEXMathJ, -VEXMathJ};
  for (const double x : {10, 20}) { // at the centre, beside it
    Point shown(VEXKyNoSupport);
    // Both ways lie on one line, so there is no plane to move in and no arrow at x = 20. A click
    // there must still select the point, and a drag must move it along Y.
    shown.point->SetTranslationDirections(upAndDown, 2);
    shown.hand.Click({x, 20, 0});
    EXPECT_THAT(shown.Heard(), ElementsAre(clicked));
    shown.hand.Drag({x, 20, 0}, {x, 35, 0});
    ExpectAt(shown.At(), {10, 35, 0});
  }
}

TEST(PointTest, TheMagnetBringsItUnderTheMouse) {
  for (const VEXMathTransformation& placement : placements) {
    Point shown(VEXKyCompassPlane, placement);
    shown.settings.SetTranslatorMagnetType(1);
    // Without the magnet the point would keep its distance from the hand and end at (52, 25).
    shown.hand.Drag({30, 60, 0}, {72, 65, 0});
    ExpectAt(shown.At(), {72, 65, 0});
    shown.settings.SetManipMoveMode(2, 1); // only arrows
    shown.hand.Move({300, 300, 0});
    // Along the X arrow too it comes to the hand, at 150, instead of going just the 50 that the
    // hand goes, to 122.
    shown.hand.Drag({100, 65, 0}, {150, 65, 0});
    ExpectAt(shown.At(), {150, 65, 0});
  }
}

TEST(PointTest, PastTheHorizonTheMagnetLeavesItInSight) {
  for (const int mode : {1, 2}) { // in its plane, along its arrows
    Point shown(VEXKyCompassPlane);
    shown.settings.SetTranslatorMagnetType(1);
    shown.settings.SetManipMoveMode(mode, 1);
    shown.point->SetPosition({0, 0, 0}, 0, 0, 0);
    shown.hand.Look({0, 1, -0.3}, {0, 0, 1}, true);
    shown.hand.Scale(2);
    shown.hand.Centre({0, 0, 0});
    // Two coordinates give a place on the screen, with y growing downwards. From 290 up to 50 the
    // mouse passes the horizon of the plane, where the line of sight no longer meets it ahead. The
    // point must wait near by, then go far out as soon as the mouse is just below the horizon
    // again.
    shown.hand.Move({400, 290});
    shown.hand.Down();
    shown.hand.Move({400, 50});
    EXPECT_LT(shown.At().DistanceTo({0, 0, 0}), 100) << mode;
    shown.hand.Move({400, 280});
    EXPECT_GT(shown.At().y, 100) << mode;
    shown.hand.Up();
  }
}

TEST(PointTest, ItsMovesAddUpToItsWay) {
  for (unsigned char magnet : {0, 1})
    for (int mode : {1, 2}) { // free, by steps
      Point shown(VEXKyCompassPlane);
      shown.settings.SetTranslatorMagnetType(magnet);
      shown.settings.SetManipMoveMode(mode, 1);
      shown.settings.SetManipStepValue(7, 1);
      VEXMathVector sum;
      // An owner may add up the moves it is told instead of reading positions, so each one has to
      // be the way since the one before, however the magnet or the steps have changed it.
      shown.ear.Then([&](VEXCommand*, VEXNotification* told) {
        if (told->IsA() == moves)
          sum += shown.Moved();
      });
      shown.hand.Drag({35, 20, 0}, {95, 45, 0}, VEXNoKey, 3);
      ExpectAt(VEXMathPoint(10, 20, 0) + sum, shown.At());
    }
}

TEST(PointTest, InAPlaneSeenFromItsEdgeTheMagnetHoldsIt) {
  for (const VEXMathTransformation& placement : placements) {
    Point shown(VEXKyCompassPlane, placement);
    shown.settings.SetTranslatorMagnetType(1);
    // The line of sight runs within the plane, so the place under the mouse is not determined. The
    // point must stay instead of jumping.
    shown.hand.Look(placement * VEXMathJ, placement * VEXMathK);
    shown.hand.Scale(1);
    shown.hand.Centre({0, 0, 0});
    shown.hand.Drag({12, 20, 0}, {60, 20, 0});
    ExpectAt(shown.At(), {10, 20, 0});
  }
}

TEST(PointTest, SeenInPerspectiveItStaysUnderTheMouse) {
  for (const VEXMathTransformation& placement : placements)
    for (unsigned char magnet : {0, 1}) {
      Point shown(VEXKyCompassPlane, placement);
      shown.hand.Look(placement * VEXMathDirection(0.3, 0.6, -0.7), placement * VEXMathDirection(0, 0, 1), true);
      shown.hand.Scale(1);
      shown.hand.Centre({0, 0, 0});
      shown.settings.SetTranslatorMagnetType(magnet);
      shown.hand.Drag({10, 20, 0}, {72, 65, 0});
      ExpectAt(shown.At(), {72, 65, 0});
      shown.settings.SetManipMoveMode(2, 1); // only arrows
      shown.settings.SetManipStepValue(1, 1);
      shown.hand.Move({-100, -50, 0});
      shown.hand.Drag({112, 65, 0}, {152, 65, 0});
      // The arrow is taken 40 away from the point and drawn by 40. Without the magnet the point
      // goes from 72 to 112; with it, it comes under the hand at 152.
      ExpectAt(shown.At(), {magnet ? 152. : 112., 65, 0}, 0.02);
    }
}

TEST(PointTest, AnArrowSeenFromItsEndIsReplacedAndMovesThePointInDepth) {
  Point shown(VEXKyCompassNormal);
  for (unsigned char magnet : {0, 1}) {
    shown.settings.SetTranslatorMagnetType(magnet);
    // Both rounds share one point, so it is put back and the mouse leaves it before the next drag.
    shown.point->SetPosition({10, 20, 0}, 0, 0, 0);
    shown.hand.Move({300, 300, 0});
    // The normal points at the viewer and has no length on the screen. An arrow to the right
    // stands in for it, and 25 along that one becomes 25 in Z.
    shown.hand.Drag({40, 20, 0}, {65, 20, 0});
    ExpectAt(shown.At(), {10, 20, 25});
  }
}

TEST(PointTest, StepsAreWholeAndNoneOfTheWayIsLost) {
  for (int moves : {1, 12}) {
    Point shown(VEXKyCompassPlane);
    shown.settings.SetManipMoveMode(2, 1);
    shown.settings.SetManipStepValue(10, 1);
    // A way of 36 is 3.6 steps of 10, rounded to 4: from 10 to 50. In twelve moves of 3 each,
    // rounding every move by itself would give nothing, so the rest has to be carried on.
    shown.hand.Drag({40, 20, 0}, {76, 20, 0}, VEXNoKey, moves);
    ExpectAt(shown.At(), {50, 20, 0});
    shown.hand.Move({90, 20, 0});
    // Empties the record, so that the next comparison holds only what the click causes.
    shown.Heard();
    // A click on an arrow is one step along it, with a full set of notifications. With Control it
    // moves nothing.
    shown.hand.Click({90, 20, 0});
    ExpectAt(shown.At(), {60, 20, 0});
    // The loop variable hides the notification name, hence the leading colons.
    EXPECT_THAT(shown.Heard(), ElementsAre(begins, ::moves, ends));
    shown.hand.Click({90, 20, 0}, VEXControl);
    ExpectAt(shown.At(), {60, 20, 0});
  }
}

TEST(PointTest, AClickThatTheMagnetFollowsTellsTheWholeWay) {
  Point shown(VEXKyCompassPlane);
  shown.settings.SetTranslatorMagnetType(1);
  shown.settings.SetManipMoveMode(2, 1);
  shown.settings.SetManipStepValue(7, 1);
  const VEXMathPoint before = shown.At();
  shown.hand.Move({35, 20, 0});
  shown.hand.Click({35, 20, 0});
  EXPECT_GT(shown.At().DistanceTo(before), 20);
  // The last move that is told must cover everything since the press, not just the final part of
  // it.
  ExpectAt(before + shown.Moved(), shown.At());
}

TEST(PointTest, AttenuatedItGoesAPartOfTheWay) {
  Point shown(VEXKyCompassPlane);
  shown.settings.SetAttenuateCoefficient(0.5, 1);
  shown.settings.SetAttenuateSpeed(2, 1);
  shown.hand.Drag({11, 20, 0}, {71, 60, 0});
  // Half of the hand's way (60, 40) is (30, 20), added to (10, 20).
  ExpectAt(shown.At(), {40, 40, 0});
}

TEST(PointTest, AClickSelectsIt) {
  Point shown(VEXKyCompassPlane);
  shown.hand.Click({12, 20, 0}, VEXShift);
  EXPECT_THAT(shown.Heard(), ElementsAre(clicked));
  int keys = 0;
  shown.point->GetModifier(keys);
  EXPECT_EQ(keys, 1);
}

TEST(PointTest, ItIsTypedAndStaysInItsPlane) {
  for (const VEXMathTransformation& placement : placements) {
    Point shown(VEXKyCompassPlane, placement);
    shown.hand.RightClick({12, 20, 0});
    shown.hand.Choose("Edit");
    shown.Heard();
    shown.hand.Type("XSpinner", "-35.5");
    ExpectAt(shown.At(), {-35.5, 20, 0}, 1e-9);
    EXPECT_THAT(shown.Heard(), ElementsAre(begins, moves, ends));
    shown.hand.Drag({-35, 20, 0}, {15, 30, 0}); // the panel follows
    // Typing Y must keep the x of 14.5 that the drag gave. If the panel still held -35.5, the
    // point would jump back.
    shown.hand.Type("YSpinner", "20");
    ExpectAt(shown.At(), {14.5, 20, 0});
    shown.hand.Type("XSpinner", "-35.5");
    // The plane is z = 0, so the typed height has no effect on the position.
    shown.hand.Type("ZSpinner", "12");
    ExpectAt(shown.At(), {-35.5, 20, 0}, 1e-9);
    // A third has no finite decimal form. If the panel wrote back the y it shows, the move would
    // get a small Y part, which the exact comparison reveals.
    shown.point->SetPosition({0, 100 / 3., 0}, 0, 0, 0);
    shown.hand.Type("XSpinner", "40");
    EXPECT_EQ(shown.Moved(), VEXMathVector(40, 0, 0)) << "the others keep every bit";
    shown.hand.OK();
    EXPECT_THROW(shown.hand.Widget("XSpinner"), std::runtime_error);
  }
}

TEST(PointTest, FrozenItIsTakenFromAnywhere) {
  Point shown(VEXKyCompassPlane);
  shown.hand.RightClick({12, 20, 0});
  shown.hand.Choose("Freeze");
  // The press is 190 away from the point, where an unfrozen one would not be taken. It goes 30
  // along X and drops the 5 in Y.
  shown.hand.Drag({200, 20, 0}, {230, 25, 0});
  ExpectAt(shown.At(), {40, 20, 0});
}

TEST(PointTest, WhatIsNoPlaceOfTheModelIsRefused) {
  Point shown(VEXKyCompassPlane);
  // The middle value is finite but too large for a model, so a test for finite numbers alone would
  // let it pass. A refused position leaves the old one in place.
  for (double bad : {std::nan(""), 1e12, HUGE_VAL})
    EXPECT_EQ(shown.point->SetPosition({bad, 0, 0}, 0, 0, 0), E_FAIL);
  ExpectAt(shown.At(), {10, 20, 0}, 1e-9);
}

TEST(PointTest, ItsPanelMayEndFirst) {
  Point shown(VEXKyCompassPlane);
  for (int times = 0; times < 2; ++times) {
    shown.hand.RightClick({12, 20, 0});
    shown.hand.Choose("Edit");
    VEXDialog* panel = shown.hand.Widget("XSpinner");
    // The spinner lies somewhere inside the panel, so the parents are climbed until the dialog
    // itself is found.
    while (panel->GetParent() && !dynamic_cast<VEXKyPTEditDialog*>(panel))
      panel = panel->GetParent();
    // The destruction comes later, so the point is hovered and dragged around that moment. The
    // second round shows that a new panel can be opened after the first has gone.
    panel->RequestDelayedDestruction();
    shown.hand.Move({30, 20, 0});
    shown.hand.Drag({12, 20, 0}, {12, 20, 0}, VEXNoKey, 3);
  }
  shown.hand.Drag({12, 20, 0}, {72, 65, 0});
  ExpectAt(shown.At(), {70, 65, 0});
}

TEST(PointTest, ItMayEndWhileItIsDragged) {
  Point shown(VEXKyCompassPlane);
  // The point ends inside its own notification. Its destruction is only requested, since the call
  // that sent the message still has to return through it. The owner hears no end of the
  // modification, and the pointer must not be used after the drag.
  shown.ear.Then([&](VEXCommand* from, VEXNotification* told) {
    if (told->IsA() == moves && from == shown.point)
      shown.point->RequestDelayedDestruction(), shown.point->CleanDependancies();
  });
  shown.hand.Drag({12, 20, 0}, {72, 65, 0});
  shown.hand.Move({10, 20, 0});
  EXPECT_THAT(shown.Heard(), ElementsAre(begins, moves));
}
