/*
 * Checks the operator that draws a line of constant parameter through a point of a body and on
 * over its neighbouring faces. Oper sets up support, point and direction, Take runs it and
 * measures the result, and Draw does both in one go. The expected lengths and numbers of wires
 * show where a line ends, is interrupted or turns. Later tests cover refused input, ownership of
 * the result, the journal and the modification levels held in the configuration that data shares.
 */
#include "IsoparamShapes.h"

#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>

#include "VEXDistanceMin.h"
#include "VEXInputError.h"
#include "VEXKyIsoparamCurveOper.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"

namespace {

class IsoparamCurve : public IsoparamShapes {
protected:
  // Must stay ahead of data, whose initializer reads it, as members are initialized in the order
  // of their declaration.
  VEXSoftwareConfiguration_var configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXTopData data{configuration};

  struct Line {
    // Stays null, with length and wires at 0, when the run gives no line.
    VEXBody* body = nullptr;
    long length = 0;
    int wires = 0;
  };
  std::unique_ptr<VEXKyIsoparamCurveOper> Oper(VEXBody* support, const VEXMathPoint& point,
                                               const VEXMathDirection& direction) {
    std::unique_ptr<VEXKyIsoparamCurveOper> oper(VEXCreateKyIsoparamCurveOper(&factory, &data));
    oper->SetSupport(support);
    oper->SetPoint(point);
    oper->SetDirection(direction);
    return oper;
  }
  // Asking for the result takes it over from the operator. That is why the body returned by Draw
  // is still there after its temporary operator is gone.
  Line Take(VEXKyIsoparamCurveOper& oper) {
    Line line;
    if (oper.Run() == 1)
      line.body = oper.GetResult();
    if (line.body) {
      const std::unique_ptr<VEXMassProperties3D> mass(VEXDynCreateMassProperties3D(&data, line.body));
      // Rounded to whole units, so the tests can compare lengths exactly.
      line.length = std::lround(mass->GetLength());
      line.wires = line.body->GetNumberOfDomains();
    }
    return line;
  }
  Line Draw(VEXBody* support, const VEXMathPoint& point, const VEXMathDirection& direction) {
    return Take(*Oper(support, point, direction));
  }
  static double DistanceTo(const VEXBody* line, const VEXMathPoint& point) {
    double least = 1e9;
    for (const VEXEdge* edge : All<VEXEdge>(line)) {
      VEXCrvParam start, end, at;
      edge->GetParams(start, end);
      const std::unique_ptr<VEXDistanceMinPtCrv> foot(VEXCreateDistanceMin(nullptr, point, edge->GetCurve()));
      least = std::min(least, foot->GetDistance());
    }
    return least;
  }
  // Names the error a run ends with, by comparing its text with that of an error built from each
  // known key. Empty if the run throws nothing or the text fits none of them.
  std::string KeyOf(VEXKyIsoparamCurveOper& oper) {
    try {
      oper.Run();
    } catch (const VEXInputError& error) {
      for (const char* key : {"NullSupportErrorKey", "PointNotOnSupportErrorKey", "PointNotOnReferenceCellErrorKey",
                              "LineNormalToSurfaceErrorKey"})
        if (error.GetText() == VEXInputError(key, "VEXKyIsoparamOperator").GetText())
          return key;
    }
    return "";
  }
};

} // namespace

