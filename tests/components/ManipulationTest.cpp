/*
 * Tests functions that turn a mouse position into a place on a mesh, a curve or a surface, and
 * those that find the directions in which a point may move there. The functions take no view as an
 * argument, so a VEXDriver that is alive in a test decides what counts as seen; without one the
 * whole mesh counts. Mouse positions are mostly given as points in a plane, and expected results
 * are worked out from simple shapes. The geometry tests share a fixture that also checks that no
 * object is left behind in the factory.
 */
#include <climits>

#include "Placement.h"
#include "VEX3DViewpoint.h"
#include "VEXDriver.h"
#include "VEXIndicator.h"
#include "VEXKy3DPointRep.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyShowInPart.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

const VEXMathPlane ground;

/// Points every 100 mm, from the origin on: X by column, Y by row.
VEXMathGridOfPoints MeshOfPoints(int rows, int columns) {
  VEXMathGridOfPoints mesh(rows, columns);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      mesh.SetPoint(i, j, VEXMathPoint(100 * j, 100 * i, 0));
  return mesh;
}

// Runs one search and keeps all it gives back. The indexes start at 7 and the squared distance at
// -1, values that no search in these small meshes gives, so an output left unwritten shows up. In
// a result, row and column together name a point; -1 as the column means a line along that row,
// and -1 as the row a line along that column.
struct Closest {
  int row = 7, column = 7, segmentRow = 7, segmentColumn = 7;
  VEXMathPoint point;
  double squareDistance = -1;
  HRESULT result; // last, since finding it fills the others
  Closest(const VEXMathGridOfPoints& mesh, const VEXMathPoint& mouse, int filter = VEXKyPointsAndMeshLines)
      : result(GetClosestPoint(ground, mouse, mesh, point, row, column, squareDistance, VEXKyManipulationFilter(filter),
                               &segmentRow, &segmentColumn)) {}
};

// Owns the array that GetElementDirections allocates, so that it is freed also when an assertion
// leaves the test early. Copying is ruled out because two owners would delete the same array.
struct Directions {
  VEXMathVector* all = nullptr;
  short count = 0;
  Directions() = default;
  Directions(const Directions&) = delete;
  Directions& operator=(const Directions&) = delete;
  ~Directions() { delete[] all; }
};

} // namespace

TEST(MeshPointTest, TheMouseTakesThePointOrTheLineOfTheMeshThatIsNearest) {
  const VEXMathGridOfPoints mesh = MeshOfPoints(3, 4);
  // Filter 0 takes points and lines, 1 points only and 2 lines only. Segments are 100 long, so an
  // eighth is 12.5: at X 12 the mouse takes the point, at 13 the line. The last two columns are
  // the nearer and the farther end of the segment that was hit; for a point there is no other end.
  const struct {
    VEXMathPoint mouse;
    int filter, row, column;
    VEXMathPoint point, current, other;
  } cases[] = {
      {{12, 1, 0}, 0, 0, 0, {0, 0, 0}, {0, 0, 0}, {}}, // within an eighth of the segment
      {{13, 1, 0}, 0, 0, -1, {13, 0, 0}, {0, 0, 0}, {100, 0, 0}},
      {{187, 101, 0}, 0, 1, -1, {187, 100, 0}, {200, 100, 0}, {100, 100, 0}},
      {{188, 101, 0}, 0, 1, 2, {200, 100, 0}, {200, 100, 0}, {}},
      {{301, 130, 0}, 0, -1, 3, {300, 130, 0}, {300, 100, 0}, {300, 200, 0}},
      {{301, 180, 0}, 0, -1, 3, {300, 180, 0}, {300, 200, 0}, {300, 100, 0}},
      {{45, 1, 0}, 1, 0, 0, {0, 0, 0}, {0, 0, 0}, {}},
      {{1, 1, 0}, 2, 0, -1, {1, 0, 0}, {0, 0, 0}, {100, 0, 0}}, // of equal ones the first
      {{-50, -50, 0}, 2, 0, -1, {0, 0, 0}, {0, 0, 0}, {100, 0, 0}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.mouse.x << ' ' << c.mouse.y << " filter " << c.filter);
    Closest found(mesh, c.mouse, c.filter);
    ASSERT_EQ(found.result, S_OK);
    EXPECT_EQ(found.row, c.row);
    EXPECT_EQ(found.column, c.column);
    ExpectNear(found.point, c.point);
    EXPECT_NEAR(found.squareDistance, c.point.SquareDistanceTo(c.mouse), 1e-6);

    VEXMathPoint current, other;
    // Starts at 9, so that it matches neither answer unless the function writes it.
    unsigned char isPoint = 9;
    EXPECT_EQ(GetCurrentAndOtherPoint(mesh, found.row, found.column, found.segmentRow, found.segmentColumn, current,
                                      other, isPoint),
              S_OK);
    EXPECT_EQ(isPoint, c.row >= 0 && c.column >= 0);
    ExpectNear(current, c.current);
    ExpectNear(other, c.other);
  }
  // Neither line is parallel to an axis here, and the last point is (100.4, 101.2). Past it, the
  // last row and the last column both end in that point and are equally far from the mouse but for
  // rounding. The row has to win each time, or the choice would flicker while the mouse moves.
  VEXMathGridOfPoints slanted(2, 2);
  for (int k = 0; k < 4; ++k)
    slanted.SetPoint(k / 2, k % 2, {97.3 * (k % 2) + 3.1 * (k / 2), 103.9 * (k / 2) - 2.7 * (k % 2), 0});
  for (int i = 0; i < 50; ++i) { // beyond the last point, where two lines end
    const Closest beyond(slanted, {110 + 0.73 * i, 107 + 0.61 * i, 0}, VEXKyMeshLinesOnly);
    EXPECT_TRUE(beyond.row == 1 && beyond.column == -1) << i;
  }
  // A single point makes no segment, and the search fails even though this filter admits points.
  EXPECT_EQ(Closest(MeshOfPoints(1, 1), {}).result, E_FAIL);
  EXPECT_EQ(Closest(MeshOfPoints(0, 0), {}).result, E_FAIL);
}

