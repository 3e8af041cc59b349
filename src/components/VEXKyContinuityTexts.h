#pragma once

#include <span>
#include <vector>

#include "VEXUnicodeString.h"

/// What these levels of continuity are called: with the ending ".MenuTitle" in menus, with ".DisplayedTitle" beside a
/// border.
std::vector<VEXUnicodeString> VEXKyContinuityTexts(std::span<const char* const> levels, const char* ending);
