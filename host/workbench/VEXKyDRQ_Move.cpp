#include "VEXClass.h"

/// Nothing by itself: libraries extend it by what the compass does while a hand drags it, which makes it by its name.
class VEXKyDRQ_Move : public VEXClass<VEXKyDRQ_Move, VEXBaseUnknown> {
public:
  static VEXBaseUnknown* CreateItself() { return new VEXKyDRQ_Move; }
};

namespace {
const VEXMetaClass* const known = VEXKyDRQ_Move::MetaObject();
}