TEST(MeshPointTest, WhatIsNotOnTheMeshHasNoEnds) {
  const VEXMathGridOfPoints mesh = MeshOfPoints(2, 3);
  // The mesh has rows 0 to 1 and columns 0 to 2. The cases name no line at all, a row or column
  // past the end, or a segment outside its line. The limits of int are among them because negating
  // the one or adding to the other overflows, so they must be refused before such arithmetic.
  const struct {
    int row, column, segmentRow, segmentColumn;
  } cases[] = {{-1, -1, 0, 0}, {2, 0, 0, 0},  {0, 3, 0, 0},        {0, -1, 0, 2},
               {0, -1, 0, -3}, {-1, 0, 1, 0}, {-1, 0, INT_MIN, 0}, {-1, 0, INT_MAX, 0}};
  for (auto c : cases) {
    VEXMathPoint current, other;
    unsigned char isPoint = 1;
    EXPECT_EQ(GetCurrentAndOtherPoint(mesh, c.row, c.column, c.segmentRow, c.segmentColumn, current, other, isPoint),
              E_FAIL)
        << c.row << ' ' << c.column << ' ' << c.segmentRow << ' ' << c.segmentColumn;
    // The flag is cleared on failure too, so a caller can't take an old 1 for a point.
    EXPECT_EQ(isPoint, 0);
  }
}

TEST(MeshPointTest, WhatIsOutOfViewIsNotTaken) {
  for (const bool isTurned : {false, true})
    for (const bool perspective : {false, true}) {
      SCOPED_TRACE(testing::Message() << isTurned << perspective);
      VEXDriver hand; // 800 by 600
      const VEXMathTransformation placement = isTurned ? ShownTurned() : VEXMathTransformation();
      hand.Place(placement);
      hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0), perspective);
      hand.Scale(1);
      hand.Centre({0, 0, 0}); // X from -400 to 400, Y from -300 to 300
      // One line runs at Y 0 and one at Y 310, just above the view. Both reach from X -100 to X
      // 500, which is 100 past its right border.
      VEXMathGridOfPoints mesh(2, 2);
      mesh.SetPoint(0, 0, {-100, 0, 0}), mesh.SetPoint(0, 1, {500, 0, 0});
      mesh.SetPoint(1, 0, {-100, 310, 0}), mesh.SetPoint(1, 1, {500, 310, 0});

      const Closest above(mesh, {0, 300, 0}, VEXKyMeshLinesOnly); // the line at 310 is nearest, but can't be seen
      ASSERT_EQ(above.result, S_OK);
      // The line at 310 is only 10 away but out of view. Of those that are seen, the one at X -100
      // is 100 away and the one at Y 0 is 300 away. The first is taken, and its nearest seen point
      // is at the upper border.
      ExpectNear(above.point, {-100, 300, 0}, 0.01);
      const Closest right(mesh, {500, 1, 0}, VEXKyMeshLinesOnly); // a line ends with the view
      ExpectNear(right.point, {400, 0, 0}, 0.01);
      // An eighth of the 500 mm that are seen belongs to the point.
      EXPECT_EQ(Closest(mesh, {-39, 0, 0}).column, 0);
      // An eighth of 500 is 62.5, so the limit lies at X -37.5, between -39 and -36. Measured on
      // the whole 600 mm it would be 75 and lie at -25, and both would give the point.
      EXPECT_EQ(Closest(mesh, {-36, 0, 0}).column, -1);

      // The view now covers X from 2600 to 3400, where nothing of the mesh is seen.
      hand.Centre({3000, 0, 0});
      EXPECT_EQ(Closest(mesh, {0, 0, 0}).result, E_FAIL);
      // The view now covers Y from 310 to 910, so the line at 310 runs exactly along its lower
      // border and must still count as seen.
      hand.Centre({500, 610, 0}); // its corner is the view's: two borders are met in one point
      EXPECT_EQ(Closest(mesh, {500, 310, 0}).result, S_OK);
    }
}

