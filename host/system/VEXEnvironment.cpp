/*
 * Reads environment variables and looks for files along a list of folders, asking the system anew
 * at each call.
 */
#include "VEXEnvironment.h"

#include <cstdlib>
#include <cstring>
#include <filesystem>

int VEXGetEnvValue(const char* name, char** value) {
  const char* found = VEXGetEnv(name);
  if (!found)
    return 1;
  if (value)
    *value = strdup(found);
  return 0;
}

const char* VEXGetEnv(const char* name) { return name ? std::getenv(name) : nullptr; }

VEXString VEXMakePath(const VEXString& folder, const VEXString& name) {
  // Without relative_path a rooted name would replace the folder: "/a" and "/b" give "/a/b" here,
  // not "/b".
  return (std::filesystem::path(folder.ConvertToChar()) / std::filesystem::path(name.ConvertToChar()).relative_path())
      .c_str();
}

VEXString VEXFindPath(const VEXString& name, const char* folders) {
  if (!folders || name.IsEmpty())
    return {};
  for (const char* folder = folders; *folder;) {
    const std::size_t length = std::strcspn(folder, ":;");
    const VEXString path = VEXMakePath(std::string(folder, length).c_str(), name);
    std::error_code problem;
    if (length > 0 && std::filesystem::is_regular_file(path.ConvertToChar(), problem))
      return path;
    // Steps over the separator but never past the terminating zero, which ends the loop.
    folder += length + (folder[length] != '\0');
  }
  return {};
}
