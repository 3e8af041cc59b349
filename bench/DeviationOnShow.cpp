/*
 * Times how fast a deviation analysis follows a surface whose control points change. A function
 * gives the displacement of each control point, and the surface is rewritten in place before the
 * analysis is told that its feature was modified. Ahead of the timing, the largest deviation found
 * is compared with distances sampled independently from the undisplaced surface. The benchmarks
 * differ in the displacement and in whether the face is trimmed.
 */
#include "Measure.h"

#include <TopoDS_Face.hxx>

#include "HoledFace.h"
#include "VEXDistanceMin.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPDeltaAnalysis.h"
#include "VEXWitness.h"
#include "WavySurface.h"

namespace {

using Move = VEXMathVector (*)(int i, int j, double ratio); // of a control point

// Point (47, 52) alone rises. The ratios used below, 0.5 to 0.88, lift it by 25 to 44.
VEXMathVector OnePoint(int i, int j, double ratio) { return {0, 0, i == 47 && j == 52 ? 50 * ratio : 0}; }
// The sines vanish at 0 and 99, so the borders stay in place while the middle rises by nearly 80
// times the ratio.
VEXMathVector Bulge(int i, int j, double ratio) {
  return {0, 0, 80 * ratio * std::sin(i * VEXPI / 99) * std::sin(j * VEXPI / 99)};
}
// All points move alike and within the plane, so the shape stays the same while its place changes.
VEXMathVector Shift(int, int, double ratio) { return {30 * ratio, 20 * ratio, 0}; }

/// The deviation of an element under a moving hand, from the change to the shown value.
void FollowDeviation(benchmark::State& state, const char* path, bool isTrimmed, Move move) {
  VEXDriver hand;
  VEXWitness owner;
  const VEXMathGridOfPoints start = WavyGrid();
  VEXBody* body;
  {
    const VEXEventScope event;
    VEXNurbsSurface* surface = hand.Factory()->CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, start, nullptr);
    const Handle(Geom_Surface) kernel = VEXKernelSurface(surface);
    body = VEXBodyOf(hand.Factory(), isTrimmed ? HoledFace(kernel) : BRepBuilderAPI_MakeFace(kernel, 1e-7).Face());
  }
  const VEXISpecObject_var feature = hand.Add(body);
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  // Cells are counted from 1. The cast to a reference throws if the face lies on another kind of
  // surface.
  auto& surface = dynamic_cast<VEXNurbsSurface&>(*static_cast<VEXFace*>(faces[1])->GetSurface());
  auto* analysis = new VEXKyCPDeltaAnalysis(&owner, "DeltaAnalysis");
  analysis->SetReference(1, feature);
  analysis->SetSpecReaction(1, feature);
  // Each step begins again from the starting grid, so displacements don't add up. The ratio goes
  // from 0.5 at step 0 to 0.88 at step 19 and is back at 0.5 at step 20.
  const auto write = [&](int step) {
    VEXMathGridOfPoints grid = start;
    for (int i = 0; i < 100; ++i)
      for (int j = 0; j < 100; ++j)
        grid(i, j) += move(i, j, 0.5 + 0.02 * (step % 20));
    surface.Set({3, 0, 97}, {3, 0, 97}, 0, grid, nullptr);
  };
  write(20);
  analysis->ManageSpecModification(feature, 1);
  VEXMathPoint worst;
  Demand(analysis->GetMaxDistancePosition(1, worst) == S_OK, "nothing was measured");
  // The surface as it was before any displacement, the reference for the independent check.
  VEXNurbsSurface* former = hand.Factory()->CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, start, nullptr);
  const auto distanceFrom = [&](const VEXMathPoint& point) {
    return std::unique_ptr<VEXDistanceMinPtSur>(VEXCreateDistanceMin(hand.Factory(), point, former))->GetDistance();
  };
  double most = 0;
  // Samples 101 by 101 places. For a trimmed face nothing is sampled, as a place could lie in the
  // hole; the maximum then stays 0 and the check below just asks for a deviation above 1.
  for (int i = 0; i <= 100; ++i)
    for (int j = 0; j <= 100; ++j)
      if (const VEXSurParam at = surface.CreateParam(i / 100., j / 100.); !isTrimmed)
        most = std::max(most, distanceFrom(surface.EvalPoint(at)));
  // One percent is allowed for, and the second condition rules out a surface that hasn't moved.
  Demand(distanceFrom(worst) > 0.99 * most && distanceFrom(worst) > 1, "another place is farther away");
  constexpr int runs = 9, moves = 20;
  double best = std::numeric_limits<double>::infinity();
  // Each run goes once through all 20 ratios, and the lowest mean of the nine runs is reported,
  // which keeps chance disturbances out.
  for (int run = 0; run < runs; ++run) {
    double time = 0;
    for (int i = 0; i < moves; ++i) {
      // Rewriting the surface stays outside the clock, so the analysis alone is timed.
      write(i);
      const VEXEventScope event;
      const double begin = Now(Clock::Working);
      analysis->ManageSpecModification(feature, 1);
      time += Now(Clock::Working) - begin;
    }
    best = std::min(best, time / moves);
    owner.Heard();
  }
  Report(state, path, Milliseconds(2), best);
}

void OfOneControlPoint(benchmark::State& state) {
  FollowDeviation(state, "deviation of a face on show, a control point moves", false, OnePoint);
}
void OfAll(benchmark::State& state) { FollowDeviation(state, "the same, all move", false, Bulge); }
void OfAShift(benchmark::State& state) { FollowDeviation(state, "the same, the face is shifted", false, Shift); }
void OfATrimmedFace(benchmark::State& state) { FollowDeviation(state, "the same, trimmed", true, Bulge); }
VEX_BENCHMARK(OfOneControlPoint);
VEX_BENCHMARK(OfAll);
VEX_BENCHMARK(OfAShift);
VEX_BENCHMARK(OfATrimmedFace);

} // namespace
