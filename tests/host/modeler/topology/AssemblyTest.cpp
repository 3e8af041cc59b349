/*
 * Checks how bodies are put together and measured: skins are trimmed, assembled, simplified,
 * duplicated, cloned and intersected, and their lengths, areas and centres are compared with
 * values found in another way. The fixture's helpers make the input in the shared factory and run
 * an operator on it. The tests then count cells by dimension through All, where 0 stands for
 * vertices, 1 for edges and 2 for faces; lists, domains and cells are numbered from one. Many
 * expected numbers rest on 10 by 10 squares at z = 0, of which Square(0) and Square(10) meet along
 * x = 10.
 */
#include <BRepAlgoAPI_Common.hxx>
#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>

#include "Bodies.h"
#include "TopOperators.h"
#include "VEXBodyDuplicate.h"
#include "VEXCloneManager.h"
#include "VEXHybAssemble.h"
#include "VEXHybIntersect.h"
#include "VEXKernelBridge.h"
#include "VEXMassProperties1D.h"
#include "VEXTopBoundary.h"
#include "VEXTopMeasures.h"
#include "VEXTopologicalOperator.h"

namespace {

class Assembly : public TopOperators {
protected:
  VEXSurface* Wave() { // 100 by 100, up to 12 high
    VEXMathGridOfPoints grid(6, 6);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j)
        grid(i, j) = {20.0 * i, 20.0 * j, 20 * std::sin(i + 0.5 * j)};
    // Degree 3 with three arcs needs 3 + 3 = 6 poles each way, which is the size of the grid. Both
    // parameters run from 0 to 100, so the rectangles that Round draws have to stay within that
    // range.
    return factory.CreateNurbsSurface(VEXKnotVector(3, 0, 3, 0, 100), VEXKnotVector(3, 0, 3, 0, 100), 0, grid, nullptr);
  }
  /// Four lines in (u, v) round a square.
  std::vector<VEXPCurve*> Round(VEXSurface* surface, double u, double v, double size) {
    // The first corner stands at the end again, so that line i can run from corner i to corner i +
    // 1 and the fourth line closes the square.
    const VEXMathPoint2D corners[] = {{u, v}, {u + size, v}, {u + size, v + size}, {u, v + size}, {u, v}};
    std::vector<VEXPCurve*> lines;
    for (int i = 0; i < 4; ++i)
      lines.push_back(factory.CreatePLine(surface, surface->CreateParam(corners[i].x, corners[i].y),
                                          surface->CreateParam(corners[i + 1].x, corners[i + 1].y)));
    return lines;
  }
  // Lines may come in any order and form several loops; sorting them is left to the operator. An
  // outline that stays open makes this throw a VEXError, which the first test relies on.
  VEXBody* Skin(VEXSurface* surface, std::vector<VEXPCurve*> lines) {
    return Run(
        VEXCreateTopSkin(&factory, &data, surface, static_cast<int>(lines.size()), lines.data(), nullptr, nullptr));
  }
  // Both modes are set before Run, as they steer it. With suppress at 1 a face that lies on
  // another is dropped; with simplify at 1 the parts of one curve or of one divided face are
  // joined again. With 0 for both, neither of these happens.
  VEXBody* Assemble(const std::vector<VEXBody*>& bodies, int suppress = 0, int simplify = 0) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    const auto assemble = Own(VEXCreateTopAssemble(&factory, &data, list));
    assemble->SetSuppressMode(suppress);
    assemble->SetSimplifyMode(simplify);
    assemble->Run();
    return assemble->GetResult();
  }
  // A wire of one edge on a single arc of degree n - 1, so the curve begins at the first pole,
  // ends at the last and only leans towards those between. The limits from and to are parameters
  // between 0 and 1, not lengths.
  VEXBody* Spline(const std::vector<VEXMathPoint>& poles, double from = 0, double to = 1) {
    const int n = static_cast<int>(poles.size());
    VEXCurve* curve = factory.CreateNurbsCurve({n - 1, 0, 1}, 0, {n, poles.data()}, nullptr);
    VEXCrvLimits limits(curve->CreateParam(from), curve->CreateParam(to));
    short orientation = 1;
    return Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &orientation));
  }
  /// Three points each way in each of many small squares, by Gauss.
  static double MeasureByHand(const VEXSurface* surface, double u = 0, double v = 0, double size = 100) {
    constexpr int n = 150;
    // The three Gauss points of the interval from 0 to 1, with weights that add up to 1. Each rule
    // is exact up to degree 5 in its direction.
    const double at[] = {0.5 - std::sqrt(0.15), 0.5, 0.5 + std::sqrt(0.15)}, weight[] = {5 / 18.0, 8 / 18.0, 5 / 18.0},
                 step = size / n;
    double area = 0;
    // Both indices count Gauss points, not squares: i / 3 is the square and i % 3 the point in it.
    // So i = 7 is the middle point of the third square. That makes 450 points each way.
    for (int i = 0; i < 3 * n; ++i)
      for (int j = 0; j < 3 * n; ++j) {
        VEXMathVector du, dv;
        surface->EvalFirstDeriv({0, u + (i / 3 + at[i % 3]) * step, 0, v + (j / 3 + at[j % 3]) * step}, du, dv);
        // The length of the cross product tells how much the surface stretches a small piece of
        // its parameters, and step * step is the size of one square there.
        area += (du ^ dv).Norm() * weight[i % 3] * weight[j % 3] * step * step;
      }
    return area;
  }
  static double AreaOf(const VEXGeometry* object) { return VEXMassProperties3D(object).GetArea(); }
};

} // namespace

