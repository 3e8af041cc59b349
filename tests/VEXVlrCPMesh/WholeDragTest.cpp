/*
 * Drags points, lines and handles of curves and sheets through the whole editor and compares the
 * nets before, during and after. The tests build shapes, open them with Edit, move the hand and
 * read the net twice: as shown and as written to the part. Many repeat one drag in different
 * numbers of moves or lead it back to its start, since the result may depend on where the hand is
 * but not on its way there. Others check that matches, laws and tensions agree with the drag and
 * leave the right number of undo steps.
 */
#include "ControlPointDesk.h"
#include "EnvironmentVariable.h"
#include "LifeCycleObject.h"
#include "VEXEventScope.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyCurveBasedServices.h"

namespace {

enum Button { MeshLinesButton = 1, CompassPlaneButton = 3, ScreenPlaneButton = 5 };

// Compares points of the same index, so both nets must have the same number of rows and columns.
double GetFarthest(const VEXMathGridOfPoints& from, const VEXMathGridOfPoints& to) {
  double farthest = 0;
  for (int k = 0; k < from.GetNbRows() * from.GetNbColumns(); ++k)
    farthest = std::max(farthest, from.GetPointArray()[k].DistanceTo(to.GetPointArray()[k]));
  return farthest;
}

/// A hand that takes a point of a shape of which all points are chosen.
struct WholeDrag : testing::Test, ControlPointDesk {
  VEXISpecObject_var EditCurve(const std::vector<VEXMathPoint>& poles, int degree = 0) {
    // Set before the shape is opened below, so that the editor starts with all points chosen.
    Settings().SetCptSelectionMode(1);
    const VEXISpecObject_var curve = hand.AddCurve(poles, degree);
    // Points are averaged as vectors from the origin; the result is the middle of the poles, on
    // which the view is centred.
    VEXMathVector middle;
    for (const VEXMathPoint& pole : poles)
      middle = middle + (pole - VEXMathO) / static_cast<double>(poles.size());
    hand.Centre(VEXMathO + middle);
    Edit({curve});
    return curve;
  }
  /// Tangentially, at the far end of the bent sheet.
  void Match(const VEXISpecObject_var& source, const VEXISpecObject_var& target) {
    const VEXEventScope act;
    const VEXIKyFeaturesFactory_var features(hand.Document()->GetPartContainer());
    // Takes the edge whose middle is nearest to (18, 15, 12). That is the middle of the last row
    // of Bent(), which runs from y 0 to 30 at x 18 and z 12. The nets set beside it begin at the
    // same place, so both sheets give the edge they share.
    const auto border = [&](const VEXISpecObject_var& sheet) {
      VEXListPtrVEXCell edges;
      FindBodyInSpec(sheet)->GetAllCells(edges, 1);
      const auto distance = [](const VEXCell* edge) {
        VEXMathPoint middle;
        edge->GetCentre(middle);
        return middle.DistanceTo({18, 15, 12});
      };
      return features->CreateBRepFeature(*std::ranges::min_element(edges, {}, distance), sheet);
    };
    constexpr int tangent = 3;
    VEXIKyCstFactory_var(hand.Document()->GetPartContainer())
        ->CreateMatch(border(source), border(target), tangent)
        ->Update();
  }
  static VEXMathGridOfPoints Bent() {
    VEXMathGridOfPoints bent(7, 4);
    // Seen along y the sheet runs out to x 32, then turns back over itself to x 18.
    const double x[] = {0, 10, 20, 30, 32, 26, 18}, z[] = {0, 2, 0, 1, 9, 15, 12};
    for (int i = 0; i < 7; ++i)
      for (int j = 0; j < 4; ++j)
        bent(i, j) = {x[i], 10. * j, z[i]};
    return bent;
  }
  const std::vector<VEXMathPoint> curl = {{0, 0, 0},   {20, 0, 0},  {40, 0, 0},  {60, 0, 0}, {80, 0, 0},
                                          {95, 10, 0}, {90, 25, 0}, {75, 25, 0}, {65, 18, 0}};
};

} // namespace

