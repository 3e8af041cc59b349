#pragma once

#include "VEXBody.h"

/// A body that is about to cut another one is marked as such, until one of the two leaves the part.
struct VEXTopCutting {
  static void ActivateCutting(VEXBody* cut, VEXBody* body, int = 0);
  static void DesactivateCutting(VEXBody* cut);
  static int IsActive(const VEXBody* cut);
  static std::vector<VEXBody*> GetActive(const VEXBody* body); // those that are about to cut it
};
