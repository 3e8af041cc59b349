#include "VEXPHKSettings.h"

VEXPHKSettings* VEXPHKSettings::GetPHKSettings() {
  static VEXPHKSettings* const settings = new VEXPHKSettings;
  return settings;
}

void VEXPHKSettings::SetKeepMode(int mode, int now) {
  if (mode < 0 || mode > 5 || mode == _keepMode)
    return;
  _keepMode = mode;
  if (now)
    DispatchCallbacks(KeepNoKeepModeCB());
}
