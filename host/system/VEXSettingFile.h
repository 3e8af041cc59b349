#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "VEXSysSettingRepository.h"

/// The text files in which settings outlive a process, one line a setting.
namespace VEXSettingFile {

using Entries = std::vector<std::pair<std::string, VEXSettingValue>>;

/// A name as part of the name of a file: every character but letters, digits, "_" and "-" is encoded, so it never
/// leaves the folder.
std::string NameOf(std::string_view);

/// Where the repository of this name is kept; empty when nothing is.
std::string PathOf(const std::string& repository);

/// False when there is a file that cannot be read. Damaged lines are passed over.
bool Read(const std::string& path, Entries&);

/// Replaces the file as a whole; false, and the former file stays, when that fails.
bool Write(const std::string& path, const Entries&);

} // namespace VEXSettingFile
