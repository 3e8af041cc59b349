/*
 * Tells the least and greatest curvature and the normal at many places of a surface. Each place is
 * reduced to its first and second derivatives, from which BendOf gets the result. Periodic
 * surfaces and those that are no B-splines are asked place by place; the others go through Spline,
 * which gathers the control points along one line of constant u and uses them again for all places
 * on it. That pays if places with the same u follow each other, so they are visited in the order
 * of u, while results go to their own index.
 */
#include "VEXSurfaceCurvatures.h"

#include <BSplCLib.hxx>
#include <Geom_BSplineSurface.hxx>
#include <math_Matrix.hxx>

#include <algorithm>
#include <array>
#include <numeric>
#include <vector>

#include "VEXKernelGuard.h"

namespace {

struct Derivatives {
  VEXMathVector du, dv, duu, duv, dvv;
};

/// What is told at each place.
struct Bend {
  // Curvatures are positive where the surface bends towards the normal. The defaults are what a
  // place without a usable normal gets.
  double least = 0, greatest = 0;
  VEXMathVector normal;
};

/// The pole is where one of the first derivatives vanishes. How far it is away follows from how they change.
bool IsPole(const Derivatives& at, double width, double height) {
  constexpr double near = 1e-6;
  // Near a pole du grows like duv times the distance in v, so their ratio estimates that distance.
  // With a height of 10 and duv of length 2, du counts as vanished up to 1e-6 * 10 * 2 = 2e-5.
  const double change = at.duv.Norm();
  return at.du.Norm() <= near * height * change || at.dv.Norm() <= near * width * change;
}

Bend BendOf(const Derivatives& at, double width, double height) {
  const VEXMathVector across = at.du ^ at.dv;
  const double area = across.Norm();
  // The area over both lengths is the sine of the angle between du and dv, which must not be next
  // to 0. Written as a negation, the test also catches values that are not numbers.
  if (!(area > 1e-9 * at.du.Norm() * at.dv.Norm()) || IsPole(at, width, height))
    return {};
  const VEXMathVector normal = across / area;
  const double e = at.du * at.du, f = at.du * at.dv, g = at.dv * at.dv, squared = e * g - f * f;
  const double l = at.duu * normal, m = at.duv * normal, n = at.dvv * normal;
  const double mean = (e * n - 2 * f * m + g * l) / (2 * squared), gauss = (l * n - m * m) / squared;
  // Both curvatures lie this far from their mean. A cylinder of radius 2 has mean 0.25 and Gauss
  // 0, so they are 0 and 0.5 up to sign. Where they are equal, as on a sphere, rounding may bring
  // the difference below 0, and the root would fail.
  const double half = std::sqrt(std::max(0.0, mean * mean - gauss));
  return {mean - half, mean + half, normal};
}

/// A control point times its weight, and the weight.
using Weighted = std::array<double, 4>;

void Add(Weighted& sum, const Weighted& item, double factor) {
  for (std::size_t i = 0; i < 4; ++i)
    sum[i] += factor * item[i];
}

class Spline {
public:
  explicit Spline(const Geom_BSplineSurface& spline)
      : _alongU{spline.UKnotSequence(), spline.UDegree() + 1}, _alongV{spline.VKnotSequence(), spline.VDegree() + 1},
        _columns(static_cast<std::size_t>(spline.NbVPoles())) {
    for (int i = 1; i <= spline.NbUPoles(); ++i)
      for (int j = 1; j <= spline.NbVPoles(); ++j) {
        const gp_Pnt pole = spline.Pole(i, j);
        const double weight = spline.Weight(i, j);
        _net.push_back({pole.X() * weight, pole.Y() * weight, pole.Z() * weight, weight});
      }
    _line.resize(_columns);
    _filled.resize(_columns, 0);
  }

  // Must come before the first At: the new row number marks all columns as outdated at once,
  // without clearing them, whereas row 0 would pass for filled.
  void GoTo(double u) {
    _alongU.Evaluate(u);
    ++_row;
  }