TEST_F(WholeDrag, ALineThatBendsBackGoesAlongTheSameHoweverOftenTheMouseTellsItsPlace) {
  Set("Support", ScreenPlaneButton);
  Set("DiffusionLaw", VEXKyCPConcaveLaw);
  const VEXISpecObject_var curve = EditCurve(curl, 3);
  const VEXMathGridOfPoints before = Shown(curve);
  const auto drag = [&](int moves) {
    Drag({60, 0, 0}, {10, 0, 0}, moves);
    const VEXMathGridOfPoints dragged = Shown(curve);
    EXPECT_NEAR(dragged(3, 0).DistanceTo({70, 0, 0}), 0, touch);
    // No pole may go farther than the hand, which moves by 10, even where the line bends back.
    EXPECT_LT(GetFarthest(before, dragged), 10 + touch) << moves;
    EXPECT_LT(GetFarthest(dragged, Written(curve)), touch);
    // Lets each call start from the same curve, so that results for different numbers of moves can
    // be compared.
    hand.Undo();
    return dragged;
  };
  const VEXMathGridOfPoints atOnce = drag(1);
  for (const int moves : {5, 20})
    EXPECT_LT(GetFarthest(atOnce, drag(moves)), touch) << moves;
  // Set from here to the end of the test, so the two drags below are compared with each other and
  // not with the earlier one.
  const EnvironmentVariable adjusted("VEXKyCPPostLawAdj"); // no law bends it later then
  EXPECT_LT(GetFarthest(drag(1), drag(20)), touch);
}

TEST_F(WholeDrag, AHandThatComesBackLeavesTheNetAsItWas) {
  const std::vector<VEXMathPoint> bent = {{0, 0, 0}, {20, 8, 0}, {40, 0, 0}, {60, 12, 0}, {80, 0, 0}};
  // Unit vector along the segment from pole 2 to pole 3, the direction of the hand on its whole
  // way.
  const VEXMathVector along = (bent[3] - bent[2]) / (bent[3] - bent[2]).Norm();
  for (const int support : {CompassPlaneButton, MeshLinesButton}) {
    Set("Support", support);
    Set("DiffusionLaw", VEXKyCPConvexLaw);
    const VEXISpecObject_var curve = EditCurve(bent, 3);
    const VEXMathGridOfPoints before = Shown(curve);
    const VEXMathPoint taken = bent[2] + along * (support == MeshLinesButton ? 2.5 : 0.2); // an arrow, or the plane
    hand.Move(taken);
    hand.Down();
    hand.Move(taken + along * 20);
    // Makes sure that the drag had hold of something; a net that did not move would pass the
    // checks below too.
    EXPECT_GT(GetFarthest(before, Shown(curve)), 15) << support;
    // Comes back past the start, to -12, before it ends there, so the sense of the drag turns
    // twice.
    for (const double way : {25, 18, 11, 4, -6, -12, -3, 0})
      hand.Move(taken + along * way);
    hand.Up();
    EXPECT_LT(GetFarthest(before, Shown(curve)), touch) << support;
    EXPECT_LT(GetFarthest(before, Written(curve)), touch) << support;
    // The next round opens an editor of its own, so this one is given up first.
    points->RequestDelayedDestruction();
    points = nullptr;
  }
}

TEST_F(WholeDrag, LinkedSheetsComeBackWithTheHandToo) {
  Settings().SetCptSelectionMode(1);
  Set("ManipulationFilter", 1); // lines
  Set("DiffusionLaw", VEXKyCPConvexLaw);
  Set("CrossDiffusionLaw", VEXKyCPConvexLaw);
  VEXMathGridOfPoints nets[] = {Net(5, 4), Net(5, 4, {40, 0, 0})};
  // Both bumps lie away from the common border, x 40, which is row 4 of the left net and row 0 of
  // the right one. The sheets still meet there.
  nets[0](2, 1).z = 8, nets[1](3, 2).z = -6;
  const VEXISpecObject_var left = hand.AddSurface(nets[0]), right = hand.AddSurface(nets[1]);
  hand.Centre({40, 15, 0});
  Edit({left, right});
  hand.Push("GlobalButton");
  // Between the points at y 10 and 20, so the hand takes the line and not a point.
  hand.Move({40, 13, 0}); // the common border
  hand.Down();
  for (const double way : {6, 14, 22, 30})
    hand.Move({40 + way, 13 + way / 2, 0});
  const VEXMathGridOfPoints far[] = {Shown(left), Shown(right)};
  for (const int side : {0, 1})
    EXPECT_GT(GetFarthest(nets[side], far[side]), 20);
  // The sheets must not come apart at the border while they are dragged.
  for (int j = 0; j < 4; ++j)
    EXPECT_NEAR(far[0](4, j).DistanceTo(far[1](0, j)), 0, 0.001);
  for (const double way : {11, 3, 0})
    hand.Move({40 + way, 13 + way / 2, 0});
  hand.Up();
  EXPECT_LT(GetFarthest(nets[0], Written(left)), touch);
  EXPECT_LT(GetFarthest(nets[1], Written(right)), touch);
}

