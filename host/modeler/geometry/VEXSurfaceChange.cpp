/*
 * Works out how far the control points of one surface lie from those of another, and adds such a
 * difference to a surface again. Each sum first brings both surfaces to common degrees and knots,
 * so that control points with the same indices belong together. The difference is a kernel surface
 * of its own.
 */
#include "VEXSurfaceChange.h"

#include <algorithm>

#include "VEXKernel.h"
#include "VEXSplineCut.h"
#include "VEXSplineDegree.h"

namespace {

using Net = Handle(Geom_BSplineSurface);

Net NetOf(const VEXKernelRef& kernel) { return Net::DownCast(Handle(Standard_Transient)(kernel.Get())); }

/// The same surface with at least the degrees of another one.
Net Raise(const Net& net, const Net& as) {
  return VEXChangeDegree(net, std::max(net->UDegree(), as->UDegree()), std::max(net->VDegree(), as->VDegree()));
}

/// With its knots, too.
Net Refine(const Net& net, const Net& as) {
  const Net refined = Raise(net, as);
  // Raised to the same degrees first, since the multiplicities taken over below only fit a surface
  // of equal degree.
  const Net knots = VEXChangeDegree(as, refined->UDegree(), refined->VDegree());
  constexpr double near = 1e-9;
  // With false, a knot that both have gets the larger multiplicity, not the sum of the two.
  refined->InsertUKnots(knots->UKnots(), knots->UMultiplicities(),
                        near * (net->UKnots().Last() - net->UKnots().First()), false);
  refined->InsertVKnots(knots->VKnots(), knots->VMultiplicities(),
                        near * (net->VKnots().Last() - net->VKnots().First()), false);
  return refined;
}

/// The first one, with the control points of the second added so many times.
Net Add(const Net& to, const Net& other, double factor) {
  // The order matters: sum holds the knots of both, and only then can added be brought up to it.
  const Net sum = Refine(to, other), added = Refine(other, sum);
  for (int i = 1; i <= sum->NbUPoles(); ++i)
    for (int j = 1; j <= sum->NbVPoles(); ++j)
      sum->SetPole(i, j, sum->Pole(i, j).XYZ() + added->Pole(i, j).XYZ() * factor);
  return sum;
}

} // namespace

VEXKernelRef VEXChangeBetween(const VEXNurbsSurface* from, const VEXNurbsSurface* to, double tolerance) {
  return VEXGuard([&] {
    const Net changed = NetOf(to->GetKernel());
    const Net change = VEXDropKnots(Add(changed, NetOf(from->GetKernel()), -1), tolerance);
    // A change of 6 by 5 control points against 10 by 8 is 30 against 80 and is returned; an equal
    // count gives an empty reference.
    const bool isSmaller = change->NbUPoles() * change->NbVPoles() < changed->NbUPoles() * changed->NbVPoles();
    return isSmaller ? VEXKernelRef(change.get()) : VEXKernelRef();
  });
}

void VEXAddChange(const VEXKernelRef& change, VEXNurbsSurface* surface) {
  surface->Set(VEXGuard([&] { return VEXKernelRef(Add(NetOf(surface->GetKernel()), NetOf(change), 1).get()); }));
}

bool VEXMultipliesKnots(const VEXKernelRef& change, const VEXNurbsSurface& surface) {
  const Net net = NetOf(surface.GetKernel()), added = NetOf(change);
  // More than 2 knots means there are inner ones. Going from degree 2 to 3, a simple inner knot
  // has to count twice to keep the surface as it is.
  return (net->NbUKnots() > 2 && net->UDegree() < added->UDegree()) ||
         (net->NbVKnots() > 2 && net->VDegree() < added->VDegree());
}

void VEXTakeDegrees(const VEXKernelRef& change, VEXNurbsSurface* surface) {
  surface->Set(VEXGuard([&] { return VEXKernelRef(Raise(NetOf(surface->GetKernel()), NetOf(change)).get()); }));
}
