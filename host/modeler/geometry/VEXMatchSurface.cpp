/*
 * Bends a NURBS surface so that one whole side of it meets a target. The surface is kept as a
 * copy, and GetSetting hands out another copy turned so that the matched side lies at the first U
 * knot and runs along V; the code up to the match counts on that position. Follow pairs the
 * parameters of the border with those of a target curve and picks the target in space or on a
 * surface. Run matches, turns the result back and sets it on the surface, always from the kept
 * copy, until AcceptResult makes the present shape the new start.
 */
#include "VEXMatchSurface.h"

#include <Geom2dAdaptor_Curve.hxx>

#include "VEXBorderSolution.h"
#include "VEXBorderTargets.h"
#include "VEXKernel.h"
#include "VEXPartTolerance.h"
#include "VEXRingAlignment.h"
#include "VEXSurfaceSide.h"

namespace {

// The cast is not checked, so the reference must hold a B-spline surface.
const Geom_BSplineSurface& MatchedSpline(const VEXKernelRef& kernel) {
  return static_cast<const Geom_BSplineSurface&>(*kernel.Get());
}

Handle(Geom_BSplineSurface) Copy(const VEXKernelRef& kernel) {
  return Handle(Geom_BSplineSurface)::DownCast(MatchedSpline(kernel).Copy());
}

/// A surface as it is now, whatever becomes of it.
struct PresentShape {
  VEXKernelRef kernel;
};

VEXSide MatchedSide(const VEXPLine* border, const VEXSurface* surface) {
  VEXCrvLimits ends;
  border->GetLimits(ends);
  VEXSurParam from, to;
  border->EvalParam(ends.GetLow(), from);
  border->EvalParam(ends.GetHigh(), to);
  // The two ends of the border, as places in the surface's parameters, tell which side it is.
  const std::optional<VEXSurfaceSide> side = VEXSurfaceSide::Find(surface, from, to);
  if (!side || !side->isWhole)
    throw VEXError("Only a whole side of a surface can be matched");
  return *side;
}

/// A closed target begins where the start of the border faces it. False where one of them is open.
bool LayRingOnRing(const Geom_BSplineSurface& surface, const Adaptor3d_Curve& target, VEXBorderStretch& stretch) {
  const double round = stretch.targetHigh - stretch.targetLow;
  const auto getOwn = [&](double ratio) {
    return VEXFromKernel(surface.Value(surface.UKnot(1), stretch.low + (stretch.high - stretch.low) * ratio));
  };
  const auto getIts = [&](double ratio) { return VEXFromKernel(target.Value(stretch.targetLow + round * ratio)); };
  constexpr double near = 1e-6;
  // Both have to be closed. A false leaves the stretch as it was, and the caller decides on the
  // sense.
  if (getOwn(0).DistanceTo(getOwn(1)) > near || getIts(0).DistanceTo(getIts(1)) > near)
    return false;
  constexpr int n = 64;
  std::vector<VEXMathPoint> own, its;
  // The end of the round is left out, as it is the same place as the start.
  for (int i = 0; i < n; ++i) {
    own.push_back(getOwn(static_cast<double>(i) / n));
    its.push_back(getIts(static_cast<double>(i) / n));
  }
  const auto [start, isTurned] = VEXAlignRings(own, its);
  // The start is a share of the round, so 0.995 is as near to the seam as 0.005. Both lie below
  // half a sample step, 0.5 / 64 or about 0.0078.
  if (std::min(start, 1 - start) > 0.5 / n) { // seams that nearly face each other meet
    // The true range is noted before the shift, because the shifted one leaves it. A range of 0 to
    // 10 with start 0.3 becomes 3 to 13, or 3 to -7 when turned.
    stretch.ringLow = stretch.targetLow, stretch.ringHigh = stretch.targetHigh;
    stretch.targetLow += start * round;
    stretch.targetHigh = stretch.targetLow + (isTurned ? -round : round);
  } else if (isTurned) {
    std::swap(stretch.targetLow, stretch.targetHigh);
  }
  return true;
}

/// In real bodies a side that should be a point may have a little length, within which the surface turns. Here it is
/// one.
Handle(Adaptor3d_Surface) AdaptTarget(const VEXSurface* target) {
  const Handle(Adaptor3d_Surface) whole = VEXAdaptor(target);
  if (whole->GetType() != GeomAbs_BSplineSurface)
    return whole;
  const Handle(Geom_BSplineSurface) spline = whole->BSpline();
  Handle(Geom_BSplineSurface) pointed;
  for (const bool isAlongU : {false, true})
    for (const bool isHigh : {false, true}) {
      const int count = isAlongU ? spline->NbUPoles() : spline->NbVPoles();
      // Poles that run along U belong to the first or last V row, and the other way round.
      const int side = !isHigh ? 1 : isAlongU ? spline->NbVPoles() : spline->NbUPoles();
      const auto pole = [&](int i) { return isAlongU ? spline->Pole(i, side) : spline->Pole(side, i); };
      double length = 0;
      for (int i = 2; i <= count && length <= VEXToleranceOf(target).GetResolution(); ++i)
        length = std::max(length, pole(i).Distance(pole(1)));
      // A length of 0 is a point already, and one above the resolution is a real side. Only what
      // lies between is drawn together.
      if (length == 0 || length > VEXToleranceOf(target).GetResolution())
        continue;
      // Copied at the first such side, so the target itself keeps its poles. Later sides go into
      // the same copy.
      if (!pointed)
        pointed = Handle(Geom_BSplineSurface)::DownCast(spline->Copy());
      for (int i = 1; i <= count; ++i)
        isAlongU ? pointed->SetPole(i, side, pole(1)) : pointed->SetPole(side, i, pole(1));
    }
  return pointed ? new GeomAdaptor_Surface(pointed) : whole;
}

/// Knots that were reversed twice are back to the last digit.
VEXKernelRef WithKnotsOf(const Handle(Geom_BSplineSurface) & matched, const VEXKernelRef& source) {
  // The knots come by value, so the loops change only this copy. A knot is put back only within
  // 1e-12 of the whole range, so knots that the match added elsewhere stay.
  const auto restored = [](TColStd_Array1OfReal knots, const TColStd_Array1OfReal& old) {
    const double near = 1e-12 * (old.Last() - old.First());
    for (double& knot : knots)
      for (const double one : old)
        if (std::abs(knot - one) <= near)
          knot = one;
    return knots;
  };
  return VEXGuard([&] {
    matched->SetUKnots(restored(matched->UKnots(), MatchedSpline(source).UKnots()));
    matched->SetVKnots(restored(matched->VKnots(), MatchedSpline(source).VKnots()));
    return VEXKernelRef(matched.get());
  });
}

} // namespace

