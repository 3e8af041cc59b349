/*
 * Finds the places of a curve nearest to a point by a coarse search over kept samples and a fine
 * descent from the best of them. The constructor samples each piece, and a whole periodic curve
 * gets a second turn, so that a part running over the seam needs only one shift. Questions then
 * measure the point against the polygon of samples, sort the promising parameters and let FindFrom
 * carry each over the pieces, with Descend at work inside one. Parameters must stay ascending and
 * paired with their samples, since the search bisects them.
 */
#include "VEXNearestOnCurve.h"

#include <algorithm>

#include "VEXKernelGuard.h"
#include "VEXSmoothBounds.h"

namespace {

/// How finely a piece is sampled at first.
int SamplesOf(const Adaptor3d_Curve& curve, double low, double high) {
  switch (curve.GetType()) {
  case GeomAbs_Line:
    return 2;
  case GeomAbs_Circle:
  case GeomAbs_Ellipse:
    // Both ends count as samples: a full circle gives 16 + 2 = 18 of them, and a tiny arc still
    // gets 4.
    return std::max(4, static_cast<int>((high - low) / (VEXPI / 8)) + 2);
  case GeomAbs_BSplineCurve:
  case GeomAbs_BezierCurve: {
    const int arcs = static_cast<int>(VEXSmoothBounds(curve, low, high).size()) - 1;
    // A cubic with 3 arcs gets 3 * 7 = 21 samples.
    return std::clamp(arcs * (2 * curve.Degree() + 1), 8, 4000);
  }
  default:
    return 64;
  }
}

/// Puts samples between two, until the curve hardly bends from one to the next and runs evenly: then their polygon
/// shows each approach where it is.
void Refine(const Adaptor3d_Curve& curve, double low, double high, const gp_Pnt& start, const gp_Pnt& end, int depth,
            std::vector<double>& parameters, std::vector<VEXMathPoint>& samples) {
  const gp_Vec chord(start, end);
  const double square = chord.SquareMagnitude(), middle = (low + high) / 2;
  const gp_Pnt between = curve.Value(middle);
  const auto strays = [&](const gp_Pnt& point, double ratio) {
    // Squares are compared, so 0.01 allows a tenth of the chord. Measuring from the place at the
    // same ratio, not from the nearest one on the chord, also catches uneven speed.
    return gp_Vec(start, point).Subtracted(ratio * chord).SquareMagnitude() > 0.01 * square;
  };
  // Quarters are tested besides the middle, since an S-shaped stretch may pass through the middle
  // of its chord. Depth 8 allows at most 255 samples between two.
  if (depth == 0 || !(strays(between, 0.5) || strays(curve.Value(low + (high - low) / 4), 0.25) ||
                      strays(curve.Value(high - (high - low) / 4), 0.75)))
    return;
  // The left half goes first, then the middle, then the right half: this keeps the parameters
  // ascending.
  Refine(curve, low, middle, start, between, depth - 1, parameters, samples);
  parameters.push_back(middle);
  samples.push_back(VEXFromKernel(between));
  Refine(curve, middle, high, between, end, depth - 1, parameters, samples);
}

} // namespace

VEXNearestOnCurve::VEXNearestOnCurve(const Handle(Adaptor3d_Curve) & curve)
    : _curve(curve), _whole{curve->FirstParameter(), curve->LastParameter()} {
  std::vector<double> breaks = VEXSmoothBounds(*curve, _whole.low, _whole.high, GeomAbs_C1);
  // Only a range of exactly one period gets the second turn; a trimmed arc of a circle keeps a
  // period of 0 and is never shifted.
  if (curve->IsPeriodic() && std::abs(_whole.high - _whole.low - curve->Period()) <= 1e-9 * curve->Period()) {
    _period = curve->Period();
    breaks.push_back(_whole.high + _period);
  }
  for (std::size_t i = 0; i + 1 < breaks.size(); ++i) {
    _pieces.push_back({breaks[i], breaks[i + 1]});
    const int samples = SamplesOf(*curve, breaks[i], breaks[i + 1]);
    // Later pieces skip their first sample, which is the last one of the piece before.
    for (int k = i == 0 ? 0 : 1; k < samples; ++k) {
      const double t = breaks[i] + (breaks[i + 1] - breaks[i]) * k / (samples - 1);
      if (k > 0) {
        const double before = _parameters.back();
        Refine(*curve, before, t, VEXToKernel(_samples.back()), curve->Value(t), 8, _parameters, _samples);
      }
      _parameters.push_back(t);
      _samples.push_back(VEXFromKernel(curve->Value(t)));
    }
  }
}

