/*
 * Weighs the points of one mesh by their distance from a hand and from limits that are handed in,
 * so neither has to lie in this mesh. Init and SetMoveData both have to come before Compute.
 * Compute goes along the line under the hand for the main weight and, from each marked place,
 * across it for the second factor.
 */
#include "VEXKyCPLawInUV.h"

namespace {

VEXKyCPReach MakeReach(const VEXMathPoint& hand, const VEXMathGridOfPoints& limits, int column, int columns) {
  VEXMathPoint ends[2];
  // The limits are read only from a table of the expected shape: 5 crossing lines need 2 rows by 5
  // columns. Otherwise both ends keep their starting value.
  if (limits.GetNbRows() == 2 && limits.GetNbColumns() == columns)
    limits.GetPoint(0, column, ends[0]), limits.GetPoint(1, column, ends[1]);
  return {hand, ends[0], ends[1]};
}

} // namespace

void VEXKyCPLawInUV::SetMoveData(const VEXMathPoint& hand, const int& directionIndex,
                                 const VEXMathGridOfPoints& mainLimits, const VEXMathGridOfPoints& crossLimits) {
  _hand = hand, _directionIndex = directionIndex;
  _mainLimits = mainLimits, _crossLimits = crossLimits;
}

HRESULT VEXKyCPLawInUV::Compute() {
  if (!GetParameters() || !GetGrid())
    return E_FAIL;
  const VEXMathGridOfPoints& grid = *GetGrid();
  const VEXKyCPMarks marks(GetParameters(), GetMesh(), grid);
  if (!marks.IsThere())
    return E_FAIL;
  Choice choice = GetChoice();
  // Linked, the cross law also runs along the line for direction 0, and for the others the main
  // law turns constant. Not linked, direction 0 uses the main law both ways.
  if (choice.isLinked)
    choice.main = _directionIndex == 0 ? choice.cross : static_cast<int>(VEXKyCPConstantLaw);
  else if (_directionIndex == 0)
    choice.cross = choice.main;
  if (choice.main == VEXKyCPNoLaw)
    return SetAllTo1(marks);
  const VEXKyCPLine hand =
      GetColumn() >= 0 && GetColumn() < grid.GetNbColumns() ? VEXKyCPLine{2, GetColumn()} : VEXKyCPLine{1, GetRow()};
  if (!hand.IsIn(grid))
    return E_FAIL;

  const VEXKyCPShape main = GetShape(choice.main, false), cross = GetShape(choice.cross, false);
  const VEXKyCPReach along = MakeReach(_hand, _mainLimits, 0, _mainLimits.GetNbColumns());
  const int number = hand.GetLength(grid);
  for (int place = 0; place < number; ++place) {
    // An unmarked place here also leaves out the whole line that crosses at it.
    if (!hand.At(marks, place))
      continue;
    const VEXMathPoint& from = hand.At(grid, place);
    const double weight = choice.main == VEXKyCPConstantLaw ? 1 : along.Weigh(from, VEXKyCPReach::Nearer, main);
    const VEXKyCPLine line{3 - hand.direction, place};
    // The reach across starts at the point on this line, not at the hand, and takes its limits
    // from the column numbered like the place.
    const VEXKyCPReach across = MakeReach(from, _crossLimits, place, number);
    for (int i = 0; i < line.GetLength(grid); ++i) {
      if (!line.At(marks, i))
        continue;
      const double part = i == hand.index                      ? 1
                          : choice.cross == VEXKyCPConstantLaw ? 1
                          : choice.cross == VEXKyCPNoLaw       ? 0
                                                         : across.Weigh(line.At(grid, i), VEXKyCPReach::Nearer, cross);
      SetWeight(line.GetRow(i), line.GetColumn(i), weight * part);
    }
  }
  return S_OK;
}
