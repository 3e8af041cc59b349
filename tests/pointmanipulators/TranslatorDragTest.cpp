/*
 * Drags a single point by simulated mouse and checks where it ends: free in a plane or along
 * directions, on curves, wires, surfaces and clouds, in parallel and perspective views. A test
 * places the point, plays the hand's moves and compares the position with the place under the
 * hand, or with the nearest one the support allows. Many repeat the same way with different
 * numbers of moves, or go past a border and back, because the result must depend on where the hand
 * is and not on the steps that led there. Others end the point from within its own events.
 */
#include "Translator.h"
#include "VEXCloudOfPoints.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"

using Events = std::vector<std::string>;

TEST(TranslatorDragTest, AFreePointFollowsTheHandInItsPlaneAndAlongItsArrows) {
  for (const VEXMathTransformation& placement : placements) {
    TranslatorHand s(placement);
    s.Free({10, 20, 0});
    s.hand.Move({10, 20, 0});
    s.Heard();
    s.hand.Drag({10, 20, 0}, {40, 35, 0}, VEXNoKey, 2);
    ExpectAt(s.point->GetPosition(), {40, 35, 0});
    EXPECT_EQ(s.Heard(), (Events{begins, moves, moves, ends}));
    // The arrow is taken 24 mm from the point, at 40 + 24 = 64. The hand goes by (30, 10), but
    // only the 30 along the arrow count, which gives 70.
    s.hand.Drag({64, 35, 0}, {94, 45, 0}); // by the first arrow
    ExpectAt(s.point->GetPosition(), {70, 35, 0});
    s.hand.Drag({70, 59, 0}, {60, 79, 0}); // by the second
    ExpectAt(s.point->GetPosition(), {70, 55, 0});
    // With one direction only, the point stays on a line even when it is taken at its centre: of
    // (30, 40) the 40 remain.
    s.Free({0, 0, 0}, &VEXMathJ, nullptr);
    s.hand.Drag({0, 0, 0}, {30, 40, 0});
    ExpectAt(s.point->GetPosition(), {0, 40, 0});
  }
}

TEST(TranslatorDragTest, ObliqueDirectionsLeadItToTheHand) {
  TranslatorHand s;
  const VEXMathDirection oblique(1, 1, 0);
  s.Free({0, 0, 0}, &VEXMathI, &oblique);
  // The target is -80 along the first direction plus the step (30, 30) along the second.
  // Projecting the way onto each direction separately would miss it, since they are not at right
  // angles.
  s.hand.Drag({0, 0, 0}, {-50, 30, 0});
  ExpectAt(s.point->GetPosition(), {-50, 30, 0});
}

TEST(TranslatorDragTest, OfFourDirectionsTheFirstMoveChoosesOne) {
  // The third direction is only about 11 degrees off the opposite of the first. If the first were
  // chosen for it, the point would end on the x axis, beside the target.
  const VEXMathDirection directions[] = {{1, 0, 0}, {0, 1, 0}, {-1, -0.2, 0}, {-0.5, -1, 0}};
  for (const VEXMathTransformation& placement : placements)
    for (const bool perspective : {false, true}) {
      TranslatorHand s(placement);
      s.hand.Look(placement * VEXMathDirection(-0.3, 0.7, -0.5), placement * VEXMathK, perspective);
      s.hand.Centre({0, 0, 0});
      for (const VEXMathDirection& along : directions) {
        s.point->Set(VEXMathO, &directions[0], &directions[1], &directions[2], &directions[3], 1);
        // A single move has to choose the direction and also carry the point all the way.
        s.hand.Drag({0, 0, 0}, VEXMathO + along * 50, VEXNoKey, 1);
        ExpectAt(s.point->GetPosition(), VEXMathO + along * 50);
      }
    }
}

