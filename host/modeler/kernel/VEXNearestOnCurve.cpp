#include "VEXNearestOnCurve.h"

#include <TColStd_Array1OfReal.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

/// How finely a piece is sampled: enough that every approach shows as a minimum between neighbours.
int SamplesOf(const Adaptor3d_Curve& curve, double low, double high) {
  switch (curve.GetType()) {
  case GeomAbs_Line:
    return 2;
  case GeomAbs_Circle:
  case GeomAbs_Ellipse:
    return std::max(4, static_cast<int>((high - low) / (VEXPI / 8)) + 2);
  case GeomAbs_BSplineCurve:
  case GeomAbs_BezierCurve: {
    int arcs = 1;
    if (curve.GetType() == GeomAbs_BSplineCurve) {
      const int number = curve.NbIntervals(GeomAbs_CN);
      TColStd_Array1OfReal bounds(1, number + 1);
      curve.Intervals(bounds, GeomAbs_CN);
      arcs = static_cast<int>(std::count_if(bounds.begin(), bounds.end(), [&](double t) { return t > low && t < high; })) + 1;
    }
    return std::clamp(arcs * (2 * curve.Degree() + 1), 8, 4000);
  }
  default:
    return 64;
  }
}

} // namespace

VEXNearestOnCurve::VEXNearestOnCurve(const Handle(Adaptor3d_Curve)& curve)
    : VEXNearestOnCurve(curve, curve->FirstParameter(), curve->LastParameter()) {}

VEXNearestOnCurve::VEXNearestOnCurve(const Handle(Adaptor3d_Curve)& curve, double low, double high)
    : _curve(curve), _low(std::min(low, high)), _high(std::max(low, high)) {
  const int number = curve->NbIntervals(GeomAbs_C1);
  TColStd_Array1OfReal bounds(1, number + 1);
  curve->Intervals(bounds, GeomAbs_C1);
  std::vector<double> breaks = {_low};
  for (const double t : bounds)
    if (t > _low + 1e-12 * (_high - _low) && t < _high - 1e-12 * (_high - _low))
      breaks.push_back(t);
  breaks.push_back(_high);
  for (std::size_t i = 0; i + 1 < breaks.size(); ++i) {
    _pieces.push_back({breaks[i], breaks[i + 1]});
    const int samples = SamplesOf(*curve, breaks[i], breaks[i + 1]);
    for (int k = 0; k < samples; ++k) {
      const double t = breaks[i] + (breaks[i + 1] - breaks[i]) * k / (samples - 1);
      _parameters.push_back(t);
      _samples.push_back(VEXFromKernel(curve->Value(t)));
      _pieceOf.push_back(static_cast<int>(i));
    }
  }
  _closed = _samples.size() > 2 && _samples.front().DistanceTo(_samples.back()) < 1e-7;
}

VEXNearestOnCurve::Answer VEXNearestOnCurve::Descend(const VEXMathPoint& to, double start, const Piece& piece) const {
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
    if ((t <= piece.low && slope >= 0) || (t >= piece.high && slope <= 0) || stretch < 1e-30)
      break;
    const double bend = stretch + from * d2;
    double move = -slope / (bend > 1e-3 * stretch ? bend : stretch);
    double next = std::clamp(t + move, piece.low, piece.high), reached = square(next);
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

std::vector<VEXNearestOnCurve::Answer> VEXNearestOnCurve::LocalAnswers(const VEXMathPoint& to, std::size_t most) const {
  const std::size_t n = _samples.size();
  std::vector<double> squares(n);
  std::transform(_samples.begin(), _samples.end(), squares.begin(), [&](const VEXMathPoint& p) { return p.SquareDistanceTo(to); });
  std::vector<std::size_t> starts;
  for (std::size_t i = 0; i < n; ++i) {
    const double before = i > 0 ? squares[i - 1] : _closed ? squares[n - 2] : squares[i];
    const double after = i + 1 < n ? squares[i + 1] : _closed ? squares[1] : squares[i];
    if (squares[i] <= before && squares[i] <= after)
      starts.push_back(i);
  }
  std::stable_sort(starts.begin(), starts.end(), [&](std::size_t a, std::size_t b) { return squares[a] < squares[b]; });
  if (starts.size() > most)
    starts.resize(most);
  std::vector<Answer> answers;
  for (const std::size_t i : starts)
    answers.push_back(Descend(to, _parameters[i], _pieces[static_cast<std::size_t>(_pieceOf[i])]));
  std::stable_sort(answers.begin(), answers.end(), [](const Answer& a, const Answer& b) { return a.distance < b.distance; });
  return answers;
}

VEXNearestOnCurve::Answer VEXNearestOnCurve::Find(const VEXMathPoint& to) const { return LocalAnswers(to, 8).front(); }

VEXNearestOnCurve::Answer VEXNearestOnCurve::FindFrom(const VEXMathPoint& to, double start) const {
  start = std::clamp(start, _low, _high);
  Answer best;
  for (std::size_t i = 0; i < _pieces.size(); ++i) {
    if (start < _pieces[i].low || start > _pieces[i].high)
      continue;
    Answer here = Descend(to, start, _pieces[i]);
    // On into the next piece while the way leads down.
    for (std::size_t next = i; here.parameter >= _pieces[next].high && next + 1 < _pieces.size();) {
      const Answer on = Descend(to, here.parameter, _pieces[++next]);
      if (on.distance >= here.distance)
        break;
      here = on;
    }
    for (std::size_t next = i; here.parameter <= _pieces[next].low && next > 0;) {
      const Answer on = Descend(to, here.parameter, _pieces[--next]);
      if (on.distance >= here.distance)
        break;
      here = on;
    }
    if (best.distance < 0 || here.distance < best.distance)
      best = here;
  }
  return best;
}

bool VEXNearestOnCurve::IsFoot(const VEXMathPoint& to, const Answer& answer, double tolerance) const {
  if (answer.distance <= tolerance)
    return true;
  const double end = 1e-9 * (_high - _low);
  if (answer.parameter > _low + end && answer.parameter < _high - end)
    return true;
  gp_Pnt p;
  gp_Vec d;
  _curve->D1(answer.parameter, p, d);
  return std::abs(VEXFromKernel(d).Norm() > 0 ? VEXFromKernel(d) * (to - answer.point) / VEXFromKernel(d).Norm() : 0) <=
         1e-6 * answer.distance;
}

std::vector<VEXNearestOnCurve::Answer> VEXNearestOnCurve::FindFeet(const VEXMathPoint& to, double tolerance) const {
  std::vector<Answer> feet;
  for (const Answer& answer : LocalAnswers(to, 64)) {
    const bool known = std::any_of(feet.begin(), feet.end(), [&](const Answer& foot) {
      return foot.point.DistanceTo(answer.point) <= 1e-7 + 1e-9 * answer.distance;
    });
    if (!known && IsFoot(to, answer, tolerance))
      feet.push_back(answer);
  }
  return feet;
}
