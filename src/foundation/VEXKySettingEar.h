#pragma once

#include "VEXKyGlobalUserSettings.h"

/// Hears of changes of one setting, be they made alone or in a batch with others.
class VEXKySettingEar {
public:
  template <class S>
  void Open(S& listener, VEXKyGlobalUserSettings* settings, const char* event, VEXCallback<S> method) {
    for (const char* one : {event, static_cast<const char*>(VEXKyGlobalUserSettings::MultiModification)})
      _callbacks.push_back(listener.AddCallback(settings, one, method));
  }
  void Close(VEXEventSubscriber& listener) {
    for (const int callback : std::exchange(_callbacks, {}))
      listener.RemoveCallback(nullptr, callback);
  }

private:
  std::vector<int> _callbacks;
};
