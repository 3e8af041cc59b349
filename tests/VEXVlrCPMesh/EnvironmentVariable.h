#pragma once

#include <cstdlib>

/// Set to 1 while this is there.
struct EnvironmentVariable {
  explicit EnvironmentVariable(const char* name) : name(name) { setenv(name, "1", 1); }
  ~EnvironmentVariable() { unsetenv(name); }
  const char* name;
};
