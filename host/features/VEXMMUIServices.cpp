/*
 * Both lookups query the object for an interface and answer with a null handle or an empty name
 * when it has none.
 */
#include "VEXMMUIServices.h"

#include "VEXIAlias.h"
#include "VEXIMechanicalFeature.h"
#include "VEXPathElement.h"

VEXISpecObject_var VEXMMUIServices::GetPart(VEXBaseUnknown* object) {
  const VEXIMechanicalFeature_var feature(object);
  return feature ? feature->GetPart() : VEXISpecObject_var();
}

VEXUnicodeString VEXMMUIServices::GetDisplayName(VEXPathElement* path, int) {
  const VEXIAlias_var named(path);
  return named ? named->GetAlias() : VEXUnicodeString();
}
