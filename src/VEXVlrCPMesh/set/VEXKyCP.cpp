/*
 * Ties a set of control points to a dialog and to one edited element, and passes their events on
 * to the father as this component's own notifications. A feature is edited directly. A surface is
 * copied and turned into a datum in the part, and the set then edits that datum. _element and
 * _datum record which of the two cases holds. Update writes the set's modified grid into the
 * datum, and CleanDependencies ends the set, the dialog and the datum.
 */
#include "VEXKyCP.h"

#include "LifeCycleObject.h"
#include "VEXApplicationFrame.h"
#include "VEXIGeometricalElement.h"
#include "VEXIPHKFactory.h"
#include "VEXIPrtContainer.h"
#include "VEXKyCPDialog.h"
#include "VEXKyCPNetData.h"
#include "VEXKyClone.h"
#include "VEXKyControlPointNotifications.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyEndComponent.h"
#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

namespace {

template <class Notification> VEXNotification_var Make() { return VEXNotification_var::Take(new Notification); }

// The handle is emptied before the removal runs, so a second call finds null and does nothing.
void RemoveFromPart(VEXISpecObject_var& feature) {
  if (const LifeCycleObject_var life = std::exchange(feature, nullptr))
    life->remove();
}

} // namespace

VEXKyCP::VEXKyCP(VEXCommand* father, const VEXString& name, std::uint64_t dialogStyle, unsigned char orderManipulation,
                 unsigned char continuityManipulation, unsigned char orderUndoStacking)
    : VEXClass(father, name, 0), _begin(Make<VEXKyBeginControlPointModification>()),
      _modify(Make<VEXKyControlPointModification>()), _end(Make<VEXKyEndControlPointModification>()),
      _order(Make<VEXKyDegreeModifNotification>()), _ok(Make<VEXKyOKCpNotification>()),
      _cancel(Make<VEXKyCANCELCpNotification>()) {
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  _dialog = VEXVar<VEXKyCPDialog>(new VEXKyCPDialog(frame ? frame->GetMainWindow() : nullptr, this, dialogStyle, 0));
  _dialog->SetTitle(VEXMsgCatalog::BuildMessage(_dialog->GetResourceFilename(0), "DialogBoxTitle"));
  AddAnalyseNotificationCB(_dialog, _dialog->GetDiaOKNotification(), &VEXKyCP::OKCB);
  AddAnalyseNotificationCB(_dialog, _dialog->GetDiaCANCELNotification(), &VEXKyCP::CANCELCB);

  _set = VEXVar<VEXKySetOfCPs>(
      new VEXKySetOfCPs(this, _dialog, orderManipulation, continuityManipulation, orderUndoStacking, 0, 0, 0));
  AddAnalyseNotificationCB(_set, _set->GetBeginModifyNotification(), &VEXKyCP::BeginModifyCB);
  AddAnalyseNotificationCB(_set, _set->GetModifyNotification(), &VEXKyCP::ModifyCB);
  // The end is matched by the notification's class name with no sender given, whereas the other
  // callbacks name the set or the dialog.
  AddAnalyseNotificationCB(nullptr, VEXKyEndPointTranslatorModification::ClassName(), &VEXKyCP::EndModifyCB);
  AddAnalyseNotificationCB(_set, _set->GetOrderModifyNotification(), &VEXKyCP::OrderModifyCB);
}

VEXKyCP::~VEXKyCP() { CleanDependencies(); }

// The destructor calls this as well, so an explicit call is followed by a second run, which finds
// the dialog and datum fields already empty. The datum goes after the set that edits it has been
// ended.
HRESULT VEXKyCP::CleanDependencies() {
  if (_set)
    _set->SetDressUpShowMode(1);
  VEXKyEndComponent(_set);
  if (const VEXVar<VEXKyCPDialog> dialog = std::exchange(_dialog, nullptr))
    dialog->RequestDelayedDestruction();
  RemoveFromPart(_datum);
  _element = nullptr;
  _datumFactory = nullptr;
  return S_OK;
}

// What is edited

void VEXKyCP::Edit(const VEXISpecObject_var& feature) {
  // A null feature hands the set an empty list. Callers must have checked _set, which is used here
  // without a test.
  VEXListValVEXISpecObject_var features;
  if (feature)
    features.Append(feature);
  _set->SetSelection(features);
}

HRESULT VEXKyCP::SetSelection(const VEXISpecObject_var& feature) {
  if (_set) {
    _element = feature;
    Edit(feature);
  }
  RemoveFromPart(_datum); // the set has left it
  return _set ? S_OK : E_FAIL;
}

HRESULT VEXKyCP::SetSelection(VEXSurface* surface) {
  // Cleared even if the call fails further down; GetSelection then falls back on an earlier datum,
  // if there is one.
  _element = nullptr;
  if (!surface || !_set)
    return E_FAIL;
  // The datum is written in place and may go; the surface stays as it is, and the caller's.
  VEXGeoFactory* factory = surface->GetContainer();
  const VEXTemporary<VEXSurface> copy(VEXKyClone(factory, surface));
  VEXFace* face = nullptr;
  VEXTemporary<VEXBody> body(CreateFaceFromSurface(factory, copy, face), 1);
  VEXISpecObject_var datum;
  const HRESULT result = body ? CreateDatum(body, datum) : E_FAIL;
  // The datum decides, not the result alone: if none came out although the result reports success,
  // the caller still gets E_FAIL.
  if (!datum)
    return FAILED(result) ? result : E_FAIL;
  // From here on the datum rests on this body, so the temporary must let it go. The failing
  // returns above leave without this call.
  body.Keep();
  _datum = datum;
  Edit(datum);
  return S_OK;
}

