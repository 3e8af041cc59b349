/*
 * Checks the triangle meshes of faces and bodies and the point chains of curves. The fixture
 * builds spline faces from small formulas, cuts, mirrors and sews them with the kernel, and turns
 * the results into bodies. Two checks do most of the work: CheckTriangles measures how far the
 * triangles of one face are from its surface and which way they turn, and CheckBody counts the
 * sides of all triangles of a body to find gaps. Other tests look at the number of triangles and
 * lines, at meshes that are kept and renewed, and at the order of border points.
 */
#include <gtest/gtest.h>

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepGProp.hxx>
#include <BRepPrimAPI_MakeCone.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>
#include <GProp_GProps.hxx>

#include <map>
#include <set>

#include "Bodies.h"
#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXFaceLines.h"
#include "VEXFaceMesh.h"
#include "VEXKernelBridge.h"

namespace {

// The faces are made by factory, so they stay usable in a test although the helpers keep only
// plain pointers to them.
class MeshTest : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  // Calls place for each row and column to get the control points. Without weights the surface
  // isn't rational and a null pointer is passed. In the short knot vectors used here, the first
  // number is the degree and the last the number of arcs, which is the number of poles less the
  // degree: 9 poles of degree 3 have 6.
  template <class Place>
  VEXFace* Face(int rows, int columns, const VEXKnotVector& u, const VEXKnotVector& v, Place place,
                const std::vector<double>& weights = {}) {
    VEXMathGridOfPoints grid(rows, columns);
    for (int i = 0; i < rows; ++i)
      for (int j = 0; j < columns; ++j)
        grid(i, j) = place(i, j);
    const VEXNurbsSurface_var surface =
        factory.CreateNurbsSurface(u, v, !weights.empty(), grid, weights.empty() ? nullptr : weights.data());
    return FirstFace(BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Shape());
  }
  VEXFace* FirstFace(const TopoDS_Shape& shape) {
    VEXListPtrVEXCell faces;
    VEXBodyOf(&factory, shape)->GetAllCells(faces, 2);
    return static_cast<VEXFace*>(faces[1]);
  }
  // The rows move apart as i² does, from 1.25 between the first two to 18.75 between the last two,
  // so the cells differ greatly in width. The height depends on both indices, which twists the
  // waves.
  VEXFace* Wave(const std::vector<double>& weights = {}) {
    return Face(
        9, 7, {3, 0, 6}, {2, 0, 5},
        [](int i, int j) {
          return VEXMathPoint(10.0 * i * i / 8, 10.0 * j, 8 * std::sin(i * 1.1) * std::cos(j * 0.9 + i));
        },
        weights);
  }
  VEXFace* WeightedWave() {
    std::vector<double> weights;
    for (int i = 0; i < 9 * 7; ++i)
      weights.push_back(1 + i % 3);
    return Wave(weights);
  }
  // The degree is one less than the number of poles, so a single arc spans the face. The pole
  // pulls weakly: with 9 poles its share in the middle is (70 / 256)², so a height of 60 lifts the
  // surface by about 4.5.
  VEXFace* Pulled(int poles, double width, double height) { // one arc, by its middle control point
    return Face(poles, poles, VEXKnotVector(poles - 1), VEXKnotVector(poles - 1), [=](int i, int j) {
      const bool isMiddle = i == poles / 2 && j == poles / 2;
      return VEXMathPoint(width * i / (poles - 1), width * j / (poles - 1), isMiddle ? height : 0);
    });
  }
  // Row 8 repeats row 0 through i % 8, which closes the face. The radius is 0 in the first and
  // last column, so all points of such a column fall together.
  VEXFace* Balloon() { // closed along U, a point at each end of V
    return Face(9, 5, {2, 0, 7}, {3, 0, 2}, [](int i, int j) {
      const double turn = i % 8 * M_PI / 4, radius[] = {0, 10, 14, 10, 0}, height[] = {0, 0, 10, 20, 20};
      return VEXMathPoint(radius[j] * std::cos(turn), radius[j] * std::sin(turn), height[j]);
    });
  }

  static gp_Trsf Mirror(const gp_Pnt& at, const gp_Dir& normal) {
    gp_Trsf mirror;
    mirror.SetMirror(gp_Ax2(at, normal));
    return mirror;
  }

