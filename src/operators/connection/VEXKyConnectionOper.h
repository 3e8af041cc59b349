#pragma once

#include "VEXBody.h"
#include "VEXUnicodeString.h"

/// Base of the finders of connections: it looks at two bodies, or at two cells, and lists where they meet or nearly do.
/// What a finder hands out is its own and goes with it.
class VEXKyConnectionOper {
public:
  VEXKyConnectionOper(VEXBody* body1, VEXBody* body2, VEXTopData*);
  VEXKyConnectionOper(VEXCell* cell1, VEXCell* cell2, VEXTopData*);
  VEXKyConnectionOper(const VEXKyConnectionOper&) = delete;
  VEXKyConnectionOper& operator=(const VEXKyConnectionOper&) = delete;
  virtual ~VEXKyConnectionOper() = default;

  virtual void Run() = 0;
  virtual VEXUnicodeString GetClassNameW() { return "VEXKyConnectionOper"; }

  int AreNeighbors() const { return _areNeighbors; } // 1 once a run has found something
  void GetBody1(VEXBody*& body) const { body = _bodies[0]; }
  void GetBody2(VEXBody*& body) const { body = _bodies[1]; }
  void GetCell1(VEXCell*& cell) const { cell = _cells[0]; }
  void GetCell2(VEXCell*& cell) const { cell = _cells[1]; }
  void SetBody1(VEXBody* body) { _bodies[0] = body; }
  void SetBody2(VEXBody* body) { _bodies[1] = body; }

  // Between cells only: where they are known to meet, at a cell that both share or at one of each.
  void ImposeCommonSubCell(VEXBaseUnknown* common) { _common = common; }
  void GetCommonSubCell(VEXBaseUnknown*& common) const { common = _common; }
  void ImposeCorrespondingSubCells(VEXBaseUnknown* first, VEXBaseUnknown* second) {
    _corresponding[0] = first;
    _corresponding[1] = second;
  }

protected:
  /// Appends the candidates that remain when sub-cells are imposed.
  void FilterSubCells(VEXListPtrVEXBaseUnknown* candidates1, VEXListPtrVEXBaseUnknown* candidates2,
                      VEXListPtrVEXBaseUnknown* kept1, VEXListPtrVEXBaseUnknown* kept2) const;

  bool HasBodies() const { return _bodies[0] && _bodies[1]; }
  bool HasCells() const { return !HasBodies() && _cells[0] && _cells[1]; }
  /// What is searched on a side: the cells of a dimension in the body, or the cell itself.
  VEXListPtrVEXCell GetSearched(int side, int dimension) const;

  double _resolution = 0.001; // what is closer coincides
  int _areNeighbors = 0;
  VEXBody_var _bodies[2];
  VEXCell* _cells[2] = {};
  VEXBaseUnknown* _corresponding[2] = {};
  VEXBaseUnknown* _common = nullptr;
  VEXTopData* _data;
};
using VEXListPtrVEXKyConnectionOper = VEXListPtr<VEXKyConnectionOper>;
