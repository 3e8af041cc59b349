/*
 * Times the parts of an engine that moves control points: the weights that spread a move over a
 * net, the holding of borders, the links between neighbouring nets, a full step over four linked
 * nets, and smoothing. A parameter store ties the parts together: selections and settings go into
 * it, and the laws and engines made from it work by them. Nets, rows and columns are chosen by
 * number, with nets counted from 1 and control points from 0. Checks on single points come before
 * the timing, except in the smoothing, which is timed alone.
 */
#include "Measure.h"

#include <cmath>

#include "VEXKyCPGlobal.h"
#include "VEXKyCPLawByPoint.h"
#include "VEXKyCPOper.h"
#include "VEXKyCPServices.h"
#include "VEXSurVertexG2Modification.h"
#include "VEXVertexSmoothing.h"
#include "WavySurface.h"

namespace {

/// The engine with a wavy surface of 100 x 100 control points, all of them chosen.
struct Net {
  Net() {
    VEXKyCPServices::DecodeSpecGrid(scene.feature, grid, 1, 0);
    const auto selection = VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection);
    selection->SetNumberOfPoints(grid.GetNbRows(), grid.GetNbColumns());
    // The two -1 choose all rows and all columns.
    selection->SetSelected(-1, -1, 1);
    store->SetSelection(1, selection);
    store->SetElement(1, scene.feature);
    store->SetParameter(VEXKyCPDiffusionLawId, VEXKyCPLinearLaw);
    Demand(grid.GetNbRows() == 100 && grid.GetNbColumns() == 100, "the net has another size");
  }
  WavySurface scene;
  VEXMathGridOfPoints grid;
  // Members are built in the order of their declaration, so the store must stay above the engine
  // that is made from it.
  VEXKyCPParameters_var store = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());
  const std::unique_ptr<VEXKyCPOper> engine{VEXCreateKyCPOper(store)};
};

/// Against the roots and powers alone.
void Weigh(benchmark::State& state, const char* path, double tension, double exponent) {
  Net net;
  VEXKyCPLawByPoint law(net.store);
  law.SetTension(tension);
  const auto weigh = [&](int) {
    law.Init(1, &net.grid, 50, 40);
    law.Compute();
  };
  weigh(0);
  double corner = -1, hand = -1, beside = -1;
  law.GetWeight(0, 0, corner), law.GetWeight(50, 40, hand), law.GetWeight(50, 20, beside);
  // The share of the way from the border to the hand, measured along the row. A share of 0.5 would
  // give a weight of 0.5 with exponent 1 and about 0.2 with 2.33.
  const double part = net.grid(50, 20).DistanceTo(net.grid(50, 0)) / net.grid(50, 40).DistanceTo(net.grid(50, 0));
  Demand(corner == 0 && hand == 1 && std::abs(beside - std::pow(part, exponent)) < 1e-9, "a weight is wrong");
  // As many ratios as the net has control points, all from 0 up to just under 1, where roots and
  // powers are defined.
  std::vector<double> ratios(10000), weights(10000);
  for (std::size_t i = 0; i < ratios.size(); ++i)
    ratios[i] = static_cast<double>(i % 997) / 997;
  const auto bare = [&](int) {
    // An exponent of 1 needs no power, so the yardstick leaves it out too and stays the least work
    // that could do.
    for (std::size_t i = 0; i < ratios.size(); ++i)
      weights[i] = exponent == 1 ? std::sqrt(ratios[i]) : std::pow(std::sqrt(ratios[i]), exponent);
    benchmark::DoNotOptimize(weights.data());
  };
  Compare(state, path, TimesOther(3), weigh, bare);
}
void WeightsByPowers(benchmark::State& state) {
  Weigh(state, "weights of 10,000 control points, by powers", 0.3, 1 / 0.3 - 1);
}
VEX_BENCHMARK(WeightsByPowers);
void WeightsByRoots(benchmark::State& state) { Weigh(state, "weights of 10,000 control points, by roots", 0.5, 1); }
VEX_BENCHMARK(WeightsByRoots);

/// A step of a drag with all points chosen, and what holding the borders adds to it against the modeler's own way.
void HeldBorders(benchmark::State& state) {
  Net net;
  const auto step = [&](int) {
    // The grid is given anew in each step, so the moves of 2 don't add up and the check below can
    // expect exactly one of them.
    net.engine->SetGrid(1, net.grid);
    net.engine->SetMove(1, 50, 40, 0, VEXMathVector(0, 0, 2));
    net.engine->Run();
  };
  // Must be timed before the continuity levels are set, as the engine reads the same store and
  // would hold the borders from then on.
  const double free = BestTime(step);
  net.store->SetContinuityLevels(1, 1, 0, 2, 0);
  step(0);
  VEXMathGridOfPoints moved;
  net.engine->GetGrid(1, moved);
  // Row 1 and column 2 must stay where they were while row 2 already moves and the hand makes its
  // full move of 2. So both the held strip and its inner limit are tested.
  Demand(moved(1, 40) == net.grid(1, 40) && moved(50, 2) == net.grid(50, 2) &&
             std::abs(moved(50, 40).z - net.grid(50, 40).z - 2) < 1e-9 && moved(2, 40).z > net.grid(2, 40).z,
         "the borders are not held");
  VEXMathGridOfVectors moves(100, 100);
  const auto alone = [&](int) {
    std::unique_ptr<VEXSurVertexG2Modification>(
        CreateSurVertexG2Modification(net.scene.driver.Factory(), nullptr, net.scene.surface, 2, 0, 1, 0, moves))
        ->Run();
  };
  // The time without held borders is taken off, which leaves what the holding adds; that
  // difference is compared with the separate modification.
  Report(state, "borders held in a step of a drag", TimesOther(2.5), BestTime(step) - free, BestTime(alone));
}
VEX_BENCHMARK(HeldBorders);

