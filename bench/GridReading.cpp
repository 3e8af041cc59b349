/*
 * Times the reading of a surface feature's control points into a grid against copying the same
 * points from the kernel's spline. Both write into storage that is kept between runs, and one
 * reading of each before the timing lets the results be compared point by point.
 */
#include "Measure.h"

#include "VEXKernel.h"
#include "VEXKyCPServices.h"
#include "WavySurface.h"

namespace {

/// The control points of a surface feature, against a bare loop over the kernel's.
void ControlPointsOfFeature(benchmark::State& state) {
  WavySurface scene;
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(scene.surface));
  VEXMathGridOfPoints own;
  std::vector<gp_Pnt> poles(ControlPointsAlong * ControlPointsAlong);
  const auto read = [&](int) {
    Demand(SUCCEEDED(VEXKyCPServices::DecodeSpecGrid(scene.feature, own, 0, 0)), "the feature was not read");
    benchmark::DoNotOptimize(own.GetPointArray());
    benchmark::ClobberMemory();
  };
  const auto readPoles = [&](int) {
    gp_Pnt* next = poles.data();
    // The kernel counts its poles from 1. With v running fastest, pole (1, 2) lands at index 1, in
    // the order of the own grid's point array.
    for (int i = 1; i <= spline->NbUPoles(); ++i)
      for (int j = 1; j <= spline->NbVPoles(); ++j)
        *next++ = spline->Pole(i, j);
    benchmark::DoNotOptimize(poles.data());
    benchmark::ClobberMemory();
  };
  read(0);
  readPoles(0);
  Demand(own.GetNbRows() == ControlPointsAlong && own.GetNbColumns() == ControlPointsAlong, "not the whole grid");
  // The distance must be exactly 0: reading may not alter a coordinate even by rounding.
  for (int i = 0; i < ControlPointsAlong * ControlPointsAlong; ++i)
    Demand(VEXFromKernel(poles[i]).DistanceTo(own.GetPointArray()[i]) == 0, "not the same control points");
  Compare(state, "control points of a feature read", TimesOther(3), read, readPoles);
}
VEX_BENCHMARK(ControlPointsOfFeature);

} // namespace
