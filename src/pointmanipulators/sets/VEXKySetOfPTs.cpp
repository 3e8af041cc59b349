/*
 * Shows a grid of points as one figure and puts a single movable point, _ptrPT, on the current
 * place rather than a handle on every point. Build makes that point and routes its notifications
 * to handlers of the set; UpdatePosition makes the figure when there is none yet. A new grid goes
 * through SetPosition, which checks it, keeps the current and anchor places inside it, moves the
 * point, redraws the figure and adapts the selection. Showing, enabling and disabling reach the
 * figure, the point and the base class together.
 */
#include "VEXKySetOfPTs.h"

#include <algorithm>

#include "VEX3DCustomRep.h"
#include "VEX3DFixedPlanGP.h"
#include "VEXFrmEditor.h"
#include "VEXKyEndHandle.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyModelSize.h"
#include "VEXKyScreen.h"
#include "VEXKyShowInPart.h"
#include "VEXModelEvents.h"
#include "VEXModelNotifications.h"
#include "VEXPalette.h"

VEXKySetOfPTs::VEXKySetOfPTs(VEXCommand* father, const VEXString& name, unsigned char constructionFlag,
                             unsigned char withSnapRep)
    : VEXClass(father, name, 0), _withSnapRep(withSnapRep), _constructionFlag(constructionFlag),
      _beginNotification(new VEXKyBeginPointTranslatorModification),
      _modifyNotification(new VEXKyPointTranslatorModification),
      _endNotification(new VEXKyEndPointTranslatorModification),
      _selection(VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection)), _part(VEXKyPartPlacement::GetCurrent()) {
  RegisterToRemoteManipulation();
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  // Without an editor there is no set to show the mark in, so no bag is made and
  // CreateCurrentPointIndicatorRep has nowhere to put one.
  if (_withSnapRep != 1 || !editor)
    return;
  _snapBag = new VEX3DBagRep;
  _snapBag->SetPickMode(1);
  VEXKyShowInPart(_snapBag);
  _snapObject = VEXKy3DISO_var::Take(new VEXKy3DISO(_snapBag));
  _snapInteractiveSet = editor->GetISO();
  _snapInteractiveSet->AddElement(_snapObject);
}

VEXKySetOfPTs::~VEXKySetOfPTs() {
  CleanDependancies();
  // The constructor added this object, and CleanDependancies does not take it out. No set was kept
  // if the constructor returned early.
  if (_snapInteractiveSet)
    _snapInteractiveSet->RemoveElement(_snapObject);
}

HRESULT VEXKySetOfPTs::CreatePT(VEXKyPT*& pt) {
  pt = new VEXKyPT(this, 0);
  return S_OK;
}

HRESULT VEXKySetOfPTs::Build() {
  const HRESULT result = CreatePT(_ptrPT);
  if (!_ptrPT)
    return result;
  _ptrPT->Build();
  _ptrPT->SetVisibilityMode(0);
  const auto listen = [this](VEXNotificationKey heard, auto handler) {
    AddAnalyseNotificationCB(_ptrPT, heard, handler);
  };
  listen(_ptrPT->GetBeginModifyNotification(), &VEXKySetOfPTs::TranslatorBeginModified);
  listen(_ptrPT->GetModifyNotification(), &VEXKySetOfPTs::TranslatorModified);
  listen(_ptrPT->GetEndModifyNotification(), &VEXKySetOfPTs::TranslatorEndModified);
  listen(_ptrPT->GetSelectNotification(), &VEXKySetOfPTs::TranslatorSelected);
  listen(VEXContext::ClassName(), &VEXKySetOfPTs::TranslatorCustomizeContextualMenu);
  listen(VEXActivate::ClassName(), &VEXKySetOfPTs::HandleSendNotification);
  listen(VEXPreactivate::ClassName(), &VEXKySetOfPTs::TranslatorPreactivated);
  // A move over the point is handled like a preactivation, as CreateMainHandle does for the
  // figure.
  listen(VEXMove::ClassName(), &VEXKySetOfPTs::TranslatorPreactivated);
  return result;
}

void VEXKySetOfPTs::CleanDependancies() {
  VEXKyEndHandle(_InteractiveSet, _mainHandle);
  // This is the figure that was handed to _mainHandle, so it is forgotten along with it;
  // ModifyMainRep then answers E_FAIL.
  _gridRep = nullptr;
  if (_ptrPT) {
    _ptrPT->CleanDependancies();
    std::exchange(_ptrPT, nullptr)->RequestDelayedDestruction();
  }
  VEXKyEndNotifications(_beginNotification, _modifyNotification, _endNotification);
  _selection = nullptr;
  _snapDirection.reset();
  Clean();
}

