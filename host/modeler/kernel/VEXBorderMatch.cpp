#include "VEXBorderMatch.h"

#include <limits>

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

/// The rows of control points next to the border, as functions along it.
class Rows {
public:
  Rows(const Surface& surface, const VEXBorderTarget& target, const VEXBorderMatch& match)
      : _surface(surface), _target(target), _order(match.order), _allowed(match.allowed),
        _rational(surface->IsURational() || surface->IsVRational()), _across(KnotsOf(surface, true)) {
    if (_rational)
      _weights = MakeWeights();
  }

  VEXFitSource GetSource() const {
    return {(_order + 1) * GetDimension(), _target.GetBreaks(), [this](double at, int) { return Eval(at); },
            [this](double at, const std::vector<double>& fitted) { return Compare(Eval(at), fitted); },
            Geom_BSplineSurface::MaxDegree()}; // as smooth as can be
  }
  int GetDimension() const { return 3 + _rational; }
  gp_Pnt GetPoint(const std::vector<double>& rows, int i) const {
    const double* const p = &rows[static_cast<std::size_t>(i * GetDimension())];
    const double weight = _rational ? p[3] : 1;
    return {p[0] / weight, p[1] / weight, p[2] / weight};
  }

private:
  /// In parts of what the errors allow: that of an order comes from all rows up to it, and falls with their distance.
  double Compare(const std::vector<double>& real, const std::vector<double>& fitted) const {
    const double step = _order > 0 ? GetPoint(real, 0).Distance(GetPoint(real, 1)) / 2 : 1;
    double allowed = std::numeric_limits<double>::infinity(), most = 0;
    for (int i = _order; i >= 0; --i) {
      allowed = std::min(allowed, _allowed[static_cast<std::size_t>(i)] * std::pow(step, i));
      most = std::max(most, GetPoint(real, i).Distance(GetPoint(fitted, i)) / allowed);
    }
    return most;
  }

  std::vector<double> Eval(double at) const {
    std::vector<std::vector<double>> derivatives;
    for (const gp_Vec& value : _target.GetAcross(at, VEXReadBorder(*_surface, at, _order)))
      derivatives.push_back({value.X(), value.Y(), value.Z()});
    if (_rational)
      VEXTakeWeightsIn(derivatives, GetWeights(at));
    std::vector<double> rows;
    for (const std::vector<double>& pole : VEXEndPoles(_across, false, derivatives))
      rows.insert(rows.end(), pole.begin(), pole.end());
    return rows;
  }

  std::vector<double> GetWeights(double at) const {
    std::vector<double> weights;
    for (int k = 0; k <= _order; ++k)
      weights.push_back(k == 0 ? _weights->Value(_across.at.front(), at).X()
                               : _weights->DN(_across.at.front(), at, k, 0).X());
    return weights;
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
  std::array<double, 4> _allowed;
  bool _rational;
  VEXSplineKnots _across;
};

/// The surface on the knots of the rows, which take the place of its own.
Surface Assemble(const Surface& surface, const Rows& rows, const VEXFitted& fit, const VEXBorderMatch& match) {
  Surface made = VEXChangeDegree(surface, surface->UDegree(), fit.knots.degree);
  made->InsertVKnots(fit.knots.GetKnots(), fit.knots.GetTimes(), 0, false);
  const int across = made->NbUPoles();
  for (int j = 1; j <= made->NbVPoles(); ++j) {
    VEXNet moves{across, 1, std::vector<VEXMathVector>(static_cast<std::size_t>(across))};
    std::vector<char> mayMove(static_cast<std::size_t>(across), match.spread);
    std::fill(mayMove.end() - match.opposite - 1, mayMove.end(), false);
    const auto column = fit.poles.begin() + (j - 1) * fit.dimension;
    const std::vector<double> wanted(column, column + fit.dimension);
    for (int i = 0; i <= match.order; ++i) {
      moves.values[static_cast<std::size_t>(i)] = VEXFromKernel(gp_Vec(made->Pole(i + 1, j), rows.GetPoint(wanted, i)));
      mayMove[static_cast<std::size_t>(i)] = false;
    }
    if (match.spread) // as far as the net goes
      VEXSmooth(moves, mayMove, std::pow(across, 4));
    for (int i = 1; i <= across; ++i)
      made->SetPole(i, j, made->Pole(i, j).Translated(VEXToKernel(moves.values[static_cast<std::size_t>(i - 1)])));
  }
  return made;
}

/// The largest error along the border, also between its knots, in parts of what is allowed.
double GetWorst(const VEXBorderTarget& target, const Surface& surface, const VEXBorderMatch& match) {
  double most = 0;
  const int samples = 4 * (surface->VDegree() + 1);
  for (int arc = 1; arc < surface->NbVKnots(); ++arc)
    for (int k = 0; k <= samples; ++k) {
      const double low = surface->VKnot(arc), high = surface->VKnot(arc + 1);
      std::size_t order = 0;
      for (const double error : target.GetErrors(low + (high - low) * k / samples, *surface, match.order))
        most = std::max(most, VEXFinite(error) / match.allowed[order++]);
    }
  return most;
}

} // namespace

VEXBorderJet VEXReadBorder(const Geom_BSplineSurface& surface, double at, int order) {
  const double border = surface.UKnot(1);
  VEXBorderJet jet{{gp_Vec(surface.Value(border, at).XYZ())}, surface.DN(border, at, 0, 1)};
  for (int k = 1; k <= order; ++k)
    jet.across.push_back(surface.DN(border, at, k, 0));
  return jet;
}

Handle(Geom_BSplineSurface) VEXMatchBorder(const Handle(Geom_BSplineSurface)& source, const VEXBorderTarget& target,
                                           const VEXBorderMatch& match) {
  if (match.order > target.GetHighestOrder())
    throw VEXError("The target of a border cannot give it this continuity");
  return VEXGuard([&] {
    Surface surface = PrepareAcross(source, match);
    DivideAlong(surface, match.arcs);
    // At first on its own knots; then with a degree that bends well, and on as many knots as it takes.
    int mostArcs = 0;
    for (double tolerance = 1; tolerance > 1e-6;) {
      const Rows rows(surface, target, match);
      const VEXFitted fit = VEXFitWithin(rows.GetSource(), KnotsOf(surface, false), tolerance, mostArcs);
      const Surface made = Assemble(surface, rows, fit, match);
      const double worst = GetWorst(target, made, match);
      if (worst <= 1)
        return made;
      if (mostArcs == 0) {
        const bool oneArc = surface->NbVKnots() == 2 && target.GetBreaks().size() == 2;
        const int bending = oneArc ? 5 : 3; // with several arcs there will be control points enough
        surface = VEXChangeDegree(surface, surface->UDegree(), std::max(bending, surface->VDegree()));
        mostArcs = surface->NbVKnots() + 200;
        tolerance = 0.7 * fit.deviation / worst;
      } else {
        surface->InsertVKnots(fit.knots.GetKnots(), fit.knots.GetTimes(), 0, false);
        tolerance = std::min(tolerance / 2, 0.7 * fit.deviation / worst);
      }
    }
    throw VEXError("The border cannot follow its target within the tolerances of the part");
  });
}