TEST(TranslatorDragTest, PastTheHorizonItStaysInSight) {
  for (const bool isInPlane : {true, false}) // or along a line
    for (const int moves : {1, 4, 40}) {
      TranslatorHand s;
      s.hand.Look({0, 1, -0.3}, {0, 0, 1}, true);
      s.hand.Scale(2);
      s.hand.Centre({0, 0, 0});
      s.Free({0, 0, 0}, &VEXMathJ, isInPlane ? &VEXMathI : nullptr);
      s.hand.Move({400, 300});
      s.hand.Down();
      // The hand goes 250 pixels up, beyond the horizon of the plane, in 1, 4 or 40 moves. The
      // point has to stop at the same place each time, so its limit may not depend on the size of
      // the steps.
      for (int i = 1; i <= moves; ++i)
        s.hand.Move({400, 300 - 250. * i / moves});
      ExpectAt(s.point->GetPosition(), {0, 143.674, 0});
      // The way back has other stops than the way there, and still the point must be at its start
      // when the hand is.
      for (const double back : {133., 216., 300.}) // at another pace
        s.hand.Move({400, back});
      ExpectAt(s.point->GetPosition(), {0, 0, 0});
      s.hand.Up();
    }
}

TEST(TranslatorDragTest, ADirectionSeenFromItsEndDoesNotCount) {
  const VEXMathDirection directions[] = {{1, 0, 0}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1}};
  TranslatorHand s;
  s.point->Set(VEXMathO, &directions[0], &directions[1], &directions[2], &directions[3], 1);
  s.hand.Drag({0, 0, 0}, {40, 0, 0});
  ExpectAt(s.point->GetPosition(), {40, 0, 0});
}

TEST(TranslatorDragTest, AClickSelectsAndWithShiftAnArrowMakesAStep) {
  TranslatorHand s;
  s.Free({0, 0, 0});
  s.hand.Move({0, 0, 0});
  s.Heard();
  s.hand.Click({0, 0, 0});
  // A click sends a begin but no end; the click event closes it.
  EXPECT_EQ(s.Heard(), (Events{begins, clicked}));
  EXPECT_TRUE(s.point->GetState(VEXKyPointTranslator::IsSelected));
  s.hand.Click({0, 0, 0});
  EXPECT_FALSE(s.point->GetState(VEXKyPointTranslator::IsSelected));
  // With Shift the length of the way does not matter: a pull of 66 mm on the arrow gives one step
  // of 1. The narrow tolerance shows that the step is exact and not measured from the mouse.
  s.hand.Drag({24, 0, 0}, {90, 40, 0}, VEXShift);
  ExpectAt(s.point->GetPosition(), {1, 0, 0}, 1e-9);
  // The arrow on the other side of the point, at y = -24, makes the step backwards.
  s.hand.Click({1, -24, 0}, VEXShift);
  ExpectAt(s.point->GetPosition(), {1, -1, 0}, 1e-9);
}

TEST(TranslatorDragTest, ACurveIsNeverLeftAndEndsItsWay) {
  for (const VEXMathTransformation& placement : placements) {
    TranslatorHand s(placement);
    VEXCurve* line = s.AddArc({{-100, 0, 0}, {100, 0, 0}});
    s.point->SetGeometry(line, nullptr, 1);
    ExpectAt(s.point->GetPosition(), {-100, 0, 0});
    // Counted after the line was made, so that helper objects left behind by the drags would show
    // in the comparison below.
    const int objects = s.CountObjects();
    s.hand.Drag({-100, 0, 0}, {-50, 30, 0});
    ExpectAt(s.point->GetPosition(), {-50, 0, 0});
    // The hand goes 230 along a line with only 150 left, in one move; the point must stop at the
    // end and not refuse the move.
    s.hand.Drag({-50, 0, 0}, {180, 0, 0}, VEXNoKey, 1); // far over the end
    ExpectAt(s.point->GetPosition(), {100, 0, 0});
    s.hand.Drag({100, 0, 0}, {-170, 0, 0}, VEXNoKey, 1);
    ExpectAt(s.point->GetPosition(), {-100, 0, 0});
    EXPECT_EQ(s.CountObjects(), objects);
  }
}

