#pragma once

#include "VEXVar.h"

/// Ends an agent that a command owns, and forgets it. While the event lasts, it stays readable.
template <class Agent> void VEXKyEndAgent(VEXVar<Agent>& agent) {
  if (const VEXVar<Agent> ended = std::exchange(agent, nullptr))
    ended->RequestDelayedDestruction();
}
