#pragma once

#include <optional>

#include "VEXKy3DGridRep.h"
#include "VEXKyPT.h"
#include "VEXKyPTSelection.h"
#include "VEXKySnapVisuExt.h"

class VEX3DCustomRep;
class VEXDlgContextualMenu;

/// A grid of points, all moved by one handle: it comes to the point nearest to the mouse, and a drag moves that one.
/// The set tells its father of begin, moves and end; the father asks it which point has moved how, and gives the grid
/// back as it wants it. Clicks select: Control adds or takes away, Shift selects up to there.
class VEXKySetOfPTs : public VEXClass<VEXKySetOfPTs, VEXKySnapVisuExt> {
public:
  /// `withSnapRep`: the current point can be marked, and the handle follows a new grid only by RefreshPTPosition.
  VEXKySetOfPTs(VEXCommand* father, const VEXString& name, unsigned char constructionFlag, unsigned char withSnapRep);
  ~VEXKySetOfPTs() override;
  HRESULT Build();
  virtual void CleanDependancies();

  // The points
  virtual HRESULT SetPosition(const VEXMathGridOfPoints&);
  HRESULT SetPosition(int row, int column, const VEXMathPoint&);
  HRESULT SetMove(int row, int column, const VEXMathVector&);
  HRESULT GetPosition(VEXMathGridOfPoints&) const;
  HRESULT GetPosition(int row, int column, VEXMathPoint&) const;
  HRESULT RefreshPTPosition(const VEXMathGridOfPoints&); // the handle alone
  HRESULT UpdatePosition(const VEXMathGridOfPoints&);    // the figure alone

  // The last move
  HRESULT GetMove(int& row, int& column, VEXMathVector&) const;
  HRESULT GetManipulatedDirection(short&) const;
  HRESULT GetManipulatedDirection(VEXMathVector&) const;
  HRESULT GetModifier(int& keys) const;                                // while the mouse was on the grid
  HRESULT GetTranslatorModifier(int& keys) const;                      // when the handle was taken
  unsigned char SelectionUpdated() const { return _selectionUpdated; } // it began on a point that was not selected
  VEXKyBeginPointTranslatorModification* GetBeginModifyNotification() const { return _beginNotification; }
  VEXKyPointTranslatorModification* GetModifyNotification() const { return _modifyNotification; }
  VEXKyEndPointTranslatorModification* GetEndModifyNotification() const { return _endNotification; }

  // The selection
  HRESULT GetSelection(VEXKyPTSelection*&) const; // with a reference
  HRESULT SetSelection(const VEXKyPTSelection*);
  void SetSubSelectionMode(unsigned char mode) { _subSelectionMode = mode; }
  void SetReferenceIndices(int& row, int& column);

  HRESULT SetManipulationSupport(VEXKyPTSupportType, const VEXISpecObject_var& feature);
  HRESULT SetPTFreezeMode(unsigned char);
  HRESULT SetPTShowMode(unsigned char);
  HRESULT SetVisibilityMode(unsigned char); // of the grid
  HRESULT ModifyFeedbackRep();

  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;
  using VEXKyBaseComponent::SetShowMode;
  HRESULT SetShowMode(unsigned char) override;

  HRESULT CreateHighlightSnapRep(VEX3DRep*&) override;
  HRESULT CreateSelectSnapRep(VEX3DRep*&) override;
  HRESULT FreezeSnapSelection(unsigned char freeze, unsigned char confirm) override;
  HRESULT SetTargetMode(unsigned char) override;
  HRESULT GetSnapMode(unsigned char&) const override;
  HRESULT SetSnapMode(unsigned char) override; // 1: a snapped point goes to the target, wherever its arrows lead
  HRESULT ComputeSnap() override;

