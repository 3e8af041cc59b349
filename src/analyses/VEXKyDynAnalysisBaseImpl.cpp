#include "VEXKyDynAnalysisBaseImpl.h"

#include <algorithm>

#include "VEXDocument.h"
#include "VEXFeatureNotifications.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"
#include "VEXIDocEvents.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIKyDynDistance.h"
#include "VEXIMfBRep.h"
#include "VEXIModelEvents.h"
#include "VEXISpecAttrAccess.h"
#include "VEXISpecEvents.h"
#include "VEXIVisProperties.h"
#include "VEXInterfaceEvents.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXPathElement.h"
#include "VEXSpecNotification.h"

namespace {

constexpr const char* ChildrenList = "ChildrenList";

/// Whose events tell of an input: its own, or those of the feature whose cell it stands for.
VEXBaseUnknown_var FindSpeaker(const VEXBaseUnknown_var& input) {
  if (VEXIModelEvents_var(input))
    return input;
  const VEXIMfBRep_var cells(input);
  return cells ? VEXBaseUnknown_var(cells->GetDesignatedFeature()) : VEXBaseUnknown_var();
}

bool SpeaksFor(const VEXBaseUnknown* object, const VEXBaseUnknown_var& input) {
  if (input->IsEqual(object))
    return true;
  const VEXBaseUnknown_var speaker = FindSpeaker(input);
  return speaker && speaker->IsEqual(object);
}

VEXNotificationDispatcher* FindDispatcher(const VEXBaseUnknown_var& input) {
  const VEXIModelEvents_var events(FindSpeaker(input));
  return events ? events->GetDispatcher() : nullptr;
}

bool Holds(const VEXListValVEXBaseUnknown_var& list, const VEXBaseUnknown* object) {
  return std::any_of(list.begin(), list.end(), [object](const auto& one) { return one && one->IsEqual(object); });
}

} // namespace

VEXKyDynAnalysisBaseImpl::VEXKyDynAnalysisBaseImpl(unsigned char eventManagement) : _eventManagement(eventManagement) {}

VEXKyDynAnalysisBaseImpl::~VEXKyDynAnalysisBaseImpl() { VEXKyDynAnalysisBaseImpl::Clean(2); }

// What it is

HRESULT VEXKyDynAnalysisBaseImpl::SetComputationQuality(VEXKyQuality quality) { return _quality = quality, S_OK; }

HRESULT VEXKyDynAnalysisBaseImpl::SetComputationActivity(VEXKyActivity activity) { return _activity = activity, S_OK; }

