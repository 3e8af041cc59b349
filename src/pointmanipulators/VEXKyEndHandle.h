#pragma once

#include <utility>

#include "VEXCleaner.h"
#include "VEXISO.h"
#include "VEXKy3DVisuHandle.h"

/// Takes the figure of a manipulator out of the view and ends it. While the event lasts, it stays readable.
inline void VEXKyEndHandle(VEXISO* interactiveSet, VEXKy3DVisuHandle*& handle) {
  VEXKy3DVisuHandle* ended = std::exchange(handle, nullptr);
  if (!ended)
    return;
  if (interactiveSet)
    interactiveSet->RemoveElement(ended);
  ended->SetFather(nullptr);
  ended->LogicalDeath();
  ended->RequestDelayedDestruction();
}

/// What a manipulator told its father of its moves with.
template <class... Notification> void VEXKyEndNotifications(Notification*&... notifications) {
  (VEXCleaner::DeleteOnTransactionEnd(std::exchange(notifications, nullptr)), ...);
}