  VEXBody* Body(const TopoDS_Shape& shape) { return VEXBodyOf(&factory, shape); }
  static std::vector<VEXFace*> FacesOf(const VEXBody* body) {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, 2);
    std::vector<VEXFace*> faces;
    for (VEXCell* cell : cells)
      faces.push_back(static_cast<VEXFace*>(cell));
    return faces;
  }

  /// Points at the same place count as one: a pole, a seam and a common border have several.
  using Place = std::array<long, 3>;
  // Rounding to 1e-5 gives points computed on different faces equal keys in spite of small errors:
  // 1.234567 becomes 123457.
  static Place PlaceOf(const VEXMathPoint& p) {
    return {std::lround(p.x * 1e5), std::lround(p.y * 1e5), std::lround(p.z * 1e5)};
  }

  /// Each triangle lies on its surface within the sag and turns round its normals.
  void CheckTriangles(const VEXFace* face, const VEXFaceMesh& mesh, double sag) {
    // The point given here is a mere placeholder. One object serves all measurements, and SetPoint
    // gives it a new point each time.
    const std::unique_ptr<VEXDistanceMinPtSur> distance(
        VEXCreateDistanceMin(&factory, VEXMathPoint(), face->GetSurface()));
    int turned = 0, off = 0;
    for (const auto& t : mesh.triangles) {
      const VEXMathPoint &a = mesh.points[t[0]], &b = mesh.points[t[1]], &c = mesh.points[t[2]];
      const VEXMathVector round = (b - a) ^ (c - a);
      // The cross product is twice the area. Where that is less than a fiftieth of the square of
      // the longer side, the direction of the triangle says little, and it isn't compared with the
      // normals.
      const bool isThin = round.Norm() < 0.02 * std::max((b - a).SquareNorm(), (c - a).SquareNorm());
      for (const int corner : t)
        turned += !isThin && round * mesh.normals[corner] <= 0;
      // The weights pick four places on the flat triangle: its centre and the middles of its three
      // sides, for instance (a + b) / 2 for 1, 1, 0.
      for (const auto& [p, q, r] : {std::array{1, 1, 1}, {1, 1, 0}, {0, 1, 1}, {1, 0, 1}}) {
        const double all = p + q + r;
        const auto mean = [&](auto x, auto y, auto z) { return (x * p + y * q + z * r) / all; };
        const VEXMathPoint flat(mean(a.x, b.x, c.x), mean(a.y, b.y, c.y), mean(a.z, b.z, c.z));
        const VEXMathPoint2D &i = mesh.params[t[0]], &j = mesh.params[t[1]], &k = mesh.params[t[2]];
        // The same mean of the corners' parameters is where the search for the nearest point
        // starts. This keeps it close to the triangle, so it won't end on another part of a folded
        // or closed surface.
        distance->SetPoint(flat, face->GetSurface()->CreateParam(mean(i.x, j.x, k.x), mean(i.y, j.y, k.y)));
        off += distance->GetDistance() > sag;
      }
    }
    EXPECT_EQ(turned, 0);
    EXPECT_EQ(off, 0);
  }

  /// No side hangs loose but on the free borders of the body, and nothing is drawn that isn't there.
  void CheckBody(const VEXBody* body, double sag) {
    // Counts how often each side occurs. Inside a face two triangles share a side, and along a
    // common border one triangle of each face does, provided both have the same points there. An
    // odd count thus shows a gap or a point that only one neighbour has.
    std::map<std::pair<Place, Place>, int> sides;
    double area = 0, exact = 0;
    for (const VEXFace* face : FacesOf(body)) {
      GProp_GProps mass;
      BRepGProp::SurfaceProperties(VEXShape(face), mass);
      exact += mass.Mass();
      const std::shared_ptr<const VEXFaceMesh> mesh = VEXMeshOf(face, {sag, 0.3});
      // The smaller place comes first, so a side counts the same in both directions. With two
      // arguments std::minmax returns references to the temporary places, so the key has to be
      // made within this one expression.
      const auto pass = [&](int from, int to) {
        ++sides[std::minmax(PlaceOf(mesh->points[from]), PlaceOf(mesh->points[to]))];
      };
      for (const auto& t : mesh->triangles) {
        const VEXMathPoint& a = mesh->points[t[0]];
        // Half the cross product is the area of a triangle. The sum is compared with the kernel's
        // exact area, because doubled or stray triangles can leave all the counts even.
        area += ((mesh->points[t[1]] - a) ^ (mesh->points[t[2]] - a)).Norm() / 2;
        for (int k = 0; k < 3; ++k)
          pass(t[k], t[(k + 1) % 3]);
      }
      // On a free border there is no second triangle, so the border itself is counted as the other
      // side. A border edge with more users must get its second side from the neighbour's
      // triangles.
      for (const VEXFaceMesh::Border& border : mesh->borders)
        if (VEXListPtrVEXCell round; border.edge->GetUsers(body, round), round.Size() == 1)
          for (std::size_t i = 1; i < border.points.size(); ++i)
            pass(border.points[i - 1], border.points[i]);
    }
    int loose = 0;
    for (const auto& [side, count] : sides)
      loose += count % 2 != 0 && side.first != side.second; // a pole is a side without length
    EXPECT_EQ(loose, 0);
    EXPECT_NEAR(area / exact, 1, 0.01);
  }

  VEXFace* Flat(int poles) {
    return Face(poles, poles, {3, 0, poles - 3}, {3, 0, poles - 3},
                [](int i, int j) { return VEXMathPoint(10.0 * i, 10.0 * j, 0); });
  }
  // The drill reaches from z = -50 to z = 50. A shape must lie within that height to be cut right
  // through.
  static TopoDS_Shape Drill(const TopoDS_Shape& shape, double x, double y, double radius) {
    return BRepAlgoAPI_Cut(shape, BRepPrimAPI_MakeCylinder(gp_Ax2({x, y, -50}, gp::DZ()), radius, 100).Shape()).Shape();
  }
  static TopoDS_Shape Sew(const TopoDS_Shape& a, const TopoDS_Shape& b) {
    BRepBuilderAPI_Sewing sewing;
    sewing.Add(a);
    sewing.Add(b);
    sewing.Perform();
    return sewing.SewedShape();
  }
  // The surface is changed in place and nobody is told of it. VEXMeshOf has to notice by itself,
  // which the tests of bumps and of kept meshes rely on.
  static void Raise(const VEXFace* face, int i, int j, double by) {
    auto* surface = dynamic_cast<VEXNurbsSurface*>(face->GetSurface());
    VEXMathPoint pole;
    surface->GetOneControlPoint(i, j, pole);
    surface->SetOneControlPoint(i, j, pole + VEXMathVector(0, 0, by));
  }
  // The search starts from 0, so a mesh that lies wholly below gives 0.
  static double HighestOf(const VEXFaceMesh& mesh) {
    double highest = 0;
    for (const VEXMathPoint& point : mesh.points)
      highest = std::max(highest, point.z);
    return highest;
  }
};

} // namespace

