/*
 * Lays interpolating B-splines through rows of points, in space or in the parameters of a surface.
 * A run turns the row into points and parameters, lets VEXInterpolate make the curve and has the
 * factory hold the wrapped result; a row without length leaves the result null. The curve in space
 * is also measured against the straight ways between its points and may give way to a second one
 * with other parameters. SetPoints only stores new input, so Run must follow before GetCurve
 * reflects it.
 */
#include "VEXInterpolPtToPNurbs.h"

#include <GeomAPI.hxx>
#include <gp_Pln.hxx>

#include "VEXInterpolation.h"
#include "VEXKernel.h"
#include "VEXPointSets.h"

namespace {

/// Where the points close: the way through the first one of a curve through its neighbours on either side.
gp_Vec FindWayRoundStart(const std::vector<gp_Pnt>& points, const std::vector<double>& at) {
  constexpr int neighbours = 8;
  const int round = static_cast<int>(points.size()) - 1;
  std::vector<gp_Pnt> near;
  std::vector<double> there;
  for (int i = -neighbours; i <= neighbours; ++i) {
    // Wraps i onto the points without the last, which repeats the first. With 5 points round is 4,
    // so i = -3 gives k = 1 and turns = -1: point 1, at its parameter less 1. This holds only for
    // parameters that span 1 from start to end.
    const int k = (i % round + round) % round, turns = (i - k) / round;
    near.push_back(points[static_cast<std::size_t>(k)]);
    there.push_back(at[static_cast<std::size_t>(k)] + turns);
  }
  return VEXInterpolate(near, there)->DN(0, 1);
}

/// With parameters that rise as a power of the distances.
Handle(Geom_BSplineCurve) CurveThrough(const VEXPointRow& row, double spread = 1) {
  if (!row.HasLength())
    return {};
  std::vector<gp_Pnt> points;
  for (int i = 0; i < row.CountPoints(); ++i) {
    const std::vector<double> point = row.GetPoint(i);
    points.emplace_back(point[0], point[1], point[2]);
  }
  const std::vector<double> at = VEXSpreadParameters(row, spread);
  std::vector<std::optional<gp_Vec>> tangents;
  if (points.size() > 3 && points.front().IsEqual(points.back(), 1e-9))
    if (const gp_Vec along = FindWayRoundStart(points, at); along.Magnitude() > 1e-9) {
      // The same tangent at both ends lets a closed curve pass its seam without a kink. Other rows
      // hand over an empty list, which sets no tangent.
      tangents.resize(points.size());
      tangents.front() = tangents.back() = along;
    }
  return VEXInterpolate(points, at, tangents);
}

/// How far a curve leaves the straight ways between its points.
struct Straying {
  double distance = 0, share = 0; // the greatest one, also as a share of the way there
};
Straying FindStraying(const Geom_BSplineCurve& curve, const VEXPointRow& row, double spread) {
  constexpr int places = 8;
  // The spread must be the one the curve was made with, or the samples would be compared with the
  // wrong way.
  const std::vector<double> at = VEXSpreadParameters(row, spread);
  Straying most;
  for (int i = 1; i < row.CountPoints(); ++i) {
    const std::vector<double> a = row.GetPoint(i - 1), b = row.GetPoint(i);
    const gp_Pnt from(a[0], a[1], a[2]);
    const gp_Vec way(from, gp_Pnt(b[0], b[1], b[2]));
    const auto k = static_cast<std::size_t>(i);
    // Takes the 7 inner eighths of a way. One without length is left out, since both the
    // projection and the share divide by it.
    for (int place = 1; place < places && way.Magnitude() > 1e-9; ++place) {
      const gp_Vec here(from, curve.Value(at[k - 1] + (at[k] - at[k - 1]) * place / places));
      // Clamping measures a sample beyond either end from that end. A sample 2 beside a way of
      // length 10 gives distance 2 and share 0.2.
      const double along = std::clamp(here * way / way.SquareMagnitude(), 0.0, 1.0);
      const double distance = (here - way * along).Magnitude();
      most = {std::max(most.distance, distance), std::max(most.share, distance / way.Magnitude())};
    }
  }
  return most;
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
  Handle(Geom_BSplineCurve) curve = CurveThrough(_row);
  if (curve.IsNull())
    return 0;
  // The second try replaces the first only if it more than halves the greatest distance: after 4
  // it must stay below 2. It cannot be null here, because the same row has already made a curve.
  if (const Straying first = FindStraying(*curve, _row, 1); first.share > 0.1) // where short and long ways meet
    if (const Handle(Geom_BSplineCurve) calmer = CurveThrough(_row, 0.5);
        FindStraying(*calmer, _row, 0.5).distance < first.distance / 2)
      curve = calmer;
  _result = static_cast<VEXNurbsCurve*>(_factory->Hold<VEXCurve>(VEXWrap(_factory, Handle(Geom_Curve)(curve))));
  return 0;
}

// The unnamed rank is ignored and -1 takes its place. Without a factory the surface must not be
// null, since its home is used instead.
VEXInterpolPtToPNurbs::VEXInterpolPtToPNurbs(VEXGeoFactory* factory, const VEXMathSetOfPointsND* points, int u, int v,
                                             int, VEXSurface* surface)
    : _factory(factory ? factory : surface->GetHome()), _row(VEXRowOf(*points, {u, v, -1})), _surface(surface) {}

void VEXInterpolPtToPNurbs::SetPoints(const VEXMathSetOfPointsND* points, int u, int v, int, VEXSurface* surface) {
  _row = VEXRowOf(*points, {u, v, -1});
  _surface = surface;
}

int VEXInterpolPtToPNurbs::Run() {
  _result = nullptr;
  // The default gp_Pln is the plane z = 0 with the usual axes, so x and y of the curve become u
  // and v unchanged.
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
