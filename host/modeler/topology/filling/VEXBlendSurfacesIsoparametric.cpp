/*
 * Builds a blend directly from the control points of the adjoining surfaces, without fitting. Each
 * border is read as a row of points and, if tangency or curvature is asked for, rows of
 * derivatives across it, all brought to parameters from 0 to 1. One factor for each side scales
 * the derivatives to the width of the gap. Each side then gives a strip whose poles are 0 where
 * the other side has its own, and after both have the same degree and knots their sum is the
 * blend. An empty handle at any stage means that this way is not open to the borders.
 */
#include <algorithm>
#include <array>
#include <numeric>

#include "VEXBlendSurfaces.h"
#include "VEXExactSpline.h"
#include "VEXKernel.h"
#include "VEXSpline.h"
#include "VEXSplineCut.h"
#include "VEXSplineFit.h"

namespace {

/// The points of a border and the derivatives of its surface across it, as splines over 0 to 1.
using BlendRows = std::vector<Handle(Geom_BSplineCurve)>;

/// From these parameters of a spline, which may fall, to 0 and 1.
Handle(Geom_BSplineCurve) Stretch(const Handle(Geom_BSplineCurve) & whole, double from, double to) {
  const Handle(Geom_BSplineCurve) part = VEXCut(whole, std::min(from, to), std::max(from, to));
  // From 5 to 2 the part over 2 to 5 is cut and reversed. An old knot at 3 moves to 4 and then to
  // (4 - 2) / 3, two thirds of the way from 5 to 2.
  if (from > to)
    part->Reverse();
  TColStd_Array1OfReal knots = part->Knots();
  const double first = knots.First(), length = knots.Last() - first;
  for (double& knot : knots)
    knot = (knot - first) / length;
  knots.ChangeLast() = 1;
  part->SetKnots(knots);
  return part;
}

VEXSplineKnots KnotsOf(const Geom_BSplineSurface& surface, bool inU) {
  const TColStd_Array1OfReal& at = inU ? surface.UKnots() : surface.VKnots();
  const TColStd_Array1OfInteger& times = inU ? surface.UMultiplicities() : surface.VMultiplicities();
  return {inU ? surface.UDegree() : surface.VDegree(), {at.begin(), at.end()}, {times.begin(), times.end()}};
}

// Row k holds the k-th derivative across the line at the fixed parameter. Weighting the poles
// across that line gives a spline with the very knots of the surface along it, so nothing is
// approximated.
BlendRows ReadRows(const Geom_BSplineSurface& surface, bool alongU, double at, int level) {
  const VEXSplineKnots along = KnotsOf(surface, alongU), across = KnotsOf(surface, !alongU);
  const int n = along.CountPoles();
  BlendRows rows;
  for (int k = 0; k <= level; ++k) {
    TColgp_Array1OfPnt poles(1, n);
    poles.Init(gp_Pnt(0, 0, 0));
    // Derivatives beyond the degree vanish, and the row keeps its zero poles.
    if (k <= across.degree) {
      int first;
      const std::vector<double> weights = VEXSplineBasis(across).GetWeights(at, first, k);
      for (int i = 1; i <= n; ++i)
        for (int j = 0; j <= across.degree; ++j) {
          // The index first counts from 0, the poles of the surface from 1.
          const int other = first + j + 1;
          const gp_Pnt& pole = alongU ? surface.Pole(i, other) : surface.Pole(other, i);
          poles(i).ChangeCoord() += weights[static_cast<std::size_t>(j)] * pole.XYZ();
        }
    }
    rows.push_back(new Geom_BSplineCurve(poles, along.GetKnots(), along.GetTimes(), along.degree));
  }
  return rows;
}

BlendRows RowsOf(const VEXBlendSide& side) {
  double from, to;
  const VEXEdge* edge = side.way.GetOnlyEdge(from, to);
  if (!edge)
    return {};
  const auto* on = dynamic_cast<VEXPCurve*>(edge->GetCurve()->GetReferenceCurve());
  // Derivatives must come from the support that the blend is to continue, so the curve on that
  // surface replaces the one the edge refers to.
  if (side.level > 0 && side.support)
    on = VEXDepartures(edge, side.support).GetCurveOnSurface();
  // Stays empty, which means refusal, when there is no curve on a surface and more than position
  // is asked for.
  BlendRows rows;
  if (on) {
    const auto surface = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(on->GetSurface()));
    const int type = on->GetIsoType();
    // Rational surfaces are refused because weighting their poles alone does not give their
    // derivatives. The border must also run along a parameter line.
    if (surface.IsNull() || surface->IsURational() || surface->IsVRational() || surface->IsUPeriodic() ||
        surface->IsVPeriodic() || (type != 1 && type != 2))
      return {};
    VEXSurParam start, end;
    on->EvalParam({from, 0, 0}, start);
    on->EvalParam({to, 0, 0}, end);
    const bool alongU = type == 2;
    rows = ReadRows(*surface, alongU, alongU ? start.GetV() : start.GetU(), side.level);
    // From here on the range is that of the surface parameter along the border, no longer that of
    // the edge, because Stretch cuts the rows by their own knots.
    from = alongU ? start.GetU() : start.GetV();
    to = alongU ? end.GetU() : end.GetV();
  } else if (const Handle(Geom_Curve) curve = VEXKernelCurve(edge->GetCurve()->GetReferenceCurve());
             side.level == 0 && curve) {
    rows = {VEXExactSpline(curve, std::min(from, to), std::max(from, to))};
    if (rows[0].IsNull() || rows[0]->IsRational())
      return {};
  }
  for (Handle(Geom_BSplineCurve) & row : rows)
    row = Stretch(row, from, to);
  return rows;
}

