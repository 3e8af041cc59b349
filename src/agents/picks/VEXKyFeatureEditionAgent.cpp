/*
 * Answers null for a path whose feature says that it isn't editable; a feature without that
 * interface counts as editable and goes to the base check.
 */
#include "VEXKyFeatureEditionAgent.h"

#include "VEXIKyEditableFeature.h"
#include "VEXISpecObject.h"

VEXPathElement* VEXKyFeatureEditionAgent::CheckPath(VEXPathElement* path, int mode) {
  const VEXISpecObject_var feature = path;
  int isEditable = 1;
  if (const VEXIKyEditableFeature_var itself = feature)
    itself->IsEditable(isEditable);
  return isEditable == 1 ? VEXPathElementAgent::CheckPath(path, mode) : nullptr;
}
