/*
 * Times what a move of the mouse costs when points are under it, and what showing a point's handle
 * costs. Mesh ties together a driver that plays the mouse, a set of points and a witness as its
 * owner, whose callback writes a moved point back. Hover and Drag first bring the mouse to known
 * places and check the current point, then let TimeMoves run in the state they have set up.
 * ShowHandle needs no mesh and compares a refresh with a bare matrix event.
 */
#include "Measure.h"

#include <cmath>

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKySetOfPTs.h"
#include "VEXModelEvents.h"
#include "VEXModelNotifications.h"
#include "VEXMouseEvent.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

constexpr int side = 100;

/// A mesh of 100 x 100 points, one each 5 pixels, whose owner writes each move back.
struct Mesh {
  Mesh() {
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    // Point (i, j) lies at x = 5i - 250, y = 5j - 250, so (50, 50) is above the origin at z = 20
    // sin 5, which is where Drag starts.
    VEXMathGridOfPoints grid(side, side);
    for (int i = 0; i < side; ++i)
      for (int j = 0; j < side; ++j)
        grid.SetPoint(i, j, VEXMathPoint(5 * i - 250, 5 * j - 250, 20 * std::sin(0.1 * i)));
    set->Build();
    set->SetPosition(grid);
    set->SetManipulationSupport(VEXKyCompassPlane, nullptr);
    // The callback keeps this, so a Mesh must stay where it was built and not be copied or moved.
    owner.Then([this](VEXCommand*, VEXNotification* told) {
      if (!told->IsAKindOf(VEXKyPointTranslatorModification::ClassName()))
        return;
      int row = 0, column = 0;
      VEXMathVector move;
      VEXMathGridOfPoints moved;
      // One point has moved, but the whole grid is read and set again, so a timed drag includes
      // the handling of 10,000 points.
      set->GetMove(row, column, move);
      set->GetPosition(moved);
      moved(row, column) += move;
      set->SetPosition(moved);
    });
  }
  /// The mean time of a move of the mouse, in microseconds and without the drawing that follows, in the best of some
  /// runs.
  double TimeMoves() {
    constexpr int runs = 9, moves = 40;
    double best = std::numeric_limits<double>::infinity();
    for (int run = 0; run < runs; ++run) {
      double time = 0;
      for (int i = 0; i < moves; ++i) {
        hand.View()->GetDrawnItems(); // what the last one has changed
        // Opened before the clock starts and closed after the time is added, so what the scope
        // does at its end isn't counted.
        const VEXEventScope event;
        const double start = Now(Clock::Working);
        hand.View()->UserMouse(VEXMouseMove, static_cast<float>(300 + 4 * i), static_cast<float>(300 + i % 7), 0);
        time += Now(Clock::Working) - start;
      }
      best = std::min(best, time / moves);
    }
    owner.Heard();
    return best;
  }
  VEXMathPoint GetCurrent() const {
    int row = 0, column = 0;
    VEXMathVector move;
    VEXMathPoint point;
    // Asked for the row and column alone; the move itself is dropped.
    set->GetMove(row, column, move);
    set->GetPosition(row, column, point);
    return point;
  }
  VEXDriver hand;
  VEXWitness owner;
  VEXKySetOfPTs* set = new VEXKySetOfPTs(&owner, "Mesh", 0, 0);
};

void Hover(benchmark::State& state) {
  Mesh mesh;
  for (int i = 0; i < 50; ++i) {
    const VEXMathPoint mouse(7 * i - 200.4, 3 * i - 99.3, 0);
    mesh.hand.Move(mouse);
    const VEXMathPoint found = mesh.GetCurrent();
    // Points 5 apart leave the nearest at most 2.5 away in x and in y; 0.1 is slack. For i = 0 the
    // mouse is at (-200.4, -99.3) and the point at (-200, -100).
    Demand(std::abs(found.x - mouse.x) <= 2.6 && std::abs(found.y - mouse.y) <= 2.6, "another point is nearer");
  }
  Report(state, "the handle comes to the nearest of 100 x 100 points", Milliseconds(4), mesh.TimeMoves());
}
VEX_BENCHMARK(Hover);

void Drag(benchmark::State& state) {
  Mesh mesh;
  const VEXMathPoint start(0, 0, 20 * std::sin(5.0));
  mesh.hand.Move(start);
  mesh.hand.Down();
  // The target has z = 0, yet the point is expected to keep its own height, as the drag runs in a
  // plane.
  mesh.hand.Move({30, 40, 0});
  Demand(mesh.GetCurrent().DistanceTo(start + VEXMathVector(30, 40, 0)) < 0.01, "the point has not followed");
  Report(state, "one of 100 x 100 points is dragged, the mesh written back", Milliseconds(4), mesh.TimeMoves());
  // The button is let go after the timing; before it, TimeMoves would measure hovering instead of
  // dragging.
  mesh.hand.Up();
}
VEX_BENCHMARK(Drag);

void ShowHandle(benchmark::State& state) {
  VEXDriver hand;
  VEXWitness owner;
  auto* point = new VEXKyPT(&owner, 1);
  point->Build();
  point->SetManipulationSupport(VEXKyCompassPlane);
  auto* bare = new VEX3DVisuHandle(&owner, "Bare", 1, 1, 1, new VEX3DBagRep, VEX3DVisuHandle::InPlane);
  hand.Editor()->GetISO()->AddElement(bare);
  const VEXIModelEvents_var events = VEXISO_var(hand.Editor()->GetISO());
  Compare(
      state, "a point's handle is shown anew; other: a bare matrix event", TimesOther(2),
      [&](int) {
        const VEXEventScope event;
        point->Refresh();
      },
      [&](int i) {
        const VEXEventScope event;
        // The shift along x changes from call to call, from 0 to 9 and round again, so the matrix
        // isn't the same twice running.
        VEXModifyMatrix moved(bare, VEX4x4Matrix(VEXMathTransformation(VEXMathVector(i % 10, 0, 0))));
        events->Dispatch(moved);
      });
}
VEX_BENCHMARK(ShowHandle);

} // namespace
