#pragma once

#include <vector>

#include "VEX3DBagRep.h"
#include "VEXKy3DCrossRep.h"
#include "VEXKy3DISO.h"
#include "VEXKy3DVisuHandle.h"
#include "VEXKyBaseComponent.h"
#include "VEXKyFixedArrowRep.h"
#include "VEXKyManipulationType.h"
#include "VEXKyPTEditDialog.h"
#include "VEXKyPTSupportType.h"
#include "VEXKyPointTranslatorNotifications.h"
#include "VEXKySettingEar.h"

struct VEXKyScreen;

/// How a drag counts.
enum VEXKyPTManipulationMode { VEXKyFreeMoves = 0, VEXKyStepMoves = 1 };

/// The handle of one point: a cross with up to four arrows, the directions in which the point can be moved. Near its
/// centre it is dragged in their plane, farther out along the arrow that the mouse follows best. Its father hears the
/// notifications of VEXKyPointTranslatorNotifications.h and asks it for the rest. All positions and directions are in
/// the edited part.
class VEXKyPT : public VEXClass<VEXKyPT, VEXKyBaseComponent> {
public:
  /// With `ownPreactivation` it chooses plane or arrow itself when the mouse comes; else its owner has it do so by
  /// SetPosition(position, mouse).
  VEXKyPT(VEXCommand* father, unsigned char ownPreactivation);
  ~VEXKyPT() override;
  HRESULT Build(); // once: from now on it is there
  void CleanDependancies();

  HRESULT GetPosition(VEXMathPoint&) const;
  HRESULT GetMove(VEXMathVector&) const;               // the last one
  HRESULT GetModifier(int& keys) const;                // held when it was taken: 1 Shift, 4 Control
  HRESULT GetManipulatedDirection(short& index) const; // E_FAIL and -1 while no arrow is dragged
  HRESULT GetManipulatedDirection(VEXMathVector&) const;
  bool IsDragged() const { return _manipulationState == 2 || _manipulationState == 3; }
  bool IsRemote() const { return _remoteMode == 1 && _visibilityMode; } // nobody takes a hidden one
  HRESULT GetDiscreteStep(double&) const;
  HRESULT GetManipulationMode(VEXKyPTManipulationMode&) const;
  HRESULT GetDirectionRepDimensions(int& length, int& arrow, int& base) const; // millimetres; E_FAIL: the usual ones
  VEXKyBeginPointTranslatorModification* GetBeginModifyNotification() const { return _beginNotification; }
  VEXKyPointTranslatorModification* GetModifyNotification() const { return _modifyNotification; }
  VEXKyEndPointTranslatorModification* GetEndModifyNotification() const { return _endNotification; }
  VEXKySelectPointTranslator* GetSelectNotification() const { return _selectNotification; }

  /// Puts it where the mouse is near and lets it choose plane or arrow. E_FAIL: the choice is as before.
  HRESULT SetPosition(const VEXMathPoint& position, const VEXMathPoint& mouse);
  HRESULT SetRemoteMode(unsigned char);     // 1: it can be taken from anywhere on the screen
  HRESULT SetVisibilityMode(unsigned char); // 0 hidden; E_FAIL: it is so already
  HRESULT FreezeSnapSelection(unsigned char keepsArrow);
  HRESULT Refresh();
  HRESULT CreateFeedbackRep(); // what the last move was, beside the point
  HRESULT RemoveFeedbackRep();

  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;
  using VEXKyBaseComponent::SetShowMode;
  HRESULT SetShowMode(unsigned char) override;
  void ManageDashboard(unsigned char now) override;
  void ManageCompass() override;
  void ManageViewer() override;

  virtual HRESULT SetManipulationSupport(VEXKyPTSupportType);
  /// `correct`: onto the plane or the lines of its directions, unless `keep` is set; `updateMove`: GetMove gives the
  /// way.
  virtual HRESULT SetPosition(const VEXMathPoint&, unsigned char correct, unsigned char updateMove, unsigned char keep);
  virtual HRESULT SetTranslationDirections(const VEXMathVector* const, short count);
  virtual HRESULT CreateMainRep(VEX3DRep*&);
  virtual HRESULT GetFatherForSnap(VEXCommand*&); // who hears of the mouse on it
  virtual HRESULT HandlePreactivated() { return S_OK; }
  virtual HRESULT HandleEndPreactivated() { return S_OK; }
  virtual HRESULT HandleManipulated() { return S_OK; }
  virtual HRESULT HandleContextCalled() { return S_OK; }

  // What happens to its handle
  void HandlePreactivation(VEXCommand*, VEXNotification*, void*);
  void HandleEndPreactivation(VEXCommand*, VEXNotification*, void*);
  void HandleActivation(VEXCommand*, VEXNotification*, void*);
  void HandleBeginManipulation(VEXCommand*, VEXNotification*, void*);
  void HandleManipulation(VEXCommand*, VEXNotification*, void*);
  void HandleEndManipulation(VEXCommand*, VEXNotification*, void*);
  void HandleContext(VEXCommand*, VEXNotification*, void*);
  // ... to its menu, its panel, the settings and the view
  void ContextualMenuItemSelected(VEXCommand*, VEXNotification*, void* item);
  void EditDialogModified(VEXCommand*, VEXNotification*, void*);
  void EditDialogClosed(VEXCommand*, VEXNotification*, void*);
  void FeedbackTypeModified(const char*, void*, VEXNotification*, void*, int);
  void FollowView();
  void WindowActivated(const char*, void*, VEXNotification*, void*, int);
  void CallbackViewerModified(const char*, void*, VEXNotification*, void*, int);

protected:
  HRESULT GetTranslationDirections(const VEXMathVector*& directions, short& count) const;
  HRESULT UpdateRepsForCanonical(VEX3DRep*& arrow, int index);
  void UpdateVisu();
  bool IsMagnetic() const; // it stands under the mouse, not as far away as it was taken

