/*
 * Lets a factory work on the container of the document it was given or, without one, on the
 * container that it extends, and removes features through their life cycle interface.
 */
#pragma once

#include "LifeCycleObject.h"
#include "VEXDocument.h"

/// Base of the factories that the container of a part answers.
template <class Self, class Interface> class VEXKyContainerFactory : public VEXClass<Self, Interface> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  void SetDocument(VEXDocument* document) override { _document = document; }

protected:
  VEXPartContainer& Container() const {
    return _document ? *_document->GetPartContainer() : *static_cast<VEXPartContainer*>(this->GetImpl());
  }
  static HRESULT RemoveFeature(const VEXISpecObject_var& feature) {
    const LifeCycleObject_var life(feature);
    // A feature that does not offer the interface fails like one whose removal is refused.
    return life && life->remove() ? S_OK : E_FAIL;
  }

private:
  VEXDocument_var _document;
};
