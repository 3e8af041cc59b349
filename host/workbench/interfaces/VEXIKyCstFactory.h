/*
 * Declares the calls that make constraints and the blocks they are attached to, all handed out as
 * handles.
 */
#pragma once

#include "VEXClass.h"
#include "VEXIKyCstRootNode.h"
#include "VEXISpecObject.h"

/// Makes constraints. Asked of the container of a part.
class VEXIKyCstFactory : public VEXClass<VEXIKyCstFactory, VEXBaseUnknown> {
public:
  virtual VEXIKyCstRootNode_var CreateRootNode(int) = 0;
  // Test the result before it goes to AttachToBloc as the bloc.
  virtual VEXBaseUnknown_var CreateBloc(int type, const VEXBaseUnknown_var&, const VEXBaseUnknown_var&,
                                        const VEXBaseUnknown_var&) = 0; // null possible
  virtual void AttachToBloc(const VEXISpecObject_var&, const VEXBaseUnknown_var& bloc) = 0;
  // Source and target have the same type, so swapped arguments still compile and exchange their
  // roles.
  virtual VEXISpecObject_var CreateMatch(const VEXISpecObject_var& source, const VEXISpecObject_var& target,
                                         int continuity) = 0;
};
using VEXIKyCstFactory_var = VEXVar<VEXIKyCstFactory>;