// The figure of the grid

HRESULT VEXKySetOfPTs::CreateMainHandle() {
  // There is one figure at a time; once it exists, changes go through ModifyMainRep.
  if (_mainHandle)
    return E_FAIL;
  VEX3DRep* rep = nullptr;
  const HRESULT result = CreateMainRep(_grid, rep);
  if (FAILED(result) || !rep)
    return result;
  // The figure itself cannot be dragged. It passes mouse events to the callbacks below, and moving
  // is the work of _ptrPT.
  constexpr auto stays = VEXManipulationGeometry::NoManipulation;
  _mainHandle = new VEXKy3DVisuHandle(this, "MainHandle", 4, stays, rep, stays, nullptr, 1);
  for (const char* heard : {VEXMove::ClassName(), VEXPreactivate::ClassName()})
    AddAnalyseNotificationCB(_mainHandle, heard, &VEXKySetOfPTs::HandlePreactivation);
  AddAnalyseNotificationCB(_mainHandle, VEXActivate::ClassName(), &VEXKySetOfPTs::HandleSendNotification);
  AddAnalyseNotificationCB(_mainHandle, VEXEndPreactivate::ClassName(), &VEXKySetOfPTs::HandleEndPreactivation);
  if (_InteractiveSet)
    _InteractiveSet->AddElement(_mainHandle);
  return result;
}

HRESULT VEXKySetOfPTs::CreateMainRep(const VEXMathGridOfPoints& grid, VEX3DRep*& rep) {
  _gridRep = new VEXKy3DGridRep(grid, 15);
  _gridRep->SetColor(_Settings ? VEXPalette::ByParts : VEXPalette::Green);
  if (_Settings) {
    unsigned rgb[3];
    _Settings->GetTranslatorsColor(rgb);
    _gridRep->SetColorRGBA(rgb[0], rgb[1], rgb[2]);
  }
  rep = _gridRep;
  return S_OK;
}

HRESULT VEXKySetOfPTs::ModifyMainRep(const VEXMathGridOfPoints& grid) {
  if (!_gridRep)
    return E_FAIL;
  _gridRep->Modify(grid);
  return S_OK;
}

HRESULT VEXKySetOfPTs::UpdatePosition(const VEXMathGridOfPoints& grid) {
  // The first call draws _grid and not the argument, so a caller must store the grid before coming
  // here.
  return _mainHandle ? ModifyMainRep(grid) : CreateMainHandle();
}

HRESULT VEXKySetOfPTs::Refresh() {
  // A missing set is a failure, but a set that takes no events, or a figure that is not made yet,
  // still gives S_OK.
  if (!_InteractiveSet)
    return E_FAIL;
  if (const VEXIModelEvents_var events = _InteractiveSet; events && _mainHandle) {
    VEXModifyUpdate changed(_mainHandle, VEXBaseUnknown::ClassId());
    events->Dispatch(changed);
  }
  return S_OK;
}

// The points

bool VEXKySetOfPTs::IsInGrid(int row, int column) const {
  return row >= 0 && column >= 0 && row < _grid.GetNbRows() && column < _grid.GetNbColumns();
}

// The grid is a parameter because SetPosition places the point on the new grid while _grid still
// holds the old one.
HRESULT VEXKySetOfPTs::ComputePTPosition(const VEXMathGridOfPoints& grid, int row, int column, VEXMathPoint& point) {
  if (row < 0 || column < 0 || row >= grid.GetNbRows() || column >= grid.GetNbColumns())
    return E_FAIL;
  point = grid(row, column);
  return S_OK;
}

HRESULT VEXKySetOfPTs::RefreshPTPosition(const VEXMathGridOfPoints& grid) {
  VEXMathPoint point;
  if (!_ptrPT || FAILED(ComputePTPosition(grid, _currentRow, _currentColumn, point)))
    return E_FAIL;
  return _ptrPT->SetPosition(point, 0, 0, 0);
}

