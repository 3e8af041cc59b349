#pragma once

#include <functional>
#include <string>
#include <vector>

#include "VEXCommand.h"

/// A father for what is looked at: takes every notification that reaches it.
class VEXWitness : public VEXClass<VEXWitness, VEXCommand> {
public:
  /// Sender and class of each since the last call: "XSpinner VEXDlgSpinnerModifyNotification".
  std::vector<std::string> Heard() { return std::exchange(_heard, {}); }
  /// Looks at each while it is delivered, the only time when its values count.
  void Then(std::function<void(VEXCommand*, VEXNotification*)> look) { _look = std::move(look); }

  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;

private:
  std::vector<std::string> _heard;
  std::function<void(VEXCommand*, VEXNotification*)> _look;
};