TEST(MeshPointTest, InAPerspectiveOnlyWhatIsBeforeTheEyeIsTaken) {
  VEXDriver hand;
  hand.Look({0, 0, -1}, {0, 1, 0}, true);
  hand.Scale(1);
  hand.Centre({0, 0, 2000});
  const VEX3DViewpoint& camera = *hand.View()->GetMain3DViewpoint();
  const VEXMathPoint eye(camera.GetOrigin());
  const auto find = [&](double depth, const VEXMathPlane& plane) { // a line, seen 100 to the right of the middle
    VEXMathGridOfPoints mesh(1, 2);
    for (int i = 0; i < 2; ++i)
      mesh.SetPoint(0, i, VEXMathPoint(100, 50 * i, eye.z - depth));
    const VEXMathPoint beforeEye(100, 1, eye.z - depth); // the mouse, at the first point
    // Stretches the way from the eye to the mouse until it ends in the plane. For depth 1000 and a
    // plane 1000 below the eye this is 1; for a plane 700 above the eye it is -0.7, on the far
    // side of the eye but on the same line of sight.
    const double scale = (plane.GetOrigin().z - eye.z) / -depth;
    // Serves only as a place for the outputs: its own search is overwritten by the one below,
    // which uses the given plane.
    Closest found(mesh, {});
    found.result = GetClosestPoint(plane, eye + (beforeEye - eye) * scale, mesh, found.point, found.row, found.column,
                                   found.squareDistance, VEXKyPointsOnly);
    return found.result == S_OK ? found.column : -1;
  };
  const VEXMathDirection x(1, 0, 0), y(0, 1, 0);
  for (const double from : {-1000, 700}) { // also a plane behind the eye
    const VEXMathPlane plane(VEXMathPoint(0, 0, eye.z + from), x, y);
    // The mesh before the eye is found in either plane, the one behind the eye in neither. What
    // decides is where the mesh lies, not where the plane does.
    EXPECT_EQ(find(1000, plane), 0);
    EXPECT_EQ(find(-1000, plane), -1);
  }
}

TEST(MeshPointTest, APointIsTakenAtItsCentreAlsoWhereOtherLinesRunOverIt) {
  VEXDriver hand(1000, 700);
  // Makes a bowl with its lowest pole in the middle: the height there is 0, and at a corner 0.02 *
  // 3600 + 0.01 * 3600 = 108. Seen at a slant, its near and far sides cover each other.
  VEXMathGridOfPoints mesh(7, 7);
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 7; ++j)
      mesh(i, j) = VEXMathPoint(20 * i, 20 * j, 0.02 * std::pow(20 * i - 60, 2) + 0.01 * std::pow(20 * j - 60, 2));
  hand.AddSurface(mesh, 3, 3);
  hand.Look({0.3, 0.5, -0.7}, {0, 0, 1}); // some cells are seen from their edge
  VEXMathPlane screen;
  float width, height, mmInSupportUnit, stretchRatio;
  VEX3DViewpoint eye;
  GetScreenCharacteristics(screen, width, height, mmInSupportUnit, stretchRatio, eye);
  const auto pixelOf = [&](const VEXMathPoint& point) {
    VEXMathPoint2Df pixel;
    eye.ComputePixelFromModel(point, width, height, mmInSupportUnit, pixel.x, pixel.y, stretchRatio);
    return pixel;
  };
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 7; ++j) {
      // The plane parallel to the screen is moved to the depth of the pole, so the mouse's line
      // meets it in the pole itself.
      screen.SetOrigin(mesh(i, j));
      const VEXMathLine line = hand.View()->GetCore()->GetMouseLine(pixelOf(mesh(i, j)));
      double parameter = 0;
      Intersect(line, screen, 1e-9, parameter);
      int row = -1, column = -1;
      double squareDistance = 0;
      VEXMathPoint closest;
      GetClosestPoint(screen, line.EvalPoint(parameter), mesh, closest, row, column, squareDistance, VEXKyPointsOnly);
      // Compares pixels and not indexes, since another pole may be seen in the same place and is
      // then just as good an answer.
      EXPECT_LT(pixelOf(closest).DistanceTo(pixelOf(mesh(i, j))), 0.1) << i << ' ' << j;
    }
}

