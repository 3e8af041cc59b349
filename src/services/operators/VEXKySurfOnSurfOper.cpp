/*
 * Cuts the piece between two parameters out of a NURBS surface by splitting its bipar form and
 * makes a new surface of it.
 */
#include "VEXKySurfOnSurfOper.h"

#include <algorithm>

#include "VEXFrFNurbsBipar.h"

// The corners may come in any order: (5, 1) and (2, 4) give u from 2 to 5 and v from 1 to 4.
VEXKySurfOnSurfOper::VEXKySurfOnSurfOper(VEXSurParam p, VEXSurParam q, VEXGeoFactory* factory, VEXSurface* surface)
    : _u{std::min(p.GetU(), q.GetU()), std::max(p.GetU(), q.GetU())}, _v{std::min(p.GetV(), q.GetV()),
                                                                         std::max(p.GetV(), q.GetV())},
      _factory(factory), _surface(surface) {}

void VEXKySurfOnSurfOper::Run() {
  // Any other kind of surface leaves the result null.
  auto* nurbs = dynamic_cast<VEXNurbsSurface*>(_surface);
  if (!nurbs)
    return;
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXFrFNurbsBipar form(configuration, nurbs);
  form.ActiveSplit(_u, _v);
  _result = form.ConvertToNurbsSurface(_factory, 0);
}
