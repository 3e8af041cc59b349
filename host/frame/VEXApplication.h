#pragma once

#include "VEXInteractiveApplication.h"

class VEXApplication {
public:
  static VEXInteractiveApplication* MainApplication(); // null without an application
};
