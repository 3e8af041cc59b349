/*
 * Checks that surfaces and curves whose ends meet still meet after their control points are moved.
 * Some tests act as a user does, dragging and pushing buttons and then reading back the written
 * feature; others set a move on an Engine directly, run it and compare the moves of single points.
 * Round supplies the closed nets, in which the first and last columns coincide, so a test usually
 * looks at columns 0 and 12 together.
 */
#include <BRepCheck_Analyzer.hxx>

#include "ControlPointDesk.h"
#include "LifeCycleObject.h"
#include "VEXGeoFactory.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPResolution.h"
#include "VEXKyTopologyServices.h"

namespace {

/// Around an axis along X, from above: the seam is on top.
VEXMathGridOfPoints Round(double from, const std::vector<double>& radii) {
  // Twelve steps of 30 degrees and a thirteenth column that repeats the first. The modulo turns
  // column 12 into angle 0, so both ends are computed from the same number and coincide exactly,
  // which sin(2 * pi) in floating point would not give.
  constexpr int around = 13;
  VEXMathGridOfPoints net(static_cast<int>(radii.size()), around);
  for (int i = 0; i < net.GetNbRows(); ++i)
    for (int j = 0; j < around; ++j) {
      const double angle = 2 * VEXPI * (j % (around - 1)) / (around - 1);
      net(i, j) = VEXMathPoint(from + 10 * i, radii[i] * std::sin(angle), radii[i] * std::cos(angle));
    }
  return net;
}
// A radius of 0 draws a whole row together into one point, so the ball has a pole at each end,
// while the tube closes only along its seam.
const std::vector<double> tube{20, 20, 20, 20}, ball{0, 20, 25, 20, 0};

struct ClosedShape : testing::Test, ControlPointDesk {
  VEXISpecObject_var Add(const VEXMathGridOfPoints& net) {
    hand.Centre({20, 0, 0});
    return hand.AddSurface(net, 3, 3);
  }
  // Compares the first and last point of each row as written, then has the topology checked too,
  // as a net can close while the shape built from it is invalid.
  static void ExpectClosed(const VEXISpecObject_var& feature) {
    const VEXMathGridOfPoints net = Written(feature);
    for (int i = 0; i < net.GetNbRows(); ++i)
      EXPECT_NEAR(net(i, 0).DistanceTo(net(i, net.GetNbColumns() - 1)), 0, 1e-9) << i;
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(FindBodyInSpec(feature))).IsValid());
  }
};

} // namespace

// Each case edits a fresh feature: buttons that set the laws first, then the drag, then buttons
// that change the net once more. The shape has to be closed after the drag and again after the
// later buttons.
TEST_F(ClosedShape, WhereItClosesItsPointsMoveAsOne) {
  const VEXMathVector way(3, 4, 0);
  struct Case {
    const char* name;
    std::vector<double> radii;
    VEXMathPoint from;
    std::vector<const char*> before, after; // buttons
    const char* each = nullptr;             // what follows each move
  };
  const Case cases[] = {
      {"a point of the seam", tube, {10, 0, 20}, {}, {}},
      {"a pole", ball, {0, 0, 0}, {}, {}},
      {"by weights, and by others afterwards",
       ball,
       {20, 0, 25},
       {"SelectAllButton", "LinearLawButton"},
       {"BellLawButton"}},
      {"smoothed", ball, {20, 0, 25}, {}, {"SelectAllButton", "SmoothButton"}},
      {"the smallest part smoothed", ball, {20, 0, 25}, {}, {"SmoothButton"}},
      {"harmonised", tube, {10, 0, 20}, {}, {"SelectAllButton", "HarmonizeButton"}},
      {"harmonised each time", tube, {10, 0, 20}, {}, {}, "HarmonizeButton"},
      {"made symmetric", tube, {10, 0, 20}, {}, {"SelectAllButton", "SymmetryButton"}},
      {"put on a plane", tube, {10, 0, 20}, {}, {"PlaneProjectionButton"}},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    const VEXISpecObject_var feature = Add(Round(0, one.radii));
    Edit({feature});
    // The plane lies 3 beside the axis, so the tube is not its own mirror image in it.
    points->SetSymmetryPlane(hand.Add(hand.Factory()->CreatePlane(VEXMathPlane({0, 3, 0}, VEXMathDirection(0, 1, 0)))));
    for (const char* button : one.before)
      hand.Push(button);
    // Two clicks keep the button on, so that it acts after each move of the drag and not just
    // once.
    if (one.each)
      hand.PushTwice(one.each);
    Drag(one.from, way, 5);
    ExpectClosed(feature);
    const VEXMathGridOfPoints dragged = Written(feature);
    // Without this a drag that missed its point would pass, since an untouched net is closed as
    // well.
    EXPECT_FALSE(VEXKyIsSameGrid(dragged, Round(0, one.radii)));
    for (const char* button : one.after)
      hand.Push(button);
    ExpectClosed(feature);
    // Checks both ways at once: with later buttons the net must have changed again, without them
    // it must be what the drag left.
    EXPECT_EQ(VEXKyIsSameGrid(dragged, Written(feature)), one.after.empty());
    // The selection is emptied before its feature is removed, so that the panel does not go on
    // editing something that is gone. The next case then starts in the same place.
    Edit({});
    LifeCycleObject_var(feature)->remove();
  }
}

