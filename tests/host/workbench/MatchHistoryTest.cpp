/*
 * Builds small sheets and curves, matches a border or an end of one to another, and checks that it
 * follows its neighbour and that undo and redo bring earlier shapes and errors back. The fixture
 * supplies the shared moves: matching by picked points, lifting control points, cutting, trimming
 * and evaluating. A typical test makes geometry, matches it, updates, edits inside a step and then
 * compares evaluated points. While automatic update is on, finishing a step brings the followers
 * along, so many checks come straight after an edit. Control points that are written directly have
 * to be announced with GeometryChanged. The order of the steps matters, as undo takes back the
 * latest one first.
 */
#include "Net.h"
#include "StepsTest.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <GeomConvert.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_SurfaceOfRevolution.hxx>

#include "VEXDistanceMin.h"
#include "VEXError.h"
#include "VEXFeatureOf.h"
#include "VEXIKyCstMatch.h"
#include "VEXIKyLocalMechProperties.h"
#include "VEXKernelBridge.h"
#include "VEXKyCstMatchedShape.h"
#include "VEXMMUpdateSettings.h"
#include "VEXSpecTransaction.h"
#include "VEXXHContext.h"

namespace {

/// What a sheet is matched to, and since when.
class MatchHistory : public StepsTest {
protected:
  // The source is the one that gives way; the target leads. One point picks both borders, so it
  // has to lie near the border of either sheet. The match is merely created here: a caller updates
  // it, or ends the step in which it was made.
  VEXISpecObject_var Match(const VEXISpecObject_var& source, const VEXISpecObject_var& target, const VEXMathPoint& at,
                           int continuity) {
    return constraints->CreateMatch(Border(source, at), Border(target, at), continuity);
  }
  using Choice = std::function<bool(int row, int column)>;
  /// Lifts control points, all without a choice, in a step of its own.
  void Lift(const VEXISpecObject_var& sheet, double height, const Choice& isLifted = {}) {
    // Geometry, undo record and announcement share one step, so that a single undo takes back the
    // lift together with what followed it.
    Step([&] {
      VEXNurbsSurface* surface = VEXNurbsSurface_var(sheet);
      const Net net(surface);
      // The former net is captured while the record is made, so this has to come before the first
      // control point is changed.
      VEXSpecTransaction::GetCurrent(document->GetPartContainer())
          ->Record(*VEXFeatureOf(sheet), [surface, former = Net(surface)]() mutable {
            // Swaps the net that is there for the one that is kept. The first call undoes, the
            // next one redoes, and so on, without the callback having to know which of them it is.
            const Net now(surface);
            surface->Set(former.u, former.v, 0, former.poles, nullptr);
            former = now;
          });
      // The grid counts from 0, the surface and the choice from 1. Rows run along u, so on a net
      // of four rows a choice of i > 2 lifts the half beside u = 1. Reading from the copy keeps
      // the heights independent of what the loop has already written.
      for (int i = 0; i < net.poles.GetNbRows(); ++i)
        for (int j = 0; j < net.poles.GetNbColumns(); ++j)
          if (!isLifted || isLifted(i + 1, j + 1))
            surface->SetOneControlPoint(i + 1, j + 1, net.poles(i, j) + VEXMathVector(0, 0, height));
      // Announced once, after the last point, so that followers see the finished net and not one
      // that is half lifted.
      VEXIGeometricalElement_var(sheet)->GeometryChanged();
    });
  }
  // The number of poles decides the shape: two give a straight line, three or four a single arc
  // that starts in the first pole and ends in the last. The tests rely on this when they pick an
  // end by the coordinates of a pole.
  VEXISpecObject_var Curve(const std::vector<VEXMathPoint>& poles) {
    const int n = static_cast<int>(poles.size());
    VEXGeoFactory* factory = document->GetGeoFactory();
    VEXNurbsCurve* curve = factory->CreateNurbsCurve(VEXKnotVector(n - 1), 0, {n, poles.data()}, nullptr);
    VEXTopData data;
    VEXEdgeOperator edge(factory, &data, curve);
    edge.Run();
    // The datum is made from the result of the edge operator. The curve that was its input is
    // therefore taken out of the factory, but not before the operator has run.
    factory->Remove(curve);
    return datums->CreateDatum("Curve", edge.GetResult());
  }
  /// Takes a box out of a sheet. Nobody reports what becomes of its cells.
  void Cut(const VEXISpecObject_var& sheet, const VEXMathPoint& low, const VEXMathPoint& high) {
    // Works on the kernel's shapes directly and wraps the rest as a new body. Callers that give z
    // from -99 to 99 go right through the sheet whatever its height, so that x and y alone decide
    // what is lost.
    const TopoDS_Shape box = BRepPrimAPI_MakeBox(gp_Pnt(low.x, low.y, low.z), gp_Pnt(high.x, high.y, high.z)).Shape();
    VEXBody* rest =
        VEXBodyOf(document->GetGeoFactory(), BRepAlgoAPI_Cut(VEXShape(VEXFeatureOf(sheet)->GetBody()), box).Shape());
    unsigned char changed = 0;
    Step([&] { datums->UpdateDatum(sheet, rest, 0, 0, changed); });
  }
  /// Leaves of a sheet what lies between these parameters, of all that its surface has.
  void Trim(const VEXISpecObject_var& sheet, double fromU, double toV) {
    // Limits are taken on the surface and not on the present face. Trim(sheet, 0, 1) therefore
    // makes a sheet whole again after a cut or an earlier trim. Unlike Lift and Cut this opens no
    // step, so callers wrap it in one.
    VEXNurbsSurface* surface = VEXNurbsSurface_var(sheet);
    const VEXSurLimits limits(surface->CreateParam(fromU, 0), surface->CreateParam(1, toV));
    VEXTopData data;
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(document->GetGeoFactory(), &data, surface, limits));
    skin->Run();
    unsigned char changed = 0;
    datums->UpdateDatum(sheet, skin->GetResult(), 0, 0, changed);
  }
  // Here u and v go from 0 to 1 over the whole surface, even where the face has been cut away. A
  // test can thus ask for a point in the middle of an opening.
  static VEXMathPoint At(const VEXISpecObject_var& sheet, double u, double v) {
    const VEXNurbsSurface_var surface(sheet);
    return surface->EvalPoint(surface->CreateParam(u, v));
  }
  // Returns an int rather than the unsigned char, so that a failed comparison prints a number and
  // not a character. It is 1 where the whole side is matched although a piece was picked, and 0
  // where the match keeps to the piece.
  static int IsShownWhole(const VEXIKyCstMatch_var& match) {
    unsigned char isBasic = 0;
    match->GetBasicSurface(isBasic);
    return isBasic;
  }
  /// Between the high end of u of one sheet and the low end of another.
  static double GapBetween(const VEXISpecObject_var& low, const VEXISpecObject_var& high) {
    // The largest distance over 41 places, v = 0, 0.025 and so on up to 1. Equal v is compared on
    // both sheets, so the two sides have to run the same way and at the same pace, and not just
    // lie on one another.
    double gap = 0;
    for (int i = 0; i <= 40; ++i)
      gap = std::max(gap, At(low, 1, i / 40.0).DistanceTo(At(high, 0, i / 40.0)));
    return gap;
  }
};

// Differs in period along x and y, so that a border made from it is neither flat nor symmetric. At
// (30, 15) it is 2 * 0.403 + 3 * 0.315, about 1.75.
double Wavy(double x, double y) { return 2 * std::sin(x / 11) + 3 * std::cos(y / 12); }

} // namespace

// The match is there first and the opening comes later, so what was picked is replaced by new
// cells. The follower still has to lie along its former length, even beside the hole, and go on
// following when the target is edited.
TEST_F(MatchHistory, AnOpeningAcrossABorderLeavesItMatched) {
  enum { OfTarget, OfSource, AtCorner, OfTrimmedTarget };
  const char* const names[] = {"of the target", "of the sheet that follows", "at a corner", "of a trimmed target"};
  for (const int opening : {OfTarget, OfSource, AtCorner, OfTrimmedTarget}) {
    SCOPED_TRACE(names[opening]);
    const bool isTrimmed = opening == OfTrimmedTarget;
    // A trimmed target starts at x = 5 and is cut off at x = 30. Its border there lies inside its
    // surface and is not the side at u = 1, which would be at x = 35.
    const VEXISpecObject_var target = Sheet({isTrimmed ? 5.0 : 0, 0, 0}, Wavy), source = Sheet({30, 0, 0}, Wavy);
    if (isTrimmed)
      Cut(target, {30, -99, -99}, {99, 99, 99});
    Match(source, target, {30, 15, Wavy(30, 15)}, 3);
    Update();
    // Cuts y from -5 to 5 at the corner, otherwise from 10 to 20. With x from 25 to 35 the box
    // reaches across the border at x = 30.
    const double y = opening == AtCorner ? -5 : 10;
    Cut(opening == OfSource ? source : target, {25, y, -99}, {35, y + 10, 99});
    // Measures to the surface of the target and not to its side at u = 1, since a trimmed target
    // has its border elsewhere. The y of 30 * v tells that the follower has not shrunk to a piece
    // beside the opening: v = 0.5 gives y = 15, which is in the middle of the hole.
    const auto expectJoined = [&] {
      const VEXVar<VEXNurbsSurface> its(target);
      for (const double v : {0.0, 0.2, 0.5, 1.0}) {
        const VEXMathPoint at = At(source, 0, v);
        EXPECT_NEAR(at.y, 30 * v, 0.1);
        EXPECT_LE(VEXDistanceMinPtSur(document->GetGeoFactory(), nullptr, at, its).GetDistance(), 1e-3);
      }
    };
    expectJoined();
    // Lifts the two rows nearest to the border, so that the border itself moves and a follower
    // that stood still would be found out.
    Lift(target, 5, [](int i, int) { return i > 2; });
    expectJoined();
    if (isTrimmed)
      continue;
    // At v = 0.9 the border is at y = 27, outside both openings, so there is still an edge to
    // pick.
    Match(source, target, At(source, 0, 0.9), 1); // of what is left there
    Update();
    expectJoined();
  }
}

