/*
 * Moves splines between the kernel's classes and a plain form: knots with multiplicities, and
 * poles as one flat row of numbers. In that form a rational pole is stored multiplied by its
 * weight, with the weight behind it, so sums and derivatives of poles stay linear. Reading and
 * making go through AppendPole and TakePole, which must agree on this order. VEXChangeLines uses
 * the same form for a surface, so a change written for curves works on it too.
 */
#include "VEXSpline.h"

#include <BSplCLib.hxx>

#include <algorithm>
#include <numeric>

#include "VEXKernelGuard.h"

// A cubic with multiplicities 4, 1, 4 has 9 - 3 - 1 = 5 poles.
int VEXSplineKnots::CountPoles() const { return std::accumulate(times.begin(), times.end(), 0) - degree - 1; }

// Each knot is repeated by its multiplicity: 0 and 1, twice each, give 0, 0, 1, 1.
std::vector<double> VEXSplineKnots::GetFlat() const {
  std::vector<double> flat;
  for (std::size_t i = 0; i < at.size(); ++i)
    flat.insert(flat.end(), static_cast<std::size_t>(times[i]), at[i]);
  return flat;
}

namespace {

// The kernel's arrays count from 1 here, the vectors from 0.
template <class T> NCollection_Array1<T> ToArray(const std::vector<T>& values) {
  NCollection_Array1<T> array(1, static_cast<int>(values.size()));
  std::copy(values.begin(), values.end(), array.begin());
  return array;
}

} // namespace

TColStd_Array1OfReal VEXSplineKnots::GetKnots() const { return ToArray(at); }
TColStd_Array1OfInteger VEXSplineKnots::GetTimes() const { return ToArray(times); }

VEXSplineBasis::VEXSplineBasis(const VEXSplineKnots& knots)
    : _flat(ToArray(knots.GetFlat())), _order(knots.degree + 1), _weights(1, _order, 1, _order) {}

std::vector<double> VEXSplineBasis::GetWeights(double at, int& first, int derivative) {
  std::vector<double> weights(static_cast<std::size_t>(_order));
  // Derivatives above the degree vanish, so the answer is all zeros, and first is set so that
  // callers can still use it.
  if (derivative >= _order)
    return first = 0, weights;
  // A place outside the knots is read at the nearest end; the spline is not continued beyond it.
  if (BSplCLib::EvalBsplineBasis(derivative, _order, _flat, std::clamp(at, _flat.First(), _flat.Last()), first,
                                 _weights) != 0)
    throw VEXError("A spline cannot be evaluated on these knots");
  // The kernel counts poles from 1, callers from 0.
  --first;
  // Row 1 of the matrix holds the values and each further row the next derivative.
  for (int k = 0; k < _order; ++k)
    weights[static_cast<std::size_t>(k)] = _weights(derivative + 1, k + 1);
  return weights;
}

std::vector<double> VEXSplineBasis::Eval(const std::vector<double>& poles, int dimension, double at, int derivative) {
  int first;
  const std::vector<double> weights = GetWeights(at, first, derivative);
  std::vector<double> value(static_cast<std::size_t>(dimension));
  // Only degree + 1 poles have an influence here, lying one after another from first on. With
  // degree 1 on knots 0 to 1, poles 2 and 6 at 0.25 give 0.75 * 2 + 0.25 * 6 = 3.
  const double* pole = poles.data() + first * dimension;
  for (const double weight : weights)
    for (double& coordinate : value)
      coordinate += weight * *pole++;
  return value;
}