  virtual HRESULT CreatePT(VEXKyPT*&);
  virtual HRESULT HandlePreactivated();
  virtual HRESULT CustomizeContextualMenu(VEXDlgContextualMenu*);
  virtual HRESULT CreateMainRep(const VEXMathGridOfPoints&, VEX3DRep*&);
  virtual HRESULT ModifyMainRep(const VEXMathGridOfPoints&);
  virtual HRESULT ComputePTPosition(const VEXMathGridOfPoints&, int row, int column, VEXMathPoint&);
  /// The point nearest to the mouse, seen in a plane.
  virtual HRESULT ComputePTPosition(const VEXMathPlane&, const VEXMathPoint& mouse, VEXMathPoint&, int& row,
                                    int& column);
  virtual HRESULT ComputeManipulationDirections(int row, int column, VEXKyPTSupportType, VEXMathVector*& directions,
                                                short& count); // new ones, or null
  virtual HRESULT UpdateColorFromSupport() { return E_FAIL; }

  // What happens to the grid
  void HandlePreactivation(VEXCommand*, VEXNotification*, void*);
  void HandleEndPreactivation(VEXCommand*, VEXNotification*, void*);
  void HandleSendNotification(VEXCommand*, VEXNotification*, void*);
  // ... and to the handle on its current point
  void TranslatorPreactivated(VEXCommand*, VEXNotification*, void*);
  void TranslatorBeginModified(VEXCommand*, VEXNotification*, void*);
  void TranslatorModified(VEXCommand*, VEXNotification*, void*);
  void TranslatorEndModified(VEXCommand*, VEXNotification*, void*);
  void TranslatorSelected(VEXCommand*, VEXNotification*, void*);
  void TranslatorCustomizeContextualMenu(VEXCommand*, VEXNotification*, void*);
  void DropAllPoints(VEXCommand*, VEXNotification*, void*);
  void SelectAllPoints(VEXCommand*, VEXNotification*, void* none); // 1: deselects them

protected:
  HRESULT Refresh();
  HRESULT UpdateTranslatorAfterManipulation();
  HRESULT ComputeSelection(int keys, int row, int column);
  bool IsInGrid(int row, int column) const;
  HRESULT ComputeElementDirections(int row, int column, VEXKyPTSupportType, VEXMathVector* directions,
                                   short& count) const;

  VEXMathGridOfPoints _grid;
  VEXISpecObject_var _supportFeature;
  unsigned char _withSnapRep, _targetMode = 0, _snapMode = 0, _constructionFlag;
  int _modifier = 0;
  VEXKyPT* _ptrPT = nullptr;
  VEXKyPTSupportType _supportType = VEXKyCompassPlane;
  VEXKy3DVisuHandle* _mainHandle = nullptr;
  VEXKy3DGridRep* _gridRep = nullptr;
  VEXKyBeginPointTranslatorModification* _beginNotification;
  VEXKyPointTranslatorModification* _modifyNotification;
  VEXKyEndPointTranslatorModification* _endNotification;
  int _currentRow = 0, _currentColumn = 0; // where the handle stands
  int _anchorRow = 0, _anchorColumn = 0;   // where a selection with Shift begins
  VEXVar<VEXKyPTSelection> _selection;
  std::optional<VEXMathVector> _snapDirection; // the only way that a snapped point may go
  unsigned char _selectionUpdated = 0;
  VEXKyPartPlacement _part;
  int _referenceRow = -1, _referenceColumn = -1; // -1: all
  unsigned char _subSelectionMode = 0;           // 1: a drag keeps the points that were gathered

private:
  HRESULT CreateMainHandle();
  HRESULT ComputeMeshLineDirections(int row, int column, VEXMathVector* directions, short& count) const;
  void SelectAlone(int row, int column);
  void Mark(int row, int column, unsigned char on);
  void CreateCurrentPointIndicatorRep(const VEXMathPlane&);
  VEXMathPoint ComputeSnapTarget(const VEXMathPoint&, const VEXMathPoint& target) const;

  VEX3DCustomRep* _indicatorRep = nullptr;
  VEX3DBagRep* _snapBag = nullptr;
  VEXISO_var _snapInteractiveSet;
  VEXKy3DISO_var _snapObject;
};