TEST_F(IsoparamCurve, EndsWhereTheBodyEndsAndLeavesOutHolesAndSlots) {
  VEXBody* holed = Sewn({Square(0, 0, 80), PunchedSquare()});
  // The slot reaches to y = 81, past the side at 80, so it is open at the top and not a hole.
  const TopoDS_Shape slot = BRepPrimAPI_MakeBox(gp_Pnt(20, 50, -1), gp_Pnt(40, 81, 1)).Shape();
  VEXBody* slotted = Sewn({BRepAlgoAPI_Cut(Square(0, 0, 80), slot).Shape(), Square(80, 0, 80)});
  VEXBody* stacked = Sewn({Square(0, 0, 80), Square(80, 0, 40), Square(80, 40, 40)});
  const struct {
    VEXBody* support;
    VEXMathPoint point;
    VEXMathDirection direction;
    // The holed line at y = 30 loses 30 of its 160 to the hole and falls into two wires. The
    // direction (1, 0.2, 0) still gives 160, because the line follows the parameter nearest to it.
    // In the slotted body the line at x = 30 simply ends at y = 50.
    long length;
    int wires;
  } cases[] = {
      {holed, {20, 30, 0}, {1, 0, 0}, 130, 2},   {holed, {150, 30, 0}, {1, 0, 0}, 130, 2},
      {holed, {20, 60, 0}, {1, 0.2, 0}, 160, 1}, {holed, {120, 70, 0}, {0, -1, 0}, 50, 2},
      {slotted, {10, 20, 0}, {1, 0, 0}, 160, 1}, {slotted, {10, 60, 0}, {1, 0, 0}, 140, 2},
      {slotted, {30, 10, 0}, {0, 1, 0}, 50, 1},  {slotted, {80, 10, 0}, {0, 1, 0}, 80, 1}, // along the common border
      {stacked, {80, 10, 0}, {0, 1, 0}, 80, 1},  {stacked, {100, 10, 0}, {0, 1, 0}, 80, 1},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << &c - cases);
    const Line line = Draw(c.support, c.point, c.direction);
    EXPECT_EQ(line.length, c.length);
    EXPECT_EQ(line.wires, c.wires);
  }
}

TEST_F(IsoparamCurve, PassesThroughThePointAndOnOverBentNeighboursWhateverTheirParameters) {
  const auto height = [](double x, double y) { return 8 * std::sin(x / 15) * std::cos(y / 20); };
  for (const bool isSwapped : {false, true}) {
    VEXBody* shell = Sewn({Patch(0, 0, 40, height), Patch(40, 0, 40, height, isSwapped), Patch(80, 0, 40, height)});
    const VEXMathPoint point(52.3, 17.1, 0);
    VEXMathPoint picked;
    for (VEXFace* face : All<VEXFace>(shell)) {
      const std::unique_ptr<VEXDistanceMinPtSur> foot(VEXCreateDistanceMin(nullptr, point, face->GetSurface()));
      // The first face sets the point without a comparison, and after that the nearest foot wins,
      // so the line starts exactly on the bent surface.
      if (face == All<VEXFace>(shell)[0] || foot->GetMathPoint().DistanceTo(point) < picked.DistanceTo(point))
        picked = foot->GetMathPoint();
    }
    const Line line = Draw(shell, picked, {1, 0.1, 0});
    ASSERT_TRUE(line.body);
    EXPECT_LT(DistanceTo(line.body, picked), 0.002);
    EXPECT_EQ(line.wires, 1);
    // One edge for each patch, also when the middle one has its parameters swapped.
    EXPECT_EQ(All<VEXEdge>(line.body).size(), 3u);
    VEXMathBox box;
    line.body->GetBoundingBox(box);
    EXPECT_NEAR(box.GetLow().x, 0, 0.1);
    EXPECT_NEAR(box.GetHigh().x, 120, 0.1);
    // The asked direction would climb 12 over the length of 120, so this small spread shows that
    // the line keeps to its parameter.
    EXPECT_LT(box.GetHigh().y - box.GetLow().y, 0.5);
  }
}

TEST_F(IsoparamCurve, RunsAlongATubeOrRoundIt) {
  const auto wall = [](double from) {
    // Half a tube of radius 10 and height 30. Two of them make the whole, so a line round it has
    // to cross both borders and close.
    return BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), from, from + M_PI, 0, 30).Face();
  };
  VEXBody* tube = Sewn({wall(0), wall(M_PI)});
  const auto along = Draw(tube, {0, 10, 5}, {0, 0, 1});
  EXPECT_EQ(along.length, 30);
  const auto round = Draw(tube, {0, 10, 5}, {1, 0, 0});
  EXPECT_EQ(round.length, std::lround(20 * M_PI));
  ASSERT_EQ(round.wires, 1);
  VEXVertex *start = nullptr, *end = nullptr;
  static_cast<VEXWire*>(round.body->GetDomain(1))->GetExtremities(start, end);
  // A closed wire has no end vertices.
  EXPECT_FALSE(start);
  const auto oper = Oper(tube, {0, 10, 5}, {0, 0, 1});
  // Transverse mode swaps the two parameter directions: asked to go along the axis, the line now
  // runs round the tube.
  oper->SetTransverseMode(1);
  EXPECT_EQ(Take(*oper).length, round.length);
  EXPECT_EQ(Draw(BodyOf(BRepPrimAPI_MakeCylinder(10, 30).Shape()), {0, 10, 5}, {1, 0, 0}).length, round.length);
}

