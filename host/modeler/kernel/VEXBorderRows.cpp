/*
 * Turns what a target wants at the low u end of a surface, a point and derivatives across, into
 * the first `order + 1` rows of control points. The VEXBorderRows constructor samples the border
 * along v, has Append convert each sample into coordinates of control points, and fits splines to
 * them, from which GetPoint picks single points. The free functions read borders and provide the
 * degrees and knots that such rows need.
 */
#include "VEXBorderRows.h"

#include <algorithm>

#include "VEXSplineDegree.h"

namespace {

std::size_t RowIndex(int i) { return static_cast<std::size_t>(i); }

} // namespace

// Works for orders 0 to 3, as `d` holds three derivatives. Order 0 still takes D1, because `along`
// is needed, and d[0] is then left out of the jet.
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
  for (int k = 0; k < order; ++k)
    jet.across.push_back(d[k]);
  return jet;
}

VEXBorderJet VEXReadBorder(const VEXSideReader& side, double at, int order) {
  const VEXSurfaceJet read = side.Eval(at, order);
  VEXBorderJet jet{{}, read[0][1]};
  for (int k = 0; k <= order; ++k)
    jet.across.push_back(read[RowIndex(k)][0]);
  return jet;
}

VEXSplineKnots VEXKnotsAcross(const Geom_BSplineSurface& s) {
  const TColStd_Array1OfReal& at = s.UKnots();
  const TColStd_Array1OfInteger& times = s.UMultiplicities();
  return {s.UDegree(), {at.begin(), at.end()}, {times.begin(), times.end()}};
}

VEXSplineKnots VEXKnotsAlong(const Geom_BSplineSurface& s) {
  const TColStd_Array1OfReal& at = s.VKnots();
  const TColStd_Array1OfInteger& times = s.VMultiplicities();
  return {s.VDegree(), {at.begin(), at.end()}, {times.begin(), times.end()}};
}

Handle(Geom_BSplineSurface)
    VEXPrepareAcross(const Handle(Geom_BSplineSurface) & surface, const VEXBorderMatch& match, bool isAcrossV) {
  Handle(Geom_BSplineSurface) prepared = surface;
  // The border takes `order + 1` rows and the opposite one `opposite + 1`, and none can serve
  // both. Orders 2 and 0 need 4, so a single arc of degree 2, which has 3, goes up to degree 3.
  const int rows = match.order + match.opposite + 2, least = std::max(match.order, match.opposite);
  const int u = surface->UDegree(), v = surface->VDegree(), own = isAcrossV ? v : u;
  for (int degree = std::max(match.degree > 0 ? match.degree : own, least);; ++degree) {
    if (degree != own)
      prepared = VEXChangeDegree(surface, isAcrossV ? u : degree, isAcrossV ? degree : v);
    if ((isAcrossV ? prepared->NbVPoles() : prepared->NbUPoles()) >= rows)
      return prepared;
  }
}

void VEXInsertKnot(const Handle(Geom_BSplineSurface) & surface, bool isAlongU, double at, int times) {
  const VEXSplineKnots knots = isAlongU ? VEXKnotsAcross(*surface) : VEXKnotsAlong(*surface);
  // So close to an old knot a new one would leave a tiny arc; the old one is raised to `times`
  // instead.
  const double same = 1e-9 * (knots.at.back() - knots.at.front());
  isAlongU ? surface->InsertUKnot(at, times, same, false) : surface->InsertVKnot(at, times, same, false);
}

std::vector<VEXBorderKnot> VEXKnotsBeside(int degree, int rows) {
  // Degree 3 and 3 rows give knots at 1, 0.5 and 0.25, once each; degree 5 and 4 rows give 1 three
  // times and 0.5 once.
  const int mostTimes = std::max(1, degree - 2); // the surface stays smooth
  std::vector<VEXBorderKnot> knots;
  for (double at = 1; rows > 0; at /= 2) {
    knots.push_back({at, std::min(mostTimes, rows)});
    rows -= mostTimes;
  }
  return knots;
}

void VEXGiveRoomBeside(const Handle(Geom_BSplineSurface) & surface, bool isAlongU, bool atHigh, int rows, double part) {
  const VEXSplineKnots knots = isAlongU ? VEXKnotsAcross(*surface) : VEXKnotsAlong(*surface);
  const double low = knots.at.front(), high = knots.at.back(), reach = part * (high - low);
  for (const VEXBorderKnot& knot : VEXKnotsBeside(knots.degree, rows))
    VEXInsertKnot(surface, isAlongU, atHigh ? high - knot.at * reach : low + knot.at * reach, knot.times);
}

