/*
 * Keeps a text with its place and look, and hands them to the render unchanged at each draw.
 */
#pragma once

#include "VEXGraphicPrimitive.h"
#include "VEXRender.h"

/// A text at a point in space.
class VEX3DAnnotationTextGP : public VEXClass<VEX3DAnnotationTextGP, VEXGraphicPrimitive> {
public:
  VEX3DAnnotationTextGP(const VEXMathPointf& point, const VEXUnicodeString& text, VEXAnchorPoint anchor, float size = 0,
                        int background = 0)
      : _point(point), _text(text), _anchor(anchor), _size(size), _background(background) {}
  const VEXUnicodeString& GetText() const { return _text; }

protected:
  // The point goes over as a pointer to its x, so y and z must follow it directly in memory.
  void DrawOn(VEXRender& render) override { render.Draw3DText(&_point.x, _text, _anchor, _size, _background); }

private:
  VEXMathPointf _point;
  VEXUnicodeString _text;
  VEXAnchorPoint _anchor;
  float _size;
  int _background;
};
