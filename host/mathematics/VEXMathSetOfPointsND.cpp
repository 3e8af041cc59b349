/*
 * Stores points end to end in one array, one row of coordinates per point, with an optional second
 * array of vectors laid out the same way. Insertion, removal, reversal and resizing go through
 * ForAllRows, which keeps each vector in the row of its point; assignment and ReplacePoints bring
 * the vectors to the right length themselves. The searches by tolerance compare straight distance
 * over all coordinates and ignore the vectors. Row does not check its index, so callers must pass
 * one that exists.
 */
#include "VEXMathSetOfPointsND.h"

#include <functional>
#include <map>
#include <string_view>

#include "VEXTolerance.h"

namespace {
// Compares the text, not the pointers; a null name matches nothing.
bool Is(const char* className, const char* own) { return className && std::string_view(className) == own; }
} // namespace

VEXMathSetOfPointsND::VEXMathSetOfPointsND(int dimension, int room) : VEXMathSetOfPointsND(dimension, room, false) {}

// A dimension below 1 becomes 1, so the division in GetNumberOfPoints cannot be by zero.
VEXMathSetOfPointsND::VEXMathSetOfPointsND(int dimension, int room, bool withVectors)
    : _dimension(std::max(dimension, 1)), _withVectors(withVectors) {
  // Room counts points, not numbers: 10 points of dimension 3 reserve 30 doubles.
  ForAllRows([&](Rows& rows) { rows.reserve(static_cast<std::size_t>(std::max(room, 0)) * _dimension); });
}

VEXMathSetOfPointsND& VEXMathSetOfPointsND::operator=(const VEXMathSetOfPointsND& other) {
  _dimension = other._dimension;
  _coordinates = other._coordinates;
  if (_withVectors) { // whoever carries vectors goes on doing so
    _vectors = other._vectors;
    // A source without vectors leaves this array empty, and resize then gives each point a null
    // vector. Both arrays must end up equally long, since the same row index is used in both.
    _vectors.resize(_coordinates.size());
  }
  return *this;
}

int VEXMathSetOfPointsND::IsAKindOf(const char* className) const { return Is(className, "VEXMathSetOfPointsND"); }

// The caller's array must have space for as many numbers as the dimension.
void VEXMathSetOfPointsND::GetPoint(int i, double* coordinates) const {
  std::copy_n(Row(_coordinates, i), _dimension, coordinates);
}

void VEXMathSetOfPointsND::GetPoint(int i, VEXMathPoint& point) const {
  double xyz[3] = {};
  // In dimension 2 a row (4, 5) gives (4, 5, 0); in dimension 5 only the first three numbers are
  // taken.
  std::copy_n(Row(_coordinates, i), std::min(_dimension, 3), xyz);
  point = VEXMathPoint(xyz);
}

void VEXMathSetOfPointsND::MakeRoom(int i) {
  // An index equal to the number of points gives the end of the array, which is how AddPoint
  // appends. Later rows move up by one.
  ForAllRows([&](Rows& rows) { rows.insert(Row(rows, i), static_cast<std::size_t>(_dimension), 0.0); });
}

void VEXMathSetOfPointsND::InsertPoint(int i, const double* coordinates) {
  const double* const own = _coordinates.data();
  // The function objects order pointers even into unrelated arrays, which the plain operators do
  // not promise. The second call gets a pointer outside this array, so it goes no deeper.
  if (std::greater_equal<>()(coordinates, own) && std::less<>()(coordinates, own + _coordinates.size())) {
    const Rows copy(coordinates, coordinates + _dimension); // a point of this set, which is about to move
    return InsertPoint(i, copy.data());
  }
  MakeRoom(i);
  ReplacePoint(i, coordinates);
}

void VEXMathSetOfPointsND::InsertPoint(int i, const VEXMathPoint& point) {
  // The fresh row is all zeros, so in a dimension above 3 the coordinates that the point lacks are
  // 0.
  MakeRoom(i);
  ReplacePoint(i, point);
}

