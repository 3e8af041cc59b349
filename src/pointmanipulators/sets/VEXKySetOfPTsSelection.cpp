/*
 * Keeps the selected points and their marks in the figure in step, whether a click, a drag or the
 * menu changes them. Clicks and drags work on the current point, so the handle must have been
 * placed before. A click goes by the keys, the beginning of a drag only makes sure that there is
 * something sensible to move, and the menu changes the whole selection at once. The selection
 * object is shared with whoever handed it in, so changes made here show there too.
 */
#include <algorithm>

#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKySetOfPTs.h"
#include "VEXMsgCatalog.h"

namespace {
constexpr int all = -1;
}

HRESULT VEXKySetOfPTs::GetSelection(VEXKyPTSelection*& selection) const {
  // The copy gives its reference away, so the member keeps its own and the caller has to release
  // the one it gets.
  selection = VEXVar(_selection).Give();
  return selection ? S_OK : E_FAIL;
}

HRESULT VEXKySetOfPTs::SetSelection(const VEXKyPTSelection* selection) {
  _selection = const_cast<VEXKyPTSelection*>(selection);
  if (!_selection)
    return E_FAIL;
  // The size must be known before the selection is asked for its single points below.
  if (!_grid.IsEmpty())
    _selection->SetNumberOfPoints(_grid.GetNbRows(), _grid.GetNbColumns());
  if (_gridRep) {
    VEXRawCollint rows, columns;
    _selection->GetSelection(rows, columns);
    // The old marks go first, since the loop only adds. Both lists count from 1 and run in
    // parallel: rows[i] belongs with columns[i].
    _gridRep->SetSelected(all, all, 0);
    for (int i = 1; i <= rows.Size(); ++i)
      _gridRep->SetSelected(rows[i], columns[i], 1);
    Refresh();
  }
  return S_OK;
}

void VEXKySetOfPTs::SetReferenceIndices(int& row, int& column) {
  _referenceRow = std::abs(row), _referenceColumn = std::abs(column);
}

/// In the selection and in the figure.
void VEXKySetOfPTs::Mark(int row, int column, unsigned char on) {
  // Neither pointer is tested here; the callers have to do that.
  _gridRep->SetSelected(row, column, on);
  _selection->SetSelected(row, column, on);
}

void VEXKySetOfPTs::SelectAlone(int row, int column) {
  _gridRep->SetSelected(all, all, 0);
  _selection->Empty();
  Mark(row, column, 1);
  _subSelectionMode = 0;
}

HRESULT VEXKySetOfPTs::ComputeSelection(int keys, int row, int column) {
  if (!_gridRep || !_selection)
    return E_FAIL;
  if (!(keys & VEXShift)) {
    if (keys & VEXControl) {
      Mark(row, column, !_selection->IsSelected(row, column));
      _subSelectionMode = 1;
    } else {
      SelectAlone(row, column);
    }
    // Only a click without Shift moves the anchor, so several clicks with Shift in a row all span
    // from the same point.
    _anchorRow = row, _anchorColumn = column;
    return S_OK;
  }
  if (!(keys & VEXControl)) {
    _gridRep->SetSelected(all, all, 0);
    _selection->Empty();
  }
  // An anchor of -1 would make the range begin with "all" and mark everything, so it is raised to
  // 0.
  _anchorRow = std::max(_anchorRow, 0), _anchorColumn = std::max(_anchorColumn, 0);
  struct Range {
    int first, last, step;
  };
  // The step lets a range run either way: from 3 to 1 it is {3, 1, -1}, and the loop marks 3, 2, 1
  // and stops at 0. A negative target gives {-1, -1, 1}, a single pass in which -1 reaches Mark as
  // "all".
  const auto span = [](int from, int to) { return to < 0 ? Range{all, all, 1} : Range{from, to, to < from ? -1 : 1}; };
  const Range rows = span(_anchorRow, row), columns = span(_anchorColumn, column);
  for (int i = rows.first; i != rows.last + rows.step; i += rows.step)
    for (int j = columns.first; j != columns.last + columns.step; j += columns.step)
      Mark(i, j, 1);
  return S_OK;
}

