/*
 * Creates and removes the handle of one point, answers its owner's questions and controls where
 * its directions come from and how it is shown. Build makes the handle and ties its events to the
 * handlers that choose an arrow or plane and carry out the drag. Changes of compass, view and
 * window come in separately and renew the directions, which are kept in the edited part.
 * CleanDependancies takes everything down again and is also what the destructor runs.
 */
#include "VEXKyPT.h"

#include <algorithm>

#include "VEXFrmLayout.h"
#include "VEXKy3DStyleManipulator.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyEndHandle.h"
#include "VEXKyPTEditDialog.h"
#include "VEXKyScreen.h"
#include "VEXModelEvents.h"
#include "VEXModelNotifications.h"

namespace {

constexpr float pickedArea = 15;

unsigned char GetMagnet(VEXKyGlobalUserSettings* settings) {
  // Stays 0 without settings, so IsMagnetic is then false.
  unsigned char on = 0;
  if (settings)
    settings->GetTranslatorMagnetType(on);
  return on;
}

} // namespace

VEXKyPT::VEXKyPT(VEXCommand* father, unsigned char ownPreactivation)
    : VEXClass(father, "VEXKyPT", 0), _part(VEXKyPartPlacement::GetCurrent()),
      _beginNotification(new VEXKyBeginPointTranslatorModification),
      _modifyNotification(new VEXKyPointTranslatorModification),
      _endNotification(new VEXKyEndPointTranslatorModification), _selectNotification(new VEXKySelectPointTranslator),
      _ownPreactivation(ownPreactivation) {
  RegisterToRemoteManipulation();
  if (auto* dashboard = dynamic_cast<VEXKyDashboardSettings*>(static_cast<VEXKyGlobalUserSettings*>(_Settings))) {
    _feedbackTypeEar.Open(*this, dashboard, VEXKyDashboardSettings::FeedbackTypeModification(),
                          &VEXKyPT::FeedbackTypeModified);
    // The ear reports changes, so the present value is read once here; without a dashboard the
    // type stays -1.
    _feedbackType = dashboard->GetFeedbackType();
  }
  FollowView();
  _layoutCallback =
      AddCallback(VEXFrmLayout::GetCurrentLayout(), VEXFrmLayout::WINDOW_ACTIVATED, &VEXKyPT::WindowActivated);
}

/// The one that people work in.
void VEXKyPT::FollowView() {
  RemoveCallback(nullptr, std::exchange(_viewpointCallback, 0)); // the number will do, also when the view has closed
  // With no current viewer or 3D viewpoint the number stays 0, until the next window activation
  // tries again.
  if (const VEXViewer* viewer = VEXViewer::GetCurrentViewer(); viewer && viewer->GetMain3DViewpoint())
    _viewpointCallback =
        AddCallback(viewer->GetMain3DViewpoint(), VEXViewpoint::VIEWPOINT_MODIFIED, &VEXKyPT::CallbackViewerModified);
}

VEXKyPT::~VEXKyPT() { CleanDependancies(); }

HRESULT VEXKyPT::Build() { return CreateMainHandle(); }

void VEXKyPT::CleanDependancies() {
  // The handle goes first, because hiding it still sends a redraw through the interactive set; the
  // base's Clean comes last.
  RemoveMainHandle();
  RemoveFeedbackRep();
  VEXKyEndNotifications(_beginNotification, _modifyNotification, _endNotification, _selectNotification);
  _directions.clear();
  _givenDirections.clear();
  _filterStates.clear();
  CloseEditDialog();
  _feedbackTypeEar.Close(*this);
  for (int* callback : {&_viewpointCallback, &_layoutCallback})
    RemoveCallback(nullptr, std::exchange(*callback, 0));
  Clean();
}

// What the owner asks

HRESULT VEXKyPT::GetPosition(VEXMathPoint& position) const {
  if (!_mainHandle)
    return E_FAIL;
  position = _mainHandle->GetPosition().GetOrigin();
  return S_OK;
}

HRESULT VEXKyPT::GetMove(VEXMathVector& move) const {
  move = _moveVector;
  return S_OK;
}

HRESULT VEXKyPT::GetModifier(int& keys) const {
  keys = _modifier;
  return S_OK;
}

// False also when there is no handle, so callers may use _mainHandle after a true answer without
// testing it.
bool VEXKyPT::HasStyle(Geometry::ManipulationStyle wanted) const {
  Geometry::ManipulationStyle style;
  return _mainHandle && SUCCEEDED(_mainHandle->GetFirstStyle(style)) && style == wanted;
}

HRESULT VEXKyPT::GetManipulatedDirection(short& index) const {
  index = -1;
  if (!HasStyle(Geometry::AlongDirection))
    return E_FAIL;
  index = _manipulatedDirection;
  return S_OK;
}

HRESULT VEXKyPT::GetManipulatedDirection(VEXMathVector& direction) const {
  if (!HasStyle(Geometry::AlongDirection))
    return E_FAIL;
  direction = _mainHandle->GetTranslationDirection(1);
  return S_OK;
}

