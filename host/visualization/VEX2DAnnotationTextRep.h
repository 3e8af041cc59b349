#pragma once

#include "VEX2DRep.h"
#include "VEXAnchorPoint.h"
#include "VEXUnicodeString.h"

/// One text in a flat view. Its anchor lies on the origin.
class VEX2DAnnotationTextRep : public VEXClass<VEX2DAnnotationTextRep, VEX2DRep> {
public:
  VEX2DAnnotationTextRep(const VEXMathPoint2Df& origin, const VEXUnicodeString& text,
                         VEXAnchorPoint anchor = VEXBottomLeft);
  const VEXUnicodeString& GetText() const { return _text; }
  void DrawShading(VEXRender&, int) override;

private:
  VEXMathPoint2Df _origin;
  VEXUnicodeString _text;
  VEXAnchorPoint _anchor;
};
