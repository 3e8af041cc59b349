#pragma once

#include <Adaptor3d_Surface.hxx>
#include <Bnd_Box.hxx>

/// Adds the farthest places of a surface to a box. False where the kernel does that well: it looks at tori, and at what
/// is turned or extruded, in a few places only.
bool VEXAddExtremes(const Adaptor3d_Surface&, Bnd_Box&);