HRESULT VEXKyPT::GetDiscreteStep(double& step) const {
  if (!_Settings)
    return E_FAIL;
  step = _Settings->GetManipStepValue();
  return S_OK;
}

HRESULT VEXKyPT::GetManipulationMode(VEXKyPTManipulationMode& mode) const {
  const int stored = _Settings ? _Settings->GetManipMoveMode() : 0;
  // Without settings the value is 0 and fails here, leaving the caller's mode untouched. Of the
  // others, 1 means free moves, and 2 and 3 both mean steps.
  if (stored < 1 || stored > 3)
    return E_FAIL;
  mode = stored == 1 ? VEXKyFreeMoves : VEXKyStepMoves;
  return S_OK;
}

bool VEXKyPT::IsFree() const {
  // This start value is the answer when the mode can't be read: the point then moves freely.
  VEXKyPTManipulationMode mode = VEXKyFreeMoves;
  GetManipulationMode(mode);
  return mode == VEXKyFreeMoves;
}

bool VEXKyPT::IsMagnetic() const { return GetMagnet(_Settings) == 1; }

// HandleActivation sends a press to this command while the translator is disabled; a derived class
// can name another one.
HRESULT VEXKyPT::GetFatherForSnap(VEXCommand*& father) {
  father = GetFather();
  return S_OK;
}

// Where it gets its directions from

HRESULT VEXKyPT::SetManipulationSupport(VEXKyPTSupportType type) {
  _supportType = type;
  if (type == VEXKyCompassNormal || type == VEXKyCompassPlane) {
    SetCompassReaction(VEXI3DCompass::Moved);
  } else if (type == VEXKyScreenPlane) {
    SetViewerReaction(1);
  } else {
    SetCompassReaction(0);
    SetViewerReaction(0);
  }
  return S_OK;
}

void VEXKyPT::ManageCompass() {
  VEXMathPlane plane;
  GetCompassPlane(plane);
  // The compass gives its plane in the scene, but directions are kept in the edited part.
  plane = _part.ToPart(plane);
  const VEXMathVector first = plane.GetFirstDirection(), second = plane.GetSecondDirection(), up = plane.GetNormal();
  if (_supportType == VEXKyCompassPlane)
    SetTranslationDirections(std::vector{first, second, -first, -second}.data(), 4);
  else
    SetTranslationDirections(std::vector{up, -up}.data(), 2);
}

void VEXKyPT::ManageViewer() {
  // Without this test a change of view would overwrite directions that came from the compass or
  // the owner.
  if (_supportType != VEXKyScreenPlane)
    return;
  VEXMathPlane plane;
  GetScreenPlane(plane);
  plane = _part.ToPart(plane);
  const VEXMathVector first = plane.GetFirstDirection(), second = plane.GetSecondDirection();
  SetTranslationDirections(std::vector{first, second, -first, -second}.data(), 4);
}

void VEXKyPT::WindowActivated(const char* event, void* layout, VEXNotification* notification, void* data, int id) {
  // The viewpoint callback must move to the new window first; the directions are then filtered for
  // what that window shows.
  FollowView();
  CallbackViewerModified(event, layout, notification, data, id);
}

void VEXKyPT::CallbackViewerModified(const char*, void*, VEXNotification*, void*, int) {
  // Turning the view changes which directions are seen from their ends, so the filter works from
  // the given ones again before the arrows are updated and redrawn.
  FilterDirections(_givenDirections);
  UpdateDirectionReps();
  UpdateVisu();
}

// How it is shown

void VEXKyPT::UpdateVisu() {
  const VEXIModelEvents_var events = _InteractiveSet;
  VEXMathPoint position;
  if (!events || FAILED(GetPosition(position)))
    return;
  // A pure translation from the origin to the point: for a position of (10, 0, 5) it moves by just
  // that.
  VEXModifyMatrix moved(_mainHandle, VEX4x4Matrix(VEXMathTransformation(position - VEXMathO)));
  events->Dispatch(moved);
}

HRESULT VEXKyPT::Refresh() {
  UpdateVisu();
  return S_OK;
}

/// How far from the cross it can be taken.
void VEXKyPT::ApplyRemoteMode(unsigned char mode) {
  if (!_mainRep)
    return;
  float area = pickedArea;
  if (mode == 1) {
    const VEXKyScreen screen;
    // Twice the longer side exceeds the diagonal: a screen of 300 by 200 gives 600 against about
    // 361, so the cross is in reach from any corner.
    area = 2 * std::max(screen.width, screen.height);
  }
  _mainRep->ModifySizeOfPicking(area);
}

HRESULT VEXKyPT::SetRemoteMode(unsigned char mode) {
  // Kept even when there is nothing to apply it to yet, since Enable and SetVisibilityMode read it
  // to restore the reach.
  _remoteMode = mode;
  ApplyRemoteMode(mode);
  return _mainRep ? S_OK : E_FAIL;
}

