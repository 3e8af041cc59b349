/*
 * Gives each coordinate of a curve as a function of the parameter, with two derivatives and a
 * range of the second derivative over an interval. Values come straight from the curve at each
 * call. The ranges come from a table, Bends, which is sampled once when the equation is built and
 * shared by the three coordinates.
 */
#include "VEXCurveEquation.h"

#include <algorithm>
#include <vector>

namespace {

double Of(const VEXMathVector& vector, std::size_t axis) {
  return axis == 0 ? vector.x : axis == 1 ? vector.y : vector.z;
}

/// How a coordinate bends on each short piece of the curve: what searches halve the curve by.
struct Bends {
  struct Piece {
    double high;
    std::array<double, 3> least, greatest; // second derivatives
  };
  double low = 0;
  std::vector<Piece> pieces;
};

Bends::Piece Sample(const VEXCurve& curve, double low, double high) {
  constexpr int samples = 5;
  std::array<std::array<double, samples>, 3> values;
  for (int i = 0; i < samples; ++i) { // inside, since neighbours may bend otherwise where they meet
    const double ratio = std::clamp(i / (samples - 1.0), 1e-6, 1 - 1e-6);
    VEXCrvEvalResult at;
    curve.Eval(curve.CreateParam(low + (high - low) * ratio), EvalUpToSecondDerivative, at);
    for (std::size_t axis = 0; axis < 3; ++axis)
      values[axis][i] = Of(at.second, axis);
  }
  Bends::Piece piece{high, {}, {}};
  for (std::size_t axis = 0; axis < 3; ++axis) {
    const auto [least, greatest] = std::minmax_element(values[axis].begin(), values[axis].end());
    // The curve may bend more between the samples than at them, so the range grows by half its
    // width on either side: samples from 2 to 6 give 0 to 8. Equal samples add nothing.
    const double margin = (*greatest - *least) / 2;
    piece.least[axis] = *least - margin;
    piece.greatest[axis] = *greatest + margin;
  }
  return piece;
}

std::shared_ptr<const Bends> FindBends(const VEXCurve& curve) {
  constexpr int piecesOfArc = 4;
  auto bends = std::make_shared<Bends>();
  // Arcs are taken one by one because the second derivative may jump at a knot, and a piece across
  // it would mix both sides. They go in rising order, which leaves the pieces sorted by their high
  // ends; the binary search in EvalSecondDeriv needs that. Three arcs give 12 pieces.
  for (int arc = 1; arc <= curve.GetNumberOfArcs(); ++arc) {
    VEXCrvLimits limits;
    if (curve.GetNumberOfArcs() > 1)
      curve.GetLimits(arc, limits);
    else
      curve.GetMaxLimits(limits);
    const double low = limits.GetLow().GetParam(), high = limits.GetHigh().GetParam();
    if (arc == 1)
      bends->low = low;
    for (int i = 0; i < piecesOfArc; ++i)
      bends->pieces.push_back(
          Sample(curve, low + (high - low) * i / piecesOfArc, low + (high - low) * (i + 1) / piecesOfArc));
  }
  return bends;
}

// One coordinate of the curve, chosen by the axis 0, 1 or 2.
class Coordinate : public VEXMathFunctionX {
public:
  Coordinate(const VEXCurve& curve, std::size_t axis, std::shared_ptr<const Bends> bends)
      : _curve(curve), _axis(axis), _bends(std::move(bends)) {}

  using VEXMathFunctionX::Eval, VEXMathFunctionX::EvalFirstDeriv;
  // Taking away the default point turns the position into a vector, which is what Of reads.
  double Eval(double t) const override { return Of(At(t, EvalPoint).point - VEXMathPoint(), _axis); }
  double EvalFirstDeriv(double t) const override { return Of(At(t, EvalUpToFirstDerivative).first, _axis); }
  double EvalSecondDeriv(double t) const override { return Of(At(t, EvalUpToSecondDerivative).second, _axis); }
  VEXMathInterval EvalSecondDeriv(const VEXMathInterval& part) const override {
    const auto& pieces = _bends->pieces;
    // Finds the first piece that ends at or after the low end of the interval. With pieces ending
    // at 1, 2, 3 and 4, the interval 1.5 to 2.5 joins the ranges of those ending at 2 and 3.
    auto piece = std::lower_bound(pieces.begin(), pieces.end(), part.GetLow(),
                                  [](const Bends::Piece& one, double low) { return one.high < low; });
    // An interval that starts beyond the last piece, if only by rounding, takes the last piece, so
    // there is one to read below.
    if (piece == pieces.end())
      --piece;
    double least = piece->least[_axis], greatest = piece->greatest[_axis];
    for (; piece != pieces.end(); ++piece) {
      least = std::min(least, piece->least[_axis]);
      greatest = std::max(greatest, piece->greatest[_axis]);
      if (piece->high >= part.GetHigh())
        break;
    }
    return {least, greatest};
  }
  void Eval(double t, unsigned options, double& value, double& first, double& second) const override {
    // One evaluation, up to the highest derivative wanted, serves all three outputs. Those whose
    // bit is not set in options are left untouched.
    const VEXCrvEvalResult at = At(t, options & SecondDerivative  ? EvalUpToSecondDerivative
                                      : options & FirstDerivative ? EvalUpToFirstDerivative
                                                                  : EvalPoint);
    if (options & Value)
      value = Of(at.point - VEXMathPoint(), _axis);
    if (options & FirstDerivative)
      first = Of(at.first, _axis);
    if (options & SecondDerivative)
      second = Of(at.second, _axis);
  }

private:
  // CreateParam puts a number next to a knot on that knot; a number beyond the ends of a curve
  // that does not close throws in Eval.
  VEXCrvEvalResult At(double t, VEXCrvEvalCommand command) const {
    VEXCrvEvalResult at;
    _curve.Eval(_curve.CreateParam(t), command, at);
    return at;
  }
  // Only a reference, so the curve has to outlive this function.
  const VEXCurve& _curve;
  std::size_t _axis;
  std::shared_ptr<const Bends> _bends;
};

} // namespace

VEXCurveEquation::VEXCurveEquation(const VEXCurve& curve) {
  // Sampled here once; each coordinate holds a share of the table, which lives as long as the last
  // of them.
  const std::shared_ptr<const Bends> bends = FindBends(curve);
  for (std::size_t axis = 0; axis < 3; ++axis)
    _coordinates[axis] = std::make_unique<Coordinate>(curve, axis, bends);
}

void VEXCurve::GetEquation(const VEXMathFunctionX*& x, const VEXMathFunctionX*& y, const VEXMathFunctionX*& z) const {
  const auto& equation = Derive<VEXCurveEquation>([this] { return std::make_shared<const VEXCurveEquation>(*this); });
  x = equation.GetCoordinate(0);
  y = equation.GetCoordinate(1);
  z = equation.GetCoordinate(2);
}
