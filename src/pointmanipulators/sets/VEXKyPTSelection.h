#pragma once

#include <set>
#include <vector>

#include "VEXClass.h"
#include "VEXRawColl.h"

/// The selected points of a grid, by row and column from 0. In what is asked or set, -1 stands for all rows or columns.
class VEXKyPTSelection : public VEXClass<VEXKyPTSelection, VEXBaseUnknown> {
public:
  HRESULT Empty();
  HRESULT SetNumberOfPoints(int rows, int columns); // what lies outside is selected no more

  HRESULT SetSelected(const VEXRawCollint& rows, const VEXRawCollint& columns); // point by point, these alone
  HRESULT SetSelected(int row, int column, unsigned char select);               // E_FAIL: nothing has changed
  unsigned char IsSelected(int row, int column) const;                          // all of them
  HRESULT GetSelection(VEXRawCollint& rows, VEXRawCollint& columns) const;      // in the order of selecting
  HRESULT GetSelectionInfo(int& total, int& selected) const;

private:
  struct Place {
    int row, column;
    friend auto operator<=>(const Place&, const Place&) = default;
  };
  std::vector<Place> GetPlaces(int row, int column) const;

  std::vector<Place> _selected;
  std::set<Place> _index; // of the same
  int _rowCount = 0, _columnCount = 0;
};
