#pragma once

#include <Bnd_Box.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>

#include "VEXKernelGuard.h"
#include "VEXMathBox.h"

/// Without the kernel's margin for tolerances.
inline VEXMathBox VEXFromKernel(Bnd_Box box, double margin = 0) {
  box.SetGap(margin);
  return {VEXFromKernel(box.CornerMin()), VEXFromKernel(box.CornerMax())};
}

/// How far a surface may reach beyond the box that the kernel finds for what it stands on.
inline double VEXOffsetOf(Handle(Geom_Surface) surface) {
  while (const auto part = Handle(Geom_RectangularTrimmedSurface)::DownCast(surface))
    surface = part->BasisSurface();
  const auto offset = Handle(Geom_OffsetSurface)::DownCast(surface);
  return offset ? std::abs(offset->Offset()) : 0;
}
