/*
 * Times four ways of joining geometry: a surface blended between two sheets, a curve blended
 * between two curves, a four-sided hole filled, and two touching curves merged into one. Each
 * benchmark builds its input in a factory of its own, runs the operator once and checks the
 * outcome with Demand, then repeats the run under Measure. The surface blend, the fill and the
 * merge erase their result after a run, so bodies don't pile up from one run to the next. The
 * curve blend keeps its operator and shifts one end of the blend before computing again.
 */
#include "Measure.h"

#include <array>
#include <cmath>

#include "VEXEventScope.h"
#include "VEXHybAssemble.h"
#include "VEXKyAdvFillOperator.h"
#include "VEXKyBlendOper.h"
#include "VEXKyCBlendOperator.h"
#include "VEXKyConcatenationOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"
#include "WavySurface.h"

namespace {

VEXListPtrVEXCell CellsOf(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, dimension);
  return cells;
}

/// A wavy sheet that begins at x or ends there, and its border.
struct Sheet {
  VEXBody_var body, border;
  VEXCrvParam ends[2];

  // The border on the joining side is found by place: the edge whose centre lies within 1 of x is
  // made anew as a curve body. The opposite edge is 990 away, so it can't be mistaken for it.
  Sheet(VEXGeoFactory& factory, double x, bool begins) {
    VEXMathGridOfPoints grid = WavyGrid();
    // With x = 0 and begins false the sheet runs from -990 to 0; with x = 200 and begins true it
    // runs from 200 to 1190. Two such sheets face each other across a gap of 200.
    for (int i = 0; i < ControlPointsAlong; ++i)
      for (int j = 0; j < ControlPointsAlong; ++j)
        grid(i, j) = {x + 10.0 * (begins ? i : i - 99), 10.0 * j, 40 * std::sin(i * 0.11) * std::cos(j * 0.13)};
    VEXFace* face = nullptr;
    // Degree 3 with 97 spans takes 100 control points, so these numbers and the 99 above hold only
    // for a grid of 100 points a side.
    body = CreateFaceFromSurface(&factory, factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, grid, nullptr), face);
    for (VEXCell* cell : CellsOf(body, 1)) {
      auto* edge = static_cast<VEXEdge*>(cell);
      VEXMathPoint middle;
      edge->GetCentre(middle);
      VEXEdge* made = nullptr;
      if (std::abs(middle.x - x) < 1)
        border = CreateEdgeFromCurve(&factory, GetRefCurve(edge, face->GetSurface()), made);
    }
    // Lists count from 1, so this is the first edge of the border. Its two limits are kept because
    // the blend wants them next to the border itself.
    VEXCurve* curve = nullptr;
    GetLimitsOfEdge(static_cast<VEXEdge*>(CellsOf(border, 1)[1]), curve, ends[0], ends[1]);
  }
};

void SurfaceBlend(benchmark::State& state) {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  Sheet left(factory, 0, false), right(factory, 200, true);
  VEXKyBlendOper blend(&factory, &data);
  blend.UpdateSupport(0, left.border, left.ends, left.body, 0);
  blend.UpdateSupport(1, right.border, right.ends, right.body, 0);
  blend.SetBlendType(1);
  Demand(blend.Compute() == 0 && blend.GetResult(), "there is no blend");
  // The box must reach from the end of one sheet to the beginning of the other. A blend hung on a
  // far border would stretch to -990 or 1190.
  VEXMathBox box;
  blend.GetResult()->GetBoundingBox(box);
  Demand(std::abs(box.GetLow().x) < 1 && std::abs(box.GetHigh().x - 200) < 1, "the blend lies elsewhere");
  EraseBody(blend.GetResult());
  Measure(state, "a blend between surfaces of 100 x 100 control points", Milliseconds(8), [&](int) {
    const VEXEventScope event;
    blend.Compute();
    EraseBody(blend.GetResult());
  });
}
VEX_BENCHMARK(SurfaceBlend);

void CurveBlend(benchmark::State& state) {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXBody_var bodies[2];
  VEXEdge_var edges[2];
  // The first curve runs from x = 0 to 990, the second from 1500 to 2490, which leaves a gap of
  // 510.
  for (const int side : {0, 1}) {
    VEXMathSetOfPoints poles(100);
    for (int i = 0; i < 100; ++i)
      poles.SetPoint(i, {1500.0 * side + 10 * i, 40 * std::sin(i * 0.11), 20 * std::cos(i * 0.07)});
    VEXEdge* edge = nullptr;
    bodies[side] = CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve({3, 0, 97}, 0, poles, nullptr), edge);
    edges[side] = edge;
  }
  VEXKyCBlendOperator blend(&factory);
  blend.SetContinuity(8, 8);
  // Each pick lies 10 inside the end that faces the other curve, which tells the operator which
  // ends to join.
  VEXMathPoint picks[] = {{980, 0, 0}, {1510, 0, 0}};
  Demand(blend.TransformToGeometry(edges[0], edges[1], picks[0], picks[1], bodies[0], bodies[1]) == 0,
         "nothing is joined");
  Demand(blend.Compute() == 0 && blend.GetResultBody(), "there is no blend");
  const VEXCurve* curve = nullptr;
  VEXCrvParam end;
  // The drag below creates its parameters on the curve that the operator itself gives back for its
  // first support.
  blend.GetSupport(0, &curve, end);
  Measure(state, "a curve of 100 control points blended, its point dragged", Milliseconds(1), [&](int i) {
    const VEXEventScope event;
    // The parameter sweeps from 0.9 to 0.999 and then starts again: i = 250 gives 0.95. It passes
    // through VerifyEndsPosition before it becomes the new end.
    blend.UpdateSupportDefinition(curve, blend.VerifyEndsPosition(curve->CreateParam(0.9 + i % 100 * 0.001), 0), 1);
    blend.Compute();
  });
}
VEX_BENCHMARK(CurveBlend);

