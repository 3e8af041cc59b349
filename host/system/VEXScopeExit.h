#pragma once

#include <utility>

/// Runs a function when the block is left, however: for everything that has to be removed or freed by a call.
template <class F> class VEXScopeExit {
public:
  explicit VEXScopeExit(F atExit) : _atExit(std::move(atExit)) {}
  ~VEXScopeExit() { _atExit(); }
  VEXScopeExit(const VEXScopeExit&) = delete;
  VEXScopeExit& operator=(const VEXScopeExit&) = delete;

private:
  F _atExit;
};
