/*
 * Measures the curvature at the vertices of a face and keeps the extremes. The surface gives two
 * principal curvatures and a normal at each vertex; these are cleaned of noise, turned to the side
 * that is seen and combined into the quantity shown. Each measured value is compared with the
 * extremes at once, but points and normals are evaluated only afterwards, for the vertices that
 * won. The values then go on to be placed on the colour scale. Working arrays and extremes are
 * mutable members, so one map handles one face at a time.
 */
#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "VEXKySurfCurvMap.h"
#include "VEXLocalAnalysis.h"

namespace {

constexpr double flat = 1e-6; // no curvature at all

double RadiusOf(double curvature) { return curvature == 0 ? VEXMathInfinite : 1 / curvature; }

/// Does a vertex see the side of the surface to which its normal points?
bool IsOnNormalSide(const VEXMathVector& ofSurface, const float* ofVertex) {
  // A vertex normal of length zero is replaced by the x axis, so that the test still has a
  // direction to compare with.
  VEXMathVector normal(ofVertex[0], ofVertex[1], ofVertex[2]);
  if (normal.SquareNorm() == 0)
    normal = VEXMathVector(1, 0, 0);
  return ofSurface * normal > 0;
}

} // namespace

/// A vertex that cannot be measured has the value of the last one before it that could, the first ones of a face
/// that of the next.
void VEXKySurfCurvMap::Measure(const float* normals, int normalCount, const float* uvs, int count, VEXSurface* surface,
                               Found& found) const {
  const auto size = static_cast<std::size_t>(count);
  // The arrays are reused from call to call, which spares an allocation when a face of the same
  // size comes again.
  auto& [first, second, values, surfaceNormals] = _vertices;
  for (std::vector<double>* numbers : {&first, &second, &values})
    numbers->resize(size);
  surfaceNormals.resize(size);
  VEXLocalAnalysis2D::GetMinMaxCurvatures(surface, count, uvs, first.data(), second.data(), surfaceNormals.data());
  const bool isOneOfTwo = _quantity == Least || _quantity == Greatest || _quantity == Mean;
  const bool isSeenFromASide = isOneOfTwo && !_magnitudes && normalCount > 0;
  bool isStart = true;
  for (std::size_t i = 0; i < size; ++i) {
    // A zero normal marks a vertex that could not be measured. It gets a stand-by value and skips
    // the comparison, so it never becomes an extreme.
    if (surfaceNormals[i].SquareNorm() == 0) {
      values[i] = _lastValid.value_or(VEXMathInfinite);
      continue;
    }
    double k1 = first[i], k2 = second[i];
    // Without this, noise such as 5e-7 would show as a radius of 2000000 instead of an infinite
    // one.
    if (isOneOfTwo || _quantity == SmallestRadius)
      for (double* k : {&k1, &k2})
        if (std::abs(*k) < flat)
          *k = 0;
    // A single normal serves the whole face; otherwise there are three floats for each vertex.
    if (isSeenFromASide && IsOnNormalSide(surfaceNormals[i], normals + (normalCount == 1 ? 0 : 3 * i)))
      std::tie(k1, k2) = std::pair(-k2, -k1);
    values[i] = ValueOf(k1, k2);
    // The first measured vertex overwrites the stand-by values of those before it. If none is
    // measured, they stay.
    if (std::exchange(isStart, false))
      std::fill_n(values.begin(), i, values[i]);
    _lastValid = values[i];
    Compare(static_cast<int>(i), values[i], k1, k2, found);
  }
}

double VEXKySurfCurvMap::ValueOf(double k1, double k2) const {
  // The Gaussian product is taken from the curvatures even in radius mode.
  const double gaussian = k1 * k2, first = _radiusMode ? RadiusOf(k1) : k1, second = _radiusMode ? RadiusOf(k2) : k2;
  const auto shown = [this](double value) { return _magnitudes ? std::abs(value) : value; };
  switch (_quantity) {
  case Least:
    return shown(std::abs(first) < std::abs(second) ? first : second);
  case Greatest:
    return shown(std::abs(first) > std::abs(second) ? first : second);
  case SmallestRadius:
    return std::min(std::abs(RadiusOf(k1)), std::abs(RadiusOf(k2)));
  case Convexity:
    return gaussian;
  case Mean:
    return (shown(first) + shown(second)) / 2;
  case Gaussian:
    // With curvatures 2 and -8 the product is -16, and from level 1 on the value shown is -4.
    return shown(_level >= 1 ? std::copysign(std::sqrt(std::abs(gaussian)), gaussian) : gaussian);
  default:
    return shown(gaussian);
  }
}

void VEXKySurfCurvMap::Compare(int vertex, double value, double k1, double k2, Found& found) const {
  const bool isGaussian = _quantity == Gaussian || _quantity == PlainGaussian || _quantity == GaussianOnItsOwnScale;
  // An equal value takes over once for a face, so the place moves to the face mapped last but not
  // from vertex to vertex. Gaussian quantities need a strictly better value.
  const bool takesEqual = !isGaussian && _quantity != Convexity; // the first of a face
  const auto take = [&](double& extreme, int& index, std::size_t end) {
    extreme = value;
    index = vertex;
    if (isGaussian)
      _places.first[end] = k1, _places.second[end] = k2;
  };
  if (value > _extremes.maximum || (takesEqual && found.maximum < 0 && value == _extremes.maximum))
    take(_extremes.maximum, found.maximum, 1);
  if (value < _extremes.minimum || (takesEqual && found.minimum < 0 && value == _extremes.minimum))
    take(_extremes.minimum, found.minimum, 0);
  CompareSigned(value);
}

void VEXKySurfCurvMap::CompareSigned(double value) const {
  // Zero counts as positive.
  double &largest = value < 0 ? _extremes.largestNegative : _extremes.largestPositive,
         &smallest = value < 0 ? _extremes.smallestNegative : _extremes.smallestPositive;
  largest = std::max(largest, value);
  smallest = std::min(smallest, value);
}

void VEXKySurfCurvMap::ComputeTextureCoordinates(const float*, int, const float* normals, int normalCount,
                                                 const float* uvs, int uvCount, float* textureCoordinates,
                                                 VEXSurface* surface) const {
  if (uvCount <= 0)
    return;
  std::fill_n(textureCoordinates, 3 * uvCount, 0.f);
  if (!surface)
    return;
  Found found;
  Measure(normals, normalCount, uvs, uvCount, surface, found);
  // Minimum first, then maximum, the same order as in _places.
  const int extremes[] = {found.minimum, found.maximum};
  for (std::size_t end = 0; end < 2; ++end)
    if (extremes[end] >= 0) {
      const float* at = uvs + 2 * extremes[end];
      const VEXSurParam param = surface->CreateParam(at[0], at[1]);
      _places.points[end] = surface->EvalPoint(param);
      surface->EvalNormal(param, _places.normals[end]);
    }
  FindPlaces(_vertices.values, textureCoordinates);
}