// Here the opening is there before the match is made, so that a mere piece of the border can be
// picked.
TEST_F(MatchHistory, WhereAPieceIsPickedTheWholeSideIsMatched) {
  for (const bool isTargetCut : {false, true})
    for (const double y : {10.0, -5.0}) { // in the middle, at a corner
      SCOPED_TRACE(testing::Message() << (isTargetCut ? "target" : "follower") << " cut from " << y);
      const VEXMathPoint low(25, y, -99), high(35, y + 10, 99);
      const VEXISpecObject_var target = Sheet({0, 0, 0}, Wavy), source = Sheet({30, 0, 4}, Wavy),
                               cut = isTargetCut ? target : source;
      Cut(cut, low, high);
      // The pick at y = 28 hits the piece from 20 to 30 beside the middle opening, or the one from
      // 5 to 30 beside the corner.
      const VEXIKyCstMatch_var match(Match(source, target, {30, 28, 0}, 3));
      Update();
      EXPECT_LE(GapBetween(target, source), 1e-3);
      EXPECT_EQ(IsShownWhole(match), 1);
      // The opening is closed and cut again, which replaces the cells twice. The match has to find
      // its border after both, or the lift below would leave a gap.
      Step([&] { Trim(cut, 0, 1); });
      Cut(cut, low, high);
      Lift(target, 5, [](int i, int) { return i > 2; });
      EXPECT_LE(GapBetween(target, source), 1e-3);
    }
}

// Both sheets lead and follow at once, by different sides. The third match asks for more than they
// can do and fails, which must not keep them from being edited afterwards.
TEST_F(MatchHistory, SheetsThatWantDifferentThingsOfEachOtherCanStillBeEdited) {
  const VEXISpecObject_var flat = Sheet({0, 0, 0}), wavy = Sheet({40, 0, 0}, Wavy);
  const auto match = [this](const VEXISpecObject_var& source, double u, double v, const VEXISpecObject_var& target,
                            double targetU) {
    constraints->CreateMatch(Border(source, At(source, u, v)), Border(target, At(target, targetU, v)), 7);
    Update();
  };
  match(flat, 1, 0.5, wavy, 0);
  match(wavy, 0.5, 1, flat, 0.5);
  EXPECT_THROW(match(flat, 0.5, 0, wavy, 0.5), VEXError);
  Lift(flat, 5, [](int i, int j) { return i == 2 && j <= 2; });
  for (const VEXISpecObject_var& sheet : {flat, wavy}) {
    // Sheets that match each other in turn could add control points in each round. The bound of
    // 1500, for instance 38 rows by 38 columns, shows that the nets stop growing.
    const Net net{VEXNurbsSurface_var(sheet)};
    EXPECT_LE(net.poles.GetNbRows() * net.poles.GetNbColumns(), 1500);
  }
}

// Trimming at v = 0.995 leaves 29.85 of the 30 units. The end of the follower has to come to y =
// 29.85: at 30 it would have been matched to the whole side and would stick out beyond the edge.
TEST_F(MatchHistory, AnEdgeThatLacksLittleOfASideIsMatchedItself) {
  const VEXISpecObject_var target = Sheet({0, 0, 0}), source = Sheet({30, 0, 2});
  Step([&] { Trim(target, 0, 0.995); });
  Match(source, target, {30, 15, 0}, 1);
  Update();
  EXPECT_LE(At(source, 0, 1).DistanceTo({30, 29.85, 0}), 1e-3);
}

TEST_F(MatchHistory, AShortSheetStaysBesideThePieceOfALongBorder) {
  const VEXISpecObject_var longer = Sheet({0, 0, 0}), shorter = Sheet({30, 0, 2});
  // Leaves y from 0 to 15 of the longer sheet, half of the side that its surface has.
  Step([&] { Trim(longer, 0, 0.5); });
  VEXNurbsSurface* surface = VEXNurbsSurface_var(shorter);
  const Net net(surface);
  // Makes the other sheet 30 * 0.55 = 16.5 long, a little more than the 15 that are left of its
  // neighbour but far less than the full 30.
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      surface->SetOneControlPoint(i + 1, j + 1, {net.poles(i, j).x, net.poles(i, j).y * 0.55, 2});
  VEXIGeometricalElement_var(shorter)->GeometryChanged();
  EXPECT_THROW(Match(longer, shorter, {30, 8, 0}, 1)->Update(), VEXError); // it would shrink
  // The refused match must not have moved the sheet that it was made for.
  EXPECT_LE(At(longer, 1, 0.5).DistanceTo({30, 15, 0}), 1e-3);
  const VEXISpecObject_var match = Match(shorter, longer, {30, 8, 0}, 1);
  match->Update();
  // The end goes from y = 16.5 to 15, where the piece ends. Matched to the whole side it would
  // have gone to 30.
  EXPECT_LE(At(shorter, 0, 1).DistanceTo({30, 15, 0}), 1e-3);
  EXPECT_EQ(IsShownWhole(VEXIKyCstMatch_var(match)), 0);
  Lift(longer, 5);
  EXPECT_LE(At(shorter, 0, 1).DistanceTo({30, 15, 5}), 1e-3);
}

// The matched side is an arc that ends where it does because the ring is part of a full turn. If
// the sheet went on round the circle, its two corners would meet and their distance would be 0.
TEST_F(MatchHistory, AtAPartOfARingASheetDoesNotGoAllRound) {
  for (const double radius : {7.0, 50.0}) // of the side that is matched
    for (const double angle : {M_PI / 2, M_PI}) {
      TColgp_Array1OfPnt poles(1, 3);
      // The first pole has the given radius and turns about the z axis, so the side at v = 0 is an
      // arc of that radius.
      poles(1) = {radius, 0, 0}, poles(2) = {radius + 5, 0, 0}, poles(3) = {radius + 10, 0, 5};
      const Handle(Geom_Surface) ring = new Geom_SurfaceOfRevolution(new Geom_BezierCurve(poles), gp::OZ());
      const TopoDS_Shape face = BRepBuilderAPI_MakeFace(ring, 0, angle, 0, 1, 1e-7).Shape();
      const VEXISpecObject_var part = datums->CreateDatum("Ring", VEXBodyOf(document->GetGeoFactory(), face));
      const VEXISpecObject_var sheet = Sheet({-30, 0, 0});
      // Halfway along the arc, so that the pick is as far as possible from both of its ends.
      const double middle = angle / 2;
      constraints->CreateMatch(Border(sheet, {0, 15, 0}),
                               Border(part, {radius * std::cos(middle), radius * std::sin(middle), 0}), 1);
      Update();
      // The corners lie a chord apart: 2 * 7 * sin(45 degrees), about 9.9, for a quarter of radius
      // 7, and 100 for a half of radius 50.
      EXPECT_NEAR(At(sheet, 1, 0).DistanceTo(At(sheet, 1, 1)), 2 * radius * std::sin(middle), 1e-3);
    }
}

// The ring goes all the way round, so its border alone does not tell which half is meant. The
// sheet already lies beside one of them and has to stay there.
TEST_F(MatchHistory, BesideAHalfOfARingASheetKeepsToIt) {
  constexpr double radius = 20;
  TColgp_Array1OfPnt line(1, 2);
  line(1) = {radius, 0, 0}, line(2) = {radius + 10, 0, 0};
  const Handle(Geom_Surface) round = new Geom_SurfaceOfRevolution(new Geom_BezierCurve(line), gp::OZ());
  const TopoDS_Shape face = BRepBuilderAPI_MakeFace(round, 1e-7).Shape();
  const VEXISpecObject_var ring = datums->CreateDatum("Ring", VEXBodyOf(document->GetGeoFactory(), face));
  for (const int side : {1, -1}) {
    const VEXISpecObject_var sheet = Sheet({0, 0, 0});
    // Poles of a cubic that is close to a half circle. With 4/3 its middle is at (0 + 3 * 4/3 + 3
    // * 4/3 + 0) / 8 = 1, so on the unit circle. The sign of side puts it above or below the x
    // axis.
    const VEXMathVector arc[] = {{1, 0, 0}, {1, side * 4 / 3.0, 0}, {-1, side * 4 / 3.0, 0}, {-1, 0, 0}};
    for (int i = 1; i <= 4; ++i)
      for (int j = 1; j <= 4; ++j)
        VEXNurbsSurface_var(sheet)->SetOneControlPoint(i, j, VEXMathPoint() + arc[j - 1] * (radius * (1.1 - 0.1 * i)));
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
    // The ring is picked at (-20, 0, 0), where both halves end, so that the pick does not favour
    // either.
    constraints->CreateMatch(Border(sheet, {0, radius * side, 0}), Border(ring, {-radius, 0, 0}), 1);
    Update();
    // From v = 0 to 1 the border has to run through half a turn in the direction of side. For side
    // = -1 its middle belongs at (0, -20, 0).
    for (const double v : {0.0, 0.5, 1.0}) {
      const double angle = side * M_PI * v;
      EXPECT_LE(At(sheet, 0, v).DistanceTo({radius * std::cos(angle), radius * std::sin(angle), 0}), 1e-3) << side;
    }
  }
}

