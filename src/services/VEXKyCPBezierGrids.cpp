// Grids of Bezier patches.

#include <algorithm>
#include <cmath>
#include <optional>
#include <unordered_map>

#include "VEXKyCPServices.h"
#include "VEXKyDumpMathGridOfPoints.h"
#include "VEXKyKnotsOfGrid.h"
#include "VEXNurbs.h"

namespace {

using Grid = VEXMathGridOfPoints;

/// Where a grid stands among the others, in blocks.
struct Place {
  int row = 0, column = 0;
};

/// One grid of all; the border between neighbours is taken once.
HRESULT Assemble(const std::vector<const Grid*>& grids, const std::vector<Place>& places, Grid& out) {
  // Places may be negative, as they count from the first grid, so the least row and column become
  // block 0.
  const auto [top, bottom] =
      std::minmax_element(places.begin(), places.end(), [](Place a, Place b) { return a.row < b.row; });
  const auto [left, right] =
      std::minmax_element(places.begin(), places.end(), [](Place a, Place b) { return a.column < b.column; });
  const int blockRows = bottom->row - top->row + 1, blockColumns = right->column - left->column + 1;
  std::vector<const Grid*> blocks(static_cast<std::size_t>(blockRows) * static_cast<std::size_t>(blockColumns));
  for (std::size_t k = 0; k < grids.size(); ++k)
    if (const Grid*& block = blocks[static_cast<std::size_t>((places[k].row - top->row) * blockColumns +
                                                             places[k].column - left->column)];
        !block)
      block = grids[k];
  // The blocks must fill their rectangle: three grids in an L leave one of four empty.
  if (std::find(blocks.begin(), blocks.end(), nullptr) != blocks.end())
    return E_FAIL;
  const int rows = grids.front()->GetNbRows(), columns = grids.front()->GetNbColumns();
  // Neighbours share a line, so blocks of 4 rows step by 3, and two of them give 3 + 4 = 7 rows.
  // With a single row there is none to share, and the step is 1.
  const int stepRows = std::max(rows - 1, 1), stepColumns = std::max(columns - 1, 1);
  out.Resize((blockRows - 1) * stepRows + rows, (blockColumns - 1) * stepColumns + columns);
  for (int a = 0; a < blockRows; ++a)
    for (int b = 0; b < blockColumns; ++b)
      for (int i = 0; i < rows; ++i)
        for (int j = 0; j < columns; ++j)
          out.SetPoint(a * stepRows + i, b * stepColumns + j,
                       (*blocks[static_cast<std::size_t>(a * blockColumns + b)])(i, j));
  return S_OK;
}

// The values are used as bits: 1 tells a column from a row, 2 the last from the first. So `^ 2`
// gives the opposite border, and `^ 1` or `^ 3` one that runs across. The order must not change.
enum Border { FirstRow, FirstColumn, LastRow, LastColumn };

int RowOf(const Grid& grid, Border border) {
  return border == FirstRow ? 0 : border == LastRow ? grid.GetNbRows() - 1 : -1;
}
int ColumnOf(const Grid& grid, Border border) {
  return border == FirstColumn ? 0 : border == LastColumn ? grid.GetNbColumns() - 1 : -1;
}
bool IsRow(Border border) { return border == FirstRow || border == LastRow; }

bool Match(const Grid& placed, Border of, const Grid& other, Border with) {
  // A border that fits only backwards does not count, since `Turn` can swap rows with columns and
  // mirror across the border, but does not reverse the order along it.
  int orientation = 0;
  return VEXKyCPServices::IsLineEqual(placed, RowOf(placed, of), ColumnOf(placed, of), other, RowOf(other, with),
                                      ColumnOf(other, with), orientation) &&
         orientation == 1;
}

/// Turns a grid so that its border `facing` becomes the one opposite to `of`.
void Turn(Grid& grid, Border of, Border facing) {
  // A row can match a column only when both have the same length. As the grids start with one
  // common size, they are then square, and transposing keeps the size that `Assemble` expects.
  const bool transpose = IsRow(of) != IsRow(facing);
  Grid turned(transpose ? grid.GetNbColumns() : grid.GetNbRows(), transpose ? grid.GetNbRows() : grid.GetNbColumns());
  const bool facesStart = facing == FirstRow || facing == FirstColumn; // still so when transposed
  const bool mustFaceStart = of == LastRow || of == LastColumn;
  // For `of` LastRow the new grid goes below and must touch with its start. If it faces with
  // FirstRow, nothing is reversed; with LastRow, the rows are.
  const bool reverse = facesStart != mustFaceStart;
  const int rows = turned.GetNbRows(), columns = turned.GetNbColumns();
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j) {
      const int row = reverse && IsRow(of) ? rows - 1 - i : i, column = reverse && !IsRow(of) ? columns - 1 - j : j;
      turned.SetPoint(i, j, transpose ? grid(column, row) : grid(row, column));
    }
  grid = std::move(turned);
}

