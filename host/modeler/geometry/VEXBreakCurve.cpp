/*
 * Splits a curve in two at a parameter that the constructor finds from the given point. Run reads
 * the curve's limits and makes a separate curve for each side that is long enough. Asking for the
 * results starts Run when it has not run yet; a later Run makes new parts from the limits of that
 * time.
 */
#include "VEXBreakCurve.h"

#include "VEXFrFNurbsMultiForm.h"
#include "VEXSearch.h"

namespace {

/// Where a point on a curve lies on the curve that is to be parted.
double FindPlace(VEXCurve* curve, const VEXPointOnCurve& point) {
  VEXCurve* on = point.GetCurve();
  // On the same reference curve the parameter holds as it is; a search could pick another place
  // where the curve crosses itself.
  if (on->GetReferenceCurve() == curve->GetReferenceCurve())
    return point.GetParam().GetParam();
  // An edge curve can translate its parameter to a curve it stands on. Only when that fails is the
  // nearest point searched.
  if (const auto* several = dynamic_cast<VEXEdgeCurve*>(on)) {
    VEXCrvParam param;
    if (several->GetParamOn(curve->GetReferenceCurve(), point.GetParam(), param))
      return param.GetParam();
  }
  return VEXSearch(curve).Find(point.GetMathPoint()).parameter;
}

VEXCurve_var PartOf(VEXGeoFactory* factory, VEXCurve* curve, double low, double high) {
  // A curve with knots is cut down to the range as a new NURBS curve; other kinds are copied whole
  // and get narrower limits.
  if (curve->GetKnotVector())
    return [&] {
      VEXFrFNurbsMultiForm form(nullptr, curve);
      form.Restrict(low, high);
      return form.ConvertToNurbsCurve(factory);
    }();
  VEXCurve_var part;
  // The copy keeps the new part independent of the kernel geometry of the old curve. A curve on a
  // surface stays one, in the parameters of the same surface.
  if (const auto* on = dynamic_cast<VEXPCurve*>(curve))
    part = VEXWrap(factory, Handle(Geom2d_Curve)::DownCast(VEXKernelCurve2d(on)->Copy()), on->GetSurface());
  else
    part = VEXWrap(factory, Handle(Geom_Curve)::DownCast(VEXKernelCurve(curve)->Copy()));
  part->SetLimits(VEXCrvLimits({low, 0, 0}, {high, 0, 0}));
  return factory->Hold<VEXCurve>(part);
}

} // namespace

VEXBreakCurve::VEXBreakCurve(VEXGeoFactory* factory, VEXCurve* curve, VEXPointOnCurve* point)
    : _factory(factory ? factory : curve->GetHome()), _curve(curve), _at(FindPlace(curve, *point)) {}

int VEXBreakCurve::Run() {
  _ran = true;
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  // A side shorter than this share of the range is left out, which is how a cut at an end gives
  // one result.
  const double near = 1e-9 * (high - low);
  VEXCurve* curve = _curve->GetReferenceCurve();
  // With limits 0 and 10, a place at 4 gives 0 to 4 and 4 to 10. A place at 12 is held to 10, so
  // side 1 is the whole curve and side 2 stays empty.
  _sides[0] = _at > low + near ? PartOf(_factory, curve, low, std::min(_at, high)) : VEXCurve_var();
  _sides[1] = _at < high - near ? PartOf(_factory, curve, std::max(_at, low), high) : VEXCurve_var();
  return 0;
}

int VEXBreakCurve::GetNumberOfResults() {
  if (!_ran)
    Run();
  return (_sides[0] ? 1 : 0) + (_sides[1] ? 1 : 0);
}

VEXCurve* VEXBreakCurve::GetCurve(int side) {
  // The count is asked first because it makes sure that Run has taken place.
  return GetNumberOfResults() > 0 && (side == 1 || side == 2) ? static_cast<VEXCurve*>(_sides[side - 1]) : nullptr;
}

VEXBreakCurve* VEXPGMCreateBreakCurve(VEXGeoFactory* factory, VEXCurve* curve, VEXPointOnCurve* point,
                                      VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXBreakCurve>(factory, curve, point), skill);
}