TEST_F(Assembly, SkinsHaveHolesAndSeveralOutlines) {
  for (VEXSurface* surface : {static_cast<VEXSurface*>(factory.CreatePlane(VEXMathPlane())), Wave()}) {
    // The hole, from 20 to 30, lies inside the outline, from 10 to 50, and the third square, from
    // 60 to 90, lies apart from both. In the plane this gives 1600 - 100 + 900 = 2400.
    std::vector<VEXPCurve*> hole = Round(surface, 20, 20, 10), outline = Round(surface, 10, 10, 40),
                            beside = Round(surface, 60, 60, 30), all = {hole[2], beside[1]};
    // The lines are mixed on purpose, so that neither their order nor their neighbours tell which
    // loop they belong to.
    for (VEXPCurve* line :
         {outline[3], hole[0], beside[3], beside[0], outline[1], hole[1], outline[0], hole[3], beside[2], outline[2]})
      all.push_back(line);
    VEXBody* body = Skin(surface, all);
    ASSERT_TRUE(body);
    const VEXListPtrVEXCell faces = All(body, 2);
    ASSERT_EQ(faces.Size(), 2);
    // Each square is skinned alone for comparison, so the same check holds on the wave, where the
    // areas aren't round numbers.
    const double whole = AreaOf(Skin(surface, outline)), inner = AreaOf(Skin(surface, hole)),
                 other = AreaOf(Skin(surface, beside));
    EXPECT_NEAR(AreaOf(body), whole - inner + other, 1e-5 * whole);
    for (VEXCell* cell : faces) {
      EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(cell)).IsValid());
      auto* face = static_cast<VEXFace*>(cell);
      EXPECT_EQ(face->GetSurface(), surface);
      // Only the face with the hole has a second domain to take out and put back.
      if (face->GetNumberOfDomains() == 1)
        continue;
      // The variable holds the loop while it belongs to no face, so that it can be added again
      // below.
      const VEXVar<VEXLoop> loop = face->GetDomain(2);
      EXPECT_EQ(loop->GetLocation(), 0);
      face->RemoveDomain(loop); // the hole is filled
      EXPECT_NEAR(AreaOf(face), whole, 1e-5 * whole);
      EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(cell)).IsValid());
      face->AddDomain(loop);
      EXPECT_NEAR(AreaOf(face), whole - inner, 1e-5 * whole);
    }
    // Three lines leave the outline open, and no face can be made of that.
    outline.pop_back();
    EXPECT_THROW(Skin(surface, outline), VEXError);
  }
}

