#pragma once

#include "VEXISpecObject.h"

struct VEXGmoUtilitiesServices {
  static int IsFeatureInShapeBody(const VEXISpecObject_var&); // some father is the set of a solid
};