// The move is given to column 12 alone. With the levels at -1 both ends of the row go up by 4;
// with one border held at level 0 neither may move, because moving just one would open the seam.
TEST_F(ClosedShape, ABorderThatIsHeldHoldsWhatClosesWithIt) {
  const VEXMathVector up(0, 0, 4);
  for (const bool isHeld : {false, true}) {
    Engine engine;
    engine.Add(Round(0, tube));
    engine.store->SetElement(1, Add(Round(0, tube)));
    engine.store->SetContinuityLevels(1, -1, -1, isHeld ? 0 : -1, -1);
    engine.Select(1, 1, 12);
    engine.oper->SetMove(1, 1, 12, 0, up);
    EXPECT_EQ(engine.oper->Run(), S_OK);
    for (const int column : {0, 12})
      EXPECT_THAT(engine.Moved(1, 1, column), Moves(up * (isHeld ? 0. : 1.)));
  }
}

// The first tube ends at x = 30 with its row 3, where the second begins with its row 0. Dragging
// the seam point there has to carry along four points: both ends of that row in each tube.
TEST_F(ClosedShape, TwoThatAreLinkedStayClosed) {
  const VEXMathVector up(0, 0, 4);
  Engine engine;
  engine.Add(Round(0, tube));
  engine.Add(Round(30, tube));
  engine.FindLinks();
  engine.Select(1, 3, 12);
  engine.DragLinked(1, 3, 12, up);
  for (const int column : {0, 12}) {
    EXPECT_THAT(engine.Moved(1, 3, column), Moves(up));
    EXPECT_THAT(engine.Moved(2, 0, column), Moves(up));
  }
}

TEST_F(ClosedShape, BothEndsOfACurveGoWithTheHand) {
  const VEXMathGridOfPoints ring = Round(0, {20});
  const VEXISpecObject_var curve = hand.AddCurve({ring.GetPointArray(), ring.GetPointArray() + 13}, 3);
  // The ring lies in the plane x = 0, so looking along X makes the screen parallel to it, and a
  // drag in the screen plane can follow both Y and Z.
  hand.Look({1, 0, 0}, {0, 0, 1});
  hand.Scale(0.2);
  Set("Support", 5); // the screen
  Edit({curve});
  Drag({0, 0, 20}, {0, 3, 4}, 5);
  for (const int end : {0, 12})
    EXPECT_THAT(Written(curve)(end, 0) - ring(0, 0), Moves(VEXMathVector(0, 3, 4)));
  ExpectClosed(curve);
}

/// Both ends of the line that closes there go equally far, but for what is lost in computing it.
TEST_F(ClosedShape, AtAKinkThePointUnderTheHandStaysWithIt) {
  // In Y and Z each row runs from (0, 0) over (7, -20) and (-7, -20) back to (0, 0). The ends
  // coincide, but the lines leave them in different directions.
  VEXMathGridOfPoints tent(2, 4);
  for (int i = 0; i < 2; ++i)
    for (const int j : {0, 1, 2, 3})
      tent(i, j) = VEXMathPoint(10 * i, j == 1 ? 7 : j == 2 ? -7 : 0, j % 3 ? -20 : 0);
  for (const int column : {0, 3})
    for (const int row : {1, -1}) // the whole line
      for (const double way : {0.3, 1.1, 4.7}) {
        Engine engine;
        engine.Add(tent, true);
        engine.store->SetParameter(VEXKyCPSupportId, 1); // mesh lines
        engine.store->SetParameter(VEXKyCPCrossDiffusionLawId, VEXKyCPConstantLaw);
        // Follows the mesh line at the chosen end: (7, -20) for column 0 and (7, 20) for column 3,
        // before it is made a unit vector. Both ends are then expected to go along this one
        // direction, not each along its own.
        VEXMathVector along = column ? tent(0, 3) - tent(0, 2) : tent(0, 1) - tent(0, 0);
        along.Normalize();
        constexpr int towardsNextColumn = 2;
        engine.store->SetManipulationDirection(&along, towardsNextColumn);
        engine.oper->SetMove(1, row, column, towardsNextColumn, along * way);
        EXPECT_EQ(engine.oper->Run(), S_OK);
        for (const int end : {0, 3})
          EXPECT_THAT(engine.Moved(1, 1, end), Moves(along * way)) << column << ' ' << row << ' ' << way;
      }
}

// The hand goes up by 4, so with each of these laws the other points may rise by 0 to 4: none may
// overshoot and none may sink.
TEST_F(ClosedShape, NoPointRunsAheadOfTheHand) {
  const VEXMathVector up(0, 0, 4);
  for (const int law : {VEXKyCPLinearLaw, VEXKyCPConcaveLaw, VEXKyCPConvexLaw, VEXKyCPBellLaw}) {
    Engine engine;
    engine.Add(Round(0, tube), true);
    engine.store->SetParameter(VEXKyCPDiffusionLawId, law);
    engine.oper->SetTension(0.7);
    engine.oper->SetMove(1, 1, 11, 0, up); // beside the seam; the far side is four times as far from that
    EXPECT_EQ(engine.oper->Run(), S_OK);
    for (int column = 0; column < 13; ++column)
      EXPECT_THAT(engine.Moved(1, 1, column).z, testing::AllOf(testing::Ge(0), testing::Le(4))) << law << ' ' << column;
  }
}
