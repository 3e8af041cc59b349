/*
 * Ties an analysis to the life of its feature and, on request, to a view. Init subscribes to undo,
 * paste and deletion and prepares the data for computing; Clean gives all that up, and UndoRedo
 * chooses between the two. SetViewerActivity starts or ends following the current viewer, whose
 * moves update the viewing axis before the analysis is refreshed. A callback number of 0 means not
 * subscribed, which lets Init and Clean be repeated without doubling or losing anything.
 */
#include "VEXKyDynAnalysisBaseImpl.h"

#include "VEXDocument.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"
#include "VEXIDocEvents.h"
#include "VEXISpecAttrAccess.h"
#include "VEXISpecEvents.h"
#include "VEXIVisProperties.h"
#include "VEXKyDocumentServices.h"
#include "VEXPathElement.h"

namespace {
constexpr const char* ChildrenList = "ChildrenList";
} // namespace

VEXKyDynAnalysisBaseImpl::VEXKyDynAnalysisBaseImpl(unsigned char eventManagement) : _eventManagement(eventManagement) {}

// The call is bound to this class: derived parts are gone by now, so whatever their own Clean does
// has to be done before.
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
  // What has a reference object is an instance; a feature without one is treated as a prototype,
  // and Init stops there.
  isInstance = feature && VEXISpecObject_var::Take(feature->GetReferenceObject());
  return S_OK;
}

VEXShowAttribut VEXKyDynAnalysisBaseImpl::GetVisuMode() {
  const VEXShowAttribut own = GetInternalVisuMode(GetImpl());
  const VEXISpecObject_var feature(this);
  const auto father = VEXISpecObject_var::Take(feature ? feature->GetFather() : nullptr);
  // A hidden father hides the analysis whatever its own setting. Only the direct father is asked,
  // not those above it.
  return father && GetInternalVisuMode(father->GetImpl()) == VEXHidden ? VEXHidden : own;
}

