/*
 * Makes geometry and keeps track of what belongs to a part. Most creators check their input, build
 * a kernel object and pass it to Make, which constructs the wrapper, registers it under its kernel
 * object and holds it. Adopt only gives an object its home and, if there is one, its kernel entry;
 * Hold also makes it a member, with a reference of the factory's own. Remove ends the hold, but an
 * object still in use stays until its last use ends.
 */
#include "VEXGeoFactory.h"

#include <Geom2d_Circle.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "VEXEventScope.h"
#include "VEXFrFCompositeCurve.h"
#include "VEXFrFNurbsBipar.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXKernel.h"

VEXGeoFactory::VEXGeoFactory() : _home(std::make_shared<VEXGeometry::Home>(this)) {}

VEXGeoFactory::~VEXGeoFactory() {
  // The link is cut first: from here on GetHome gives null, so an object destroyed later does not
  // call Forget on a factory that is gone.
  _home->factory = nullptr;
  // With the mark cleared, DepartIfUnused returns at once, so an object that loses its last use
  // during the teardown does not have the factory's reference released twice.
  for (VEXGeometry* member : _members)
    member->_inside = false;
  const VEXEventScope drain; // what left before goes as well
  // The releases are queued, so no object is destroyed while this loop still walks the set.
  for (VEXGeometry* member : _members)
    VEXEventScope::AtEnd([member] { member->Release(); });
}

void VEXGeoFactory::Adopt(VEXGeometry* object, const void* kernel, const void* on) {
  object->_home = _home;
  if (!kernel)
    return;
  // An object has at most one key, so an earlier one goes before the new one is entered. If
  // another object stood for this kernel object, the new one takes its place in the lookup.
  Forget(object);
  _byKernel[{kernel, on}] = object;
  _keys[object] = {kernel, on};
}

VEXGeometry* VEXGeoFactory::FindByKernel(const void* kernel, const void* on) const {
  const auto found = _byKernel.find({kernel, on});
  return found == _byKernel.end() ? nullptr : found->second;
}

void VEXGeoFactory::Forget(VEXGeometry* object) {
  if (const auto key = _keys.find(object); key != _keys.end()) {
    // After A and then B are adopted for the same kernel object, the entry leads to B. Forgetting
    // A must then drop only A's own key, or B could no longer be found.
    if (const auto known = _byKernel.find(key->second); known != _byKernel.end() && known->second == object)
      _byKernel.erase(known); // else another object has taken the kernel's over
    _keys.erase(key);
  }
}

void VEXGeoFactory::HoldObject(VEXGeometry* object) {
  // Join does nothing without a home, so one is given first. An object that already has a home
  // keeps it and joins the members there.
  if (!object->GetHome())
    Adopt(object);
  object->_held = true;
  object->Join();
}

void VEXGeoFactory::Remove(VEXGeometry* object, int mode, VEXHDKJournalList* journal) {
  if (!object || object->GetContainer() != this)
    return;
  // Only the hold ends here. If something still uses the object it remains a member, and the last
  // RemoveUse lets it go.
  object->_held = false;
  object->DepartIfUnused(mode, journal);
}

namespace {

template <class Spline> VEXKernelRef CopyOf(const VEXKernelRef& form) {
  const auto spline = opencascade::handle<Spline>::DownCast(Handle(Standard_Transient)(form.Get()));
  // A form of a curve in space asked for as a curve on a surface, or the reverse, fails the cast
  // and ends here.
  if (spline.IsNull())
    throw VEXError("This NURBS form has another number of coordinates");
  return VEXKernelRef(spline->Copy().get());
}

} // namespace

template <class T, class... A> T* VEXGeoFactory::Make(A&&... arguments) {
  const auto made = VEXVar<T>::Take(new T(std::forward<A>(arguments)...));
  // Decided at compile time: types with a GetKernel are registered for FindByKernel, while others,
  // such as those without a kernel object, get just their home when they are held.
  if constexpr (requires { made->GetKernel(); }) {
    const void* on = nullptr;
    // Types that offer GetIsoType are registered with their surface as well, so one kernel curve
    // can stand for different objects on different surfaces.
    if constexpr (requires { made->GetIsoType(); })
      on = made->GetSurface();
    Adopt(made, made->GetKernel().Get(), on);
  }
  // Holding adds the factory's reference before made gives up its own, which is what keeps the
  // returned raw pointer good.
  return Hold<T>(made);
}

VEXCartesianPoint* VEXGeoFactory::CreatePoint(const VEXMathPoint& point) { return Make<VEXCartesianPoint>(point); }

VEXPointOnSurface* VEXGeoFactory::CreatePointOnSurface(VEXSurface* surface, const VEXSurParam& param) {
  return Make<VEXPointOnSurface>(surface, param);
}

