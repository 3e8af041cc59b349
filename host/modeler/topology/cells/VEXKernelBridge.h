#pragma once

#include <BRepTools_History.hxx>
#include <TopoDS_Shape.hxx>

#include "VEXBody.h"
#include "VEXKernel.h"

// The bridge between cells and the kernel's shapes, for the operators of the modeler. Each cell carries one shape,
// forward and without location; what an algorithm leaves alone keeps its shape, hence its cell.

TopoDS_Shape VEXShapeOf(const VEXKernelRef& shape, TopAbs_ShapeEnum kind); // as it stands
TopoDS_Shape VEXShape(const VEXCell*); // forward; it follows geometry that was written in place
TopoDS_Shape VEXShape(const VEXDomain*);
TopoDS_Shape VEXShape(const VEXBody*); // VEXError when the body cannot be built

short VEXSenseOf(const VEXCell*); // against the geometry that its forward shape has

/// The cell that stands for a shape; unknown ones get a new cell. Not held: use it or hold it.
VEXCell_var VEXCellOf(VEXGeoFactory*, const TopoDS_Shape&);
VEXCell* VEXKnownCell(VEXGeoFactory*, const TopoDS_Shape&); // null for an unknown one
/// The domains of a result, one for each connected part, in the order in which its pieces are met.
std::vector<VEXDomain_var> VEXDomainsOf(VEXGeoFactory*, const TopoDS_Shape&);
/// A new body of these domains, held; null for an empty shape.
VEXBody* VEXBodyOf(VEXGeoFactory*, const TopoDS_Shape&);

/// Puts what an algorithm did to the cells of its inputs into a journal.
void VEXReportHistory(VEXHDKJournalList*, VEXGeoFactory*, const std::vector<const VEXBody*>& inputs,
                      const VEXBody* result, const Handle(BRepTools_History) &);
