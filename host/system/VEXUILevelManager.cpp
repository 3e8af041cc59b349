/*
 * Keeps the names of the levels that are on in one shared set. A name that is absent counts as
 * off, so null and unknown names read as 0.
 */
#include "VEXUILevelManager.h"

#include <set>
#include <string>

#include "VEXFreshStart.h"

namespace {
std::set<std::string, std::less<>>& ActiveLevels() {
  // Allocated once and never deleted, so it stays usable while other statics are destroyed.
  static auto& levels = *new std::set<std::string, std::less<>>;
  return levels;
}
const VEXFreshStart freshStart([] { ActiveLevels().clear(); });
} // namespace

int VEXUILevelManager::IsActive(const char* level) { return level && ActiveLevels().contains(level); }

void VEXUILevelManager::SetActive(const char* level, int active) {
  if (active)
    ActiveLevels().insert(level);
  else
    ActiveLevels().erase(level);
}
