/*
 * Finds the places of a surface nearest to a point, within all of it or a part, and judges what
 * kind of foot an answer is. LocalAnswers picks low samples and low places on borders as starts,
 * descends from each and sorts the results. Parts that run over the seam of a periodic surface are
 * first split by TurnsOf into pieces within the sampled limits; answers are found there and moved
 * back by whole turns. IsFoot then tells perpendicular answers from those that merely stopped at a
 * border, and GetRise tells how firmly a foot holds.
 */
#include "VEXNearestOnSurface.h"

#include <algorithm>

#include "VEXKernelGuard.h"

std::vector<std::pair<double, double>> VEXNearestOnSurface::LowPlacesOnBorders(const VEXMathPoint& to,
                                                                               const Limits& part) const {
  std::vector<std::pair<double, double>> places;
  const auto search = [&](const std::vector<double>& samples, double low, double high, auto place) {
    std::vector<double> at = {low}, squares;
    std::copy_if(samples.begin(), samples.end(), std::back_inserter(at), [&](double t) { return t > low && t < high; });
    at.push_back(high);
    for (const double t : at) {
      const auto [u, v] = place(t);
      squares.push_back(VEXFromKernel(_surface->Value(u, v)).SquareDistanceTo(to));
    }
    // Equal neighbours both count, so a level stretch is not lost: squares 5, 3, 4 give the middle
    // place, while 3, 3 give both.
    for (std::size_t i = 0; i < at.size(); ++i)
      if ((i == 0 || squares[i] <= squares[i - 1]) && (i + 1 == at.size() || squares[i] <= squares[i + 1]))
        places.push_back(place(at[i]));
  };
  for (const double v : {part.vLow, part.vHigh})
    search(_us, part.uLow, part.uHigh, [v](double u) { return std::pair(u, v); });
  for (const double u : {part.uLow, part.uHigh})
    search(_vs, part.vLow, part.vHigh, [u](double v) { return std::pair(u, v); });
  return places;
}

std::vector<VEXNearestOnSurface::Answer> VEXNearestOnSurface::LocalAnswers(const VEXMathPoint& to, std::size_t most,
                                                                           const Limits* within) const {
  const Limits& part = within ? *within : _limits;
  const int nv = static_cast<int>(_vs.size());
  const auto range = [](const std::vector<double>& at, double low, double high) {
    return std::pair(static_cast<int>(std::lower_bound(at.begin(), at.end(), low) - at.begin()),
                     static_cast<int>(std::upper_bound(at.begin(), at.end(), high) - at.begin()));
  };
  // The indices run from the first sample in the part up to, but not including, the first one
  // beyond it; they may be equal if the part lies between samples.
  const auto [i0, i1] = range(_us, part.uLow, part.uHigh);
  const auto [j0, j1] = range(_vs, part.vLow, part.vHigh);
  // Keeps its memory between calls on a thread. Only the samples inside the part are written, and
  // the lookups below stay among them, so old values elsewhere are not read.
  static thread_local std::vector<double> squares;
  squares.resize(_us.size() * _vs.size());
  for (int i = i0; i < i1; ++i)
    for (int k = i * nv + j0; k < i * nv + j1; ++k)
      squares[static_cast<std::size_t>(k)] = _samples[static_cast<std::size_t>(k)].SquareDistanceTo(to);

  // A sample that no neighbour undercuts; on a closed surface those over the seam are neighbours.
  const bool uWraps = _uClosed && !within, vWraps = _vClosed && !within;
  const auto next = [](int k, int low, int high, bool wraps) {
    // The first and last rows of a closed surface are the same place, so the neighbour over the
    // seam is one row further in: with 10 rows, -1 becomes 8 and 10 becomes 1. Without wrapping a
    // border sample is its own neighbour, which cannot undercut it.
    return k >= low && k < high ? k : wraps ? (k < low ? high - 2 : low + 1) : std::clamp(k, low, high - 1);
  };
  const auto at = [&](int i, int j) {
    return squares[static_cast<std::size_t>(next(i, i0, i1, uWraps)) * nv +
                   static_cast<std::size_t>(next(j, j0, j1, vWraps))];
  };
  struct Start {
    double square, u, v;
  };
  std::vector<Start> starts;
  for (int i = i0; i < i1; ++i)
    for (int j = j0; j < j1; ++j) {
      const double here = at(i, j);
      if (here > at(i - 1, j) || here > at(i + 1, j) || here > at(i, j - 1) || here > at(i, j + 1))
        continue;
      // At a pole all are as near: those come first whose neighbours are.
      const double beside = at(i - 1, j) + at(i + 1, j) + at(i, j - 1) + at(i, j + 1);
      starts.push_back({here + 1e-9 * beside, _us[static_cast<std::size_t>(i)], _vs[static_cast<std::size_t>(j)]});
    }
  if (within) // its borders lie between the samples
    for (const auto& [u, v] : LowPlacesOnBorders(to, part))
      starts.push_back({VEXFromKernel(_surface->Value(u, v)).SquareDistanceTo(to), u, v});
  std::sort(starts.begin(), starts.end(), [](const Start& a, const Start& b) { return a.square < b.square; });
  if (starts.size() > most)
    starts.resize(most);
  if (within && (i1 - i0 < 4 || j1 - j0 < 4)) // a part between the samples
    starts.push_back({0, (part.uLow + part.uHigh) / 2, (part.vLow + part.vHigh) / 2});
  // This answer is there even if no sample gave a start, so the list is never empty and callers
  // may take its front.
  std::vector<Answer> answers = {FindNearest(to, part)};
  for (const Start& start : starts)
    answers.push_back(DescendAcross(to, start.u, start.v, part));
  std::stable_sort(answers.begin(), answers.end(),
                   [](const Answer& a, const Answer& b) { return a.distance < b.distance; });
  return answers;
}