/// What was open is the same surface, of which there is less.
TEST_F(MatchHistory, UndoOfClosingASheetTakesBackTheMatchThatItLetWork) {
  const VEXISpecObject_var left = Sheet({0, 0, 5}), below = Sheet({30, -30, 2}), sheet = Sheet({30, 0, 0});
  Step([&] { Match(sheet, below, {45, 0, 1}, 1)->Update(); });
  // Takes away the strip below u = 0.2, and with it the border that the next match is meant for.
  Step([&] { Trim(sheet, 0.2, 1); });
  Step([&] { VEXXHContext::Run([&] { Match(sheet, left, {30, 9, 2}, 1)->Update(); }); });
  const double open = At(sheet, 0, 0.5).z;
  for (const bool isDragged : {false, true}) {
    // Taken before the sheet is closed, so that in the second round Gather joins the closing and
    // the lift of the neighbour into one step. One undo then takes back both.
    const int first = VEXUndoRequest::GetNextNumber();
    Step([&] { Trim(sheet, 0, 1); });
    if (isDragged) {
      Lift(left, 2);
      const VEXEventScope act;
      engine->Gather(first);
    }
    const double closed = At(sheet, 0, 0.5).z;
    EXPECT_GE(closed, 4.9);
    // The second round starts from what undo and redo restored, and so finds states that come back
    // once but not again.
    for (int i = 0; i < 2; ++i) {
      engine->UserUndo();
      EXPECT_NEAR(At(sheet, 0, 0.5).z, open, 1e-3);
      engine->UserRedo();
      EXPECT_NEAR(At(sheet, 0, 0.5).z, closed, 1e-3);
    }
    // Leaves the sheet open, as the next round has to start from there.
    engine->UserUndo();
  }
}

/// As that of a dome that was converted: nobody sees the difference.
TEST_F(MatchHistory, ABorderThatLiesALittleInsideIsMatched) {
  // On a side of 30 this is 0.000066 units: more than the tolerance of 1e-7 that the face is built
  // with, but far less than the 1e-3 that is checked below.
  constexpr double inside = 2.2e-6;
  const VEXISpecObject_var target = Sheet({0, 0, 5}), source = Sheet({30, 0, 0});
  const VEXKernelRef surface = VEXNurbsSurface_var(source)->GetKernel();
  const Handle(Geom_Surface) whole = Handle(Geom_Surface)::DownCast(Handle(Standard_Transient)(surface.Get()));
  const TopoDS_Shape face = BRepBuilderAPI_MakeFace(whole, inside, 1 - inside, inside, 1 - inside, 1e-7).Shape();
  // The source stays the same feature and takes over the shape of another, so the match is made on
  // a face whose edges are not the sides of its surface.
  datums->UpdateDatum(source, datums->CreateDatum("", VEXBodyOf(document->GetGeoFactory(), face)));
  Match(source, target, {30, 15, 0}, 1);
  Update();
  EXPECT_LE(GapBetween(target, source), 1e-3);
}

/// Its border there has no length, and lies on both that meet in the point.
TEST_F(MatchHistory, ASheetThatEndsInAPointIsMatchedOnTheSideThatIsMeant) {
  // Puts the four points of the first row into one place, so that the side at u = 0 shrinks to the
  // point (30, 15, 0), where the sides at v = 0 and v = 1 meet.
  const auto pointed = [this] {
    const VEXISpecObject_var sheet = Sheet({30, 0, 0});
    for (int j = 1; j <= 4; ++j)
      VEXNurbsSurface_var(sheet)->SetOneControlPoint(1, j, {30, 15, 0});
    return sheet;
  };
  for (const int side : {0, 1}) {
    const VEXISpecObject_var sheet = pointed(), target = Sheet({30, side ? 30.0 : -30, 2});
    // Takes a corner off and then puts a whole body in its place, so that the match has to find
    // its way among cells that have been replaced twice.
    Cut(sheet, {50, -1, -1}, {70, 10, 1});
    unsigned char changed = 0;
    datums->UpdateDatum(sheet, VEXFeatureOf(pointed())->GetBody(), 0, 0, changed); // whole again
    constraints->CreateMatch(Border(sheet, At(sheet, 0.5, side)), Border(target, {45, 30.0 * side, 2}), 1)->Update();
    // Looked at where u = 1, away from the point that both sides share. The side that was meant
    // rises to z = 2 while the opposite one stays at 0.
    EXPECT_NEAR(At(sheet, 1, side).z, 2, 1e-3) << side;
    EXPECT_NEAR(At(sheet, 1, 1 - side).z, 0, 1e-3) << side;
  }
}

// The border is matched to the former sheet at z = 0 and then to the latter at z = 5. As long as
// the second match exists, the first has no say.
TEST_F(MatchHistory, ABorderMatchedAnewStaysWithItsNewNeighbour) {
  const VEXISpecObject_var former = Sheet({0, 0, 0}), latter = Sheet({0, 0, 5}), sheet = Sheet({30, 0, 2});
  const auto height = [&] { return At(sheet, 0, 0.5).z; };
  VEXISpecObject_var second;
  Step([&] {
    Match(sheet, former, {30, 15, 0}, 1);
    Update();
  });
  Step([&] {
    second = Match(sheet, latter, {30, 15, 3}, 1);
    Update();
  });
  Lift(latter, 1);
  EXPECT_NEAR(height(), 6, 1e-3);
  // A change of the former neighbour must not pull the sheet away: it stays at 5 + 1 = 6.
  Lift(former, -1);
  EXPECT_NEAR(height(), 6, 1e-3);
  // Without the second match the first one holds again. It has to use the height that the former
  // sheet has by now, -1, and not the 0 from when it was last in force.
  Step([&] { LifeCycleObject_var(second)->remove(); });
  for (int i = 0; i < 2; ++i) {
    EXPECT_NEAR(height(), -1, 1e-3);
    engine->UserUndo();
    EXPECT_NEAR(height(), 6, 1e-3);
    engine->UserRedo();
  }
  Lift(former, 1);
  EXPECT_NEAR(height(), 0, 1e-3);
}

TEST_F(MatchHistory, AnEditedSheetIsAsBeforeWhenItsNewMatchIsUndone) {
  const VEXISpecObject_var former = Sheet({0, 0, 0}), latter = Sheet({0, 0, 5}), sheet = Sheet({30, 0, 0});
  Step([&] { Match(sheet, former, {30, 15, 0}, 3)->Update(); });
  // Edits a point away from the matched border. Undoing the new match has to bring this edit back
  // too, which applying the former match to the untouched sheet would lose.
  Lift(sheet, 2, [](int i, int j) { return i == 3 && j == 3; });
  const VEXMathPoint before = At(sheet, 0.2, 0.2);
  Step([&] { Match(sheet, latter, {30, 15, 5}, 1)->Update(); });
  engine->UserUndo();
  EXPECT_LE(At(sheet, 0.2, 0.2).DistanceTo(before), 1e-3);
}

// The new match fails, so the former one stays in force and goes on leading the sheet although it
// is the older of the two.
TEST_F(MatchHistory, WhereAMatchCannotBeKeptTheFormerOneHolds) {
  const VEXISpecObject_var former = Sheet({0, 0, 0}), sheet = Sheet({30, 0, 2}),
                           line = Curve({{30, 0, 5}, {30, 30, 5}});
  Step([&] {
    Match(sheet, former, {30, 15, 0}, 1);
    Update();
  });
  VEXISpecObject_var latter;
  Step([&] { // a line has no tangent plane
    latter = constraints->CreateMatch(Border(sheet, {30, 15, 0}), Border(line, {}), 3);
    EXPECT_THROW(latter->Update(), VEXError);
  });
  // Asking for the failure also takes it, so that it is told once. It must not turn up again after
  // the undo and redo below.
  EXPECT_FALSE(VEXFeatureOf(latter)->TakeUntoldFailure().IsEmpty());
  // The sheet follows its former neighbour from 0 to 1, while the failed match keeps its error.
  Lift(former, 1);
  engine->UserUndo();
  engine->UserRedo();
  EXPECT_EQ(VEXFeatureOf(latter)->GetError(), 1);
  EXPECT_TRUE(VEXFeatureOf(latter)->TakeUntoldFailure().IsEmpty());
  EXPECT_NEAR(At(sheet, 0, 0.5).z, 1, 1e-3);
  // Moves the whole sheet by 3, but the former match brings the border back to z = 1.
  Lift(sheet, 3);
  EXPECT_NEAR(At(sheet, 0, 0.5).z, 1, 1e-3);
}

TEST_F(MatchHistory, MatchedAnewASheetIsAsIfItHadNoFormerMatch) {
  // Slopes by 1/3 and so has a height of 10 at x = 30. A sheet that kept the slope of its former
  // match would differ inside from one that was matched for position alone.
  const VEXISpecObject_var neighbour = Sheet({0, 0, 0}, [](double x, double) { return x / 3; });
  const auto match = [&](const VEXISpecObject_var& sheet, int continuity) {
    return Match(sheet, neighbour, {30, 15, 5}, continuity);
  };
  const VEXISpecObject_var once = Sheet({30, 0, 0}), twice = Sheet({30, 0, 0});
  match(once, 1)->Update();
  const VEXISpecObject_var former = match(twice, 3);
  former->Update();
  const VEXIKyLocalMechProperties_var aside(former); // as when a single constraint is applied
  // The former match is out of force while the new one is computed and comes back before the full
  // update. The result must be as if it had not been there at all.
  aside->SetInactive(1);
  match(twice, 1)->Update();
  aside->SetInactive(0);
  Update();
  for (const double u : {0.1, 0.5, 0.9})
    EXPECT_LE(At(twice, u, 0.5).DistanceTo(At(once, u, 0.5)), 1e-3);
}

TEST_F(MatchHistory, AnEndMatchedAnewLeavesTheOtherEndFree) {
  const VEXISpecObject_var target = Curve({{-20, 0, 0}, {-10, 10, 0}, {0, 0, 0}});
  const auto matched = [&](int times) {
    const VEXISpecObject_var source = Curve({{2, 0, 1}, {10, 0, 0}, {20, 5, 0}, {30, 0, 0}});
    // The pick at x = 1 works both times: the start of the curve is at x = 2 before the first
    // match and at 0 after it, while the other end is at 30.
    for (int i = 0; i < times; ++i)
      constraints->CreateMatch(Element(source, 0, {1, 0, 0}), Element(target, 0, {}), 7)->Update();
    Update();
    return VEXNurbsCurve_var(source);
  };
  const VEXNurbsCurve_var once = matched(1), twice = matched(2);
  // Matching one end twice must not leave the curve with more knots than matching it once, and its
  // shape has to be the same along the whole length.
  EXPECT_EQ(twice->GetKnotVector()->GetNumberOfVertices(), once->GetKnotVector()->GetNumberOfVertices());
  for (const double at : {0.1, 0.5, 0.9})
    EXPECT_LE(twice->EvalPoint(twice->CreateParam(at)).DistanceTo(once->EvalPoint(once->CreateParam(at))), 1e-3);
}