TEST_F(Assembly, WhatCannotBeJoinedStaysAsItIs) {
  VEXSurface* plane = factory.CreatePlane(VEXMathPlane({0, 0, 50}, VEXMathK));
  VEXSurLimits endless;
  plane->GetLimits(endless);
  // Four faces that must all survive: two squares that join, an endless plane 50 above them and a
  // face whose sides are shorter than the distance at which things count as touching.
  VEXBody* all = Assemble({Square(0), Run(VEXCreateTopSkin(&factory, &data, plane, endless)), Square(10),
                           VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(), 0, 0.0008, 0, 0.0008).Shape())});
  const VEXListPtrVEXCell faces = All(all, 2);
  ASSERT_EQ(faces.Size(), 4);
  EXPECT_EQ(std::count_if(faces.begin(), faces.end(), [](const VEXCell* face) { return face->IsInfinite(); }), 1);
  // The two squares have 4 + 4 - 1 = 7 edges, as they share one, and the tiny face keeps its 4.
  // The endless plane has none.
  EXPECT_EQ(All(all, 1).Size(), 7 + 4);
  VEXBody* box = VEXBodyOf(&factory, BRepPrimAPI_MakeBox(10, 10, 10).Shape());
  all = Assemble({Square(30), box, Square(40), Point({70, 0, 0})});
  // The two squares form one domain, the box another and the point the third.
  EXPECT_EQ(all->GetNumberOfDomains(), 3);
  // The result takes over the box's own cells rather than copies of them.
  EXPECT_TRUE(box->GetDomain(1)->GetCell(1)->BelongsTo(all));
  EXPECT_LE(VEXMassProperties3D(all).GetCentreOfGravity().DistanceTo({5, 5, 5}), 1e-6); // only the box has a volume
}

TEST_F(Assembly, DoublesAreDropped) {
  VEXBody* bent = Spline({{0, 0, 0}, {5, 9, 0}, {10, 0, 0}});
  // The same poles in reverse order give the same curve run backwards, so these two edges
  // coincide, while the third bends the other way and shares only their ends.
  VEXBody* back = Spline({{10, 0, 0}, {5, 9, 0}, {0, 0, 0}});
  VEXBody* other = Spline({{0, 0, 0}, {5, -9, 0}, {10, 0, 0}});
  EXPECT_EQ(All(Assemble({bent, back, other}), 1).Size(), 2);
  // Without suppress mode the face that covers Square(0) stays beside it, so there are three. The
  // next line switches the mode on and expects two.
  EXPECT_EQ(All(Assemble({Square(0), Square(10), Square(0, 0, true)}), 2).Size(), 3);
  EXPECT_EQ(All(Assemble({Square(0), Square(10), Square(0, 0, true)}, 1), 2).Size(), 2);
}

TEST_F(Assembly, OnlyPartsOfOneCurveAreRejoined) {
  const std::vector<VEXMathPoint> poles = {{0, 0, 0}, {5, 9, 0}, {10, 9, 4}, {20, 0, 0}};
  VEXCurve* curve = factory.CreateNurbsCurve({3, 0, 1}, 0, {4, poles.data()}, nullptr);
  std::vector<VEXBody*> parts;
  for (const double from : {0.0, 0.3, 0.7}) {
    // The three parts run from 0 to 0.3, from 0.3 to 0.7 and from 0.7 to 1, so that each begins
    // exactly where the one before it ends.
    VEXCrvLimits limits(curve->CreateParam(from), curve->CreateParam(from == 0 ? 0.3 : from == 0.3 ? 0.7 : 1));
    short orientation = 1;
    parts.push_back(Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &orientation)));
  }
  EXPECT_EQ(All(Assemble(parts), 1).Size(), 3);
  // The parts are handed over out of order, so joining them mustn't depend on the order of the
  // list.
  VEXBody* whole = Assemble({parts[2], parts[0], parts[1]}, 0, 1);
  ASSERT_EQ(All(whole, 1).Size(), 1);
  // The edge lies on a curve of its own, and GetNext leads from that to the curve from which the
  // parts were cut.
  EXPECT_EQ(static_cast<VEXEdge*>(All(whole, 1)[1])->GetCurve()->GetNext(), curve);
  EXPECT_NEAR(static_cast<VEXEdge*>(All(whole, 1)[1])->GetLength(), VEXMassProperties1D(curve, nullptr).GetLength(),
              1e-6);
  // The journal must lead from a part that went in to the edge that replaced it, so that whoever
  // refers to the old edge can find the new one.
  VEXListPtrVEXGeometry lasts;
  journal.FindLasts(All(parts[1], 1)[1], lasts);
  EXPECT_TRUE(lasts.Locate(All(whole, 1)[1]));

  // The last two poles of the curve differ by (10, -9, -4), and so do the first two of this one.
  // The direction is the same at the joint, yet the edges lie on different curves and must stay
  // two.
  VEXBody* next = Spline({{20, 0, 0}, {30, -9, -4}, {40, 0, 0}}); // goes on smoothly
  EXPECT_EQ(All(Assemble({whole, next}, 0, 1), 1).Size(), 2);
  // Two squares in the same plane aren't joined either, as they weren't cut from one face.
  EXPECT_EQ(All(Assemble({Square(0), Square(10)}, 0, 1), 2).Size(), 2);

  VEXBody* square = Square(0);
  // The line at y = 4 sticks out on both sides, so it divides the square completely, along with
  // its sides at x = 0 and x = 10.
  ASSERT_EQ(VEXTopologicalOperator(&factory, &data)
                .DisconnectFace(static_cast<VEXFace*>(All(square, 2)[1]), Line({-5, 4, 0}, {15, 4, 0})),
            2);
  EXPECT_EQ(All(Assemble({square}), 2).Size(), 2);
  VEXBody* again = Assemble({square}, 0, 1);
  EXPECT_EQ(All(again, 2).Size(), 1);
  // Simplifying removes the edge at y = 4 and also joins the two halves of each divided side,
  // which brings back the four edges of the square.
  EXPECT_EQ(All(again, 1).Size(), 4);
}

