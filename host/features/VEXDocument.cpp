/*
 * Sets up a document with its geometry factory and part container, and clears the container in the
 * destructor's body, while both members still exist.
 */
#include "VEXDocument.h"

#include "VEXFeatureTypes.h"

VEXDocument::VEXDocument()
    : _factory(VEXGeoFactory_var::Take(new VEXGeoFactory)),
      _container(VEXPartContainer_var::Take(new VEXPartContainer(this))) {}

VEXDocument::~VEXDocument() { _container->Clear(); }

VEXDocument* VEXDocument::CreatePart(const VEXUnicodeString& name) {
  auto* document = new VEXDocument;
  document->_container->Create(VEXFeatureTypes::Part(), name);
  return document;
}