VEXShowAttribut VEXKyDynAnalysisBaseImpl::GetInternalVisuMode(VEXBaseUnknown* object) const {
  const VEXIVisProperties_var properties(object);
  VEXVisPropertiesValues values;
  VEXShowAttribut show = VEXShown;
  const auto path = VEXPathElement_var::Take(new VEXPathElement(object));
  // What can't be read counts as shown, so a lack of properties does not make the analysis
  // inactive.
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
  // The list passes to the caller, who has to delete it; an empty one is deleted here.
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

// The life of an analysis

HRESULT VEXKyDynAnalysisBaseImpl::Init() {
  _isTakenBack = false;
  int isInstance = 0;
  IsInstance(isInstance);

  if (!isInstance)
    return S_OK;
  // Taken anew at each Init, so an analysis hidden while it rested comes back inactive.
  _activity = GetVisuMode() == VEXHidden ? VEXKyInactive : VEXKyActive;
  if (!_configuration)
    _configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  // Built on the configuration, which therefore has to exist first; Clean lets them go in the
  // opposite order.
  if (!_topData)
    _topData = std::make_unique<VEXTopData>(_configuration);
  // Subscribes only where no number is held. Thus a repeated Init adds no second callback, and the
  // one that Rest has kept is used further.
  const auto listen = [this](int& callback, VEXBaseUnknown* publisher, const char* event, auto method) {
    if (!callback)
      callback = AddCallback(publisher, event, method);
  };
  const VEXISpecObject_var feature(this);
  if (const VEXIDocEvents_var events(GetDocumentFromSpec(feature)); events) {
    // Undo and redo have to stay in place 0, because Rest spares that callback by its index.
    listen(_documentCallbacks[0], events, events->GetUndoRedoEvent(), &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif);
    listen(_documentCallbacks[1], events, events->GetPasteEvent(), &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif);
  }
  if (const VEXISpecEvents_var events(feature); events)
    listen(_deletionCallback, events, events->GetDeleteEvent(), &VEXKyDynAnalysisBaseImpl::FeatureDeleted);
  return S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::Clean(int) {
  for (int& callback : _documentCallbacks)
    Unsubscribe(callback);
  Unsubscribe(_deletionCallback);
  if (_viewer)
    SetViewerActivity(VEXKyInactive);
  _topData.reset();
  _configuration = nullptr;
  return S_OK;
}

HRESULT VEXKyDynAnalysisBaseImpl::UndoRedo(VEXKyUndoRedo direction, VEXKyUndoRedoType type) {
  // An empty input asks for everything to be computed anew.
  if (type == VEXKyModification)
    return Refresh({});
  if ((type != VEXKyCreation && type != VEXKyDeletion) || (direction != VEXKyUndoSide && direction != VEXKyRedoSide))
    return S_OK;
  // True when the feature is there afterwards: a creation redone or a deletion undone. The other
  // two pairs take it away and lead to Clean.
  if ((type == VEXKyCreation) == (direction == VEXKyRedoSide))
    return Init();
  _isTakenBack = true;
  return Clean(0);
}

void VEXKyDynAnalysisBaseImpl::FeatureDeleted(const char*, void*, VEXNotification*, void*, int) { Rest(); }

/// Only the document will tell that the feature is back.
void VEXKyDynAnalysisBaseImpl::Rest() {
  // Hides the number from Clean, which would otherwise unsubscribe it. Without that callback the
  // analysis would not hear of the undo that brings its feature back.
  const int toUndo = std::exchange(_documentCallbacks[0], 0);
  UndoRedo(VEXKyUndoSide, VEXKyCreation);
  _documentCallbacks[0] = toUndo;
}

bool VEXKyDynAnalysisBaseImpl::HasComeOrGone() {
  const bool isThere = GetDocumentFromSpec(VEXISpecObject_var(this)) != nullptr;
  // Nothing has changed when the feature is there and was not taken back, or is gone and was. The
  // two flags differ in just these cases.
  if (isThere != _isTakenBack)
    return false;
  if (isThere)
    UndoRedo(VEXKyRedoSide, VEXKyCreation);
  else
    Rest();
  return true;
}

void VEXKyDynAnalysisBaseImpl::Unsubscribe(int& id) {
  if (id)
    RemoveCallback(nullptr, id);
  id = 0;
}

// The view

HRESULT VEXKyDynAnalysisBaseImpl::SetViewerActivity(VEXKyActivity activity) {
  // The state is exchanged first, and only a real change from one to the other acts. Asking for
  // the state it already has gives E_FAIL.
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
  // No layout, window, viewer or viewpoint: nothing has been subscribed yet, so there is nothing
  // to undo.
  if (!viewpoint)
    return E_FAIL;
  _viewer = viewer;
  // The viewer is kept as a bare pointer, so its end must be heard of: LeaveViewer then clears it
  // before it can be used again.
  _viewerCallback = AddCallback(viewer, VEXViewer::VIEWER_DESTROYED, &VEXKyDynAnalysisBaseImpl::LeaveViewer);
  const char* const events[] = {VEXViewpoint::VIEWPOINT_ANIMATION_STARTED, VEXViewpoint::VIEWPOINT_MODIFIED,
                                VEXViewpoint::VIEWPOINT_ANIMATION_STOPED};
  // The data sent along is -1 for the start of an animation, 0 for a change and 1 for its stop;
  // RefreshByViewerMove reads it as the phase.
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
  // Coarse from the start of an animation, exact from its stop; a plain change keeps the quality.
  // It is set before the refresh below, so that the last one of a move is exact.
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
  // Looking along y with z upwards, the product is -x, which is to the left. Left, up and sight in
  // this order make a right-handed axis; swapping the factors would mirror it.
  _viewingAxis.SetFirstDirection(VEXMathDirection(up ^ sight));
  _viewingAxis.SetSecondDirection(up);
  _viewingAxis.SetThirdDirection(sight);
}
