#include "VEXUpdateUI.h"

#include "VEXApplicationFrame.h"
#include "VEXDlgNotify.h"
#include "VEXError.h"
#include "VEXFeatureChange.h"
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

void VEXUpdateUI::AddElement(const VEXISpecObject_var& feature) {
  if (feature)
    _elements.push_back(feature);
}

void VEXUpdateUI::Run() {
  std::vector<VEXSpecObject*> features;
  for (const VEXISpecObject_var& element : _elements) {
    VEXSpecObject* feature = static_cast<VEXSpecObject*>(element->GetImpl());
    if (VEXVar<VEXIPrtPart>(element) && feature->GetPartContainer())
      for (const VEXSpecObject_var& member : feature->GetPartContainer()->GetFeatures())
        features.push_back(member);
    else
      features.push_back(feature);
  }
  _failure.reset();
  try {
    VEXFeatureChange::Update(features);
  } catch (const VEXError& error) {
    _failure = error.GetText();
    throw;
  }
}

void VEXUpdateUI::CreateReport(int) {
  constexpr std::uint64_t error = 0x10000000;
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  VEXFrmWindow* window = frame ? frame->GetMainWindow() : nullptr;
  if (!_failure || !window)
    return;
  auto* panel = new VEXDlgNotify(window, "UpdateReport", error);
  panel->DisplayBlocked(*_failure, "Update");
  panel->RequestDelayedDestruction();
}
