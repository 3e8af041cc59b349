/*
 * Keeps one mode for the process and tells listeners of a change once, either right away or at a
 * later call with now set, even for the same mode.
 */
#include "VEXPHKSettings.h"

#include <utility>

#include "VEXFreshStart.h"

VEXPHKSettings* VEXPHKSettings::GetPHKSettings() {
  static VEXPHKSettings* const settings = new VEXPHKSettings;
  return settings;
}

void VEXPHKSettings::SetKeepMode(int mode, int now) {
  if (mode < 0 || mode > 5)
    return;
  if (std::exchange(_keepMode, mode) != mode)
    _isPublished = false;
  if (now && !std::exchange(_isPublished, true))
    DispatchCallbacks(KeepNoKeepModeCB());
}

namespace {
const VEXFreshStart freshKeepMode([] { VEXPHKSettings::GetPHKSettings()->SetKeepMode(0, 1); });
} // namespace
