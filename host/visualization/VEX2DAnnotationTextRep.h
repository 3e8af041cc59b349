#pragma once

#include "VEX2DRep.h"
#include "VEXUnicodeString.h"

/// One text in a flat view. It begins at its origin.
class VEX2DAnnotationTextRep : public VEXClass<VEX2DAnnotationTextRep, VEX2DRep> {
public:
  VEX2DAnnotationTextRep(const VEXMathPoint2Df& origin, const VEXUnicodeString& text, int = 0);
  const VEXUnicodeString& GetText() const { return _text; }
  void DrawShading(VEXRender&, int) override;

private:
  VEXMathPoint2Df _origin;
  VEXUnicodeString _text;
};
