/*
 * Computes the first and second derivatives of a surface at one place or at many. Non-periodic
 * splines take a short way: Bases keeps the basis functions of the parameters it has met, and
 * Spline sums weighted control points along U into columns, keeps these while u stays the same,
 * sums them along V and divides the weights out. Other surfaces go to the kernel place by place.
 * With many places, the results reach the caller through a callback in the order of the input.
 */
#include "VEXSurfaceDerivatives.h"

#include <BSplCLib.hxx>
#include <Geom_BSplineSurface.hxx>
#include <math_Matrix.hxx>

#include <algorithm>
#include <array>
#include <unordered_map>
#include <vector>

#include "VEXKernelGuard.h"

namespace {

/// A point times its weight, and the weight.
using Weighted = std::array<double, 4>;

void Add(Weighted& sum, const Weighted& item, double factor) {
  for (std::size_t i = 0; i < sum.size(); ++i)
    sum[i] += item[i] * factor;
}

/// The basis functions of a spline that are not zero at a parameter, with their first two derivatives.
class Bases {
public:
  // In a flat knot sequence the usable range begins degree knots in and ends as many before the
  // last: a cubic over 0 0 0 0 1 1 1 1 runs from the fourth knot, 0, to the fifth, 1.
  Bases(int degree, const TColStd_Array1OfReal& knots)
      : _order(degree + 1), _low(knots.Value(knots.Lower() + degree)), _high(knots.Value(knots.Upper() - degree)),
        _knots(knots), _functions(1, 3, 1, _order) {}

  struct At {
    int first; // control point, from 0
    // An offset and not a pointer, because _values moves when it grows.
    std::size_t values;
  };
  const At& Get(float t) { // each parameter is evaluated once
    const auto [known, isNew] = _known.try_emplace(t);
    // Single precision turns an end at 0.1 into 0.10000000149, which the clamp brings back to 0.1.
    if (isNew)
      known->second = Eval(std::clamp<double>(t, _low, _high));
    return known->second;
  }
  double operator()(const At& at, int derivative, int i) const {
    return _values[at.values + static_cast<std::size_t>(derivative * _order + i)];
  }
  int GetOrder() const { return _order; }

private:
  At Eval(double t) {
    int from = 0;
    _functions.Init(0);
    // A spline of degree 1 is asked for one derivative only, so its third row keeps the zeros set
    // above.
    if (BSplCLib::EvalBsplineBasis(std::min(2, _order - 1), _order, _knots, t, from, _functions) != 0)
      throw VEXError("A surface could not be evaluated");
    // The kernel counts from 1. A cubic then adds 12 numbers: 4 values, 4 slopes and 4 second
    // derivatives, the layout that operator() reads.
    const At at{from - 1, _values.size()};
    for (int derivative = 1; derivative <= 3; ++derivative)
      for (int i = 1; i <= _order; ++i)
        _values.push_back(_functions(derivative, i));
    return at;
  }

  int _order;
  double _low, _high;
  // Borrowed from the spline, which must outlive this object.
  const TColStd_Array1OfReal& _knots;
  math_Matrix _functions;
  std::unordered_map<float, At> _known;
  std::vector<double> _values;
};

// With the weights multiplied in, a rational spline is a plain sum until the final division.
// Weights() is null for a spline that is not rational; 1 then takes its place.
std::vector<Weighted> NetOf(const Geom_BSplineSurface& spline) {
  const TColgp_Array2OfPnt& poles = spline.Poles();
  const TColStd_Array2OfReal* weights = spline.Weights();
  std::vector<Weighted> net;
  net.reserve(static_cast<std::size_t>(poles.Size()));
  for (int i = poles.LowerRow(); i <= poles.UpperRow(); ++i)
    for (int j = poles.LowerCol(); j <= poles.UpperCol(); ++j) {
      const double weight = weights ? weights->Value(i, j) : 1;
      const gp_Pnt& pole = poles(i, j);
      net.push_back({pole.X() * weight, pole.Y() * weight, pole.Z() * weight, weight});
    }
  return net;
}

/// First along U for the control points that a place needs, which its neighbours on the line use again, then along V.
class Spline {
public:
  explicit Spline(const Geom_BSplineSurface& spline)
      : _net(NetOf(spline)), _alongU(spline.UDegree(), spline.UKnotSequence()),
        _alongV(spline.VDegree(), spline.VKnotSequence()), _line(static_cast<std::size_t>(spline.NbVPoles())) {}