TEST_F(WholeDrag, WhatChangesTheNetUnderTheHandIsWhereTheRestOfTheDragStarts) {
  Set("DiffusionLaw", VEXKyCPConstantLaw);
  const VEXISpecObject_var curve = EditCurve({{0, 0, 0}, {20, 0, 0}, {40, 0, 0}, {60, 0, 0}});
  hand.Move({40, 0, 0});
  hand.Down();
  hand.Move({40, 5, 0});
  VEXMathGridOfPoints other = Shown(curve);
  other(1, 0).z = 7;
  // Replaces the net in the middle of the drag, with the hand still down.
  Write(curve, other);
  hand.Move({40, 9, 0});
  hand.Move({40, 12, 0});
  hand.Up();
  const VEXMathGridOfPoints dragged = Shown(curve);
  // The net was replaced when the hand was at 5. The remaining 7 are added to it: y goes from 5 to
  // 12 and the height of 7 stays. Had the drag gone on from its first net, the height would be
  // lost.
  EXPECT_NEAR(dragged(1, 0).DistanceTo({20, 12, 7}), 0, touch);
  EXPECT_NEAR(dragged(2, 0).DistanceTo({40, 12, 0}), 0, touch);
}

TEST_F(WholeDrag, AMatchThatFollowsEachStepIsNoNewStart) {
  Settings().SetCptSelectionMode(1);
  const VEXMathGridOfPoints bent = Bent();
  for (const int law : {VEXKyCPConcaveLaw, VEXKyCPConvexLaw})
    for (const bool isHeld : {false, true}) { // the sheet under the hand, or the one beside it
      Set("Support", ScreenPlaneButton);
      Set("DiffusionLaw", law);
      const VEXISpecObject_var dragged = hand.AddSurface(bent, 3, 3),
                               beside = hand.AddSurface(Net(4, 4, {18, 0, 12}, {-1, 0, 0.2}), 3, 3);
      isHeld ? Match(dragged, beside) : Match(beside, dragged);
      // Looks along y, so the drag in x and z lies in the plane of the screen.
      hand.Look({0, 1, 0}, {0, 0, 1});
      hand.Scale(0.2);
      hand.Centre({20, 0, 5});
      Edit({dragged, beside});
      VEXMathGridOfPoints atOnce[2];
      // The single move has to come first, because its nets are what the longer drags are compared
      // with.
      for (const int moves : {1, 5, 20}) {
        Drag(bent(2, 0), {6, 0, 5}, moves);
        const VEXMathGridOfPoints now[] = {Written(dragged), Written(beside)};
        if (moves == 1)
          std::ranges::copy(now, atOnce);
        EXPECT_LT(GetFarthest(atOnce[0], now[0]), touch) << law << isHeld << moves;
        EXPECT_LT(GetFarthest(atOnce[1], now[1]), touch) << law << isHeld << moves;
        EXPECT_NEAR(now[0](2, 0).DistanceTo(bent(2, 0) + VEXMathVector(6, 0, 5)), 0, touch);
        hand.Undo();
      }
      points->RequestDelayedDestruction();
      points = nullptr;
      // The next round puts its sheets in the same place, where the hand would meet the old ones
      // as well.
      for (const VEXISpecObject_var& sheet : {dragged, beside})
        LifeCycleObject_var(sheet)->remove();
    }
}