double VEXNearestOnCurve::TurnsTo(const Range* within) const {
  // With a turn from 0 to 10, a part from 12 to 15 lies 10 away and one from -1 to 2 lies -10
  // away, which moves it to 9 to 12. The small addend counts a low end that is a rounding error
  // short of a turn as lying on it.
  return within && _period > 0 ? _period * std::floor((within->low - _whole.low) / _period + 1e-12) : 0;
}

// Newton's method on half the squared distance, kept within the piece. A step is taken only if the
// distance does not grow, so the answer is never farther than the start.
VEXNearestOnCurve::Answer VEXNearestOnCurve::Descend(const VEXMathPoint& to, double start, const Range& piece) const {
  // Derivatives are taken inside the smooth piece, since on its ends they may be those of the neighbour.
  const double inside = 1e-10 * (piece.high - piece.low);
  const gp_Pnt target = VEXToKernel(to);
  gp_Pnt p;
  gp_Vec d1, d2;
  double t = std::clamp(start, piece.low, piece.high);
  const auto square = [&](double at) { return _curve->Value(at).SquareDistance(target); };
  double value = square(t);
  for (int step = 0; step < 40; ++step) {
    _curve->D2(std::clamp(t, piece.low + inside, piece.high - inside), p, d1, d2);
    const gp_Vec from(target, p);
    const double slope = from * d1, stretch = d1.SquareMagnitude();
    // At an end, stop if the way down leads out of the piece; where the curve stands still there
    // is no direction to follow.
    if ((t <= piece.low && slope >= 0) || (t >= piece.high && slope <= 0) || stretch < 1e-30)
      break;
    const double bend = stretch + from * d2;
    // Where the second derivative is not clearly positive, a full Newton step could lead uphill or
    // far away. The squared speed alone is positive, so the move then still points downhill.
    double move = -slope / (bend > 1e-3 * stretch ? bend : stretch);
    double next = std::clamp(t + move, piece.low, piece.high), reached = square(next);
    // A step that overshoots is halved until it no longer leads to a farther point.
    for (int half = 0; half < 30 && reached > value; ++half) {
      move /= 2;
      next = std::clamp(t + move, piece.low, piece.high);
      reached = square(next);
    }
    const bool still = std::abs(next - t) <= 1e-13 * (std::abs(t) + piece.high - piece.low) || reached > value;
    if (reached <= value) {
      t = next;
      value = reached;
    }
    if (still)
      break;
  }
  return {t, VEXFromKernel(_curve->Value(t)), std::sqrt(value)};
}

std::vector<VEXNearestOnCurve::Answer> VEXNearestOnCurve::LocalAnswers(const VEXMathPoint& to, std::size_t most,
                                                                       const Range* within) const {
  // The shifted part starts within the first turn, so the inner call does not shift again; the
  // answers are moved back to the parameters that were asked for.
  if (const double away = TurnsTo(within); away != 0) {
    const Range near = {within->low - away, within->high - away};
    std::vector<Answer> answers = LocalAnswers(to, most, &near);
    for (Answer& answer : answers)
      answer.parameter += away;
    return answers;
  }
  const Range& part = within ? *within : _whole;
  // These bound the samples strictly inside the part; its own ends are evaluated on the curve, as
  // they rarely fall on a sample.
  const auto first = std::upper_bound(_parameters.begin(), _parameters.end(), part.low) - _parameters.begin();
  const auto last = std::lower_bound(_parameters.begin(), _parameters.end(), part.high) - _parameters.begin();
  struct Start {
    double square, parameter;
  };
  std::vector<Start> starts;
  // The samples as a polygon: each foot on a side, and each corner to which both its sides lead.
  double t = part.low;
  VEXMathPoint corner = VEXFromKernel(_curve->Value(t));
  bool leadsThere = true;
  for (auto i = first; i <= last; ++i) {
    const auto k = static_cast<std::size_t>(i);
    const double nextT = i < last ? _parameters[k] : part.high;
    const VEXMathPoint next = i < last ? _samples[k] : VEXFromKernel(_curve->Value(part.high));
    const VEXMathVector side = next - corner, away = to - corner;
    // For a side from (0, 0) to (4, 0) and a point at (1, 2), along is 4 and square 16: the foot
    // lies a quarter of the way on, at a squared distance of 5 - 1 = 4.
    const double along = side * away, square = side * side;
    if (along <= 0 && leadsThere)
      starts.push_back({away.SquareNorm(), t});
    else if (along > 0 && along < square)
      starts.push_back({away.SquareNorm() - along * along / square, t + (nextT - t) * along / square});
    // Past the end of this side: the next corner becomes a start if the following side leads back
    // to it.
    leadsThere = along > 0 && along >= square;
    t = nextT;
    corner = next;
  }
  if (leadsThere || starts.empty()) // no way leads to what is no number
    starts.push_back({corner.SquareDistanceTo(to), t});
  std::stable_sort(starts.begin(), starts.end(), [](const Start& a, const Start& b) { return a.square < b.square; });
  // The cut comes before the ends are added, so these are tried however many better starts there
  // are.
  if (starts.size() > most)
    starts.resize(most);
  if (within) // the way from an end may lead elsewhere than its side of the polygon
    starts.insert(starts.end(), {{0, part.low}, {0, part.high}});
  std::vector<Answer> answers;
  for (const Start& start : starts)
    answers.push_back(FindFrom(to, start.parameter, &part));
  std::stable_sort(answers.begin(), answers.end(),
                   [](const Answer& a, const Answer& b) { return a.distance < b.distance; });
  return answers;
}

