#pragma once

#include <TopoDS_Shape.hxx>

/// Opens the closed splines of a shape, in place, where its edges and faces begin: those that run over the start of
/// such a spline keep their place on it. The shape must be new, and without locations.
void VEXOpenClosedSplines(const TopoDS_Shape&);