/// The kept surface, turned, with the degrees and knots that a match takes.
struct VEXMatchSurface::Prepared {
  Handle(Geom_BSplineSurface) surface;
  VEXBorderMatch match;
};

// It has to follow the definition of Prepared, which is destroyed with the object.
VEXMatchSurface::~VEXMatchSurface() = default;

VEXMatchSurface::VEXMatchSurface(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXPLine* border)
    : VEXGeoOperator(configuration), _factory(factory ? factory : border->GetHome()), _border(border),
      _surface(dynamic_cast<VEXNurbsSurface*>(border->GetSurface())) {
  // The cast gives null for a border on any other kind of surface.
  if (!_surface)
    throw VEXError("Only a NURBS surface can be matched");
  AcceptResult();
}

void VEXMatchSurface::AcceptResult() {
  const auto copy = [&] {
    return std::make_shared<PresentShape>(PresentShape{VEXKernelRef(Copy(_surface->GetKernel()).get())});
  };
  _source = _surface->Derive<PresentShape>(copy).kernel; // several matches of the surface share it
  // What was prepared came from the former source and would bring the old shape back.
  _prepared.reset();
}

void VEXMatchSurface::SetAngleLaw(int startFlag, int endFlag, VEXLaw* law) {
  _angleFlags[0] = startFlag;
  _angleFlags[1] = endFlag;
  _angle = law;
}

