/*
 * Works on copies of bodies and gives results to features together with the journal of what
 * happened to their cells. GetTopData makes a context for an input when it is first asked for.
 * UpdateFeature puts what the context has told into the feature's report, then moves it to the
 * previous journals and lets the context begin a new one. Contexts and previous journals share
 * positions, so they are added and removed together. Cancel removes the bodies while their
 * contexts still exist.
 */
#include "VEXKyReportBaseStateCommand.h"

#include "VEXIKyDynAnalysis.h"
#include "VEXIKyFeature.h"
#include "VEXIMfProcReport.h"
#include "VEXKyCloneManager.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyJournalServices.h"
#include "VEXKyModelServices.h"
#include "VEXMuiShapeBodyServices.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

namespace {

VEXBody* Clone(VEXGeoFactory* factory, VEXTopData* context, const VEXBody* body) {
  VEXBody* made = nullptr;
  if (factory && context && body)
    VEXXHContext::Run([&] {
      VEXKyCloneManager clone(factory, context, 100);
      clone.Add(body);
      clone.Run();
      // Stays null if the image is no body, which the callers take as a failure.
      made = dynamic_cast<VEXBody*>(clone.ReadImage(body));
    });
  return made;
}

/// Whether a list has this position, from 1.
template <class List> bool Has(const List& list, int position) {
  return position >= 1 && position <= static_cast<int>(list.size());
}
template <class List> void RemoveAt(List& list, int position) {
  if (Has(list, position))
    list.erase(list.begin() + position - 1);
}

} // namespace

// Inputs

VEXTopData* VEXKyReportBaseStateCommand::GetTopData(int index) {
  if (!_contexts)
    return nullptr;
  if (Has(*_contexts, index))
    return (*_contexts)[static_cast<std::size_t>(index) - 1].get();
  // The new context goes to the end whatever the index was: with two contexts, asking for 5 makes
  // the third. An empty previous journal is added with it to keep the positions in step.
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  _contexts->push_back(std::make_unique<Context>(configuration, new VEXHDKJournalList(configuration)));
  _previousJournals.emplace_back();
  return _contexts->back().get();
}

HRESULT VEXKyReportBaseStateCommand::DuplicateInitialBody(const VEXBody* body, VEXBody*& copy, int index,
                                                          VEXTopData* context) {
  copy = Clone(_geoFactory, context, body);
  if (!copy)
    return E_FAIL;
  // Reached only with a copy, so a failure leaves the journals as they were.
  MakeRoomForJournal(index);
  CreateJournalForKeepOriginal(context->GetJournal(), index);
  return S_OK;
}

HRESULT VEXKyReportBaseStateCommand::CleanDuplicatedBody(int index) {
  HRESULT removed = E_FAIL;
  // The body is removed first, as that needs its context. The entries below go even if there was
  // no body or its removal failed, and later inputs move down by one position.
  if (VEXBody* body = _duplicatedBodies[index])
    if (VEXTopData* context = GetTopData(index); context && _geoFactory)
      removed = RemoveBody(_geoFactory, context, body);
  _duplicatedBodies.RemovePosition(index);
  if (_contexts)
    RemoveAt(*_contexts, index);
  RemoveAt(_previousJournals, index);
  return removed;
}

void VEXKyReportBaseStateCommand::CleanDuplicatedBodies() {
  // Counting down keeps the remaining positions right: after removing 1 of 3, the former 2 would
  // be 1.
  for (int i = _duplicatedBodies.Size(); i >= 1; --i)
    CleanDuplicatedBody(i);
}

VEXStatusChangeRC VEXKyReportBaseStateCommand::Cancel(VEXCommand* by, VEXNotification* notification) {
  CleanDuplicatedBodies();
  // Clears contexts that had no body. The list itself stays for now, so GetTopData can still make
  // new ones.
  if (_contexts)
    _contexts->clear();
  _previousJournals.clear();
  const bool isKept = IsKeptAfterEnd(); // its next start needs contexts
  const VEXStatusChangeRC result = VEXKyBaseStateCommand::Cancel(by, notification);
  // From here on GetTopData gives null. A command that is kept has an empty list instead, which
  // fills again at its next start.
  if (!isKept)
    _contexts.reset();
  return result;
}