namespace {

template <class Point>
void AppendPole(const Point& pole, int coordinates, bool rational, double weight, std::vector<double>& to) {
  for (int k = 1; k <= coordinates; ++k)
    to.push_back(rational ? pole.Coord(k) * weight : pole.Coord(k));
  if (rational)
    to.push_back(weight);
}

/// Reads what AppendPole has written, and moves on.
template <class Point> double TakePole(const double*& from, int coordinates, bool rational, Point& pole) {
  // The weight stands behind the coordinates, so it is read before they are passed.
  const double weight = rational ? from[coordinates] : 1;
  // Written this way round so that NaN is refused as well as zero and negative weights.
  if (!(weight > 0))
    throw VEXError("A rational curve or surface cannot take this shape: a weight would vanish");
  for (int k = 1; k <= coordinates; ++k)
    pole.SetCoord(k, VEXFinite(*from++ / weight));
  from += rational;
  return weight;
}

VEXSplineKnots ReadKnots(int degree, const TColStd_Array1OfReal& knots, const TColStd_Array1OfInteger& times) {
  return {degree, {knots.begin(), knots.end()}, {times.begin(), times.end()}};
}

template <int coordinates, class Curve> VEXSpline Read(const Curve& curve) {
  const bool rational = curve->IsRational();
  VEXSpline spline{ReadKnots(curve->Degree(), curve->Knots(), curve->Multiplicities()), coordinates + rational, {}};
  for (int i = 1; i <= curve->NbPoles(); ++i)
    AppendPole(curve->Pole(i), coordinates, rational, curve->Weight(i), spline.poles);
  return spline;
}

template <int coordinates, class Curve, class Points> opencascade::handle<Curve> Make(const VEXSpline& spline) {
  const int n = spline.knots.CountPoles();
  // Only the dimension tells whether weights are there: 4 numbers for a pole in space, or 3 in the
  // plane, mean a rational curve.
  const bool rational = spline.dimension > coordinates;
  Points poles(1, n);
  TColStd_Array1OfReal weights(1, n);
  const double* from = spline.poles.data();
  for (int i = 1; i <= n; ++i)
    weights(i) = TakePole(from, coordinates, rational, poles(i));
  // Without weights all are 1, which the kernel takes for a curve that is not rational.
  return new Curve(poles, weights, spline.knots.GetKnots(), spline.knots.GetTimes(), spline.knots.degree);
}

} // namespace

VEXSpline VEXReadSpline(const Handle(Geom_BSplineCurve) & curve) { return Read<3>(curve); }
VEXSpline VEXReadSpline(const Handle(Geom2d_BSplineCurve) & curve) { return Read<2>(curve); }

Handle(Geom_BSplineCurve) VEXMakeSpline(const VEXSpline& spline) {
  return VEXGuard([&] { return Make<3, Geom_BSplineCurve, TColgp_Array1OfPnt>(spline); });
}

Handle(Geom2d_BSplineCurve) VEXMakeSpline2d(const VEXSpline& spline) {
  return VEXGuard([&] { return Make<2, Geom2d_BSplineCurve, TColgp_Array1OfPnt2d>(spline); });
}

Handle(Geom_BSplineSurface) VEXChangeLines(const Handle(Geom_BSplineSurface) & surface, bool alongU,
                                           const std::function<void(VEXSpline&)>& change) {
  return VEXGuard([&] {
    const bool rational = surface->IsURational() || surface->IsVRational();
    const int along = alongU ? surface->NbUPoles() : surface->NbVPoles(),
              across = alongU ? surface->NbVPoles() : surface->NbUPoles();
    const VEXSplineKnots u = ReadKnots(surface->UDegree(), surface->UKnots(), surface->UMultiplicities());
    const VEXSplineKnots v = ReadKnots(surface->VDegree(), surface->VKnots(), surface->VMultiplicities());
    // The surface is seen as one curve whose poles are whole rows of control points. With 5 poles
    // across and weights, such a pole has 5 * 4 = 20 numbers.
    VEXSpline lines{alongU ? u : v, across * (3 + rational), {}};
    // The direction of the change runs outside, so the numbers of each row lie together.
    for (int i = 1; i <= along; ++i)
      for (int j = 1; j <= across; ++j)
        AppendPole(alongU ? surface->Pole(i, j) : surface->Pole(j, i), 3, rational,
                   alongU ? surface->Weight(i, j) : surface->Weight(j, i), lines.poles);
    // It may change the knots, the degree and the number of poles, but must keep the dimension and
    // leave as many poles as the new knots ask for.
    change(lines);
    const int changed = lines.knots.CountPoles();
    TColgp_Array2OfPnt poles(1, alongU ? changed : across, 1, alongU ? across : changed);
    // The length of a column is the number of rows, so both tables have the same size.
    TColStd_Array2OfReal weights(1, poles.ColLength(), 1, poles.RowLength());
    const double* from = lines.poles.data();
    for (int i = 1; i <= changed; ++i)
      for (int j = 1; j <= across; ++j) {
        const int atU = alongU ? i : j, atV = alongU ? j : i;
        weights(atU, atV) = TakePole(from, 3, rational, poles(atU, atV));
      }
    // Only the changed direction takes new knots; the other keeps those read from the surface.
    const VEXSplineKnots &newU = alongU ? lines.knots : u, &newV = alongU ? v : lines.knots;
    return Handle(Geom_BSplineSurface)(new Geom_BSplineSurface(
        poles, weights, newU.GetKnots(), newV.GetKnots(), newU.GetTimes(), newV.GetTimes(), newU.degree, newV.degree));
  });
}
