/*
 * Stores the values an arrow was made from and writes them out as nested nodes. Set must come
 * before Dump, which otherwise writes the defaults. Both do nothing unless the dump is requested,
 * so a normal run neither copies nor writes the values.
 */
#include "VEXKyFixedArrowDumper.h"

#include "VEXSurfacicDumpController.h"

namespace {

constexpr const char* dumpName = "VEXKyDumpFixedArrowRep";

// Closes the node it opens, so the caller's nesting is unchanged.
void Write(const char* node, double x, double y, double z) {
  VEXSurfacicDumpController::Push(node);
  VEXSurfacicDumpController::Add("X", x);
  VEXSurfacicDumpController::Add("Y", y);
  VEXSurfacicDumpController::Add("Z", z);
  VEXSurfacicDumpController::Pull();
}

} // namespace

int VEXKyFixedArrowDumper::IsDumpRequested() {
  // The static keeps the first answer for the whole run, so a request made later goes unnoticed.
  static const int requested = VEXSurfacicDumpController::DumpIsRequest(dumpName) != 0;
  return requested;
}

void VEXKyFixedArrowDumper::Set(const VEXMathPointf& begin, const VEXMathDirectionf& direction, int length,
                                int headLength, int baseLength, int type, const VEXString& label) {
  if (!IsDumpRequested())
    return;
  _begin = begin, _direction = direction;
  _length = length, _head = headLength, _base = baseLength, _type = type;
  _label = label;
}

void VEXKyFixedArrowDumper::Dump() const {
  if (!IsDumpRequested())
    return;
  using Controller = VEXSurfacicDumpController;
  // Stays open around all the nodes below, and the last Pull closes it.
  Controller::Push("___ArrowGP___" + _label);
  Controller::Add("ArrowGP_Param_Dumper", dumpName);
  Write("Begin", _begin.x, _begin.y, _begin.z);
  Write("Direction", _direction.x, _direction.y, _direction.z);
  Controller::Push("Dimensions");
  Controller::Add("length_in_mm", _length);
  Controller::Add("length_arrow", _head);
  Controller::Add("length_base", _base);
  Controller::Pull();
  Controller::Push("Arrow_type");
  Controller::Add("type", _type);
  Controller::Pull();
  Controller::Pull();
}
