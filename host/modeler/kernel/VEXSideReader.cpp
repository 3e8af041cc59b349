/*
 * Turns one side of a B-spline surface into polynomials, so that points and derivatives there are
 * quick to read. The constructor does the slow work: ReadLines reduces the surface to one row of
 * control points for each derivative across the side, and AddTerms expands these rows into powers
 * on each arc between knots. Eval then picks the arc, sums the powers and, for a rational surface,
 * divides by the weights at the end.
 */
#include "VEXSideReader.h"

#include <BSplCLib.hxx>
#include <PLib.hxx>

#include <algorithm>

#include "VEXBorderRows.h"
#include "VEXError.h"

namespace {

std::size_t TermIndex(int i) { return static_cast<std::size_t>(i); }

/// The rule for quotients: lower derivatives first.
void DivideByWeights(VEXSurfaceJet& jet, const double (&weights)[4][4], int most) {
  for (int u = 0; u <= most; ++u)
    for (int v = 0; u + v <= most; ++v) {
      // The entry holds a derivative of point times weight. With value 6, weight 2 and their
      // derivatives 5 and 1, the point is 6 / 2 = 3 and its derivative (5 - 3 * 1) / 2 = 1.
      gp_Vec& value = jet[TermIndex(u)][TermIndex(v)];
      for (int i = 0; i <= u; ++i)
        for (int j = 0; j <= v; ++j)
          if (i + j > 0)
            value -= jet[TermIndex(u - i)][TermIndex(v - j)] * (PLib::Bin(u, i) * PLib::Bin(v, j) * weights[i][j]);
      value /= weights[0][0];
    }
}

} // namespace

VEXSideReader::VEXSideReader(const Geom_BSplineSurface& surface, const VEXSide& side, int order)
    : _isAlongU(side.isAlongU), _isRational(surface.IsURational() || surface.IsVRational()),
      _lines(std::max(1, order) + 1) {
  const VEXSplineKnots along = _isAlongU ? VEXKnotsAcross(surface) : VEXKnotsAlong(surface);
  // AddTerms relies on _degree and _knots, so both are set before it.
  _degree = along.degree;
  _knots = along.at;
  AddTerms(along, ReadLines(surface, side.isHigh));
}

/// The control points of the side, then those of each derivative across.
std::vector<VEXSideReader::Weighted> VEXSideReader::ReadLines(const Geom_BSplineSurface& surface, bool isHigh) const {
  const VEXSplineKnots across = _isAlongU ? VEXKnotsAlong(surface) : VEXKnotsAcross(surface);
  const int columns = _isAlongU ? surface.NbUPoles() : surface.NbVPoles();
  std::vector<Weighted> lines(TermIndex(_lines * columns));
  VEXSplineBasis basis(across);
  for (int k = 0, first; k < _lines; ++k) {
    const std::vector<double> factors = basis.GetWeights(isHigh ? across.at.back() : across.at.front(), first, k);
    // Rows with a zero factor add nothing. If k is above the degree across, all factors are zero
    // and so is the line.
    for (int i = 0; i <= across.degree; ++i)
      for (int j = 0; j < columns && factors[TermIndex(i)] != 0; ++j) {
        const int row = first + i + 1, atU = _isAlongU ? j + 1 : row, atV = _isAlongU ? row : j + 1;
        // Points are multiplied by their weights because only then are derivatives plain sums; the
        // division waits until Eval.
        const double factor = factors[TermIndex(i)] * (_isRational ? surface.Weight(atU, atV) : 1);
        const gp_Pnt& pole = surface.Pole(atU, atV);
        Weighted& sum = lines[TermIndex(k * columns + j)];
        sum = sum + Weighted{{pole.X(), pole.Y()}, {pole.Z(), 1}} * factor;
      }
  }
  return lines;
}

