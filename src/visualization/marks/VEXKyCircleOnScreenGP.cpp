/*
 * Draws a circle and, if there is a text, a label beside it. AssociateText keeps a direction
 * either of the screen or of the model, and the latest call decides which one counts. DrawFigure
 * turns a model direction into a screen one at each draw, so the label follows the view.
 */
#include "VEXKyCircleOnScreenGP.h"

#include "VEXKyLabels.h"
#include "VEXKyLightOff.h"

void VEXKyCircleOnScreenGP::AssociateText(const VEXUnicodeString& text, const VEXMathDirection2D& direction) {
  _text = text;
  _onScreen = direction;
  _isTextOnScreen = true;
}

void VEXKyCircleOnScreenGP::AssociateText(const VEXUnicodeString& text, const VEXMathDirection& direction) {
  _text = text;
  _inModel = VEXMathVectorf(direction);
  _isTextOnScreen = false;
}

VEXAnchorPoint VEXKyCircleOnScreenGP::ComputeTextPosition(double toTheRight, double upwards) {
  return VEXKyGetAnchorBeside(toTheRight, upwards);
}

void VEXKyCircleOnScreenGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const VEXKyLightOff lightOff(render);
  frame.DrawCircle(render, _radius);
  if (_text.IsEmpty())
    return;
  const VEXMathVector2D asSeen =
      _isTextOnScreen ? _onScreen : VEXMathVector2D(_inModel * frame.right, _inModel * frame.up);
  // A direction along the line of sight has almost no length on the screen and cannot place the
  // label, which then goes straight up: a radius of 10 puts it 12 above the centre.
  const bool pointsAtEye = asSeen.Norm() < 1e-6;
  const VEXAnchorPoint anchor = pointsAtEye ? ComputeTextPosition(0, 0) : ComputeTextPosition(asSeen.x, asSeen.y);
  const VEXMathVector2Df offset((pointsAtEye ? VEXMathVector2D(0, 1) : asSeen) * (1.2 * _radius));
  VEXKyDrawLabel(render, frame.GetPoint(offset.x, offset.y), _text, anchor);
}