TEST_F(MeshTest, WholeFacesKeepTheSag) {
  for (VEXFace* face : {Wave(), WeightedWave(), Balloon(), Pulled(9, 40, 60)})
    for (const short sense : {1, -1})
      for (const double sag : {1.0, 0.05}) {
        // The same surface is set again with the other sense. The normals are then expected the
        // other way, and the triangles must turn with them.
        face->SetSurface(face->GetSurface(), sense);
        const std::shared_ptr<const VEXFaceMesh> mesh = VEXMeshOf(face, {sag, 0.3});
        // Four hold for the closed face too: the two sides of its seam and the two ends that are
        // mere points.
        EXPECT_EQ(mesh->borders.size(), 4u);
        CheckTriangles(face, *mesh, sag);
      }
}

TEST_F(MeshTest, AHighOrderIsNoFinerThanItBends) {
  // Here the pole's share is (924 / 4096)², so 600 lift the face by about 30. It's one smooth
  // hill, and its degree of 12 alone must not multiply the triangles.
  EXPECT_LT(VEXMeshOf(Pulled(13, 80, 600), {0.5, 0.2})->triangles.size(), 60000u);
}

TEST_F(MeshTest, AFinelyWavedFaceHasNoMoreThanCanBeSeen) {
  constexpr int poles = 200;
  // The height changes its sign after about two and a half poles, and there are 197 arcs each way.
  // The limit allows some 836 lines each way, a little over four for an arc.
  const VEXFace* face = Face(poles, poles, {3, 0, poles - 3}, {3, 0, poles - 3}, [](int i, int j) {
    return VEXMathPoint(2.5 * i, 2.5 * j, 5 * std::sin(1.3 * i) * std::cos(1.1 * j));
  });
  const std::shared_ptr<const VEXFaceLines> lines = VEXLinesOf(face, {0.5, 0.2});
  EXPECT_LE(lines->u.size() * lines->v.size(), 700000u);
}

