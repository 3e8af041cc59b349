/*
 * Keeps a global pointer to the manager built last, until that one is destroyed.
 */
#include "VEXColorManager.h"

namespace {
VEXColorManager* theManager = nullptr;
} // namespace

VEXColorManager::VEXColorManager() { theManager = this; }

VEXColorManager::~VEXColorManager() {
  if (theManager == this)
    theManager = nullptr;
}

VEXColorManager* VEXColorManager::GetColorManager() { return theManager; }
