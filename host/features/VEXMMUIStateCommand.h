#pragma once

#include "VEXISpecObject.h"
#include "VEXStateCommand.h"

/// A command that works in the edited part.
class VEXMMUIStateCommand : public VEXClass<VEXMMUIStateCommand, VEXStateCommand> {
public:
  using VEXClass::VEXClass;
  VEXISpecObject_var GetPart() const; // null without an open part
};
using VEXMMUIStateCommand_var = VEXVar<VEXMMUIStateCommand>;
