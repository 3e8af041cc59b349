/*
 * Sends out the news of a feature's result: callbacks first, then the model event, and at last
 * word to the display if the feature had nothing to show. KeepBack gathers features in the set of
 * the innermost Hold instead. Send doesn't look at that set, so a caller has to ask KeepBack
 * first.
 */
#include "VEXFeatureAnnouncement.h"

#include "VEXCallbackManager.h"
#include "VEXDocument.h"
#include "VEXIModelEvents.h"
#include "VEXModelNotifications.h"
#include "VEXVisManager.h"

namespace {
VEXOsmSetOfVEXISpecObject* theWaiting = nullptr;

/// A feature that had nothing to show may have something now.
void TellDocument(VEXSpecObject& feature) {
  const VEXI3DGeoVisu_var shown(&feature);
  if (!feature.GetPartContainer() || !shown || shown->GetRep())
    return;
  VEXDocument& document = *feature.GetPartContainer()->GetDocument();
  // Noted only if the document is shown already; the display is told in both cases.
  if (const VEXI3DGeoVisu_var whole(&document); whole && whole->GetRep())
    feature.GetPartContainer()->unseen.emplace_back(&feature);
  VEXFeatureAnnouncement::MembersChanged(document);
}
} // namespace

// Holds may be nested, and have to end in reverse order, as each puts back the set that it found.
VEXFeatureAnnouncement::Hold::Hold(VEXOsmSetOfVEXISpecObject& waiting) : _outer(std::exchange(theWaiting, &waiting)) {}

VEXFeatureAnnouncement::Hold::~Hold() { theWaiting = _outer; }

bool VEXFeatureAnnouncement::KeepBack(VEXSpecObject& feature) {
  if (theWaiting)
    theWaiting->Add(VEXISpecObject_var(&feature));
  return theWaiting != nullptr;
}

void VEXFeatureAnnouncement::Send(VEXSpecObject& feature) {
  // Listeners may let go of the feature, which is still needed after they have run.
  const VEXSpecObject_var kept = &feature;
  feature.GetCallbackManager()->DispatchCallbacks(VEXISpecObject::UPDATE_STAMP_MODIFIED());
  VEXModify modify(&feature, VEXISpecObject::ClassId());
  if (const VEXIModelEvents_var events(&feature); events)
    events->Dispatch(modify);
  TellDocument(feature);
}

void VEXFeatureAnnouncement::MembersChanged(VEXDocument& document) {
  VEXVisManager::GetVisManager()->Inform(VEXModify(&document, VEXISpecObject::ClassId()));
}
