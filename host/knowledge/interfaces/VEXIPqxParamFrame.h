#pragma once

#include "VEXDlgFrame.h"

enum VEXPqxFrameOption { VEXPqxNoRename = 1, VEXPqxWithSpinner = 2, VEXPqxNoLabel = 4 };

/// Makes fields in which a parameter is typed.
class VEXIPqxParamFrame : public VEXClass<VEXIPqxParamFrame, VEXBaseUnknown> {
public:
  /// A frame that shows the parameter in the user's units, and changes it. The parent ends it.
  virtual VEXDlgFrame* CreateEditorFrame(VEXDialog* parent, const VEXString& name, int options) = 0;
};
using VEXIPqxParamFrame_var = VEXVar<VEXIPqxParamFrame>;