TEST(TranslatorDragTest, AtAnEndItWaitsForTheHand) {
  for (const int kind : {0, 1, 2}) {
    TranslatorHand s;
    VEXEdge* edge = nullptr;
    VEXCurve* line = s.AddArc({{-100, 0, 0}, {100, 0, 0}});
    VEXGeometry* const supports[] = {line, CreateEdgeFromCurve(s.hand.Factory(), line, edge), s.AddFlat(200, 100)};
    s.point->SetGeometry(supports[kind], nullptr, 1);
    s.point->Set({50, 0, 0}, nullptr, nullptr, nullptr, nullptr, 1);
    s.hand.Move({50, 0, 0});
    s.hand.Down();
    // The hand goes 70 past the end at 100 and comes back to 70. If the surplus were forgotten,
    // the way back of 100 would take the point to 0.
    for (const double x : {90, 130, 170, 130, 70})
      s.hand.Move({x, 0, 0});
    s.hand.Up();
    ExpectAt(s.point->GetPosition(), {70, 0, 0}, 0.02);
  }
}

TEST(TranslatorDragTest, AlongAWireItGoesRoundCornersAndByStepsWhereTheArrowPoints) {
  TranslatorHand s;
  VEXTopData data;
  VEXListPtrVEXBody parts;
  VEXEdge* edge = nullptr;
  // Both edges end in the corner at the origin, so behind it the parameter runs against the hand,
  // and the direction has to be turned round when the point changes edges.
  for (const double end : {-100, 100}) // these run towards each other
    parts.Append(CreateEdgeFromCurve(s.hand.Factory(), s.AddArc({{end, std::abs(end), 0}, {0, 0, 0}}), edge));
  VEXBody* wire = nullptr;
  GetAssembledBody(s.hand.Factory(), &data, parts, wire, 1, 0);
  s.point->SetGeometry(wire, nullptr, 1);
  s.point->Set({-50, 50, 0}, nullptr, nullptr, nullptr, nullptr, 1);
  s.hand.Move({-50, 50, 0});
  s.hand.Down();
  for (double x = -40; x <= 60; x += 10)
    s.hand.Move({x, std::abs(x), 0});
  s.hand.Up();
  ExpectAt(s.point->GetPosition(), {60, 60, 0});
  // 17 mm in x and in y are about 24 along the second edge, the distance of the arrow. The step
  // must lead away from the corner, although the curve of this edge runs towards it.
  s.hand.Click({77, 77, 0}, VEXShift);
  EXPECT_GT(s.point->GetPosition().x, 65);
}

TEST(TranslatorDragTest, WireSurfaceAndCloudHoldIt) {
  for (const VEXMathTransformation& placement : placements) {
    TranslatorHand s(placement);
    VEXEdge* edge = nullptr;
    VEXBody* wire = CreateEdgeFromCurve(s.hand.Factory(), s.AddArc({{-100, 0, 0}, {100, 0, 0}}), edge);
    s.point->SetGeometry(wire, nullptr, 1);
    double half = 0.5;
    s.point->Set(half, 0);
    ExpectAt(s.point->GetPosition(), {0, 0, 0});
    s.hand.Drag({0, 0, 0}, {40, 20, 0});
    ExpectAt(s.point->GetPosition(), {40, 0, 0});
    s.hand.Drag({40, 0, 0}, {170, 0, 0});
    ExpectAt(s.point->GetPosition(), {100, 0, 0});

    VEXSurface* flat = s.AddFlat(400, 200);
    s.point->SetGeometry(flat, nullptr, 1);
    s.point->Set(flat->CreateParam(0.5, 0.5), nullptr, nullptr, 0, 1);
    s.hand.Drag({0, 0, 0}, {60, 40, 0});
    ExpectAt(s.point->GetPosition(), {60, 40, 0}, 0.02);
    // The border lies at y = 100. The point may not pass it, but has to come within 10 of it.
    s.hand.Drag({60, 40, 0}, {60, 190, 0}, VEXNoKey, 40);
    EXPECT_LE(s.point->GetPosition().y, 100);
    EXPECT_GT(s.point->GetPosition().y, 90);

    VEXMathSetOfPointsND points(3);
    for (int i = -20; i <= 20; ++i)
      for (int j = -20; j <= 20; ++j)
        points.AddPoint(VEXMathPoint(5 * i, 5 * j, 0));
    const auto cloud = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(points));
    s.point->SetGeometry(cloud, nullptr, 1);
    // The cloud has points every 5 mm, so neither target is one of them: the nearest to (42, 21)
    // is (40, 20). The small tolerance demands a place between the points.
    for (const VEXMathPoint& to : {VEXMathPoint(42, 21, 0), VEXMathPoint(-33, 52, 0)}) {
      s.hand.Drag(s.point->GetPosition(), to, VEXNoKey, 10);
      ExpectAt(s.point->GetPosition(), to, 0.05);
    }
  }
}