TEST_F(WholeDrag, ASheetThatIsMatchedToItsNeighbourGoesAlongWithIt) {
  Settings().SetCptSelectionMode(1);
  Set("Support", ScreenPlaneButton);
  Set("ManipulationFilter", 1); // lines
  Set("DiffusionLaw", VEXKyCPConstantLaw);
  const VEXMathGridOfPoints bent = Bent();
  const VEXISpecObject_var dragged = hand.AddSurface(bent, 3, 3),
                           beside = hand.AddSurface(Net(4, 4, {18, 0, 12}, {-1, 0, 0.2}), 3, 3);
  Match(beside, dragged);
  const VEXMathGridOfPoints before = Written(beside);
  hand.Look({0, 1, 0}, {0, 0, 1});
  hand.Scale(0.2);
  hand.Centre({20, 0, 5});
  Edit({dragged, beside});
  hand.Push("GlobalButton");
  // Between rows 2 and 3 the profile climbs from 0 to 1 over 10, so 3 along x means 0.3 up: the
  // hand starts on the segment, not on a point.
  Drag(bent(2, 0) + VEXMathVector(3, 0, 0.3), {6, 0, 5}, 3);
  const VEXMathGridOfPoints after = Written(beside);
  // Row 0 is the matched border and row 3 the far end. Both must move by exactly the way of the
  // hand, so the sheet beside is carried along and not just stretched.
  for (const int row : {0, 3})
    EXPECT_NEAR(after(row, 0).DistanceTo(before(row, 0) + VEXMathVector(6, 0, 5)), 0, touch) << row;
}

TEST_F(WholeDrag, TheNetThatAMatchBringsBackIsTheOneOnShow) {
  Settings().SetCptSelectionMode(1);
  // The last row lies at x 18, where the other sheet begins and where Match looks for the edges.
  // The waves give the button something to even out.
  VEXMathGridOfPoints bumpy = Net(4, 4, {-12, 0, 12});
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      bumpy(i, j).z += 5 * std::sin(2 * i + 3 * j);
  const VEXISpecObject_var sheet = hand.AddSurface(bumpy), beside = hand.AddSurface(Net(4, 4, {18, 0, 12}));
  Match(beside, sheet);
  Edit({sheet, beside});
  for (int time = 1; time <= 3; ++time) {
    hand.Push("HarmonizeButton");
    EXPECT_LT(GetFarthest(Written(beside), Shown(beside)), touch) << time;
  }
}

TEST_F(WholeDrag, ADragThatMovesNothingIsNoStep) {
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
  Edit({sheet});
  Drag({10, 10, 0}, {3, 3, 0});
  constexpr int tangent = 2;
  points->SetContinuityValues(sheet, tangent, tangent, tangent, tangent); // that holds all points
  const VEXMathGridOfPoints held = Written(sheet);
  Drag(held(2, 2), {3, 3, 0});
  EXPECT_LT(GetFarthest(held, Written(sheet)), touch);
  // One undo has to take back the first drag. If the held drag had left a step, that step would go
  // instead and the net would stay as it was held.
  hand.Undo();
  EXPECT_LT(GetFarthest(Net(4, 4), Written(sheet)), touch);
}

TEST_F(WholeDrag, ALawThatChangesNothingIsNoStep) {
  Set("ManipulationFilter", 1); // lines
  Set("DiffusionLaw", VEXKyCPConvexLaw);
  const VEXISpecObject_var sheet = hand.AddSurface(Net(5, 5));
  hand.Centre({20, 20, 0});
  Edit({sheet});
  Drag({20, 17, 0}, {6, 3, 0}, 8); // its middle row
  const VEXMathGridOfPoints dragged = Shown(sheet);
  EXPECT_GT(GetFarthest(Net(5, 5), dragged), 5);
  changes = 0;
  hand.Push("CrossLinearLawButton"); // nothing is chosen across it
  EXPECT_EQ(changes, 0);
  hand.Push("ConcavLawButton");
  EXPECT_EQ(changes, 1);
  hand.Push("ConvexLawButton");
  EXPECT_LT(GetFarthest(dragged, Shown(sheet)), 1e-9) << "as it was dragged";
  // Three steps: the drag, the concave law and the convex law. The cross law changed nothing and
  // has none.
  hand.Undo(3);
  EXPECT_LT(GetFarthest(Net(5, 5), Written(sheet)), touch);
}