TEST_F(MatchHistory, ACurveOfTwoEdgesIsMatchedAtBothEnds) {
  TColgp_Array1OfPnt poles(1, 4);
  poles(1) = {0, 0, 0}, poles(2) = {10, 3, 0}, poles(3) = {20, 3, 0}, poles(4) = {30, 0, 0};
  const Handle(Geom_Curve) whole = GeomConvert::CurveToBSplineCurve(new Geom_BezierCurve(poles));
  // Both edges are halves of one curve, so that the two ends to be matched belong to different
  // edges.
  const TopoDS_Shape wire = BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(whole, 0, 0.5).Edge(),
                                                    BRepBuilderAPI_MakeEdge(whole, 0.5, 1).Edge())
                                .Wire();
  const VEXISpecObject_var curve = datums->CreateDatum("Curve", VEXBodyOf(document->GetGeoFactory(), wire)),
                           low = Curve({{-10, -10, 0}, {0, 0, 0}}), high = Curve({{30, 0, 0}, {40, 10, 0}});
  constraints->CreateMatch(Element(curve, 0, {}), Element(low, 0, {}), 3)->Update();
  constraints->CreateMatch(Element(curve, 0, {30, 0, 0}), Element(high, 0, {30, 0, 0}), 3)->Update();
  VEXListPtrVEXCell edges;
  VEXFeatureOf(curve)->GetBody()->GetAllCells(edges, 1);
  // The reference curve of one edge is looked at on both ends, so the edges have to be parts of a
  // single curve still after both matches.
  const VEXCurve* shape = dynamic_cast<VEXEdge*>(edges[1])->GetCurve()->GetReferenceCurve();
  for (const double end : {0, 1}) {
    // The curve starts with a slope of 3 / 10 and ends with -3 / 10. Both neighbours rise by 10
    // over 10, so the slope has to become 1 at either end.
    const VEXMathVector way = shape->EvalFirstDeriv(shape->CreateParam(end));
    EXPECT_NEAR(way.y / way.x, 1, 1e-3) << end;
  }
}

TEST_F(MatchHistory, WhatWasUndoneLeavesNoTrace) {
  const VEXISpecObject_var sheet = Sheet({30, 0, 0}), left = Sheet({0, 0, 0}), below = Sheet({30, -30, 0});
  Step([&] { Match(sheet, left, {30, 15, 0}, 1)->Update(); });
  Lift(left, 3, [](int i, int j) { return i == 4 && j == 1; });
  Step([&] { Match(sheet, below, {45, 0, 0}, 1)->Update(); });
  // Takes back the second match, the lift and the first match. The two redos bring back the first
  // match and the lift, but not the match to the sheet below.
  for (int i = 0; i < 3; ++i)
    engine->UserUndo();
  for (int i = 0; i < 2; ++i)
    engine->UserRedo();
  EXPECT_LE(GapBetween(left, sheet), 1e-3);
  // Another update must not find anything left to do because of the match that stayed undone.
  Update();
  EXPECT_LE(GapBetween(left, sheet), 1e-3);
}

TEST_F(MatchHistory, SheetsThatFollowTogetherForgetAnUndoneStep) {
  const VEXISpecObject_var middle = Sheet({30, 0, 0}), left = Sheet({0, 0, 0}), right = Sheet({60, 0, 0});
  Step([&] {
    Match(left, middle, {30, 15, 0}, 1)->Update();
    Match(right, middle, {60, 15, 0}, 1)->Update();
  });
  // Held weakly, so that the test does not keep the outcome alive itself. It expires when the undo
  // history and the followers have let go of it.
  const std::weak_ptr<const VEXUndoOutcome> undone = engine->GetOutcomeAtWork();
  Lift(middle, 3);
  engine->UserUndo();
  for (int i = 0; i < 3; ++i)
    Lift(middle, 2);
  EXPECT_TRUE(undone.expired());
}

TEST_F(MatchHistory, AfterADayOfWorkACurveStillFollowsAtOnce) {
  const VEXISpecObject_var curve = Curve({{0, 0, 0}, {10, 5, 0}, {20, 5, 0}, {30, 0, 0}});
  constraints->CreateMatch(Element(curve, 0, {}), Element(datums->CreatePoint({}), 0, {}), 1)->Update();
  VEXNurbsCurve* shape = VEXNurbsCurve_var(curve);
  double height = 0;
  // Each step raises the end of the curve by another 0.01, so that there is a real change to
  // follow, and the matched start has to be kept meanwhile.
  const auto drag = [&](int steps) {
    const std::clock_t start = std::clock();
    for (int i = 0; i < steps; ++i)
      Step([&] {
        VEXSpecTransaction::GetCurrent(document->GetPartContainer())->Touch(*VEXFeatureOf(curve));
        shape->SetOneControlPoint(4, {30, 0, height += 0.01});
        VEXIGeometricalElement_var(curve)->GeometryChanged();
      });
    return std::clock() - start;
  };
  // The quickest of three runs counts, as a run that was disturbed by something else on the
  // machine is merely slower.
  const auto findQuickest = [&] { return std::min({drag(130), drag(130), drag(130)}); };
  const std::clock_t first = findQuickest();
  drag(2000);
  // The first run has 65 steps before it on average, the first one after the long drag 390 + 2000
  // + 65. If a step cost time for each earlier one, it would take some 38 times as long, far
  // beyond the 5 allowed.
  EXPECT_LT(findQuickest(), 5 * first);
}

TEST_F(MatchHistory, EvenWorkOnAMatchedSheetIsNoticed) {
  const VEXISpecObject_var left = Sheet({0, 0, 0}), sheet = Sheet({30, 0, 0});
  Step([&] { Match(sheet, left, {30, 15, 0}, 1)->Update(); });
  // The two lifts cancel out in simple sums: 3 + 3 - 6 = 0, and weighted by column 1 * 3 + 3 * 3 -
  // 2 * 6 = 0. The edit has to be noticed all the same.
  Lift(sheet, 3, [](int i, int j) { return i == 3 && j != 2 && j < 4; });
  Lift(sheet, -6, [](int i, int j) { return i == 3 && j == 2; });
  const double height = At(sheet, 0.6, 0.3).z;
  // A tiny move of the neighbour makes the match compute the sheet anew. If the edit had gone
  // unnoticed, the sheet would now fall back to its shape without it.
  Lift(left, 0.001);
  EXPECT_NEAR(At(sheet, 0.6, 0.3).z, height, 0.01);
}

TEST_F(MatchHistory, EachControlPointOfALargeNetTellsShapesApart) {
  constexpr int n = 30;
  // Degree 3 with 27 spans takes 30 poles in each direction, so 900 points are tried one by one.
  const VEXKnotVector knots(3, 0, n - 3);
  VEXMathGridOfPoints poles(n, n);
  VEXNurbsSurface* surface = document->GetGeoFactory()->CreateNurbsSurface(knots, knots, 0, poles, nullptr);
  const VEXKyCstMatchSums flat = VEXKySumUp(*surface);
  for (int i = 1; i <= n; ++i)
    for (int j = 1; j <= n; ++j) {
      surface->SetOneControlPoint(i, j, {0, 0, 1e-3});
      const VEXKyCstMatchSums lifted = VEXKySumUp(*surface);
      // Moving one point by 0.001 has to change at least one of the sums by more than 0.00001, or
      // two different shapes would pass for the same.
      EXPECT_FALSE(std::equal(flat.begin(), flat.end(), lifted.begin(),
                              [](double a, double b) { return std::abs(a - b) <= 1e-5; }))
          << i << ' ' << j;
      // Back to the origin, so that the next round differs from the flat net in one point and not
      // in two.
      surface->SetOneControlPoint(i, j, {});
    }
}

TEST_F(MatchHistory, StepsThatBecameOneGoBackExactly) {
  const VEXISpecObject_var left = Sheet({0, 0, 0}, Wavy), below = Sheet({30, -30, 0}), sheet = Sheet({30, 0, 0});
  Step([&] {
    Match(sheet, left, {30, 15, 0}, 7)->Update();
    Match(sheet, below, {45, 0, 0}, 7)->Update();
  });
  const VEXMathPoint before = At(sheet, 0.3, 0.3);
  // Taken before the two lifts, so that Gather makes one step of both and a single undo has to
  // take back an edit of the neighbour together with one of the sheet itself.
  const int first = VEXUndoRequest::GetNextNumber();
  Lift(left, 9, [](int i, int j) { return i == 3 && j > 2; });
  Lift(sheet, 2, [](int i, int j) { return i == 4 && j == 1; });
  {
    // The scope ends before the undo, so that the steps are gathered by then.
    const VEXEventScope act;
    engine->Gather(first);
  }
  engine->UserUndo();
  EXPECT_LE(At(sheet, 0.3, 0.3).DistanceTo(before), 1e-3);
}

/// A hand moves it many times, which is recorded when it lets go.
TEST_F(MatchHistory, AfterAnUndoneDragASheetFollowsAsIfThatHadNeverBeen) {
  // The twin has the same neighbours and matches but is not dragged. It shows what the sheet
  // should look like if the drag had left nothing behind.
  const VEXISpecObject_var left = Sheet({0, 0, 0}, [](double x, double y) { return x * y / 60; }),
                           below = Sheet({30, -30, 0}, Wavy), sheet = Sheet({30, 0, 0}), twin = Sheet({30, 0, 0});
  for (const VEXISpecObject_var& one : {twin, sheet})
    Step([&] {
      Match(one, left, {30, 15, 0}, 7)->Update();
      Match(one, below, {45, 0, 0}, 7)->Update();
    });
  VEXNurbsSurface* surface = VEXNurbsSurface_var(sheet);
  const Net before(surface);
  // Each move starts from the net before the drag, so the point ends 3 higher and not 1 + 2 + 3.
  // No step surrounds these moves. The grid's (3, 3) is the surface's (4, 4).
  for (const double height : {1, 2, 3}) {
    surface->SetOneControlPoint(4, 4, before.poles(3, 3) + VEXMathVector(0, 0, height));
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
  }
  Step([&] {
    // What is recorded leads back to the net before the whole drag, and not to the last of its
    // moves.
    VEXSpecTransaction::GetCurrent(document->GetPartContainer())->Record(*VEXFeatureOf(sheet), [&] {
      surface->Set(before.u, before.v, 0, before.poles, nullptr);
    });
  });
  engine->UserUndo();
  Lift(left, -9, [](int i, int j) { return i == 3 && j > 2; });
  for (const double u : {0.1, 0.3, 0.6})
    EXPECT_LE(At(sheet, u, 0.7).DistanceTo(At(twin, u, 0.7)), 1e-3);
}

