/*
 * Fits a spline curve to samples by least squares on fixed knots, while some values and
 * derivatives are met exactly. Held values that form an unbroken run of derivatives at an end
 * settle control points before a sample goes in; the rest are imposed on the finished solution by
 * a correction. VEXFitPoles therefore keeps a strict order: known control points, samples,
 * solution, correction. The other public functions prepare its input, such as the parameters to
 * sample at and the values to hold at the ends.
 */
#include "VEXSplineFit.h"

#include <PLib.hxx>
#include <math_Gauss.hxx>

#include <algorithm>
#include <numeric>

#include "VEXBandedLeastSquares.h"
#include "VEXKernelGuard.h"

// The roots of a Chebyshev polynomial, laid into each arc. Degree 3 gives 6 of them, the first at
// ratio (1 - cos 15°) / 2 = 0.017. None falls on a knot, so neighbouring arcs share no parameter,
// and they come out rising, as VEXFitPoles wants them.
std::vector<double> VEXFitParameters(const VEXSplineKnots& knots) {
  std::vector<double> at;
  const int n = knots.degree + 3;
  for (std::size_t arc = 0; arc + 1 < knots.at.size(); ++arc)
    for (int k = 0; k < n; ++k) { // denser towards the knots, where a polynomial strays most
      const double ratio = (1 - std::cos(M_PI * (k + 0.5) / n)) / 2;
      at.push_back(knots.at[arc] + ratio * (knots.at[arc + 1] - knots.at[arc]));
    }
  return at;
}

std::vector<VEXHeldValue> VEXHoldEnds(const VEXSplineKnots& knots, int derivatives,
                                      const std::function<std::vector<double>(double at, int derivative)>& eval) {
  std::vector<VEXHeldValue> held;
  // Each end may take at most half of the control points, else the two ends would claim the same
  // one. With 4 control points k goes up to 4 / 2 - 1 = 1: value and slope at either end.
  for (int k = 0; k <= std::min(derivatives, knots.CountPoles() / 2 - 1); ++k)
    for (const double end : {knots.at.front(), knots.at.back()})
      held.push_back({end, k, eval(end, k)});
  return held;
}

std::vector<std::vector<double>> VEXEndPoles(const VEXSplineKnots& knots, bool atEnd,
                                             const std::vector<std::vector<double>>& derivatives) {
  const int number = static_cast<int>(derivatives.size());
  // A derivative beyond the degree has no control point of its own to settle, and there must be as
  // many control points as conditions.
  if (number > std::min(knots.degree + 1, knots.CountPoles()))
    throw VEXError("More is asked of the ends of a curve than its control points can give");
  VEXSplineBasis basis(knots);
  std::vector<std::vector<double>> poles;
  for (int k = 0; k < number; ++k) { // a derivative sees one control point more than the one before
    int first;
    const std::vector<double> weights = basis.GetWeights(atEnd ? knots.at.back() : knots.at.front(), first, k);
    // Counts from the asked end inwards, so that one loop serves both ends: at the far end the row
    // is read from its back.
    const auto weight = [&](int i) { return atEnd ? weights.rbegin()[i] : weights[static_cast<std::size_t>(i)]; };
    std::vector<double> pole = derivatives[static_cast<std::size_t>(k)];
    for (std::size_t d = 0; d < pole.size(); ++d) {
      // What the control points found so far contribute is taken off, and the new one makes up the
      // rest. For a single cubic arc on 0 to 1 with value 2 and slope 6 the slope's weights are -3
      // and 3, so the second control point is (6 + 3 * 2) / 3 = 4.
      for (int i = 0; i < k; ++i)
        pole[d] -= weight(i) * poles[static_cast<std::size_t>(i)][d];
      pole[d] /= weight(k);
    }
    poles.push_back(std::move(pole));
  }
  return poles;
}

void VEXTakeWeightsIn(std::vector<std::vector<double>>& derivatives, const std::vector<double>& weights) {
  // The product rule, from the highest derivative down: each one is overwritten with its product,
  // yet the higher ones still need the lower without weight. Value 2, slope 3, weight 4 and weight
  // slope 5 give a slope of 5 * 2 + 4 * 3 = 22. There must be at least as many weights as
  // derivatives.
  for (std::size_t k = derivatives.size(); k-- > 0;) {
    std::vector<double> product(derivatives[k].size());
    for (std::size_t i = 0; i <= k; ++i)
      for (std::size_t d = 0; d < product.size(); ++d)
        product[d] += PLib::Bin(static_cast<int>(k), static_cast<int>(i)) * weights[k - i] * derivatives[i][d];
    product.push_back(weights[k]);
    derivatives[k] = product;
  }
}