// Journals

const VEXHDKJournalList* VEXKyReportBaseStateCommand::GetPreviousJournal(int index) const {
  return Has(_previousJournals, index) ? _previousJournals[static_cast<std::size_t>(index) - 1].get() : nullptr;
}

/// What the context told is told; it begins anew.
void VEXKyReportBaseStateCommand::CleanTopDataJournal(int index) {
  VEXTopData* const context = GetTopData(index);
  if (!context)
    return;
  // Takes the old journal over before the context gets its new one, since ~Context deletes
  // whichever journal the context holds at its end.
  std::unique_ptr<VEXHDKJournalList> told(context->GetJournal());
  context->SetJournal(new VEXHDKJournalList(context->GetSoftwareConfiguration()));
  if (Has(_previousJournals, index))
    _previousJournals[static_cast<std::size_t>(index) - 1] = std::move(told);
  else
    _previousJournals.push_back(std::move(told));
}

// Results

void VEXKyReportBaseStateCommand::UpdateFeature(unsigned char emptySelection, const VEXBody_var& body, int index,
                                                const VEXHDKJournalList* journal) {
  const VEXISpecObject_var feature = _editedFeature;
  // Such features, and a missing one, go the way of the base class, where index and journal play
  // no part.
  if (!feature || VEXIKyFeature_var(feature))
    return UpdateFeature(emptySelection, body);
  VEXMuiShapeBodyServices::ManageObjectInShapeBody(feature->GetImpl(), 0);
  // Switches back at each way out, also at the early return below.
  const VEXScopeExit back([&] { VEXMuiShapeBodyServices::ManageObjectInShapeBody(feature->GetImpl(), 1); });
  const VEXIMfProcReport_var report = feature;
  if (!report || VEXIKyDynAnalysis_var(feature))
    return;
  if (const VEXTopData* context = GetTopData(index)) {
    report->SetSoftwareConfiguration(context->GetSoftwareConfiguration());
    // A given journal is copied as it is. Otherwise the report gets the difference between the
    // previous journal and the present one, so this has to happen before CleanTopDataJournal
    // replaces both.
    if (journal)
      report->GetJournal()->Copy(journal, 1);
    else
      VEXKyJournalServices().GetSubstraction(GetPreviousJournal(index), context->GetJournal(), report->GetJournal());
    CleanTopDataJournal(index);
  }
  StoreBody(feature, body);
}

bool VEXKyReportBaseStateCommand::ReturnToOriginal(int index) {
  VEXTopData* const context = GetTopData(index);
  // The shape is copied before the kept copy is deleted below. A body here also proves that there
  // is a context, as Clone makes none without one.
  VEXTemporary<VEXBody> body(Clone(_geoFactory, context, FindBodyInSpec(_keepOriginalCopies[index])), 1);
  if (!body)
    return false;
  MakeRoomForJournal(index);
  // First what was told up to the last update, then what came since, the cloning included.
  // UpdateFeature would move both on, so they are gathered before it.
  CreateJournalForKeepOriginal(GetPreviousJournal(index), index);
  CreateJournalForKeepOriginal(context->GetJournal(), index);
  if (_datumFactory)
    _datumFactory->Delete(_keepOriginalCopies[index]);
  _keepOriginalCopies[index] = nullptr;
  // UpdateFeature works on _editedFeature, so the original stands in for it until this method
  // returns.
  const VEXScopeExit edited([this, former = _editedFeature] { _editedFeature = former; });
  _editedFeature = _originalFeatures[index];
  UpdateFeature(1, VEXBody_var(static_cast<VEXBody*>(body)), index, static_cast<VEXHDKJournalList*>(_journals[index]));
  // The body is kept only if the original really holds it now. UpdateFeature may return without
  // storing it, and then it is left to the temporary.
  if (FindBodyInSpec(_originalFeatures[index]) == body)
    body.Keep();
  return true;
}