/// The place of a grid beside a placed one, turned as needed; nothing when they share no border.
std::optional<Place> PutBeside(const Grid& placed, Place at, Grid& grid) {
  for (const Border of : {FirstRow, FirstColumn, LastRow, LastColumn})
    for (const Border with :
         {of, Border(of ^ 2), Border(of ^ 1), Border(of ^ 3)}) // its like, the opposite, those across
      if (Match(placed, of, grid, with)) {
        // Changes the caller's grid itself. A grid is turned once, before others are matched
        // against it, so that its neighbours fit the turned form.
        Turn(grid, of, with);
        return Place{at.row + (of == LastRow) - (of == FirstRow), at.column + (of == LastColumn) - (of == FirstColumn)};
      }
  return std::nullopt;
}

/// The control points of all patches, from those of the shape.
template <class Weight>
Grid MakePatches(const Grid& grid, const VEXKnotVector& u, const VEXKnotVector* v, Weight weightAt) {
  // Splitting a rational shape into patches is linear only in coordinates multiplied by their
  // weight. So the points are put into that form, taken apart number by number and divided by the
  // new weights at the end. Rows run fastest, both here and where the result is read.
  std::vector<double> numbers[4]; // the coordinates times the weight, and the weight
  for (int j = 0; j < grid.GetNbColumns(); ++j)
    for (int i = 0; i < grid.GetNbRows(); ++i) {
      const double weight = weightAt(i + 1, j + 1);
      const VEXMathPoint& point = grid(i, j);
      int k = 0;
      for (const double number : {point.x * weight, point.y * weight, point.z * weight, weight})
        numbers[k++].push_back(number);
    }
  for (std::vector<double>& each : numbers)
    each = VEXKyTakeApart(each.data(), u, v);
  const auto& [x, y, z, weights] = numbers;
  // Patches share their border points: degree 3 with 2 arcs gives 7 rows. A curve has one column.
  Grid patches(u.GetNumberOfArcs() * u.GetDegree() + 1, v ? v->GetNumberOfArcs() * v->GetDegree() + 1 : 1);
  std::size_t next = 0;
  for (int j = 0; j < patches.GetNbColumns(); ++j)
    for (int i = 0; i < patches.GetNbRows(); ++i, ++next)
      patches(i, j) = {x[next] / weights[next], y[next] / weights[next], z[next] / weights[next]};
  return patches;
}

} // namespace

HRESULT VEXKyCPServices::DecodeBezierGeometryGrid(VEXGeometry* geometry, VEXMathGridOfPoints& out, int& degreeU,
                                                  int& degreeV) {
  // Both stay 0 on failure and also for a curve on a surface, whose points come back as
  // `DecodeGeometryGrid` gives them.
  degreeU = degreeV = 0;
  if (!geometry || !geometry->GetContainer())
    return E_FAIL;
  const auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry);
  const auto* curve = dynamic_cast<VEXNurbsCurve*>(geometry);
  const HRESULT result = DecodeGeometryGrid(geometry, out);
  if (!surface && !curve)
    return result;
  const VEXKnotVector *u = surface ? surface->GetKnotVectorU() : curve->GetKnotVector(),
                      *v = surface ? surface->GetKnotVectorV() : nullptr;
  degreeU = u->GetDegree();
  degreeV = v ? v->GetDegree() : 0;
  // A single arc in each direction is a Bezier patch already, so its control points are right as
  // they are.
  if (u->GetNumberOfArcs() == 1 && (!v || v->GetNumberOfArcs() == 1))
    return result;
  out = MakePatches(out, *u, v,
                    [&](int i, int j) { return surface ? surface->GetOneWeight(i, j) : curve->GetOneWeight(i); });
  VEXKyDumpMathGridOfPoints dump;
  dump.Add(&out);
  dump.Dump();
  return result;
}