  VEXSurfaceDerivatives Eval(float u, float v) {
    // _u starts as 0, which may be a real parameter, so the line number tells the first call
    // apart. Raising it makes all columns stale at once without clearing them.
    if (_lineNumber == 0 || u != _u) {
      _u = u;
      _atU = _alongU.Get(u);
      ++_lineNumber;
      _next = 0;
    }
    const Bases::At atV = GetNext(v);
    Weighted s{}, su{}, sv{}, suu{}, suv{}, svv{};
    for (int j = 0; j < _alongV.GetOrder(); ++j) {
      const Column& column = GetColumn(static_cast<std::size_t>(atV.first + j));
      const double value = _alongV(atV, 0, j), slope = _alongV(atV, 1, j), bend = _alongV(atV, 2, j);
      Add(s, column.sums[0], value);
      Add(sv, column.sums[0], slope);
      Add(svv, column.sums[0], bend);
      Add(su, column.sums[1], value);
      Add(suv, column.sums[1], slope);
      Add(suu, column.sums[2], value);
    }
    return Divide(s, su, sv, suu, suv, svv);
  }

private:
  /// Most lines have their places where the one before had them.
  const Bases::At& GetNext(float v) {
    // The n-th place on a line is compared with the n-th of the line before: with v at 0, 0.5 and
    // 1 on both, three comparisons replace three lookups.
    if (_next == _onLine.size())
      _onLine.emplace_back(v, _alongV.Get(v));
    auto& [known, at] = _onLine[_next++];
    if (known != v) {
      known = v;
      at = _alongV.Get(v);
    }
    return at;
  }

  struct Column {
    int lineNumber = 0;
    std::array<Weighted, 3> sums; // by derivative along U
  };

  const Column& GetColumn(std::size_t j) {
    Column& column = _line[j];
    if (column.lineNumber == _lineNumber)
      return column;
    column = {_lineNumber, {}};
    for (int i = 0; i < _alongU.GetOrder(); ++i) {
      const Weighted& pole = _net[static_cast<std::size_t>(_atU.first + i) * _line.size() + j];
      for (int derivative = 0; derivative < 3; ++derivative)
        Add(column.sums[static_cast<std::size_t>(derivative)], pole, _alongU(_atU, derivative, i));
    }
    return column;
  }

  static VEXSurfaceDerivatives Divide(const Weighted& s, const Weighted& su, const Weighted& sv, const Weighted& suu,
                                      const Weighted& suv, const Weighted& svv) {
    const auto place = [](const Weighted& item) { return VEXMathVector(item[0], item[1], item[2]); };
    // The quotient rule, in which the second derivatives need the first. A weighted sum of 6 with
    // weight 2 gives the point 3; if these two have slopes of 4 and 1, the true slope is (4 - 3 *
    // 1) / 2 = 0.5.
    const double share = 1 / s[3];
    const VEXMathVector point = place(s) * share;
    const VEXMathVector u = (place(su) - point * su[3]) * share, v = (place(sv) - point * sv[3]) * share;
    return {u, v, (place(suu) - u * (2 * su[3]) - point * suu[3]) * share,
            (place(suv) - v * su[3] - u * sv[3] - point * suv[3]) * share,
            (place(svv) - v * (2 * sv[3]) - point * svv[3]) * share};
  }

  std::vector<Weighted> _net; // row by row, a row for each control point along U
  Bases _alongU, _alongV;
  std::vector<Column> _line;
  int _lineNumber = 0;
  float _u = 0;
  std::vector<std::pair<float, Bases::At>> _onLine;
  std::size_t _next = 0;
  Bases::At _atU{};
};

} // namespace

VEXSurfaceDerivatives VEXEvalDerivatives(const Handle(Geom_Surface) & surface, double u, double v) {
  gp_Pnt p;
  gp_Vec su, sv, suu, svv, suv;
  // D2 hands out the mixed derivative last, while the result holds it before vv.
  VEXGuard([&] { surface->D2(u, v, p, su, sv, suu, svv, suv); });
  return {VEXFromKernel(su), VEXFromKernel(sv), VEXFromKernel(suu), VEXFromKernel(suv), VEXFromKernel(svv)};
}

void VEXEvalDerivatives(const Handle(Geom_Surface) & surface, int n, const float* uv,
                        const std::function<void(int, const VEXSurfaceDerivatives&)>& take) {
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface);
  // The control points of a periodic spline wrap around, which the plain indexing in GetColumn
  // does not follow.
  if (!spline || spline->IsUPeriodic() || spline->IsVPeriodic()) {
    for (int i = 0; i < n; ++i) {
      // Made anew for each place, so that a failure leaves null vectors and not those of the place
      // before.
      VEXSurfaceDerivatives derivatives;
      try {
        derivatives = VEXEvalDerivatives(surface, uv[2 * i], uv[2 * i + 1]);
      } catch (const VEXError&) { // offsets have such places
      }
      take(i, derivatives);
    }
    return;
  }
  VEXGuard([&] {
    Spline places(*spline);
    for (int i = 0; i < n; ++i)
      take(i, places.Eval(uv[2 * i], uv[2 * i + 1]));
  });
}
