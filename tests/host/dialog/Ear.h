/*
 * Records the notifications that reach a father, so that tests can compare them as text. Each is
 * written down before the optional hook runs and goes no further up, and Heard hands the lines
 * over and starts afresh.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "VEXCommand.h"
#include "VEXDialog.h"

/// A father that takes all it hears, written as "name event": "spinner SpinnerModify".
struct Ear : VEXCommand {
  std::vector<std::string> heard;
  std::function<void(VEXCommand*, VEXNotification*)> then;

  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification* notification) override {
    std::string event = notification->IsA();
    // The two ends are 6 and 12 characters long, 18 together: VEXDlgSpinnerModifyNotification has
    // 31, which leaves the 13 of SpinnerModify.
    if (event.starts_with("VEXDlg") && event.ends_with("Notification"))
      event = event.substr(6, event.size() - 18);
    heard.push_back(sender->GetName().ConvertToChar() + (" " + event));
    if (then)
      then(sender, notification);
    return VEXNotifDontTransmit;
  }
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
};

using Events = std::vector<std::string>;