VEXNearestOnCurve::Answer VEXNearestOnCurve::Find(const VEXMathPoint& to, const Range* within) const {
  return LocalAnswers(to, 8, within).front();
}

VEXNearestOnCurve::Answer VEXNearestOnCurve::FindFrom(const VEXMathPoint& to, double start, const Range* within) const {
  if (const double away = TurnsTo(within); away != 0) {
    const Range near = {within->low - away, within->high - away};
    Answer answer = FindFrom(to, start - away, &near);
    answer.parameter += away;
    return answer;
  }
  const Range& part = within ? *within : _whole;
  start = std::clamp(start, part.low, part.high);
  // Piece by piece over the corners, as long as the way leads down. It may end a rounding error before a corner.
  const double near = 1e-9 * (part.high - part.low);
  Answer best;
  for (std::size_t crossing = 0; crossing <= _pieces.size(); ++crossing) {
    const double before = best.distance;
    for (const Range& piece : _pieces)
      if (const Range here = {std::max(piece.low, part.low), std::min(piece.high, part.high)};
          here.low <= here.high && start >= here.low - near && start <= here.high + near) {
        const Answer answer = Descend(to, start, here);
        if (best.distance < 0 || answer.distance < best.distance)
          best = answer;
      }
    // A single piece has no corner to cross; otherwise stop once a round brings nothing nearer.
    // Starting anew from a corner also tries the piece on its other side.
    if (_pieces.size() == 1 || (before >= 0 && best.distance >= before))
      break;
    start = best.parameter;
  }
  return best;
}

bool VEXNearestOnCurve::IsFoot(const VEXMathPoint& to, const Answer& answer, double tolerance,
                               const Range& within) const {
  const double end = 1e-9 * (within.high - within.low);
  // Inside the range a descent stops at a low place, which counts as it is. At an end it may have
  // stopped only because the range does, so there the direction is tested too.
  if (answer.distance <= tolerance || (answer.parameter > within.low + end && answer.parameter < within.high - end))
    return true;
  gp_Pnt p;
  gp_Vec d;
  _curve->D1(answer.parameter, p, d);
  return std::abs(VEXFromKernel(d) * (to - answer.point)) <= 1e-6 * answer.distance * d.Magnitude();
}

std::vector<VEXNearestOnCurve::Answer> VEXNearestOnCurve::FindFeet(const VEXMathPoint& to, double tolerance,
                                                                   const Range* within) const {
  std::vector<Answer> feet;
  for (const Answer& answer : LocalAnswers(to, 64, within)) {
    const bool known = std::any_of(feet.begin(), feet.end(), [&](const Answer& foot) {
      // Points are compared, not parameters, so the seam of a closed curve gives one foot although
      // it has two parameters.
      return foot.point.DistanceTo(answer.point) <= 1e-7 + 1e-9 * answer.distance;
    });
    if (!known && IsFoot(to, answer, tolerance, within ? *within : _whole))
      feet.push_back(answer);
  }
  return feet;
}
