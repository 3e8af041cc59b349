#pragma once

#include <Geom_RectangularTrimmedSurface.hxx>

/// A surface without the limits that the kernel keeps as a surface of its own.
inline Handle(Geom_Surface) VEXBasisOf(Handle(Geom_Surface) surface) {
  while (const auto part = Handle(Geom_RectangularTrimmedSurface)::DownCast(surface))
    surface = part->BasisSurface();
  return surface;
}
