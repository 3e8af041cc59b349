/*
 * Takes a value from an activation on the background of a 3D view. The base class decodes first:
 * if it recognizes an element, the value is cleared, and only otherwise is the click tested for
 * the background.
 */
#include "VEXKyEmptyAgent.h"

#include "VEX3DIndicator.h"
#include "VEXVizViewer.h"
#include "VEXVueNotification.h"

namespace {

// A null sender passes here, but the cast to VEX3DIndicator in DecodeNotification still stops it.
bool IsBackground(VEXCommand* sender) {
  if (!sender)
    return true;
  const auto* indicator = dynamic_cast<VEXIndicator*>(sender);
  VEXVizViewer* viewer = indicator && indicator->GetViewpoint() ? indicator->GetViewpoint()->GetViewer() : nullptr;
  return viewer && viewer->GetBackgroundIndicator() == indicator;
}
} // namespace

VEXKyEmptyAgent::VEXKyEmptyAgent(const VEXString& name) : VEXClass(name, nullptr, 0x200000000) {
  SetBehaviorOnNotify(VEXActivate::ClassName(), 1);
}

void* VEXKyEmptyAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  if (!_isActive)
    return nullptr;
  if (VEXPathElementAgent::DecodeNotification(sender, notification))
    SetValue(nullptr);
  else if (notification && notification->IsAKindOf(VEXActivate::ClassName()) && !(GetModifier() & VEXControl) &&
           IsBackground(sender) && dynamic_cast<VEX3DIndicator*>(sender))
    Accept(notification);
  // Null in every case, even after a click was accepted.
  return nullptr;
}

HRESULT VEXKyEmptyAgent::GetSelection(VEXSO*& selection) {
  selection = new VEXSO;
  return S_OK;
}

HRESULT VEXKyEmptyAgent::GetModifierKey(int& key) {
  key = GetModifier();
  return S_OK;
}
