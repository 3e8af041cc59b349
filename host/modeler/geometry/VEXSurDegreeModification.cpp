/*
 * Changes the degrees of a NURBS surface by rebuilding it from a kernel copy taken in the
 * constructor. Run reads that copy and sets the result on the live surface, so repeated runs do
 * not add up.
 */
#include "VEXSurDegreeModification.h"

#include "VEXKernel.h"
#include "VEXSplineDegree.h"

VEXSurDegreeModification::VEXSurDegreeModification(VEXNurbsSurface* surface, int degreeU, int degreeV)
    : _surface(surface), _source(VEXKernelSurface(surface)->Copy().get()), _degrees{degreeU, degreeV} {}

// Takes effect at the next Run; until it is called, all four borders keep their first derivative.
void VEXSurDegreeModification::SetContinuities(int c1, int c2, int c3, int c4) {
  const int kept[] = {c1, c2, c3, c4};
  std::copy(kept, kept + 4, _kept);
}

int VEXSurDegreeModification::Run() {
  const auto source = Handle(Geom_BSplineSurface)::DownCast(Handle(Standard_Transient)(_source.Get()));
  _surface->Set(VEXKernelRef(
      VEXChangeDegree(source, _degrees[0], _degrees[1], {_kept[0], _kept[1]}, {_kept[2], _kept[3]}).get()));
  return 0;
}

// The factory is not used, as the surface is changed in place.
VEXSurDegreeModification* CreateSurDegreeModification(VEXGeoFactory*, VEXNurbsSurface* surface, int degreeU,
                                                      int degreeV, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXSurDegreeModification>(surface, degreeU, degreeV), skill);
}
