#pragma once

#include <vector>

#include "VEXBody.h"

/// Where an edge or a face lies, told by a few marks on it. By them it is found again in a body that was made anew,
/// among cells of its own dimension.
class VEXCellPlace {
public:
  explicit VEXCellPlace(const VEXCell*);
  double GetSize() const { return _box.GetDiagonal(); }
  bool IsSame(const VEXCellPlace&) const; // all marks coincide
  /// Whether one may lie on the other, up to a reach.
  bool IsNear(const VEXCellPlace&, double reach = 0) const;
  /// How much of one lies on the other, whichever is more, or for faces within a reach, less: from 0 to 1, which is
  /// all. What is off by more than the resolution counts the less the farther it is, and nothing beyond the reach.
  double GetCommonPart(const VEXCellPlace&, double reach = 0) const;
  double GetPartOn(const VEXCellPlace&, double reach = 0) const;

private:
  struct Marks : std::vector<VEXMathPoint> {}; // of a type of its own, by which the cell keeps it
  const Marks& GetMarks() const;               // none: nothing tells it from what it touches
  double GetDistance(const VEXMathPoint&) const;

  const VEXCell* _cell;
  double _resolution;
  VEXMathBox _box;
  mutable const Marks* _marks = nullptr; // not asked for yet
};