std::vector<VEXNearestOnSurface::Turn> VEXNearestOnSurface::TurnsOf(const Limits& within) const {
  struct Stretch {
    double low, high, by;
  };
  const auto stretches = [](double low, double high, double first, double last, double period) {
    const double near = 1e-9 * (last - first);
    // A part stays whole if the direction has no period, if the surface does not span exactly one,
    // or if the part already lies within the limits.
    if (period == 0 || std::abs(last - first - period) > near || (low >= first - near && high <= last + near))
      return std::vector<Stretch>{{low, high, 0}};
    high = std::min(high, low + period); // further on are the same places
    std::vector<Stretch> turns;
    // With limits and period from 0 to 10, a stretch from 8 to 13 becomes 8 to 10 moved by 0, and
    // 0 to 3 moved by 10. The tolerance keeps slivers at the seam from becoming turns of their
    // own.
    for (double by = period * std::floor((low - first + near) / period); first + by < high - near; by += period)
      turns.push_back({std::max(low - by, first), std::min(high - by, last), by});
    return turns.empty() ? std::vector<Stretch>{{first, last, 0}} : turns; // so far out that a turn is no difference
  };
  const Adaptor3d_Surface& surface = *_surface;
  std::vector<Turn> turns;
  for (const Stretch& u :
       stretches(within.uLow, within.uHigh, _limits.uLow, _limits.uHigh, surface.IsUPeriodic() ? surface.UPeriod() : 0))
    for (const Stretch& v : stretches(within.vLow, within.vHigh, _limits.vLow, _limits.vHigh,
                                      surface.IsVPeriodic() ? surface.VPeriod() : 0))
      turns.push_back({{u.low, u.high, v.low, v.high}, u.by, v.by});
  return turns;
}