TEST_F(MeshTest, CutAndJoinedFacesKeepTheSagAndHangTogether) {
  const TopoDS_Shape wave = VEXShape(Wave()), balloon = VEXShape(Balloon());
  const TopoDS_Shape mirrored = BRepBuilderAPI_Transform(wave, Mirror({0, 0, 0}, gp::DY())).Shape();
  // The side of this box that cuts runs from x = 40 at y = 0 to x = 16 at y = 60, so it crosses
  // the lines of both directions at a slant.
  const TopoDS_Shape slant =
      BRepPrimAPI_MakeBox(gp_Ax2({80, -100, -50}, gp::DZ(), gp_Dir(1, 0.4, 0)), 200, 300, 100).Shape();
  // The narrow hole is only 0.1 wide and can lie within a single cell. In the last shape the hole
  // at y = 0 goes through the common border, so both faces get a part of its rim.
  const std::pair<const char*, TopoDS_Shape> shapes[] = {
      {"a hole", Drill(wave, 30, 30, 5)},
      {"a hole between two lines", Drill(wave, 31.3, 27.1, 0.05)},
      {"a hole in a closed face", Drill(balloon, 5, 3, 3)},
      {"a slanting border", BRepAlgoAPI_Cut(wave, slant).Shape()},
      {"two joined", Sew(wave, mirrored)},
      {"two joined, with holes across", Drill(Drill(Sew(wave, mirrored), 30, 0, 6), 60, 20, 4)},
  };
  for (const auto& [name, shape] : shapes) {
    SCOPED_TRACE(name);
    const VEXBody* body = Body(shape);
    ASSERT_TRUE(body);
    for (const double sag : {0.5, 0.05}) {
      CheckBody(body, sag);
      // Cut faces are allowed one hundredth more than the sag, unlike the whole faces above.
      for (const VEXFace* face : FacesOf(body))
        CheckTriangles(face, *VEXMeshOf(face, {sag, 0.3}), 1.01 * sag);
    }
  }
}

TEST_F(MeshTest, SolidsAreClosed) {
  // The seams of a torus lie at y = 0 and round its outer rim. With a radius of 3, a drill at y =
  // 7 stays clear of the first, one at y = 1 crosses it, and one at y = 3 just touches it.
  const TopoDS_Shape torus = BRepPrimAPI_MakeTorus(20, 8).Shape();
  // The cone ends in a point. The hole in the ball has its centre √5, about 2.24, from the axis,
  // so with a radius of 3 it takes both poles away.
  const std::pair<const char*, TopoDS_Shape> shapes[] = {
      {"plate", bodies::Plate(2, 2)},
      {"ball", BRepPrimAPI_MakeSphere(10).Shape()},
      {"cone", BRepPrimAPI_MakeCone(10, 0, 20).Shape()},
      {"torus", torus},
      {"drilled torus", Drill(torus, 20, 7, 3)},
      {"torus drilled over its seam", Drill(torus, 20, 1, 3)},
      {"torus drilled up to its seam", Drill(torus, 20, 3, 3)},
      {"drilled ball", Drill(BRepPrimAPI_MakeSphere(10).Shape(), 1, 2, 3)},
  };
  for (const auto& [name, shape] : shapes) {
    SCOPED_TRACE(name);
    CheckBody(Body(shape), 0.02);
  }
}