/// From a corner lines of constant parameter lead into both faces beyond.
TEST_F(IsoparamCurve, GoesOnFromACornerOnOneFaceOnly) {
  const auto part = [](double degrees, const std::vector<gp_Pnt>& corners) { // its parameters are turned by as much
    BRepBuilderAPI_MakePolygon outline;
    for (const gp_Pnt& corner : corners)
      outline.Add(corner);
    outline.Close();
    const double angle = degrees * VEXPI / 180;
    return BRepBuilderAPI_MakeFace(gp_Pln(gp_Ax3({}, gp::DZ(), gp_Dir(std::cos(angle), std::sin(angle), 0))),
                                   outline.Wire())
        .Face();
  };
  const TopoDS_Shape below = part(45, {{0, 0, 0}, {-100, 0, 0}, {-100, -100, 0}, {0, -100, 0}}),
                     right = part(30, {{0, 0, 0}, {0, -100, 0}, {100, -100, 0}, {100, 100, 0}, {0, 100, 0}}),
                     above = part(-10, {{0, 0, 0}, {0, 100, 0}, {-100, 100, 0}, {-100, 0, 0}});
  // The diagonal of the lower square is 100 * sqrt(2) long and ends in the corner where all three
  // faces meet. From there the line at 30 degrees, nearest to the 45 it came with, reaches x = 100
  // after 100 / cos(30 degrees) = 200 / sqrt(3).
  const Line line = Draw(Sewn({right, below, above}), {-50, -50, 0}, {1, 1, 0});
  EXPECT_EQ(line.wires, 1);
  EXPECT_EQ(line.length, std::lround(100 * std::sqrt(2) + 200 / std::sqrt(3)));
}

/// All lines of a rounded corner meet at one of its ends, and many lead back there.
TEST_F(IsoparamCurve, DoesNotForkAtARoundedCornerThatItComesBackTo) {
  const TopoDS_Shape sharp = BRepPrimAPI_MakeBox(20, 30, 40).Shape();
  BRepFilletAPI_MakeFillet rounding(sharp);
  for (TopExp_Explorer edge(sharp, TopAbs_EDGE); edge.More(); edge.Next())
    rounding.Add(2.5, TopoDS::Edge(edge.Current()));
  VEXBody* box = BodyOf(rounding.Shape());
  const double deep = 2.5 * std::sqrt(0.5);
  // Both points lie on the spheres that round two corners. The first is off its centre (17.5,
  // 27.5, 2.5) by (1.25, 1.25, -1.77), whose length is 2.5.
  for (const VEXMathPoint& point : {VEXMathPoint(18.75, 28.75, 2.5 - deep), {18.75, 27.5 + deep, 38.75}}) {
    const Line line = Draw(box, point, VEXMathK);
    ASSERT_TRUE(line.body);
    EXPECT_EQ(line.wires, 1);
    std::vector<VEXMathPoint> ends;
    for (VEXEdge* edge : All<VEXEdge>(line.body))
      ends.insert(ends.end(), {GetExtremityPosition(edge, 0), GetExtremityPosition(edge, 1)});
    // Each end counts itself, so two means that one edge simply follows another, while three would
    // be a fork.
    for (const VEXMathPoint& end : ends)
      EXPECT_LE(std::count_if(ends.begin(), ends.end(),
                              [&](const VEXMathPoint& other) { return other.DistanceTo(end) < 0.001; }),
                2);
  }
}

