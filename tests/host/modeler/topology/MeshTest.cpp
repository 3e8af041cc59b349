#include <gtest/gtest.h>

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepBuilderAPI_Transform.hxx>

#include <map>

#include "Bodies.h"
#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXFaceGrid.h"
#include "VEXKernelBridge.h"

namespace {

class MeshTest : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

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

  /// Each triangle lies on the surface within the sag and turns round its normals; no side hangs loose but on borders.
  /// Points at the same place count as one: a pole and a seam have several.
  void Check(const VEXFace* face, const VEXFaceMesh& mesh, double sag) {
    const std::unique_ptr<VEXDistanceMinPtSur> distance(
        VEXCreateDistanceMin(&factory, VEXMathPoint(), face->GetSurface()));
    std::map<std::array<long, 3>, int> places;
    const auto placeOf = [&](int i) {
      const VEXMathPoint& p = mesh.points[i];
      return places.emplace(std::array{std::lround(p.x * 1e6), std::lround(p.y * 1e6), std::lround(p.z * 1e6)}, i)
          .first->second;
    };
    std::map<std::pair<int, int>, int> sides;
    const auto pass = [&](int from, int to) { ++sides[std::minmax({placeOf(from), placeOf(to)})]; };
    for (const auto& t : mesh.triangles) {
      const VEXMathPoint &a = mesh.points[t[0]], &b = mesh.points[t[1]], &c = mesh.points[t[2]];
      const VEXMathVector round = (b - a) ^ (c - a);
      for (int k = 0; k < 3; ++k) {
        EXPECT_GT(round * mesh.normals[t[k]], 0);
        pass(t[k], t[(k + 1) % 3]);
      }
      for (const auto& [p, q, r] : {std::array{1, 1, 1}, {1, 1, 0}, {0, 1, 1}, {1, 0, 1}}) {
        const double all = p + q + r;
        const auto mean = [&](auto x, auto y, auto z) { return (x * p + y * q + z * r) / all; };
        const VEXMathPoint flat(mean(a.x, b.x, c.x), mean(a.y, b.y, c.y), mean(a.z, b.z, c.z));
        const VEXMathPoint2D &i = mesh.params[t[0]], &j = mesh.params[t[1]], &k = mesh.params[t[2]];
        distance->SetPoint(flat, face->GetSurface()->CreateParam(mean(i.x, j.x, k.x), mean(i.y, j.y, k.y)));
        EXPECT_LE(distance->GetDistance(), sag);
      }
    }
    for (const VEXFaceMesh::Border& border : mesh.borders)
      for (std::size_t i = 1; i < border.points.size(); ++i)
        pass(border.points[i - 1], border.points[i]);
    for (const auto& [side, count] : sides)
      EXPECT_TRUE(count % 2 == 0 || side.first == side.second); // a pole is a side without length
  }
};

} // namespace

TEST_F(MeshTest, AWholeFaceIsMeshedByAGrid) {
  for (VEXFace* face : {Wave(), WeightedWave(), Balloon()})
    for (const short sense : {1, -1})
      for (const double sag : {1.0, 0.05}) {
        face->SetSurface(face->GetSurface(), sense);
        const std::optional<VEXFaceMesh> mesh = VEXMeshFaceByGrid(face, sag, 0.3);
        ASSERT_TRUE(mesh);
        EXPECT_EQ(mesh->borders.size(), 4u);
        Check(face, *mesh, sag);
      }
}

TEST_F(MeshTest, BordersRunAlongTheirEdges) {
  for (VEXFace* face : {Wave(), Balloon()}) {
    std::map<VEXEdge*, std::vector<std::vector<int>>> borders;
    const VEXFaceMesh mesh = VEXMeshFace(face, 0.05, 0.3, 0);
    for (const VEXFaceMesh::Border& border : mesh.borders) {
      borders[border.edge].push_back(border.points);
      VEXCrvParam start, end;
      border.edge->GetParams(start, end);
      const VEXEdgeCurve* curve = border.edge->GetCurve();
      const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
      EXPECT_LT(mesh.points[border.points.front()].DistanceTo(curve->EvalPoint(curve->CreateParam(low))), 1e-9);
      EXPECT_LT(mesh.points[border.points.back()].DistanceTo(curve->EvalPoint(curve->CreateParam(high))), 1e-9);
    }
    for (const auto& [edge, sides] : borders)
      if (sides.size() == 2) { // both sides of a seam have the same points
        ASSERT_EQ(sides[0].size(), sides[1].size());
        for (std::size_t i = 0; i < sides[0].size(); ++i)
          EXPECT_LT(mesh.points[sides[0][i]].DistanceTo(mesh.points[sides[1][i]]), 1e-9);
      }
  }
}

TEST_F(MeshTest, TrimmedFacesAndNeighboursGetNoGrid) {
  VEXFace* wave = Wave();
  const TopoDS_Shape shape = VEXShape(wave),
                     hole = BRepPrimAPI_MakeCylinder(gp_Ax2({30, 30, -50}, gp::DZ()), 5, 100).Shape();
  VEXFace* holed = FirstFace(BRepAlgoAPI_Cut(shape, hole).Shape());
  EXPECT_FALSE(VEXMeshFaceByGrid(holed, 0.1, 0.3));
  BRepBuilderAPI_Sewing sewing;
  sewing.Add(shape);
  sewing.Add(BRepBuilderAPI_Transform(shape, Mirror({0, 0, 0}, gp::DY())).Shape());
  sewing.Perform();
  EXPECT_FALSE(VEXMeshFaceByGrid(FirstFace(sewing.SewedShape()), 0.1, 0.3));
}