HRESULT VEXKyCPServices::ConcatenGridsPoints(VEXListPtrVEXMathGridOfPoints grids, VEXMathGridOfPoints& out) {
  // Emptied at the start, so that it is empty as well after a failure.
  out.Resize(0, 0);
  // A null first grid ends the search before `grids[1]` is used for the others. The list counts
  // from 1, `found` from 0.
  const auto isUnlikeFirst = [&](const Grid* grid) {
    return !grid || grid->GetNbRows() != grids[1]->GetNbRows() || grid->GetNbColumns() != grids[1]->GetNbColumns();
  };
  if (!grids.Size() || std::any_of(grids.begin(), grids.end(), isUnlikeFirst))
    return E_FAIL;
  std::vector<std::optional<Place>> found(static_cast<std::size_t>(grids.Size()));
  found[0] = Place();
  // Passes repeat until one places nothing more, as a grid may touch only one that comes later in
  // the list. With a row of three given as left, right, middle, the first pass places the middle
  // and the second the right one.
  for (bool goesOn = true; goesOn;) {
    goesOn = false;
    for (std::size_t k = 0; k < found.size(); ++k)
      for (std::size_t p = 0; p < found.size() && !found[k]; ++p)
        if (found[p] &&
            (found[k] = PutBeside(*grids[static_cast<int>(p) + 1], *found[p], *grids[static_cast<int>(k) + 1])))
          goesOn = true;
  }
  std::vector<Place> places;
  for (const std::optional<Place>& place : found) {
    if (!place)
      return E_FAIL;
    places.push_back(*place);
  }
  return Assemble({grids.begin(), grids.end()}, places, out);
}

unsigned char VEXKyCPServices::IsPointEqual(const VEXMathGridOfPoints& grid, int row, int column,
                                            const VEXMathGridOfPoints& other, int otherRow, int otherColumn) {
  VEXMathPoint a, b;
  if (!grid.GetPoint(row, column, a) || !other.GetPoint(otherRow, otherColumn, b))
    return 0;
  const double near = VEXTolerance().GetResolution();
  return std::abs(a.x - b.x) <= near && std::abs(a.y - b.y) <= near && std::abs(a.z - b.z) <= near;
}

unsigned char VEXKyCPServices::IsLineEqual(const VEXMathGridOfPoints& grid, int row, int column,
                                           const VEXMathGridOfPoints& other, int otherRow, int otherColumn,
                                           int& orientation) {
  const auto length = [](const Grid& of, int r, int c) {
    return r >= 0 ? of.GetNbColumns() : c >= 0 ? of.GetNbRows() : -1;
  };
  const int n = length(grid, row, column);
  if (n < 0 || n != length(other, otherRow, otherColumn))
    return 0;
  const auto isEqual = [&](bool reversed) {
    for (int k = 0; k < n; ++k) {
      const int m = reversed ? n - 1 - k : k;
      if (!IsPointEqual(grid, row >= 0 ? row : k, row >= 0 ? k : column, other, otherRow >= 0 ? otherRow : m,
                        otherRow >= 0 ? m : otherColumn))
        return false;
    }
    return true;
  };
  // Forward goes first, so a line that reads the same both ways gets 1. Without a match
  // `orientation` is left as it was.
  for (const int direction : {1, -1})
    if (isEqual(direction < 0)) {
      orientation = direction;
      return 1;
    }
  return 0;
}