TEST_F(Assembly, ACuttingMarkGoesWithEitherBody) {
  for (const bool theCut : {true, false})
    for (const bool isHeld : {true, false}) {
      VEXBody_var square = Square(0), cut = Line({-5, 4, 0}, {15, 4, 0});
      // The mark ties the two bodies together: square now lists cut as active. Either of them may
      // go first, and the mark must go with it.
      VEXTopCutting::ActivateCutting(cut, square);
      EXPECT_EQ(VEXTopCutting::GetActive(square), std::vector<VEXBody*>{cut});
      VEXBody_var& gone = theCut ? cut : square;
      factory.Remove(gone, 1);
      // With the handle kept, the body has been removed from the factory but can still be asked.
      // With the handle cleared, one of the queries below gets an empty one and must still answer
      // that nothing is active.
      if (!isHeld)
        gone = VEXBody_var();
      EXPECT_FALSE(VEXTopCutting::IsActive(cut));
      EXPECT_TRUE(VEXTopCutting::GetActive(square).empty());
    }
}

TEST_F(Assembly, TheWholeBorderNeedsNoDomain) {
  VEXBody* apart = Assemble({Square(0), Square(10), Square(50)});
  ASSERT_EQ(apart->GetNumberOfDomains(), 2);
  const VEXBody* border = Run(VEXCreateTopBoundary(&factory, &data, apart, nullptr, nullptr, 0));
  ASSERT_TRUE(border);
  EXPECT_EQ(border->GetNumberOfDomains(), 2);
  // The common side of the two joined squares is no border, which leaves 8 - 2 = 6 edges; the
  // square that lies apart adds 4.
  EXPECT_EQ(All(border, 1).Size(), 6 + 4);
}

TEST_F(Assembly, DuplicatesHaveImagesOfAllThatTheyTake) {
  VEXSurface* plane = factory.CreatePlane(VEXMathPlane());
  std::vector<VEXPCurve*> lines = Round(plane, 0, 0, 40);
  for (VEXPCurve* line : Round(plane, 10, 10, 5))
    lines.push_back(line);
  VEXBody* body = Assemble({Skin(plane, lines), Square(100)});
  auto* face = static_cast<VEXFace*>(All(body, 2)[1]);
  ASSERT_EQ(face->GetNumberOfDomains(), 2);
  // One part is the loop round the hole, the other a vertex. Adding either must bring along the
  // whole face that has it, with both loops, but not the square at 100.
  for (VEXGeometry* part :
       {static_cast<VEXGeometry*>(face->GetDomain(2)), static_cast<VEXGeometry*>(All(body, 0)[2])}) {
    VEXBody* copy = factory.CreateBody();
    const std::unique_ptr<VEXBodyDuplicate> duplicate(copy->CreateDuplicate(body, &data));
    duplicate->Add(part);
    duplicate->Run();
    ASSERT_EQ(All(copy, 2).Size(), 1);
    auto* image = dynamic_cast<VEXFace*>(duplicate->GetImage(face));
    ASSERT_EQ(image, All(copy, 2)[1]);
    for (int i = 1; i <= 2; ++i) {
      // The loops were never added themselves, yet each needs an image that belongs to the copied
      // face and has the same location as its original.
      auto* loop = dynamic_cast<VEXLoop*>(duplicate->GetImage(face->GetDomain(i)));
      ASSERT_TRUE(loop);
      EXPECT_EQ(loop->GetFace(), image);
      EXPECT_EQ(loop->GetLocation(), face->GetDomain(i)->GetLocation());
    }
  }
}