HRESULT VEXKyDynAnalysisBaseImpl::GetComputationActivity(VEXKyActivity& activity) const {
  return activity = _activity, S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::SetAnalysisLevel(const VEXKyAnalysisLevel& level) { return _level = level, S_OK; }

HRESULT VEXKyDynAnalysisBaseImpl::GetAnalysisLevel(VEXKyAnalysisLevel& level) { return level = _level, S_OK; }

HRESULT VEXKyDynAnalysisBaseImpl::SetRefreshOnPaste(unsigned char refresh) { return _refreshOnPaste = refresh, S_OK; }

HRESULT VEXKyDynAnalysisBaseImpl::GetEventManagement(unsigned char& eventManagement) const {
  return eventManagement = _eventManagement, S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::IsInstance(int& isInstance) {
  const VEXISpecObject_var feature(this);
  isInstance = feature && VEXISpecObject_var::Take(feature->GetReferenceObject());
  return S_OK;
}

VEXShowAttribut VEXKyDynAnalysisBaseImpl::GetVisuMode() {
  const VEXShowAttribut own = GetInternalVisuMode(GetImpl());
  const VEXISpecObject_var feature(this);
  const auto father = VEXISpecObject_var::Take(feature ? feature->GetFather() : nullptr);
  return father && GetInternalVisuMode(father->GetImpl()) == VEXHidden ? VEXHidden : own;
}

VEXShowAttribut VEXKyDynAnalysisBaseImpl::GetInternalVisuMode(VEXBaseUnknown* object) const {
  const VEXIVisProperties_var properties(object);
  VEXVisPropertiesValues values;
  VEXShowAttribut show = VEXShown;
  const auto path = VEXPathElement_var::Take(new VEXPathElement(object));
  if (!properties || FAILED(properties->GetPropertiesAtt(values, VEXIVisProperties::Show, 0, path)) ||
      FAILED(values.GetShowAttr(show)))
    return VEXShown;
  return show;
}

HRESULT VEXKyDynAnalysisBaseImpl::GetChildren(VEXListValVEXBaseUnknown_var*& children) {
  children = nullptr;
  const VEXISpecAttrAccess_var attributes(this);
  VEXISpecAttrKey* key = attributes ? attributes->GetKey(ChildrenList) : nullptr;
  auto found = std::make_unique<VEXListValVEXBaseUnknown_var>();
  for (int i = 1; key && i <= attributes->GetListSize(key); ++i)
    if (const VEXISpecObject_var child = attributes->GetSpecObject(key, i); child)
      found->Append(VEXBaseUnknown_var(child));
  if (found->Size())
    children = found.release();
  return S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::SetChild(const VEXISpecObject_var& child) {
  const VEXISpecAttrAccess_var attributes(this);
  if (VEXISpecAttrKey* key = attributes ? attributes->GetKey(ChildrenList) : nullptr)
    attributes->SetSpecObject(key, child, 0);
  return S_OK;
}

// Its life

HRESULT VEXKyDynAnalysisBaseImpl::Init() {
  _isTakenBack = false;
  int isInstance = 0;
  IsInstance(isInstance);

  if (!isInstance)
    return S_OK;
  _activity = GetVisuMode() == VEXHidden ? VEXKyInactive : VEXKyActive;
  if (!_configuration)
    _configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  if (!_topData)
    _topData = std::make_unique<VEXTopData>(_configuration);
  const VEXIDocEvents_var events(GetDocumentFromSpec(VEXISpecObject_var(this)));
  if (events && !_documentCallbacks[0]) {
    _documentCallbacks[0] =
        AddCallback(events, events->GetUndoRedoEvent(), &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif);
    _documentCallbacks[1] = AddCallback(events, events->GetPasteEvent(), &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif);
  }
  return S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::Clean(int) {
  for (int& callback : _documentCallbacks)
    Unsubscribe(callback);
  if (_viewer)
    SetViewerActivity(VEXKyInactive);
  _topData.reset();
  _configuration = nullptr;
  return S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::UndoRedo(VEXKyUndoRedo direction, VEXKyUndoRedoType type) {
  if (type == VEXKyModification)
    return Refresh({});
  if ((type != VEXKyCreation && type != VEXKyDeletion) || (direction != VEXKyUndoSide && direction != VEXKyRedoSide))
    return S_OK;
  if ((type == VEXKyCreation) == (direction == VEXKyRedoSide))
    return Init();
  _isTakenBack = true;
  return Clean(0);
}

void VEXKyDynAnalysisBaseImpl::Unsubscribe(int& id) {
  if (id)
    RemoveCallback(nullptr, id);
  id = 0;
}

// The view

HRESULT VEXKyDynAnalysisBaseImpl::SetViewerActivity(VEXKyActivity activity) {
  const VEXKyActivity former = std::exchange(_viewerActivity, activity);
  if (former != VEXKyActive && activity == VEXKyActive)
    return FollowViewer();
  if (former != VEXKyActive || activity != VEXKyInactive || !_viewer)
    return E_FAIL;
  for (int& callback : _viewpointCallbacks)
    Unsubscribe(callback);
  Unsubscribe(_viewerCallback);
  _viewer = nullptr;
  _viewingAxis = VEXMathOIJK;
  return S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::FollowViewer() {
  const VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  const VEXFrmWindow* window = layout ? layout->GetCurrentWindow() : nullptr;
  VEXViewer* viewer = window ? window->GetViewer() : nullptr;
  VEX3DViewpoint* viewpoint = viewer ? viewer->GetMain3DViewpoint() : nullptr;
  if (!viewpoint)
    return E_FAIL;
  _viewer = viewer;
  _viewerCallback = AddCallback(viewer, VEXViewer::VIEWER_DESTROYED, &VEXKyDynAnalysisBaseImpl::LeaveViewer);
  const char* const events[] = {VEXViewpoint::VIEWPOINT_ANIMATION_STARTED, VEXViewpoint::VIEWPOINT_MODIFIED,
                                VEXViewpoint::VIEWPOINT_ANIMATION_STOPED};
  for (int i = 0; i < 3; ++i)
    _viewpointCallbacks[i] =
        AddCallback(viewpoint, events[i], &VEXKyDynAnalysisBaseImpl::RefreshByViewerMove, VEXDataOfInt(i - 1));
  RetrieveViewingAxis();
  RefreshByCaller(VEXKyViewerCaller, nullptr, nullptr, nullptr, nullptr, 0);
  return S_OK;
}

void VEXKyDynAnalysisBaseImpl::LeaveViewer(const char*, void*, VEXNotification*, void*, int) {
  SetViewerActivity(VEXKyInactive);
}

void VEXKyDynAnalysisBaseImpl::RefreshByViewerMove(const char* event, void* publisher, VEXNotification* notification,
                                                   void* data, int id) {
  if (const int phase = VEXIntOfData(data); phase != 0)
    SetComputationQuality(phase < 0 ? VEXKyCoarse : VEXKyExact);
  if (!_viewer)
    return;
  RetrieveViewingAxis();
  RefreshByCaller(VEXKyViewerCaller, event, publisher, notification, data, id);
  Refresh({});
}

void VEXKyDynAnalysisBaseImpl::RetrieveViewingAxis() {
  if (!_viewer)
    return;
  const VEX3DViewpoint viewpoint(*_viewer->GetMain3DViewpoint());
  const VEXMathDirection sight(viewpoint.GetSightDirection()), up(viewpoint.GetUpDirection());
  _viewingAxis.SetOrigin(VEXMathPoint(viewpoint.GetOrigin()));
  _viewingAxis.SetFirstDirection(VEXMathDirection(up ^ sight));
  _viewingAxis.SetSecondDirection(up);
  _viewingAxis.SetThirdDirection(sight);
}

// The inputs and the document

void VEXKyDynAnalysisBaseImpl::RefreshBySpecModif(const char* event, void* publisher, VEXNotification* notification,
                                                  void* data, int id) {
  if (!notification || _isTakenBack)
    return;
  const auto* batch = dynamic_cast<VEXSOVisuEvents*>(notification);
  auto* undoRedo = dynamic_cast<VEXSpecNotification*>(notification);
  const VEXKyUpdateCaller caller = batch ? VEXKyBatchCaller : undoRedo ? VEXKyFeatureCaller : VEXKyPlainCaller;
  RefreshByCaller(caller, event, publisher, notification, data, id);
  if (batch) {
    for (int i = 0; i < batch->GetSize(); ++i)
      Update(batch->GetEvent(i), 0);
    return;
  }
  const auto* ofModel = dynamic_cast<VEXModelEntityNotification*>(notification);
  if (SUCCEEDED(Update(ofModel, id)))
    return;
  if (undoRedo)
    RefreshAfterUndoRedo(event, publisher, undoRedo, data, id);
  else if (_refreshOnPaste && !ofModel) { // an input that only looks different is no paste
    _refreshOnPaste = 0;
    ReadParamsFromSpec();
    Refresh({});
  }
}

void VEXKyDynAnalysisBaseImpl::RefreshAfterUndoRedo(const char* event, void* publisher,
                                                    VEXSpecNotification* notification, void* data, int id) {
  VEXListValVEXBaseUnknown_var impacted;
  if (FAILED(FindUndoRedoImpact(event, publisher, notification, static_cast<VEXBaseUnknown*>(data), id, impacted)))
    return;
  ReadParamsFromSpec();
  if (const VEXIKyDynDistance_var distance(this); distance) {
    if (impacted.Size())
      distance->RefreshDistance({});
    return;
  }
  for (const VEXBaseUnknown_var& input : impacted)
    Refresh(VEXISpecObject_var(input));
}

/// Who listens to an input hears of what stands below it too, to which it then listens as well: each event counts where
/// it is heard of the input itself. Several events at once have no number.
HRESULT VEXKyDynAnalysisBaseImpl::Update(const VEXModelEntityNotification* notification, int id) {
  if (!notification || FAILED(CheckFilteredNotification(notification)))
    return E_FAIL;
  const auto heard = std::find_if(_inputCallbacks.begin(), _inputCallbacks.end(),
                                  [id](const InputCallback& one) { return id && one.id == id; });
  for (const VEXBaseUnknown_var& input : _observed) {
    if (heard != _inputCallbacks.end() && !(heard->input == input))
      continue;
    if (!SpeaksFor(notification->GetObject(), input))
      continue;
    Refresh(VEXISpecObject_var(input));
    return S_OK;
  }
  return E_FAIL;
}

HRESULT VEXKyDynAnalysisBaseImpl::RefreshByCaller(VEXKyUpdateCaller, const char*, void*, VEXNotification*, void*, int) {
  return E_FAIL;
}

HRESULT VEXKyDynAnalysisBaseImpl::ReadParamsFromSpec() { return S_OK; }

HRESULT VEXKyDynAnalysisBaseImpl::Refresh(const VEXISpecObject_var&) { return ReadParamsFromSpec(); }

HRESULT VEXKyDynAnalysisBaseImpl::CheckFilteredNotification(const VEXModelEntityNotification* notification) {
  if (!notification || !notification->IsAKindOf(VEXModify::ClassName()) ||
      notification->IsAKindOf(VEXModifyShowAttribut::ClassName()))
    return E_FAIL;
  static const std::string noShape[] = {VEXMuiModifyAttribute::ClassName(),  VEXModifyAttribut::ClassName(),
                                        VEXAppendConstraint::ClassName(),    VEXMuiAppendConstraint::ClassName(),
                                        VEXMuiRemoveConstraint::ClassName(), VEXModifyVisProperties::ClassName(),
                                        VEXModifyVisuMode::ClassName()};
  return std::find(std::begin(noShape), std::end(noShape), notification->IsA()) == std::end(noShape) ? S_OK : E_FAIL;
}

HRESULT VEXKyDynAnalysisBaseImpl::FindUndoRedoImpact(const char*, void*, VEXSpecNotification* notification,
                                                     VEXBaseUnknown*, int, VEXListValVEXBaseUnknown_var& impacted) {
  const VEXListValVEXBaseUnknown_var* path = notification ? notification->GivePath() : nullptr;
  if (!path || !Holds(*path, this))
    return E_FAIL;
  HRESULT result = E_FAIL;
  if (const VEXIKyDynAnalysis_var analysis(this); analysis) {
    VEXListValVEXISpecObject_var inputs, others;
    int mode = 0;
    analysis->GetInputElements(inputs, 1);
    if (SUCCEEDED(analysis->GetInputMode(mode)) && mode == 2)
      analysis->GetInputElements(others, 2);
    inputs.Append(others);
    if (inputs.Size() != _observed.Size()) {
      VEXListValVEXBaseUnknown_var all;
      for (const VEXISpecObject_var& input : inputs)
        all.Append(VEXBaseUnknown_var(input));
      impacted = all.Intersection(*path);
      result = S_OK;
    }
  }
  _undoRedoMarker = 0;
  if (!impacted.Size())
    Refresh({});
  return result;
}

HRESULT VEXKyDynAnalysisBaseImpl::SetListAndCB(const VEXListValVEXISpecObject_var& inputs,
                                               VEXListValVEXISpecObject_var& added,
                                               VEXListValVEXISpecObject_var& removed,
                                               VEXListValVEXBaseUnknown_var* observed) {
  VEXListValVEXBaseUnknown_var& followed = observed ? *observed : _observed;
  VEXListValVEXBaseUnknown_var wanted;
  for (const VEXISpecObject_var& input : inputs)
    if (input && !Holds(wanted, input))
      wanted.Append(VEXBaseUnknown_var(input->GetImpl()));
  added.RemoveAll();
  removed.RemoveAll();
  for (const VEXBaseUnknown_var& former : VEXListValVEXBaseUnknown_var(followed))
    if (!Holds(wanted, former)) {
      removed.Append(VEXISpecObject_var(former));
      followed.RemoveValue(former);
      StopListening(former);
    }
  for (const VEXBaseUnknown_var& input : wanted)
    if (!Holds(followed, input)) {
      added.Append(VEXISpecObject_var(input));
      followed.Append(input);
      Listen(input);
    }
  if (_eventManagement && VEXKyRWQLevelManager::GetSOVisuEventsOpt())
    ListenToFather(followed.Size() > 0);
  return S_OK;
}

void VEXKyDynAnalysisBaseImpl::Listen(const VEXBaseUnknown_var& input) {
  if (!_eventManagement)
    return;
  const auto known = FindCallback(input);
  if (known != _inputCallbacks.end()) {
    ++known->lists;
    return;
  }
  VEXNotificationDispatcher* dispatcher = VEXKyRWQLevelManager::GetSOVisuEventsOpt() ? nullptr : FindDispatcher(input);
  _inputCallbacks.push_back({input, AddCallback(dispatcher, VEXNotificationDispatcher::GetConnexion(),
                                                &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif)});
  const VEXInterfaceEvents_var publisher(input);
  if (const VEXISpecEvents_var events(input); publisher && events)
    AddSubscription(publisher, events->GetDeleteEvent());
}

void VEXKyDynAnalysisBaseImpl::StopListening(const VEXBaseUnknown_var& input) {
  const auto known = FindCallback(input);
  if (known == _inputCallbacks.end() || --known->lists > 0)
    return;
  Unsubscribe(known->id);
  _inputCallbacks.erase(known);
  const VEXInterfaceEvents_var publisher(input);
  if (const VEXISpecEvents_var events(input); publisher && events)
    RemoveSubscriptionsOn(publisher, events->GetDeleteEvent());
}

std::vector<VEXKyDynAnalysisBaseImpl::InputCallback>::iterator
VEXKyDynAnalysisBaseImpl::FindCallback(const VEXBaseUnknown_var& input) {
  return std::find_if(_inputCallbacks.begin(), _inputCallbacks.end(),
                      [&input](const InputCallback& one) { return one.input == input; });
}

/// It tells of all inputs at once.
void VEXKyDynAnalysisBaseImpl::ListenToFather(bool on) {
  if (!on)
    Unsubscribe(_fatherCallback);
  if (!on || _fatherCallback)
    return;
  const VEXISpecObject_var feature(this);
  const VEXIModelEvents_var father(VEXISpecObject_var::Take(feature ? feature->GetFather() : nullptr));
  if (father)
    _fatherCallback = AddCallback(father->GetDispatcher(), VEXNotificationDispatcher::GetConnexion(),
                                  &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif);
}
