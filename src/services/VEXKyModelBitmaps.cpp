/*
 * Builds names and paths of icons. FindImagePath puts the mark for the type into the name, joins
 * it with a folder and searches for the graphic, falling back to the bare name when the search
 * finds nothing.
 */
#include "VEXEnvironment.h"
#include "VEXKyFindGraphic.h"
#include "VEXKyModelServices.h"

namespace {

constexpr int LongestPath = 259;

VEXString Join(const VEXString& folder, const VEXString& name) {
  // A longer path comes back as an empty string, not cut short.
  const VEXString path = VEXMakePath(folder, name);
  return path.GetLength() > LongestPath ? VEXString() : path;
}

} // namespace

VEXString BuildIconName(const VEXString& name, VEXKyPathType type) {
  struct Variant {
    VEXKyPathType type;
    const char *mark, *before;
  };
  VEXString built = name;
  // Without the separator the name stays unmarked.
  for (const Variant& variant : {Variant{VEXKyP2Icon, "P2", "."}, {VEXKyFIcon, "F", "_"}, {VEXKyPIcon, "P", "_"}})
    if (const int position = name.Find(variant.before); type == variant.type && position)
      built.Insert(variant.mark, position);
  return built;
}

VEXString AddPrefix(const VEXString& name, const char* prefix) { return Join(prefix, name); }

VEXString FindImagePath(const VEXString& name, VEXKyPathType type) {
  const VEXString file = Join("normal", BuildIconName(name, type));
  const VEXString path = VEXKyFindGraphic(file);
  return path.IsEmpty() ? name : path;
}
