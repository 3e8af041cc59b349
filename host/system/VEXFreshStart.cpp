/*
 * Collects functions in a list made at first use, and runs them in order of registration.
 */
#include "VEXFreshStart.h"

#include <vector>

namespace {
std::vector<void (*)()>& All() {
  static auto& all = *new std::vector<void (*)()>;
  return all;
}
} // namespace

VEXFreshStart::VEXFreshStart(void (*begin)()) { All().push_back(begin); }

void VEXFreshStart::Run() {
  for (void (*begin)() : All())
    begin();
}