/// What is one place for the wide cells of one face can be two for the narrow ones of its neighbour.
TEST_F(MeshTest, LinesOfNeighboursThatAllButMeetLeaveNoGap) {
  // Builds a strip of degree 1 with a fold at each given y. The ends have double knots so that the
  // strip starts and stops at the outer folds. Only the far side is raised, by 0.02 at every
  // second fold; the side at x = 0 stays straight, so two strips can be sewn there.
  const auto folded = [&](double width, const std::vector<double>& folds) {
    std::vector<int> multiplicities(folds.size(), 1);
    multiplicities.front() = multiplicities.back() = 2;
    return VEXShape(Face(2, static_cast<int>(folds.size()), VEXKnotVector(1), {1, folds, multiplicities},
                         [&](int i, int j) { return VEXMathPoint(width * i, folds[j], 0.02 * i * (j % 2)); }));
  };
  // A line at y = 5 meets one at 4.9998 or 5.0002. That is little beside cells 5 wide, but twenty
  // steps of the rounding in PlaceOf, so the counts show it if one face merges the two points and
  // the other doesn't.
  for (const double apart : {-0.0002, 0.0002})
    CheckBody(Body(Sew(folded(-10, {0, 5, 10}), folded(10, {0, 5 + apart, 5.1, 5.2, 10}))), 0.05);
}

/// A flat face has few points: a pole that moves between them is seen all the same.
TEST_F(MeshTest, ABumpIsSeenOnCutAndJoinedFaces) {
  const TopoDS_Shape drilled = Drill(VEXShape(Flat(30)), 100, 100, 30), flat = VEXShape(Flat(30));
  const TopoDS_Shape beside = BRepBuilderAPI_Transform(flat, Mirror({0, 0, 0}, gp::DY())).Shape();
  for (const TopoDS_Shape& shape : {drilled, Sew(flat, beside)}) {
    const VEXBody* body = Body(shape);
    const VEXFace* face = FacesOf(body).front();
    EXPECT_LT(HighestOf(*VEXMeshOf(face, {0.3, 0.2})), 1);
    // Within an even cubic net one pole has a share of at most (2 / 3)², so 50 lift the face by
    // about 22. A mesh that reaches above 20 must therefore have points near the very top.
    Raise(face, 20, 21, 50);
    EXPECT_GT(HighestOf(*VEXMeshOf(face, {0.3, 0.2})), 20);
    CheckBody(body, 0.3);
    CheckTriangles(face, *VEXMeshOf(face, {0.3, 0.2}), 0.3);
  }
}

TEST_F(MeshTest, AMeshIsKeptUntilItsFaceChanges) {
  const TopoDS_Shape flat = VEXShape(Flat(12));
  const TopoDS_Shape beside = BRepBuilderAPI_Transform(flat, Mirror({0, 0, 0}, gp::DY())).Shape();
  const std::vector<VEXFace*> faces = FacesOf(Body(Sew(flat, beside)));
  const auto meshOf = [&](int i) { return VEXMeshOf(faces[i], {0.1, 0.2}); };
  const auto first = meshOf(0), second = meshOf(1);
  // Pointers are compared here: an unchanged face must give back the same mesh, not an equal one.
  EXPECT_EQ(meshOf(0), first);
  Raise(faces[0], 6, 6, 30); // too far from the common border to move it
  EXPECT_NE(meshOf(0), first);
  // The neighbour may be meshed anew, but it must not have fewer points than before.
  EXPECT_EQ(VEXMeshOf(faces[1], {0.1, 0.2})->points.size() >= second->points.size(), true);
  // This pole does lift the common border. Only the first face's surface is touched, yet both
  // meshes must have the same raised points there.
  Raise(faces[0], 6, 1, 30);
  const auto common = [&](int i) {
    std::set<Place> places;
    for (const VEXMathPoint& point : meshOf(i)->points)
      if (point.z > 1 && std::abs(point.y) < 1e-6)
        places.insert(PlaceOf(point));
    return places;
  };
  // Two empty sets would be equal as well, so without this check the comparison below could pass
  // with nothing raised.
  EXPECT_FALSE(common(0).empty());
  EXPECT_EQ(common(0), common(1));
}