TEST_F(Assembly, CopiesOfTurnedCellsAreTurnedToo) {
  VEXBody* body = Assemble({Square(0), Square(10)});
  auto* turned = static_cast<VEXFace*>(All(body, 2)[1]);
  // Loop and surface are turned together, so the face stays valid while its surface counts with
  // orientation -1.
  turned->GetDomain(1)->Invert(), turned->SetSurface(turned->GetSurface(), -1);
  VEXListPtrVEXCell common;
  turned->GetCommonBorder(All(body, 2)[2], common);
  auto* edge = static_cast<VEXEdge*>(common[1]);
  // A list of its own, since the loops are changed below while it is walked through.
  const std::vector<VEXDomain*> loops = edge->GetDomains();
  edge->SetSense(-1);
  for (VEXDomain* loop : loops) {
    // The cells are noted with their orientations before one is removed, because removal changes
    // what the loop can tell. The handles hold them until they are added again.
    std::vector<std::pair<VEXCell_var, short>> cells;
    for (int i = 1; i <= loop->GetNumberOfCells(); ++i)
      cells.emplace_back(loop->GetCell(i), loop->GetCellOrientation(i));
    for (const auto& [cell, orientation] : cells)
      loop->RemoveCell(cell);
    // The edge's sense was reversed, so its orientation in each loop is reversed as well. Both
    // changes cancel out and the loop runs round as before.
    for (const auto& [cell, orientation] : cells)
      loop->AddCell(cell, 1, cell == edge ? static_cast<short>(-orientation) : orientation);
  }
  ASSERT_TRUE(BRepCheck_Analyzer(VEXShape(body)).IsValid());
  VEXCloneManager clones(&factory, 1);
  clones.Add(body);
  clones.Run();
  const auto* copy = static_cast<VEXBody*>(clones.ReadImage(body));
  // The first pass leaves ShapeSeen as cloning set it and the second clears it on each face, so
  // the shape of the copy is checked in both states.
  for (const bool isWrittenAnew : {false, true}) {
    for (const VEXCell* cell : All(copy, 2))
      cell->ShapeSeen() = isWrittenAnew ? 0 : cell->ShapeSeen();
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(copy)).IsValid()) << isWrittenAnew;
    EXPECT_NEAR(AreaOf(copy), 200, 1e-9) << isWrittenAnew;
  }
  for (VEXCell* cell : All(body, 2)) {
    auto *from = static_cast<VEXFace*>(cell), *to = static_cast<VEXFace*>(clones.ReadImage(cell));
    VEXMathDirection before, after;
    from->EvalNormal({0, 0.5, 0, 0.5}, before);
    to->EvalNormal({0, 0.5, 0, 0.5}, after);
    // Two unit vectors with a product above 0.99 point nearly the same way. A copy that lost the
    // orientation of its surface would give about -1 for the turned face.
    EXPECT_GT(before * after, 0.99);
    for (const auto& border : from->GetBorders()) {
      auto *own = static_cast<VEXEdge*>(border.cell), *copied = static_cast<VEXEdge*>(clones.ReadImage(border.cell));
      EXPECT_EQ(copied->GetSide(to), own->GetSide(from));
      EXPECT_EQ(clones.ReadImage(own->GetPCurve(from)), copied->GetPCurve(to));
    }
  }
}