TEST(MeshPointTest, InAStretchedViewThePointSeenNearestIsTaken) {
  VEXDriver hand;
  hand.Scale(1);
  hand.Centre({0, 0, 0});
  constexpr float ratio = 0.25;
  hand.View()->GetMain3DViewpoint()->SetStretchRatio(ratio);
  // Turns pixels into a model point. With a ratio of 0.25 one pixel to the right is only a quarter
  // of a millimetre, while upwards it is a whole one.
  const auto seenAt = [](double right, double up) { return VEXMathPoint(ratio * right, up, 0); };
  const double turn = 20 * VEXDegreeToRadian, x = 30 * std::cos(turn), y = 30 * std::sin(turn);
  VEXMathGridOfPoints mesh(3, 3); // squares of 30 pixels
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      mesh(i, j) = seenAt(j * x - i * y, j * y + i * x);
  for (int angle = 0; angle < 360; angle += 30) {
    const double way = angle * VEXDegreeToRadian;
    // The mouse is 8 pixels from the middle point, with the others 30 or more away from that
    // point. At 90 degrees it is 8 mm from the point in the model, but only about 7.4 mm from the
    // next one in the row, seen some 28 pixels off. Distances in the plane would choose that wrong
    // one.
    const Closest found(mesh, seenAt(x - y + 8 * std::cos(way), x + y + 8 * std::sin(way)), VEXKyPointsOnly);
    EXPECT_EQ(std::pair(found.row, found.column), std::pair(1, 1)) << angle;
  }
}

TEST(MousePositionTest, ItIsFoundInAPlaneByWhoeverHearsTheMouse) {
  VEXDriver hand;
  hand.Look(VEXMathDirection(0, 1, -1), VEXMathDirection(0, 1, 1));
  hand.Scale(1);
  hand.Centre({0, 0, 0});
  VEXWitness ear;
  const auto indicator = VEXIndicator_var::Take(new VEXIndicator(&ear, "Indicator", hand.View()->GetMain3DViewpoint()));
  // The indicator makes the view's mouse events reach the witness, which needs them with their
  // sender to ask for a position.
  hand.View()->SetIndicator(indicator, 1);
  int heard = 0;
  ear.Then([&](VEXCommand* from, VEXNotification* notification) {
    VEXMathPoint position;
    ASSERT_EQ(GetMousePosition(from, notification, ground, position), S_OK);
    ExpectNear(position, {40, 30, 0}, 0.01);
    // The plane contains the direction of sight, so the mouse's line runs parallel to it and never
    // meets it. Instead of failing, the function gives the line's end at the eye, well above the
    // part.
    const VEXMathPlane alongSight({}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, -1));
    EXPECT_EQ(GetMousePosition(from, notification, alongSight, position), S_OK); // the end at the eye
    EXPECT_GT(position.z, 100);
    ++heard;
  });
  hand.Move({40, 30, 0});
  // The checks above sit in a callback and would pass unseen if it were never called.
  EXPECT_GT(heard, 0);
  VEXMathPoint untouched(1, 2, 3);
  EXPECT_EQ(GetMousePosition(nullptr, nullptr, ground, untouched), E_FAIL);
  // A notification made by hand belongs to no view, so there is no line of sight to follow. The
  // position must be left as it was.
  const VEXMove fromNowhere;
  EXPECT_EQ(GetMousePosition(nullptr, &fromNowhere, ground, untouched), E_FAIL);
  ExpectNear(untouched, {1, 2, 3});
  // The indicator is taken out of the view before it ends, so the view keeps no hold on it.
  hand.View()->SetIndicator(nullptr, 1);
  indicator->RequestDelayedDestruction();
}