TEST_F(WholeDrag, ATensionLedByAHandIsOneStep) {
  Set("DiffusionLaw", VEXKyCPLinearLaw);
  const VEXISpecObject_var curve = EditCurve({{0, 0, 0}, {20, 0, 0}, {40, 0, 0}, {60, 0, 0}, {80, 0, 0}});
  Drag({40, 0, 0}, {0, 20, 0}, 3);
  const VEXMathGridOfPoints dragged = Written(curve);
  // The tension handle is a command among those of the editor, found by its name.
  VEXKyTangencyManagement* tension = nullptr;
  for (VEXCommand* part : points->GetCommandList())
    if (part->GetName() == VEXString("VEXKyCmdCPTension"))
      tension = dynamic_cast<VEXKyTangencyManagement*>(part);
  ASSERT_TRUE(tension);
  VEXMathPoint place;
  tension->GetPosition(place);
  hand.Look({-1, 0, 0}, {0, 0, 1}); // across its ruler, which is 32 mm long now
  hand.Scale(0.2);
  hand.Centre(place);
  // 16 along y is half the length of the ruler.
  const VEXMathPoint cursor = place + VEXMathVector(0, 16, -2.8);
  changes = 0;
  hand.Move(cursor);
  hand.Down();
  for (int i = 1; i <= 10; ++i) // each an event of its own
    hand.Move(cursor + VEXMathVector(0, 0.8 * i, 0));
  hand.Up();
  // Each move of the hand changes the shape once, but the one undo below has to take all ten back
  // together.
  EXPECT_EQ(changes, 10);
  EXPECT_GT(GetFarthest(dragged, Written(curve)), 1);
  hand.Undo();
  EXPECT_LT(GetFarthest(dragged, Written(curve)), touch);
}

TEST_F(WholeDrag, ASegmentLedAlongItselfTakesItsNearPointAlongInEveryView) {
  Set("Support", MeshLinesButton);
  Set("ManipulationFilter", 1); // lines
  const VEXMathPoint poles[] = {{0, -40, 0}, {30, -30, 5}, {60, -45, 0}, {90, -30, 0}, {130, -40, 3}};
  for (const bool ends : {false, true}) // from its low end, and from its high one
    for (const double degrees : {0., 1., -1.}) {
      const VEXISpecObject_var curve = hand.AddCurve({std::begin(poles), std::end(poles)}, 3);
      Edit({curve});
      const double turn = degrees * VEXDegreeToRadian;
      // The view is turned by one degree either way as well, so the result cannot rest on the
      // segment having one particular direction on the screen.
      hand.Look({0, 0, -1}, {std::sin(turn), std::cos(turn), 0});
      hand.Scale(0.2);
      hand.Centre({60, -40, 0});
      // Gives near 1 and far 2, or the other way round, so the same segment is taken from both
      // sides.
      const int near = ends ? 2 : 1, far = 3 - near;
      const VEXMathVector along = (poles[far] - poles[near]) * 0.3;
      // Starts a third of the way from the near point and moves by 0.3 of the segment; the near
      // point has to follow by the same vector.
      Drag(poles[near] + (poles[far] - poles[near]) / 3, along);
      EXPECT_NEAR(Shown(curve)(near, 0).DistanceTo(poles[near] + along), 0, 0.01) << near << ' ' << degrees;
      LifeCycleObject_var(curve)->remove();
    }
}

TEST_F(WholeDrag, TheEndOfACurveLeadsAllPointsTheSameWayInEveryView) {
  Set("Support", MeshLinesButton);
  const VEXMathPoint poles[] = {{0, 0, 0}, {30, 10, 0}, {60, -10, 0}, {90, 5, 0}};
  for (const double degrees : {0., 1., -1.}) {
    const VEXISpecObject_var curve = EditCurve({std::begin(poles), std::end(poles)});
    const double turn = degrees * VEXDegreeToRadian;
    hand.Look({0, 0, -1}, {std::sin(turn), std::cos(turn), 0});
    hand.Scale(0.2);
    hand.Centre({45, 0, 0});
    for (const int sense : {1, -1}) { // the arrow towards the next point, and the one away from it
      const VEXMathVector along = (poles[1] - poles[0]) * (0.1 * sense);
      Drag(poles[0] + along, along * 2);
      EXPECT_NEAR(Shown(curve)(0, 0).DistanceTo(poles[0] + along * 2), 0, 0.01);
      // Pole 1 goes as far as the end does, but along its own segment: the end moves by 2 * 0.1 of
      // (30, 10), about 6.3, and pole 1 by 6.3 in the direction of (30, -20), or against it for
      // the sense -1.
      const VEXMathVector next = (poles[2] - poles[1]) / (poles[2] - poles[1]).Norm() * (2 * along.Norm() * sense);
      EXPECT_NEAR(Shown(curve)(1, 0).DistanceTo(poles[1] + next), 0, 0.01) << degrees << ' ' << sense;
      hand.Undo();
    }
    LifeCycleObject_var(curve)->remove();
  }
}

