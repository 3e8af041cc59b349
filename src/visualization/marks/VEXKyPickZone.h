#pragma once

#include <span>

#include "VEXMathPoint.h"

class VEXRender;

/// Lets a flat zone be hit that nobody sees: a fan of triangles about its first corner, of ten corners at most.
void VEXKyDrawPickZone(VEXRender&, std::span<const VEXMathPointf> corners, const VEXMathVectorf& normal);