TEST_F(MeshTest, BordersRunAlongTheirEdges) {
  for (VEXFace* face : {Wave(), Balloon()}) {
    std::map<VEXEdge*, std::vector<std::vector<int>>> borders;
    const std::shared_ptr<const VEXFaceMesh> mesh = VEXMeshOf(face, {0.05, 0.3});
    for (const VEXFaceMesh::Border& border : mesh->borders) {
      borders[border.edge].push_back(border.points);
      VEXCrvParam start, end;
      border.edge->GetParams(start, end);
      const VEXEdgeCurve* curve = border.edge->GetCurve();
      // Start and end may have their parameters in either order. The points of a border must run
      // from the lower to the higher one, whichever way the face goes round. The braces make
      // std::minmax return values, so nothing refers to temporaries.
      const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
      EXPECT_LT(mesh->points[border.points.front()].DistanceTo(curve->EvalPoint(curve->CreateParam(low))), 1e-9);
      EXPECT_LT(mesh->points[border.points.back()].DistanceTo(curve->EvalPoint(curve->CreateParam(high))), 1e-9);
    }
    // An edge met twice is a seam. As both sides run the same way, their points can be compared
    // one by one by index.
    for (const auto& [edge, sides] : borders)
      if (sides.size() == 2) { // both sides of a seam have the same points
        ASSERT_EQ(sides[0].size(), sides[1].size());
        for (std::size_t i = 0; i < sides[0].size(); ++i)
          EXPECT_LT(mesh->points[sides[0][i]].DistanceTo(mesh->points[sides[1][i]]), 1e-9);
      }
  }
}

TEST_F(MeshTest, ABrokenLineIsMeshedFromCornerToCorner) {
  std::vector<VEXMathPoint> corners;
  // The y values jump between 0 and 3, so no three corners in a row are in line and none may be
  // dropped. Corner i has the parameter i.
  for (int i = 0; i < 400; ++i)
    corners.emplace_back(i, i % 2 * 3.0, i % 5);
  const VEXCurve* line =
      factory.CreateNurbsCurve({1, 0, 399, 0, 399}, 0, VEXMathSetOfPoints(400, corners.data()), nullptr);
  EXPECT_EQ(VEXMeshOf(line, 0, 399, {0.1, 0.2}).points, corners);
  // A part begins and ends at the given parameters, wherever they fall, and has the corners 11 and
  // 12 in between.
  const VEXCurveMesh part = VEXMeshOf(line, 10.25, 12.5, {0.1, 0.2});
  EXPECT_EQ(part.params, (std::vector<double>{10.25, 11, 12, 12.5}));
}

TEST_F(MeshTest, NoBendOfACurveHidesBetweenTheKnots) {
  const VEXMeshLimits limits{0.1, 0.2};
  const auto check = [&](int degree, const std::vector<double>& heights) { // all meet y = 0 at even distances
    std::vector<VEXMathPoint> poles;
    for (const double y : heights)
      poles.emplace_back(10.0 * static_cast<double>(poles.size()), y, 0);
    const int n = static_cast<int>(poles.size());
    const VEXCurve* curve =
        factory.CreateNurbsCurve({degree, 0, n - degree}, 0, VEXMathSetOfPoints(n, poles.data()), nullptr);
    const VEXCurveMesh mesh = VEXMeshOf(curve, 0, 1, limits);
    for (std::size_t i = 1; i < mesh.params.size(); ++i) {
      // The middle of each chord is compared with the curve at the middle parameter. Only y needs
      // checking, and a chord that skips a bend is far off there.
      const VEXMathPoint middle = mesh.points[i - 1] + (mesh.points[i] - mesh.points[i - 1]) / 2;
      const double t = (mesh.params[i - 1] + mesh.params[i]) / 2;
      EXPECT_NEAR(curve->EvalPoint(curve->CreateParam(t)).y, middle.y, 2 * limits.sag) << degree;
    }
    EXPECT_GT(mesh.points.size(), 10u);
  };
  // At the knots this curve is halfway between poles at 5 and -5, so at 0, while it swings to 2.5
  // on either side between them. Samples at the knots alone would see a straight line.
  check(2, {0, 5, -5, 5, -5, 5, -5, 0});
  // This single arc is 0 at both ends and at one and two thirds of its range, but -1.875 in the
  // middle. Three equal steps would find it flat.
  check(4, {0, 15, -25, 15, 0});
}