/// Each pull starts from where the sheet first was, as when a hand chooses another law for the last one.
TEST_F(MatchHistory, RedoneWorkIsTheSameThoughItsCommandKeptOnlyWhatItWrote) {
  const VEXISpecObject_var left = Sheet({0, 0, 0}), sheet = Sheet({30, 0, 0});
  Step([&] { Match(sheet, left, {30, 15, 0}, 3)->Update(); });
  VEXNurbsSurface* surface = VEXNurbsSurface_var(sheet);
  const Net start(surface);
  // Returns the net after the step has ended, so with what the match made of the pulled points.
  // That can differ from what was written.
  const auto pull = [&](const VEXMathVector& way, const Choice& isPulled) {
    Step([&] {
      const Net before(surface);
      // Starts from the first net and not from the present one. Two pulls by 9 and 18 thus leave
      // the point 18 away and not 27.
      Net written = start;
      for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j)
          if (isPulled(i + 1, j + 1))
            written.poles(i, j) += way;
      const auto write = [surface](const Net& net) { surface->Set(net.u, net.v, 0, net.poles, nullptr); };
      // The flag turns with each call: the first writes the net before the pull, the second the
      // pulled one, the third the former again. The callback does not know what the match added,
      // so that has to come back by other means.
      VEXSpecTransaction::GetCurrent(document->GetPartContainer())
          ->Record(*VEXFeatureOf(sheet),
                   [=, isDone = true]() mutable { write(std::exchange(isDone, !isDone) ? before : written); });
      write(written);
      VEXIGeometricalElement_var(sheet)->GeometryChanged();
    });
    return Net(surface);
  };
  const auto expect = [&](const Net& expected) {
    const Net now(surface);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        EXPECT_LE(now.poles(i, j).DistanceTo(expected.poles(i, j)), 1e-6) << i << ' ' << j;
  };
  const Choice isOne = [](int i, int j) { return i == 2 && j == 2; }, isBeyond = [](int i, int) { return i > 1; };
  // A braced list is evaluated from left to right, so the pulls happen in the order in which they
  // are written and each entry holds the net after its own step.
  const std::vector<Net> steps{start, pull({0, 9, 0}, isOne), pull({0, 18, 0}, isOne), // it can go no further
                               pull({4, 9, 2}, isBeyond)};
  // Undoing passes through steps 2, 1 and 0, redoing through 1, 2 and 3.
  for (const bool isUndone : {true, false, true})
    for (std::size_t i = 1; i < steps.size(); ++i) {
      isUndone ? engine->UserUndo() : engine->UserRedo();
      SCOPED_TRACE(std::to_string(i) + (isUndone ? " undone" : " redone"));
      expect(steps[isUndone ? steps.size() - 1 - i : i]);
    }
}

/// What leads to no step, as a drag of what is held, belongs to none that comes later.
TEST_F(MatchHistory, AfterAnUndoASheetDoesNotGoBackToWhatWasUndone) {
  const VEXISpecObject_var left = Sheet({0, 0, 0}), sheet = Sheet({30, 0, 0});
  Step([&] { Match(sheet, left, {30, 15, 0}, 1)->Update(); });
  Lift(sheet, 9, [](int i, int) { return i == 3; });
  VEXNurbsSurface* surface = VEXNurbsSurface_var(sheet);
  // Drags a point of the border that the match holds, outside a step. What is remembered of this
  // must not be taken for part of a later step.
  surface->SetOneControlPoint(1, 1, {30, 0, 5});
  VEXIGeometricalElement_var(sheet)->GeometryChanged();
  engine->UserUndo();
  Step([&] { Sheet({90, 0, 0}); });
  // Lifts the row farthest from the matched border. The undo that follows has nothing to bring
  // back for the sheet, and must not give it the lift by 9 that was undone before.
  Lift(left, 1, [](int i, int) { return i == 1; }); // which moves no follower
  engine->UserUndo();
  EXPECT_NEAR(At(sheet, 0.6, 0.5).z, 0, 1e-3);
}

TEST_F(MatchHistory, ANeighbourIsFollowedHoweverOftenItBecomesLikeAnother) {
  const VEXISpecObject_var target = Sheet({0, 0, 0}), sheet = Sheet({30, 0, 0});
  Match(sheet, target, {30, 15, 0}, 1)->Update();
  for (const double height : {5, 8, -3}) {
    // The target remains the same feature but takes over the shape of a new sheet. No update is
    // asked for: the follower has to be at the new height by then.
    datums->UpdateDatum(target, Sheet({0, 0, height}));
    EXPECT_NEAR(At(sheet, 0, 0.5).z, height, 1e-3);
  }
}

TEST_F(MatchHistory, ANeighbourIsFollowedHoweverFarItMoves) {
  const VEXISpecObject_var target = Sheet({0, 0, 0}), sheet = Sheet({30, 0, 0});
  Match(sheet, target, {30, 15, 0}, 1)->Update();
  // The picked point soon says nothing about which border is meant. With the corner at (100, 10,
  // 5) the side nearest to it is at x = 100, yet the follower belongs at x = 130, on the side that
  // was picked.
  for (const VEXMathPoint& corner : {VEXMathPoint(20, 5, 0), {-60, 40, 0}, {100, 10, 5}}) {
    unsigned char changed = 0;
    Step([&] { datums->UpdateDatum(target, VEXFeatureOf(Sheet(corner))->GetBody(), 0, 0, changed); });
    EXPECT_LE(At(sheet, 0, 0.5).DistanceTo(corner + VEXMathVector(30, 15, 0)), 1e-3);
  }
}

TEST_F(MatchHistory, TheMatchedEndOfACurveStaysItWhereverItsPointsGo) {
  const VEXISpecObject_var neighbour = Sheet({20, 0, 0}), start = datums->CreatePoint({0, 0, 0}),
                           end = datums->CreatePoint({10, 0, 0});
  VEXListValVEXISpecObject_var points;
  points.Append(start);
  points.Append(end);
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  constraints->CreateMatch(Element(curve, 0, {0, 0, 0}), Element(neighbour, 0, {20, 0, 0}), 1)->Update();
  // Now the free end, at x = 21, is nearer to the neighbour at x = 20 than the unmatched start at
  // x = 0. The match has to remember that it holds the start, and not choose the nearer end.
  VEXIKyPoint_var(end)->SetCoordinates({21, 0, 0});
  Update();
  const VEXNurbsCurve_var shape(curve);
  EXPECT_NEAR(shape->EvalPoint(shape->CreateParam(0)).x, 20, 1e-3);
  EXPECT_NEAR(shape->EvalPoint(shape->CreateParam(1)).x, 21, 1e-3);
}

TEST_F(MatchHistory, EvenInACircleACurveIsMatchedAfterItIsBuilt) {
  const VEXISpecObject_var neighbour = Sheet({60, 0, 0}), below = Curve({{0, 0, 0}, {15, 0, 0}, {30, 0, 0}});
  VEXListValVEXISpecObject_var points;
  points.Append(shapes->CreatePointOnCurve(below, {}, features->CreateReal(0.5), 0, 0));
  points.Append(datums->CreatePoint({40, 0, 0}));
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  // Closes the circle: the curve starts on a point of the lower one, whose end in turn follows the
  // end of the curve.
  constraints->CreateMatch(Element(below, 0, {30, 0, 0}), Element(curve, 0, {40, 0, 0}), 1)->Update();
  constraints->CreateMatch(Element(curve, 0, {40, 0, 0}), Element(neighbour, 0, {60, 0, 0}), 1);
  Update();
  const VEXNurbsCurve_var shape(curve);
  // The point that the curve is built through stays at x = 40. The end comes to 60 because the
  // match is applied after the curve is built from its points.
  EXPECT_LE(shape->EvalPoint(shape->CreateParam(1)).DistanceTo({60, 0, 0}), 1e-3);
}

TEST_F(MatchHistory, ACurveThroughAPointOfItsOwnComesToRestMatched) {
  const VEXISpecObject_var first = datums->CreatePoint({0, 0, 0}), below = Curve({{0, 0, 0}, {15, 5, 0}, {30, 0, 0}}),
                           own = shapes->CreatePointOnCurve(below, {}, features->CreateReal(0.5), 0, 0);
  VEXListValVEXISpecObject_var points;
  for (const VEXISpecObject_var& point : {first, own, datums->CreatePoint({40, 0, 0})})
    points.Append(point);
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  // Puts the point onto the very curve that passes through it, so the curve depends on itself.
  VEXIKyPoint_var(own)->SetSupport(curve);
  constraints->CreateMatch(Element(curve, 0, {40, 0, 0}), Element(Sheet({60, 0, 0}), 0, {60, 0, 0}), 1)->Update();
  VEXIKyPoint_var(first)->SetCoordinates({0, 1, 0});
  Update();
  // The second update starts from the result of the first and must not move the point, or the
  // curve would creep on with each update.
  const VEXMathPoint place = CentreOf(own);
  Update();
  EXPECT_LE(CentreOf(own).DistanceTo(place), 1e-3);
  const VEXNurbsCurve_var shape(curve);
  EXPECT_LE(shape->EvalPoint(shape->CreateParam(1)).DistanceTo({60, 0, 0}), 1e-3);
}