TEST(ScreenTest, ItsPlaneIsThatOfTheCurrentView) {
  VEXDriver hand(640, 480);
  hand.Look(VEXMathDirection(0, 1, 0), VEXMathDirection(0, 0, 1));
  VEXMathPlane plane;
  VEX3DViewpoint camera;
  float width = 0, height = 0, mm = 0, stretch = 0;
  EXPECT_EQ(GetScreenCharacteristics(plane, width, height, mm, stretch, camera), S_OK);
  // Looking along Y with Z upwards, the right of the view is +X. The plane's first direction is
  // -X, to the left, and with Z as the second its normal points along the sight.
  ExpectNear(plane.EvalPoint(1, 0), {-1, 0, 0});
  ExpectNear(plane.EvalPoint(0, 1), {0, 0, 1});
  EXPECT_EQ(width, 640);
  EXPECT_EQ(height, 480);
  float x = 0, y = 0;
  // What the camera aims at has to fall on the middle of the window, half of 640 by 480.
  camera.ComputePixelFromModel(VEXMathPoint(camera.GetTarget()), width, height, mm, x, y, stretch);
  EXPECT_NEAR(x, 320, 0.01);
  EXPECT_NEAR(y, 240, 0.01);
}

TEST(CursorTest, ItIsTheOneThatTheUserHasChosen) {
  EXPECT_EQ(ChangeCursor(1), E_FAIL); // no view
  VEXDriver hand;
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  // Indexed by the user's choice; two choices may lead to the same cursor, as 1 and 10 do.
  const int cursors[] = {1, 2, 0, 4, 7, 9, 10, 12, 14, 32, 2};
  for (unsigned choice = 0; choice < std::size(cursors); ++choice) {
    settings->SetMouseCursorType(choice);
    EXPECT_EQ(ChangeCursor(1), S_OK);
    EXPECT_EQ(hand.View()->GetCursor(), cursors[choice]) << choice;
  }
  EXPECT_EQ(ChangeCursor(0), S_OK);
  EXPECT_EQ(hand.View()->GetCursor(), 0);
}

TEST(DirectionsTest, TheOneThatTheMouseFollowsBestIsChosen) {
  // The first way is upright on the ground plane and can't be followed there. The last two are
  // parallel and differ only in length, so that of equal ones the first should be taken.
  const VEXMathVector ways[] = {{0, 0, 1}, {1, 0, 0}, {2, 2, 0}, {0, 1, 0}, {0, 5, 0}};
  const struct {
    VEXMathPoint to;
    float ratio;
    short index;
  } cases[] = {{{10, 1, 0}, 1, 1},
               {{8, 9, 0}, 1, 2},
               {{0, 1, 7}, 1, 3},
               {{10, 3, 0}, 4, 2},
               {{0, 0, 0}, 1, 1}}; // no way yet: to the right
  for (const auto& c : cases) {
    short index = -9;
    EXPECT_EQ(GetTranslationDirection(ground, c.to, c.ratio, VEXMathO, ways, 5, index), S_OK);
    EXPECT_EQ(index, c.index) << c.to.x << ' ' << c.to.y;
  }
  // Both remaining ways lead along Y. A move along X is square to them, and so is the way to the
  // right that stands in for no move. The search fails and leaves the index alone.
  for (const VEXMathPoint& to : {VEXMathPoint(-3, 0, 0), VEXMathPoint()}) { // across
    short index = 9;
    EXPECT_EQ(GetTranslationDirection(ground, to, 1, VEXMathO, ways + 3, 2, index), E_FAIL);
    EXPECT_EQ(index, 9);
  }
}

