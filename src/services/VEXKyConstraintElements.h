#pragma once

#include "VEXIKyCstMatch.h"
#include "VEXIMfBRep.h"
#include "VEXXHContext.h"

// How the functions on match constraints read one.

/// The element that moves and the one that it follows.
struct VEXKyConstraintElements {
  explicit VEXKyConstraintElements(const VEXIKyCstMatch_var& constraint) {
    if (!constraint)
      return;
    VEXBaseUnknown_var first, second, other;
    result = constraint->GetSourceSide(side);
    constraint->GetFirstElement(first);
    constraint->GetSecondElement(second);
    constraint->GetAlternativeTarget(other, 3);
    source = VEXIMfBRep_var(side == 1 ? first : second);
    target = VEXIMfBRep_var(side == 1 ? second : first);
    alternative = VEXIMfBRep_var(other);
  }
  const VEXIMfBRep_var& GetTarget(int number) const { return number == 1 ? target : alternative; }

  VEXIMfBRep_var source, target, alternative;
  int side = 1;
  HRESULT result = E_FAIL;
};

inline VEXISpecObject_var VEXKyOwnerOf(const VEXIMfBRep_var& element) {
  return element ? element->GetFeature() : VEXISpecObject_var();
}

/// The cells that an element stands for now; none when it fails.
inline VEXListValVEXCell_var VEXKyCellsOf(const VEXIMfBRep_var& element) {
  VEXListValVEXCell_var cells;
  if (element && !VEXXHContext::Run([&] { element->GetCells(VEXISpecObject_var(), cells); }))
    cells.RemoveAll();
  return cells;
}

template <class Cell> Cell* VEXKyOnlyCellOf(const VEXIMfBRep_var& element) {
  const VEXListValVEXCell_var cells = VEXKyCellsOf(element);
  return cells.Size() == 1 ? dynamic_cast<Cell*>(static_cast<VEXCell*>(cells[1])) : nullptr;
}

/// The cells of an element: of the present model, or as they are remembered while the constraint is inactive.
VEXListValVEXCell_var VEXKyFindCells(const VEXIMfBRep_var&, bool isInactive);
/// The only one of the present model, or the first that is remembered.
VEXCell* VEXKyFindCell(const VEXIMfBRep_var&, bool isInactive);
template <class Cell> Cell* VEXKyFindCellOf(const VEXIMfBRep_var& element, bool isInactive) {
  return dynamic_cast<Cell*>(VEXKyFindCell(element, isInactive));
}

/// The part of a curve that an edge takes of it; all of the curve when it is not the edge's.
void VEXKyFindSpan(VEXEdge*, VEXCurve*, VEXCrvLimits&);

/// The resolution of the current part.
double VEXKyGetResolution();
