#pragma once

#include "VEXNotification.h"

/// Tells a command that it rests while another one of the same panel works.
class VEXKyParallelNotifyDesactivate : public VEXClass<VEXKyParallelNotifyDesactivate, VEXNotification> {
public:
  using VEXClass::VEXClass;
};