TEST_F(IsoparamCurve, RunsAlongABorderButNotOverANotch) {
  // The upper side is not quite straight with the axis, so the line has to be recognized as
  // running along it despite the tiny slope.
  const double rise = 1e-8; // over its length, as rounding errors make it
  BRepBuilderAPI_MakePolygon outline;
  for (const auto& [x, y] : {std::pair(0.0, 0.0),
                             {100.0, 0.0},
                             {100.0, 50 + rise},
                             {30.0, 50 + 0.3 * rise},
                             {30.0, 40.0},
                             {10.0, 40.0},
                             {10.0, 50 + 0.1 * rise},
                             {0.0, 50.0}})
    outline.Add(gp_Pnt(x, y, 0));
  outline.Close();
  VEXBody* plate = BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), outline.Wire()).Face());
  for (const double x : {0.0, 5.0, 50.0, 100.0}) {
    const Line line = Draw(plate, {x, 50 + rise * x / 100, 0}, {1, 0, 0});
    // The side is 100 long and the notch takes x = 10 to 30 out of it, which leaves 10 and 70 in
    // two wires, wherever on the side the line begins.
    EXPECT_EQ(line.length, 80) << x;
    EXPECT_EQ(line.wires, 2) << x;
  }
}

TEST_F(IsoparamCurve, BeginsNearItsFaceOnASurfaceWithoutEnd) {
  const VEXBody* line = Draw(BodyOf(Square(0, 0)), {30, 40, 0}, {1, 0, 0}).body;
  ASSERT_EQ(All<VEXEdge>(line).size(), 1u);
  VEXCrvParam start, end;
  All<VEXEdge>(line)[0]->GetParams(start, end);
  // A plane has no bounds of its own, so the parameters must stay near the face, which is 100
  // wide, and not start far away.
  EXPECT_LE(std::max(std::abs(start.GetParam()), std::abs(end.GetParam())), 200);
}

TEST_F(IsoparamCurve, TurnsOffOnTheFacesThatAreAskedFor) {
  VEXBody* shell = Sewn({Square(0, 0), Square(100, 0)});
  const auto oper = Oper(shell, {30, 40, 0}, {1, 0, 0});
  VEXListPtrVEXCell cells;
  cells.Append(All<VEXFace>(shell)[1]);
  oper->SetTransverseCells(cells);
  EXPECT_EQ(Take(*oper).length, 200);
  VEXMathBox box;
  oper->GetResult()->GetBoundingBox(box);
  // The length is 200 either way, so only the box tells them apart: with the turn, the line goes
  // up the common border at x = 100 and never reaches the far side.
  EXPECT_NEAR(box.GetHigh().x, 100, 0.01);
  // An empty list takes the earlier choice back.
  oper->SetTransverseCells({});
  EXPECT_EQ(Take(*oper).length, 200);
  oper->GetResult()->GetBoundingBox(box);
  EXPECT_NEAR(box.GetHigh().x, 200, 0.01);
}

TEST_F(IsoparamCurve, RefusesInputThatGivesNoLine) {
  VEXBody* shell = Sewn({Square(0, 0), Square(100, 0)});
  const std::vector<VEXFace*> faces = All<VEXFace>(shell);
  EXPECT_EQ(KeyOf(*Oper(nullptr, {}, VEXMathI)), "NullSupportErrorKey");
  EXPECT_EQ(KeyOf(*Oper(shell, {30, 40, 0.01}, VEXMathI)), "PointNotOnSupportErrorKey");
  EXPECT_EQ(KeyOf(*Oper(shell, {std::nan(""), 0, 0}, VEXMathI)), "PointNotOnSupportErrorKey");
  EXPECT_EQ(KeyOf(*Oper(shell, {30, 40, 0}, VEXMathK)), "LineNormalToSurfaceErrorKey");
  const auto oper = Oper(shell, {30, 40, 0}, VEXMathI);
  // A refused support leaves the former one in place, as the runs below still work with it.
  EXPECT_EQ(oper->SetSupport(nullptr), E_FAIL);
  EXPECT_EQ(oper->SetReferenceCell(faces[1]), S_OK);
  EXPECT_EQ(KeyOf(*oper), "PointNotOnReferenceCellErrorKey");
  oper->SetReferenceCell(faces[0]);
  EXPECT_EQ(oper->Run(), 1);
  const auto free = Oper(shell, {30, 40, 0}, VEXMathI); // a face that was found serves one run
  EXPECT_EQ(free->Run(), 1);
  // The new point is on the other face, so the one found for the first run must not be kept.
  free->SetPoint({130, 40, 0});
  EXPECT_EQ(free->Run(), 1);
}

