#include "VEXMathSetOfPointsND.h"

#include <string_view>

#include "VEXTolerance.h"

namespace {
bool Is(const char* className, const char* own) { return className && std::string_view(className) == own; }
} // namespace

VEXMathSetOfPointsND::VEXMathSetOfPointsND(int dimension, int room) : _dimension(std::max(dimension, 1)) {
  _coordinates.reserve(static_cast<std::size_t>(std::max(room, 0)) * _dimension);
}

int VEXMathSetOfPointsND::IsAKindOf(const char* className) const { return Is(className, "VEXMathSetOfPointsND"); }

void VEXMathSetOfPointsND::GetPoint(int i, double* coordinates) const {
  std::copy_n(_coordinates.begin() + static_cast<std::ptrdiff_t>(i) * _dimension, _dimension, coordinates);
}

void VEXMathSetOfPointsND::GetPoint(int i, VEXMathPoint& point) const {
  double xyz[3] = {};
  std::copy_n(_coordinates.begin() + static_cast<std::ptrdiff_t>(i) * _dimension, std::min(_dimension, 3), xyz);
  point = VEXMathPoint(xyz);
}

void VEXMathSetOfPointsND::InsertPoint(int i, const double* coordinates) {
  const std::vector<double> copy(coordinates, coordinates + _dimension); // it may lie in this set
  _coordinates.insert(At(i), copy.begin(), copy.end());
}

void VEXMathSetOfPointsND::InsertPoint(int i, const VEXMathPoint& point) {
  std::vector<double> coordinates(static_cast<std::size_t>(std::max(_dimension, 3)));
  point.GetCoord(coordinates.data());
  InsertPoint(i, coordinates.data());
}

void VEXMathSetOfPointsND::ReplacePoint(int i, const double* coordinates) {
  std::copy_n(coordinates, _dimension, At(i));
}

void VEXMathSetOfPointsND::ReplacePoint(int i, const VEXMathPoint& point) {
  const double xyz[3] = {point.x, point.y, point.z};
  std::copy_n(xyz, std::min(_dimension, 3), At(i));
}

void VEXMathSetOfPointsND::ReplacePoints(int number, const double* coordinates) {
  _coordinates = std::vector<double>(coordinates, coordinates + static_cast<std::ptrdiff_t>(number) * _dimension);
}

void VEXMathSetOfPointsND::RemovePoints(const VEXMathSetOfLongs& indices) {
  std::vector<bool> goes(static_cast<std::size_t>(GetNumberOfPoints()));
  for (int k = 0; k < indices.GetNumberOfLongs(); ++k)
    if (const int i = indices.GetLong(k); i >= 0 && i < GetNumberOfPoints())
      goes[static_cast<std::size_t>(i)] = true;
  std::vector<double> left;
  for (int i = 0; i < GetNumberOfPoints(); ++i)
    if (!goes[static_cast<std::size_t>(i)])
      left.insert(left.end(), At(i), At(i + 1));
  _coordinates = std::move(left);
}

void VEXMathSetOfPointsND::AddSet(const VEXMathSetOfPointsND& other, int) {
  const std::vector<double> copy = other._coordinates;
  _coordinates.insert(_coordinates.end(), copy.begin(), copy.end());
}

void VEXMathSetOfPointsND::AutoInvert() {
  for (int i = 0, j = GetNumberOfPoints() - 1; i < j; ++i, --j)
    std::swap_ranges(At(i), At(i + 1), At(j));
}

int VEXMathSetOfPointsND::FindNear(const double* coordinates, double tolerance, int before) const {
  for (int i = 0; i < before; ++i) {
    double square = 0;
    for (int k = 0; k < _dimension; ++k) {
      const double d = _coordinates[static_cast<std::size_t>(i) * _dimension + k] - coordinates[k];
      square += d * d;
    }
    if (square <= tolerance * tolerance)
      return i;
  }
  return -1;
}

void VEXMathSetOfPointsND::RemoveMultiplePoints(double tolerance, int) {
  VEXMathSetOfPointsND once(_dimension, GetNumberOfPoints());
  for (int i = 0; i < GetNumberOfPoints(); ++i)
    once.AddNewPoint(&*At(i), tolerance);
  _coordinates = std::move(once._coordinates);
}

int VEXMathSetOfPointsND::AddNewPoint(const double* coordinates, double tolerance) {
  if (FindNear(coordinates, tolerance, GetNumberOfPoints()) >= 0)
    return 0;
  AddPoint(coordinates);
  return 1;
}

int VEXMathSetOfPointsND::AddNewPoint(const VEXMathPoint& point, double tolerance) {
  const double xyz[3] = {point.x, point.y, point.z};
  return AddNewPoint(xyz, tolerance);
}

int VEXMathSetOfPointsND::IsIncludedIn(const double* coordinates, double tolerance, int& index,
                                       const VEXTolerance&) const {
  const int found = FindNear(coordinates, tolerance, GetNumberOfPoints());
  if (found < 0)
    return 0;
  index = found;
  return 1;
}

int VEXMathSetOfPointsNDWithVectors::IsAKindOf(const char* className) const {
  return Is(className, "VEXMathSetOfPointsNDWithVectors") || VEXMathSetOfPointsND::IsAKindOf(className);
}

void VEXMathSetOfPointsNDWithVectors::AddPoint(const double* point, const double* vector) {
  VEXMathSetOfPointsND::AddPoint(point);
  _vectors.AddPoint(vector);
}

int VEXMathSetOfPointsNDTwoTangents::IsAKindOf(const char* className) const {
  return Is(className, "VEXMathSetOfPointsNDTwoTangents") || VEXMathSetOfPointsND::IsAKindOf(className);
}