TEST_F(WholeDrag, AShapeThatGotAnotherKnotMeanwhileComesBackWhole) {
  std::vector<VEXMathPoint> poles;
  for (int i = 0; i < 7; ++i)
    poles.emplace_back(10 * i, i % 3, 0);
  const VEXISpecObject_var curve = EditCurve(poles, 3);
  const VEXMathGridOfPoints before = Written(curve);
  hand.Move({30, 0, 0});
  hand.Down();
  hand.Move({30, 4, 0});
  // Eight poles of degree 3 make five spans, one more than the seven poles of the curve have.
  const VEXKnotVector more(3, 0, 5);
  // Gives the curve another number of poles while the hand holds it, so the undo of the drag has
  // to bring back the knots as well as the points.
  ASSERT_EQ(VEXKyCPServices::ModifyGeometry(curve, Net(8, 1), &more, nullptr, 0, nullptr, 1, 1), S_OK);
  hand.Move({30, 8, 0});
  hand.Up();
  ASSERT_EQ(Written(curve).GetNbRows(), 8);
  hand.Undo();
  EXPECT_LT(GetFarthest(before, Written(curve)), touch);
  // Checked apart from the distance, which just looks at the seven points of the earlier net.
  EXPECT_EQ(VEXKyCPNetData(curve).u->GetNumberOfVertices(), 7);
  hand.Redo();
  EXPECT_EQ(VEXKyCPNetData(curve).u->GetNumberOfVertices(), 8);
}

TEST_F(WholeDrag, ATagLeavesTheLineUnderItToTheHand) {
  withTags = 1;
  Set("ManipulationFilter", 1); // lines
  VEXMathGridOfPoints net(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j)
      net(i, j) = {20. * i, 20. * j, 5 * std::sin(0.9 * i) + 4 * std::cos(0.7 * j)};
  const VEXISpecObject_var sheet = hand.AddSurface(net, 3, 3);
  Edit({sheet});
  hand.Look({0.5, 0, -0.8}, {0, 1, 0});
  // On the line of column 2, a third of the way from the border row to the row before it, in an
  // oblique view of a wavy net.
  Drag(net(4, 2) + (net(3, 2) - net(4, 2)) / 3, {0, 15, 0});
  EXPECT_GT(Shown(sheet)(4, 2).DistanceTo(net(4, 2)), 5);
  int levels[4];
  // The drag must not have worked as a click on a tag, which would show in the levels of the four
  // borders.
  points->GetContinuityValues(sheet, levels[0], levels[1], levels[2], levels[3]);
  EXPECT_THAT(levels, testing::Each(0)) << "all borders are free";
}

TEST_F(WholeDrag, ALawWhoseWorkAMatchTakesBackIsNoStep) {
  Set("ManipulationFilter", 1); // lines
  Set("DiffusionLaw", VEXKyCPConvexLaw);
  const VEXISpecObject_var sheet = hand.AddSurface(Net(5, 5, {18, 0, 12})),
                           beside = hand.AddSurface(Net(5, 5, {-22, 0, 12}));
  Match(sheet, beside);
  hand.Centre({18, 20, 12});
  Edit({sheet});
  // Between two points of the row at x 18, which the match ties to the other sheet; the way leads
  // along that border.
  Drag({18, 17, 12}, {0, 3, 0}, 8); // the border
  hand.Push("ConcavLawButton");
  // Nothing at all is left to undo, so neither the drag of the matched border nor the law may have
  // left a step.
  EXPECT_EQ(VEXDiaNoEngine::GetNoEngine()->GetLastUndoRequest(), nullptr);
}