/// Each end holds on to the other, so that only the step itself tells where both were.
TEST_F(MatchHistory, EndsThatHoldEachOtherGoBackTogether) {
  const VEXISpecObject_var first = Curve({{0, 0, 0}, {10, 5, 0}, {20, 0, 0}}),
                           second = Curve({{60, 0, 0}, {40, 5, 0}, {30, 0, 0}}),
                           former = datums->CreatePoint({25, 9, 0}), latter = datums->CreatePoint({25, -40, 0});
  // Picks are made where the end lies at the moment, as it has moved since the curve was made.
  const auto endOf = [](const VEXISpecObject_var& curve) {
    return VEXNurbsCurve_var(curve)->EvalPoint(VEXNurbsCurve_var(curve)->CreateParam(1));
  };
  const auto match = [&](const VEXISpecObject_var& curve, const VEXISpecObject_var& target, const VEXMathPoint& at) {
    Step([&] {
      constraints->CreateMatch(Element(curve, 0, endOf(curve)), Element(target, 0, at), 1);
      Update();
    });
  };
  // The end of the second curve goes from (30, 0, 0) to (25, 9, 0) and then to (20, 0, 0), where
  // the first one ends and is made to follow in turn. The last match takes both to (25, -40, 0).
  match(second, former, {25, 9, 0});
  match(second, first, {20, 0, 0});
  match(first, second, endOf(second));
  match(second, latter, {25, -40, 0});
  EXPECT_LE(endOf(first).DistanceTo({25, -40, 0}), 1e-3);
  engine->UserUndo();
  EXPECT_LE(endOf(first).DistanceTo({20, 0, 0}), 1e-3);
  EXPECT_LE(endOf(second).DistanceTo({20, 0, 0}), 1e-3);
}

/// The third leads the first, whose dragged end only it can hold.
TEST_F(MatchHistory, CurvesThatMeetInOnePointStayTogether) {
  const VEXISpecObject_var curves[] = {Curve({{0, 0, 0}, {10, 5, 3}, {20, 5, 0}, {30, 0, 5}}),
                                       Curve({{40, 3, 5}, {50, 8, 0}, {60, 0, 3}, {70, 5, 0}}),
                                       Curve({{0, 70, 0}, {10, 75, 3}, {20, 70, 0}, {30, 75, 1}})};
  const auto endOf = [&](int i, double at) {
    const VEXNurbsCurve_var curve(curves[i]);
    return curve->EvalPoint(curve->CreateParam(at));
  };
  const auto match = [&](int source, double sourceEnd, int target, double targetEnd) {
    Step([&] {
      constraints->CreateMatch(Element(curves[source], 0, endOf(source, sourceEnd)),
                               Element(curves[target], 0, endOf(target, targetEnd)), 1);
      Update();
    });
  };
  // The start of curve 0 follows that of 1, the start of 2 follows that of 0, and the start of 1
  // follows the end of 2. So the three starts belong where curve 2 ends, which closes that curve.
  match(0, 0, 1, 0);
  match(2, 0, 0, 0);
  match(1, 0, 2, 1);
  Step([&] {
    VEXNurbsCurve* curve = VEXNurbsCurve_var(curves[0]);
    curve->SetOneControlPoint(1, endOf(0, 0) + VEXMathVector(1, 2, 3));
    VEXIGeometricalElement_var(curves[0])->GeometryChanged();
  });
  for (const int i : {0, 1, 2})
    EXPECT_LE(endOf(i, 0).DistanceTo(endOf(2, 1)), 1e-3) << i;
}

/// While the circle is closed, the second has to keep its other end as it is.
TEST_F(MatchHistory, WhoeverWasHeldByACircleFollowsFreelyAsSoonAsItIsOpened) {
  const VEXISpecObject_var first = Curve({{0, 0, 0}, {10, 5, 3}, {20, 5, 0}, {30, 0, 5}}),
                           second = Curve({{40, 5, 0}, {50, 9, 4}, {60, 0, 3}, {70, 8, 0}});
  const auto at = [](const VEXISpecObject_var& curve, double place) {
    return VEXNurbsCurve_var(curve)->EvalPoint(VEXNurbsCurve_var(curve)->CreateParam(place));
  };
  const auto match = [&](const VEXISpecObject_var& source, double end, const VEXISpecObject_var& target, double its) {
    const VEXISpecObject_var made =
        constraints->CreateMatch(Element(source, 0, at(source, end)), Element(target, 0, at(target, its)), 7);
    Step([&] { made->Update(); });
    return made;
  };
  // The second starts where the first ends. The next match lets the first start where the second
  // ends, which closes the circle.
  match(second, 0, first, 1);
  const VEXISpecObject_var closing = match(first, 0, second, 1);
  const VEXMathPoint held = at(second, 0.7);
  Step([&] { LifeCycleObject_var(closing)->remove(); });
  const VEXMathPoint free = at(second, 0.7);
  // Makes sure that opening the circle does change the shape, as the comparisons below would mean
  // nothing otherwise.
  EXPECT_GT(free.DistanceTo(held), 0.01);
  // The freed curve has to be at rest already, without the need for another update.
  Update();
  EXPECT_LE(at(second, 0.7).DistanceTo(free), 1e-6);
  engine->UserUndo();
  EXPECT_LE(at(second, 0.7).DistanceTo(held), 1e-6);
  engine->UserRedo();
  EXPECT_LE(at(second, 0.7).DistanceTo(free), 1e-6);
}

/// Each leads the other, so that only the step itself tells where both were.
TEST_F(MatchHistory, TwoSheetsThatHoldEachOtherGoBackAndForthExactly) {
  const VEXISpecObject_var first = Sheet({0, 0, 0}), second = Sheet({40, 0, 0});
  const auto match = [&](const VEXISpecObject_var& source, const VEXMathPoint& at, const VEXISpecObject_var& target,
                         const VEXMathPoint& its) {
    Step([&] {
      constraints->CreateMatch(Border(source, at), Border(target, its), 7);
      Update();
    });
  };
  match(first, {30, 15, 0}, second, {40, 15, 0});
  match(second, {55, 30, 0}, first, {20, 30, 0});
  // Two places inside and two corners, so that a sheet whose border is right but whose inside is
  // not would be noticed.
  const auto read = [&] {
    return std::array{At(first, 0.4, 0.3), At(first, 1, 0), At(second, 0.4, 0.3), At(second, 1, 0)};
  };
  const auto matched = read();
  Lift(second, 5, [](int i, int j) { return i == 2 && j < 3; });
  const auto lifted = read();
  // Compared to 1e-6 and not to the 1e-3 that matches are held to: the state itself has to come
  // back, not just some shape that fulfils both matches.
  for (const bool isUndone : {true, false, true}) {
    isUndone ? engine->UserUndo() : engine->UserRedo();
    const auto now = read(), &expected = isUndone ? matched : lifted;
    for (std::size_t i = 0; i < now.size(); ++i)
      EXPECT_LE(now[i].DistanceTo(expected[i]), 1e-6) << i;
  }
}

/// Each goes on from what it has become, so that all steps have to be remembered.
TEST_F(MatchHistory, ARingRoundACornerGoesBackAndForthExactly) {
  const VEXISpecObject_var ring[] = {Sheet({0, 0, 0}, Wavy), Sheet({30, 0, 1}, Wavy), Sheet({30, 30, 0}, Wavy),
                                     Sheet({0, 30, 2}, Wavy)};
  const VEXMathPoint joints[] = {{30, 15, 0}, {45, 30, 0}, {30, 45, 0}, {15, 30, 0}};
  // Each sheet follows the one before it round the corner at (30, 30). The last match lets the
  // first sheet follow the fourth, so that an edit comes back to where it began.
  for (std::size_t k = 0; k < 4; ++k)
    Step([&] {
      Match(ring[(k + 1) % 4], ring[k], joints[k], 7);
      Update();
    });
  const auto readAll = [&] {
    std::vector<VEXMathPoint> points;
    for (const VEXISpecObject_var& sheet : ring)
      for (const double u : {0.0, 0.3, 0.6, 1.0})
        for (const double v : {0.0, 0.4, 1.0})
          points.push_back(At(sheet, u, v));
    return points;
  };
  std::vector<std::vector<VEXMathPoint>> steps = {readAll()};
  // Some sheets are lifted twice in a row and others in changing order. The seven edits give eight
  // states, counting the one before them.
  for (const std::size_t k : {0, 0, 2, 1, 3, 3, 0}) {
    Lift(ring[k], 2, [](int i, int j) { return i == 2 && j <= 3; });
    steps.push_back(readAll());
  }
  const auto expectStep = [&](std::size_t step) {
    const std::vector<VEXMathPoint> now = readAll();
    for (std::size_t i = 0; i < now.size(); ++i)
      EXPECT_LE(now[i].DistanceTo(steps[step][i]), 1e-6) << step << ' ' << i;
  };
  // The count is compared before it is lowered, so the loop runs through 6, 5 and so on to 0 and
  // ends there without the unsigned number passing below zero.
  for (std::size_t step = steps.size() - 1; step-- > 0;) {
    engine->UserUndo();
    expectStep(step);
  }
  for (std::size_t step = 1; step < steps.size(); ++step) {
    engine->UserRedo();
    expectStep(step);
  }
  // A fresh edit after all the redos has to be undone to the last state, and not to one that was
  // remembered on the way.
  Lift(ring[0], 2, [](int i, int j) { return i == 2 && j <= 3; });
  engine->UserUndo();
  expectStep(steps.size() - 1);
}

