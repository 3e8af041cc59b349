#include "VEXBorderRows.h"

#include <algorithm>

#include "VEXKernelGuard.h"
#include "VEXSplineDegree.h"

namespace {

std::size_t RowIndex(int i) { return static_cast<std::size_t>(i); }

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
  const double same = 1e-9 * (knots.at.back() - knots.at.front());
  isAlongU ? surface->InsertUKnot(at, times, same, false) : surface->InsertVKnot(at, times, same, false);
}

std::vector<VEXBorderKnot> VEXKnotsBeside(int degree, int rows) {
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
  for (const double end : {along.at.front(), along.at.back()}) {
    held.push_back({end, 0, {}});
    Append(end, held.back().value);
  }
  _fitted = VEXFitPoles(along, (_order + 1) * GetDimension(), at, values, held);
}

gp_Pnt VEXBorderRows::GetPoint(int row, int column) const {
  const double* const p = &_fitted[RowIndex((column * (_order + 1) + row) * GetDimension())];
  const double weight = _rational ? p[3] : 1;
  return {p[0] / weight, p[1] / weight, p[2] / weight};
}

void VEXBorderRows::Append(double at, std::vector<double>& values) const {
  const VEXBorderValues across = _target.GetAcross(at, VEXReadBorder(_side, at, _order));
  std::vector<std::vector<double>> weighted;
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

Handle(Geom_BSplineSurface) VEXBorderRows::MakeWeights() const {
  TColgp_Array2OfPnt poles(1, _surface->NbUPoles(), 1, _surface->NbVPoles());
  for (int i = 1; i <= poles.ColLength(); ++i)
    for (int j = 1; j <= poles.RowLength(); ++j)
      poles(i, j) = gp_Pnt(_surface->Weight(i, j), 0, 0);
  return new Geom_BSplineSurface(poles, _surface->UKnots(), _surface->VKnots(), _surface->UMultiplicities(),
                                 _surface->VMultiplicities(), _surface->UDegree(), _surface->VDegree());
}

bool VEXIsPole(const Geom_BSplineSurface& surface, int column) {
  constexpr double near = 1e-6;
  for (int i = 2; i <= surface.NbUPoles(); ++i)
    if (surface.Pole(i, column).Distance(surface.Pole(1, column)) > near)
      return false;
  return true;
}

/// The ends of an arc are read a hair inside: at a corner there both surfaces may tell different sides of it.
std::vector<double> VEXMeasureBorder(const VEXBorderTarget& target, const std::vector<VEXFitBreak>& breaks,
                                     const Geom_BSplineSurface& surface, const VEXBorderMatch& match,
                                     const VEXBorderEnds& ends) {
  std::vector<double> errors;
  const VEXSideReader side(surface, {}, match.order);
  const double range = surface.UKnot(surface.NbUKnots()) - surface.UKnot(1);
  const int samples = 2 * (surface.VDegree() + 1);
  const double start = surface.VKnot(1), length = surface.VKnot(surface.NbVKnots()) - start;
  for (int arc = 1; arc < surface.NbVKnots(); ++arc) {
    double most = 0;
    const double hair = 1e-6 * (surface.VKnot(arc + 1) - surface.VKnot(arc));
    const double low = surface.VKnot(arc) + hair, high = surface.VKnot(arc + 1) - hair;
    for (const double at : PlacesBetween(low, high, samples, breaks)) {
      const int order = std::min(match.order, ends.Count((at - start) / length) - 1);
      std::size_t k = 0;
      if (order >= 0)
        for (double error : target.GetErrors(at, VEXReadBorder(side, at, order), range)) {
          if (k == 1 && match.mayFold)
            error = std::min(error, M_PI - error);
          const double parts = VEXFinite(error) / match.allowed[k++];
          most = std::max(most, k > 2 ? std::sqrt(parts) : parts);
        }
    }
    errors.push_back(most);
  }
  return errors;
}

namespace {

/// An arc goes where the longer one beside it goes, if that is far longer than itself: then that one leads, else
/// itself.
int FindLeadingArc(const Geom_BSplineSurface& surface, int arc) {
  constexpr double far = 8;
  const auto length = [&](int one) { return surface.VKnot(one + 1) - surface.VKnot(one); };
  const int before = std::max(arc - 1, 1), after = std::min(arc + 1, surface.NbVKnots() - 1);
  const int longer = length(before) > length(after) ? before : after;
  return length(longer) > far * length(arc) ? longer : arc;
}

} // namespace

std::vector<VEXBorderKnot> VEXSplitArc(const Geom_BSplineSurface& surface, int arc, double error, int degree,
                                       const std::vector<VEXFitBreak>& breaks) {
  const double low = surface.VKnot(arc), high = surface.VKnot(arc + 1), middle = (low + high) / 2;
  const double near = 1e-7 * (high - low);
  const int most = std::max(surface.VDegree(), degree);
  std::vector<VEXBorderKnot> joints;
  for (const VEXFitBreak& one : breaks) {
    const bool isAtLow = std::abs(one.at - low) <= near, isAtHigh = std::abs(one.at - high) <= near;
    const int there = isAtLow ? surface.VMultiplicity(arc) : isAtHigh ? surface.VMultiplicity(arc + 1) : 0;
    // Where the curvature jumps a higher degree needs more knots to follow exactly, but mostly the jump is small.
    const bool isExact = one.continuity < 1 || (one.continuity < 2 && there >= degree - one.continuity);
    const int times = std::min((isExact ? most : degree) - one.continuity, most);
    if (one.at > low - near && one.at < high + near && times > there)
      joints.push_back({isAtLow ? low : isAtHigh ? high : one.at, times});
  }
  if (joints.empty() && surface.VDegree() >= degree) {
    if (const int leading = FindLeadingArc(surface, arc); leading != arc)
      return VEXSplitArc(surface, leading, error, degree, breaks);
    joints.push_back({middle, 1});
  }
  const double halved = std::exp2(most + 1); // so many times less is a smooth arc off that gets a knot
  if (joints.size() > 1 && error <= halved)
    joints = {*std::min_element(joints.begin(), joints.end(), [&](const VEXBorderKnot& a, const VEXBorderKnot& b) {
      return std::pair(-a.times, std::abs(a.at - middle)) < std::pair(-b.times, std::abs(b.at - middle));
    })};
  return joints;
}
