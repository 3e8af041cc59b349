/*
 * Draws an arrow, or a handle in its place, from offsets in screen millimetres that the frame
 * turns into points. DrawFigure works out start, neck and tip along the seen direction, then adds
 * the label, the filled head and the pick area as asked. The offsets follow the view, so they are
 * computed at each draw.
 */
#include "VEXKyFixedArrowGP.h"

#include "VEX3DFaceGP.h"
#include "VEXKyLabels.h"
#include "VEXKyLightOff.h"
#include "VEXKyPickZone.h"
#include "VEXSymbolType.h"

namespace {

VEXMathVector2Df TurnLeft(const VEXMathVector2Df& v) { return {-v.y, v.x}; }

} // namespace

VEXAnchorPoint VEXKyFixedArrowGP::ComputeTextPosition() { return VEXKyGetAnchorBeside(_seen.x, _seen.y); }

void VEXKyFixedArrowGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const VEXKyLightOff lightOff(render);
  // Must be set before the label is drawn, since ComputeTextPosition reads it.
  _seen = frame.GetSeen(_direction);
  const Offset way = _followsDirection ? frame.GetSeenStretched(_direction) : _seen;
  // With length 20, head 5 and base 10 the line starts at 5, the neck is at 15 and the tip at 20.
  // Reversed, it starts at 15, the neck is at 5 and the tip at 0.
  const Offset start = way * (_isReversed ? _base + _head : _length - _head - _base);
  const Offset forward = _isReversed ? -way : way;
  const Offset asModel = _stretchesAboutOrigin ? start : Offset(start.x, start.y * frame.stretch);
  const Offset neck = asModel + forward * _base, halfWidth = TurnLeft(way) * (_head / 5);
  const Offset tip = neck + forward * _head;
  // One stroke from the start to the neck, around the head and back to the neck.
  const VEXMathPointf line[] = {frame.GetPoint(asModel),          frame.GetPoint(neck),
                                frame.GetPoint(neck + halfWidth), frame.GetPoint(tip),
                                frame.GetPoint(neck - halfWidth), frame.GetPoint(neck)};
  if (_type >= 2 && _type <= 5)
    DrawHandle(render, frame, way);
  else
    render.DrawPolyline(&line[0].x, std::size(line));
  if (!_text.IsEmpty())
    VEXKyDrawLabel(render, frame.GetPoint(neck + halfWidth * 3), _text, ComputeTextPosition(), _background);
  if (_type == 1) {
    // The indices count floats, not points, so 0, 3 and 6 are the three corners of the head from
    // line[2] on.
    const int triangle[] = {0, 3, 6};
    VEX3DPlanarFaceGP head(&line[2].x, 9, &frame.sight.x, 3, triangle, 1);
    render.DrawPrimitive(&head);
  }
  if (_hasArea)
    DrawArea(render, frame, start, way);
}

/// The more it points at the eye, the shorter it is seen.
void VEXKyFixedArrowGP::DrawHandle(VEXRender& render, const VEXKyScreenFrame& frame, const Offset& way) const {
  // The stem ends where a circle centred at 5 begins, which is the case for a head of 4 seen at
  // full length.
  constexpr float radius = 1.7f, stem = 5 - radius;
  VEXGraphicAttributeSet before;
  render.GetAttributes(before);
  VEXGraphicAttributeSet attributes = before;
  if (_type >= 4)
    attributes.SetThickness(2);
  if (render.TakeAttributes(attributes)) {
    const Offset centre = way * (1.25f * _head);
    frame.DrawCircle(render, radius, centre);
    const VEXMathPointf line[] = {_origin, frame.GetPoint(way * stem)}, middle = frame.GetPoint(centre);
    render.DrawLines(&line[0].x, 2);
    render.DrawMarkers(&middle.x, 1, _type % 2 ? VEXSymbolPoint : VEXSymbolCross);
  }
  // Runs even when the new attributes were refused, so the thicker line does not carry over to the
  // label.
  render.TakeAttributes(before);
}

void VEXKyFixedArrowGP::DrawArea(VEXRender& render, const VEXKyScreenFrame& frame, const Offset& start,
                                 const Offset& way) const {
  // Half the length to either side makes the area as wide as it is long.
  const Offset along = way * _length, half = TurnLeft(way) * (_length / 2);
  const VEXMathPointf corners[] = {frame.GetPoint(start - half), frame.GetPoint(start + half),
                                   frame.GetPoint(start + half + along), frame.GetPoint(start - half + along)};
  VEXKyDrawPickZone(render, corners, frame.sight);
}