/// Each holds on to all others by other sides, so that none can have what it wants.
TEST_F(MatchHistory, SheetsThatWantDifferentThingsRestAndGoBackExactly) {
  std::vector<VEXISpecObject_var> sheets;
  for (const int i : {0, 1, 2, 3})
    sheets.push_back(Sheet({60 * std::cos(i * VEXPI / 2), 60 * std::sin(i * VEXPI / 2), 2.0 * i}));
  // Sides 0 and 2 are those at v = 0 and v = 1, sides 1 and 3 those at u = 0 and u = 1. The
  // integer division gives the 0 or 1.
  const auto middleOf = [&](int sheet, int side) {
    return side % 2 ? At(sheets[sheet], side / 2, 0.5) : At(sheets[sheet], 0.5, side / 2);
  };
  // Two sheets use the same side number, a + b modulo 4, in both directions, which makes 12
  // matches. The three partners of a sheet fall on different sides: sheet 1 uses 1 with sheet 0, 3
  // with sheet 2 and 0 with sheet 3.
  for (const int a : {0, 1, 2, 3})
    for (const int b : {0, 1, 2, 3})
      if (a != b)
        Step([&] {
          constraints->CreateMatch(Border(sheets[a], middleOf(a, (a + b) % 4)),
                                   Border(sheets[b], middleOf(b, (a + b) % 4)), 1);
          Update();
        });
  const auto readAll = [&] {
    std::vector<VEXMathPoint> points;
    for (const VEXISpecObject_var& sheet : sheets)
      for (const double u : {0.0, 0.4, 1.0})
        for (const double v : {0.0, 0.3, 1.0})
          points.push_back(At(sheet, u, v));
    return points;
  };
  const auto expectSame = [&](const std::vector<VEXMathPoint>& expected) {
    const std::vector<VEXMathPoint> now = readAll();
    double farthest = 0;
    for (std::size_t i = 0; i < now.size(); ++i)
      farthest = std::max(farthest, now[i].DistanceTo(expected[i]));
    EXPECT_LE(farthest, 1e-6);
  };
  const auto before = readAll();
  Lift(sheets[1], 5, [](int i, int j) { return i == 1 && j < 3; });
  const auto after = readAll();
  // Although not all matches can be fulfilled, the sheets have to have come to rest: another
  // update must change nothing.
  Update();
  expectSame(after);
  engine->UserUndo();
  expectSame(before);
  engine->UserRedo();
  expectSame(after);
}

/// These two go to and fro until they rest.
TEST_F(MatchHistory, WhoeverFollowsOneOfTwoThatHoldEachOtherGoesAllTheWay) {
  const VEXISpecObject_var first = Sheet({0, 0, 0}), second = Sheet({40, 0, 0}), follower = Sheet({80, 0, 0});
  const auto match = [&](const VEXISpecObject_var& source, const VEXMathPoint& at, const VEXISpecObject_var& target,
                         const VEXMathPoint& its, int continuity) {
    constraints->CreateMatch(Border(source, at), Border(target, its), continuity)->Update();
  };
  match(first, At(first, 1, 0.5), second, At(second, 0, 0.5), 3);
  match(second, At(second, 0.5, 1), first, At(first, 0.5, 1), 3);
  match(follower, At(follower, 0, 0.5), second, At(second, 1, 0.5), 1);
  // Lifts a corner on the side that the second sheet follows. The second changes, the first
  // answers by its other side, and so on. The follower has to take the last of these shapes and
  // not one in between.
  Lift(first, 4, [](int i, int j) { return i == 1 && j == 4; });
  EXPECT_LE(GapBetween(second, follower), 1e-3);
}

TEST_F(MatchHistory, ALongRowOfSheetsIsUpdatedAtOnce) {
  std::vector<VEXISpecObject_var> row{Sheet({0, 0, 0})};
  const auto updateRowOf = [&](int length) {
    // Lengthens the row that is there, so the call for 400 adds 300 sheets to the first 100. Each
    // new sheet follows the one before it.
    for (int i = static_cast<int>(row.size()); i < length; ++i) {
      row.push_back(Sheet({30.0 * i, 0, 0}));
      Match(row[i], row[i - 1], {30.0 * i, 15, 0}, 3)->Update();
    }
    const auto time = [this] {
      const std::clock_t start = std::clock();
      Update();
      return std::clock() - start;
    };
    return std::min({time(), time(), time()});
  };
  const std::clock_t some = updateRowOf(100);
  // Four times as many sheets may take 30 times as long. Linear work would need 4 times and
  // quadratic 16 times, while cubic work, at 64, is found out.
  EXPECT_LT(updateRowOf(400), 30 * some);
}

/// The corner cannot be in both places. What comes back was pulled by nobody.
TEST_F(MatchHistory, WhereOneMatchGivesWayToAnotherItDoesSoAgainAfterARedo) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), far = Sheet({40, 40, 0}), near = Sheet({0, 40, 0});
  const auto match = [&](const VEXMathPoint& at, const VEXISpecObject_var& target) {
    VEXISpecObject_var made;
    Step([&] {
      made = constraints->CreateMatch(Border(sheet, at), Border(target, At(target, 0, 0.5)), 1);
      made->Update();
    });
    return made;
  };
  // The left side goes to the sheet at (40, 40). The next match wants the upper side at x = 0, but
  // both sides share the corner at u = 0, v = 1.
  const VEXISpecObject_var first = match({0, 15, 0}, far);
  match(At(sheet, 0.5, 1), near);
  const VEXMathPoint matched = At(sheet, 0, 1);
  engine->UserUndo();
  engine->UserRedo();
  EXPECT_LE(At(sheet, 0, 1).DistanceTo(matched), 1e-6);
  EXPECT_EQ(VEXFeatureOf(first)->GetError(), 1);
  // Matches the left side anew, so the first match has nothing left to hold and loses its error.
  match(At(sheet, 0, 0.5), near);
  EXPECT_EQ(VEXFeatureOf(first)->GetError(), 0); // it needn't be kept any more
}

/// Not all of three can have what they want. Who gives way depends on what was before.
TEST_F(MatchHistory, UndoAndRedoBringBackWhoGivesWay) {
  const VEXISpecObject_var sheet = Sheet({40, 0, 0}), above = Sheet({0, 40, 0}), left = Sheet({0, 0, 0});
  std::vector<VEXISpecObject_var> matches;
  const auto match = [&](const VEXMathPoint& at, const VEXISpecObject_var& target, const VEXMathPoint& its) {
    Step([&] {
      matches.push_back(constraints->CreateMatch(Border(sheet, at), Border(target, its), 1));
      VEXXHContext::Run([&] { Update(); });
    });
  };
  match(At(sheet, 1, 0.5), above, {15, 40, 0});
  match(At(sheet, 0.5, 1), left, {0, 15, 0});
  match(At(sheet, 0, 0.5), above, {0, 55, 0});
  // An error of 1 marks a match that gives way, so the list tells which of the three do.
  const auto read = [&] {
    std::vector<int> errors;
    for (const VEXISpecObject_var& one : matches)
      errors.push_back(VEXFeatureOf(one)->GetError());
    return errors;
  };
  const std::vector<int> before = read();
  Lift(left, 5, [](int i, int) { return i == 1; });
  const std::vector<int> after = read();
  // The edit has to change who gives way, or the undo below would have nothing to show.
  EXPECT_NE(before, after);
  engine->UserUndo();
  EXPECT_EQ(read(), before);
  engine->UserRedo();
  EXPECT_EQ(read(), after);
}

TEST_F(MatchHistory, WhatAnUpdateMovesGoesBackWithIt) {
  const VEXISpecObject_var sheet = Sheet({40, 40, 0}), first = Sheet({0, 0, 0}), second = Sheet({40, 0, 0}),
                           third = Sheet({0, 40, 0});
  const auto match = [&](const VEXMathPoint& at, const VEXISpecObject_var& target, const VEXMathPoint& its) {
    Step([&] {
      // Updates the new match alone and not the whole, so that the full update further down can
      // still find something to move.
      VEXXHContext::Run([&] { constraints->CreateMatch(Border(sheet, at), Border(target, its), 1)->Update(); });
    });
  };
  match(At(sheet, 0, 0.5), first, {30, 15, 0});
  match(At(sheet, 0.5, 0), second, {40, 15, 0});
  match(At(sheet, 1, 0.5), third, {30, 55, 0});
  const VEXMathPoint before = At(sheet, 1, 1);
  Step([&] { VEXXHContext::Run([&] { Update(); }); });
  engine->UserUndo();
  EXPECT_LE(At(sheet, 1, 1).DistanceTo(before), 1e-6);
}

/// Two neighbours want a corner in different places.
TEST_F(MatchHistory, WhoeverIsLeftHasTheCornerToItself) {
  // At the corner the left neighbour has z = 0 and the one below z = 10. With both in force it
  // settles between them at 5, and with the first removed it goes to 10.
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), left = Sheet({-30, 0, 0}), below = Sheet({0, -30, 10});
  const VEXISpecObject_var first = Match(sheet, left, {0, 15, 0}, 3);
  Match(sheet, below, {15, 0, 5}, 3);
  Step([&] { Update(); });
  const auto height = [&] { return At(sheet, 0, 0).z; };
  EXPECT_NEAR(height(), 5, 0.1);
  Step([&] { LifeCycleObject_var(first)->remove(); });
  EXPECT_NEAR(height(), 10, 1e-3);
  engine->UserUndo();
  EXPECT_NEAR(height(), 5, 0.1);
  engine->UserRedo();
  EXPECT_NEAR(height(), 10, 1e-3);
}

TEST_F(MatchHistory, AMatchThatCannotHoldAgainLeavesTheSheetToTheOther) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0});
  VEXNurbsSurface& surface = *VEXNurbsSurface_var(sheet);
  VEXKyCstMatchedShape<VEXNurbsSurface> shape;
  // Each pairs the number of a match with what was seen of its target. The same number with other
  // values, as {2, {3}} below, is match 2 after its target has changed.
  const VEXKyCstMatchSeen gone{1, {1}}, other{2, {2}};
  const auto make = [&](const VEXKyCstMatchSeen& match, double height) {
    const auto made = shape.Copy(shape.TakeStartFor({match}, surface));
    made->SetOneControlPoint(1, 1, {0, 0, height});
    shape.Write({match}, made, surface);
  };
  shape.Follow(surface, {gone, other});
  make(gone, 3);
  make(other, 5);
  // Both matches are tried together and the first one fails, which is remembered for exactly this
  // state.
  shape.TakeStartFor({gone, other}, surface);
  shape.Refuse(1, "", surface);
  EXPECT_TRUE(shape.IsRefused(1));
  // The other target has changed, so the refusal no longer applies and the first match may be
  // tried again. What is there now still counts as made by the other one alone.
  shape.Follow(surface, {gone, {2, {3}}});
  EXPECT_FALSE(shape.IsRefused(1));
  EXPECT_TRUE(shape.IsMadeBy({other}));
  surface.SetOneControlPoint(2, 2, {10, 10, 1}); // from there it may hold
  // The same two matches as when the refusal was made, but the surface has been edited since, so
  // the old refusal must not come back.
  shape.Follow(surface, {gone, other});
  EXPECT_FALSE(shape.IsRefused(1));
}