TEST(DirectionsTest, APositionIsKeptInTheirPlaneOrOnTheirLines) {
  VEXDriver hand;
  const VEXMathVector x(1, 0, 0), y(0, 2, 0), z(0, 0, 1), null;
  // The reference is (0, 0, 1) and the position (5, 4, 3). Where four directions span a plane, the
  // position is dropped onto it at Z 1, in whatever order the opposite ones come. Otherwise it
  // goes to the line of the first direction that isn't null: along X this keeps only the 5, along
  // Y only the 4.
  const struct {
    std::vector<VEXMathVector> directions;
    bool hasPlane;
    VEXMathPoint corrected;
  } cases[] = {
      {{x, -x, y, -y}, true, {5, 4, 1}},
      {{x, y, -x, -y}, true, {5, 4, 1}},
      {{x, -x, {1, 1e-5, 0}, {-1, -1e-5, 0}},
       true,
       {5, 4, 1}}, // as beside a corner at which borders go on in each other
      {{x}, false, {5, 0, 1}},
      {{x, -x}, false, {5, 0, 1}},
      {{x, y, z}, false, {5, 0, 1}},
      {{null, null, y, -y}, false, {0, 4, 1}}, // no line leads along a null direction
  };
  for (const auto& c : cases) {
    const auto count = static_cast<short>(c.directions.size());
    VEXMathPlane plane;
    EXPECT_EQ(GetPlane({0, 0, 1}, c.directions.data(), count, plane), c.hasPlane ? S_OK : E_FAIL);
    VEXMathPoint corrected;
    EXPECT_EQ(CorrectPosition({5, 4, 3}, {0, 0, 1}, c.directions.data(), count, corrected), S_OK);
    ExpectNear(corrected, c.corrected);
  }
  VEXMathPoint corrected;
  EXPECT_EQ(CorrectPosition({5, 4, 3}, {}, nullptr, 0, corrected), E_FAIL);
}

namespace {

/// A bent sheet over 100 by 100, and a bent curve, each a feature of the part.
struct Supports : testing::Test {
  Supports() {
    VEXMathGridOfPoints poles(3, 3);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j)
        poles.SetPoint(i, j, VEXMathPoint(50 * i, 50 * j, i == 1 ? 40 : 0));
    VEXMathSetOfPoints points(3, std::vector<VEXMathPoint>{{0, 0, 0}, {50, 40, 0}, {100, 0, 0}}.data());
    surface = hand.Factory()->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, poles, nullptr);
    curve = hand.Factory()->CreateNurbsCurve(VEXKnotVector(2), 0, points, nullptr);
    objects = hand.Factory()->GetNumberOfObjects();
  }
  ~Supports() override { EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects) << "something was left behind"; }

  VEXDriver hand;
  VEXSurface* surface;
  VEXCurve* curve;
  int objects;
};

} // namespace