// Can hand back a datum together with a failure, when it was made but could not be inserted in the
// part. The caller therefore looks at the datum itself.
HRESULT VEXKyCP::CreateDatum(VEXBody* body, VEXISpecObject_var& datum) const {
  const VEXIPHKFactory_var shapes(GetPartContainer(nullptr));
  if (!shapes || !VEXXHContext::Run([&] { datum = shapes->CreateDatum(body); }))
    return E_FAIL;
  const VEXIGeometricalElement_var element(datum);
  return element ? element->InsertInPart() : E_FAIL;
}

HRESULT VEXKyCP::GetSelection(VEXISpecObject_var& feature) const {
  if (!_element && !_datum)
    return E_FAIL;
  // The element goes first because, while SetSelection moves the set to a feature, the datum of a
  // former surface is still there.
  feature = _element ? _element : _datum;
  return S_OK;
}

HRESULT VEXKyCP::GetModifiedFeature(VEXISpecObject_var& feature, VEXMathGridOfPoints& grid) const {
  VEXRawCollint modified;
  const HRESULT result = _set ? _set->GetModifiedFeatures(modified) : E_FAIL;
  // Takes the first modified feature, as the list counts from 1. An empty list returns the result
  // as it is, possibly a success with nothing filled in, which is why Update also tests the
  // feature for null. A list that is not empty implies that _set exists.
  return modified.Size() ? _set->GetFeatureModifications(modified[1], feature, grid) : result;
}

// Works on the datum of a surface; with a feature being edited there is none, and it returns
// E_FAIL. The factory is fetched at first use and kept. UpdateDatum runs whether or not the grid
// could be written, and the result returned is that of the writing.
HRESULT VEXKyCP::Update(unsigned char apply) {
  if (!_datum)
    return E_FAIL;
  if (!_datumFactory)
    _datumFactory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr));
  if (!_datumFactory)
    return E_FAIL;
  VEXISpecObject_var modified;
  VEXMathGridOfPoints grid;
  HRESULT written = S_OK;
  if (apply == 1 && SUCCEEDED(GetModifiedFeature(modified, grid)) && modified) {
    // The set supplies new points alone; the parameters, rationality and weights passed beside
    // them are read from the datum as it stands.
    const VEXKyCPNetData data(_datum);
    written = VEXKyCPServices::ModifyGeometry(_datum, grid, data.u.get(), data.v.get(), data.rational,
                                              data.weights.get(), 1, 1);
  }
  unsigned char changed = 0;
  _datumFactory->UpdateDatum(_datum, nullptr, 0, 0, changed);
  return written;
}

// Handed on to the set

HRESULT VEXKyCP::SetContinuityLevels(short first, short second, short third, short fourth) {
  // Shifts the father's 1, 2 and 3 to the set's 0, 1 and 2. Other values, such as 0 or 4, mean a
  // free border.
  const auto toLevel = [](short value) {
    return value >= 1 && value <= 3 ? value - 1 : static_cast<int>(VEXKyCPFreeLevel);
  };
  if (!_set)
    return E_FAIL;
  _set->SetContinuityLevels(toLevel(first), toLevel(second), toLevel(third), toLevel(fourth), -1);
  return S_OK;
}

HRESULT VEXKyCP::SetSymmetryPlane(const VEXISpecObject_var& plane) {
  return _set ? _set->SetSymmetryPlane(plane) : E_FAIL;
}

void VEXKyCP::UpdateSpecBezierModification(const VEXISpecObject_var& feature) {
  if (_set && feature)
    _set->UpdateSpecBezierModification(feature);
}

HRESULT VEXKyCP::SaveSettings() { return _set ? _set->SaveSettings() : E_FAIL; }

HRESULT VEXKyCP::SetShowMode(unsigned char mode) {
  // Remembered because Disable hides the dialog without changing this value. Enable then shows it
  // again if mode 1 was the last one asked for, and leaves it hidden after mode 0.
  _dialogShown = mode;
  if (_set)
    _set->SetShowMode(mode);
  if (_dialog)
    _dialog->SetVisibility(mode == 1 ? VEXDlgShow : VEXDlgHide);
  return _set || _dialog ? S_OK : E_FAIL;
}

HRESULT VEXKyCP::Enable(VEXCommand* from, VEXNotification* notification) {
  VEXKyBaseComponent::Enable(from, notification);
  // The dress-up show mode is 0 while the component is enabled; Disable and CleanDependencies put
  // it back to 1.
  if (_set)
    _set->SetDressUpShowMode(0);
  const HRESULT result = _set ? _set->Enable(from, notification) : E_FAIL;
  if (_dialog && _dialogShown == 1)
    _dialog->SetVisibility(VEXDlgShow);
  return result;
}

HRESULT VEXKyCP::Disable(VEXCommand* from, VEXNotification* notification) {
  VEXKyBaseComponent::Disable(from, notification);
  if (_set)
    _set->SetDressUpShowMode(1);
  const HRESULT result = _set ? _set->Disable(from, notification) : E_FAIL;
  if (_dialog)
    _dialog->SetVisibility(VEXDlgHide);
  return result;
}
