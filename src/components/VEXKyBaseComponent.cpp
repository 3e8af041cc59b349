/*
 * Connects a component to the editor and turns callbacks of the compass, the viewer and watched
 * specs into calls of ManageCompass, ManageViewer and ManageSpecModification. Init fetches the
 * shared objects and Clean, which the destructor also runs, drops them and ends the subscriptions.
 * The ids of the callbacks are kept in one list for the compass, one for the viewer and one for
 * each spec, so that a group can be ended as a whole. Compass and viewer reactions exclude each
 * other: a mask for one sets the other to 0.
 */
#include "VEXKyBaseComponent.h"

#include <cmath>

#include "VEXDocument.h"
#include "VEXFatalError.h"
#include "VEXFrmEditor.h"
#include "VEXIDocEvents.h"
#include "VEXISpecEvents.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyRemoteManipulator.h"
#include "VEXViewer.h"

VEXKyBaseComponent::VEXKyBaseComponent(VEXCommand* father, const VEXString& name, unsigned char useSecondSet)
    : VEXClass(name, 0, VEXCommandMsgUndefined), _UseSecondSet(useSecondSet) {
  SetFather(father);
  Init();
}

VEXKyBaseComponent::~VEXKyBaseComponent() { Clean(); }

void VEXKyBaseComponent::Init() {
  if (const VEXFrmEditor* editor = GetEditor()) {
    if (!_InteractiveSet)
      _InteractiveSet = _UseSecondSet ? editor->GetSecondISO() : editor->GetISO();
    if (editor->Get3DCompass())
      _Compass = editor->Get3DCompass();
  }
  if (!_Settings)
    _Settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  if (!_ContextManager)
    VEXKyContextManager::GetContextualManager(*_ContextManager.Out());
  _ShowModes.RemoveAll();
  for (int kind = 0; kind < 6; ++kind)
    _ShowModes.Append(1);
}

void VEXKyBaseComponent::Clean() {
  SetDashboardReaction(1);
  // This comes before the pointers are dropped: without _Compass, SetCompassReaction(0) would
  // return early and leave its callbacks in place.
  SetCompassReaction(0);
  SetViewerReaction(0);
  // Each call shortens the list, so the first entry is always the next; a copy is passed because
  // the entry itself goes away.
  while (_Specs.Size() > 0)
    RemoveSpecReaction(VEXISpecObject_var(_Specs[1]));
  _Settings = nullptr;
  _InteractiveSet = nullptr;
  _Compass = nullptr;
  // Still needed after SetViewerReaction(0), which takes the current viewer again and listens for
  // its end.
  ForgetViewer();
  if (auto* remote = VEXKyRemoteManipulator::GetKyRemoteManipulator(); remote && _RegisteredForRemote)
    while (SUCCEEDED(remote->Unregister(this))) // it may have been registered more than once
      ;
  _RegisteredForRemote = 0;
  _ContextManager = nullptr;
}

// Subscriptions

template <class Method>
void VEXKyBaseComponent::Listen(Subscriptions& subscriptions, VEXBaseUnknown* publisher, const char* event,
                                Method method, std::uintptr_t data) {
  // An id of 0 means no subscription and is not kept; AddSpecReaction notices it by the count.
  if (const int id = AddCallback(publisher, event, method, reinterpret_cast<void*>(data)))
    subscriptions.push_back(id);
}

void VEXKyBaseComponent::StopListening(Subscriptions& subscriptions) {
  for (const int id : std::exchange(subscriptions, {}))
    RemoveCallback(nullptr, id);
}

// Compass and viewer

void VEXKyBaseComponent::SetCompassReaction(int mask) {
  if (mask)
    SetViewerReaction(0);
  if (!_Compass)
    return;
  if (VEXCallbackManager* publisher = _Compass->GetPublisher()) {
    // Old callbacks go first, or a second call would double them. A mask of 5 then subscribes to
    // bits 1 and 4, and each callback brings its bit back as data.
    StopListening(_toCompass);
    _CompassReaction = mask;
    for (const int bit : {8, 1, 2, 4})
      if (mask & bit)
        Listen(_toCompass, publisher, _Compass->GetEventName(bit), &VEXKyBaseComponent::CallbackCompassReaction,
               static_cast<std::uintptr_t>(bit));
  }
  if (mask)
    ManageCompass();
}

