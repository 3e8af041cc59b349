/*
 * Collects elements, updates their features in one call and can afterwards show what failed. Run
 * keeps the error's text before passing the error on, and CreateReport relies on that text, so the
 * object must outlive the exception if a report is wanted. Both expand the elements afresh through
 * GetFeatures.
 */
#include "VEXUpdateUI.h"

#include <algorithm>

#include "VEXApplicationFrame.h"
#include "VEXDlgNotify.h"
#include "VEXError.h"
#include "VEXFeatureChange.h"
#include "VEXFeatureOf.h"
#include "VEXFreshStart.h"
#include "VEXFrmWindow.h"
#include "VEXIPrtPart.h"
#include "VEXMMUpdateSettings.h"
#include "VEXPartContainer.h"

VEXMMUpdateSettings* VEXMMUpdateSettings::GetUpdateSettings() {
  static VEXMMUpdateSettings settings;
  return &settings;
}

namespace {
const VEXFreshStart freshUpdateMode([] { VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(1); });
} // namespace

// Null features are dropped here, so the other methods need no check of their own.
void VEXUpdateUI::AddElement(const VEXISpecObject_var& feature) {
  if (feature)
    _elements.push_back(feature);
}

namespace {
VEXPartContainer* PartOf(const VEXISpecObject_var& element) { // null for a single feature
  return VEXVar<VEXIPrtPart>(element) ? VEXFeatureOf(element)->GetPartContainer() : nullptr;
}
} // namespace

std::vector<VEXSpecObject*> VEXUpdateUI::GetFeatures() const {
  std::vector<VEXSpecObject*> features;
  for (const VEXISpecObject_var& element : _elements)
    if (VEXPartContainer* part = PartOf(element))
      features.insert(features.end(), part->GetFeatures().begin(), part->GetFeatures().end());
    else
      features.push_back(VEXFeatureOf(element));
  return features;
}

void VEXUpdateUI::Run() {
  // Cleared first, so that a report after a successful run does not show an earlier failure.
  _failure.reset();
  try {
    VEXFeatureChange::Update(GetFeatures());
  } catch (const VEXError& error) {
    _failure = error.GetText();
    throw;
  }
}

void VEXUpdateUI::CreateReport(int) {
  constexpr std::uint64_t error = 0x10000000;
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  VEXFrmWindow* window = frame ? frame->GetMainWindow() : nullptr;
  // Leaving before the loop matters: without a window no untold failure is taken from a feature.
  if (!_failure || !window)
    return;
  VEXUnicodeString text;
  bool isInError = false;
  for (VEXSpecObject* feature : GetFeatures()) {
    isInError |= feature->GetError() != 0;
    // The text is taken before the error is tested, so features without an error are asked too.
    // Reasons "A" and "B" become two lines.
    if (const VEXUnicodeString reason = feature->TakeUntoldFailure(); feature->GetError() && !reason.IsEmpty())
      text = text.IsEmpty() ? reason : text + "\n" + reason;
  }
  // With a part among the elements, errors that have no untold text left are passed over silently;
  // for single features the text of the last run is shown again.
  if (text.IsEmpty() && isInError && std::any_of(_elements.begin(), _elements.end(), PartOf))
    return;
  if (text.IsEmpty()) // also when somebody who heard of the update has failed
    text = *_failure;
  auto* panel = new VEXDlgNotify(window, "UpdateReport", error);
  panel->DisplayBlocked(text, "Update");
  panel->RequestDelayedDestruction();
}
