/*
 * Looks up one catalogue message for each level, in the given order, under a key joined from
 * TypeOfContinuity, the level and the ending.
 */
#include "VEXKyContinuityTexts.h"

#include "VEXMsgCatalog.h"

std::vector<VEXUnicodeString> VEXKyContinuityTexts(std::span<const char* const> levels, const char* ending) {
  std::vector<VEXUnicodeString> texts;
  for (const char* level : levels)
    texts.push_back(
        VEXMsgCatalog::BuildMessage("VEXKyContinuityModification", VEXString("TypeOfContinuity") + level + ending));
  return texts;
}
