#pragma once

#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "VEXDlgWindow.h"
#include "VEXEventScope.h"
#include "VEXVizViewer.h"

// What the acts of the driver have in common.
namespace vex_driver {

[[noreturn]] inline void Refuse(const std::string& why) { throw std::runtime_error(why); }

/// Within an act, which draws at its end, nothing is drawn yet.
inline void DrawUnlessWithinAct() {
  if (!VEXEventScope::IsOpen())
    VEXVizViewer::DrawMarked();
}

/// One act of a hand: on return all that it causes is done and drawn.
template <class F> auto Act(F act) {
  const auto event = [&] {
    const VEXEventScope scope;
    return act();
  };
  if constexpr (std::is_void_v<std::invoke_result_t<F>>) {
    event();
    DrawUnlessWithinAct();
  } else {
    const auto result = event();
    DrawUnlessWithinAct();
    return result;
  }
}

/// The windows that are none of the application or on a document. The last shown stands last.
std::vector<VEXDlgWindow*> Panels();

} // namespace vex_driver
