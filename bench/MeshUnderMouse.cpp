/*
 * Times two things that happen as the mouse moves: finding the nearest place on the lines of a
 * mesh, and moving the cross hair. The search is checked against a plain loop over all segments,
 * for 50 mouse places, and then timed against that same loop. Both are compared in the ground
 * plane, with the heights of the mesh left out.
 */
#include "Measure.h"

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyCrossHair.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXMouseEvent.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

constexpr int Side = 100;

/// A wavy mesh, a point each 5 mm.
VEXMathGridOfPoints Mesh() {
  VEXMathGridOfPoints mesh(Side, Side);
  for (int i = 0; i < Side; ++i)
    for (int j = 0; j < Side; ++j)
      mesh.SetPoint(i, j, VEXMathPoint(5 * i - 250, 5 * j - 250, 20 * std::sin(0.1 * i)));
  return mesh;
}

/// The bare loop over the distances to all segments.
double GetSquareDistance(const VEXMathGridOfPoints& mesh, const VEXMathPoint& mouse) {
  double least = VEXMathInfinite;
  const auto meet = [&](const VEXMathPoint& a, const VEXMathPoint& b) {
    const VEXMathVector step(b.x - a.x, b.y - a.y, 0), toMouse(mouse.x - a.x, mouse.y - a.y, mouse.z);
    // The foot of the perpendicular is held within the segment. From (0, 0) to (5, 0) with the
    // mouse at (7, 1), 35 / 25 = 1.4 becomes 1, and the square distance is 4 + 1 = 5. Two equal
    // points would divide by zero; neighbours here are 5 mm apart.
    const double at = std::clamp(toMouse * step / step.SquareNorm(), 0., 1.);
    least = std::min(least, (toMouse - step * at).SquareNorm());
  };
  for (int i = 0; i < Side; ++i)
    for (int j = 0; j + 1 < Side; ++j) {
      // Swapping the indices covers the other direction in the same loop, which works because the
      // mesh is square: 2 x 100 x 99 = 19,800 segments.
      meet(mesh(i, j), mesh(i, j + 1));
      meet(mesh(j, i), mesh(j + 1, i));
    }
  return least;
}

void NearestMeshPoint(benchmark::State& state) {
  VEXDriver hand;
  hand.Scale(1);
  hand.Centre({0, 0, 0});
  const VEXMathGridOfPoints mesh = Mesh();
  const VEXMathPlane ground;
  // Since 7 and 400 share no factor, 400 rounds give 400 different places. They stay within the
  // mesh, and their fractions keep them off its lines, which lie at multiples of 5.
  const auto mouse = [](int i) { return VEXMathPoint(i % 400 - 200.3, i * 7 % 400 - 199.1, 0); };
  const auto find = [&](int i) {
    VEXMathPoint closest;
    int row = -1, column = -1;
    double squareDistance = 0;
    Demand(GetClosestPoint(ground, mouse(i), mesh, closest, row, column, squareDistance, VEXKyMeshLinesOnly) == S_OK,
           "nothing was found");
    return VEXMathPoint(closest.x, closest.y, 0);
  };
  // Distances are compared, not points: two lines can be equally near.
  for (int i = 0; i < 50; ++i)
    Demand(std::abs(find(i).SquareDistanceTo(mouse(i)) - GetSquareDistance(mesh, mouse(i))) < 1e-9,
           "another line is nearer");
  Compare(state, "nearest of 100 x 100 mesh points, clipped; other: distances", TimesOther(4), find,
          [&](int i) { benchmark::DoNotOptimize(GetSquareDistance(mesh, mouse(i))); });
}
VEX_BENCHMARK(NearestMeshPoint);

void CrossHair(benchmark::State& state) {
  VEXDriver hand;
  VEXWitness ear;
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetSelectCrossType(1, 1);
  VEXKyCrossHair hair(&ear);
  hand.Move({200, 150});
  Demand(hand.View()->GetCore()->GetDrawnItems().size() >= 2, "no lines are seen");
  VEXMotionEvent move(hand.View()->GetSupport(), VEXMouseMove, {200, 150}, 0);
  Measure(state, "cross hair follows the mouse", Milliseconds(0.1), [&](int) {
    const VEXEventScope event; // the drawing comes later
    hair.OnMouseCB(nullptr, nullptr, &move, nullptr, 0);
  });
}
VEX_BENCHMARK(CrossHair);

} // namespace