namespace {

/// One for each member of an edge curve.
std::vector<VEXPoint_var> MakePointsOnMembers(VEXGeoFactory& home, const VEXEdgeCurve& edgeCurve,
                                              const VEXCrvParam& param) {
  std::vector<VEXPoint_var> points;
  for (VEXCurve* member = edgeCurve.GetNext(); member; member = edgeCurve.GetNext(member)) {
    VEXCrvParam on;
    edgeCurve.GetParamOn(member, param, on);
    points.push_back(VEXPoint_var::Take(new VEXPointOnCurve(member, on)));
    // The points get a home but are not held. They become members only once something calls AddUse
    // on them.
    home.Adopt(points.back());
  }
  return points;
}

} // namespace

// Builds the same point as CreatePointOnCurve does for an edge curve, but neither holds it nor
// makes it a member. The returned VEXVar owns it, so it goes with that reference unless something
// else takes one.
VEXVar<VEXPointOnEdgeCurve> VEXMakePointOutside(VEXGeoFactory& home, VEXEdgeCurve* curve, const VEXCrvParam& param) {
  const auto point = VEXVar<VEXPointOnEdgeCurve>::Take(
      new VEXPointOnEdgeCurve(curve, param, MakePointsOnMembers(home, *curve, param)));
  home.Adopt(point);
  return point;
}

VEXPointOnCurve* VEXGeoFactory::CreatePointOnCurve(VEXCurve* curve, const VEXCrvParam& param) {
  // An edge curve needs a point on each of its members too; any other curve, for which the cast
  // gives null, gets a plain point.
  const auto* edgeCurve = dynamic_cast<VEXEdgeCurve*>(curve);
  if (!edgeCurve)
    return Make<VEXPointOnCurve>(curve, param);
  return Make<VEXPointOnEdgeCurve>(curve, param, MakePointsOnMembers(*this, *edgeCurve, param));
}

VEXLine* VEXGeoFactory::CreateLine(const VEXMathPoint& origin, const VEXMathDirection& direction) {
  return Make<VEXLine>(VEXKernelRef(new Geom_Line(VEXToKernel(origin), VEXToKernel(direction))));
}

VEXLine* VEXGeoFactory::CreateLine(const VEXMathPoint& p, const VEXMathPoint& q) {
  // The limit grows with the scale: at scale 1, points 1e-10 apart are refused, and at scale 1000
  // so are points 1e-7 apart.
  if (p.DistanceTo(q) < 1e-9 * GetScaleFactor())
    throw VEXError("A line needs two different points");
  return CreateLine(p, VEXMathDirection(q - p));
}

VEXCurve* VEXGeoFactory::CreateCircle(const VEXMathPlane& plane, double radius) {
  // Written as a negation so that a NaN radius is refused too.
  if (!(radius > 0))
    throw VEXError("The radius of a circle must be above 0");
  const gp_Ax2 place(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal()),
                     VEXToKernel(plane.GetFirstDirection()));
  return Make<VEXCircle>(VEXKernelRef(new Geom_Circle(place, radius)));
}

VEXPlane* VEXGeoFactory::CreatePlane(const VEXMathPlane& plane) {
  const gp_Ax3 place(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal()),
                     VEXToKernel(plane.GetFirstDirection()));
  return Make<VEXPlane>(VEXKernelRef(new Geom_Plane(place)));
}

VEXPLine* VEXGeoFactory::CreatePLine(VEXSurface* surface, const VEXSurParam& p, const VEXSurParam& q) {
  const gp_Pnt2d from(p.GetU(), p.GetV()), to(q.GetU(), q.GetV());
  const double length = from.Distance(to);
  if (!(length > 1e-15))
    throw VEXError("A line on a surface needs two different points");
  // The kernel line is endless and its direction has unit length, so its parameter is the distance
  // from the first point. From (0, 0) to (3, 4) the limits become 0 and 5.
  VEXPLine* line = Make<VEXPLine>(VEXKernelRef(new Geom2d_Line(from, gp_Dir2d(gp_Vec2d(from, to)))), surface);
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(length)));
  return line;
}

VEXPCircle* VEXGeoFactory::CreatePCircle(VEXSurface* surface, const VEXSurParam& centre, double radius) {
  if (!(radius > 0))
    throw VEXError("The radius of a circle must be above 0");
  const gp_Ax2d place(gp_Pnt2d(centre.GetU(), centre.GetV()), gp_Dir2d(1, 0));
  return Make<VEXPCircle>(VEXKernelRef(new Geom2d_Circle(place, radius)), surface);
}