void VEXKyBaseComponent::CallbackCompassReaction(const char*, void*, VEXNotification*, void* bit, int) {
  _CompassEvent = static_cast<unsigned>(VEXIntOfData(bit));
  if (_CompassReaction)
    ManageCompass();
}

void VEXKyBaseComponent::SetViewerReaction(int mask) {
  if (mask)
    SetCompassReaction(0);
  ForgetViewer();
  _Viewer = VEXViewer::GetCurrentViewer();
  if (_Viewer) {
    // Done for mask 0 too, since GetScreenPlane uses _Viewer, which must be forgotten once that
    // viewer is destroyed.
    Listen(_toViewer, _Viewer, VEXViewer::VIEWER_DESTROYED, &VEXKyBaseComponent::CallbackViewerClosed, 0);
    _ViewerReaction = mask;
    if (mask & 3)
      Listen(_toViewer, _Viewer->GetMain3DViewpoint(), VEXViewpoint::VIEWPOINT_MODIFIED,
             &VEXKyBaseComponent::CallbackViewerReaction, 0);
  }
  if (mask)
    ManageViewer();
}

void VEXKyBaseComponent::ForgetViewer() {
  StopListening(_toViewer);
  _Viewer = nullptr;
  _ViewerReaction = 0;
}

void VEXKyBaseComponent::CallbackViewerReaction(const char*, void*, VEXNotification*, void*, int) {
  if (_ViewerReaction)
    ManageViewer();
}

void VEXKyBaseComponent::CallbackViewerClosed(const char*, void*, VEXNotification*, void*, int) { ForgetViewer(); }

void VEXKyBaseComponent::GetCompassPlane(VEXMathPlane& plane) const {
  // Without a compass the caller's plane stays as it was.
  if (!_Compass)
    return;
  VEXMathAxis axis;
  _Compass->GetPosition(axis);
  _Compass->GetPlane(plane);
  plane.SetOrigin(axis.GetOrigin());
}

void VEXKyBaseComponent::SetCompassPlane(const VEXMathPlane& plane) {
  if (!_Compass)
    return;
  _Compass->SetPosition(
      VEXMathAxis(plane.GetOrigin(), plane.GetFirstDirection(), plane.GetSecondDirection(), plane.GetNormal()));
  _Compass->SetPlaneIndex(0);
}

void VEXKyBaseComponent::GetCompassState(VEXCompassState& state) const {
  if (_Compass)
    state = _Compass->GetState();
}

void VEXKyBaseComponent::SetCompassState(VEXCompassState state) {
  if (_Compass)
    _Compass->SetState(state);
}

void VEXKyBaseComponent::SetCompassLook(VEXCompassLook look) {
  if (_Compass)
    _Compass->SetLook(look);
}

void VEXKyBaseComponent::GetScreenPlane(VEXMathPlane& plane) const {
  const VEX3DViewpoint* viewpoint = _Viewer ? _Viewer->GetMain3DViewpoint() : nullptr;
  if (!viewpoint)
    return;
  const VEXMathDirection up(viewpoint->GetUpDirection()), sight(viewpoint->GetSightDirection());
  // The plane is spanned by up and the cross product of up and sight: with up (0, 0, 1) and sight
  // (0, 1, 0) the second direction is (-1, 0, 0).
  plane = VEXMathPlane(VEXMathPoint(viewpoint->GetOrigin()), up, up ^ sight);
}

// Features

