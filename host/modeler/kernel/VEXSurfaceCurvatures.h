#pragma once

#include <Geom_Surface.hxx>

#include "VEXMathPoint.h"

/// How a surface bends at many places, given as pairs (u, v): its least and greatest curvature about the normal. Where
/// there is no normal, as at a pole, that is null and the curvatures are 0; a place that single precision moved off the
/// pole counts as the pole. Splines are evaluated row by row, so places on common parameter lines share most of the
/// work.
void VEXEvalCurvatures(const Handle(Geom_Surface) &, int number, const float* uv, double* least, double* greatest,
                       VEXMathVector* normals);
