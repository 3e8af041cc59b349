/*
 * Cuts the NURBS curve of a body with exactly one edge at its inner knots and makes a wire body of
 * each arc. Run holds the bodies as temporaries and passes them to _results only when every arc
 * has succeeded, so a failure gives no results rather than some. GetResult reads what the last Run
 * left.
 */
#include "VEXKyExplodeMultiArcCurveOper.h"

#include "VEXFrFNurbsMultiForm.h"
#include "VEXKyExplosion.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

/// A curve for each arc; they live on with what is made of them.
std::vector<VEXTemporary<VEXCurve>> ArcsOf(VEXGeoFactory* factory, VEXNurbsCurve* curve,
                                           const VEXKyTopologicalContext& context) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  const std::vector<double> knots =
      VEXKyGetInnerKnots(*curve->GetKnotVector(), limits.GetLow().GetParam(), limits.GetHigh().GetParam());
  std::vector<VEXTemporary<VEXCurve>> arcs;
  // Without inner knots there is nothing to cut, and the single arc is a copy of the whole curve.
  if (knots.empty()) {
    arcs.push_back(VEXKyCopyWhole<VEXCurve>(factory, curve));
    return arcs;
  }
  VEXFrFNurbsMultiForm form(context.GetSoftwareConfiguration(), curve, &limits);
  VEXFrFNurbsMultiForm** pieces = nullptr;
  const int count = form.Explode(knots.data(), static_cast<int>(knots.size()), pieces);
  for (const auto& piece : VEXKyTakePieces(pieces, count))
    arcs.emplace_back(piece->ConvertToNurbsCurve(factory));
  return arcs;
}

VEXBody* WireOn(VEXGeoFactory* factory, VEXCurve* curve, const VEXKyTopologicalContext& context) {
  // The throw leaves the Run in the caller, which then gives up all the arcs.
  if (!curve)
    throw VEXError("An arc could not be made a curve");
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  short along = 1;
  // The operator is freed on return; its body goes to the caller, who has to hold it.
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(factory, context, 1, &curve, &limits, &along));
  wire->Run();
  return wire->GetResult();
}

} // namespace

void VEXKyExplodeMultiArcCurveOper::Run() {
  _results.RemoveAll();
  VEXListPtrVEXCell edges;
  if (_factory && _body)
    _body->GetAllCells(edges, 1);
  // Lists count from 1. Several edges, or a curve that isn't NURBS, end in no results and no
  // error.
  auto* curve =
      edges.Size() == 1 ? dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(static_cast<VEXEdge*>(edges[1]))) : nullptr;
  if (!curve)
    return;
  const VEXKyTopologicalContext context;
  std::vector<VEXTemporary<VEXBody>> bodies;
  const bool done = VEXXHContext::Run([&] {
    for (const auto& arc : ArcsOf(_factory, curve, context))
      bodies.push_back(context.Temporary(WireOn(_factory, arc, context)));
  });
  // Keep is what lets a body outlast its temporary, so it is called only after full success.
  for (auto& body : bodies)
    if (done)
      _results.Append(body.Keep());
}

short VEXKyExplodeMultiArcCurveOper::GetResult(VEXListPtrVEXBody& bodies) const {
  bodies = _results;
  return bodies.Size() > 0;
}