void VEXMatchSurface::SetPlanarConstraint(int type, const VEXMathDirection* direction) {
  // A direction is needed for the planes. Without one the constraint is off, and the direction
  // given last is left alone.
  _planar = type == 2 && direction;
  if (direction)
    _planarDirection = *direction;
}

VEXBorderSetting VEXMatchSurface::GetSetting() const {
  VEXBorderSetting setting;
  // The prepared surface fits only a match with equal demands; after a change of order, degree or
  // the like the work starts again from the source.
  if (_prepared && _prepared->match == GetMatch()) {
    setting.surface = _prepared->surface;
  } else {
    setting.surface = Copy(_source);
    VEXTurnToStart(setting.surface, MatchedSide(_border, _surface));
  }
  if (_ratio)
    setting.leave.stretch = [law = _ratio, end = _ratioEnd](double t) {
      // End 1 squares t and so holds the law back at the start, end 2 does so at the other side:
      // for t = 0.5 they ask the law at 0.25 and 0.75.
      return law->Eval(end == 1 ? t * t : end == 2 ? 1 - (1 - t) * (1 - t) : t);
    };
  if (_angle) {
    // Only the two end values of the law count, with a straight line between them. A flag of 1
    // makes the angle 0 at its end: with a start flag and an end value of 30 the middle gets 15.
    const double start = _angleFlags[0] == 1 ? 0 : _angle->Eval(0), end = _angleFlags[1] == 1 ? 0 : _angle->Eval(1);
    setting.leave.turn = [start, end](double t) { return start + t * (end - start); };
  }
  if (_planar)
    setting.leave.planes = gp_Dir(VEXToKernel(_planarDirection));
  setting.leave.keepsDirection = _keepsDirection;
  setting.leave.inverted = _inverted;
  setting.sense = _sense;
  return setting;
}

VEXBorderMatch VEXMatchSurface::GetMatch() const {
  const double curvature = _factory->GetResolution(2);
  const double angle = _factory->GetResolution(1) / (_order > 1 ? 2 : 1); // where both bend alike, a smaller one shows
  constexpr double fewArcs = 100; // nobody sees such a jump, and every arc that less would take is one more to edit
  const std::array<double, 4> allowed = {_factory->GetResolution(0), angle, fewArcs * curvature, curvature};
  return {_order, allowed, _opposite, _diffusion != 0, _degree, _arcs};
}

int VEXMatchSurface::Run() {
  VEXBorderSetting setting = GetSetting();
  const VEXBorderMatch match = GetMatch();
  VEXBorderMatch now = match;
  // The same handle means that GetSetting reused the prepared surface.
  if (_prepared && _prepared->surface == setting.surface)
    now.degree = 0; // it has the one that this takes
  const Handle(Geom_BSplineSurface) matched = VEXMatchBorder(setting.surface, *MakeTarget(setting), now);
  // Kept together with the full demands and not with the changed copy in now, else the next
  // comparison would fail.
  _prepared.reset(new Prepared{setting.surface, match});
  // The surface still has its old shape here, so its border names the side to turn back to.
  // Setting the result first would ask the changed surface instead.
  VEXGuard([&] { VEXTurnBack(matched, MatchedSide(_border, _surface)); });
  _surface->Set(WithKnotsOf(matched, _source));
  return 0;
}

// Expects at least one match, and all of them on the same surface, as the source and the result
// are those of the first. Each match accepts the present shape before its target is made, so they
// start from the same state, and the surface is set once at the end.
void VEXMatchSurface::RunTogether(const std::vector<VEXMatchSurface*>& matches) {
  std::vector<VEXMatchedBorder> borders;
  // The borders hold bare pointers to these, so the targets must live until the common match is
  // done.
  std::vector<std::unique_ptr<VEXBorderTarget>> targets;
  for (VEXMatchSurface* match : matches)
    VEXAtBorder(borders.size(), [&] {
      match->AcceptResult();
      targets.push_back(match->MakeTarget(match->GetSetting()));
      borders.push_back({MatchedSide(match->_border, match->_surface), targets.back().get(), match->GetMatch()});
    });
  const VEXMatchSurface& first = *matches.front();
  first._surface->Set(WithKnotsOf(VEXMatchBorders(Copy(first._source), borders), first._source));
}

