/*
 * Copies the path only once something has to be taken out of it; otherwise the same object comes
 * back, and null for null.
 */
#include "VEXKyWithoutCharacteristics.h"

#include "VEXICharacteristicAxis.h"
#include "VEXICharacteristicExtremity.h"
#include "VEXICharacteristicPlanarSubElement.h"

namespace {
// Copying a graphic path as a plain VEXPathElement would cut off its graphic part.
VEXPathElement_var CopyOf(VEXPathElement& path) {
  if (auto* picked = dynamic_cast<VEXGraphicPathElement*>(&path))
    return VEXPathElement_var::Take(new VEXGraphicPathElement(*picked));
  return VEXPathElement_var::Take(new VEXPathElement(path));
}
} // namespace

VEXPathElement_var VEXKyWithoutCharacteristics(VEXPathElement* path) {
  VEXPathElement_var bare(path);
  if (!path)
    return bare;
  for (const GUID& id : {VEXICharacteristicAxis::ClassId(), VEXICharacteristicExtremity::ClassId(),
                         VEXICharacteristicPlanarSubElement::ClassId()})
    if (const VEXBaseUnknown_var element = path->Search(id)) {
      // A second copy would bring back the elements already removed.
      if (bare == path)
        bare = CopyOf(*path);
      bare->RemoveElement(element);
    }
  return bare;
}
