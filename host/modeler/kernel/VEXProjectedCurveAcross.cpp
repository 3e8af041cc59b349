/*
 * Drops the points of a curve perpendicularly onto a surface and leaves the stepping along the
 * curve to VEXFollowFeet, which works through the callbacks of a VEXFootFinder. Find searches
 * afresh at a parameter, while Follow goes on from a neighbouring foot and so keeps to its sheet.
 * Where Follow meets a foot that is the farthest, it notes the middle of the bend there. Those
 * middles are read once VEXFollowFeet is done, and may lead to a second run with the curve moved
 * slightly aside.
 */
#include "VEXProjectedCurve.h"

#include <algorithm>

#include "VEXFollowedFeet.h"
#include "VEXKernelGuard.h"

namespace {

using Answer = VEXNearestOnSurface::Answer;
using Limits = VEXNearestOnSurface::Limits;

/// The feet of a curve on a surface.
class Perpendiculars {
public:
  /// Beyond a rim a point has a foot on that within a reach.
  Perpendiculars(const Adaptor3d_Curve& curve, const VEXNearestOnSurface& onto, const Limits& limits, double tolerance,
                 double reach, const VEXMathVector& aside)
      : _curve(curve), _onto(onto), _limits(limits), _tolerance(tolerance), _reach(reach), _aside(aside),
        _closedU(IsClosed(true)), _closedV(IsClosed(false)) {}

  std::vector<VEXFoot> Find(double t, bool wantsAll) const;
  std::optional<VEXFoot> Follow(double t, const VEXFoot& next);
  bool IsNearest(const VEXFoot&) const;
  double GetSpeed(const VEXFoot& from, const VEXFoot& to) const;
  gp_Pnt Place(double u, double v) const { return _onto.GetSurface().Value(u, v); }
  /// How far the curve has to go aside to pass right through the middle of a bend that it nearly passes through.
  VEXMathVector GetWayToMiddle() const;

private:
  VEXMathPoint At(double t) const { return VEXFromKernel(_curve.Value(t)) + _aside; }
  bool IsClosed(bool alongU) const;
  void StayOnSide(Answer&, double Answer::*at, double from, double low, double high) const;
  void NoteMiddle(const VEXMathPoint&, const Answer&);

