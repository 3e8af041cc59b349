/*
 * Times the drawing of a line of constant parameter across a body, either one dense face or a
 * shell of 10 by 10 smaller ones. The faces are made as patches of one common wave and sewn into a
 * body. Each step picks a point on a face, runs a new operator through it and returns the distance
 * between the line's ends. Before the timing, 100 such lines must span the whole square.
 */
#include "Measure.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <TopoDS_Face.hxx>

#include <cmath>

#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyIsoparamCurveOper.h"

namespace {

/// The line of constant parameter through the point under a moving hand, over a square of faces with so many control
/// points along each side.
void LineUnderTheMouse(benchmark::State& state, const char* path, Limit limit, int faces, int points) {
  constexpr double size = 1000;
  const VEXEventScope act;
  VEXGeoFactory factory;
  BRepBuilderAPI_Sewing sewing(1e-3);
  const VEXNurbsSurface* surface = nullptr;
  const double width = size / faces;
  for (int row = 0; row < faces; ++row)
    for (int column = 0; column < faces; ++column) {
      VEXMathGridOfPoints grid(points, points);
      for (int i = 0; i < points; ++i)
        for (int j = 0; j < points; ++j) {
          // Neighbours share their border points: with 10 faces of 13 points the width is 100, and
          // both i = 12 in row 0 and i = 0 in row 1 give x = 100. The height depends on x and y
          // alone, so it agrees there too and the sewing finds no gaps.
          const double x = width * (row + i / (points - 1.0)), y = width * (column + j / (points - 1.0));
          grid(i, j) = {x, y, 40 * std::sin(x * 0.011) * std::cos(y * 0.013)};
        }
      surface = factory.CreateNurbsSurface({3, 0, points - 3}, {3, 0, points - 3}, 0, grid, nullptr);
      sewing.Add(BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Face());
    }
  sewing.Perform();
  VEXBody* body = VEXBodyOf(&factory, sewing.SewedShape());
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 2);
  const auto draw = [&](int i) {
    const VEXEventScope move;
    // The step number walks through the faces, and the list counts from 1.
    const auto* on = static_cast<VEXFace*>(cells[1 + i % cells.Size()])->GetSurface();
    // Both parameters stay between 0.1 and 0.9, away from the borders of the face.
    const VEXMathPoint point =
        on->EvalPoint(on->CreateParam(0.5 + 0.4 * std::sin(i * 0.21), 0.5 + 0.4 * std::cos(i * 0.34)));
    const std::unique_ptr<VEXKyIsoparamCurveOper> line(VEXCreateKyIsoparamCurveOper(&factory, &data));
    line->SetSupport(body);
    line->SetPoint(point);
    line->SetDirection(i % 2 ? VEXMathI : VEXMathJ);
    // A failed run gives length 0, which the check before the timing can't mistake for a line of
    // 1000.
    if (line->Run() != 1)
      return 0.0;
    VEXBody* made = line->GetResult();
    VEXVertex *start = nullptr, *end = nullptr;
    static_cast<VEXWire*>(made->GetDomain(1))->GetExtremities(start, end);
    // The straight distance between the ends, not the length along the wave. The ends differ by at
    // most 40 in height, which makes 1000.8 at most and stays within the tolerance of 1.
    const double length = start ? start->GetMathPoint().DistanceTo(end->GetMathPoint()) : 0;
    // The line is removed once it is measured, so that the factory doesn't fill up over the runs.
    factory.Remove(made, 1);
    return length;
  };
  for (int i = 0; i < 100; ++i)
    Demand(std::abs(draw(i) - size) < 1, "the line does not run from end to end");
  Measure(state, path, limit, [&](int i) { benchmark::DoNotOptimize(draw(i)); });
}

void LineOnFace(benchmark::State& state) {
  LineUnderTheMouse(state, "isoparametric line under the mouse", Milliseconds(1), 1, 100);
}
VEX_BENCHMARK(LineOnFace);

void LineOverShell(benchmark::State& state) {
  LineUnderTheMouse(state, "isoparametric line over a shell of 100 faces", Milliseconds(8), 10, 13);
}
VEX_BENCHMARK(LineOverShell);

} // namespace
