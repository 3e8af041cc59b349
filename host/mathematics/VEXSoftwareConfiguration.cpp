/*
 * Keeps a plain list of modification ids and levels in which an id occurs at most once: adding
 * skips an id that is already there, and setting erases the old entry before it appends the new
 * one.
 */
#include "VEXSoftwareConfiguration.h"

void VEXSoftwareConfiguration::AddModification(const VEXSoftwareModification& modification) {
  for (const Entry& entry : _levels)
    if (entry.id == modification.GetId())
      return;
  _levels.push_back({modification.GetId(), modification.GetCurrentLevel()});
}

int VEXSoftwareConfiguration::GetModificationLevel(const VEXSoftwareModification& modification) const {
  for (const Entry& entry : _levels)
    if (entry.id == modification.GetId())
      return entry.level;
  return 0;
}

void VEXSoftwareConfiguration::SetModificationLevel(const VEXSoftwareModification& modification, int level) {
  std::erase_if(_levels, [&](const Entry& entry) { return entry.id == modification.GetId(); });
  _levels.push_back({modification.GetId(), level});
}
