/*
 * Picks parameter values along u and v of a surface, evaluates the points where they meet and
 * measures the resulting lines. Every smooth interval of the surface gets its own share of values,
 * so a short piece between two breaks is not stepped over. The constructor makes the lines,
 * evaluates the grid and then measures it, in that order. Later insertions only evaluate again, so
 * scale and closedness stay as the first grid showed them.
 */
#include "VEXSurfaceSamples.h"

#include <GeomAdaptor_Surface.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <algorithm>
#include <numeric>

#include "VEXSurfaceGrid.h"

namespace {

constexpr double tiny = 1e-12; // of a range of parameters

// Bounds at the ends or within a hair of them are dropped: Spread adds low and high itself, and a
// near double would make a piece of almost no width.
std::vector<double> InnerBounds(const GeomAdaptor_Surface& surface, bool alongU, GeomAbs_Shape sort, double low,
                                double high) {
  TColStd_Array1OfReal bounds(1, (alongU ? surface.NbUIntervals(sort) : surface.NbVIntervals(sort)) + 1);
  alongU ? surface.UIntervals(bounds, sort) : surface.VIntervals(bounds, sort);
  std::vector<double> inner;
  for (const double at : bounds)
    if (at > low + tiny * (high - low) && at < high - tiny * (high - low))
      inner.push_back(at);
  return inner;
}

/// Every smooth piece in at least two parts.
std::vector<double> Spread(const std::vector<double>& inner, double low, double high) {
  // The 40 parts are shared among the pieces and rounded up: one piece gets 40, three get 14 each,
  // which makes 43 values, and from 20 pieces on each gets 2.
  constexpr int least = 40;
  std::vector<double> bounds = {low};
  bounds.insert(bounds.end(), inner.begin(), inner.end());
  bounds.push_back(high);
  const int pieces = static_cast<int>(bounds.size()) - 1, parts = std::max(2, (least + pieces - 1) / pieces);
  std::vector<double> at;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i)
    for (int k = 0; k < parts; ++k)
      at.push_back(bounds[i] + (bounds[i + 1] - bounds[i]) * k / parts);
  // The loops leave out the end of each piece, since the next one starts with it; the last end is
  // put in exactly, because HasBorderAt compares without a tolerance.
  at.push_back(high);
  return at;
}

VEXSampleLines MakeLines(const GeomAdaptor_Surface& surface, bool alongU, double low, double high) {
  VEXSampleLines lines;
  lines.at = Spread(InnerBounds(surface, alongU, GeomAbs_CN, low, high), low, high);
  lines.sharp = InnerBounds(surface, alongU, GeomAbs_C1, low, high);
  lines.low = low;
  lines.high = high;
  return lines;
}

std::vector<double> Halves(const VEXSampleLines& lines) {
  std::vector<double> middles;
  for (std::size_t i = 0; i + 1 < lines.at.size(); ++i)
    middles.push_back((lines.at[i] + lines.at[i + 1]) / 2);
  return middles;
}

} // namespace

bool VEXSampleLines::IsSharpAt(int rank) const {
  return std::any_of(sharp.begin(), sharp.end(), [&](double edge) {
    return std::abs(at[static_cast<std::size_t>(rank)] - edge) <= tiny * (high - low);
  });
}

void VEXSampleLines::Insert(const std::vector<double>& more) {
  at.insert(at.end(), more.begin(), more.end());
  std::sort(at.begin(), at.end());
  // Values within a billionth of the range count as one and the lowest stays: from 0 to 10, a
  // value 5e-9 above another goes. The difference has no absolute value, so the sorting must come
  // first.
  const double near = 1e-9 * (high - low);
  at.erase(std::unique(at.begin(), at.end(), [near](double a, double b) { return b - a <= near; }), at.end());
}

VEXSurfaceSamples::VEXSurfaceSamples(const Handle(Geom_Surface) & surface, const VEXSurfaceRange& range)
    : _surface(surface) {
  const GeomAdaptor_Surface adaptor(surface, range.uLow, range.uHigh, range.vLow, range.vHigh);
  _u = MakeLines(adaptor, true, range.uLow, range.uHigh);
  _v = MakeLines(adaptor, false, range.vLow, range.vHigh);
  Evaluate();
  Measure();
}

void VEXSurfaceSamples::Evaluate() { VEXEvalGrid(_surface, _u.at, _v.at, &_points, nullptr); }

/// How long the parameter lines are, where they close, and which of the borders are points.
void VEXSurfaceSamples::Measure() {
  constexpr double near = 1e-6;
  const auto measure = [](VEXSampleLines& lines, int number, const auto& pointOf) {
    // The scale is the mean length of the lines over the parameter range: 5 long on average from 0
    // to 2 gives 2.5. Without any length it is 1. The widest gap decides about closing, so every
    // line has to close.
    double length = 0, gap = 0;
    for (int k = 0; k < number; ++k) {
      for (int i = 1; i < lines.Size(); ++i)
        length += pointOf(i, k).DistanceTo(pointOf(i - 1, k));
      gap = std::max(gap, pointOf(0, k).DistanceTo(pointOf(lines.Size() - 1, k)));
    }
    lines.scale = length > 0 ? length / number / (lines.high - lines.low) : 1;
    lines.isClosed = gap <= near;
  };
  const auto alongU = [this](int i, int k) -> const VEXMathPoint& { return _points(i, k); };
  const auto alongV = [this](int i, int k) -> const VEXMathPoint& { return _points(k, i); };
  measure(_u, _v.Size(), alongU);
  measure(_v, _u.Size(), alongV);

  const auto isPoint = [](int border, int number, const auto& pointOf) {
    for (int k = 1; k < number; ++k)
      if (pointOf(border, k).DistanceTo(pointOf(border, 0)) > near)
        return false;
    return true;
  };
  // Where a border shrinks to a point, its samples move inwards by a millionth of the range, while
  // low and high stay, so HasBorderAt no longer holds there. This follows the measuring, which
  // needs the true borders, and both directions are tested on the old points before they are
  // evaluated again.
  const auto leavePoints = [&](VEXSampleLines& lines, int number, const auto& pointOf) {
    const bool isFirst = isPoint(0, number, pointOf), isLast = isPoint(lines.Size() - 1, number, pointOf);
    if (isFirst)
      lines.at.front() += near * (lines.high - lines.low);
    if (isLast)
      lines.at.back() -= near * (lines.high - lines.low);
    return isFirst || isLast;
  };
  const bool hasLeftU = leavePoints(_u, _v.Size(), alongU), hasLeftV = leavePoints(_v, _u.Size(), alongV);
  if (hasLeftU || hasLeftV)
    Evaluate();
}

void VEXSurfaceSamples::Insert(const std::vector<double>& u, const std::vector<double>& v) {
  _u.Insert(u);
  _v.Insert(v);
  Evaluate();
}

void VEXSurfaceSamples::Halve() { Insert(Halves(_u), Halves(_v)); }
