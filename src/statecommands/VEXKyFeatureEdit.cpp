/*
 * Builds the table for each activation; an unknown feature gets null.
 */
#include "VEXKyFeatureEdit.h"

#include "VEXKyFeatureBehavior.h"

VEXCommand* VEXKyFeatureEdit::Activate(VEXPathElement* path) {
  return VEXKyFeatureBehavior().Knows(GetImpl()) ? CreateEditCommand(path) : nullptr;
}
