#pragma once

#include "VEX3DManipulator.h"

/// A manipulator that can be switched to other styles. Lent to a handle, it switches that.
class VEXKy3DStyleManipulator : public VEXClass<VEXKy3DStyleManipulator, VEX3DManipulator> {
public:
  using VEXClass::VEXClass;
  HRESULT GetStyles(ManipulationStyle& first, ManipulationStyle& second) const {
    first = _firstStyle, second = _secondStyle;
    return S_OK;
  }
  HRESULT SetStyles(ManipulationStyle first, ManipulationStyle second) {
    _firstStyle = first, _secondStyle = second;
    return S_OK;
  }
};
