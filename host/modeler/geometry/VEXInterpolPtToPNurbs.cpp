#include "VEXInterpolPtToPNurbs.h"

#include <GeomAPI.hxx>
#include <gp_Pln.hxx>

#include "VEXInterpolation.h"
#include "VEXKernel.h"
#include "VEXPointSets.h"

namespace {

Handle(Geom_BSplineCurve) CurveThrough(const VEXPointRow& row) {
  if (!row.HasLength())
    return {};
  std::vector<gp_Pnt> points;
  for (int i = 0; i < row.CountPoints(); ++i) {
    const std::vector<double> point = row.GetPoint(i);
    points.emplace_back(point[0], point[1], point[2]);
  }
  return VEXInterpolate(points, VEXSpreadParameters(row));
}

} // namespace

VEXInterpolPtToNurbsCrv::VEXInterpolPtToNurbsCrv(VEXGeoFactory* factory, const VEXMathSetOfPointsND* points, int x,
                                                 int y, int z)
    : _factory(factory), _row(VEXRowOf(*points, {x, y, z})) {}

void VEXInterpolPtToNurbsCrv::SetPoints(const VEXMathSetOfPointsND* points, int x, int y, int z) {
  _row = VEXRowOf(*points, {x, y, z});
}

int VEXInterpolPtToNurbsCrv::Run() {
  _result = nullptr;
  if (const Handle(Geom_BSplineCurve) curve = CurveThrough(_row); !curve.IsNull())
    _result = static_cast<VEXNurbsCurve*>(_factory->Hold<VEXCurve>(VEXWrap(_factory, Handle(Geom_Curve)(curve))));
  return 0;
}

VEXInterpolPtToPNurbs::VEXInterpolPtToPNurbs(VEXGeoFactory* factory, const VEXMathSetOfPointsND* points, int u, int v,
                                             int, VEXSurface* surface)
    : _factory(factory ? factory : surface->GetHome()), _row(VEXRowOf(*points, {u, v, -1})), _surface(surface) {}

void VEXInterpolPtToPNurbs::SetPoints(const VEXMathSetOfPointsND* points, int u, int v, int, VEXSurface* surface) {
  _row = VEXRowOf(*points, {u, v, -1});
  _surface = surface;
}

int VEXInterpolPtToPNurbs::Run() {
  _result = nullptr;
  if (const Handle(Geom_BSplineCurve) curve = CurveThrough(VEXRowOn(*_surface, _row)); !curve.IsNull())
    _result = static_cast<VEXPNurbs*>(_factory->Hold<VEXPCurve>(
        VEXWrap(_factory, VEXGuard([&] { return GeomAPI::To2d(curve, gp_Pln()); }), _surface)));
  return 0;
}

VEXInterpolPtToNurbsCrv* VEXPGMCreateInterpolPtToNurbsCrv(VEXGeoFactory* factory, const VEXMathSetOfPointsND* points,
                                                          const int& x, const int& y, const int& z,
                                                          VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXInterpolPtToNurbsCrv>(factory, points, x, y, z), skill);
}
VEXInterpolPtToPNurbs* VEXPGMCreateInterpolPtToPNurbs(VEXGeoFactory* factory, const VEXMathSetOfPointsND* points,
                                                      const int& u, const int& v, const int& w, VEXSurface* surface,
                                                      VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXInterpolPtToPNurbs>(factory, points, u, v, w, surface), skill);
}