TEST_F(Assembly, BodiesMeetWithinTheResolution) {
  // The limits are read from a second wave. This works because each call makes the same knots.
  VEXBody* wave = Run(VEXCreateTopSkin(&factory, &data, Wave(), [&] {
    VEXSurLimits limits;
    Wave()->GetLimits(limits);
    return limits;
  }()));
  VEXBody* square = Square(0);
  VEXBody* bent = Spline({{0, 0, 0}, {5, 9, 0}, {10, 0, 0}}); // 4.5 high in the middle
  // Each pair is followed by the number of vertices and edges they have in common. Gaps of 0.0008
  // still count as contact and gaps of 0.002 don't, so a change of the resolution shows up in
  // these cases first. Where bodies share a stretch, its ends count too: the lines from 0 to 9 and
  // from 3 to 12 have the edge from 3 to 9 and 2 points. A full ring has one edge, with one vertex
  // where it closes.
  const struct {
    const char* name;
    VEXBody *a, *b;
    int points, edges;
  } cases[] = {
      {"wires that cross", bent, Line({5, 0, 0}, {5, 9, 0}), 1, 0},
      {"wires that pass closely", bent, Line({5, 0, 0.0008}, {5, 9, 0.0008}), 1, 0},
      {"wires that miss", bent, Line({5, 0, 0.002}, {5, 9, 0.002}), 0, 0},
      {"an end that nearly reaches a wire", bent, Line({5, 4.5008, 0}, {5, 9, 0}), 1, 0},
      {"wires that run along each other", Line({0, 0, 0}, {9, 0, 0}), Line({3, 0, 0}, {12, 0, 0}), 2, 1},
      {"an end that nearly reaches a face", square, Spline({{2, 2, 0.0008}, {3, 3, 4}, {9, 9, 9}}), 1, 0},
      {"an end that stops short", square, Spline({{2, 2, 0.002}, {3, 3, 4}, {9, 9, 9}}), 0, 0},
      {"a line beside the border", Line({-0.0008, 5, -5}, {-0.0008, 5, 5}), square, 1, 0},
      {"a line farther off", Line({-0.002, 5, -5}, {-0.002, 5, 5}), square, 0, 0},
      {"an endless line in a face", square, Line({-400000, 5, 0}, {500000, 5, 0}), 2, 1},
      {"a point on a wire", Point({5, 4.5008, 0}), bent, 1, 0},
      {"a point beside a face", square, Point({5, 5, 0.002}), 0, 0},
      {"a bent wire through a bent face", wave, Spline({{50, 50, -90}, {60, 50, 0}, {50, 50, 90}}), 1, 0},
      {"a ring round a tube, from its seam on",
       VEXBodyOf(&factory, BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(gp_Pnt(0, 0, 20), gp::DZ()), 10)).Shape()),
       VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, 2 * M_PI, 0, 50).Shape()), 1, 1},
      {"sheets that cross", wave,
       VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(50, 0, 0), gp::DX()), -200, 200, -200, 200).Shape()),
       2, 1}};
  for (const auto& c : cases) {
    VEXBody* common = Run(VEXCreateTopIntersect(&factory, &data, c.a, c.b));
    EXPECT_EQ(All(common, 0).Size(), c.points) << c.name;
    EXPECT_EQ(All(common, 1).Size(), c.edges) << c.name;
  }
}

TEST_F(Assembly, LengthsOfBentWiresAreExact) {
  const VEXMathPoint poles[] = {{0, 0, 0}, {3, 10, 0}, {7, -10, 0}, {10, 0, 0}};
  VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  short along = 1;
  const VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &along));
  EXPECT_NEAR(VEXMassProperties3D(wire).GetLength(), 15.98568, 1e-5); // by summing a million chords
}

