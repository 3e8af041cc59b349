/*
 * Makes a lengthened copy of a NURBS surface. The constructor checks the side, which Run splits
 * into a direction and an end before extending the kernel spline and giving the result to the
 * factory.
 */
#include "VEXFrFExtrapolNurbsSur.h"

#include "VEXKernel.h"
#include "VEXLengthExtension.h"

VEXFrFExtrapolNurbsSur::VEXFrFExtrapolNurbsSur(VEXGeoFactory* factory, VEXNurbsSurface* surface, VEXSurfaceSide side,
                                               double length)
    : _factory(factory ? factory : surface->GetHome()), _surface(surface), _side(side), _length(length) {
  if (side < 1 || side > 4)
    throw VEXError("A surface has no such border");
}

int VEXFrFExtrapolNurbsSur::Run() {
  _result = nullptr;
  auto spline = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(_surface));
  for (const bool atHigh : {false, true})
    if (_both || atHigh == (_side % 2 == 0))
      spline = VEXLengthen(spline, _side <= 2, atHigh, _length, _factory->GetResolution());
  _result = static_cast<VEXNurbsSurface*>(_factory->Hold<VEXSurface>(VEXWrap(_factory, Handle(Geom_Surface)(spline))));
  return 0;
}

VEXFrFExtrapolNurbsSur* VEXCreateFrFExtrapolNurbsSur(VEXGeoFactory* factory, VEXNurbsSurface* surface,
                                                     const VEXSurParam&, VEXSurfaceSide side, double length) {
  return new VEXFrFExtrapolNurbsSur(factory, surface, side, length);
}