VEXBorderRows::VEXBorderRows(const Handle(Geom_BSplineSurface) & surface, const VEXBorderTarget& target, int order)
    : _surface(surface), _side(*surface, {}, order), _target(target), _order(order),
      _rational(surface->IsURational() || surface->IsVRational()) {
  // Control points at the end depend linearly on the derivatives there, so unit vectors yield the
  // factor of each derivative for each row. Append uses these and `_weights`, so both must be
  // ready before its first call.
  std::vector<std::vector<double>> units(RowIndex(order + 1), std::vector<double>(RowIndex(order + 1)));
  for (int k = 0; k <= order; ++k)
    units[RowIndex(k)][RowIndex(k)] = 1;
  _fromDerivatives = VEXEndPoles(VEXKnotsAcross(*surface), false, units);
  if (_rational)
    _weights = MakeWeights();

  const VEXSplineKnots along = VEXKnotsAlong(*surface);
  const std::vector<double> at = VEXFitParameters(along);
  std::vector<double> values;
  for (const double t : at)
    Append(t, values);
  std::vector<VEXHeldValue> held;
  // The ends are handed over as held values, apart from the samples that the fit only has to
  // approximate.
  for (const double end : {along.at.front(), along.at.back()}) {
    held.push_back({end, 0, {}});
    Append(end, held.back().value);
  }
  _fitted = VEXFitPoles(along, (_order + 1) * GetDimension(), at, values, held);
}

gp_Pnt VEXBorderRows::GetPoint(int row, int column) const {
  // Values lie column by column, in each the rows from the border on: with order 1 and three
  // coordinates, row 1 of column 2 starts at (2 * 2 + 1) * 3 = 15.
  const double* const p = &_fitted[RowIndex((column * (_order + 1) + row) * GetDimension())];
  const double weight = _rational ? p[3] : 1;
  return {p[0] / weight, p[1] / weight, p[2] / weight};
}

void VEXBorderRows::Append(double at, std::vector<double>& values) const {
  const VEXBorderValues across = _target.GetAcross(at, VEXReadBorder(_side, at, _order));
  std::vector<std::vector<double>> weighted;
  // In a rational surface only the weighted coordinates are linear in the control points, so the
  // weights and their derivatives must be multiplied in before the factors apply. GetPoint divides
  // by the weight again.
  if (_rational) {
    for (const gp_Vec& value : across)
      weighted.push_back({value.X(), value.Y(), value.Z()});
    std::vector<double> weights;
    for (const gp_Vec& weight : VEXReadBorder(*_weights, at, _order).across)
      weights.push_back(weight.X());
    VEXTakeWeightsIn(weighted, weights);
  }
  for (const std::vector<double>& factors : _fromDerivatives)
    for (int d = 0; d < GetDimension(); ++d) {
      double sum = 0;
      for (std::size_t k = 0; k < factors.size(); ++k)
        sum += factors[k] * (_rational ? weighted[k][RowIndex(d)] : across[k].Coord(d + 1));
      values.push_back(sum);
    }
}

// The weight poses as x of a surface that has the same knots but no weights itself, so
// VEXReadBorder can tell its derivatives across, too.
Handle(Geom_BSplineSurface) VEXBorderRows::MakeWeights() const {
  TColgp_Array2OfPnt poles(1, _surface->NbUPoles(), 1, _surface->NbVPoles());
  for (int i = 1; i <= poles.ColLength(); ++i)
    for (int j = 1; j <= poles.RowLength(); ++j)
      poles(i, j) = gp_Pnt(_surface->Weight(i, j), 0, 0);
  return new Geom_BSplineSurface(poles, _surface->UKnots(), _surface->VKnots(), _surface->UMultiplicities(),
                                 _surface->VMultiplicities(), _surface->UDegree(), _surface->VDegree());
}

// `column` counts from 1. Comparing with the first point, not the previous one, keeps small gaps
// from adding up along the column.
bool VEXIsPole(const Geom_BSplineSurface& surface, int column) {
  constexpr double near = 1e-6;
  for (int i = 2; i <= surface.NbUPoles(); ++i)
    if (surface.Pole(i, column).Distance(surface.Pole(1, column)) > near)
      return false;
  return true;
}
