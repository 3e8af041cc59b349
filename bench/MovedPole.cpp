/*
 * Times how long a moved control point takes to show up in the drawing or in a distance query.
 * MovedPole holds one scene: Show puts a body into the document and keeps its first face, Move
 * writes a changed net back into that face and draws, and Check compares the drawn bump with the
 * surface. Show must come before Move, and Move before Check. The scenes differ in what surrounds
 * the face, while the last case does without a document and works on a bare surface.
 */
#include "Measure.h"

#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepBuilderAPI_Transform.hxx>

#include "HoledFace.h"
#include "VEX3DFaceGP.h"
#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXI3DGeoVisu.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXSurfacicRep.h"
#include "WavySurface.h"

namespace {

/// One control point of a shown face of 100 by 100 moves under a hand, from the write-back to the finished drawing.
struct MovedPole {
  VEXDriver driver;
  VEXMathGridOfPoints poles = WavyGrid();
  VEXISpecObject_var feature;
  VEXBody* body = nullptr;
  VEXFace* face = nullptr;

  Handle(Geom_Surface) Surface() {
    return VEXKernelSurface(driver.Factory()->CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, poles, nullptr));
  }
  TopoDS_Shape WithHole() { return HoledFace(Surface()); }
  TopoDS_Shape WithNeighbour() {
    const TopoDS_Shape one = BRepBuilderAPI_MakeFace(Surface(), 1e-7).Shape();
    gp_Trsf mirror;
    // The mirror plane passes through the origin square to the Y axis, so a border at y = 0
    // coincides with its image and the sewing can join the faces there.
    mirror.SetMirror(gp_Ax2(gp::Origin(), gp::DY()));
    BRepBuilderAPI_Sewing sewing;
    sewing.Add(one);
    sewing.Add(BRepBuilderAPI_Transform(one, mirror, true).Shape());
    sewing.Perform();
    return sewing.SewedShape();
  }

  void Show(const TopoDS_Shape& shape, int faces) {
    body = VEXBodyOf(driver.Factory(), shape);
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, 2);
    Demand(cells.Size() == faces, "the shape has other faces");
    // Cell lists count from 1. The pointer is kept through all moves, so it relies on the
    // write-back changing this face in place.
    face = static_cast<VEXFace*>(cells[1]);
    feature = driver.Add(body);
    driver.Look(VEXMathDirection(1, 1, -2), VEXMathDirection(0, 0, 1));
  }

  void Move(int i) {
    poles(70, 70).z = i % 2 ? 300 : 200;
    {
      const VEXEventScope event;
      const auto* surface = dynamic_cast<VEXNurbsSurface*>(face->GetSurface());
      // The knots are copied, since the surface they come from is about to be modified.
      const VEXKnotVector u = *surface->GetKnotVectorU(), v = *surface->GetKnotVectorV();
      VEXIKyCPServices* services = nullptr;
      VEXCreateKyCPServices(services);
      const auto ended = VEXIKyCPServices_var::Take(services);
      unsigned char report = 1;
      Demand(SUCCEEDED(services->ModifySurface(driver.Factory(), VEXKyTopologicalContext(), body, face, poles, &u, &v,
                                               nullptr, &report)),
             "the control points were refused");
    }
    // Comes after the event scope has closed and still within Move, so the drawing is part of the
    // measured time.
    VEXVizViewer::DrawMarked();
  }

  /// The summit of the drawn bump is where the surface has it.
  void Check() {
    const auto* rep = dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(feature)->GetRep());
    Demand(rep, "the body is not shown");
    const VEXNurbsSurface& surface = dynamic_cast<VEXNurbsSurface&>(*face->GetSurface());
    double summit = 0, drawn = 0;
    // Control point 70 of a cubic with even knots weighs most at (68 + 69 + 70) / 3 / 97 = 69 /
    // 97, about 0.711, and the walk from 0.6 to 0.8 crosses that peak. Its weight there is 2/3 in
    // each direction, so a height of 200 brings 200 x 4/9, about 89, over the 50 asked for below.
    for (int k = 0; k <= 1000; ++k)
      summit = std::max(summit, surface.EvalPoint(surface.CreateParam(0.6 + 2e-4 * k, 69.0 / 97)).z);
    for (int i = 0; i < rep->GeomNumberOfFaces(); ++i) {
      const std::vector<float>& xyz = dynamic_cast<const VEX3DFaceGP&>(*rep->GeomFace(i)).GetVertices();
      // Vertices lie flat as x, y, z, so the heights are at 2, 5, 8 and so on.
      for (std::size_t k = 2; k < xyz.size(); k += 3)
        drawn = std::max(drawn, double(xyz[k]));
    }
    Demand(summit > 50 && std::abs(drawn - summit) < 3, "the bump is not drawn");
  }

  void Run(benchmark::State& state, const char* path) {
    for (int i = 0; i < 2; ++i) {
      Move(i);
      Check();
    }
    Measure(state, path, Milliseconds(16), [this](int i) { Move(i); });
  }
};

void OnATrimmedFace(benchmark::State& state) {
  MovedPole scene;
  scene.Show(scene.WithHole(), 1);
  scene.Run(state, "a control point moved on a trimmed face, to the finished drawing");
}
VEX_BENCHMARK(OnATrimmedFace);

void OnTwoJoinedFaces(benchmark::State& state) {
  MovedPole scene;
  scene.Show(scene.WithNeighbour(), 2);
  scene.Run(state, "the same on two joined faces");
}
VEX_BENCHMARK(OnTwoJoinedFaces);

void AmongManyFeatures(benchmark::State& state) {
  MovedPole scene;
  for (int i = 0; i < 1000; ++i) {
    // The features stand in 40 columns and 25 rows, 25 apart, and none is wider than 20, so they
    // don't overlap.
    const double x = 25.0 * (i % 40), y = 25.0 * (i / 40);
    scene.driver.AddCurve({{x, y, -200}, {x + 5, y + 10, -190}, {x + 20, y, -200}});
    VEXMathGridOfPoints patch(4, 4);
    for (int k = 0; k < 16; ++k)
      patch(k / 4, k % 4) = {x + 5 * (k / 4), y + 5 * (k % 4), -300.0 + k % 3};
    scene.driver.AddSurface(patch);
  }
  scene.Show(scene.WithHole(), 1);
  scene.Run(state, "the same among 2,000 other features");
}
VEX_BENCHMARK(AmongManyFeatures);

/// The nearest point on a surface whose control point has just moved, against a surface that stays.
void NearestPointAfterAMove(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  const std::unique_ptr<VEXDistanceMinPtSur> distance(
      VEXCreateDistanceMin(&factory, VEXMathPoint(500, 500, 100), surface));
  const auto ask = [&](int i) {
    distance->SetPoint(VEXMathPoint(500 + i % 7, 500, 100));
    return distance->GetDistance();
  };
  const auto move = [&](int i) {
    surface->SetOneControlPoint(51, 51, {500, 500, i % 2 ? 80.0 : 20.0});
    return ask(i);
  };
  // With the control point at height 20 the surface is farther from the point at 100 than with it
  // at 80. Each call sets its own height, so it doesn't matter which side is worked out first.
  Demand(move(0) > move(1) + 10, "the answer did not follow the surface");
  // The second measure leaves the surface alone, so the difference between the two is the price of
  // the change.
  Compare(
      state, "nearest point after a control point moved", Milliseconds(0.5),
      [&](int i) { benchmark::DoNotOptimize(move(i)); }, [&](int i) { benchmark::DoNotOptimize(ask(i)); });
}
VEX_BENCHMARK(NearestPointAfterAMove);

} // namespace
