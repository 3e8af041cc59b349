#include "VEXBorderMatch.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "VEXKernelGuard.h"
#include "VEXNetSmoothing.h"
#include "VEXSplineDegree.h"

namespace {

using Surface = Handle(Geom_BSplineSurface);

VEXSplineKnots KnotsOf(const Surface& s, bool u) {
  const TColStd_Array1OfReal& at = u ? s->UKnots() : s->VKnots();
  const TColStd_Array1OfInteger& times = u ? s->UMultiplicities() : s->VMultiplicities();
  return {u ? s->UDegree() : s->VDegree(), {at.begin(), at.end()}, {times.begin(), times.end()}};
}

/// With control points for both borders, and a degree that can bend so far.
Surface PrepareAcross(const Surface& surface, const VEXBorderMatch& match) {
  Surface prepared = surface;
  const int rows = match.order + match.opposite + 2, least = std::max(match.order, match.opposite);
  int degree = match.degree > 0 ? match.degree : surface->UDegree();
  for (degree = std::max(degree, least);; ++degree) {
    if (degree != surface->UDegree())
      prepared = VEXChangeDegree(surface, degree, surface->VDegree());
    if (prepared->NbUPoles() >= rows)
      return prepared;
  }
}

/// The longest arcs along the border are halved until there are so many.
void DivideAlong(const Surface& surface, int arcs) {
  while (surface->NbVKnots() <= arcs) {
    int longest = 1;
    for (int i = 2; i < surface->NbVKnots(); ++i)
      if (surface->VKnot(i + 1) - surface->VKnot(i) >
          (surface->VKnot(longest + 1) - surface->VKnot(longest)) * (1 + 1e-9))
        longest = i;
    surface->InsertVKnot((surface->VKnot(longest) + surface->VKnot(longest + 1)) / 2, 1, 0, false);
  }
}

/// The rows of control points next to the border that the target asks for, as functions along it.
class Rows {
public:
  Rows(const Surface& surface, const VEXBorderTarget& target, int order)
      : _surface(surface), _target(target), _order(order), _rational(surface->IsURational() || surface->IsVRational()) {
    const VEXSplineKnots across = KnotsOf(surface, true);
    std::vector<std::vector<double>> units(Size(order + 1), std::vector<double>(Size(order + 1)));
    for (int k = 0; k <= order; ++k)
      units[Size(k)][Size(k)] = 1;
    _fromDerivatives = VEXEndPoles(across, false, units);
    if (_rational)
      _weights = MakeWeights();
  }

  /// The control points of the rows on the knots of the surface.
  std::vector<double> Fit() const {
    const VEXSplineKnots along = KnotsOf(_surface, false);
    const std::vector<double> at = VEXFitParameters(along);
    std::vector<double> values;
    for (const double t : at)
      Append(t, values);
    std::vector<VEXHeldValue> held;
    for (const double end : {along.at.front(), along.at.back()}) {
      held.push_back({end, 0, {}});
      Append(end, held.back().value);
    }
    return VEXFitPoles(along, (_order + 1) * GetDimension(), at, values, held);
  }
  gp_Pnt GetPoint(const std::vector<double>& fitted, int row, int column) const {
    const double* const p = &fitted[Size((column * (_order + 1) + row) * GetDimension())];
    const double weight = _rational ? p[3] : 1;
    return {p[0] / weight, p[1] / weight, p[2] / weight};
  }

private:
  static std::size_t Size(int i) { return static_cast<std::size_t>(i); }
  int GetDimension() const { return 3 + _rational; }

  void Append(double at, std::vector<double>& values) const {
    std::vector<std::vector<double>> derivatives;
    for (const gp_Vec& value : _target.GetAcross(at, VEXReadBorder(*_surface, at, _order)))
      derivatives.push_back({value.X(), value.Y(), value.Z()});
    if (_rational) {
      std::vector<double> weights;
      for (const gp_Vec& weight : VEXReadBorder(*_weights, at, _order).across)
        weights.push_back(weight.X());
      VEXTakeWeightsIn(derivatives, weights);
    }
    for (const std::vector<double>& factors : _fromDerivatives)
      for (int d = 0; d < GetDimension(); ++d) {
        double sum = 0;
        for (std::size_t k = 0; k < factors.size(); ++k)
          sum += factors[k] * derivatives[k][Size(d)];
        values.push_back(sum);
      }
  }