  VEXKyPartPlacement _part;
  VEXMathVector _moveVector;
  VEXKyManipulationType _manipulationType = VEXKyDragInPlane;
  VEXKy3DVisuHandle* _mainHandle = nullptr;
  int _manipulationState = 0; // 0 typed, 1 taken, 2 a drag begins, 3 dragged, 4 let go
  int _manipulateCount = 0;   // events of the drag
  VEXMathPoint _previousPosition, _startPosition;
  VEXMathVector _stepRemainder; // way of the hand that has not become a step
  VEXKyPTSupportType _supportType = VEXKyNoSupport;
  VEXKyBeginPointTranslatorModification* _beginNotification;
  VEXKyPointTranslatorModification* _modifyNotification;
  VEXKyEndPointTranslatorModification* _endNotification;
  VEXKySelectPointTranslator* _selectNotification;
  int _modifier = 0;
  unsigned char _remoteMode = 0, _visibilityMode = 1, _ownPreactivation, _freezeSnapSelection = 0;

  // One entry each a direction. One that is seen from its end can't be dragged: on the screen another one stands for
  // it.
  std::vector<VEXMathVector> _directions, _givenDirections;
  std::vector<int> _filterStates; // 0 as given, 2 or 3 replaced; 1, 4 and 5 the same, along the axes of the part
  std::vector<VEXKyFixedArrowRep*> _directionReps; // null for null vectors
  short _manipulatedDirection = -1;                // -1: none

private:
  using Geometry = VEXManipulationGeometry;

  HRESULT CreateMainHandle();
  void RemoveMainHandle();
  HRESULT CreateChildrenHandles(VEXKy3DVisuHandle*);
  HRESULT CreateCenterRep();
  HRESULT CreateDirectionRep(const VEXMathVector& direction, VEXKyFixedArrowRep*&);
  HRESULT UpdateDirectionReps();
  HRESULT HighlightCenterRep(unsigned char on);
  void Paint(VEXGraphicAttributeSet&) const;
  void ApplyRemoteMode(unsigned char);

  short GetCount() const { return static_cast<short>(_directions.size()); }
  bool IsIndex(int i) const { return i >= 0 && i < GetCount(); }
  void FilterDirections(const std::vector<VEXMathVector>& neighbours);
  void FiltreDirection(const VEXKyScreen&, const VEXMathVector& neighbour, int index);
  bool IsReplaced(int index) const { return _directions[index] != _givenDirections[index]; }
  struct CompassMarks;
  CompassMarks FindCompassMarks() const;

  bool IsFree() const;
  bool HasStyle(Geometry::ManipulationStyle) const;
  HRESULT PreactivateChild(const VEXMathPlane&, const VEXMathPoint& mouse, float ratio, float squaredPixelDistance);
  HRESULT EndPreactivateChild();
  HRESULT ChoosePlane(const VEXMathPlane&);
  short FindArrow() const;
  HRESULT ChooseArrow(const VEXMathPlane& screen, const VEXMathPoint& mouse, float ratio);
  void ChooseArrowAlong(const VEXMathVector& way);
  HRESULT PlaceHandle(const VEXMathPoint&);

  HRESULT ComputePosition(VEXCommand*, VEXNotification*);
  HRESULT FollowMouse(VEXCommand*, VEXNotification*);
  HRESULT StayAt(const VEXMathPoint&);
  HRESULT MoveTo(const VEXMathPoint&);
  void Follow(VEXCommand*, VEXNotification*);
  VEXMathVector LayAlongArrow(const VEXMathVector& way) const;
  VEXMathVector TakeSteps(const VEXMathVector& way);
  bool EndClick(VEXCommand*, VEXNotification*);
  void Tell(VEXNotification*); // its father, while it is enabled

  VEX3DRep* DrawFeedback(const VEXMathPoint& position) const;

  VEX3DBagRep *_centerRep = nullptr, *_childrenRep = nullptr;
  VEXKy3DCrossRep* _mainRep = nullptr;
  VEXKyPTEditDialog* GetEditDialog() const { return _editDialog && !_editDialog->IsEnding() ? _editDialog : nullptr; }
  void CloseEditDialog();
  VEXVar<VEXKyPTEditDialog> _editDialog; // it may end with the main window
  VEXKy3DISO_var _feedbackObject;
  int _feedbackType = -1; // of the dashboard: -1 none, 1 length, 2 way, 3 position
  VEXKySettingEar _feedbackTypeEar;
  int _viewpointCallback = 0, _layoutCallback = 0;
};
