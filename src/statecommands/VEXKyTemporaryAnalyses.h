#pragma once

#include "VEXISpecObject.h"
#include "VEXKySettingEar.h"

class VEXIKyDynAnalysisRootNode;

/// Tells the analyses that people make for the time of a command from those that they keep: temporary is what comes
/// below the part's node of analyses while the option of that name is on. All else is their own.
class VEXKyTemporaryAnalyses : public VEXClass<VEXKyTemporaryAnalyses, VEXEventSubscriber> {
public:
  void Watch(const VEXISpecObject_var& part,
             VEXKyGlobalUserSettings*); // from now on; null: no more. What is there stays.
  void Remove();

private:
  void OptionChanged(const char*, void*, VEXNotification*, void*, int) { Sort(); }
  void Sort(); // what has come since the last time, by the option as it was
  VEXVar<VEXIKyDynAnalysisRootNode> FindNode() const;

  VEXISpecObject_var _part;
  VEXVar<VEXKyGlobalUserSettings> _settings;
  VEXKySettingEar _optionEar;
  bool _isOptionOn = false;
  VEXListValVEXISpecObject_var _own, _temporary; // also those taken back since: they may return
};
