/*
 * Composes the texts of input errors, either from a message catalogue or from the source location
 * of the refusal.
 */
#include "VEXInputError.h"

#include <cstring>

#include "VEXMsgCatalog.h"

namespace {

VEXString Describe(const std::source_location& place) {
  const char* folder = std::strrchr(place.file_name(), '/');
  return VEXString("Invalid input (") + (folder ? folder + 1 : place.file_name()) + ":" +
         VEXString(static_cast<int>(place.line())) + ")";
}

} // namespace

VEXInputError::VEXInputError(const VEXString& key, const VEXString& catalogue)
    : VEXError(VEXMsgCatalog::BuildMessage(catalogue, key, key)) {}

VEXFrFOpeInputError::VEXFrFOpeInputError(const std::source_location& place) : VEXInputError(Describe(place), "") {}