// Once the range check has passed, the answer is S_OK whatever the later steps give; their result
// just decides whether Refresh runs.
HRESULT VEXKySetOfPTs::SetPosition(const VEXMathGridOfPoints& grid) {
  const int rows = grid.GetNbRows(), columns = grid.GetNbColumns();
  if (!VEXKyAreInModel(grid.GetPointArray(), rows * columns))
    return E_FAIL;
  // Current row 4 becomes 2 when the new grid has 3 rows, and 0 when it has none. A row below zero
  // stays as it is.
  for (int* row : {&_currentRow, &_anchorRow})
    *row = *row < rows ? *row : std::max(rows - 1, 0);
  for (int* column : {&_currentColumn, &_anchorColumn})
    *column = *column < columns ? *column : std::max(columns - 1, 0);
  if (_withSnapRep != 1)
    RefreshPTPosition(grid);
  // This has to be compared before _grid is overwritten, or the sizes would always agree.
  const bool hasOtherSize = rows != _grid.GetNbRows() || columns != _grid.GetNbColumns();
  _grid = grid;
  HRESULT result = UpdatePosition(grid);
  if (_selection && hasOtherSize)
    SetSelection(VEXVar(_selection)); // the figure has new points
  else if (_selection)
    _selection->SetNumberOfPoints(rows, columns);
  if (_supportType == VEXKyMeshLines && !(_ptrPT && _ptrPT->IsDragged())) // a hand goes on the way that it has taken
    result = UpdateTranslatorAfterManipulation();
  if (SUCCEEDED(result))
    Refresh();
  // The current place or its position may have changed, so the mark is made again, in the screen
  // plane carried over into the part.
  if (_withSnapRep == 1)
    CreateCurrentPointIndicatorRep(_part.ToPart(VEXKyScreen().plane));
  return S_OK;
}

HRESULT VEXKySetOfPTs::SetPosition(int row, int column, const VEXMathPoint& point) {
  if (!VEXKyAreInModel(&point, 1))
    return E_FAIL;
  // A place outside the grid stores nothing, yet the point and the figure are still brought up to
  // date from _grid.
  if (IsInGrid(row, column))
    _grid.SetPoint(row, column, point);
  // The point goes to the current place, which need not be the one that was just set.
  RefreshPTPosition(_grid);
  const HRESULT result = UpdatePosition(_grid);
  if (SUCCEEDED(result))
    Refresh();
  return result;
}

HRESULT VEXKySetOfPTs::SetMove(int row, int column, const VEXMathVector& move) {
  // The move adds to the present position: from (2, 0, 0), two calls with (1, 0, 0) end at (4, 0,
  // 0).
  return IsInGrid(row, column) ? SetPosition(row, column, _grid(row, column) + move) : E_FAIL;
}

HRESULT VEXKySetOfPTs::GetPosition(VEXMathGridOfPoints& grid) const {
  grid = _grid;
  return S_OK;
}

HRESULT VEXKySetOfPTs::GetPosition(int row, int column, VEXMathPoint& point) const {
  if (!IsInGrid(row, column))
    return E_FAIL;
  point = _grid(row, column);
  return S_OK;
}

// What the owner asks

HRESULT VEXKySetOfPTs::GetMove(int& row, int& column, VEXMathVector& move) const {
  row = _currentRow, column = _currentColumn;
  // Without a point the caller's move is left untouched, and the answer is still S_OK.
  if (_ptrPT)
    _ptrPT->GetMove(move);
  return S_OK;
}

HRESULT VEXKySetOfPTs::GetManipulatedDirection(short& index) const {
  return _ptrPT ? _ptrPT->GetManipulatedDirection(index) : E_FAIL;
}

HRESULT VEXKySetOfPTs::GetManipulatedDirection(VEXMathVector& direction) const {
  return _ptrPT ? _ptrPT->GetManipulatedDirection(direction) : E_FAIL;
}

HRESULT VEXKySetOfPTs::GetModifier(int& keys) const {
  keys = _modifier;
  return S_OK;
}

HRESULT VEXKySetOfPTs::GetTranslatorModifier(int& keys) const { return _ptrPT ? _ptrPT->GetModifier(keys) : E_FAIL; }

// Modes

HRESULT VEXKySetOfPTs::SetPTFreezeMode(unsigned char mode) {
  // Mode 0 is what Enable sets as well. While the set is disabled, the mode that Disable chose is
  // kept; SetPTShowMode follows the same rule.
  if (_mainHandle && IsEnabled())
    _mainHandle->GetRep()->SetPickMode(0);
  return _ptrPT ? _ptrPT->SetRemoteMode(mode) : E_FAIL;
}