TEST_F(MatchHistory, WithoutAutomaticUpdatesFollowersGoBackWithTheUpdateAlone) {
  const VEXISpecObject_var target = Sheet({0, 0, 0}), source = Sheet({30, 0, 0});
  Match(source, target, {30, 15, 0}, 3)->Update();
  // The setting is not reached through the document, so it is turned on again at the end for the
  // tests that come later.
  VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(0);
  Lift(target, 3);
  Lift(target, 4);
  engine->UserUndo();
  EXPECT_NEAR(At(source, 0, 0.5).z, 0, 1e-6);
  engine->UserRedo();
  EXPECT_NEAR(At(source, 0, 0.5).z, 0, 1e-6);
  // If the second update counted as a step, the first undo below would take back nothing and the
  // height would stay at 7.
  for (int i = 0; i < 2; ++i) // the second one has nothing to do, and is no step
    Step([&] { Update(); });
  // The target was lifted by 3 + 4 = 7 before. Undoing the update takes back the follower alone,
  // to 0, while the target stays up.
  for (int i = 0; i < 2; ++i) {
    EXPECT_NEAR(At(source, 0, 0.5).z, 7, 1e-3);
    engine->UserUndo();
    EXPECT_NEAR(At(source, 0, 0.5).z, 0, 1e-6);
    engine->UserRedo();
  }
  // After the update is undone, the target is still 7 high, so a new update has to find the work
  // to be done once more.
  engine->UserUndo();
  VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(1);
  Update();
  EXPECT_NEAR(At(source, 0, 0.5).z, 7, 1e-3);
}

/// What is built on the curve comes round to it, so that the copy is as before when it is built for the first time.
TEST_F(MatchHistory, WithoutAutomaticUpdatesWhatAnUpdateBuildsInACircleGoesBack) {
  const VEXISpecObject_var matched = Curve({{0, 0, 0}, {15, 0, 0}, {30, 0, 0}}), end = datums->CreatePoint({40, 0, 0}),
                           copy(VEXIPHKExtractSolide_var::Take(
                               shapes->CreateExtract(Element(matched, 1, {15, 0, 0}), 3)));
  copy->Update();
  VEXListValVEXISpecObject_var points;
  points.Append(shapes->CreatePointOnCurve(copy, {}, features->CreateReal(0.5), 0, 0));
  points.Append(end);
  const VEXISpecObject_var curve = features->Create3DCurve(points);
  // Closes the circle: the curve runs from a point on the copy, the copy is taken from the matched
  // curve, and that one's end follows the end of the curve.
  constraints->CreateMatch(Element(matched, 0, {30, 0, 0}), Element(curve, 0, {40, 0, 0}), 1)->Update();
  Update();
  const auto read = [&] { return std::array{CentreOf(matched), CentreOf(copy), CentreOf(curve)}; };
  const auto expect = [&](const auto& expected) {
    const auto now = read();
    for (std::size_t i = 0; i < now.size(); ++i)
      EXPECT_LE(now[i].DistanceTo(expected[i]), 1e-6) << i;
  };
  const auto before = read();
  VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(0);
  Step([&] { VEXIKyPoint_var(end)->SetCoordinates({40, 20, 0}); });
  // Moving the point and updating are two steps, so the undo below takes back the update alone.
  // The three shapes have to return although the point stays where it was moved to.
  Step([&] { Update(); });
  const auto after = read();
  EXPECT_GE(after[1].DistanceTo(before[1]), 1);
  for (int i = 0; i < 2; ++i) {
    engine->UserUndo();
    expect(before);
    engine->UserRedo();
    expect(after);
  }
  VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(1);
}

/// The last one leads the first; one alone is closed.
TEST_F(MatchHistory, CurvesInACircleComeToRest) {
  const auto jetAt = [](const VEXISpecObject_var& feature, double at) {
    const VEXNurbsCurve_var curve(feature);
    VEXCrvEvalResult jet;
    curve->Eval(curve->CreateParam(at), EvalUpToFirstDerivative, jet);
    // Unit length, so that the cross product of two such directions is the sine of the angle
    // between them, whatever the speed of the curves.
    jet.first.Normalize();
    return jet;
  };
  for (const auto& [count, continuity] : {std::pair(1, 3), {1, 7}, {2, 3}, {2, 7}, {4, 3}, {4, 7}}) {
    SCOPED_TRACE(std::to_string(count) + " with " + std::to_string(continuity));
    // Copied under the same name because a structured binding cannot be captured by a lambda
    // before C++20.
    const auto arc = [count = count, this](int i, double height) {
      std::vector<VEXMathPoint> poles;
      for (int k = 0; k < 4; ++k) {
        // Each arc takes the part from 0.05 to 0.95 of its share of the circle. The first of four
        // goes from 4.5 to 85.5 degrees, so that the matches have gaps to close.
        const double angle = (i + 0.05 + 0.3 * k) / count * 2 * VEXPI;
        poles.emplace_back(50 * std::cos(angle), 50 * std::sin(angle), k == 2 ? height : 0);
      }
      return Curve(poles);
    };
    std::vector<VEXISpecObject_var> curves;
    for (int i = 0; i < count; ++i)
      curves.push_back(arc(i, 0));
    // The last curve is paired with the first. With a count of 1 the curve is paired with itself
    // and becomes closed.
    const auto forJoints = [&curves](auto act) {
      for (std::size_t i = 0; i < curves.size(); ++i)
        act(curves[i], curves[(i + 1) % curves.size()]);
    };
    const auto expectSmooth = [&](const VEXISpecObject_var& curve, const VEXISpecObject_var& next) {
      const VEXCrvEvalResult end = jetAt(curve, 1), start = jetAt(next, 0);
      EXPECT_LE(end.point.DistanceTo(start.point), 1e-3);
      EXPECT_LE((end.first ^ start.first).Norm(), 1e-3);
    };
    forJoints([&, continuity = continuity](const VEXISpecObject_var& curve, const VEXISpecObject_var& next) {
      constraints->CreateMatch(Element(next, 0, jetAt(next, 0).point), Element(curve, 0, jetAt(curve, 1).point),
                               continuity);
      Update();
    });
    const VEXMathPoint matched = jetAt(curves.back(), 0.3).point;
    // Gives the first curve a new shape, as if it had not been matched. The change goes round the
    // circle and comes back to it.
    Step([&] { datums->UpdateDatum(curves[0], arc(0, 9)); });
    forJoints(expectSmooth);
    const VEXMathPoint changed = jetAt(curves.back(), 0.3).point;
    // A further update must leave the last curve where it is, or the circle would not have come to
    // rest.
    Update();
    EXPECT_LE(jetAt(curves.back(), 0.3).point.DistanceTo(changed), 1e-6);
    engine->UserUndo();
    EXPECT_LE(jetAt(curves.back(), 0.3).point.DistanceTo(matched), 1e-6);
  }
}

TEST_F(MatchHistory, ASheetIsClosedWithCurvature) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0});
  // Arches the sheet, which was flat, before its two sides are brought together.
  Lift(sheet, 20, [](int i, int) { return i == 2 || i == 3; });
  // Source and target are the same sheet, so moving one side also changes the shape that the other
  // is matched to.
  constraints->CreateMatch(Border(sheet, At(sheet, 0, 0.5)), Border(sheet, At(sheet, 1, 0.5)), 7);
  Update();
  const auto expectClosed = [&] {
    const VEXNurbsSurface_var surface(sheet);
    for (const double v : {0.0, 0.3, 1.0}) {
      VEXMathDirection start, end;
      surface->EvalNormal(surface->CreateParam(0, v), start);
      surface->EvalNormal(surface->CreateParam(1, v), end);
      EXPECT_LE(At(sheet, 0, v).DistanceTo(At(sheet, 1, v)), 1e-3);
      // Both directions have unit length, so this is the sine of the angle between the normals:
      // the sheet has to pass over the seam without a bend.
      EXPECT_LE((start ^ end).Norm(), 1e-3);
    }
  };
  expectClosed();
  const VEXMathPoint before = At(sheet, 0.5, 0.5);
  Lift(sheet, 3, [](int i, int j) { return i == 3 && j == 2; });
  expectClosed();
  engine->UserUndo();
  EXPECT_LE(At(sheet, 0.5, 0.5).DistanceTo(before), 1e-6);
}

TEST_F(MatchHistory, AnExtractStaysMatchedHoweverOftenItsSheetMoves) {
  const VEXISpecObject_var left = Sheet({0, 0, 0}), below = Sheet({30, -30, 0}), sheet = Sheet({30, 0, 0}),
                           right = Sheet({60, 0, 5});
  Match(sheet, left, {30, 15, 0}, 1)->Update();
  Match(sheet, below, {45, 0, 0}, 1)->Update();
  const VEXISpecObject_var extract(
      VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(Element(sheet, 2, {45, 15, 0}), 1)));
  extract->Update();
  Match(extract, right, {60, 15, 3}, 1)->Update();
  // Lifts a point on the border that the sheet follows. The sheet changes and the extract is taken
  // from it anew, after which its own match has to bring it back to z = 5.
  Lift(below, 3, [](int i, int j) { return i == 2 && j == 4; });
  EXPECT_NEAR(At(extract, 1, 0.5).z, 5, 1e-3);
}