TEST_F(Supports, APointMovesOnThemAndKnowsItsWaysThere) {
  // The reference is (100, 20, 0) and the mouse is above the sheet at (50, 70, 60). Dragged in the
  // plane, the point lands at (50, 70, 20). Along the first line it keeps the reference's Y 20,
  // along the later one its X 100. The sheet falls off there, from the middle pole to the last by
  // (50, 0, -40), which is the way expected.
  const struct {
    const VEXGeometry* geometry;
    VEXKyPTSupportType support;
    VEXKyManipulationType type;
    VEXMathPoint position;
    std::vector<VEXMathDirection> ways;
  } cases[] = {
      {surface, VEXKyCompassPlane, VEXKyDragInPlane, {50, 70, 20}, {{1, 0, 0}, {0, 1, 0}}},
      {surface, VEXKyCompassPlane, VEXKyDragAlongFirstLine, {50, 20, 20}, {{1, 0, 0}, {0, 1, 0}}},
      {surface, VEXKyScreenPlane, VEXKyDragAlongLaterLine, {100, 70, 0}, {{50, 0, -40}, {0, 1, 0}}},
      {surface, VEXKyElementTangent, VEXKyDragAlongFirstLine, {50, 70, 20}, {{1, 0, 0}, {0, 1, 0}}},
      {curve, VEXKyCompassPlane, VEXKyDragAlongFirstLine, {50, 20, 0}, {{1, 0, 0}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.support << ' ' << c.type);
    Directions directions;
    VEXMathPoint position;
    const VEXMathPoint reference(100, 20, 0),
        current = c.geometry == curve ? VEXMathPoint(50, 70, 0) : VEXMathPoint(50, 70, 60);
    ASSERT_EQ(GetElementDirections(c.geometry, reference, current, c.support, c.type, position, directions.all,
                                   directions.count),
              S_OK);
    if (c.type == VEXKyDragAlongLaterLine) // the reference's line at the far end
      ExpectNear(position, {100, 70, 0}, 1e-3);
    else
      ExpectNear(position, c.position, 1e-3);
    // Each way is followed by its opposite, so the count is twice that of the table and the ways
    // stand at the even places.
    ASSERT_EQ(directions.count, static_cast<short>(2 * c.ways.size()));
    for (std::size_t i = 0; i < c.ways.size(); ++i) {
      EXPECT_LT((VEXMathDirection(directions.all[2 * i]) - c.ways[i]).Norm(), 1e-3);
      EXPECT_EQ(directions.all[2 * i + 1], -directions.all[2 * i]);
    }
  }
  Directions none;
  VEXMathPoint position;
  const auto point = hand.Factory()->CreatePoint(VEXMathO);
  for (const VEXGeometry* geometry : {static_cast<const VEXGeometry*>(nullptr), static_cast<const VEXGeometry*>(point)})
    EXPECT_EQ(
        GetElementDirections(geometry, {}, {}, VEXKyCompassPlane, VEXKyDragInPlane, position, none.all, none.count),
        E_FAIL);
  // No line leads from a point to itself.
  EXPECT_EQ(GetElementDirections(surface, {50, 50, 20}, {}, VEXKyCompassNormal, VEXKyDragInPlane, position, none.all,
                                 none.count),
            E_FAIL);
  // After a failure no array may have been allocated.
  EXPECT_EQ(none.all, nullptr);
  // Removed by hand, since the fixture's destructor counts the objects.
  hand.Factory()->Remove(point);
}

TEST_F(Supports, ControlPointsHaveNormalAndTangentWays) {
  // This overload takes the indexes of a control point and fills an array of the caller's, with
  // room for two ways and their opposites. The curve's normal points down, to the side towards
  // which the arch bends. A kind of support without ways of its own still succeeds, with a count
  // of 0.
  const struct {
    const VEXGeometry* geometry;
    int row, column;
    VEXKyPTSupportType support;
    std::vector<VEXMathVector> ways;
  } cases[] = {
      {surface, 1, 2, VEXKyElementNormal, {{0, 0, 1}}}, {surface, 1, 0, VEXKyElementTangent, {{1, 0, 0}, {0, 1, 0}}},
      {curve, 1, 0, VEXKyElementNormal, {{0, -1, 0}}},  {curve, 1, 0, VEXKyElementTangent, {{1, 0, 0}}},
      {surface, 1, 1, VEXKyCompassPlane, {}},
  };
  for (const auto& c : cases) {
    VEXMathVector ways[4];
    short count = 9;
    EXPECT_EQ(GetElementDirections(c.geometry, c.row, c.column, c.support, ways, count), S_OK);
    ASSERT_EQ(count, static_cast<short>(2 * c.ways.size()));
    for (std::size_t i = 0; i < c.ways.size(); ++i) {
      // Compared without being normalised first, so the ways themselves must have length 1.
      EXPECT_LT((ways[2 * i] - c.ways[i]).Norm(), 1e-9);
      EXPECT_LT((ways[2 * i + 1] + c.ways[i]).Norm(), 1e-9);
    }
  }
  VEXMathVector ways[4];
  short count = 9;
  // The curve has three poles, 0 to 2, so 3 is one too many; the surface has no column -1. The
  // count must not keep its old 9.
  EXPECT_EQ(GetElementDirections(curve, 3, 0, VEXKyElementNormal, ways, count), E_FAIL);
  EXPECT_EQ(GetElementDirections(surface, 0, -1, VEXKyElementNormal, ways, count), E_FAIL);
  EXPECT_EQ(count, 0);
}

TEST_F(Supports, WherePlacesHaveNoTangentPlaneThoseBesideThemCount) {
  const auto makeSheet = [this](std::initializer_list<VEXMathPoint> poles) {
    VEXMathGridOfPoints grid(3, 3);
    for (int k = 0; k < 9; ++k)
      grid.SetPoint(k / 3, k % 3, poles.begin()[k]);
    return hand.Factory()->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, grid, nullptr);
  };
  const auto makeCurve = [this](std::initializer_list<VEXMathPoint> poles) {
    VEXMathSetOfPoints set(static_cast<int>(poles.size()), poles.begin());
    return hand.Factory()->CreateNurbsCurve(VEXKnotVector(static_cast<int>(poles.size()) - 1), 0, set, nullptr);
  };
  // At the first pole the usual derivatives give nothing: on the first sheet a whole side falls
  // into one point, on the second both borders leave along X in opposite directions. The first
  // curve begins straight and bends only later. The second is straight throughout, so nothing
  // beside its start helps and an empty way stands for the failure expected.
  const struct {
    const VEXGeometry* geometry;
    VEXKyPTSupportType support;
    VEXMathVector way;
  } cases[] = {
      // a side that is a point
      {makeSheet({{}, {}, {}, {0, 50, 0}, {50, 50, 0}, {50, 0, 0}, {0, 99, 0}, {99, 99, 0}, {99, 0, 0}}),
       VEXKyElementNormal,
       {0, 0, -1}},
      // two borders that go on in each other
      {makeSheet({{},
                  {-50, 0, 0},
                  {-99, 99, 0},
                  {50, 0, 0},
                  {0, 99, 0},
                  {-50, 150, 0},
                  {99, 99, 0},
                  {50, 150, 0},
                  {0, 199, 0}}),
       VEXKyElementNormal,
       {0, 0, 1}},
      {makeCurve({{}, {10, 0, 0}, {20, 0, 0}, {30, 10, 0}}), VEXKyElementNormal, {0, 1, 0}},
      {makeCurve({{}, {10, 0, 0}, {20, 0, 0}}), VEXKyElementNormal, {}},
      {makeCurve({{}, {}, {0, 10, 0}, {10, 10, 0}}), VEXKyElementTangent, {0, 1, 0}}, // begins with two poles in one
  };
  for (const auto& c : cases) {
    VEXMathVector ways[4];
    short count = 9;
    EXPECT_EQ(GetElementDirections(c.geometry, 0, 0, c.support, ways, count), c.way.Norm() > 0 ? S_OK : E_FAIL);
    // Also checked after a failure, where the first way must still be null.
    EXPECT_LT((ways[0] - c.way).Norm(), 1e-3);
  }
  // The new sheets and curves are not removed, so the count is taken again for the fixture's
  // destructor.
  objects = hand.Factory()->GetNumberOfObjects(); // these stay
}

