/*
 * Times mouse moves in a viewer of 800 x 600 pixels, once over 10,000 separate handles and once
 * with a single handle dragged over 10,000 markers. ForEachPlace lays out the places in a square
 * around the origin, which lies under pixel (400, 300). Each case first checks that the mouse
 * meets its target, then sweeps 100 pixels along the middle row.
 */
#include "Measure.h"
#include "VEX3DBagRep.h"
#include "VEX3DCustomRep.h"
#include "VEX3DMarkerGP.h"
#include "VEX3DVisuHandle.h"
#include "VEXEventScope.h"
#include "VEXMouseEvent.h"
#include "VEXVizViewer.h"

namespace {

constexpr int Side = 100;
constexpr auto Plane = VEXManipulationGeometry::InPlane;

// The places run from -25 to 24.5 in steps of 0.5, which at two pixels a step makes 4 pixels a
// unit. The sweep from pixel 350 to 449 thus stays over them, from -12.5 to 12.25.
template <class F> void ForEachPlace(F f) { // a point each two pixels
  for (int i = 0; i < Side; ++i)
    for (int j = 0; j < Side; ++j)
      f(VEXMathPointf(static_cast<float>(i - Side / 2) / 2, static_cast<float>(j - Side / 2) / 2, 0));
}

/// The pointer moves over 10,000 handles, each a target of its own.
void OverHandles(benchmark::State& state) {
  VEXVizViewer viewer(800, 600);
  VEXCommand father;
  ForEachPlace([&](const VEXMathPointf& at) {
    auto* handle = new VEX3DVisuHandle(&father, "handle", 1, 1, 1, new VEX3DCustomRep, Plane);
    static_cast<VEX3DCustomRep*>(handle->GetRep()->GetChild(0))->AddGP(new VEX3DMarkerGP(&at.x, 1, VEXSymbolPoint), {});
    handle->GetRep()->SetBoundingElement({at, 0, 1});
    viewer.AddRep(handle->GetRep());
  });
  Demand(!viewer.Pick(400, 300).empty(), "nothing lies under the mouse");
  Measure(state, "mouse over 10,000 handles", Milliseconds(4),
          [&](int i) { viewer.UserMouse(VEXMouseMove, static_cast<float>(350 + i % 100), 300, 0); });
  const VEXEventScope event;
  for (VEXCommand* handle : std::vector(father.GetCommandList()))
    handle->RequestDelayedDestruction();
}
VEX_BENCHMARK(OverHandles);

/// A handle is dragged over 10,000 markers, everything drawn each time.
void DragOverMarkers(benchmark::State& state) {
  VEXVizViewer viewer(800, 600);
  VEXCommand father;
  auto* markers = new VEX3DCustomRep;
  ForEachPlace([&](const VEXMathPointf& at) { markers->AddGP(new VEX3DMarkerGP(&at.x, 1, VEXSymbolPoint), {}); });
  viewer.AddRep(markers);
  auto* rep = new VEX3DCustomRep;
  const float origin[] = {0, 0, 0};
  rep->AddGP(new VEX3DMarkerGP(origin, 1, VEXSymbolPoint), {});
  auto* handle = new VEX3DVisuHandle(&father, "handle", 1, 1, 1, rep, Plane);
  viewer.AddRep(handle->GetRep());
  // The move brings the mouse over the handle before the press takes hold of it. No release
  // follows, so the timed moves go on dragging.
  for (const int act : {VEXMouseMove, VEXMousePress})
    viewer.UserMouse(act, 400, 300, 0);
  viewer.UserMouse(VEXMouseMove, 440, 300, 0);
  // From 400 to 440 are 40 pixels, and at 4 pixels a unit the handle must move by 10.
  Demand(std::abs(handle->GetPosition().GetOrigin().x - 10) < 1e-3, "the handle did not follow");
  Measure(state, "handle dragged over 10,000 markers, with its drawing", Milliseconds(4),
          [&](int i) { viewer.UserMouse(VEXMouseMove, static_cast<float>(350 + i % 100), 300, 0); });
  const VEXEventScope event;
  handle->RequestDelayedDestruction();
  markers->Destroy();
}
VEX_BENCHMARK(DragOverMarkers);

} // namespace