TEST(TranslatorDragTest, ItPassesFromOneScanLineToTheNextWithoutAJump) {
  // The scans are 5 mm apart, but their points only 0.5, and they lie on a cylinder of radius 80
  // whose top touches the origin. The nearest neighbours of a place therefore tend to come from
  // one scan line, which says nothing about the shape across it.
  VEXMathSetOfPointsND scans(3);
  for (int x = -50; x <= 50; x += 5)
    for (double y = -50; y <= 50; y += 0.5)
      scans.AddPoint(VEXMathPoint(x, y, std::sqrt(6400 - y * y) - 80));
  const auto cloud = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(scans));
  TranslatorHand s;
  s.point->SetGeometry(cloud, nullptr, 1);
  s.hand.Scale(0.1);
  s.hand.Centre({0, 0, 0});
  s.hand.Move({0, 0, 0});
  s.hand.Down();
  for (int i = 1; i <= 12; ++i) {
    s.hand.Move({1.0 * i, 0.5 * i, 0});
    // Each move goes 1 mm across the scans, so the way passes the lines at 5 and 10. Jumping to
    // the nearest line would be up to 2 mm off.
    ExpectAt(s.point->GetPosition(), {1.0 * i, 0.5 * i, std::sqrt(6400 - 0.25 * i * i) - 80}, 0.05);
  }
  s.hand.Up();
}

TEST(TranslatorDragTest, OverASurfaceItGoesAsFarAsTheHandWhereverItIs) {
  VEXMathGridOfPoints poles(7, 7);
  // The poles are evenly spaced, but a cubic sheet does not run evenly over them: near its border
  // the same change of parameter leads further than in the middle. Starting at 0 and at 0.5 shows
  // that the way is measured in space and not in parameters.
  for (int k = 0; k < 49; ++k)
    poles.SetPoint(k / 7, k % 7, VEXMathPoint(k / 7 * 100 / 6. - 50, k % 7 * 100 / 6. - 50, 0));
  for (const double u : {0., 0.5}) {
    TranslatorHand s;
    VEXSurface* sheet = s.hand.Factory()->CreateNurbsSurface({3, 0, 4}, {3, 0, 4}, 0, poles, nullptr);
    s.point->SetGeometry(sheet, nullptr, 1);
    s.point->Set(sheet->CreateParam(u, 0.5), nullptr, nullptr, 0, 1);
    const VEXMathPoint start = s.point->GetPosition(), end = start + VEXMathVector(10, 5, 0);
    s.hand.Drag(start, end, VEXNoKey, 1);
    ExpectAt(s.point->GetPosition(), end);
  }
}

TEST(TranslatorDragTest, OnANarrowBentSurfaceItKeepsUpWithAFastHand) {
  TranslatorHand s;
  VEXMathGridOfPoints poles(9, 2); // half a ring, 10 wide
  for (int k = 0; k < 18; ++k) {
    // k / 2 is a whole number from 0 to 8, so the angle goes from 0 to half a turn; k % 2 chooses
    // the inner radius of 95 or the outer one of 105.
    const double radius = 95 + 10 * (k % 2), angle = k / 2 * VEXPI / 8;
    poles(k / 2, k % 2) = {radius * std::cos(angle), radius * std::sin(angle), 0};
  }
  VEXSurface* ring = s.hand.Factory()->CreateNurbsSurface({3, 0, 6}, VEXKnotVector(1), 0, poles, nullptr);
  const auto at = [ring](double u) { return ring->EvalPoint(ring->CreateParam(u, 0.5)); };
  s.point->SetGeometry(ring, nullptr, 1);
  s.point->Set(ring->CreateParam(0.1, 0.5), nullptr, nullptr, 0, 1);
  s.hand.Move(at(0.1));
  s.hand.Down();
  // The straight way between two of these places leads across the hole of the ring, so the point
  // cannot simply follow it but has to go round on the surface.
  for (const double u : {0.25, 0.5, 0.75, 0.9}) {
    s.hand.Move(at(u));
    ExpectAt(s.point->GetPosition(), at(u), 0.1);
  }
  const VEXMathPoint last = s.point->GetPosition();
  s.hand.Move({-30, 10, 0}); // inside the ring
  // The hand is far off the ring now. The point may slide a little, but no further than the ring
  // is wide.
  ExpectAt(s.point->GetPosition(), last, 10);
  s.hand.Up();
}