void VEXKySetOfPTs::TranslatorSelected(VEXCommand*, VEXNotification* clicked, void*) {
  int keys = 0;
  GetTranslatorModifier(keys);
  if (SUCCEEDED(ComputeSelection(keys, _currentRow, _currentColumn)))
    Refresh();
  SendNotification(GetFather(), clicked);
}

/// A drag that begins on a selected point keeps the selection.
void VEXKySetOfPTs::TranslatorBeginModified(VEXCommand*, VEXNotification*, void*) {
  _selectionUpdated = 1;
  if (!GetFather() || !_ptrPT || !_selection || !_gridRep)
    return;
  int keys = 0;
  GetTranslatorModifier(keys);
  const bool isSelected = _selection->IsSelected(_currentRow, _currentColumn);
  // This tells only whether the current point was selected. It is 1 even when the points gathered
  // with Control are kept below.
  _selectionUpdated = !isSelected;
  // Control always adds here, whereas a click with Control switches the point over; a drag must
  // not drop the point it takes.
  if (keys & VEXControl)
    Mark(_currentRow, _currentColumn, 1);
  else if (!isSelected && !(_subSelectionMode == 1 && _selection->IsSelected(_referenceRow, _referenceColumn)))
    SelectAlone(_currentRow, _currentColumn);
  SendNotification(GetFather(), _beginNotification);
}

// The menu

void VEXKySetOfPTs::TranslatorCustomizeContextualMenu(VEXCommand*, VEXNotification* notification, void*) {
  if (_mainHandle && IsEnabled())
    _mainHandle->GetRep()->SetPickMode(0); // the menu may let the handle go on to other points
  const auto* context = dynamic_cast<VEXContext*>(notification);
  // Another kind of notification makes the cast null, and then no menu is filled.
  if (VEXDlgContextualMenu* menu = IsEnabled() && context ? context->GetContextualMenu() : nullptr)
    CustomizeContextualMenu(menu);
}

HRESULT VEXKySetOfPTs::CustomizeContextualMenu(VEXDlgContextualMenu* menu) {
  if (!IsEnabled() || !menu)
    return E_FAIL;
  const auto add = [&](const char* name, const char* catalogue, const char* key, auto callback, int data) {
    auto* item = new VEXDlgPushItem(menu, name);
    item->SetTitle(VEXMsgCatalog::BuildMessage(catalogue, key));
    item->SetFather(this);
    // The number travels as the callback's data, which lets SelectAllPoints serve two items: 0
    // selects, 1 deselects.
    AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), callback, VEXDataOfInt(data));
  };
  add("MenuDropAllPointsTitle", "VEXKyControlPointsDialog", "MenuDropAllPointsTitle", &VEXKySetOfPTs::DropAllPoints, 0);
  add("MenuSelectAllPointsTitle", "VEXKyCPFrame",
      "CPTabContainer.CPManipTabPage.OptionsFrame.SelectAllButton.ShortHelp", &VEXKySetOfPTs::SelectAllPoints, 0);
  add("MenuDeselectAllPointsTitle", "VEXKyCPFrame",
      "CPTabContainer.CPManipTabPage.OptionsFrame.SelectNoneButton.ShortHelp", &VEXKySetOfPTs::SelectAllPoints, 1);
  return S_OK;
}

void VEXKySetOfPTs::SelectAllPoints(VEXCommand*, VEXNotification*, void* none) {
  // This second reference keeps the object alive while SetSelection assigns it to the member that
  // it came from.
  const VEXVar<VEXKyPTSelection> selection = _selection;
  if (!selection)
    return;
  selection->Empty();
  if (!VEXIntOfData(none))
    selection->SetSelected(all, all, 1);
  SetSelection(selection);
}

void VEXKySetOfPTs::DropAllPoints(VEXCommand*, VEXNotification*, void*) {
  const auto factory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr));
  if (!factory)
    return;
  for (int i = 0; i < _grid.GetNbRows(); ++i)
    for (int j = 0; j < _grid.GetNbColumns(); ++j)
      factory->CreatePoint(_grid(i, j));
  // No point has moved, but the father gets the same notification as after a drag.
  SendNotification(GetFather(), _endNotification);
}
