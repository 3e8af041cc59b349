#pragma once

#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <TopoDS_Shape.hxx>

/// Opens the closed splines of a shape, in place, where its edges and faces begin: those that run over the start of
/// such a spline keep their place on it. The shape must be new, and without locations.
void VEXOpenClosedSplines(const TopoDS_Shape&);

/// Whether it is a spline that ends where it begins, though the kernel doesn't count on round it.
bool VEXEndsAtStart(const Standard_Transient* curve);

/// For a part that runs over the end of such a spline: the same one from where the part begins. Else the curve itself.
Handle(Geom_Curve) VEXRunOn(const Handle(Geom_Curve) &, double low, double high);
Handle(Geom2d_Curve) VEXRunOn(const Handle(Geom2d_Curve) &, double low, double high);