TEST(TranslatorDragTest, DrawnOverTheEdgeOfAGutterItComesBackWithTheHand) {
  TranslatorHand s;
  VEXMathGridOfPoints poles(10, 4);
  for (int i = 0; i < 10; ++i)
    for (int j = 0; j < 4; ++j)
      poles(i, j) = {100 * std::cos(VEXPI * i / 9), 60. * j, -100 * std::sin(VEXPI * i / 9)};
  VEXSurface* gutter = s.hand.Factory()->CreateNurbsSurface({3, 0, 7}, {3, 0, 1}, 0, poles, nullptr);
  for (const bool perspective : {false, true}) {
    s.hand.Look({-1, 0, -0.4}, {0, 0, 1}, perspective);
    s.hand.Scale(0.5);
    s.hand.Centre({0, 90, -50});
    s.point->SetGeometry(gutter, nullptr, 1);
    s.point->Set(gutter->CreateParam(0.06, 0.5), nullptr, nullptr, 0, 1);
    const VEXMathPoint start = s.point->GetPosition();
    s.hand.Move(start);
    s.hand.Down();
    // At 60 the hand is above the near rim, and its line of sight passes over it to the far wall.
    // The point must not be lost over there, for at 0 it has to be back at its start.
    for (const int up : {20, 40, 60, 30, 0})
      s.hand.Move(start + VEXMathVector(0, 0, up));
    s.hand.Up();
    ExpectAt(s.point->GetPosition(), start, 1);
  }
}

TEST(TranslatorDragTest, ItLeavesAPlaceWhereItsSupportStandsStill) {
  const VEXMathPoint to(0, 50, 0);
  for (const int kind : {0, 1, 2}) {
    TranslatorHand s;
    // Two poles in one place make the derivative zero at the start, so a step computed from the
    // tangent alone would never get away.
    VEXCurve* curve = s.AddArc({{0, 0, 0}, {0, 0, 0}, {0, 100, 0}}); // begins with two poles in one
    VEXEdge* edge = nullptr;
    VEXGeometry* const supports[] = {CreateEdgeFromCurve(s.hand.Factory(), curve, edge), edge, curve};
    s.point->SetGeometry(supports[kind], nullptr, 1);
    s.hand.Drag({0, 0, 0}, to);
    ExpectAt(s.point->GetPosition(), to, 0.1);
  }
  TranslatorHand s; // the tip of a sheet with three sides
  VEXMathGridOfPoints poles(3, 3);
  // For i = 0 the three poles all fall on the origin. At this tip the second parameter moves
  // nothing, and only the first leads out of it.
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      poles(i, j) = {50. * i, 40. * i * (j - 1), 0};
  s.point->SetGeometry(s.hand.Factory()->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, poles, nullptr),
                       nullptr, 1);
  s.hand.Drag({0, 0, 0}, {40, 10, 0});
  ExpectAt(s.point->GetPosition(), {40, 10, 0}, 1);
}

TEST(TranslatorDragTest, ItsOwnerMayEndItWhileItIsTold) {
  for (const std::string& when : {begins, moves, ends, clicked}) {
    TranslatorHand s;
    s.Free({0, 0, 0});
    s.ear.Then([&](VEXCommand*, VEXNotification* told) {
      if (told->IsA() == when)
        s.point->CleanDependencies(), s.point->RequestDelayedDestruction();
    });
    // A drag would carry the point away from the origin and the click would miss it, so the case
    // of the click goes without one.
    if (when != clicked)
      s.hand.Drag({0, 0, 0}, {30, 0, 0}, VEXNoKey, 3);
    s.hand.Click({0, 0, 0});
    s.Heard();
    s.hand.Click({30, 0, 0});
    EXPECT_EQ(s.Heard(), Events{}) << when;
  }
}