HRESULT VEXKySetOfPTs::SetPTShowMode(unsigned char mode) {
  if (_mainHandle && IsEnabled())
    _mainHandle->GetRep()->SetPickMode(0);
  return _ptrPT ? _ptrPT->SetVisibilityMode(mode) : E_FAIL;
}

HRESULT VEXKySetOfPTs::SetVisibilityMode(unsigned char mode) {
  if (!_mainHandle)
    return E_FAIL;
  // The flags of the rep run the other way round: mode 1, which shows the figure, arrives as 0 in
  // both.
  _mainHandle->GetRep()->SetShowFreeMode(!mode);
  _mainHandle->GetRep()->SetShowMode(!mode);
  return Refresh();
}

HRESULT VEXKySetOfPTs::SetShowMode(unsigned char mode) {
  // Its result is dropped because it fails without a figure, and the point and the base class have
  // to hear of the mode all the same.
  SetVisibilityMode(mode);
  if (_ptrPT)
    _ptrPT->SetShowMode(mode);
  return VEXKySnapVisuExt::SetShowMode(mode);
}

HRESULT VEXKySetOfPTs::Enable(VEXCommand* from, VEXNotification* notification) {
  if (_mainHandle) {
    _mainHandle->GetRep()->SetLowlightMode(0);
    _mainHandle->GetRep()->SetPickMode(0);
  }
  if (_ptrPT) {
    _ptrPT->Enable(from, notification);
    // With another _ShowMode the point's visibility is left alone, so enabling does not bring up
    // the point of a set that is not shown.
    if (_ShowMode == 1)
      _ptrPT->SetVisibilityMode(1);
  }
  return VEXKySnapVisuExt::Enable(from, notification);
}

HRESULT VEXKySetOfPTs::Disable(VEXCommand* from, VEXNotification* notification) {
  // These are bits of the context. With 0 the figure goes to pick mode 1 and a shown set hides its
  // point; 1 leaves the picking, 2 leaves the point, and 3 leaves both. The lowlight comes in each
  // case.
  constexpr unsigned staysPickable = 1, keepsHandle = 2;
  unsigned context = 0;
  GetCurrentContext(context);
  if (_mainHandle) {
    if (!(context & staysPickable))
      _mainHandle->GetRep()->SetPickMode(1);
    _mainHandle->GetRep()->SetLowlightMode(1);
  }
  if (_ptrPT) {
    _ptrPT->Disable(from, notification);
    if (!(context & keepsHandle) && _ShowMode == 1)
      _ptrPT->SetVisibilityMode(0);
  }
  // The grid as it is now goes to where GetSelPosition answers it, since agents that select read a
  // component while it is disabled.
  SetSelPosition(_grid);
  return VEXKySnapVisuExt::Disable(from, notification);
}

// The mark of the current point

HRESULT VEXKySetOfPTs::ModifyFeedbackRep() {
  if (!_ptrPT)
    return E_FAIL;
  _ptrPT->CreateFeedbackRep();
  if (_withSnapRep == 1)
    CreateCurrentPointIndicatorRep(_part.ToPart(VEXKyScreen().plane));
  return S_OK;
}

// The mark is made anew at each call. The old one goes first, so outside target mode 1, or when no
// current point is found, the call just clears it.
void VEXKySetOfPTs::CreateCurrentPointIndicatorRep(const VEXMathPlane& plane) {
  if (!_snapBag)
    return;
  if (_indicatorRep)
    std::exchange(_indicatorRep, nullptr)->Destroy();
  VEXMathPoint current, other;
  unsigned char isPoint = 0;
  int row = _currentRow, column = _currentColumn;
  if (_targetMode == 1 && SUCCEEDED(GetCurrentAndOtherPoint(_grid, row, column, _referenceRow, _referenceColumn,
                                                            current, other, isPoint))) {
    VEXGraphicAttributeSet attributes;
    attributes.SetColor(VEXPalette::Highlight);
    attributes.SetThickness(1);
    _indicatorRep = new VEX3DCustomRep;
    // The plane gives the mark its orientation. Both callers pass the screen plane in the part's
    // coordinates, so the mark lies parallel to the screen.
    _indicatorRep->AddGP(new VEX3DFixedPlanGP(VEXMathPointf(current), VEXMathDirectionf(plane.GetFirstDirection()),
                                              VEXMathDirectionf(plane.GetSecondDirection()), 5),
                         attributes);
    _snapBag->AddChild(_indicatorRep);
  }
  // The bag is told in either case, because losing the old mark changes it too.
  _snapBag->TellChange();
}
