// A library with a class of its own, whose symbols nobody else sees.

#include "VEXBaseUnknown.h"
#include "VEXClass.h"

namespace {
class PLUGIN : public VEXClass<PLUGIN, VEXBaseUnknown> {};
} // namespace

extern "C" [[gnu::visibility("default")]] const char* NameOfClass() { return PLUGIN::ClassName(); }
