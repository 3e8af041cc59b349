#pragma once

#include "VEXKyErrorManager.h"
#include "VEXXHContext.h"

/// Runs what other libraries do within a command. People are told what fails there, and the command goes on, or else it
/// would stay in a state that nothing leads out of. False: it failed.
template <class Act> bool VEXKyTellErrors(Act act) {
  return VEXXHContext::Run(std::move(act), [](const VEXError& error) {
    const VEXKyErrorManager shown(error.GetText(), MessageType::Error);
  });
}
