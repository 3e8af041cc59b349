/*
 * Holds the targets of a snap and the place in the grid that is to be snapped, and passes mouse
 * notifications to the running selection while the component is disabled.
 */
#include "VEXKySnapVisuExt.h"

#include <cstdlib>

#include "VEXCommandSelector.h"

VEXKySnapVisuExt::~VEXKySnapVisuExt() { std::free(_snapTargets); }

HRESULT VEXKySnapVisuExt::FreezeSnapSelection(unsigned char freeze, unsigned char confirm) {
  // The old targets go even if the flags are not both 1; the frozen place then stays as it was.
  SetSnapTarget(nullptr, -1);
  return freeze == 1 && confirm == 1 ? GetSelPosition(_frozenRow, _frozenColumn) : E_FAIL;
}

HRESULT VEXKySnapVisuExt::SetSnapTarget(VEXMathPoint* targets, int count) {
  if (targets != _snapTargets)
    std::free(_snapTargets);
  _snapTargets = targets;
  _snapTargetCount = count;
  return S_OK;
}

HRESULT VEXKySnapVisuExt::SendNotificationToSelector(VEXNotification* notification) {
  VEXCommandSelector* selector = IsEnabled() ? nullptr : VEXCommandSelector::GetCommandSelectorInstance();
  if (!selector)
    return E_FAIL;
  SendNotification(selector, notification);
  return S_OK;
}
