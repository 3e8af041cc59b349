/*
 * Runs one update over the given features: the update object is set up and filled first, then run,
 * then asked for its report, and released on leaving. Without that object nothing happens.
 */
#include "VEXKyUpdateFeatures.h"

#include "VEXScopeExit.h"
#include "VEXUpdateUI.h"
#include "VEXXHContext.h"

void VEXKyUpdateFeatures(const std::vector<VEXISpecObject_var>& features, int report, bool keepsFormerReport) {
  VEXUpdateUI* update = VEXUpdateUI::CreateUpdateUI();
  if (!update)
    return;
  const VEXScopeExit end([update] { update->Release(); });
  update->SetAction(1);
  if (keepsFormerReport)
    update->SetDestroyOldReport(0);
  for (const VEXISpecObject_var& feature : features)
    update->AddElement(feature);
  VEXXHContext::Run([update] { update->Run(); });
  if (report)
    update->CreateReport(report);
}
