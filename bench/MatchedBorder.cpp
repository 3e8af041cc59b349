/*
 * Times the matching of a surface's border to that of its neighbour, and of a curve's end to that
 * of another curve. The surface benchmarks share a pair of sheets and one operator, which stays
 * alive between runs. They cover a match with its target set anew, a match after a change of angle
 * or ratio, and the reading of the gap, angle and curvature. Each is run and checked before it is
 * timed.
 */
#include "Measure.h"

#include "VEXEventScope.h"
#include "VEXKyCrvMatchOperator.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySurfaceMatchingOper.h"
#include "WavySurface.h"

namespace {

/// Two wavy surfaces, the second beside the first and a little above it.
struct Neighbours {
  VEXDriver driver;
  VEXISpecObject_var features[2];
  VEXFace* faces[2];
  VEXEdge* borders[2];
  // Made from the driver's factory, so it has to stand after the driver.
  VEXKySurfaceMatchingOper match{driver.Factory()};

  Neighbours() {
    for (int side = 0; side < 2; ++side) {
      VEXMathGridOfPoints grid = WavyGrid(0.2 * side);
      // Moves the first sheet to the negative side of x and the second to begin at 5, and 2
      // higher. The borders that face each other then lie near x = 0 and x = 5.
      for (int i = 0; i < ControlPointsAlong; ++i)
        for (int j = 0; j < ControlPointsAlong; ++j)
          grid(i, j) = grid(i, j) + VEXMathVector(side ? 5 : -990, 0, side ? 2 : 0);
      features[side] = driver.AddSurface(grid, 3, 3);
      VEXListPtrVEXCell cells;
      FindBodyInSpec(features[side])->GetAllCells(cells, 2);
      faces[side] = static_cast<VEXFace*>(cells[1]);
      faces[side]->GetBorders();
      FindBodyInSpec(features[side])->GetAllCells(cells, 1);
      // Only the facing borders have their middle within 6 of x = 0; the others are far off to the
      // side.
      for (VEXCell* cell : cells) {
        VEXMathPoint middle;
        cell->GetCentre(middle);
        if (std::abs(middle.x) < 6)
          borders[side] = static_cast<VEXEdge*>(cell);
      }
    }
    // The second sheet is the one that changes its shape, the first is the target.
    match.SetBoundaryEdge(borders[1], faces[1], features[1]);
    match.SetTargetEdge(borders[0], faces[0], features[0]);
  }

  // The first value, the gap, counts for every continuity, the second, the angle, only from 1 on.
  void Check(int continuity) {
    double values[3];
    VEXMathPoint places[3];
    VEXMathDirection normals[3];
    match.GetCCValues(values, places, normals);
    Demand(values[0] <= 1e-3 && (continuity < 1 || values[1] <= 0.1), "the border isn't matched");
  }
};

template <int continuity> void Match(benchmark::State& state, const char* path, double most) {
  Neighbours sheets;
  sheets.match.SetTransitionContinuity(continuity);
  sheets.match.Run();
  sheets.Check(continuity);
  // Setting the target again is part of each timed call, unlike in Change, where the inputs stay
  // and one number differs.
  Measure(state, path, Milliseconds(most), [&](int) {
    const VEXEventScope event;
    sheets.match.SetTargetEdge(sheets.borders[0], sheets.faces[0], sheets.features[0]);
    sheets.match.Run();
  });
}
void Tangency(benchmark::State& state) {
  Match<1>(state, "a surface of 100 x 100 control points matched, tangent", 16);
}
void Curvature(benchmark::State& state) { Match<2>(state, "the same with curvature", 50); }
VEX_BENCHMARK(Tangency);
VEX_BENCHMARK(Curvature);

template <int continuity> void Change(benchmark::State& state, const char* path) {
  Neighbours sheets;
  sheets.match.SetTransitionContinuity(continuity);
  sheets.match.Run();
  // Odd numbers set an angle, even ones a ratio: 15 gives an angle of 15, and 4 a ratio of 0.44.
  // As the two alternate and their values go on, each call has something new to do, which the
  // change count of the surface confirms.
  const auto set = [&](int i) {
    const VEXEventScope event;
    if (i % 2)
      sheets.match.SetLocalTgAngle(VEXKyImposeValue, i % 20, VEXKyBorderStart);
    else
      sheets.match.SetGlobalTgRatio(0.4 + 0.01 * (i % 20));
    const auto before = sheets.faces[1]->GetSurface()->GetChangeCount();
    sheets.match.Run();
    Demand(sheets.faces[1]->GetSurface()->GetChangeCount() > before, "the surface hasn't moved");
  };
  set(15);
  VEXMathVector tangent;
  VEXMathDirection normal;
  double angle = 0, ratio = 0;
  // Asks the operator for the angle at the start, where set(15) has just imposed 15.
  sheets.match.GetTangents(tangent, normal, angle, ratio, VEXKyBorderStart);
  Demand(std::abs(angle - 15) < 0.1, "the angle isn't reached");
  Measure(state, path, Milliseconds(8), set);
  sheets.Check(continuity);
}
void ChangedTangency(benchmark::State& state) { Change<1>(state, "its angle or ratio changed, tangent"); }
void ChangedCurvature(benchmark::State& state) { Change<2>(state, "the same with curvature"); }
VEX_BENCHMARK(ChangedTangency);
VEX_BENCHMARK(ChangedCurvature);

void Connection(benchmark::State& state) {
  Neighbours sheets;
  sheets.match.SetTransitionContinuity(2);
  sheets.match.Run();
  sheets.Check(2);
  // Nothing is matched in the timed part, it only reads the values and compares them with their
  // bounds.
  Measure(state, "gap, angle and curvature of that border", Milliseconds(5), [&](int) {
    const VEXEventScope event;
    sheets.Check(2);
  });
}
VEX_BENCHMARK(Connection);

void MatchedCurve(benchmark::State& state) {
  VEXDriver driver;
  std::vector<VEXMathPoint> poles;
  for (int i = 0; i < ControlPointsAlong; ++i)
    poles.emplace_back(10.0 * i, 40 * std::sin(0.11 * i), 0);
  VEXBody* bodies[] = {FindBodyInSpec(driver.AddCurve(poles, 5)),
                       FindBodyInSpec(driver.AddCurve({{-90, 9, 0}, {-60, 30, 9}, {-20, 8, 9}, {-9, 5, 5}}))};
  VEXEdge_var edges[2];
  for (int i = 0; i < 2; ++i) {
    VEXListPtrVEXCell cells;
    bodies[i]->GetAllCells(cells, 1);
    edges[i] = static_cast<VEXEdge*>(cells[1]);
  }
  VEXKyCrvMatchOperator match(driver.Factory());
  // The first control point of the long curve and the last of the short one, so these are the two
  // ends that are to meet. Afterwards the long curve must start at the second.
  VEXMathPoint here(0, 0, 0), there(-9, 5, 5);
  match.SetMatchEdge(edges[0], bodies[0], here);
  match.SetReferenceEdge(edges[1], bodies[1], there, 0, 0);
  match.SetContinuity(8, 8);
  Demand(match.Compute() == 0 && edges[0]->GetStartVertex()->GetMathPoint().DistanceTo(there) < 1e-6,
         "the curve isn't matched");
  // The tension runs from 0.4 to 0.59 in steps of 0.01, so no call repeats the one before.
  Measure(state, "a curve of 100 control points matched", Milliseconds(1), [&](int i) {
    const VEXEventScope event;
    match.SetTension(0.4 + 0.01 * (i % 20), 0);
    match.Compute();
  });
}
VEX_BENCHMARK(MatchedCurve);

} // namespace
