/*
 * Finds the places where a part of a curve meets a surface within a tolerance. Search halves the
 * pieces of the curve, drops those that are too far off and joins the rest to runs of the
 * parameter; Get then makes one or more contacts of each run. The pieces have to come in rising
 * order, since a piece is joined to the last run alone, and Get belongs after the last Search.
 */
#include "VEXSurfaceContact.h"

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

/// Looks for contacts. A piece that is shorter than its distance from the surface has none.
class Contacts {
public:
  Contacts(const VEXCurvePart& part, const VEXNearestOnSurface& surface, double tolerance)
      : _part(part), _surface(surface), _tolerance(tolerance) {}

  void Search(const VEXCurvePiece& piece) {
    const double middle = (piece.low + piece.high) / 2;
    const VEXMathPoint point = VEXPointAt(_part, middle);
    const VEXNearestOnSurface::Answer foot = _surface.Find(point);
    // How far the piece gets from its middle. The distance to the surface cannot change by more
    // than the way gone, so with a reach of 2 and a tolerance of 0.01 a middle that is 2.5 away
    // rules out the whole piece.
    const double reach = std::max(point.DistanceTo(piece.start), point.DistanceTo(piece.end)) + piece.stray;
    if (foot.distance > reach + _tolerance)
      return;
    if (reach > _tolerance && !LiesOnSurface(piece, foot)) {
      if (!VEXHasMiddle(piece))
        return;
      for (const VEXCurvePiece& half : VEXHalve(_part, piece))
        Search(half);
    } else if (!_runs.empty() && _runs.back().high == piece.low) {
      _runs.back().high = piece.high;
    } else {
      _runs.push_back({piece.low, piece.high, foot});
    }
  }

  std::vector<VEXContact> Get() const {
    std::vector<VEXContact> contacts;
    const auto add = [&](const VEXContact& contact) {
      // Search also keeps short pieces whose middle is up to twice the tolerance away, so what
      // comes out of a run is measured once more.
      if (contact.foot.distance <= _tolerance)
        contacts.push_back(contact);
    };
    for (const Run& run : _runs) {
      const VEXContact start = At(run.low, run.foot), end = At(run.high, run.foot);
      // A run counts as a stretch if both ends are within half the tolerance and their feet more
      // than 4 tolerances apart. At 0.01, feet that are 0.05 apart give two contacts, the ends; at
      // 0.03 the run is narrowed down to its nearest places.
      const bool leaves = std::max(start.foot.distance, end.foot.distance) > _tolerance / 2;
      const bool isStretch = !leaves && start.foot.point.DistanceTo(end.foot.point) > 4 * _tolerance;
      if (isStretch)
        add(start), add(end);
      else
        for (const Run& one : SplitAtSides(run))
          add(Nearest(one));
    }
    return contacts;
  }

private:
  struct Run { // near the surface all the way
    double low, high;
    VEXNearestOnSurface::Answer foot; // somewhere on it
  };

  VEXContact At(double t, const VEXNearestOnSurface::Answer& next) const {
    return {t, _surface.FindFrom(VEXPointAt(_part, t), next.u, next.v)};
  }

  /// The parts in which the curve changes the side, for it may pierce the surface and come back; else the whole.
  std::vector<Run> SplitAtSides(const Run& run) const {
    constexpr int steps = 16;
    std::vector<Run> parts;
    VEXContact before = At(run.low, run.foot);
    for (int i = 1; i <= steps; ++i) {
      const VEXContact next = At(run.low + (run.high - run.low) * i / steps, before.foot);
      // Opposite signs mean that the curve went through the surface within this sixteenth of the
      // run. Two such steps give two contacts where a search for the nearest place would find one.
      if (HeightAt(before) * HeightAt(next) < 0)
        parts.push_back({before.t, next.t, next.foot});
      before = next;
    }
    return parts.empty() ? std::vector<Run>{run} : parts;
  }

  double HeightAt(const VEXContact& contact) const {
    gp_Pnt point;
    gp_Vec su, sv;
    _surface.GetSurface().D1(contact.foot.u, contact.foot.v, point, su, sv);
    // The normal is not brought to length 1, so this is no distance: just its sign is of use.
    return gp_Vec(point, _part.search.GetCurve().Value(contact.t)) * (su ^ sv);
  }

  bool LiesOnSurface(const VEXCurvePiece& piece, const VEXNearestOnSurface::Answer& foot) const {
    // The middle comes first, as the foot was found for it and a piece that is off there needs no
    // further searches.
    for (const double ratio : {0.5, 0.0, 1.0, 0.25, 0.75})
      if (At(piece.low + ratio * (piece.high - piece.low), foot).foot.distance > _tolerance)
        return false;
    return true;
  }

  /// The place where the curve pierces the surface; where it only touches, the nearest.
  VEXContact Nearest(const Run& run) const {
    VEXContact best = At((run.low + run.high) / 2, run.foot);
    for (int step = 0; step < 20; ++step) {
      gp_Pnt p, q;
      gp_Vec along, su, sv;
      _part.search.GetCurve().D1(best.t, p, along);
      _surface.GetSurface().D1(best.foot.u, best.foot.v, q, su, sv);
      const gp_Vec normal = su ^ sv;
      const double slope = along * normal;
      // The curve runs along the surface here, or the normal vanishes, and the division below
      // would throw t far off.
      if (std::abs(slope) <= 1e-6 * along.Magnitude() * normal.Magnitude())
        break;
      // Newton's step to the tangent plane at the foot; the length of the normal cancels out. A
      // height of 0.2 at a slope of 2 moves t back by 0.1, but not out of the run.
      const double t = std::clamp(best.t - gp_Vec(q, p) * normal / slope, run.low, run.high);
      const VEXContact next = At(t, best.foot);
      if (next.foot.distance >= best.foot.distance)
        break;
      best = next;
    }
    double low = run.low, high = run.high;
    // If Newton's steps did not get there, the run is narrowed by a third each time; 40 rounds
    // leave about 1e-7 of it. The best place is kept apart, so the result cannot get worse.
    for (int step = 0; step < 40 && best.foot.distance > 1e-9; ++step) {
      const VEXContact a = At(low + (high - low) / 3, best.foot), b = At(high - (high - low) / 3, best.foot);
      (a.foot.distance < b.foot.distance ? high : low) = a.foot.distance < b.foot.distance ? b.t : a.t;
      for (const VEXContact& one : {a, b})
        if (one.foot.distance < best.foot.distance)
          best = one;
    }
    return best;
  }

  // Both are held by reference and must outlive the search.
  const VEXCurvePart& _part;
  const VEXNearestOnSurface& _surface;
  double _tolerance;
  std::vector<Run> _runs;
};

} // namespace

std::vector<VEXContact> VEXFindContacts(const VEXCurvePart& part, const VEXNearestOnSurface& surface,
                                        double tolerance) {
  return VEXGuard([&] {
    Contacts contacts(part, surface, tolerance);
    for (const VEXCurvePiece& piece : VEXPiecesOf(part))
      contacts.Search(piece);
    return contacts.Get();
  });
}
