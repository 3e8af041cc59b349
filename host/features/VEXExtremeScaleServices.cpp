/*
 * Looks up a document's scale factor, from its factory or by way of a part's document, and takes 1
 * where something on the way is null, so that lengths stay unchanged.
 */
#include "VEXExtremeScaleServices.h"

#include "VEXDocument.h"
#include "VEXILinkableObject.h"

double VEXExtremeScaleServices::GetScaleFactor(VEXGeoFactory* factory) {
  return factory ? factory->GetScaleFactor() : 1;
}

double VEXExtremeScaleServices::GetScaleFactor(const VEXISpecObject_var& part) {
  const VEXILinkableObject_var links(part);
  return links && links->GetDocument() ? GetScaleFactor(links->GetDocument()->GetGeoFactory()) : 1;
}

double VEXExtremeScaleServices::ScaleTheValue(double value, const VEXIPrtContainer_var& container) {
  return container ? value * GetScaleFactor(container->GetPart()) : value;
}
