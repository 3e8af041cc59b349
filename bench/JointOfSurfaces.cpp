/*
 * Times the measuring of gap and angle along the border between two wavy sheets. The sheets are
 * built so that the right answer is known: a gap of 0.1 and hardly any angle. One run is checked
 * against it, then the same operator is run again and again on the same pair of curves.
 */
#include "Measure.h"

#include <cmath>

#include "VEXEventScope.h"
#include "VEXKyBorderOper.h"
#include "VEXKyTopologyServices.h"
#include "WavySurface.h"

namespace {

/// A wavy sheet and the next one, which begins 0.1 above its border.
struct Sheets {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXFace* faces[2];
  VEXEdge* edges[2];

  Sheets() {
    for (int side = 0; side < 2; ++side) {
      VEXMathGridOfPoints grid = WavyGrid();
      for (int i = 0; i < ControlPointsAlong; ++i)
        for (int j = 0; j < ControlPointsAlong; ++j) {
          // The first sheet covers x from -990 to 0 and the second from 0 to 990. Both follow the
          // same wave, so they meet at x = 0 with nearly the same slope, and the added 0.1 is the
          // whole gap.
          const double x = 10.0 * (side ? i : i - 99);
          grid(i, j) = {x, 10.0 * j, 40 * std::sin(x * 0.011) * std::cos(j * 0.13) + 0.1 * side};
        }
      VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, grid, nullptr);
      VEXListPtrVEXCell borders;
      CreateFaceFromSurface(&factory, surface, faces[side])->GetAllCells(borders, 1);
      for (VEXCell* border : borders) {
        VEXMathPoint middle;
        border->GetCentre(middle);
        // Only the common border has its middle near x = 0; the others have theirs hundreds of
        // units away.
        if (std::abs(middle.x) < 1)
          edges[side] = static_cast<VEXEdge*>(border);
      }
    }
  }
};

/// Gap, angle and curvature along a border, the worst places found between the samples too.
void OneBorder(benchmark::State& state) {
  Sheets sheets;
  VEXKyPairOfCurves pair(sheets.edges[0]->GetPCurve(sheets.faces[0]), sheets.edges[1]->GetPCurve(sheets.faces[1]));
  pair.SetSurface1(sheets.faces[0]->GetSurface());
  pair.SetSurface2(sheets.faces[1]->GetSurface());
  // Wider than the gap of 0.1 between the sheets.
  pair.SetNeighborsTolerance(0.3);
  pair.SetEdgeAndFace1(sheets.edges[0], sheets.faces[0]);
  pair.SetEdgeAndFace2(sheets.edges[1], sheets.faces[1]);
  VEXKyBorderOper border(&pair);
  border.SetNumberOfPoints(45);
  // Start values that fail the check below, should the operator leave them untouched.
  double gap = 0, angle = 9;
  Demand(border.Run() == 1, "the border isn't measured");
  border.GetMaxGap(gap);
  border.GetMaxAngle(angle);
  Demand(std::abs(gap - 0.1) < 1e-6 && angle < 0.5, "the border is measured wrongly");
  Measure(state, "a border of 100 x 100 control points measured", Milliseconds(2), [&](int) {
    const VEXEventScope event;
    border.Run();
  });
}
VEX_BENCHMARK(OneBorder);

} // namespace