void Links(benchmark::State& state) {
  Net net;
  VEXMathGridOfPoints next = net.grid;
  // The second net is the first one shifted by its own length. Its row 0 is copied from row 99 of
  // the first, so the common border agrees exactly even where the surface is wavy.
  const VEXMathVector over = net.grid(99, 0) - net.grid(0, 0);
  for (int j = 0; j < 100; ++j)
    for (int i = 0; i < 100; ++i)
      next(i, j) = i == 0 ? net.grid(99, j) : net.grid(i, j) + over;
  const std::unique_ptr<VEXKyCPGlobal> global(VEXCreateKyCPGlobal(net.store));
  global->SetGrid(1, net.grid);
  global->SetGrid(2, next);
  const auto find = [&](int) {
    VEXListPtrVEXKyCPMeshLinks links;
    global->ComputeMeshLinks(links);
    // The answer is read before the links are released, since they are of no use afterwards.
    const bool areLinked = links[1]->IsLinkedToMesh(2);
    for (VEXKyCPMeshLinks* one : links)
      one->Release();
    return areLinked;
  };
  Demand(find(0), "the nets are not linked");
  Measure(state, "links between two nets", Milliseconds(0.05), find);
}
VEX_BENCHMARK(Links);

/// What a moving hand asks of the engine while a border line of four nets around a corner is dragged.
void FourLinkedNets(benchmark::State& state) {
  const VEXDriver driver;
  const auto store = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());
  const std::unique_ptr<VEXKyCPOper> engine(VEXCreateKyCPOper(store));
  const std::unique_ptr<VEXKyCPGlobal> global(VEXCreateKyCPGlobal(store));
  // Nets are 990 wide, so each shift lays a net's first line on the last line of its neighbour.
  // All four meet at (990, 990).
  const VEXMathVector over[] = {{}, {990, 0, 0}, {0, 990, 0}, {990, 990, 0}};
  for (int mesh = 1; mesh <= 4; ++mesh) {
    VEXMathGridOfPoints moved(100, 100);
    // k / 100 is the row and k % 100 the column: k = 205 gives the point (20, 50) before the
    // shift. The shifts count from 0, the nets from 1.
    for (int k = 0; k < 10000; ++k)
      moved(k / 100, k % 100) = VEXMathPoint(10. * (k / 100), 10. * (k % 100), 0) + over[mesh - 1];
    const auto selection = VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection);
    selection->SetNumberOfPoints(100, 100);
    selection->SetSelected(-1, -1, 1);
    store->SetSelection(mesh, selection);
    engine->SetGrid(mesh, moved);
    global->SetGrid(mesh, moved);
  }
  store->SetParameter(VEXKyCPGlobalId, 1);
  store->SetParameter(VEXKyCPDiffusionLawId, VEXKyCPLinearLaw);
  store->SetReferenceIndices(40, 99);
  global->SetClearOtherSelections(0);
  // The order is fixed by what each call needs: the links and the held line go into the selection,
  // which fills chain and lines for the engine's move. The links serve once more to carry the
  // selection over the borders and are released last. The -1 with column 99 means the whole line,
  // and the direction changes with each step.
  const auto step = [&](int i) {
    VEXListPtrVEXKyCPMeshLinks links;
    VEXRawCollint chain, lines;
    global->ComputeMeshLinks(links);
    global->SetManipulatedPoint(1, -1, 99);
    global->UpdateSelectionWithGlobalOption(0, links, chain, lines);
    engine->SetMoveWithLinks(1, -1, 99, 2, VEXMathVector(0, 0, i % 2 ? -1 : 1), links, chain, lines);
    engine->Run();
    global->PropagateBorderSelection(links);
    for (VEXKyCPMeshLinks* one : links)
      one->Release();
  };
  step(0);
  VEXMathGridOfPoints first, beyond;
  engine->GetGrid(1, first);
  engine->GetGrid(3, beyond);
  // Column 99 of net 1 and column 0 of net 3 are the same line. Both must rise by 1 at the
  // reference row 40, and must still agree at row 20, away from it.
  Demand(first(40, 99).z == 1 && beyond(40, 0).z == 1 && first(20, 99) == beyond(20, 0), "the joint has opened");
  Measure(state, "a step of the engine with four linked nets", Milliseconds(8), step);
}
VEX_BENCHMARK(FourLinkedNets);

void Smooth(benchmark::State& state, const char* path, double factor, int margin) {
  WavySurface scene;
  VEXMathMxNFullMatrix mayMove(100, 100);
  // A margin of 2 frees rows and columns 2 to 97, which is 96 x 96 = 9216 points, and holds the
  // two outer lines on each side. A margin of 0 frees all 10,000.
  for (int i = margin; i < 100 - margin; ++i)
    for (int j = margin; j < 100 - margin; ++j)
      mayMove.Set(i, j, 1);
  const std::unique_ptr<VEXSurVertexSmoothing> smoothing(
      VEXPGMCreateSurVertexSmoothing(nullptr, scene.surface, factor, mayMove, 1));
  Measure(state, path, Milliseconds(16), [&](int) { smoothing->Run(); });
}
void SmoothingABit(benchmark::State& state) { Smooth(state, "10,000 control points smoothed by 0.5", 0.5, 0); }
VEX_BENCHMARK(SmoothingABit);
void SmoothingFlat(benchmark::State& state) { Smooth(state, "10,000 control points smoothed by 1000", 1000, 0); }
VEX_BENCHMARK(SmoothingFlat);
void SmoothingInside(benchmark::State& state) {
  Smooth(state, "control points smoothed by 1000 inside held borders", 1000, 2);
}
VEX_BENCHMARK(SmoothingInside);

} // namespace
