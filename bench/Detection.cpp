/*
 * Times how the point, face or edge under the mouse is found: on one face, through a whole body,
 * and at the nearest border. Each benchmark first compares its answers at sampled mouse positions
 * with distances computed by the geometry kernel, and takes the time afterwards. The mouse
 * positions follow from the running number alone, so checks and timed runs can visit the same
 * places.
 */
#include "Measure.h"

#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>

#include <cmath>

#include "Cells.h"
#include "KernelHits.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyAutoDetectionOper.h"
#include "VEXKyAutoDetective.h"
#include "VEXKyModelServices.h"
#include "WavySurface.h"
#include "host/modeler/topology/Bodies.h"

namespace {

/// On a face of 100 by 100 control points.
void PointOnFace(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  const VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  VEXBody* body = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Face());
  VEXFace* face = All<VEXFace>(body)[0];
  KernelHits kernel(VEXShape(body));
  VEXKyAutoDetectionOper oper;
  // The first entry is 1 and the other four are zero, as the language fills up the rest.
  const unsigned options[5] = {1};
  // The point starts at x = 1e9 and keeps that value if decoding fails. The distance is then so
  // large that the comparison with the kernel fails too, instead of passing with an old result.
  const auto ownDistance = [&](int i) {
    const VEXMathPoint from = EyeOverWaves(i);
    // One operator serves all calls, so the result of the former position has to go first.
    oper.ResetResult();
    VEXMathPoint point(1e9, 0, 0);
    if (oper.Decode(&factory, body, face, nullptr, nullptr, nullptr, {from, down}, from + down * 300, 0, options) == 0)
      oper.GetPosition(point, 2);
    return point.DistanceTo(from);
  };
  // Steps of 7 give 58 sample positions, from 0 to 399.
  for (int i = 0; i < 400; i += 7)
    Demand(std::abs(ownDistance(i) - kernel.FindNearest(EyeOverWaves(i))) < 1e-4, "another point is meant");
  Compare(
      state, "point under the mouse on a face; other: the hit alone", TimesOther(4),
      [&](int i) { benchmark::DoNotOptimize(ownDistance(i)); },
      [&](int i) { benchmark::DoNotOptimize(kernel.FindNearest(EyeOverWaves(i))); });
}
VEX_BENCHMARK(PointOnFace);

/// A plate of some hundred faces, and the mouse above it.
struct Plate {
  // The order of these members matters: the body is made with the factory of the driver above it,
  // and the constructor then reads the body's box.
  VEXDriver hand;
  VEXBody* body = VEXBodyOf(hand.Factory(), bodies::Plate(12, 12));
  VEXMathBox box;
  Plate() { body->GetBoundingBox(box); }
  // Sine and cosine keep both ratios between 0.1 and 0.9, so the mouse stays off the outer rim of
  // the box. For i = 0 they are 0.5 and 0.9. The height counts from the top of the box.
  VEXMathPoint At(int i, double height) const {
    const VEXMathPoint low = box.GetLow(), high = box.GetHigh();
    const double u = 0.5 + 0.4 * std::sin(i * 0.021), v = 0.5 + 0.4 * std::cos(i * 0.034);
    return {low.x + (high.x - low.x) * u, low.y + (high.y - low.y) * v, high.z + height};
  }
};

void LineThroughBody(benchmark::State& state) {
  Plate plate;
  const VEXEventScope act;
  KernelHits kernel(VEXShape(plate.body));
  VEXKyAutoDetectionOper oper;
  const unsigned options[5] = {1};
  // Returns 0 for a hit. The caller names the face, which the checks below take from the kernel's
  // hit.
  const auto decode = [&](int i, VEXFace* face) {
    const VEXMathPoint eye = plate.At(i, 50);
    oper.ResetResult();
    return oper.Decode(nullptr, plate.body, face, nullptr, nullptr, nullptr, {eye, down}, eye, 0, options);
  };
  // Keeps the face of the last sample that hit, and the timed runs pass this one face for all
  // their positions.
  VEXFace* face = nullptr;
  const std::vector<VEXFace*> faces = All<VEXFace>(plate.body);
  for (int i = 0; i < 400; i += 37) {
    const double distance = kernel.FindNearest(plate.At(i, 50));
    if (distance < 0) // through a hole
      continue;
    // IsSame ignores orientation, so a face is recognised even if the kernel reports it reversed.
    for (VEXFace* one : faces)
      if (VEXShape(one).IsSame(kernel.GetFace()))
        face = one;
    VEXMathPoint point;
    Demand(face && decode(i, face) == 0, "the body is missed");
    oper.GetPosition(point, 2);
    Demand(std::abs(point.DistanceTo(plate.At(i, 50)) - distance) < 1e-4, "another point is meant");
  }
  Measure(state, "line under the mouse through a whole body", Milliseconds(1),
          [&](int i) { benchmark::DoNotOptimize(decode(i, face)); });
  state.counters["faces"] = static_cast<double>(faces.size());
}
VEX_BENCHMARK(LineThroughBody);

void NearestBorder(benchmark::State& state) {
  Plate plate;
  // The body becomes a feature first, because the path is built from a feature.
  const VEXPathElement_var path = VEXPathElement_var::Take(BuildPathFromSpec(plate.hand.Add(plate.body)));
  const VEXEventScope act;
  const auto detective = VEXKyAutoDetective_var::Take(new VEXKyAutoDetective(plate.hand.Editor(), VEXKyAutoDetectWire));
  // As above, the far starting point turns a failed search into a wrong distance that the check
  // notices.
  const auto find = [&](int i) {
    VEXPathElement_var result, support;
    VEXMathPoint point(1e9, 0, 0);
    detective->UpdateData(path, plate.At(i, 0), {});
    detective->GetDetectionResult(*result.Out(), *support.Out(), point);
    return point;
  };
  // With all edges in one compound, a single distance query gives the minimum over them.
  BRep_Builder builder;
  TopoDS_Compound edges;
  builder.MakeCompound(edges);
  for (VEXEdge* edge : All<VEXEdge>(plate.body))
    builder.Add(edges, VEXShape(edge));
  for (int i = 0; i < 400; i += 37) {
    // Height 0 puts the mouse level with the top of the box.
    const VEXMathPoint mouse = plate.At(i, 0);
    const BRepExtrema_DistShapeShape kernel(BRepBuilderAPI_MakeVertex(gp_Pnt(mouse.x, mouse.y, mouse.z)).Vertex(),
                                            edges);
    Demand(std::abs(find(i).DistanceTo(mouse) - kernel.Value()) < 1e-4, "another edge is nearer");
  }
  Measure(state, "nearest border of a whole body", Milliseconds(1), [&](int i) { benchmark::DoNotOptimize(find(i)); });
  // Comes after the last search, while the path and the plate still exist.
  detective->CleanUpDependencies();
}
VEX_BENCHMARK(NearestBorder);

} // namespace
