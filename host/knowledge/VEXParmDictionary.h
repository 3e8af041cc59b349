#pragma once

#include "VEXIPqxParm.h"

/// Where magnitudes and the factory of free parameters are found. Any of them may be missing.
class VEXParmDictionary {
public:
  static VEXIPqxMagnitude_var LengthType() { return FindMagnitude("LENGTH"); }
  static VEXIPqxMagnitude_var AngleType() { return FindMagnitude("ANGLE"); }
  static VEXIPqxMagnitude_var FindMagnitude(const char* name);
  static VEXIPqxParmFactory_var GetVolatileFactory(); // its parameters belong to nobody but their holders
};