VEXRevolution* VEXGeoFactory::CreateRevolution(VEXCurve* profile, const VEXMathLine& axis, double angle) {
  if (!(std::abs(angle) > 0 && std::abs(angle) <= 2 * VEXPI * (1 + 1e-9)))
    throw VEXError("A profile turns by more than nothing and at most once round");
  Handle(Geom_Curve) curve = VEXKernelCurve(profile);
  if (!curve)
    throw VEXError("Only a curve in space can turn about an axis");
  VEXCrvLimits limits;
  profile->GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  return VEXGuard([&] {
    if (const auto spline = Handle(Geom_BSplineCurve)::DownCast(curve); !spline.IsNull() && spline->IsClosed()) {
      // SetPeriodic changes the spline it is called on, so it works on a copy and the profile
      // keeps its own.
      const Handle(Geom_BSplineCurve) ring = Handle(Geom_BSplineCurve)::DownCast(spline->Copy());
      ring->SetPeriodic();
      curve = ring;
    }
    // A negative angle becomes a positive turn about the opposite axis: -90 degrees about Z is 90
    // degrees about -Z. The trim below can then always run from 0 upwards.
    const gp_Ax1 about(VEXToKernel(axis.GetOrigin()),
                       VEXToKernel(angle < 0 ? -axis.GetDirection() : axis.GetDirection()));
    // A circle limited to 0 and 2 pi spans its period and is used as it is; limited to 0 and pi it
    // is trimmed to that half.
    const bool isWhole = curve->IsPeriodic() && high - low >= curve->Period() * (1 - 1e-9); // closed on its own
    const Handle(Geom_Surface) whole = new Geom_SurfaceOfRevolution(
        isWhole ? curve : Handle(Geom_Curve)(new Geom_TrimmedCurve(curve, low, high)), about);
    if (std::abs(angle) >= 2 * VEXPI * (1 - 1e-9))
      return Make<VEXRevolution>(VEXKernelRef(whole.get()));
    // The last argument chooses U, which is the angle of turn on a surface of revolution; V along
    // the profile stays whole.
    const Handle(Geom_Surface) part = new Geom_RectangularTrimmedSurface(whole, 0, std::abs(angle), true);
    return Make<VEXRevolution>(VEXKernelRef(part.get()));
  });
}

VEXNurbsCurve* VEXGeoFactory::CreateNurbsCurve(const VEXKnotVector& knots, int rational,
                                               const VEXMathSetOfPoints& points, const double* weights, int) {
  const std::vector<VEXMathPoint> poles(points.GetPointArray(), points.GetPointArray() + points.GetNumberOfPoints());
  // Weights count only when rational is not 0; otherwise they are ignored even if given.
  return Make<VEXNurbsCurve>(VEXKernelRef(VEXMakeKernelNurbs(knots, poles, rational ? weights : nullptr).get()));
}

VEXNurbsCurve* VEXGeoFactory::CreateNurbsCurve(const VEXNurbsCurve* like) {
  // The copy gives the new curve a kernel object of its own, so registering it does not take over
  // the entry of the original.
  VEXNurbsCurve* copy = Make<VEXNurbsCurve>(VEXKernelRef(VEXKernelCurve(like)->Copy().get()));
  copy->CopyMargins(*like);
  return copy;
}

VEXNurbsCurve* VEXGeoFactory::CreateNurbsCurve(const VEXFrFNurbsMultiForm* form) {
  return Make<VEXNurbsCurve>(CopyOf<Geom_BSplineCurve>(form->GetKernel()));
}

VEXPNurbs* VEXGeoFactory::CreatePNurbs(const VEXKnotVector& knots, int rational, const double* uv,
                                       const double* weights, VEXSurface* surface, int) {
  return Make<VEXPNurbs>(VEXKernelRef(VEXMakeKernelNurbs2d(knots, uv, rational ? weights : nullptr).get()), surface);
}

VEXPNurbs* VEXGeoFactory::CreatePNurbs(const VEXPNurbs* like) {
  VEXPNurbs* copy = Make<VEXPNurbs>(VEXKernelRef(VEXKernelCurve2d(like)->Copy().get()), like->GetSurface());
  copy->CopyMargins(*like);
  return copy;
}

VEXPNurbs* VEXGeoFactory::CreatePNurbs(const VEXFrFNurbsMultiForm* form, VEXSurface* surface) {
  return Make<VEXPNurbs>(CopyOf<Geom2d_BSplineCurve>(form->GetKernel()), surface);
}

VEXNurbsSurface* VEXGeoFactory::CreateNurbsSurface(const VEXKnotVector& u, const VEXKnotVector& v, int rational,
                                                   const VEXMathGridOfPoints& points, const double* weights, int) {
  return Make<VEXNurbsSurface>(VEXKernelRef(VEXMakeKernelNurbs(u, v, points, rational ? weights : nullptr).get()));
}

VEXNurbsSurface* VEXGeoFactory::CreateNurbsSurface(const VEXNurbsSurface* like) {
  VEXNurbsSurface* copy = Make<VEXNurbsSurface>(VEXKernelRef(VEXKernelSurface(like)->Copy().get()));
  copy->CopyMargins(*like);
  return copy;
}

VEXNurbsSurface* VEXGeoFactory::CreateNurbsSurface(const VEXFrFNurbsBipar* form) {
  // The form already copies its spline and holds the result in the factory it is given, so Make is
  // not needed here.
  return form->ConvertToNurbsSurface(this);
}

VEXLaw* VEXGeoFactory::CreateLaw(double t0, double v0, double t1, double v1) { return Make<VEXLaw>(t0, v0, t1, v1); }
VEXLaw* VEXGeoFactory::CreateLaw(double start, double value, double end) { return CreateLaw(start, value, end, value); }

VEXFrFCompositeCurve* VEXGeoFactory::CreateCompositeCurve(VEXCurve* curve, const VEXCrvLimits& limits) {
  return Make<VEXFrFCompositeCurve>(curve, limits);
}
