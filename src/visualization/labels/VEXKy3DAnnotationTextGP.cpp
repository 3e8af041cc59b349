/*
 * Draws a text at an offset from its point, the offset being a direction times a length in
 * millimetres of the screen. DrawFigure gets the direction from FindWay, then draws the pick zone,
 * the leader and the text. With a direction of the model FindWay may also replace _anchor, so it
 * has to run before the text is drawn.
 */
#include "VEXKy3DAnnotationTextGP.h"

#include "VEXKyLabels.h"
#include "VEXKyPickZone.h"

VEXKy3DAnnotationTextGP::VEXKy3DAnnotationTextGP(const VEXMathPoint& point, const VEXUnicodeString& text,
                                                 const VEXKyLabelShift& shift, VEXAnchorPoint anchor, float size,
                                                 int background, unsigned char withLeader)
    : _point(point), _text(text), _shift(shift), _anchor(anchor), _size(size), _background(background),
      _hasLeader(withLeader != 0) {}

VEXMathVector2Df VEXKy3DAnnotationTextGP::FindWay(const VEXKyScreenFrame& frame) {
  if (_shift.IsOnScreen())
    return VEXMathVector2Df(_shift.GetOnScreen());
  const VEXMathVector2D way = frame.GetWay(_shift.GetInModel());
  if (way == VEXMathVector2D()) { // it points at the eye
    _anchor = VEXMiddleCenter;
    return {0, 1};
  }
  constexpr double exact = 1e-6; // as directions of a turned view are
  // The larger part picks the side: (0.8, -0.6) gives VEXMiddleLeft. A tie within the tolerance,
  // as (0.7, 0.7), keeps the anchor of the draw before, so rounding cannot make the text jump.
  const double sideways = std::abs(way.x), upOrDown = std::abs(way.y);
  if (sideways > upOrDown + exact)
    _anchor = way.x > 0 ? VEXMiddleLeft : VEXMiddleRight;
  else if (upOrDown > sideways + exact)
    _anchor = way.y > 0 ? VEXBottomCenter : VEXTopCenter;
  return VEXMathVector2Df(way);
}

void VEXKy3DAnnotationTextGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const float length = _shift.GetLength();
  // Length 0 skips FindWay: the anchor stays as it is and the text sits on the point itself.
  const VEXMathVector2Df way = length ? FindWay(frame) : VEXMathVector2Df(), offset = way * length;
  constexpr float halfWidth = 5, halfHeight = 2; // of what can be hit
  const VEXMathPointf corners[] = {
      frame.GetPoint(offset.x + halfWidth, offset.y - halfHeight),
      frame.GetPoint(offset.x + halfWidth, offset.y + halfHeight),
      frame.GetPoint(offset.x - halfWidth, offset.y + halfHeight),
      frame.GetPoint(offset.x - halfWidth, offset.y - halfHeight),
  };
  VEXKyDrawPickZone(render, corners, frame.sight);
  // VEXKyDrawLeader divides by the length of the offset, so a zero length must not get there.
  if (length && _hasLeader && !render.IsPicking())
    VEXKyDrawLeader(render, frame, offset);
  const VEXMathPointf position = frame.GetPoint(offset.x, offset.y);
  render.Draw3DText(&position.x, _text, _anchor, _size, VEXKyGetLabelBackground(_background));
}
