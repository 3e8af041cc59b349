/*
 * Times a full step of editing: new control points are written into a shown surface, the body's
 * box and edge middles are asked for, and the picture is drawn. The step switches between two wavy
 * grids, so each call moves the surface. Both grids are tried before the timing, and picture, box
 * and edges are compared with the new shape.
 */
#include "Measure.h"

#include "VEX3DFaceGP.h"
#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXI3DGeoVisu.h"
#include "VEXKyCPServices.h"
#include "VEXSurfacicRep.h"
#include "WavySurface.h"

namespace {

/// All control points of a shown surface move, as under a hand: surface, edges, boxes and picture follow. Against the
/// time that a frame lasts.
void ControlPointsUnderLiveFace(benchmark::State& state) {
  WavySurface scene;
  // Copies, so that the knots handed over don't lie in the surface that is being rewritten.
  const VEXKnotVector u = *scene.surface->GetKnotVectorU(), v = *scene.surface->GetKnotVectorV();
  const VEXMathGridOfPoints grids[] = {WavyGrid(0.1), WavyGrid(0.6)};
  VEXListPtrVEXCell edges;
  scene.body->GetAllCells(edges, 1);
  VEXMathBox box;
  std::vector<VEXMathPoint> middles(static_cast<std::size_t>(edges.Size()));
  const auto move = [&](int i) {
    {
      // The inner block ends this scope before the drawing starts.
      const VEXEventScope event;
      Demand(SUCCEEDED(VEXKyCPServices::ModifyGeometry(scene.feature, grids[i % 2], &u, &v, 0, nullptr, 0, 1)),
             "the control points were refused");
      scene.body->GetBoundingBox(box);
      // The list of cells counts from 1 and the vector from 0.
      for (int k = 1; k <= edges.Size(); ++k)
        edges[k]->GetCentre(middles[k - 1]);
    }
    VEXVizViewer::DrawMarked();
  };
  for (int i = 0; i < 2; ++i) {
    move(i);
    const VEXMathPoint& corner = grids[i](0, 0);
    // The picture is fetched again after each move instead of being kept from the one before.
    const auto* rep = dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(scene.feature)->GetRep());
    Demand(rep && rep->GeomNumberOfFaces() == 1, "the face is not shown");
    const std::vector<float>& drawn = dynamic_cast<const VEX3DFaceGP&>(*rep->GeomFace(0)).GetVertices();
    bool isCornerDrawn = false;
    // Three floats make a point. It suffices that one drawn point lies within 0.001 of the grid's
    // first control point, a tolerance that leaves room for float rounding.
    for (std::size_t k = 0; k + 2 < drawn.size(); k += 3)
      isCornerDrawn |= VEXMathPoint(drawn[k], drawn[k + 1], drawn[k + 2]).DistanceTo(corner) < 1e-3;
    Demand(isCornerDrawn, "the picture did not follow");
    for (const VEXMathPoint& middle : middles) {
      const VEXMathPoint low = box.GetLow(), high = box.GetHigh();
      Demand(middle.x > low.x - 1e-6 && middle.x < high.x + 1e-6 && middle.z > low.z - 1e-6 && middle.z < high.z + 1e-6,
             "the box does not hold the edges");
      const std::unique_ptr<VEXDistanceMinPtSur> distance(
          VEXCreateDistanceMin(scene.driver.Factory(), middle, scene.surface));
      Demand(distance->GetDistance() < 1e-6, "an edge left the surface");
    }
  }
  Measure(state, "control points written back, to the finished picture", Milliseconds(16), move);
}
VEX_BENCHMARK(ControlPointsUnderLiveFace);

} // namespace
