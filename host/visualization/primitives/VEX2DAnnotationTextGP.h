#pragma once

#include <optional>

#include "VEXGraphicPrimitive.h"
#include "VEXRender.h"

/// A text in a flat view, in a box with a colour and a border of its own when they are given.
class VEX2DAnnotationTextGP : public VEXClass<VEX2DAnnotationTextGP, VEXGraphicPrimitive> {
public:
  VEX2DAnnotationTextGP(const VEXMathPoint2Df& point, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                        float size = 0, int background = 0, const VEXGraphicAttributeSet* box = nullptr,
                        const VEXGraphicAttributeSet* border = nullptr)
      : _point(point), _text(text), _anchor(anchor), _size(size), _background(background),
        _box(box ? std::optional(*box) : std::nullopt), _border(border ? std::optional(*border) : std::nullopt) {}
  const VEXUnicodeString& GetText() const { return _text; }

protected:
  void DrawOn(VEXRender& render) override {
    render.Draw2DText(&_point.x, _text, _anchor, _size, _background, _box ? &*_box : nullptr,
                      _border ? &*_border : nullptr);
  }

private:
  VEXMathPoint2Df _point;
  VEXUnicodeString _text;
  VEXAnchorPoint _anchor;
  float _size;
  int _background;
  std::optional<VEXGraphicAttributeSet> _box, _border;
};