/// The factors that make the derivatives of each side as long as its tangents are to be: one for the whole border.
/// Nothing when that would suit a part of it only, or pair places that lie far apart.
std::optional<std::array<double, 2>> Balance(const BlendRows rows[2], const VEXBlendSide sides[2]) {
  // Both borders are sampled at the same 17 parameters, since the blend will join points of equal
  // parameter.
  constexpr int n = 16;
  double gaps[n + 1], lengths[2][n + 1] = {}, speeds[2][n + 1] = {};
  gp_Pnt before[2];
  for (int i = 0; i <= n; ++i) {
    gp_Pnt points[2];
    for (const int k : {0, 1}) {
      points[k] = rows[k][0]->Value(double(i) / n);
      lengths[k][i] = i == 0 ? 0 : lengths[k][i - 1] + points[k].Distance(before[k]);
      before[k] = points[k];
      if (sides[k].level > 0)
        speeds[k][i] = rows[k][1]->Value(double(i) / n).XYZ().Modulus();
    }
    gaps[i] = points[0].Distance(points[1]);
  }
  const double gap = std::accumulate(gaps, gaps + n + 1, 0.0) / (n + 1);
  std::array<double, 2> factors = {};
  for (const int k : {0, 1}) {
    const double speed = std::accumulate(speeds[k], speeds[k] + n + 1, 0.0) / (n + 1);
    // Without any derivative across the border there is no direction to scale. The negated test
    // also catches a speed that is not a number.
    if (sides[k].level > 0 && !(speed > 0))
      return {};
    // With a mean gap of 10 and a mean speed of 4 the factor is 2.5. Where the speed is 8 the
    // tangent becomes 20 long, which is refused if the gap there is below 6.7 or above 60.
    factors[static_cast<std::size_t>(k)] = speed > 0 ? gap / speed : 0;
    for (int i = 0; i <= n; ++i) {
      const double length = speed > 0 ? speeds[k][i] * gap / speed : gap;
      // The first test compares the shares of length passed on both borders: 0.5 against 0.65 is
      // too far apart. A side that is only met is judged by the mean gap instead of a tangent
      // length.
      if (std::abs(lengths[0][i] / lengths[0][n] - lengths[1][i] / lengths[1][n]) > 0.1 || length > 3 * gaps[i] ||
          length < gaps[i] / 3)
        return {};
    }
  }
  return factors;
}

