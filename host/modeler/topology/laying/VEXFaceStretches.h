#pragma once

#include <Geom2d_Curve.hxx>

#include <vector>

#include "VEXBody.h"

// Curves in the parameters of a face, against its borders.

/// The curve of an edge in the parameters of a surface: its own there, else its projection.
Handle(Geom2d_Curve) VEXCurveInParameters(const VEXEdge*, const VEXSurface*);

/// Where a curve crosses the borders of a face, between these parameters; rising.
std::vector<double> VEXFindCrossings(const Handle(Geom2d_Curve) &, double low, double high, const VEXFace*);

/// The parts of a curve that lie in a face, borders included.
std::vector<std::pair<double, double>> VEXFindStretches(const Handle(Geom2d_Curve) &, double low, double high,
                                                        const VEXFace*);