  Surface MakeWeights() const {
    TColgp_Array2OfPnt poles(1, _surface->NbUPoles(), 1, _surface->NbVPoles());
    for (int i = 1; i <= poles.ColLength(); ++i)
      for (int j = 1; j <= poles.RowLength(); ++j)
        poles(i, j) = gp_Pnt(_surface->Weight(i, j), 0, 0);
    return new Geom_BSplineSurface(poles, _surface->UKnots(), _surface->VKnots(), _surface->UMultiplicities(),
                                   _surface->VMultiplicities(), _surface->UDegree(), _surface->VDegree());
  }

  Surface _surface, _weights;
  const VEXBorderTarget& _target;
  int _order;
  bool _rational;
  std::vector<std::vector<double>> _fromDerivatives; // at the border, for each row
};

/// Whether the side of a surface across its border is a single point, which is one end of the border.
bool IsPole(const Surface& surface, int column) {
  constexpr double near = 1e-6;
  for (int i = 2; i <= surface->NbUPoles(); ++i)
    if (surface->Pole(i, column).Distance(surface->Pole(1, column)) > near)
      return false;
  return true;
}

/// The surface with these rows, and with others that give way for them.
Surface Move(const Surface& surface, const VEXBorderTarget& target, const VEXBorderMatch& match) {
  const Rows rows(surface, target, match.order);
  const std::vector<double> fitted = rows.Fit();
  const Surface made = Handle(Geom_BSplineSurface)::DownCast(surface->Copy());
  const int across = match.spread ? made->NbUPoles() : match.order + 1;
  std::vector<char> mayMove(static_cast<std::size_t>(across), true);
  std::fill_n(mayMove.begin(), match.order + 1, false);
  if (match.spread)
    std::fill(mayMove.end() - match.opposite - 1, mayMove.end(), false);
  for (int j = 1; j <= made->NbVPoles(); ++j) {
    VEXNet moves{across, 1, std::vector<VEXMathVector>(static_cast<std::size_t>(across))};
    for (int i = 0; i <= match.order; ++i)
      moves.values[static_cast<std::size_t>(i)] =
          VEXFromKernel(gp_Vec(made->Pole(i + 1, j), rows.GetPoint(fitted, i, j - 1)));
    if (match.spread) // as far as the net goes
      VEXSmooth(moves, mayMove, std::pow(across, 4));
    if ((j == 1 || j == made->NbVPoles()) && IsPole(surface, j)) { // it goes along whole
      const gp_Pnt pole = rows.GetPoint(fitted, 0, j - 1);
      for (int i = 1; i <= made->NbUPoles(); ++i)
        made->SetPole(i, j, pole);
      continue;
    }
    for (int i = 1; i <= across; ++i)
      made->SetPole(i, j, made->Pole(i, j).Translated(VEXToKernel(moves.values[static_cast<std::size_t>(i - 1)])));
  }
  return made;
}

/// Places from end to end, closer at the ends, where a fit strays most, and places in each arc that the target has
/// there: it may be shorter than their steps.
std::vector<double> PlacesBetween(double low, double high, int samples, const std::vector<VEXFitBreak>& breaks) {
  std::vector<double> places;
  for (int k = 0; k <= samples; ++k)
    places.push_back(low + (high - low) * (1 - std::cos(M_PI * k / samples)) / 2);
  double last = low;
  for (const VEXFitBreak& one : breaks)
    if (one.at > low && one.at < high) {
      places.insert(places.end(), {(last + one.at) / 2, one.at});
      last = one.at;
    }
  if (last > low)
    places.push_back((last + high) / 2);
  return places;
}

/// Whether an arc lies right beside a border that is held, too: where both disagree, finer arcs only make it worse.
bool IsBesideHeld(const Surface& surface, int arc, const VEXBorderMatch& match) {
  constexpr double beside = 0.15; // of the border
  const double start = surface->VKnot(1), end = surface->VKnot(surface->NbVKnots());
  return (match.isHeldBeside[0] && surface->VKnot(arc + 1) - start <= beside * (end - start)) ||
         (match.isHeldBeside[1] && end - surface->VKnot(arc) <= beside * (end - start));
}

/// For each arc along the border the largest error, in parts of what is allowed. Its ends are read a hair inside: at a
/// corner there both surfaces may tell different sides of it.
std::vector<double> Measure(const VEXBorderTarget& target, const std::vector<VEXFitBreak>& breaks,
                            const Surface& surface, const VEXBorderMatch& match) {
  std::vector<double> errors;
  const int samples = 2 * (surface->VDegree() + 1);
  for (int arc = 1; arc < surface->NbVKnots(); ++arc) {
    const int order = IsBesideHeld(surface, arc, match) ? 0 : match.order;
    double most = 0;
    const double hair = 1e-6 * (surface->VKnot(arc + 1) - surface->VKnot(arc));
    const double low = surface->VKnot(arc) + hair, high = surface->VKnot(arc + 1) - hair;
    for (const double at : PlacesBetween(low, high, samples, breaks)) {
      std::size_t k = 0;
      for (const double error : target.GetErrors(at, *surface, order))
        most = std::max(most, VEXFinite(error) / match.allowed[k++]);
    }
    errors.push_back(most);
  }
  return errors;
}

/// Where an arc gets a knot, and how often it counts: at a corner of the target, also at its own ends, else at the
/// joint nearest to its middle, else there.
std::pair<double, int> SplitOf(const Surface& surface, int arc, const std::vector<VEXFitBreak>& breaks) {
  const double low = surface->VKnot(arc), high = surface->VKnot(arc + 1), middle = (low + high) / 2;
  const double near = 1e-7 * (high - low);
  std::pair<double, int> best(middle, 1);
  double nearest = high - low;
  for (const VEXFitBreak& one : breaks) {
    if (one.at < low - near || one.at > high + near)
      continue;
    const int times = std::clamp(surface->VDegree() - one.continuity, 1, surface->VDegree());
    const bool isAtLow = one.at <= low + near, isAtHigh = one.at >= high - near;
    if (isAtLow || isAtHigh) {
      const int knot = isAtLow ? arc : arc + 1;
      if (one.continuity < 2 && surface->VMultiplicity(knot) < times)
        return {surface->VKnot(knot), times};
    } else if (one.continuity < 2) {
      return {one.at, times};
    } else if (std::abs(one.at - middle) < nearest) {
      nearest = std::abs(one.at - middle);
      best = {one.at, 1};
    }
  }
  return best;
}

} // namespace

