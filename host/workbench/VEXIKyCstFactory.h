#pragma once

#include "VEXISpecObject.h"

/// A tag on the feature below which the constraints of a part stand.
class VEXIKyCstRootNode : public VEXClass<VEXIKyCstRootNode, VEXBaseUnknown> {};
using VEXIKyCstRootNode_var = VEXVar<VEXIKyCstRootNode>;

/// Makes constraints and the blocks that apply them.
class VEXIKyCstFactory : public VEXClass<VEXIKyCstFactory, VEXBaseUnknown> {
public:
  virtual VEXIKyCstRootNode_var CreateRootNode(int) = 0;
  virtual VEXBaseUnknown_var CreateBloc(int type, const VEXBaseUnknown_var&, const VEXBaseUnknown_var&,
                                        const VEXBaseUnknown_var&) = 0;
  virtual void AttachToBloc(const VEXISpecObject_var& constraint, const VEXBaseUnknown_var& bloc) = 0;
  /// Continuity bits 1, 2, 4, 8: position, tangency, curvature, its change.
  virtual VEXISpecObject_var CreateMatch(const VEXISpecObject_var& source, const VEXISpecObject_var& target,
                                         int continuity) = 0;
};
using VEXIKyCstFactory_var = VEXVar<VEXIKyCstFactory>;
