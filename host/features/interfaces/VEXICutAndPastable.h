#pragma once

#include "VEXClass.h"

/// Takes features out of a part. Asked of its container.
class VEXICutAndPastable : public VEXClass<VEXICutAndPastable, VEXBaseUnknown> {
public:
  /// What goes with these features: themselves and all below them. Answers how many.
  virtual int Extract(VEXListValVEXBaseUnknown_var& features, VEXListValVEXBaseUnknown_var& all,
                      const char* format) = 0;
  virtual int Remove(VEXListValVEXBaseUnknown_var&, const char* format) = 0; // how many were there
};
using VEXICutAndPastable_var = VEXVar<VEXICutAndPastable>;