VEXBorderJet VEXReadBorder(const Geom_BSplineSurface& surface, double at, int order) {
  const double border = surface.UKnot(1);
  gp_Pnt point;
  gp_Vec along, d[3], mixed[3], skipped[3];
  if (order <= 1)
    surface.D1(border, at, point, d[0], along);
  else if (order == 2)
    surface.D2(border, at, point, d[0], along, d[1], skipped[0], mixed[0]);
  else
    surface.D3(border, at, point, d[0], along, d[1], skipped[0], mixed[0], d[2], skipped[1], mixed[1], mixed[2]);
  VEXBorderJet jet{{gp_Vec(point.XYZ())}, along};
  jet.across.insert(jet.across.end(), d, d + order);
  return jet;
}

Handle(Geom_BSplineSurface)
    VEXMatchBorder(Handle(Geom_BSplineSurface) & surface, const VEXBorderTarget& target, const VEXBorderMatch& match) {
  if (match.order > target.GetHighestOrder())
    throw VEXError("The target of a border cannot give it this continuity");
  return VEXGuard([&] {
    surface = PrepareAcross(surface, match);
    DivideAlong(surface, match.arcs);
    const std::vector<VEXFitBreak> breaks = target.GetBreaks();
    const int mostArcs = surface->NbVKnots() + 200;
    double before = std::numeric_limits<double>::infinity();
    for (bool bends = false; surface->NbVKnots() <= mostArcs;) {
      const Surface made = Move(surface, target, match);
      const std::vector<double> errors = Measure(target, breaks, made, match);
      const double worst = *std::max_element(errors.begin(), errors.end());
      if (worst <= 1)
        return made;
      const int bending = surface->NbVKnots() == 2 && breaks.size() == 2 ? 5 : 3;
      if (!std::exchange(bends, true) && surface->VDegree() < bending) {
        surface = VEXChangeDegree(surface, surface->UDegree(), bending);
        continue;
      }
      // What hardly gets better comes from beside: then few arcs are all halved, of many those next to it. Beside a
      // held border it may never get better
      const int few = match.isHeldBeside[0] || match.isHeldBeside[1] ? 8 : 50;
      const bool comesFromBeside = worst > std::exchange(before, worst) / 4;
      const int arcs = static_cast<int>(errors.size());
      const auto isOff = [&](int arc) {
        return arc >= 1 && arc <= arcs && errors[static_cast<std::size_t>(arc - 1)] > 1;
      };
      for (int arc = arcs; arc >= 1; --arc)
        if (isOff(arc) || (comesFromBeside && (arcs <= few || isOff(arc - 1) || isOff(arc + 1)))) {
          const auto [at, times] = SplitOf(surface, arc, breaks);
          surface->InsertVKnot(at, times, 0, false);
        }
    }
    throw VEXError("The border cannot follow its target within the tolerances of the part");
  });
}