std::vector<VEXNearestOnSurface::Answer> VEXNearestOnSurface::AnswersWithin(const VEXMathPoint& to, std::size_t most,
                                                                            const Limits* within) const {
  if (!within)
    return LocalAnswers(to, most, nullptr);
  std::vector<Answer> all;
  // The number of starts holds for each turn, so a part over a seam may give more answers in all.
  for (const Turn& turn : TurnsOf(*within))
    for (Answer answer : LocalAnswers(to, most, &turn.part)) {
      answer.u += turn.u, answer.v += turn.v;
      all.push_back(answer);
    }
  std::stable_sort(all.begin(), all.end(), [](const Answer& a, const Answer& b) { return a.distance < b.distance; });
  return all;
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::Find(const VEXMathPoint& to, const Limits* within) const {
  return within ? AnswersWithin(to, few, within).front() : FindNearest(to, _limits);
}

VEXNearestOnSurface::Answer VEXNearestOnSurface::FindFrom(const VEXMathPoint& to, double u, double v,
                                                          const Limits* within) const {
  const Limits& all = within ? *within : _limits;
  // A start outside is moved to the border, so that at least one turn holds it.
  u = std::clamp(u, all.uLow, all.uHigh), v = std::clamp(v, all.vLow, all.vHigh);
  const std::vector<Turn> turns = TurnsOf(all);
  const auto isOn = [](double t, double low, double high) { return t >= low - 1e-12 && t <= high + 1e-12; };
  // From turn to turn, as long as the way leads down.
  Answer best;
  for (std::size_t crossing = 0; crossing <= turns.size(); ++crossing) {
    const double before = best.distance;
    // Neighbouring turns share their border, so a start there is tried on both sides; that is how
    // a descent gets over the seam.
    for (const auto& [part, byU, byV] : turns)
      if (isOn(u - byU, part.uLow, part.uHigh) && isOn(v - byV, part.vLow, part.vHigh)) {
        Answer answer = DescendAcross(to, std::clamp(u - byU, part.uLow, part.uHigh),
                                      std::clamp(v - byV, part.vLow, part.vHigh), part);
        answer.u += byU, answer.v += byV;
        if (best.distance < 0 || answer.distance < best.distance)
          best = answer;
      }
    // With one turn there is nothing to cross. Otherwise stop as soon as a round gains nothing, or
    // the search would go on between turns that share the same low place.
    if (turns.size() == 1 || (before >= 0 && best.distance >= before))
      break;
    u = best.u, v = best.v;
  }
  return best;
}

bool VEXNearestOnSurface::IsFoot(const VEXMathPoint& to, const Answer& answer, double tolerance) const {
  // This also keeps a distance of zero away from the divisions below.
  if (answer.distance <= tolerance)
    return true;
  gp_Pnt p;
  gp_Vec su, sv;
  _surface->D1(answer.u, answer.v, p, su, sv);
  const VEXMathVector away = (to - answer.point) / answer.distance;
  // The closer the point, the more rounding turns the direction to it: at a distance of 0.01 the
  // allowed slant doubles from 1e-6 to 2e-6.
  const double rounding = 1e-8 / answer.distance;
  const auto across = [&](const VEXMathVector& along) {
    // A derivative that vanishes, as at a pole, has no direction and cannot speak against the
    // foot.
    return along.Norm() < 1e-12 || std::abs(along * away) <= (1e-6 + rounding) * along.Norm();
  };
  const auto isOnCrease = [](double t, const std::vector<double>& breaks) { // from a ridge any way leads down
    const double near = 1e-9 * (breaks.back() - breaks.front());
    return std::any_of(breaks.begin() + 1, breaks.end() - 1, [&](double at) { return std::abs(t - at) <= near; });
  };
  // Each direction may pass in its own way: on a crease along v, only the v derivative has to be
  // perpendicular.
  return (isOnCrease(answer.u, _uBreaks) || across(VEXFromKernel(su))) &&
         (isOnCrease(answer.v, _vBreaks) || across(VEXFromKernel(sv)));
}

// Takes the second derivatives of half the squared distance, scaled to unit speed, and returns the
// smaller of their two principal values. In a tube of radius 5 with the point 2 off the axis, the
// near foot at distance 3 gives 1 - 3/5 = 0.4 and the far one at distance 7 gives 1 - 7/5 = -0.4.
double VEXNearestOnSurface::GetRise(const VEXMathPoint& to, const Answer& foot) const {
  gp_Pnt p;
  gp_Vec su, sv, suu, svv, suv;
  _surface->D2(foot.u, foot.v, p, su, sv, suu, svv, suv);
  const gp_Vec from(VEXToKernel(to), p);
  const double e = su.SquareMagnitude(), g = sv.SquareMagnitude();
  if (e <= 1e-20 * g || g <= 1e-20 * e) // at a pole there is only the way that leads there
    return e > g ? 1 + from * suu / e : 1 + from * svv / g;
  const double slant = su * sv / std::sqrt(e * g), area = 1 - slant * slant; // between the parameter lines
  const double xx = 1 + from * suu / e, yy = 1 + from * svv / g, xy = slant + from * suv / std::sqrt(e * g);
  const double middle = (xx + yy) / 2 - slant * xy;
  // The smaller root of a quadratic equation; slant enters because the parameter lines need not be
  // perpendicular. Rounding could push the term under the root just below zero, where two equal
  // values meet.
  return (middle - std::sqrt(std::max(0.0, middle * middle - area * (xx * yy - xy * xy)))) / area;
}

bool VEXNearestOnSurface::IsFarthest(const VEXMathPoint& to, const Answer& foot) const {
  constexpr double certain = 2e-4; // near the axis of a tube or the middle of a ball all round is as near
  // A rise of 0 therefore counts as farthest too: in a tube of radius 5 so does the near foot of a
  // point less than 0.001 off the axis.
  return GetRise(to, foot) < certain;
}

std::vector<VEXNearestOnSurface::Answer> VEXNearestOnSurface::FindFeet(const VEXMathPoint& to, double tolerance,
                                                                       const Limits* within) const {
  std::vector<Answer> feet;
  for (const Answer& answer : AnswersWithin(to, 32, within)) {
    // Several starts often end in one place, and a pole or seam has many parameters for one point,
    // so points are compared. As the answers come sorted, the feet are too.
    const bool known = std::any_of(feet.begin(), feet.end(), [&](const Answer& foot) {
      return foot.point.DistanceTo(answer.point) <= 1e-7 + 1e-9 * answer.distance;
    });
    if (!known && IsFoot(to, answer, tolerance))
      feet.push_back(answer);
  }
  return feet;
}