namespace {

// One condition on neighbouring control points: row[k] belongs to control point first + k, and
// value has a number for each coordinate.
struct Equation {
  int first;
  std::vector<double> row, value;
};

/// Values at an end with all derivatives up to some order fix its control points. The others are returned.
std::vector<VEXHeldValue> FixEnds(const VEXSplineKnots& knots, std::vector<VEXHeldValue> held,
                                  VEXBandedLeastSquares& system) {
  const int last = knots.CountPoles() - 1;
  for (const bool atEnd : {false, true}) {
    std::vector<std::vector<double>> derivatives;
    // Takes up the derivative that follows those gathered, so a gap ends the run: of a value and a
    // second derivative without a slope, just the value fixes a control point. The parameter must
    // equal the end knot exactly; what differs by rounding stays in the list and is imposed later.
    const auto next = [&](const VEXHeldValue& one) {
      return one.at == (atEnd ? knots.at.back() : knots.at.front()) &&
             one.derivative == static_cast<int>(derivatives.size());
    };
    while (std::any_of(held.begin(), held.end(), next)) {
      const auto one = std::find_if(held.begin(), held.end(), next);
      derivatives.push_back(one->value);
      held.erase(one);
    }
    int pole = atEnd ? last : 0;
    for (const std::vector<double>& value : VEXEndPoles(knots, atEnd, derivatives)) {
      // VEXEndPoles checks each end by itself; here both meet. Three conditions at either end of 4
      // control points pass there, but the second end then comes upon one that the first has set.
      if (system.IsKnown(pole))
        throw VEXError("More is asked of the ends of a curve than its control points can give");
      system.SetKnown(pole, value);
      pole += atEnd ? -1 : 1;
    }
  }
  return held;
}

/// Moves the solution as little as the equations allow until it also has the held values.
void Impose(const std::vector<Equation>& held, const VEXBandedLeastSquares& system, int dimension,
            std::vector<double>& poles) {
  const int n = static_cast<int>(held.size());
  std::vector<std::vector<double>> responses;
  for (const Equation& one : held)
    responses.push_back(system.GetResponse(one.first, one.row));
  // Entry (a, b) tells how much the left side of equation a changes under a unit force along
  // equation b. It is the same for all coordinates, so one elimination serves them all.
  math_Matrix effects(1, n, 1, n);
  for (int a = 1; a <= n; ++a)
    for (int b = 1; b <= n; ++b) {
      const Equation& one = held[static_cast<std::size_t>(a - 1)];
      effects(a, b) = std::inner_product(one.row.begin(), one.row.end(),
                                         responses[static_cast<std::size_t>(b - 1)].begin() + one.first, 0.0);
    }
  // Rows that depend on one another make the matrix singular, whether or not their values agree.
  const math_Gauss solver(effects);
  if (!solver.IsDone())
    throw VEXError("The values that a curve is to take contradict each other");
  // What each equation still lacks is turned into forces, and these move the control points by
  // their responses. With one equation of effect 0.5 that lacks 0.2 the force is 0.4, which adds
  // just 0.4 * 0.5 = 0.2.
  for (int d = 0; d < dimension; ++d) {
    math_Vector missing(1, n), forces(1, n);
    for (int a = 1; a <= n; ++a) {
      const Equation& one = held[static_cast<std::size_t>(a - 1)];
      missing(a) = one.value[static_cast<std::size_t>(d)];
      for (std::size_t k = 0; k < one.row.size(); ++k)
        missing(a) -=
            one.row[k] * poles[(static_cast<std::size_t>(one.first) + k) * static_cast<std::size_t>(dimension) +
                               static_cast<std::size_t>(d)];
    }
    solver.Solve(missing, forces);
    for (std::size_t i = 0; i * static_cast<std::size_t>(dimension) < poles.size(); ++i)
      for (int a = 1; a <= n; ++a)
        poles[i * static_cast<std::size_t>(dimension) + static_cast<std::size_t>(d)] +=
            forces(a) * responses[static_cast<std::size_t>(a - 1)][i];
  }
}

} // namespace

std::vector<double> VEXFitPoles(const VEXSplineKnots& knots, int dimension, const std::vector<double>& at,
                                const std::vector<double>& values, const std::vector<VEXHeldValue>& held,
                                const std::vector<double>& weights) {
  return VEXGuard([&] {
    VEXSplineBasis basis(knots);
    VEXBandedLeastSquares system(knots.CountPoles(), knots.degree + 1, dimension);
    std::vector<Equation> imposed;
    for (const VEXHeldValue& one : FixEnds(knots, held, system)) {
      Equation equation{0, {}, one.value};
      equation.row = basis.GetWeights(one.at, equation.first, one.derivative);
      imposed.push_back(equation);
    }
    for (std::size_t i = 0; i < at.size(); ++i) {
      int first;
      std::vector<double> row = basis.GetWeights(at[i], first);
      const auto from = values.begin() + static_cast<std::ptrdiff_t>(i) * dimension;
      std::vector<double> value(from, from + dimension);
      // Both sides are scaled, so the sample asks for the same as before and just its miss weighs
      // more or less. A weight of 0 takes it out.
      if (!weights.empty())
        for (std::vector<double>* side : {&row, &value})
          for (double& part : *side)
            part *= weights[i];
      system.Add(first, std::move(row), std::move(value));
    }
    std::vector<double> poles = system.Solve();
    if (!imposed.empty()) {
      for (Equation& equation : imposed) // forces act on what may still move
        system.Reduce(equation.first, equation.row, equation.value);
      Impose(imposed, system, dimension, poles);
    }
    std::for_each(poles.begin(), poles.end(), VEXFinite);
    return poles;
  });
}
