#pragma once

#include "VEXCell.h"
#include "VEXUnicodeString.h"

/// How a cell is called in dumps: its kind, and its rank among its like in the first body that has it.
class VEXHDKName {
public:
  explicit VEXHDKName(VEXCell* cell) : _cell(cell) {}
  VEXString GetText(int format) const; // all formats are alike

private:
  VEXCell_var _cell;
};
