/*
 * Times the pull of one control point of a flat square sheet, through writing the poles to moving
 * the mouse in the driver. Pull runs one step first and looks for the rise in the vertices of the
 * drawn face, then measures the same step over and over.
 */
#include "Measure.h"

#include "../examples/ControlPointWriter.h"
#include "VEX3DFaceGP.h"
#include "VEXDriver.h"
#include "VEXI3DGeoVisu.h"
#include "VEXSurfacicRep.h"

// One control point is pulled: each step to the finished picture.

namespace {

void Pull(benchmark::State& state, const char* path, double most, int poles, double width, int degree, double height) {
  VEXDriver driver;
  VEXMathGridOfPoints grid(poles, poles);
  for (int i = 0; i < poles; ++i)
    for (int j = 0; j < poles; ++j)
      grid(i, j) = {width * i / (poles - 1), width * j / (poles - 1), 0};
  const VEXISpecObject_var sheet = driver.AddSurface(grid, degree, degree);
  driver.Look({0, 1, -1}, {0, 1, 1});
  const auto step = [&](int i) {
    // The height varies by up to 1.2 percent, so that successive steps really change the sheet.
    grid(poles / 2, poles / 2).z = height * (1 + 0.001 * (i % 13));
    ControlPointWriter::Write(sheet, grid);
    driver.Move({1. + i % 2, 1});
  };
  step(3);
  const auto* rep = dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(sheet)->GetRep());
  float highest = 0;
  const std::vector<float>& drawn = dynamic_cast<const VEX3DFaceGP&>(*rep->GeomFace(0)).GetVertices();
  for (std::size_t i = 2; i < drawn.size(); i += 3)
    highest = std::max(highest, drawn[i]);
  // The surface is drawn towards a pole without reaching it. With 13 poles at degree 12 the middle
  // one weighs at most 924/4096, so 600 lifts the sheet by about 135.
  Demand(highest > 0.01 * height, "the sheet has not followed");
  Measure(state, path, Milliseconds(most), step);
}

void HugeSheet(benchmark::State& state) {
  Pull(state, "a control point of a sheet of 900 m is pulled", 8, 10, 9e5, 3, 1e5);
}
void HighOrder(benchmark::State& state) {
  Pull(state, "the middle one of 13 x 13 is pulled by 600 mm, one arc", 16, 13, 80, 12, 600);
}
VEX_BENCHMARK(HugeSheet);
VEX_BENCHMARK(HighOrder);

} // namespace
