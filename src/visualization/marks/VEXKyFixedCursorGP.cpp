/*
 * Draws a triangle whose tip stands at the value on the axis as seen on the screen, and a label
 * beyond its far side. The text is settled on construction, while the length of a unit in the
 * model is known only from drawing, so it stays empty until then.
 */
#include "VEXKyFixedCursorGP.h"

#include "VEX3DFaceGP.h"
#include "VEXKyLabels.h"

VEXKyFixedCursorGP::VEXKyFixedCursorGP(const VEXMathPoint& point, const VEXMathDirection& axis,
                                       const VEXMathDirection& side, const VEXUnicodeString* text, double value,
                                       float cursorSize, float unitLength, int background)
    : _point(point), _axis(axis), _side(side), _value(static_cast<float>(value)), _size(cursorSize), _unit(unitLength),
      _background(background) {
  if (text)
    _text = *text;
  // A null text and an empty one both end here, with the value as label.
  if (_text.IsEmpty())
    _text.BuildFromNum(value, "%#5.3g");
}

void VEXKyFixedCursorGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  _unitInModel = _unit * frame.millimetre;
  const VEXMathVector2Df axis = frame.GetSeen(_axis), side = frame.GetSeen(_side);
  VEXMathVector2Df along = axis;
  along.Normalize();
  // One of the two perpendiculars to the axis, turned round when it points away from the side
  // asked for.
  VEXMathVector2Df across(-along.y, along.x); // to the side on which the cursor stands
  if (across * side < 0)
    across = -across;
  // With value 2, unit 10, size 4, axis (1, 0) and across (0, 1) the tip is (20, 0), this corner
  // (21, 4) and the other (19, 4).
  const VEXMathVector2Df tip = axis * (_value * _unit), corner = tip + (along * 0.25f + across) * _size;
  const VEXMathVector2Df otherCorner = corner - along * (0.5f * _size);
  const VEXMathPointf outline[] = {frame.GetPoint(tip), frame.GetPoint(corner), frame.GetPoint(otherCorner),
                                   frame.GetPoint(tip)};
  // Offsets into the coordinates, three per point; the fourth point only closes the outline.
  const int triangle[] = {0, 3, 6};
  VEX3DPlanarFaceGP face(&outline[0].x, 9, &frame.sight.x, 3, triangle, 1);
  render.DrawPrimitive(&face);
  render.DrawPolyline(&outline[0].x, std::size(outline));
  const VEXMathVector2Df beside = (corner + otherCorner) / 2 + across * 3;
  VEXKyDrawLabel(render, frame.GetPoint(beside), _text, across.x < 0 ? VEXMiddleRight : VEXMiddleLeft, _background);
}