void VEXMathSetOfPointsND::ReplacePoint(int i, const double* coordinates) {
  std::copy_n(coordinates, _dimension, Row(_coordinates, i));
}

// Coordinates past the third keep their old values, and so does the vector of the point.
void VEXMathSetOfPointsND::ReplacePoint(int i, const VEXMathPoint& point) {
  const double xyz[3] = {point.x, point.y, point.z};
  std::copy_n(xyz, std::min(_dimension, 3), Row(_coordinates, i));
}

void VEXMathSetOfPointsND::ReplacePoints(int number, const double* coordinates) {
  Rows replaced(coordinates, coordinates + static_cast<std::ptrdiff_t>(number) * _dimension); // perhaps its own
  // The old array lives on in the local until the end, and the vectors of the old points are then
  // set to null.
  _coordinates.swap(replaced);
  if (_withVectors)
    _vectors.assign(_coordinates.size(), 0.0);
}

void VEXMathSetOfPointsND::RemovePoints(const VEXMathSetOfLongs& indices) {
  // Taken once, because the coordinates have already shrunk by the time the vectors are handled.
  const int number = GetNumberOfPoints();
  // Marking first makes duplicates and indices out of range harmless to the count: from five
  // points, the indices 1, 3, 3 and 9 leave 0, 2 and 4.
  std::vector<bool> goes(static_cast<std::size_t>(number));
  for (int k = 0; k < indices.GetNumberOfLongs(); ++k)
    if (const int i = indices.GetLong(k); i >= 0 && i < number)
      goes[static_cast<std::size_t>(i)] = true;
  ForAllRows([&](Rows& rows) {
    // The place for the next kept row. It never runs ahead of the row being read, so no row is
    // overwritten before it has been looked at.
    auto end = rows.begin();
    for (int i = 0; i < number; ++i)
      if (!goes[static_cast<std::size_t>(i)])
        end = std::copy_n(Row(rows, i), _dimension, end);
    rows.erase(end, rows.end());
  });
}

void VEXMathSetOfPointsND::AddSet(const VEXMathSetOfPointsND& other, int) {
  // Both counts are read before Resize, since the other set may be this one.
  const int number = GetNumberOfPoints(), added = other.GetNumberOfPoints();
  const int common = std::min(_dimension, other._dimension);
  // New rows start as zeros: a point (1, 2) added in dimension 3 becomes (1, 2, 0), while surplus
  // coordinates are dropped. Rows are looked up only after this, as growing may move the array.
  Resize(number + added);
  for (int i = 0; i < added; ++i) {
    std::copy_n(other.Row(other._coordinates, i), common, Row(_coordinates, number + i));
    if (_withVectors && other._withVectors)
      std::copy_n(other.Row(other._vectors, i), common, Row(_vectors, number + i));
  }
}

void VEXMathSetOfPointsND::AutoInvert() {
  ForAllRows([&](Rows& rows) {
    // Whole rows change places, so the coordinates within a point keep their order; the middle row
    // of an odd number stays.
    for (int i = 0, j = GetNumberOfPoints() - 1; i < j; ++i, --j)
      std::swap_ranges(Row(rows, i), Row(rows, i + 1), Row(rows, j));
  });
}

void VEXMathSetOfPointsND::Resize(int number) {
  // Shrinking drops the last points; growing appends points of zeros with null vectors.
  ForAllRows([&](Rows& rows) { rows.resize(static_cast<std::size_t>(number) * _dimension); });
}

bool VEXMathSetOfPointsND::IsNear(int i, const double* coordinates, double tolerance) const {
  double square = 0;
  for (auto own = Row(_coordinates, i); own != Row(_coordinates, i + 1); ++own, ++coordinates)
    square += (*own - *coordinates) * (*own - *coordinates);
  // Squares are compared to avoid a root, and a distance equal to the tolerance counts as near.
  return square <= tolerance * tolerance;
}