TEST_F(IsoparamCurve, LeavesNothingButWhatWasTaken) {
  VEXBody* shell = Sewn({Square(0, 0, 80), PunchedSquare()});
  Draw(shell, {20, 30, 0}, VEXMathI); // lines of its own may stay with the support
  const int before = factory.GetNumberOfObjects();
  {
    const auto oper = Oper(shell, {20, 30, 0}, VEXMathI);
    EXPECT_EQ(oper->Run(), 1);
    EXPECT_GT(factory.GetNumberOfObjects(), before);
    EXPECT_EQ(oper->Run(), 1);
  }
  // Neither run's result was asked for, so both are gone once the operator is destroyed.
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  VEXBody* taken = Draw(shell, {20, 30, 0}, VEXMathI).body;
  EXPECT_TRUE(taken->GetContainer());
  // This one was taken over, so it has to be removed by hand.
  factory.Remove(taken, 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(IsoparamCurve, TheJournalLeadsFromTheFacesToTheLine) {
  VEXBody* shell = Sewn({Square(0, 0), Square(100, 0)});
  VEXHDKJournalList journal;
  // Has to be set before Draw, whose operator is created with data.
  data.SetJournal(&journal);
  VEXBody* line = Draw(shell, {30, 40, 0}, VEXMathI).body;
  ASSERT_TRUE(line);
  for (const VEXFace* face : All<VEXFace>(shell)) {
    VEXListPtrVEXGeometry made;
    journal.FindLasts(face, made);
    int edges = 0;
    // The journal may give cells of other kinds or other bodies, so only edges of this line count.
    for (const VEXGeometry* cell : made)
      edges += dynamic_cast<const VEXEdge*>(cell) && dynamic_cast<const VEXEdge*>(cell)->BelongsTo(line);
    EXPECT_EQ(edges, 1);
  }
}

TEST_F(IsoparamCurve, StoredLinesComeBackAtEveryLevel) {
  VEXBody* shell = Sewn({Square(-100, 0), Square(0, 0), Square(100, 0)});
  for (int level = 0; level <= 21; ++level) {
    SCOPED_TRACE(level);
    // The operator in Draw is created anew for each level and gets it through data. Length and
    // direction must not depend on the level.
    configuration->SetModificationLevel(ModifIsoparamCurve, level);
    EXPECT_EQ(Draw(shell, {10, 50, 0}, VEXMathI).length, 300);
    EXPECT_EQ(Draw(shell, {110, 50, 0}, {0, 1, 0}).length, 100);
  }
}

TEST_F(IsoparamCurve, TheOtherSolutionKeepsOnlyWhatHangsTogetherWithThePoint) {
  VEXBody* shell = Sewn({Square(0, 0, 80), PunchedSquare()});
  configuration->SetModificationLevel(ModifIsoparamTempSolution, 1);
  // The hole spans x = 105 to 135 at this height. From x = 20 only the 105 before it are kept, and
  // from x = 150 only the 25 behind it, where the usual solution gives both.
  EXPECT_EQ(Draw(shell, {20, 30, 0}, VEXMathI).length, 105);
  EXPECT_EQ(Draw(shell, {150, 30, 0}, VEXMathI).length, 25);
  EXPECT_EQ(Draw(shell, {20, 60, 0}, VEXMathI).length, 160);
  // Round a tube the line comes back to the far side of the hole.
  const auto wall = [](double from) {
    return BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), from, from + M_PI, 0, 30).Face();
  };
  const TopoDS_Shape bore = BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(0, 0, 15), gp::DY()), 5, 20).Shape();
  VEXBody* tube = Sewn({BRepAlgoAPI_Cut(wall(0), bore).Shape(), wall(M_PI)});
  const Line round = Draw(tube, {8, 6, 15}, {-3, 4, 0});
  // The bore of radius 5 takes 30 degrees on either side of the y axis, an arc of 20 * asin(0.5),
  // about 10.5. The other 300 degrees hang together with the point the long way round, so about 52
  // remain.
  EXPECT_EQ(round.length, std::lround(20 * M_PI - 20 * std::asin(0.5)));
}
