#pragma once

#include <map>

#include "VEXGraphicAttributeSet.h"

/// Colours of one viewer that go before the palette.
class VEXColorMap {
public:
  void SetColor(int index, int r, int g, int b) {
    VEXGraphicAttributeSet& colour = _colours[static_cast<unsigned>(index)];
    colour.SetColorRGBA(static_cast<unsigned>(r), static_cast<unsigned>(g), static_cast<unsigned>(b));
  }
  /// The same with the colour that the viewer gives their index.
  VEXGraphicAttributeSet Apply(VEXGraphicAttributeSet attributes) const {
    const auto own = _colours.empty() ? _colours.end() : _colours.find(attributes.GetColor());
    if (own == _colours.end())
      return attributes;
    unsigned r, g, b, a;
    own->second.GetColorRGBA(r, g, b, a);
    attributes.SetColorRGBA(r, g, b, a);
    attributes.SetColor(255);
    return attributes;
  }

private:
  std::map<unsigned, VEXGraphicAttributeSet> _colours;
};