HRESULT VEXKyPT::SetVisibilityMode(unsigned char mode) {
  if (mode == _visibilityMode)
    return E_FAIL;
  _visibilityMode = mode;
  if (!_mainHandle)
    return E_FAIL;
  ApplyRemoteMode(mode ? _remoteMode : 0);
  // The representation counts the other way round: 0 shows it and 1 hides it.
  _mainHandle->GetRep()->SetShowFreeMode(!mode);
  _mainHandle->GetRep()->SetShowMode(!mode);
  UpdateVisu();
  return S_OK;
}

HRESULT VEXKyPT::SetShowMode(unsigned char mode) {
  // The result is ignored, as E_FAIL may only mean that nothing changed, and the base class has to
  // hear of the mode anyway.
  SetVisibilityMode(mode);
  return VEXKyBaseComponent::SetShowMode(mode);
}

void VEXKyPT::ManageDashboard(unsigned char now) {
  constexpr std::uint64_t couplingPointsShown = 0x80000;
  unsigned char visible = 1;
  // With `now` set the status is asked for at once, otherwise only when the event carries this
  // bit; a failed query changes nothing.
  if ((now || _DashboardEvent & couplingPointsShown) && SUCCEEDED(GetVisibilityStatus(visible)))
    SetVisibilityMode(visible);
}

HRESULT VEXKyPT::FreezeSnapSelection(unsigned char keepsArrow) {
  _freezeSnapSelection = keepsArrow;
  return S_OK;
}

HRESULT VEXKyPT::Enable(VEXCommand* from, VEXNotification* notification) {
  if (_mainHandle) {
    _mainHandle->Activate();
    _mainHandle->GetRep()->SetLowlightMode(0);
    _mainHandle->GetRep()->SetPickMode(0);
  }
  // Disable has cut the reach down without touching _remoteMode, so it can be brought back here.
  ApplyRemoteMode(_remoteMode);
  return VEXKyBaseComponent::Enable(from, notification);
}

HRESULT VEXKyPT::Disable(VEXCommand* from, VEXNotification* notification) {
  constexpr unsigned staysPickable = 1;
  ApplyRemoteMode(0);
  if (_mainHandle) {
    unsigned context = 0;
    GetCurrentContext(context);
    _mainHandle->Desactivate();
    _mainHandle->GetRep()->SetLowlightMode(1);
    // If the context has this bit, the handle is dimmed but can still be picked, and
    // HandleActivation can pass the press on. The context starts at 0, so by default picking is
    // switched off.
    if (!(context & staysPickable))
      _mainHandle->GetRep()->SetPickMode(1);
  }
  return VEXKyBaseComponent::Disable(from, notification);
}

// The handle

HRESULT VEXKyPT::CreateMainHandle() {
  if (_mainHandle)
    return E_FAIL;
  VEX3DRep* rep = nullptr;
  const HRESULT result = CreateMainRep(rep);
  if (FAILED(result) || !rep)
    return result;
  // It starts without a manipulation, since plane or arrow depends on where the mouse is.
  auto* styles = new VEXKy3DStyleManipulator(this, "MainPTManipulator", nullptr, Geometry::NoManipulation,
                                             Geometry::NoManipulation);
  _mainHandle = new VEXKy3DVisuHandle(this, "MainPTHandle", 1, 1, 1, rep, Geometry::NoManipulation, 1, styles);
  _mainHandle->SetPosition(VEXMathOIJK, 1);
  const struct {
    const char* heard;
    void (VEXKyPT::*handler)(VEXCommand*, VEXNotification*, void*);
  } handlers[] = {{VEXPreactivate::ClassName(), &VEXKyPT::HandlePreactivation},
                  {VEXMove::ClassName(), &VEXKyPT::HandlePreactivation},
                  {VEXActivate::ClassName(), &VEXKyPT::HandleActivation},
                  {VEXEndPreactivate::ClassName(), &VEXKyPT::HandleEndPreactivation},
                  {VEXBeginManipulate::ClassName(), &VEXKyPT::HandleBeginManipulation},
                  {VEXManipulate::ClassName(), &VEXKyPT::HandleManipulation},
                  {VEXEndManipulate::ClassName(), &VEXKyPT::HandleEndManipulation},
                  {VEXContext::ClassName(), &VEXKyPT::HandleContext}};
  // Preactivation and mouse moves share one handler, so the choice can follow the mouse while it
  // is over the handle.
  for (const auto& [heard, handler] : handlers)
    AddAnalyseNotificationCB(_mainHandle, heard, handler);
  const HRESULT children = CreateChildrenHandles(_mainHandle);
  if (_InteractiveSet)
    _InteractiveSet->AddElement(_mainHandle);
  return children;
}

void VEXKyPT::RemoveMainHandle() {
  if (!_mainHandle)
    return;
  // Hiding needs the handle, so it comes before the handle is ended. The pointers to its
  // representations are cleared afterwards, and ApplyRemoteMode then does nothing.
  SetVisibilityMode(0);
  VEXKyEndHandle(_InteractiveSet, _mainHandle);
  _directionReps.clear();
  _centerRep = _childrenRep = nullptr;
  _mainRep = nullptr;
}