  /// On the parameter line that it went to.
  Derivatives At(double v) {
    _alongV.Evaluate(v);
    // Sums still multiplied by the weight: s the point, u and w its slopes along u and v, and the
    // pairs the second derivatives.
    Weighted s{}, u{}, w{}, uu{}, uw{}, ww{};
    for (int k = 0; k < _alongV.order; ++k) {
      const std::array<Weighted, 3>& column = GetColumn(static_cast<std::size_t>(_alongV.first + k));
      const double value = _alongV.Get(0, k), slope = _alongV.Get(1, k), bend = _alongV.Get(2, k);
      Add(s, column[0], value);
      Add(u, column[1], value);
      Add(uu, column[2], value);
      Add(w, column[0], slope);
      Add(uw, column[1], slope);
      Add(ww, column[0], bend);
    }
    const auto place = [](const Weighted& item) { return VEXMathVector(item[0], item[1], item[2]); };
    const double weight = s[3];
    // The quotient rule takes the weight out again. A weighted slope of 6 at point 2, with weight
    // 2 and weight slope 1, gives (6 - 2 * 1) / 2 = 2. The second derivatives build on these first
    // ones.
    const VEXMathVector point = place(s) / weight, du = (place(u) - point * u[3]) / weight,
                        dv = (place(w) - point * w[3]) / weight;
    return {du, dv, (place(uu) - du * (2 * u[3]) - point * uu[3]) / weight,
            (place(uw) - du * w[3] - dv * u[3] - point * uw[3]) / weight,
            (place(ww) - dv * (2 * w[3]) - point * ww[3]) / weight};
  }

private:
  // The basis functions that are not 0 at a parameter, with two derivatives. The knots are a
  // reference into the surface, which must live on meanwhile, and order has to be declared before
  // functions, whose size it sets.
  struct Bases {
    const TColStd_Array1OfReal& knots;
    int order;
    int first = 0; // control point, from 0
    math_Matrix functions{1, 3, 1, order};
    void Evaluate(double t) {
      if (BSplCLib::EvalBsplineBasis(2, order, knots, t, first, functions) != 0)
        throw VEXError("A surface could not be evaluated");
      // The library counts control points from 1, the net from 0.
      --first;
    }
    double Get(int derivative, int k) const { return functions(derivative + 1, k + 1); }
  };

  /// The control point of a column on this line, with its first and second derivative.
  const std::array<Weighted, 3>& GetColumn(std::size_t j) {
    std::array<Weighted, 3>& column = _line[j];
    // Summed up on first use for this row, so columns that no place comes near cost nothing.
    if (_filled[j] != _row) {
      _filled[j] = _row;
      column = {};
      for (int k = 0; k < _alongU.order; ++k)
        for (int d = 0; d < 3; ++d)
          Add(column[static_cast<std::size_t>(d)], _net[static_cast<std::size_t>(_alongU.first + k) * _columns + j],
              _alongU.Get(d, k));
    }
    return column;
  }

  Bases _alongU, _alongV;
  std::size_t _columns;
  std::vector<Weighted> _net; // row by row
  std::vector<std::array<Weighted, 3>> _line;
  std::vector<int> _filled; // for which row
  int _row = 0;
};

} // namespace

// Place i has its u at uv[2 * i] and its v right behind. Both curvature arrays need room for as
// many values as there are places, and so do the normals unless they are null.
void VEXEvalCurvatures(const Handle(Geom_Surface) & surface, int number, const float* uv, double* least,
                       double* greatest, VEXMathVector* normals) {
  VEXGuard([&] {
    double uLow, uHigh, vLow, vHigh;
    surface->Bounds(uLow, uHigh, vLow, vHigh);
    const double width = std::min(uHigh - uLow, 1e3), height = std::min(vHigh - vLow, 1e3); // of endless ones some part
    const auto put = [&](int i, const Derivatives& at) {
      const Bend bend = BendOf(at, width, height);
      least[i] = bend.least;
      greatest[i] = bend.greatest;
      if (normals)
        normals[i] = bend.normal;
    };
    const auto known = Handle(Geom_BSplineSurface)::DownCast(surface);
    if (known.IsNull() || known->IsUPeriodic() || known->IsVPeriodic()) {
      gp_Pnt p;
      gp_Vec du, dv, duu, dvv, duv;
      for (int i = 0; i < number; ++i) {
        surface->D2(uv[2 * i], uv[2 * i + 1], p, du, dv, duu, dvv, duv);
        put(i, {VEXFromKernel(du), VEXFromKernel(dv), VEXFromKernel(duu), VEXFromKernel(duv), VEXFromKernel(dvv)});
      }
      return;
    }
    std::vector<int> order(static_cast<std::size_t>(number));
    std::iota(order.begin(), order.end(), 0);
    // Compares u alone, so places on one line become neighbours: a grid of 100 by 100 needs 100
    // calls of GoTo instead of up to 10000. Input already in order is not sorted again.
    const auto isBefore = [uv](int a, int b) { return uv[2 * a] < uv[2 * b]; };
    if (!std::is_sorted(order.begin(), order.end(), isBefore))
      std::stable_sort(order.begin(), order.end(), isBefore);
    Spline spline(*known);
    const float* line = nullptr;
    for (const int i : order) {
      const float* at = uv + 2 * i;
      if (!line || *line != *at)
        spline.GoTo(std::clamp<double>(*(line = at), uLow, uHigh)); // rounding may lead over the border
      put(i, spline.At(std::clamp<double>(at[1], vLow, vHigh)));
    }
  });
}
