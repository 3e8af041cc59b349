/*
 * Times how the supports of a picked element are found, for a curve across two sheets and for an
 * edge of a plate, and how a selection agent answers a mouse moving over a face. The paths are
 * prepared once, and each round asks anew from them. The number of supports is checked before the
 * timing: two sheets for the curve, one face for the edge.
 */
#include "Measure.h"

#include "PickedSheet.h"
#include "VEXBRepDecode.h"
#include "VEXDriver.h"
#include "VEXElementAndSupportSelAgent.h"
#include "VEXEventScope.h"
#include "VEXFeatAndSuppPath.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXIPathAccess.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurveBasedServices.h"
#include "agents/SupportedCurves.h"
#include "host/modeler/topology/Bodies.h"

namespace {

/// A curve across two sheets, in a part with many others.
void SupportsOfElement(benchmark::State& state) {
  SupportedCurves part;
  for (int i = 0; i < 1000; ++i)
    part.hand.AddCurve({{0, 1.0 * i, 0}, {10, 1.0 * i, 0}});
  const VEXISpecObject_var sheets[] = {part.AddSheet(0, 0, 100), part.AddSheet(200, 0, 100)};
  // The curve is made from a line on the first sheet, with both sheets named as its supports;
  // these two are what count has to find.
  const VEXISpecObject_var curve = part.Make(part.LineOn(sheets[0], 0.5), {sheets[0], sheets[1]});
  const VEXPathElement_var path = SupportedCurves::PathTo(curve);
  const VEXEventScope act;
  // Each call makes a new path object, so that no answer is carried over in it from the round
  // before.
  const auto count = [&path] {
    VEXSO_var supports;
    VEXVar<VEXFeatAndSuppPath>::Take(new VEXFeatAndSuppPath(*path, 0, {}, 0, 0, VEXCurveOnSurfaces, 1))
        ->GetAllSupports(*supports.Out());
    return supports->GetSize();
  };
  Demand(count() == 2, "the sheets aren't found");
  Measure(state, "supports of an element", {.microseconds = 200}, [&](int) { benchmark::DoNotOptimize(count()); });
}
VEX_BENCHMARK(SupportsOfElement);

/// The seam of a hole in a plate of some hundred faces.
void SupportsOfBorder(benchmark::State& state) {
  VEXDriver hand;
  const VEXISpecObject_var plate = hand.Add(VEXBodyOf(hand.Factory(), bodies::Plate(12, 12)));
  const VEXPathElement_var path = PathToCell(plate, 1);
  const VEXEventScope act;
  const auto count = [&path] {
    VEXSO_var supports;
    VEXVar<VEXFeatAndSuppPath>::Take(new VEXFeatAndSuppPath(*path, 0, {}, 0, 0, VEXCurveOnSurfaces, 1 | 2 | 4))
        ->GetAllSupports(*supports.Out());
    return supports->GetSize();
  };
  Demand(count() == 1, "the face along its seam isn't found");
  Measure(state, "supports of a border", {.microseconds = 200}, [&](int) { benchmark::DoNotOptimize(count()); });
}
VEX_BENCHMARK(SupportsOfBorder);

/// Of a line of constant parameter through the place under the mouse, on a wavy sheet of 100 by 100 control points.
void IsoparametricPreview(benchmark::State& state) {
  VEXDriver hand;
  const VEXPathElement_var face = PathToCell(AddWavySheet(hand), 2);
  auto* agent = new VEXElementAndSupportSelAgent("Line", VEXCurveOnSurfaces, 1, 0x100000, 0x820000, 0);
  agent->SetIsoparametricCurveCreationMode(1);
  const auto move = [&](int i) {
    const VEXEventScope event;
    // The mouse goes through x from -45 to 44, then one step up in y, 90 x 90 places in all. The
    // sheet reaches from -50 to 49, so each place lies over it.
    const VEXMathPoint at(i % 90 - 45.0, i / 90 % 90 - 45.0, 0);
    VEXGraphicPathElement picked(*face, VEXBaseUnknown_var::Take(new VEXGraphicElementIntersection(at)));
    return static_cast<bool>(VEXPathElement_var::Take(agent->CheckPath(&picked, 0)));
  };
  Demand(move(0), "the face is refused");
  Measure(state, "line of constant parameter through the mouse", Milliseconds(8), [&](int i) { move(i); });
  agent->RequestDelayedDestruction();
}
VEX_BENCHMARK(IsoparametricPreview);

} // namespace
