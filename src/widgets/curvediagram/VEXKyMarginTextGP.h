#pragma once

#include "VEXDynamicGP.h"

/// A text in the margin of a flat view, beside a point. Where the margin is too narrow it stands as the second anchor
/// says.
class VEXKyMarginTextGP : public VEXDynamicGP {
public:
  VEXKyMarginTextGP(const VEXMathPoint2Df& point, const VEXUnicodeString& text, VEXAnchorPoint inMargin,
                    VEXAnchorPoint withoutRoom)
      : _point(point), _text(text), _inMargin(inMargin), _withoutRoom(withoutRoom) {}
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

private:
  const VEXMathPoint2Df _point;
  const VEXUnicodeString _text;
  const VEXAnchorPoint _inMargin, _withoutRoom;
};
