/*
 * Has a boundary operator follow an edge through the smoothly connected edges of a one-domain body
 * and returns them as a completed wire.
 */
#include "VEXKyPropagationOper.h"

#include <memory>

#include "VEXKyTopologicalContext.h"
#include "VEXTopBoundary.h"
#include "VEXXHContext.h"

VEXBody* VEXKyPropagationOper::PropagateAlongEdge(VEXBody* body, VEXEdge* edge, unsigned int) {
  constexpr int smoothly = 2;
  VEXBody* wire = nullptr;
  if (!body || !edge || body->GetNumberOfDomains() != 1)
    return wire;
  VEXXHContext::Run([&] {
    const VEXKyTopologicalContext context;
    const std::unique_ptr<VEXTopBoundary> boundary(
        VEXCreateTopBoundary(_factory, context, body, body->GetDomain(1), edge, smoothly));
    boundary->Run();
    VEXTemporary<VEXBody> made = context.Temporary(boundary->GetResult(), 0);
    if (made)
      made->Complete();
    // Only a completed wire is released to the caller; until then the temporary holds it.
    wire = made.Keep();
  });
  return wire;
}