void VEXSideReader::AddTerms(const VEXSplineKnots& along, const std::vector<Weighted>& lines) {
  const int columns = along.CountPoles();
  const std::vector<double> flat = along.GetFlat();
  // This array lies on the memory of flat and does not copy it, so flat must stay unchanged while
  // it is used.
  const TColStd_Array1OfReal flatKnots(flat.front(), 1, static_cast<int>(flat.size()));
  math_Matrix powers(1, _degree + 1, 1, _degree + 1);
  _terms.reserve(TermIndex(along.CountArcs() * _lines * (_degree + 1)));
  for (int arc = 0, first; arc < along.CountArcs(); ++arc) {
    // Powers count from the middle of the arc, which keeps t within half its length and rounding
    // small.
    const double middle = (_knots[TermIndex(arc)] + _knots[TermIndex(arc + 1)]) / 2;
    if (BSplCLib::EvalBsplineBasis(_degree, _degree + 1, flatKnots, middle, first, powers) != 0)
      throw VEXError("A spline cannot be evaluated on these knots");
    for (int k = 0; k < _lines; ++k) {
      double factorial = 1;
      for (int power = 0; power <= _degree; factorial *= ++power) {
        Weighted term{};
        // Derivatives at the middle, divided by the factorial, are the coefficients of the powers.
        // The kernel counts first from 1, hence the - 1.
        for (int j = 0; j <= _degree; ++j)
          term = term + lines[TermIndex(k * columns + first - 1 + j)] * (powers(power + 1, j + 1) / factorial);
        _terms.push_back(term);
      }
    }
  }
}

/// The value of a polynomial and its derivatives, each by its factorial. That their number is known takes half the
/// time.
template <int derivatives>
void VEXSideReader::EvalTerms(const Weighted* terms, int degree, double t, Weighted* values) {
  Weighted sums[derivatives + 1] = {};
  for (int power = degree; power >= 0; --power) {
    // From high to low, since each sum needs the one below it from before this step. For 1 + 2t +
    // 3t² at t = 1 the sums end as 6, 8 and 3: the value, the slope and half the second
    // derivative.
    for (int l = derivatives; l > 0; --l)
      sums[l] = sums[l] * t + sums[l - 1];
    sums[0] = sums[0] * t + terms[power];
  }
  std::copy(std::begin(sums), std::end(sums), values);
}

VEXSurfaceJet VEXSideReader::Eval(double at, int order) const {
  constexpr decltype(&EvalTerms<0>) evalTerms[] = {EvalTerms<0>, EvalTerms<1>, EvalTerms<2>, EvalTerms<3>};
  // The outer knots are left out of the search, so a place beyond an end is read from the last arc
  // there. On knots 0, 1, 2 the place 1 gives arc 1, and so does 2.5.
  const auto above = std::upper_bound(_knots.begin() + 1, _knots.end() - 1, at); // on a knot the arc above is meant
  const int arc = static_cast<int>(above - _knots.begin()) - 1;
  const double t = at - (*above + *(above - 1)) / 2;
  // May not exceed the order given to the constructor, nor 3, the limit of the table and the jet.
  const int highest = std::max(1, order);
  VEXSurfaceJet jet;
  double weights[4][4];
  for (int k = 0; k <= highest; ++k) {
    Weighted sums[4];
    // Only derivatives of this total order are read, so each line further across needs one less
    // along.
    const int most = highest - k;
    evalTerms[most](&_terms[TermIndex((arc * _lines + k) * (_degree + 1))], _degree, t, sums);
    double factorial = 1;
    for (int l = 0; l <= most; factorial *= ++l) {
      const auto [u, v] = _isAlongU ? std::pair(l, k) : std::pair(k, l);
      jet[TermIndex(u)][TermIndex(v)] = gp_Vec(sums[l].xy[0], sums[l].xy[1], sums[l].zw[0]) * factorial;
      weights[u][v] = sums[l].zw[1] * factorial;
    }
  }
  if (_isRational)
    DivideByWeights(jet, weights, highest);
  return jet;
}
