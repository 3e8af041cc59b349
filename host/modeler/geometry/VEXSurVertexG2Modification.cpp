/*
 * Displaces the inner control points of a NURBS surface and leaves rows and columns along the
 * borders in place, as many as the orders ask. Run takes the points from a copy made at
 * construction, so running again gives the same surface rather than moving it further.
 */
#include "VEXSurVertexG2Modification.h"

#include "VEXKernel.h"

VEXSurVertexG2Modification::VEXSurVertexG2Modification(VEXSoftwareConfiguration* configuration,
                                                       VEXNurbsSurface* surface, const int (&orders)[4],
                                                       const VEXMathGridOfVectors& displacements)
    : VEXGeoOperator(configuration), _surface(surface), _source(VEXKernelSurface(surface)->Copy().get()),
      _displacements(displacements) {
  std::copy(orders, orders + 4, _orders);
  // The grid must cover the fixed control points too, although Run never reads their
  // displacements.
  if (displacements.GetNbRows() != surface->GetKnotVectorU()->GetNumberOfVertices() ||
      displacements.GetNbColumns() != surface->GetKnotVectorV()->GetNumberOfVertices())
    throw VEXError("Every control point needs its displacement");
}

int VEXSurVertexG2Modification::Run() {
  const auto source = Handle(Geom_BSplineSurface)::DownCast(Handle(Standard_Transient)(_source.Get()));
  const auto moved = Handle(Geom_BSplineSurface)::DownCast(source->Copy());
  const int rows = source->NbUPoles(), columns = source->NbVPoles();
  // An order n holds n + 1 rows. With 10 rows and orders 1 and 0, i runs from 2 to 8: rows 0, 1
  // and 9 stay. Order -1 holds none, and orders that leave no row between them move nothing.
  for (int i = _orders[0] + 1; i < rows - 1 - _orders[1]; ++i)
    for (int j = _orders[2] + 1; j < columns - 1 - _orders[3]; ++j)
      moved->SetPole(i + 1, j + 1, source->Pole(i + 1, j + 1).Translated(VEXToKernel(_displacements(i, j))));
  _surface->Set(VEXKernelRef(moved.get()));
  return 0;
}

VEXSurVertexG2Modification* CreateSurVertexG2Modification(VEXGeoFactory*, VEXSoftwareConfiguration* configuration,
                                                          VEXNurbsSurface* surface, int firstColumn, int lastColumn,
                                                          int firstRow, int lastRow,
                                                          const VEXMathGridOfVectors& displacements) {
  // The orders change places here: the caller gives columns first, the constructor expects rows
  // first.
  return new VEXSurVertexG2Modification(configuration, surface, {firstRow, lastRow, firstColumn, lastColumn},
                                        displacements);
}