  const Adaptor3d_Curve& _curve;
  const VEXNearestOnSurface& _onto;
  const Limits& _limits;
  const double _tolerance, _reach;
  const VEXMathVector _aside;
  // Must stay declared below _onto and _limits: members are set up in the order of declaration,
  // and IsClosed reads both.
  const bool _closedU, _closedV;
  struct Middle {
    VEXMathPoint from;
    VEXMathVector way;
  };
  std::vector<Middle> _middles; // of bends, from places of the curve that lie next to them
};

std::vector<VEXFoot> Perpendiculars::Find(double t, bool wantsAll) const {
  std::vector<VEXFoot> feet;
  const VEXMathPoint point = At(t);
  // Without wantsAll the first foot that isn't a farthest one is taken, which relies on FindFeet
  // to give the nearest first.
  for (const Answer& answer : _onto.FindFeet(point, _reach, &_limits))
    if ((wantsAll || feet.empty()) && !_onto.IsFarthest(point, answer))
      feet.push_back({t, answer.u, answer.v, answer.distance});
  return feet;
}

// Gives nothing where the foot is lost or has become the farthest. It isn't const because the
// latter case adds to _middles.
std::optional<VEXFoot> Perpendiculars::Follow(double t, const VEXFoot& next) {
  const VEXMathPoint point = At(t);
  Answer answer = _onto.FindFrom(point, next.u, next.v, &_limits);
  if (!_onto.IsFoot(point, answer, _reach))
    return std::nullopt;
  if (_onto.IsFarthest(point, answer)) {
    NoteMiddle(point, answer);
    return std::nullopt;
  }
  if (_closedU)
    StayOnSide(answer, &Answer::u, next.u, _limits.uLow, _limits.uHigh);
  if (_closedV)
    StayOnSide(answer, &Answer::v, next.v, _limits.vLow, _limits.vHigh);
  return VEXFoot{t, answer.u, answer.v, answer.distance};
}

void Perpendiculars::NoteMiddle(const VEXMathPoint& point, const Answer& foot) {
  // A rise of -0.002 gives a factor of about -0.002: from 5.01 above the foot the way then goes
  // 0.01 back towards it.
  const double rise = _onto.GetRise(point, foot);
  _middles.push_back({point, (point - foot.point) * (rise / (1 - rise))});
}

VEXMathVector Perpendiculars::GetWayToMiddle() const {
  if (_middles.empty())
    return {};
  const auto nearest = std::min_element(_middles.begin(), _middles.end(),
                                        [](const Middle& a, const Middle& b) { return a.way.Norm() < b.way.Norm(); });
  const double most = 10.1 * _tolerance; // within the resolution, whatever is rounded
  VEXMathVector along, axis;             // the curve, and the middles as they go on beside it
  // Takes the noted place farthest from the nearest one, but within 101 tolerances, so that the
  // bend can count as straight between them. The axis joins the middles of the two.
  for (const Middle& other : _middles)
    if (const VEXMathVector way = other.from - nearest->from; way.Norm() > along.Norm() && way.Norm() <= 10 * most)
      along = way, axis = way + other.way - nearest->way;
  if (nearest->way.Norm() > 10 * most || along.Norm() == 0)
    return {};
  const auto leaveOut = [](VEXMathVector& from, const VEXMathVector& unit) { from -= unit * (from * unit); };
  // Only the part of the way across both the curve and the axis counts. Going along either brings
  // the curve no closer to the axis.
  VEXMathVector aside = nearest->way;
  const double length = along.Norm();
  along = along * (1 / length);
  leaveOut(aside, along);
  leaveOut(axis, along);
  // If the axis runs nearly parallel to the curve, what is left of it has no usable direction, and
  // the whole way across the curve is kept.
  if (axis.Norm() > 1e-3 * length)
    leaveOut(aside, axis * (1 / axis.Norm()));
  return aside.Norm() <= most ? aside : VEXMathVector();
}

bool Perpendiculars::IsNearest(const VEXFoot& foot) const {
  return _onto.IsNearest(At(foot.t), {foot.u, foot.v, VEXFromKernel(Place(foot.u, foot.v)), foot.distance});
}

double Perpendiculars::GetSpeed(const VEXFoot& from, const VEXFoot& to) const {
  constexpr double rounding = 1e-7;
  const double moved = Place(from.u, from.v).Distance(Place(to.u, to.v));
  // A foot that stays in place gives 0 before the division, even if the curve stands still too.
  // The shift aside would cancel out, so the curve is taken as it is.
  return moved <= rounding ? 0 : (moved - rounding) / _curve.Value(from.t).Distance(_curve.Value(to.t));
}

bool Perpendiculars::IsClosed(bool alongU) const {
  const auto at = [&](bool high, double part) {
    return alongU ? Place(high ? _limits.uHigh : _limits.uLow, _limits.vLow + part * (_limits.vHigh - _limits.vLow))
                  : Place(_limits.uLow + part * (_limits.uHigh - _limits.uLow), high ? _limits.vHigh : _limits.vLow);
  };
  // Compares the opposite sides at two places, as sides that merely cross could meet at one.
  return at(false, 0.3).Distance(at(true, 0.3)) < 1e-7 && at(false, 0.6).Distance(at(true, 0.6)) < 1e-7;
}

/// A place beside a seam is taken on the side that the way comes from.
void Perpendiculars::StayOnSide(Answer& answer, double Answer::*at, double from, double low, double high) const {
  // On a range from 0 to 6, coming from 5.9, an answer of 0.00001 is more than 3 away, so 6 is
  // tried instead. It is taken only if it lies within a tenth of the tolerance of the same place.
  if (std::abs(answer.*at - from) <= (high - low) / 2)
    return;
  Answer other = answer;
  other.*at = answer.*at < (low + high) / 2 ? high : low;
  if (Place(other.u, other.v).Distance(VEXToKernel(answer.point)) <= _tolerance / 10)
    answer = other;
}

} // namespace

std::vector<VEXProjectedCurve> VEXProjectAcross(const Handle(Adaptor3d_Curve) & curve, const VEXNearestOnSurface& onto,
                                                const Limits& limits, double tolerance, bool wantsAll, double reach) {
  // Zero in the first run. Perpendiculars keeps a copy, so setting it at the end of a run doesn't
  // disturb that run.
  VEXMathVector toMiddle;
  const auto project = [&] {
    Perpendiculars feet(*curve, onto, limits, tolerance, std::max(reach, tolerance), toMiddle);
    VEXFootFinder finder;
    finder.find = [&](double t) { return feet.Find(t, wantsAll); };
    finder.looksAround = [&](std::size_t step, const std::vector<VEXFoot>& followed) {
      constexpr std::size_t often = 4; // a search costs as much as many steps
      return wantsAll &&
             (step % often == 0 || !feet.IsNearest(*std::min_element(
                                       followed.begin(), followed.end(),
                                       [](const VEXFoot& a, const VEXFoot& b) { return a.distance < b.distance; })));
    };
    finder.follow = [&](double t, const VEXFoot& next) { return feet.Follow(t, next); };
    finder.place = [&](double u, double v) { return feet.Place(u, v); };
    finder.stray = [&](const VEXFoot& foot, double u, double v) {
      return feet.Place(foot.u, foot.v).Distance(feet.Place(u, v));
    };
    finder.speed = [&](const VEXFoot& from, const VEXFoot& to) { return feet.GetSpeed(from, to); };
    std::vector<VEXProjectedCurve> curves = VEXFollowFeet(curve, finder, limits, tolerance);
    // Has to come after VEXFollowFeet, since the middles are gathered while feet are followed.
    toMiddle = feet.GetWayToMiddle();
    return curves;
  };
  return VEXGuard([&] {
    std::vector<VEXProjectedCurve> curves = project();
    // Right beside the axis of a tube the feet run round it: as if it were an edge, the curve goes through.
    constexpr double nothing = 1e-6;
    // The second run starts with no middles and isn't followed by a third, whatever it leaves in
    // toMiddle.
    return toMiddle.Norm() > nothing ? project() : curves;
  });
}