/// The control points next to one side; the others are 0.
Handle(Geom_BSplineSurface)
    MakeStrip(const BlendRows& rows, const VEXBlendSide& side, bool isEnd, double factor, int degree) {
  // In which sense do the derivatives lead away from the support?
  if (side.level > 0 && side.way.Leave(0.5).away * VEXFromKernel(gp_Vec(rows[1]->Value(0.5).XYZ())) < 0)
    factor = -factor;
  // The laws are the same all along, so one value of each is enough. The derivative turns round at
  // the far end, where the lines arrive, but the push belongs to the second derivative and does
  // not.
  const double length = factor * (side.tension ? side.tension->GetValue() : 1) * (isEnd ? -1 : 1),
               push = factor * (side.push ? side.push->GetValue() : 0);
  const VEXSplineKnots across{degree, {0, 1}, {degree + 1, degree + 1}};
  TColgp_Array2OfPnt poles(1, rows[0]->NbPoles(), 1, degree + 1);
  // The zeros matter: the strips are added up later, and a pole left undefined would spoil the
  // other side.
  poles.Init(gp_Pnt(0, 0, 0));
  for (int i = 1; i <= rows[0]->NbPoles(); ++i) {
    gp_XYZ values[3] = {rows[0]->Pole(i).XYZ()};
    if (side.level > 0)
      values[1] = rows[1]->Pole(i).XYZ() * length;
    // The chain rule for a new speed across: the second derivative grows with the square of the
    // length, and the push adds a share of the first. A length of 5 multiplies the second
    // derivative by 25.
    if (side.level > 1)
      values[2] = rows[2]->Pole(i).XYZ() * (length * length) + rows[1]->Pole(i).XYZ() * push;
    std::vector<std::vector<double>> derivatives;
    for (int k = 0; k <= side.level; ++k)
      derivatives.push_back({values[k].X(), values[k].Y(), values[k].Z()});
    int at = isEnd ? degree + 1 : 1;
    for (const std::vector<double>& pole : VEXEndPoles(across, isEnd, derivatives)) {
      poles(i, at) = gp_Pnt(pole[0], pole[1], pole[2]);
      at += isEnd ? -1 : 1;
    }
  }
  return new Geom_BSplineSurface(poles, rows[0]->Knots(), across.GetKnots(), rows[0]->Multiplicities(),
                                 across.GetTimes(), rows[0]->Degree(), degree);
}

} // namespace

Handle(Geom_BSplineSurface) VEXBlendIsoparametrically(const VEXBlendSide sides[2]) {
  return VEXGuard([&]() -> Handle(Geom_BSplineSurface) {
    const BlendRows rows[] = {RowsOf(sides[0]), RowsOf(sides[1])};
    if (rows[0].empty() || rows[1].empty() || !sides[0].HasEvenLaws() || !sides[1].HasEvenLaws())
      return {};
    const auto factors = Balance(rows, sides);
    if (!factors)
      return {};
    const int degree = sides[0].level + sides[1].level + 1;
    const Handle(Geom_BSplineSurface) strips[] = {MakeStrip(rows[0], sides[0], false, (*factors)[0], degree),
                                                  MakeStrip(rows[1], sides[1], true, (*factors)[1], degree)};
    // Poles can be added one by one only if both strips have the same degree and knots along the
    // border.
    const int along = std::max(strips[0]->UDegree(), strips[1]->UDegree());
    for (const Handle(Geom_BSplineSurface) & strip : strips)
      strip->IncreaseDegree(along, degree);
    // The first strip takes over the knots of the second, then the second those of the first,
    // which by now has both. Multiplicities are raised to the larger one, not added up.
    for (const int k : {0, 1})
      strips[k]->InsertUKnots(strips[1 - k]->UKnots(), strips[1 - k]->UMultiplicities(), 1e-9, false);
    // Knots that almost coincide may still leave different numbers of poles, and then no sum is
    // possible.
    if (strips[0]->NbUPoles() != strips[1]->NbUPoles())
      return {};
    // Raising the degree and inserting knots along U leave columns of zeros as they are. For two
    // tangent sides, columns 1 and 2 come from the first strip and 3 and 4 from the second.
    for (int i = 1; i <= strips[0]->NbUPoles(); ++i)
      for (int j = 1; j <= degree + 1; ++j)
        strips[0]->SetPole(i, j, strips[0]->Pole(i, j).XYZ() + strips[1]->Pole(i, j).XYZ());
    return strips[0];
  });
}