TEST_F(Assembly, AreasOfBentFacesAreExact) {
  const double r = 5;
  // On this tube u is an angle and v a height, so a piece of the parameters has r times its size
  // as area.
  VEXSurface* tube =
      factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_CylindricalSurface(gp_Ax3(), r))));
  // Below the line v = 2 + u, in a quarter of the tube.
  std::vector<VEXPCurve*> lines;
  // The upper side runs from height 2 + VEXPIBY2 down to 2. The mean height is 2 + VEXPIBY2 / 2,
  // which times the width VEXPIBY2 and the radius 5 gives about 21.88, the value expected below.
  const VEXMathPoint2D corners[] = {{0, 0}, {VEXPIBY2, 0}, {VEXPIBY2, 2 + VEXPIBY2}, {0, 2}, {0, 0}};
  for (int i = 0; i < 4; ++i)
    lines.push_back(factory.CreatePLine(tube, tube->CreateParam(corners[i].x, corners[i].y),
                                        tube->CreateParam(corners[i + 1].x, corners[i + 1].y)));
  const TopoDS_Shape cap =
      BRepAlgoAPI_Common(BRepPrimAPI_MakeSphere(r).Shape(), BRepPrimAPI_MakeBox(gp_Pnt(-9, -9, 3), 18, 18, 9).Shape())
          .Shape();
  TopoDS_Shape round;
  // The common part of ball and box also has a flat disc at z = 3. Only the round face is wanted:
  // its height is 5 - 3 = 2, so its area is 2 * VEXPI * 5 * 2, or about 62.83.
  for (TopExp_Explorer face(cap, TopAbs_FACE); face.More(); face.Next())
    if (BRep_Tool::Surface(TopoDS::Face(face.Current()))->IsKind(STANDARD_TYPE(Geom_SphericalSurface)))
      round = face.Current();
  VEXSurface* wave = Wave();
  VEXSurLimits limits;
  wave->GetLimits(limits);
  const struct {
    const char* name;
    VEXBody* body;
    double area;
  } cases[] = {{"wave", Run(VEXCreateTopSkin(&factory, &data, wave, limits)), MeasureByHand(wave)},
               {"a part of a wave", Skin(wave, Round(wave, 12, 17, 61)), MeasureByHand(wave, 12, 17, 61)},
               {"tube", Skin(tube, lines), r * (2 * VEXPIBY2 + VEXPIBY2 * VEXPIBY2 / 2)},
               {"cap", VEXBodyOf(&factory, round), 2 * VEXPI * r * (r - 3)},
               {"ring", VEXBodyOf(&factory, BRepPrimAPI_MakeTorus(20, 3).Shape()), 4 * VEXPI * VEXPI * 20 * 3}};
  for (const auto& c : cases)
    EXPECT_NEAR(AreaOf(c.body), c.area, 1e-6 * c.area) << c.name;
}

TEST_F(Assembly, ASolidOfSplinesHasItsCentre) {
  // The upper half of a ball of radius 10 has its centre at 3/8 of the radius, which is 3.75 above
  // the flat side. The conversion turns its surfaces into splines, so no formula for spheres can
  // help.
  const TopoDS_Shape half = BRepAlgoAPI_Common(BRepPrimAPI_MakeSphere(10).Shape(),
                                               BRepPrimAPI_MakeBox(gp_Pnt(-10, -10, 0), 20, 20, 10).Shape());
  const VEXMassProperties3D mass(VEXBodyOf(&factory, BRepBuilderAPI_NurbsConvert(half).Shape()));
  EXPECT_LE(mass.GetCentreOfGravity().DistanceTo({0, 0, 3.75}), 1e-4);
}

TEST_F(Assembly, ASheetThatIsBentInOneArcHasItsAreaAndCentre) {
  VEXMathGridOfPoints net(3, 2);
  // The poles give the parabola z = x * x for x from -10 to 10, drawn 50 along y. It turns sharply
  // at the bottom within a single arc, so points spread evenly and thinly over the arc would miss
  // the bend. Its length is about 202.095, which times 50 gives 10104.7.
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 2; ++j)
      net(i, j) = {10.0 * i - 10, 50.0 * j, i == 1 ? -100.0 : 100.0};
  VEXSurface* bent = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1), 0, net, nullptr);
  VEXSurLimits limits;
  bent->GetLimits(limits);
  const VEXMassProperties3D mass(Run(VEXCreateTopSkin(&factory, &data, bent, limits)));
  EXPECT_NEAR(mass.GetArea(), 10104.7, 0.1);
  EXPECT_LE(mass.GetCentreOfGravity().DistanceTo({0, 25, 49.605}), 0.001);
}

