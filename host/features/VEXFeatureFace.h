#pragma once

#include "VEXFillDictionary.h"
#include "VEXSpecObject.h"

/// Base of the data extensions through which features answer an interface. To give an interface to one type only, a
/// subclass declares `Extends` with the name of that type.
template <class Self, class Interface> class VEXFeatureFace : public VEXClass<Self, Interface> {
public:
  static constexpr const char* Extends = "VEXSpecObject";

protected:
  VEXSpecObject& Feature() const { return static_cast<VEXSpecObject&>(*this->GetImpl()); }
};

template <class Face, class Interface> VEXFillDictionary VEXBind() {
  return {Face::MetaObject(), Interface::MetaObject()};
}