int VEXMathSetOfPointsND::FindNear(const double* coordinates, double tolerance) const {
  for (int i = 0; i < GetNumberOfPoints(); ++i)
    if (IsNear(i, coordinates, tolerance))
      return i;
  return -1;
}

int VEXMathSetOfPointsND::FindWidestDirection() const {
  int widest = 0;
  // Starting below 0 lets the first coordinate win even when all points coincide. Ties go to the
  // lowest coordinate, and an empty set gives 0.
  double width = -1;
  for (int k = 0; k < _dimension; ++k) {
    double low = VEXMathInfinite, high = -VEXMathInfinite;
    for (std::size_t at = static_cast<std::size_t>(k); at < _coordinates.size(); at += _dimension) {
      low = std::min(low, _coordinates[at]);
      high = std::max(high, _coordinates[at]);
    }
    if (high - low > width) {
      width = high - low;
      widest = k;
    }
  }
  return widest;
}

void VEXMathSetOfPointsND::RemoveMultiplePoints(double tolerance, int) {
  const int direction = FindWidestDirection(); // the points kept are sorted along it, so few are compared
  std::multimap<double, int> kept;
  VEXMathSetOfLongs doubles;
  for (int i = 0; i < GetNumberOfPoints(); ++i) {
    const double* const point = &*Row(_coordinates, i);
    const double place = point[direction];
    // Points within the tolerance differ by no more than it in each coordinate, so only this slice
    // of the kept points can match. Dropped points are not compared: at 0, 0.8 and 1.6 with
    // tolerance 1, 0.8 goes but 1.6 stays.
    const bool isDouble = std::any_of(kept.lower_bound(place - tolerance), kept.upper_bound(place + tolerance),
                                      [&](const auto& entry) { return IsNear(entry.second, point, tolerance); });
    if (isDouble)
      doubles.AddLong(i);
    else
      kept.emplace(place, i);
  }
  // Removal waits until here, because the map holds indices that must stay valid during the
  // search.
  RemovePoints(doubles);
}

int VEXMathSetOfPointsND::AddNewPoint(const double* coordinates, double tolerance) {
  if (FindNear(coordinates, tolerance) >= 0)
    return 0;
  AddPoint(coordinates);
  return 1;
}

int VEXMathSetOfPointsND::AddNewPoint(const VEXMathPoint& point, double tolerance) {
  // At least three numbers, because GetCoord writes x, y and z even in dimension 2; those past the
  // third stay 0.
  Rows coordinates(static_cast<std::size_t>(std::max(_dimension, 3)));
  point.GetCoord(coordinates.data());
  return AddNewPoint(coordinates.data(), tolerance);
}

int VEXMathSetOfPointsND::IsIncludedIn(const double* coordinates, double tolerance, int& index,
                                       const VEXTolerance&) const {
  // When nothing is near, index keeps the caller's value.
  const int found = FindNear(coordinates, tolerance);
  if (found < 0)
    return 0;
  index = found;
  return 1;
}

int VEXMathSetOfPointsNDWithVectors::IsAKindOf(const char* className) const {
  return Is(className, "VEXMathSetOfPointsNDWithVectors") || VEXMathSetOfPointsND::IsAKindOf(className);
}

void VEXMathSetOfPointsNDWithVectors::AddPoint(const double* point, const double* vector) {
  // This appends the point with a null vector, which the next step overwrites in the last row.
  AddPoint(point);
  ReplaceVector(GetNumberOfPoints() - 1, vector);
}

void VEXMathSetOfPointsNDWithVectors::GetVector(int i, double* vector) const {
  std::copy_n(Row(_vectors, i), GetDimension(), vector);
}

void VEXMathSetOfPointsNDWithVectors::ReplaceVector(int i, const double* vector) {
  std::copy_n(vector, GetDimension(), Row(_vectors, i));
}

int VEXMathSetOfPointsNDTwoTangents::IsAKindOf(const char* className) const {
  return Is(className, "VEXMathSetOfPointsNDTwoTangents") || VEXMathSetOfPointsND::IsAKindOf(className);
}
