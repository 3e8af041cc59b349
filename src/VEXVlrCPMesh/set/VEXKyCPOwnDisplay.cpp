/*
 * Switches off the points and segments that features draw themselves while they are edited, and on
 * again afterwards. Each instance lists what it has switched off, by kind, and which features it
 * edits. A list of all instances lets Show find another that still edits the feature and leave the
 * switching on to it. Modes that Hide and Show really change are announced to the viewers and
 * recorded for undo.
 */
#include "VEXKyCPOwnDisplay.h"

#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXIGeometricalElement.h"
#include "VEXIMechanicalFeature.h"
#include "VEXIModelEvents.h"
#include "VEXIMultiVisuPersistent.h"
#include "VEXIPathAccess.h"
#include "VEXKyDressUpServices.h"
#include "VEXKyDressUpURTransaction.h"

namespace {

/// Viewers follow, and the step that is open can take it back.
void Announce(const VEXISpecObject_var& feature, VEXVisuModeType type, VEXPathElement* path, unsigned char points,
              unsigned char segments) {
  // If nothing was switched there must be no record, or undo would turn on what had been off
  // before.
  if (!(points || segments) || !VEXIModelEvents_var(feature))
    return;
  const auto record =
      VEXVar<VEXKyDressUpURTransaction>(new VEXKyDressUpURTransaction(feature, type, path, points, segments));
  record->UpdateDressUpShowMode(type);
  // A registered record belongs to the transaction; one that found none is given back here.
  if (FAILED(record->IsOK()))
    record->Release();
}

} // namespace

std::vector<VEXKyCPOwnDisplay*>& VEXKyCPOwnDisplay::GetAll() {
  // Built on first use, so even a static instance can register, and the list outlives it.
  static std::vector<VEXKyCPOwnDisplay*> all;
  return all;
}

void VEXKyCPOwnDisplay::Hide(const VEXISpecObject_var& feature) {
  if (feature && !_edited.Locate(feature))
    _edited.Append(feature);
  Switch(feature, VEXVisuModeOff);
}

void VEXKyCPOwnDisplay::Show(const VEXISpecObject_var& feature) {
  // This comes before the search, which would otherwise find this instance itself.
  _edited.RemoveValue(feature);
  const auto other = std::ranges::find_if(GetAll(), [&](const auto* one) { return one->_edited.Locate(feature) > 0; });
  if (other == GetAll().end())
    return Switch(feature, VEXVisuModeOn);
  // If A hid the points and B found them off, B has noted nothing. When A lets go, its note passes
  // to B, whose own Show can then switch them on.
  for (const auto kind : {&VEXKyCPOwnDisplay::_points, &VEXKyCPOwnDisplay::_segments})
    if ((this->*kind).hidden.Locate(feature) && !((*other)->*kind).hidden.Locate(feature))
      ((*other)->*kind).hidden.Append(feature);
}

void VEXKyCPOwnDisplay::Switch(const VEXISpecObject_var& feature, VEXVisuModeType type) {
  if (!feature)
    return;
  // Without a path no mode is touched, as the viewers couldn't be told where the feature is.
  if (const auto path = VEXVar<VEXPathElement>::Take(GetPath(feature))) {
    const unsigned char points = Switch(feature, _points, type);
    // Both kinds are switched before the one call, so a single record undoes them together.
    Announce(feature, type, path, points, Switch(feature, _segments, type));
  }
  SetPointsDrawn(feature, type == VEXVisuModeOn);
}

unsigned char VEXKyCPOwnDisplay::Switch(const VEXISpecObject_var& feature, Kind& kind, VEXVisuModeType type) {
  const VEXIMultiVisuPersistent_var modes(feature);
  const bool wasHidden = kind.hidden.Locate(feature) > 0, isOn = modes && modes->GetMode(kind.mode) == VEXVisuModeOn;
  // Points that were off before the editing are in no list, so they stay off when everything else
  // comes back.
  if (!modes || isOn == (type == VEXVisuModeOn) || (!isOn && !wasHidden))
    return 0;
  modes->SetMode(kind.mode, type);
  if (!wasHidden)
    kind.hidden.Append(feature);
  return 1;
}

void VEXKyCPOwnDisplay::Forget(const VEXISpecObject_var& feature) {
  _points.hidden.RemoveValue(feature);
  _segments.hidden.RemoveValue(feature);
  _edited.RemoveValue(feature);
}

void VEXKyCPOwnDisplay::GiveBack(const VEXISpecObject_var& feature) {
  for (Kind* kind : {&_points, &_segments})
    Switch(feature, *kind, VEXVisuModeOn);
  SetPointsDrawn(feature, 1);
  // The lists go last, since Switch turns on only what they name.
  Forget(feature);
}

void VEXKyCPOwnDisplay::ForgetAll() {
  for (VEXListValVEXISpecObject_var* list : {&_points.hidden, &_segments.hidden, &_edited})
    list->RemoveAll();
}

HRESULT VEXKyCPOwnDisplay::SetPointsDrawn(const VEXISpecObject_var& feature, unsigned char on) {
  const auto tuning = VEXIKyDressUpVisuTunning_var::Take(GetDressUpVisuTunning(feature));
  if (!tuning)
    return E_FAIL;
  tuning->SetControlPointsDrawn(on);
  const VEXISpecObject_var data(tuning);
  if (const VEXIModelEvents_var events(data); events) {
    VEXModify redrawn(data, VEXBaseUnknown::ClassId(), 1);
    events->Dispatch(redrawn);
  }
  return S_OK;
}

VEXPathElement* VEXKyCPOwnDisplay::GetPath(const VEXISpecObject_var& feature) {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  const VEXIPathAccess_var access(feature);
  if (!editor || !access || !VEXIMechanicalFeature_var(feature) || !VEXIGeometricalElement_var(feature))
    return nullptr;
  VEXPathElement above(editor->GetUIActivePath());
  // The document at the top isn't part of the path that viewers know.
  if (VEXBaseUnknown* top = above.GetElement(1); VEXVar<VEXDocument>(top))
    above.RemoveElement(top);
  VEXPathElement* path = access->GetPath();
  // From the lowest father up: with A and B above F, the path grows from F to B, F and then to A,
  // B, F.
  for (int i = above.GetSize(); path && i > 0; --i)
    path->AddFather(above.GetElement(i));
  return path;
}