void FilledHole(benchmark::State& state) {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  // The second and fourth numbers are u and v. The outer loop follows the whole surface, the inner
  // one is a slightly skewed quadrilateral between 0.4 and 0.6.
  const std::array<VEXSurParam, 4> outside = {VEXSurParam(0, 0, 0, 0), {0, 1, 0, 0}, {0, 1, 0, 1}, {0, 0, 0, 1}},
                                   inside = {VEXSurParam(0, 0.4, 0, 0.4),
                                             {0, 0.6, 0, 0.42},
                                             {0, 0.58, 0, 0.6},
                                             {0, 0.4, 0, 0.58}};
  std::vector<VEXPCurve*> borders;
  // The remainder closes each loop: the fourth line runs from corner 3 back to corner 0. The eight
  // lines lie in the order the skin gets them, the outer four first.
  for (const auto& corners : {outside, inside})
    for (std::size_t i = 0; i < 4; ++i)
      borders.push_back(factory.CreatePLine(surface, corners[i], corners[(i + 1) % 4]));
  const std::unique_ptr<VEXTopSkin> skin(
      VEXCreateTopSkin(&factory, nullptr, surface, 8, borders.data(), nullptr, nullptr));
  skin->Run();
  VEXBody_var plate = skin->GetResult();
  VEXKyAdvFillOperator fill(&factory);
  for (std::size_t i = 0; i < 4; ++i) {
    // A side of the hole is recognised by its middle in u and v, (0.5, 0.41) for the first one.
    // The distance of 5 leaves room for the edge's own centre to differ a little from that point.
    VEXMathPoint middle = surface->EvalPoint({0, (inside[i].GetU() + inside[(i + 1) % 4].GetU()) / 2, 0,
                                              (inside[i].GetV() + inside[(i + 1) % 4].GetV()) / 2});
    for (VEXCell* cell : CellsOf(plate, 1)) {
      VEXMathPoint centre;
      cell->GetCentre(centre);
      VEXEdge_var edge = static_cast<VEXEdge*>(cell);
      if (centre.DistanceTo(middle) > 5)
        continue;
      fill.TransformToGeometry(edge, plate, middle);
      Demand(fill.IsConnexeEdge() == 1, "an edge of the hole is refused");
    }
  }
  // The order matters: the loop is asked about once its sides are given, and the result is asked
  // for after the computation has succeeded.
  Demand(fill.IsLoopClosed() == 1 && fill.Compute(0) == 1 && fill.GetResultBody(), "the hole isn't filled");
  EraseBody(fill.GetResultBody());
  Measure(state, "a hole of four sides filled with tangency", Milliseconds(100), [&](int) {
    const VEXEventScope event;
    fill.Compute(0);
    EraseBody(fill.GetResultBody());
  });
}
VEX_BENCHMARK(FilledHole);

void MergedCurves(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXListPtrVEXBody curves;
  for (const int part : {0, 1}) {
    VEXMathSetOfPoints poles(100);
    for (int i = 0; i < 100; ++i) {
      // The second curve goes on from 990 to 1980. As y and z depend on x and not on i, its first
      // pole is the last one of the first curve, and the shape runs on without a bend.
      const double x = 10.0 * i + 990 * part;
      poles.SetPoint(i, {x, 40 * std::sin(x * 0.011), 20 * std::cos(x * 0.007)});
    }
    VEXEdge* edge = nullptr;
    curves.Append(CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve({3, 0, 97}, 0, poles, nullptr), edge));
  }
  const std::unique_ptr<VEXHybAssemble> joining(VEXCreateTopAssemble(&factory, nullptr, curves));
  joining->Run();
  // The curves are joined once, outside the timing; each call merges that same joined body with a
  // new operator and journal. The edges are counted before the result is erased.
  const auto merge = [&] {
    const VEXEventScope event;
    VEXHDKJournalList journal;
    VEXKyConcatenationOper merging(&factory, joining->GetResult(), {}, 1, &journal);
    const bool isDone = merging.Run() == 0 && CellsOf(merging.GetResult(), 1).Size() == 1;
    EraseBody(merging.GetResult());
    return isDone;
  };
  Demand(merge(), "the curves don't become one");
  Measure(state, "two curves of 100 control points merged", Milliseconds(50), [&](int) { merge(); });
}
VEX_BENCHMARK(MergedCurves);

} // namespace
