/*
 * Times a drag of a control point when a sheet is held by matches on its four sides. The sheet
 * starts flat between four neighbours cut from one vault, and each of its borders is matched to
 * the neighbour there. A drag moves one control point and announces the change, which makes the
 * matched sheet follow. Most runs drag a neighbour, the last one the sheet itself.
 */
#include "Measure.h"

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXNurbs.h"

namespace {

/// A flat sheet that four sheets of one vault hold on all sides.
struct HeldSheet {
  int along; // control points
  // Control points are 4 apart, so 10 of them span 36 and 100 span 396. The members below use this
  // length and the driver, so their order matters.
  double length = 4 * (along - 1);
  VEXDriver hand{};
  VEXISpecObject_var sheet = Add(0, 0, 0),
                     neighbours[4] = {Add(-length, 0, 1), Add(length, 0, 1), Add(0, -length, 1), Add(0, length, 1)};

  VEXISpecObject_var Add(double x, double y, double height) {
    VEXMathGridOfPoints grid(along, along);
    for (int i = 0; i < along; ++i)
      for (int j = 0; j < along; ++j) {
        const VEXMathPoint at(x + 4 * i, y + 4 * j, 0);
        // The height depends on the place in the whole scene and not on the sheet, so neighbours
        // with height 1 are pieces of one vault. At (36, 0) it is -1296 / 300 = -4.32. A height of
        // 0 gives a flat sheet.
        grid(i, j) = at - VEXMathVector(0, 0, height * (at.x * at.x + 0.7 * at.y * at.y) / 300);
      }
    return hand.AddSurface(grid, 3, 3);
  }
  VEXISpecObject_var Border(const VEXISpecObject_var& of, const VEXMathPoint& near) {
    VEXListPtrVEXCell edges;
    FindBodyInSpec(of)->GetAllCells(edges, 1);
    // An edge is known by its centre: the one closest to the given point is taken, so the point
    // needs to be only roughly right.
    const auto distance = [&](VEXCell* edge) {
      VEXMathPoint centre;
      edge->GetCentre(centre);
      return centre.DistanceTo(near);
    };
    return VEXIKyFeaturesFactory_var(hand.Document()->GetPartContainer())
        ->CreateBRepFeature(*std::min_element(edges.begin(), edges.end(),
                                              [&](VEXCell* a, VEXCell* b) { return distance(a) < distance(b); }),
                            of);
  }
  void MatchAll(int continuity) {
    // In the same order as the neighbours, since one index serves both: left, right, below, above.
    const VEXMathPoint middles[] = {
        {0, length / 2, 0}, {length, length / 2, 0}, {length / 2, 0, 0}, {length / 2, length, 0}};
    std::vector<VEXISpecObject_var> borders; // found while the sheet is flat
    for (const VEXMathPoint& middle : middles)
      borders.push_back(Border(sheet, middle));
    const VEXIKyCstFactory_var constraints(hand.Document()->GetPartContainer());
    // Each match is updated before the next is made, so the later ones work on a sheet that is
    // already bent.
    for (std::size_t k = 0; k < borders.size(); ++k)
      constraints->CreateMatch(borders[k], Border(neighbours[k], middles[k]), continuity)->Update();
  }
  /// A control point in the midst of such a row goes up and down.
  void Drag(const VEXISpecObject_var& one, int row, int step) const {
    const VEXEventScope event;
    VEXNurbsSurface* surface = VEXNurbsSurface_var(one);
    VEXMathPoint pole;
    surface->GetOneControlPoint(row, along / 2, pole);
    // Ten steps up and ten down, 0.05 each, so after twenty the point is back where it was and
    // long runs don't distort the surface.
    surface->SetOneControlPoint(row, along / 2, pole + VEXMathVector(0, 0, step % 20 < 10 ? 0.05 : -0.05));
    // Setting the control point changes the surface alone; this call tells those that depend on
    // it.
    VEXIGeometricalElement_var(one)->GeometryChanged();
  }
  // Rows count from 1, so the row numbered along lies on the joint, and this is the one before it,
  // 4 away.
  void DragNeighbour(int step) const { Drag(neighbours[0], along - 1, step); } // beside the joint
};

template <int along, int continuity> void Drag(benchmark::State& state, const char* path, Limit limit) {
  HeldSheet held{along};
  held.MatchAll(continuity);
  VEXNurbsSurface* surface = VEXNurbsSurface_var(held.sheet);
  const auto before = surface->GetChangeCount();
  // Step 0 is used up by this check, so the timed steps go on from 1. The change count must rise
  // on the held sheet, though only its neighbour was touched.
  held.DragNeighbour(0);
  Demand(surface->GetChangeCount() > before, "the sheet doesn't follow");
  Measure(state, path, limit, [&](int i) { held.DragNeighbour(i + 1); });
}
void HeldTangent(benchmark::State& state) {
  Drag<10, 3>(state, "a neighbour of a sheet of 10 x 10 with four matches, tangent", Milliseconds(5));
}
void HeldCurved(benchmark::State& state) { Drag<10, 7>(state, "the same with curvature", Milliseconds(5)); }
void LargeTangent(benchmark::State& state) {
  Drag<100, 3>(state, "a neighbour of a sheet of 100 x 100 with four matches, tangent", Milliseconds(16));
}
void LargeCurved(benchmark::State& state) { Drag<100, 7>(state, "the same with curvature", Milliseconds(16)); }
void LargeEdited(benchmark::State& state) {
  HeldSheet held{100};
  held.MatchAll(7);
  // Here the matched sheet itself is dragged, at row 50 of 100, far from all four joints.
  Measure(state, "a control point in the midst of this sheet", Milliseconds(16),
          [&](int i) { held.Drag(held.sheet, 50, i); });
}
VEX_BENCHMARK(HeldTangent);
VEX_BENCHMARK(HeldCurved);
VEX_BENCHMARK(LargeTangent);
VEX_BENCHMARK(LargeCurved);
VEX_BENCHMARK(LargeEdited);

} // namespace