void VEXKyBaseComponent::AddSpecReaction(const VEXISpecObject_var& spec, int mask) {
  int position = 0;
  LocateSpec(spec, position);
  // A spec that is already listed keeps its first mask; to change it, remove the spec and add it
  // again.
  if (!spec || !mask || position)
    return;
  _Specs.Append(spec);
  // Callbacks carry a key and not a position, because positions move: after the second of three
  // specs is removed, key 3 is found at position 2.
  const auto key = static_cast<std::uintptr_t>(++_lastKey);
  Subscriptions& subscriptions = _watched.emplace_back(WatchedSpec{_lastKey, {}}).subscriptions;
  std::size_t wanted = 0;
  const auto listen = [&](VEXBaseUnknown* publisher, const char* event, auto method) {
    Listen(subscriptions, publisher, event, method, key);
    VEXAssert(subscriptions.size() == ++wanted, "callback > 0");
  };
  if (mask & 1)
    listen(spec, VEXISpecObject::UPDATE_STAMP_MODIFIED(), &VEXKyBaseComponent::CallbackSpecModified);
  if (mask & 2)
    if (const VEXIDocEvents_var events = GetDocumentFromSpec(spec))
      listen(events, events->GetUndoRedoEvent(), &VEXKyBaseComponent::CallbackSpecUndoRedo);
  if (mask & 4)
    if (const VEXISpecEvents_var events = spec)
      listen(events, events->GetDeleteEvent(), &VEXKyBaseComponent::CallbackSpecDeleted);
}

void VEXKyBaseComponent::RemoveSpecReaction(const VEXISpecObject_var& spec) {
  int position = 0;
  LocateSpec(spec, position);
  if (!position)
    return;
  // _Specs counts from 1 and _watched from 0, in the same order, so both must lose the entry
  // together. The subscriptions end first, as their ids go with the entry.
  StopListening(_watched[static_cast<std::size_t>(position) - 1].subscriptions);
  _watched.erase(_watched.begin() + position - 1);
  _Specs.RemovePosition(position);
}

void VEXKyBaseComponent::LocateSpec(const VEXISpecObject_var& spec, int& position) const {
  position = _Specs.Locate(spec);
}

HRESULT VEXKyBaseComponent::GetListOfSpecs(VEXListValVEXISpecObject_var& specs) const {
  specs = _Specs;
  return S_OK;
}

void VEXKyBaseComponent::TellOfSpec(void* key, int what) {
  // A key that is gone finds nothing. The loop ends with the call, as ManageSpecModification may
  // change both lists.
  for (std::size_t i = 0; i < _watched.size(); ++i)
    if (_watched[i].key == VEXIntOfData(key)) {
      const VEXISpecObject_var spec = _Specs[static_cast<int>(i) + 1]; // it may leave the list meanwhile
      return ManageSpecModification(spec, what);
    }
}

void VEXKyBaseComponent::CallbackSpecModified(const char*, void*, VEXNotification*, void* key, int) {
  TellOfSpec(key, 1);
}
void VEXKyBaseComponent::CallbackSpecUndoRedo(const char*, void*, VEXNotification*, void* key, int) {
  TellOfSpec(key, 2);
}
void VEXKyBaseComponent::CallbackSpecDeleted(const char*, void*, VEXNotification*, void* key, int) {
  TellOfSpec(key, 4);
}

// What all components share

HRESULT VEXKyBaseComponent::RegisterToRemoteManipulation() {
  auto* remote = VEXKyRemoteManipulator::GetKyRemoteManipulator();
  if (!remote)
    return E_FAIL;
  remote->Register(this);
  // Tells Clean that there is something to unregister.
  _RegisteredForRemote = 1;
  return S_OK;
}

HRESULT VEXKyBaseComponent::GetCurrentContext(unsigned& context) const {
  return _ContextManager ? _ContextManager->GetContext(context) : E_FAIL;
}

void VEXKyBaseComponent::GetSnappingMode(int& mode) const {
  if (_Settings)
    _Settings->GetAutoDetectSnapMode(mode);
}

void VEXKyBaseComponent::GetAttenuationFactor(double& factor) const {
  // A coefficient of 2 and a speed of 3 give 2 to the power 2, so 4; speed 1 gives 1, the same as
  // without settings.
  factor = _Settings ? std::pow(_Settings->GetAttenuateCoefficient(), _Settings->GetAttenuateSpeed() - 1) : 1;
}
