// What becomes of the elements that people had before, and of new ones where features are to have no history.

#include "VEXDictionary.h"
#include "VEXIDescendants.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCst.h"
#include "VEXIMmiPartInfrastructurePreferencesAtt.h"
#include "VEXIReplace.h"
#include "VEXISpecAttrAccess.h"
#include "VEXISpecScan.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyCloneManager.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXTopData.h"
#include "VEXXHContext.h"
#include "VEXXSO.h"

namespace {

// Settles what stays in the part when a command ends: work on copies goes back into the originals,
// copies that nobody needs are deleted, and new features give way to datums. The merging in
// KeepOriginal comes before RemoveIdleCopies, which sweeps up what is left. Copies that other
// objects point to are not deleted as idle. Where a datum replaces the edited feature, tree
// position and references move over first, since they are read from the feature. The temporary
// datum mode and the display of control points are handled here too.
VEXIMmiPartInfrastructurePreferencesAtt_var GetPreferences() {
  void* found = nullptr;
  VEXInstantiateComponent("VEXMmuPartInfrastructurePreferencesCtrl", VEXIMmiPartInfrastructurePreferencesAtt::ClassId(),
                          &found);
  return VEXBaseUnknown_var::Take(static_cast<VEXBaseUnknown*>(found));
}

// The list comes back as the caller's own, hence the unique_ptr. A feature without attributes, or
// without such a list, counts as unused.
template <class Interface> bool IsUsedByAny(const VEXISpecObject_var& feature) {
  const VEXISpecAttrAccess_var attributes = feature;
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> pointing(
      attributes ? attributes->GetPointingObjects(Interface::ClassName()) : nullptr);
  return pointing && pointing->Size();
}

} // namespace

// Originals

void VEXKyBaseStateCommand::KeepOriginal() {
  // Where the setting is to keep originals, the copies stay elements of their own. Without
  // settings the work goes back.
  if (!(_agentFlags & KeepsOriginals) || (_globalSettings && _globalSettings->GetKeepOriginal() != 0))
    return;
  // Counted before former work is recalled. With 2 selected, place 2 is chosen outright, while
  // place 3 needs its copy in the selection.
  const int selectedCount = _originalFeatures.Size();
  _originals.RecallFormer();
  for (const VEXKyKeptOriginals::Work& work : _originals.FindWork())
    ReturnWork(work, work.place <= selectedCount || IsSelected(_keepOriginalCopies[work.place]));
}

/// What was done on two copies, or on a copy and the original, can't be in one: a copy stays an element of its own.
void VEXKyBaseStateCommand::ReturnWork(const VEXKyKeptOriginals::Work& work, bool isChosen) {
  const VEXISpecObject_var copy = _keepOriginalCopies[work.place];
  // Taken work is merged, and this ends if that fails. Otherwise the copy goes only if nothing was
  // done on it and nobody points to it.
  if (work.isTaken ? !ReturnToOriginal(work.place) : work.isDone || IsUsedByAny<VEXISpecObject>(copy))
    return;
  if (!work.isTaken)
    _datumFactory->Delete(copy);
  if (isChosen)
    AddElementToCSO(_originalFeatures[work.place]);
}

/// Nobody has worked on these copies, and nobody needs them: they were made by mistake, or nothing came of them.
void VEXKyBaseStateCommand::RemoveIdleCopies(bool keepsSelected) {
  // An empty set spares no copy for being selected. If GetSelected gives no set at all, nothing is
  // deleted.
  const std::optional<Known> needed = keepsSelected ? GetSelected() : Known();
  for (const VEXISpecObject_var& copy : _originals.GiveIdleCopies())
    if (needed && !needed->contains(copy->GetImpl()) && copy->GetContainer() && !IsUsedByAny<VEXISpecObject>(copy))
      _datumFactory->Delete(copy);
}

bool VEXKyBaseStateCommand::IsSelected(const VEXISpecObject_var& feature) const {
  const VEXCSO* selected = GetCSO();
  return selected && std::ranges::any_of(selected->GetElements(),
                                         [&](const VEXPathElement_var& path) { return GetFeature(path) == feature; });
}

bool VEXKyBaseStateCommand::ReturnToOriginal(int index) {
  VEXTopData* const data = GetTopData();
  const VEXBody_var worked = FindBodyInSpec(_keepOriginalCopies[index]);
  if (!worked || IsUsedByAny<VEXIKyCst>(_keepOriginalCopies[index]))
    return false;
  VEXBody* made = nullptr;
  VEXXHContext::Run([&] {
    VEXKyCloneManager clone(_geoFactory, data, 100);
    clone.Add(worked);
    clone.Run();
    made = dynamic_cast<VEXBody*>(clone.ReadImage(worked));
  });
  // Owned from here on, so that no return below leaves the clone behind. It is empty if the image
  // isn't a VEXBody.
  VEXTemporary<VEXBody> body(made, 1);
  if (!body)
    return false;
  // The clone's steps are put with those noted for this place before the data's journal is
  // cleaned, or they would be lost. Then the journal of this place is copied in, so that WriteInto
  // finds more than the last step.
  CreateJournalForKeepOriginal(data->GetJournal(), index);
  CleanTopDataJournal(data);
  if (const auto* journal = static_cast<VEXHDKJournalList*>(_journals[index]))
    data->GetJournal()->Copy(journal, 1);
  if (_datumFactory)
    _datumFactory->Delete(_keepOriginalCopies[index]);
  // The copy is deleted by now, and an empty place keeps others from reaching it.
  _keepOriginalCopies[index] = nullptr;
  WriteInto(_originalFeatures[index], body, 1);
  return true;
}

