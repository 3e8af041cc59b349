/*
 * Finds a bitmap's file in the folders of an environment variable or, without one, in the
 * resources installed near the library, a place looked up once per process.
 */
#include "VEXKyFindGraphic.h"

#include <dlfcn.h>

#include <filesystem>

#include "VEXEnvironment.h"

namespace {

/// "share/VEXVorlineResources" of the folder that the library was installed into, which is at most three levels up.
std::string FindInstalledFolder() {
  Dl_info library;
  if (!dladdr(reinterpret_cast<void*>(&VEXKyFindGraphic), &library) || !library.dli_fname)
    return {};
  std::error_code failure;
  std::filesystem::path folder = std::filesystem::absolute(library.dli_fname, failure).parent_path();
  for (int level = 0; level < 3; ++level) {
    // Climbs before it looks, so the library's own folder isn't tried: /a/b/c/lib.so leads to
    // tries under /a/b, /a and /.
    folder = folder.parent_path();
    const std::filesystem::path shared = folder / "share/VEXVorlineResources";
    if (std::filesystem::is_directory(shared, failure))
      return shared.string();
  }
  return {};
}

} // namespace

VEXString VEXKyFindGraphic(const VEXString& name) {
  static const std::string installed = FindInstalledFolder();
  const char* folders = VEXGetEnv("VEXGraphicPath");
  return VEXFindPath(name, folders ? folders : installed.c_str());
}