namespace {

/// Which lines of a grid keep a joint between patches smooth when they move together: the joint with both its
/// neighbours, and the two lines next to those. Lines of one number belong together, -1 is alone.
std::vector<int> LinesTogether(int count, int degree) {
  std::vector<int> together(static_cast<std::size_t>(count), -1);
  const auto mark = [&](int joint, std::initializer_list<int> away, int number) {
    for (const int step : away)
      if (joint + step >= 0 && joint + step < count)
        together[static_cast<std::size_t>(joint + step)] = number;
  };
  for (int joint = degree; degree > 0 && joint < count - 1; joint += degree)
    mark(joint, {-2, 2}, 2 * joint);
  // Runs second so that it overwrites: with degree 2 an outer line of one joint is the next joint
  // itself.
  for (int joint = degree; degree > 0 && joint < count - 1; joint += degree) // no kinks, however narrow the patches are
    mark(joint, {-1, 0, 1}, 2 * joint + 1);
  return together;
}

} // namespace

HRESULT VEXKyCPServices::CreateTensorMatrix(const VEXMathGridOfPoints& points, const int& degreeU, const int& degreeV,
                                            VEXMathGridOfPoints& tensor) {
  const std::vector<int> rows = LinesTogether(points.GetNbRows(), degreeU);
  const std::vector<int> columns = LinesTogether(points.GetNbColumns(), degreeV);
  const auto number = [](const std::vector<int>& together, int line) { // different for those that are alone
    const int own = together[static_cast<std::size_t>(line)];
    return own != -1 ? own : 2 * static_cast<int>(together.size()) + line;
  };
  // `tensor` is written but not sized here, so the caller gives it the size of `points`.
  for (int i = 0; i < points.GetNbRows(); ++i)
    for (int j = 0; j < points.GetNbColumns(); ++j) {
      const bool isAlone = rows[static_cast<std::size_t>(i)] == -1 && columns[static_cast<std::size_t>(j)] == -1;
      // A column's number is less than 3 times the number of columns, so no two pairs of row and
      // column numbers give the same sum. In a 7 by 7 grid of degree 3, points (2, 3) and (3, 4)
      // both get 21 * 7 + 7 = 154 and so move together.
      const double group = isAlone ? -1 : 3.0 * points.GetNbColumns() * number(rows, i) + number(columns, j);
      tensor.SetPoint(i, j, {group, group, group});
    }
  return S_OK;
}

HRESULT VEXKyCPServices::ModifyCPBezierWithTensor(VEXListValVEXMathVector& moves, VEXRawCollint& rows,
                                                  VEXRawCollint& columns, const VEXMathGridOfPoints& tensor,
                                                  VEXMathGridOfPoints& points, unsigned char moveMovedPoints) {
  VEXMathGrid<char> isMoved(tensor.GetNbRows(), tensor.GetNbColumns());
  std::unordered_map<double, VEXMathVector> moveOf; // each group follows the first of its points
  for (int k = 1; k <= moves.Size(); ++k) {
    VEXMathPoint group(-1, -1, -1), point;
    if (tensor.GetPoint(rows[k], columns[k], group))
      isMoved(rows[k], columns[k]) = 1;
    // The first move of a group is kept and later ones of the same group are dropped. A point that
    // is alone is moved here at once, if at all.
    if (group.x != -1)
      moveOf.try_emplace(group.x, moves[k]);
    else if (moveMovedPoints && points.GetPoint(rows[k], columns[k], point))
      points.SetPoint(rows[k], columns[k], point + moves[k]);
  }
  for (int i = 0; i < tensor.GetNbRows(); ++i)
    for (int j = 0; j < tensor.GetNbColumns(); ++j) {
      const auto move = moveOf.find(tensor(i, j).x);
      VEXMathPoint point;
      // Without `moveMovedPoints` the listed points stay where they are and just their companions
      // follow: a move of (3, 3) in a 7 by 7 grid of degree 3 then moves the eight points around
      // it.
      if (move != moveOf.end() && (moveMovedPoints || !isMoved(i, j)) && points.GetPoint(i, j, point))
        points.SetPoint(i, j, point + move->second);
    }
  return S_OK;
}