TEST_F(Supports, APartOfTheWayBetweenTwoPointsStaysOnTheSurface) {
  VEXMathPoint position;
  // Without a surface a third of the straight way is taken, here (30, 10, 0).
  EXPECT_EQ(ComputePosition(nullptr, {0, 0, 0}, {90, 30, 0}, 1. / 3, 1. / 3, position), S_OK);
  ExpectNear(position, {30, 10, 0});
  EXPECT_EQ(ComputePosition(surface, {0, 0, 0}, {100, 100, 0}, 0.5, 0.5, position), S_OK);
  ExpectNear(position, {50, 50, 20}, 1e-3);
  // The two ratios differ, and the last decides for both directions: a quarter of the way gives X
  // and Y 25. The height of the arch there is 80 * 0.25 * 0.75 = 15.
  EXPECT_EQ(ComputePosition(surface, {0, 0, 0}, {100, 100, 0}, 0.5, 0.25, position), S_OK); // as without a surface
  ExpectNear(position, {25, 25, 15}, 1e-3);
  EXPECT_EQ(ComputePosition(curve, {}, {}, 0.5, 0.5, position), E_FAIL);

  const auto on = [](double degrees) { // a tube that begins and ends at 0 degrees
    return VEXMathPoint(40 * std::cos(degrees * VEXDegreeToRadian), 40 * std::sin(degrees * VEXDegreeToRadian), 10);
  };
  VEXLine* side = hand.Factory()->CreateLine(VEXMathPoint(40, 0, 0), VEXMathPoint(40, 0, 20));
  side->SetLimits(VEXCrvLimits(side->CreateParam(0), side->CreateParam(20)));
  // A full turn puts the seam of the tube at 0 degrees, right between the two points used below.
  VEXSurface* tube = hand.Factory()->CreateRevolution(side, VEXMathLine({}, VEXMathDirection(0, 0, 1)), 2 * M_PI);
  for (const double way : {1., -1.}) {
    // The short way from -10 to 10 degrees crosses the seam, and a third of it ends at -3.3. Going
    // by the surface's parameters alone would lead the long way round, 340 degrees, to the far
    // side of the tube. Both senses are tried.
    EXPECT_EQ(ComputePosition(tube, on(-10 * way), on(10 * way), 1. / 3, 1. / 3, position), S_OK);
    ExpectNear(position, on(-10 * way / 3), 1e-3);
  }
  objects = hand.Factory()->GetNumberOfObjects(); // it stays
}

TEST(PartPlacementTest, AFigureOfThePartStandsWhereThePartIsSeen) {
  VEXDriver hand;
  hand.Place(ShownTurned());
  auto* rep = new VEXKy3DPointRep(VEXMathPoint(1, 2, 3), VEXSymbolType(5), 10);
  VEXKyShowInPart(rep);
  // The figure keeps its point in part coordinates; its matrix alone has to carry it to where the
  // turned part is seen.
  ExpectNear(rep->GetMatrix().GetTransformation() * VEXMathPoint(1, 2, 3), ShownTurned() * VEXMathPoint(1, 2, 3), 1e-4);
  rep->Destroy();
  // A null figure has to be accepted, and returning is all that is asked.
  VEXKyShowInPart(nullptr);
}