void VEXMatchSurface::GetReferenceDirections(VEXMathDirection directions[2], double lengths[2]) const {
  VEXBorderSetting setting = GetSetting();
  // The angle law is left out, so the directions are those from which its angles are counted.
  setting.leave.turn = [](double) { return 0.0; };
  const std::unique_ptr<VEXBorderTarget> target = MakeTarget(setting);
  VEXGuard([&] {
    const double ends[] = {setting.surface->VKnot(1), setting.surface->VKnot(setting.surface->NbVKnots())};
    for (int i = 0; i < 2; ++i) {
      const VEXBorderJet own = VEXReadBorder(*setting.surface, ends[i], 1);
      // A target that gives position only has no direction across the border, so the surface's own
      // is taken.
      const gp_Vec cross = target->GetHighestOrder() > 0 ? target->GetAcross(ends[i], own)[1] : own.across[1];
      directions[i] = VEXMathDirection(VEXFromKernel(cross));
      lengths[i] = cross.Magnitude();
    }
  });
}

std::unique_ptr<VEXBorderTarget> VEXMatchSurface::Follow(const VEXCurve* curve, const VEXCrvLimits& limits,
                                                         const VEXBorderSetting& setting) {
  return VEXGuard([&] {
    const Geom_BSplineSurface& surface = *setting.surface;
    const Handle(Adaptor3d_Curve) inSpace = VEXAdaptor(curve, limits);
    VEXBorderStretch stretch{surface.VKnot(1), surface.VKnot(surface.NbVKnots()), inSpace->FirstParameter(),
                             inSpace->LastParameter()};
    // The curve is taken in the sense that leads along the border.
    constexpr int last = 4;
    // Five places along both curves are enough to compare the two senses.
    gp_Pnt own[last + 1], its[last + 1];
    for (int i = 0; i <= last; ++i) {
      const double ratio = static_cast<double>(i) / last;
      own[i] = surface.Value(surface.UKnot(1), stretch.low + ratio * (stretch.high - stretch.low));
      its[i] = inSpace->Value(stretch.targetLow + ratio * (stretch.targetHigh - stretch.targetLow));
    }
    double along = 0, against = 0;
    for (int i = 0; i <= last; ++i) {
      along += own[i].Distance(its[i]);
      against += own[i].Distance(its[last - i]);
    }
    // A sense of 0 takes the one with the smaller sum of distances. Otherwise the sign decides,
    // and below 0 means against.
    const bool isAgainst = setting.sense == 0 ? against < along : setting.sense < 0;
    // The rings are tried first because closed curves get their start and sense from the
    // alignment; isAgainst then has no say. Swapping the ends makes the target run backwards.
    if (!LayRingOnRing(surface, *inSpace, stretch) && isAgainst)
      std::swap(stretch.targetLow, stretch.targetHigh);
    // A curve that lies on a surface can pass on more than its position, so its surface goes into
    // the target too.
    const auto* on = dynamic_cast<const VEXPCurve*>(const_cast<VEXCurve*>(curve)->GetReferenceCurve());
    if (!on)
      return VEXTargetInSpace(inSpace, stretch);
    // Cut to the same range as the curve in space, so that one stretch serves both.
    const Handle(Geom2dAdaptor_Curve) inParameters =
        new Geom2dAdaptor_Curve(VEXKernelCurve2d(on), inSpace->FirstParameter(), inSpace->LastParameter());
    return VEXTargetOnSurface(inParameters, AdaptTarget(on->GetSurface()), stretch, setting);
  });
}
