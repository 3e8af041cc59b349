#pragma once

#include "VEXClass.h"
#include "VEXMathGridOfPoints.h"
#include "VEXRawColl.h"

/// What the trap selection knows of one mesh: its points, those selected when a drag began and those selected now. The
/// mesh is known by an object, which isn't held, and a number.
class VEXKyCPTrapSelectionData : public VEXClass<VEXKyCPTrapSelectionData, VEXBaseUnknown> {
public:
  const VEXBaseUnknown* GetObject() const { return _object; }
  void SetObject(const VEXBaseUnknown* object) { _object = object; }
  int GetIndex() const { return _index; }
  void SetIndex(int index) { _index = index; }
  const VEXMathGridOfPoints& GetGrid() const { return _grid; }
  void SetGrid(const VEXMathGridOfPoints& grid) { _grid = grid; }

  void GetInitialSelection(VEXRawCollint& rows, VEXRawCollint& columns) const { _initial.Read(rows, columns); }
  void SetInitialSelection(const VEXRawCollint& rows, const VEXRawCollint& columns) { _initial = {rows, columns}; }
  void GetSelection(VEXRawCollint& rows, VEXRawCollint& columns) const { _current.Read(rows, columns); }
  void SetSelection(const VEXRawCollint& rows, const VEXRawCollint& columns) { _current = {rows, columns}; }

private:
  struct Selection {
    VEXRawCollint rows, columns;
    void Read(VEXRawCollint& toRows, VEXRawCollint& toColumns) const { toRows = rows, toColumns = columns; }
  };
  const VEXBaseUnknown* _object = nullptr;
  int _index = 0;
  VEXMathGridOfPoints _grid;
  Selection _initial, _current;
};