// Called when a copy is made and again when its work returns, so that a place gathers both steps.
HRESULT VEXKyBaseStateCommand::CreateJournalForKeepOriginal(const VEXHDKJournalList* journal, int index) {
  if (!journal)
    return E_FAIL;
  _originals.AddToJournal(*journal, index);
  return S_OK;
}

void VEXKyBaseStateCommand::GetCorrespondingGeometry(const VEXGeometry* geometry, const VEXTopData* data,
                                                     VEXListPtrVEXGeometry& images) {
  // Emptied first, so that null arguments give no images rather than old ones.
  images.RemoveAll();
  if (geometry && data && data->GetJournal())
    VEXXHContext::Run([&] { data->GetJournal()->FindLasts(geometry, images, 1); });
}

// Features without history

int VEXKyBaseStateCommand::GetDatumMode() const {
  int mode = -1;
  const VEXIMmiPartInfrastructurePreferencesAtt_var preferences = GetPreferences();
  // Only 0 to 2 count as a mode: a 3 gives -1, like a failed call or missing preferences.
  return preferences && SUCCEEDED(preferences->GetDatumMode(mode)) && mode >= 0 && mode <= 2 ? mode : -1;
}

void VEXKyBaseStateCommand::SetDatumMode() {
  const VEXIMmiPartInfrastructurePreferencesAtt_var preferences = GetPreferences();
  // Any mode other than 2 ends the temporary one; Cancel uses this by setting 0 first.
  if (preferences && _datumMode == 2)
    preferences->SetTemporaryDatumMode(2, 1);
  else if (preferences)
    preferences->EndTemporaryDatumMode(1);
}

VEXISpecObject_var VEXKyBaseStateCommand::MakeDatumOf(const VEXISpecObject_var& feature) {
  EmptySO();
  const VEXISpecObject_var datum = _datumFactory ? _datumFactory->CreateDatum("", feature) : nullptr;
  VEXPathElement_var::Take(AddInCSO(datum));
  return datum;
}

/// At the end, where people want no history.
void VEXKyBaseStateCommand::ReplaceNewFeatures() {
  HRESULT deleted = S_OK;
  if (_featuresToReplace.Size()) {
    for (const VEXISpecObject_var& feature : _featuresToReplace) {
      if (!feature->GetContainer())
        continue; // taken back meanwhile
      _datum = MakeDatumOf(feature);
      if (_datum)
        deleted = _featuresFactory->Delete(feature);
    }
  } else {
    if (!_datum)
      _datum = MakeDatumOf(_editedFeature);
    // Must come before the deletion, because father, position and references are read from the
    // feature.
    ReplaceFeatureByDatum();
    if (_datum && _datumFactory) {
      deleted = _featuresFactory->Delete(_editedFeature);
      unsigned char changed = 0;
      _datumFactory->UpdateDatum(_datum, nullptr, 0, 0, changed);
    }
  }
  if (SUCCEEDED(deleted))
    _editedFeature = nullptr;
}

/// The datum takes the place of the feature, and all who refer to the feature refer to the datum.
void VEXKyBaseStateCommand::ReplaceFeatureByDatum() {
  if (!_datum || !_editedFeature)
    return;
  const VEXISpecObject_var father = VEXISpecObject_var::Take(_editedFeature->GetFather());
  if (father && father != VEXISpecObject_var::Take(_datum->GetFather()))
    _datum->Reparent("_FtrList", father, "_FtrList");
  // A feature near the end needs no move. With 5 children, position 2 puts the datum at 2, while
  // position 4 fails the test (4 < 4) and leaves the datum where it is.
  if (const VEXIDescendants_var siblings = father; siblings)
    if (const int position = siblings->GetPosition(_editedFeature); position < siblings->GetNumberOfChildren() - 1)
      siblings->SetPosition(_datum, position);
  RedirectReferences();
  if (VEXISpecObject_var previous; _editMode && _savedCurrent)
    SetSpecAsCurrent(_savedCurrent, previous);
}

void VEXKyBaseStateCommand::RedirectReferences() const {
  VEXListPtrVEXISpecAttribute attributes;
  // The pointing attributes are collected before the first replacement, which changes who points
  // to the feature. Owners without VEXIReplace are passed over.
  if (const VEXISpecScan_var scan = _editedFeature; scan)
    scan->GetPointingAttributes(attributes);
  for (VEXISpecAttribute* pointing : attributes) {
    const auto attribute = VEXISpecAttribute_var::Take(pointing);
    if (const VEXIReplace_var owner = attribute->GetOwner(); owner)
      owner->Replace(attribute->GetName(), _editedFeature, _datum);
  }
}

// Control points

void VEXKyBaseStateCommand::AddSpecForCPDisplay(const VEXISpecObject_var& feature, VEXKyDressUpType type) {
  if (!_controlPointsDisplay)
    return;
  _controlPointsDisplay->SetDressUpType(type);
  _controlPointsDisplay->AddSpecToDisplay(feature);
}

void VEXKyBaseStateCommand::RemoveSpecForCPDisplay(const VEXISpecObject_var& feature) {
  if (_controlPointsDisplay)
    _controlPointsDisplay->RemoveSpecToDisplay(feature);
}

void VEXKyBaseStateCommand::SetSpecsListForCPDisplay(const VEXListValVEXISpecObject_var& features,
                                                     VEXKyDressUpType type) {
  if (!_controlPointsDisplay)
    return;
  // The list takes the place of what was shown, so the display starts afresh even for an empty
  // list.
  _controlPointsDisplay->Clean();
  _controlPointsDisplay->Init();
  for (const VEXISpecObject_var& feature : features)
    AddSpecForCPDisplay(feature, type);
}
