#include "VEXContours.h"

namespace {

/// Follows contours from cell to cell. The corners of a cell are counted round it from (i, j) over (i, j + 1), and each
/// side goes from the corner of its number to the next one.
class Walk {
public:
  explicit Walk(const VEXSampledValues& samples)
      : _samples(samples), _passed(2 * samples.values.size()), _rows(samples.rows - 1), _columns(samples.columns - 1) {}

  std::vector<VEXContour> FindAll() {
    for (int i = 0; i < _rows; ++i) {
      Start({i, 0}, 3);
      Start({i, _columns - 1}, 1);
    }
    for (int j = 0; j < _columns; ++j) {
      Start({0, j}, 0);
      Start({_rows - 1, j}, 2);
    }
    for (int i = 1; i < _rows; ++i) // what is left is closed
      for (int j = 0; j < _columns; ++j)
        Start({i, j}, 0);
    return std::move(_found);
  }

private:
  struct Cell {
    int i, j;
  };
  std::size_t CornerOf(const Cell& cell, int corner) const {
    corner %= 4;
    return _samples.At(cell.i + (corner >= 2), cell.j + (corner == 1 || corner == 2));
  }
  bool IsAbove(const Cell& cell, int corner) const { return _samples.isAbove[CornerOf(cell, corner)]; }
  bool IsCrossed(const Cell& cell, int side) const { return IsAbove(cell, side) != IsAbove(cell, side + 1); }
  bool IsInside(const Cell& cell) const { return cell.i >= 0 && cell.j >= 0 && cell.i < _rows && cell.j < _columns; }
  static VEXContourPoint PointOn(const Cell& cell, int side) {
    return {cell.i + (side == 2), cell.j + (side == 1), side % 2 == 1};
  }
  char& Passed(const VEXContourPoint& point) {
    return _passed[2 * _samples.At(point.i, point.j) + (point.isAlongFirst ? 1 : 0)];
  }

  /// Where two contours pass through one cell, the value at the saddle between its corners parts them.
  int Leave(const Cell& cell, int entry) const {
    int others = 0, exit = entry;
    for (int side = 0; side < 4; ++side)
      if (side != entry && IsCrossed(cell, side)) {
        ++others;
        exit = side;
      }
    if (others <= 1)
      return exit;
    const auto value = [&](int corner) { return _samples.values[CornerOf(cell, corner)]; };
    const double twist = value(0) - value(1) + value(2) - value(3);
    const double saddle = twist != 0 ? (value(0) * value(2) - value(1) * value(3)) / twist : 0;
    return (saddle >= 0) == IsAbove(cell, 0) ? entry ^ 1 : 3 - entry;
  }

  void Start(Cell cell, int side) {
    const VEXContourPoint first = PointOn(cell, side);
    if (!IsCrossed(cell, side) || Passed(first))
      return;
    VEXContour contour{{first}, false, IsAbove(cell, side)};
    Passed(first) = true;
    while (IsInside(cell)) {
      const int exit = Leave(cell, side);
      const VEXContourPoint next = PointOn(cell, exit);
      contour.points.push_back(next);
      if (Passed(next)) { // it is the first one
        contour.isClosed = true;
        break;
      }
      Passed(next) = true;
      cell.i += (exit == 2) - (exit == 0);
      cell.j += (exit == 1) - (exit == 3);
      side = (exit + 2) % 4;
    }
    _found.push_back(std::move(contour));
  }

  const VEXSampledValues& _samples;
  std::vector<char> _passed; // two for each sample: towards the next column, and towards the next row
  int _rows, _columns;       // of cells
  std::vector<VEXContour> _found;
};

} // namespace

std::vector<VEXContour> VEXFindContours(const VEXSampledValues& samples) {
  return samples.rows < 2 || samples.columns < 2 ? std::vector<VEXContour>() : Walk(samples).FindAll();
}