TEST(TranslatorDragTest, HoweverOftenTheMouseTellsItsPlaceItEndsUnderTheHand) {
  for (const bool perspective : {false, true})
    for (const int moves : {1, 3, 20}) {
      TranslatorHand s(ShownTurned());
      s.hand.Look(ShownTurned() * VEXMathDirection(0.3, 0.2, -1), ShownTurned() * VEXMathJ, perspective);
      s.hand.Scale(0.5);
      s.hand.Centre({0, 0, 0});
      // The curve also bends in depth, between poles at z = -60 and 60, so equal ways on the
      // screen are not equal ways along it.
      VEXCurve* curve = s.AddArc({{-100, -20, 0}, {-40, 60, -60}, {30, -50, 60}, {100, 30, 20}});
      VEXCrvLimits ends;
      curve->GetLimits(ends);
      const auto at = [&](double ratio) {
        VEXCrvParam param;
        param.SetParam(ratio, ends);
        return curve->EvalPoint(param);
      };
      s.point->SetGeometry(curve, nullptr, 1);
      s.point->Set(at(0.2), nullptr, nullptr, nullptr, nullptr, 1);
      for (const double ratio : {0.75, 0.2}) {
        // The same way there and back in 1, 3 or 20 moves. Errors that add up from move to move
        // would show with many, a coarse estimate with one.
        s.hand.Drag(s.point->GetPosition(), at(ratio), VEXNoKey, moves);
        ExpectAt(s.point->GetPosition(), at(ratio));
      }
    }
}

TEST(TranslatorDragTest, InAPlaneSeenNearlyFromItsEdgeItComesBackWithTheHand) {
  TranslatorHand s;
  s.hand.Look({0.3, 1, -0.1}, {0, 0, 1});
  s.hand.Scale(0.5);
  s.hand.Centre({0, 0, 0});
  s.Free({0, 0, 0});
  s.hand.Move({0, 0, 0});
  s.hand.Down();
  // A small rise on the screen is a long way in depth. At (30, 0, 5) the line of sight meets the
  // plane only at (45, 50, 0), so 5 mm of height become 50 mm of depth, and small errors grow
  // alike.
  for (const double way : {10, 20, 30, 20, 10, 0})
    s.hand.Move({way, 0, way / 6});
  s.hand.Up();
  ExpectAt(s.point->GetPosition(), {0, 0, 0});
}

TEST(TranslatorDragTest, AlongACurveSeenNearlyFromItsEndItKeepsUpWithTheHand) {
  TranslatorHand s;
  s.hand.Look({1, -0.03, -0.03}, {0, 0, 1});
  s.hand.Centre({0, 0, 0});
  s.point->SetGeometry(s.AddArc({{0, 0, 0}, {60, 0, 0}, {60, 60, 0}}), nullptr, 1);
  // The place on the curve at a quarter of its parameter: x = 60 * (2 * 0.25 * 0.75 + 0.0625) =
  // 26.25 and y = 60 * 0.0625 = 3.75. The view looks almost along the start of the curve, so the
  // hand hardly moves on the screen on its way there.
  const VEXMathPoint to(26.25, 3.75, 0);
  s.hand.Drag({0, 0, 0}, to, VEXNoKey, 1);
  ExpectAt(s.point->GetPosition(), to, 0.1);
}

TEST(TranslatorDragTest, AlongACurveSeenNearlyFromItsEndItLeapsOverNoBend) {
  TranslatorHand s;
  s.hand.Look({0.061, -0.9962, -0.061}, {0, 0, 1}); // 5 degrees beside the tangent
  s.hand.Scale(0.25);
  s.hand.Centre({0, 0, 0});
  const VEXMathPlane ground({0, 0, 0}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0));
  VEXCurve* circle = s.hand.Factory()->CreateCircle(ground, 60);
  s.point->SetGeometry(circle, nullptr, 1);
  // A sixth of the circle on from the start. The place opposite, at y = -51.96, is 104 mm away in
  // space but only about 9 across this view, so a step that is too long can easily end on the
  // wrong side.
  const VEXMathPoint from(-60, 0, 0), to(-30, 30 * std::sqrt(3), 0);
  s.point->Set(circle->CreateParam(VEXPI));
  s.hand.Drag(from, to, VEXNoKey, 1);
  ExpectAt(s.point->GetPosition(), to, 1);
}
