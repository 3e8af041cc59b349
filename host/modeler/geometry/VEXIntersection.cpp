/*
 * Finds the points where a curve meets another curve or a surface and keeps them as places with
 * their parameters on both partners. Run chooses the search by whether there is a surface, and
 * both searches hand their finds to Add, which drops repeats. The places are then sorted along the
 * first curve. Changing limits or tolerance only marks the result as stale; the next query runs
 * the search again.
 */
#include "VEXIntersection.h"

#include "VEXCurveMeeting.h"
#include "VEXPierce.h"
#include "VEXSearch.h"
#include "VEXSurfaceContact.h"

// The tolerance is read through _factory, which works because _factory is declared, and so
// initialised, before it. Limits start as those of the curves themselves; a missing second curve
// is skipped.
VEXIntersection::VEXIntersection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                 VEXCurve* other, VEXSurface* surface)
    : VEXGeoOperator(configuration), _factory(factory ? factory : curve->GetHome()), _curves{curve, other},
      _surface(surface), _tolerance(_factory->GetResolution()) {
  for (int i = 0; i < 2; ++i)
    if (_curves[i])
      _curves[i]->GetLimits(_limits[i]);
}

void VEXIntersection::SetLimits(int curve, const VEXCrvLimits& limits) {
  // Only 2 selects the second curve; any other number sets the limits of the first.
  _limits[curve == 2] = limits;
  _ran = false;
}

void VEXIntersection::Add(const Place& place) {
  // The first find wins and keeps its parameters. A closed curve touched at its seam therefore
  // gives one place, though two parameters lead there.
  const bool known = std::any_of(_places.begin(), _places.end(),
                                 [&](const Place& other) { return other.point.DistanceTo(place.point) <= _tolerance; });
  if (!known)
    _places.push_back(place);
}

void VEXIntersection::MeetCurve() {
  const VEXCurvePart first = VEXPartOf(_curves[0], _limits[0]), second = VEXPartOf(_curves[1], _limits[1]);
  for (const VEXApproach& meeting : VEXFindMeetings(first, second, _tolerance))
    Add({meeting.point[0], meeting.t[0], meeting.t[1], 0, 0});
}

void VEXIntersection::MeetSurface() {
  const VEXNearestOnCurve::Range within = VEXRange(_limits[0]);
  // A straight line has a search of its own; other curves go through the general search for
  // contacts, which takes the tolerance.
  if (const auto* line = dynamic_cast<VEXLine*>(_curves[0]->GetReferenceCurve())) {
    for (const VEXPiercing& hit : VEXFindPiercings(_surface, line->GetMathLine(), within.low, within.high))
      Add({hit.point, hit.t, 0, hit.u, hit.v});
  } else {
    for (const VEXContact& contact :
         VEXFindContacts(VEXPartOf(_curves[0], _limits[0]), VEXSearch(_surface), _tolerance))
      Add({contact.foot.point, contact.t, 0, contact.foot.u, contact.foot.v});
  }
  // The ends are tried separately by their distance from the surface. Unlimited ends have no point
  // to evaluate and are skipped, and ends found above are dropped by Add.
  for (const double t : {within.low, within.high}) // ends that touch
    if (std::abs(t) < _factory->GetInfinite())
      if (const auto foot = VEXSearch(_surface).Find(_curves[0]->EvalPoint({t, 0, 0})); foot.distance <= _tolerance)
        Add({foot.point, t, 0, foot.u, foot.v});
}

int VEXIntersection::Run() {
  _places.clear();
  _ran = true;
  VEXGuard([&] { _surface ? MeetSurface() : MeetCurve(); });
  // Being stable, the sort leaves places with equal t1 in the order they were found.
  std::stable_sort(_places.begin(), _places.end(), [](const Place& a, const Place& b) { return a.t1 < b.t1; });
  return 0;
}

const VEXIntersection::Place& VEXIntersection::At(int i) {
  Need();
  if (i < 1 || i > static_cast<int>(_places.size()))
    throw VEXError("There is no such intersection point");
  // Ranks count from 1, so i = 1 reads element 0. The reference lasts only until the next run
  // refills the list.
  return _places[static_cast<std::size_t>(i - 1)];
}

int VEXIntersection::GetNumberOfPoints() { return Need(), static_cast<int>(_places.size()); }
// Asking for curve 2 needs an operator that was made with a second curve.
void VEXIntersection::GetParam(int i, int which, VEXCrvParam& param) {
  param = _curves[which == 2]->CreateParam(which == 2 ? At(i).t2 : At(i).t1);
}
void VEXIntersection::GetParam(int i, int, VEXSurParam& param) { param = _surface->CreateParam(At(i).u, At(i).v); }
VEXMathPoint VEXIntersection::GetMathPoint(int i) { return At(i).point; }
VEXPoint* VEXIntersection::GetPoint(int i) { return _factory->CreatePoint(At(i).point); }

VEXIntersection* VEXCreateIntersection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* a,
                                       VEXCurve* b, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXIntersection>(factory, configuration, a, b, nullptr), skill);
}
VEXIntersection* VEXCreateIntersection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                       VEXSurface* surface, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXIntersection>(factory, configuration, curve, nullptr, surface), skill);
}
VEXIntersection* CreateIntersection(VEXGeoFactory* factory, VEXCurve* curve, VEXSurface* surface, VEXSkillValue skill) {
  return VEXCreateIntersection(factory, nullptr, curve, surface, skill);
}
