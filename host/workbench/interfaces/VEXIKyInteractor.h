#pragma once

#include "VEXClass.h"

class VEXCommand;
class VEXNotification;

/// A handle in the 3D view.
class VEXIKyInteractor : public VEXClass<VEXIKyInteractor, VEXBaseUnknown> {
public:
  virtual HRESULT CleanDependencies() = 0;
  virtual HRESULT Enable(VEXCommand*, VEXNotification*) = 0;
  virtual HRESULT Disable(VEXCommand*, VEXNotification*) = 0;
  virtual HRESULT SetShowMode(unsigned char) = 0; // 1 shown, 0 hidden
};
using VEXIKyInteractor_var = VEXVar<VEXIKyInteractor>;
