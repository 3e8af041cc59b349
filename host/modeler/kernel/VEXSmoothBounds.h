#pragma once

#include <Adaptor3d_Curve.hxx>

#include <vector>

/// The parameters that part a stretch of a curve into smooth arcs, rising; both ends of the stretch included.
std::vector<double> VEXSmoothBounds(const Adaptor3d_Curve&, double low, double high, GeomAbs_Shape = GeomAbs_CN);
