/*
 * Weighs the selected part of one mesh, starting from the line under the hand. Compute reads the
 * marks, settles the two laws and finds that line; WeighFrom then runs the main law along it and,
 * from each of its places, the cross law across it. The limits are the outermost marked rows and
 * columns, so unmarked points between them get a weight too.
 */
#include "VEXKyCPLawByPoint.h"

#include <cstdlib>
namespace {

/// A law along lines of a mesh.
class Along {
public:
  Along(int law, const VEXKyCPShape& shape, const VEXMathGridOfPoints& grid) : _law(law), _shape(shape), _grid(grid) {}

  /// Gives the weight of each place of a line between two limits to `take`.
  template <class Take> void Weigh(const VEXKyCPLine& line, int hand, int first, int last, Take take) const {
    if (_law == VEXKyCPNoLaw || _law == VEXKyCPConstantLaw) {
      for (int place = first; place <= last; ++place)
        take(place, _law == VEXKyCPNoLaw ? 0. : 1.);
      return;
    }
    // The side is chosen by place, not by distance: with the hand at 3 between 1 and 6, places 4
    // to 6 are weighed towards the last and 1 to 3 towards the first.
    const VEXKyCPReach reach(Find(line, hand), Find(line, first), Find(line, last));
    for (int place = first; place <= last; ++place)
      take(place, reach.Weigh(line.At(_grid, place),
                              place > hand ? VEXKyCPReach::TowardsSecond : VEXKyCPReach::TowardsFirst, _shape));
  }

private:
  VEXMathPoint Find(const VEXKyCPLine& line, int place) const { // the hand may have held another mesh
    VEXMathPoint point;
    _grid.GetPoint(line.GetRow(place), line.GetColumn(place), point);
    return point;
  }

  int _law;
  VEXKyCPShape _shape;
  const VEXMathGridOfPoints& _grid;
};

} // namespace

HRESULT VEXKyCPLawByPoint::Compute() {
  if (!GetParameters() || !GetGrid())
    return E_FAIL;
  const VEXKyCPMarks marks(GetParameters(), GetMesh(), *GetGrid());
  if (!marks.IsThere())
    return E_FAIL;
  Choice choice = GetChoice();
  const bool isPoint = GetRow() >= 0 && GetColumn() >= 0;
  // Linked, the cross law serves both directions. Otherwise a held point uses the main law for
  // both, and a held line keeps the two as chosen.
  if (choice.isLinked)
    choice.main = choice.cross;
  else if (isPoint)
    choice.cross = choice.main;
  // No main law means a rigid move with weight 1, unlike in Along, where it gives 0. As this comes
  // before the test for points, an empty selection succeeds here and fails with the other laws.
  if (choice.main == VEXKyCPNoLaw)
    return SetAllTo1(marks);
  if (!marks.HasPoints())
    return E_FAIL;
  int row = GetRow(), column = GetColumn();
  VEXKyGetHandledPoint(*GetParameters(), row, column);
  // A held point has both numbers and is treated as lying on its column, so the main law then runs
  // from row to row.
  const VEXKyCPLine hand = GetColumn() >= 0 ? VEXKyCPLine{2, GetColumn()} : VEXKyCPLine{1, GetRow()};
  if (!hand.IsIn(*GetGrid()))
    return E_FAIL;
  WeighFrom(hand, hand.direction == 2 ? row : column, marks, choice, !isPoint);
  return S_OK;
}

/// Along the line under the hand first, then from each of its places across it.
void VEXKyCPLawByPoint::WeighFrom(const VEXKyCPLine& hand, int place, const VEXKyCPMarks& marks, const Choice& choice,
                                  bool isCrossFixed) {
  const auto makeShape = [this](int law, bool isFixed, double factor) {
    // The factor has to be stored before GetShape, which may read it back as an exponent. Both
    // shapes share this one parameter, so each is made right after its own factor is set.
    GetParameters()->SetLawShape(factor);
    return GetShape(law, isFixed);
  };
  double firstFactor = 0, secondFactor = 0;
  GetParameters()->GetFirstFactor(firstFactor);
  GetParameters()->GetSecondFactor(secondFactor);
  const Along main(choice.main, makeShape(choice.main, false, firstFactor), *GetGrid());
  const Along cross(choice.cross, makeShape(choice.cross, isCrossFixed, secondFactor), *GetGrid());
  const int across = 3 - hand.direction; // lines of this direction cross the one under the hand
  main.Weigh(hand, place, marks.GetFirst(across), marks.GetLast(across), [&](int at, double weight) {
    cross.Weigh({across, at}, hand.index, marks.GetFirst(hand.direction), marks.GetLast(hand.direction),
                [&](int along, double part) {
                  const VEXKyCPLine line{across, at};
                  // A weight of 0.5 along the line and a part of 0.4 across give 0.2. On the line
                  // itself the part is left out, so it still moves when the cross law gives 0.
                  SetWeight(line.GetRow(along), line.GetColumn(along), along == hand.index ? weight : weight * part);
                });
  });
}
