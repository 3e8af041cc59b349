#pragma once

#include <functional>
#include <vector>

#include "VEXKyGlobalUserSettings.h"

/// The options of the dashboard that each command has for itself: stored under its name, they are everybody's while it
/// runs. What was never stored is as everybody has it.
class VEXKyCommandOptions {
public:
  VEXKyCommandOptions(VEXKyGlobalUserSettings&, VEXSettingRepository* ofCommand, double scaleFactor,
                      bool withTemporaryAnalysis);
  void Apply(); // one announcement tells of all of them
  void Store();

private:
  struct Option {
    const char* key;
    int value; // in force
    std::function<void(int)> set;
  };
  std::vector<Option> GetOptions() const;
  bool OffersToKeepOriginals() const; // the dashboard does

  VEXKyGlobalUserSettings& _settings;
  VEXSettingRepository* _stored; // null possible
  const char* _stepKey;
  bool _withTemporaryAnalysis;
};