TEST_F(Assembly, AreasCountBetweenTheKnotsOfWhatIsExtrudedOrOffset) {
  VEXSurface* wave = Wave();
  VEXSurLimits limits;
  wave->GetLimits(limits);
  const VEXMathPoint poles[] = {{5, 0, 0},   {10, 15, 0}, {15, -10, 0}, {20, 20, 0},
                                {25, -5, 0}, {30, 10, 0}, {35, 0, 0}};
  // Seven poles of degree 3 make four arcs. The higher derivatives jump at the knots between them,
  // so a Gauss rule laid across a knot loses its accuracy.
  const Handle(Geom_Curve) bent =
      VEXKernelCurve(factory.CreateNurbsCurve(VEXKnotVector(3, 0, 4), 0, {7, poles}, nullptr));
  // Lies 3 away from the wave. Its knots are those of the surface beneath it, which whoever
  // integrates has to look up there.
  VEXSurface* raised = factory.Hold<VEXSurface>(
      VEXWrap(&factory, Handle(Geom_Surface)(new Geom_OffsetSurface(VEXKernelSurface(wave), 3))));
  const struct {
    const char* name;
    VEXBody* body;
    double area;
  } cases[] = {
      {"extruded",
       VEXBodyOf(&factory,
                 BRepBuilderAPI_MakeFace(new Geom_SurfaceOfLinearExtrusion(bent, gp::DZ()), 0, 1, 0, 20, 1e-7).Shape()),
       20 * GCPnts_AbscissaPoint::Length(GeomAdaptor_Curve(bent), 1e-9)},
      {"offset", Run(VEXCreateTopSkin(&factory, &data, raised, limits)), MeasureByHand(raised)}};
  for (const auto& c : cases)
    EXPECT_NEAR(AreaOf(c.body), c.area, 1e-4 * c.area) << c.name;
}

TEST_F(Assembly, BordersOfAnotherFaceAreSplitToo) {
  // Stands in the plane y = 4 and crosses the square's height only with its side at z = 0, which
  // runs from x = -3 to x = 13.
  VEXBody* upright = VEXBodyOf(
      &factory, BRepBuilderAPI_MakeFace(gp_Pln(gp_Ax3(gp_Pnt(0, 4, 0), gp::DY(), gp::DX())), -3, 13, 0, 5).Shape());
  VEXEdge* rim = nullptr; // lies on the square and goes on beyond it
  for (VEXCell* cell : All(upright, 1)) {
    VEXMathBox box;
    cell->GetBoundingBox(box);
    if (std::abs(box.GetHigh().z) < 1e-9 && std::abs(box.GetLow().z) < 1e-9)
      rim = static_cast<VEXEdge*>(cell);
  }
  ASSERT_TRUE(rim);
  VEXEdge** parts = nullptr;
  short* codes = nullptr;
  const int n =
      VEXTopologicalOperator(&factory, &data).SplitEdge(rim, static_cast<VEXFace*>(All(Square(0), 2)[1]), parts, codes);
  // From -3 to 0 and from 10 to 13 the rim lies outside the square, which is code 1; from 0 to 10
  // it lies on it, which is code -1.
  EXPECT_EQ(std::vector<short>(codes, codes + n), (std::vector<short>{1, -1, 1}));
  // The face had 4 edges, and one of them is now three, so its own border has been replaced as
  // well.
  EXPECT_EQ(All(upright, 1).Size(), 6);
  EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(upright)).IsValid());
  // SplitEdge allocates both arrays and leaves them to the caller.
  delete[] parts;
  delete[] codes;
}

TEST_F(Assembly, SmallPartsHaveSmallTolerances) {
  // With this factor the tolerances shrink too. A gap of 0.0005 would be contact at the usual
  // scale but must not be here.
  factory.SetScaleFactor(0.01);
  VEXBody* square = Square(0);
  auto* face = static_cast<VEXFace*>(All(square, 2)[1]);
  VEXListPtrVEXCell carriers;
  All(Point({5, 5, 0.0005}), 0)[1]->GetSupportCells(square, carriers);
  EXPECT_EQ(carriers.Size(), 0);
  // Only 0.00005 from the side at x = 0, but still inside the face, which is -1, and not on its
  // border.
  EXPECT_EQ(VEXTopologicalOperator::CalculatePosition(face->GetSurface()->CreateParam(0.00005, 0.5), face), -1);
  EXPECT_FALSE(Run(VEXCreateTopIntersect(&factory, &data, square, Point({5, 5, 0.0005}))));
}
