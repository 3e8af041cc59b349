/*
 * Holds an arc and adds its label at each draw, because the label's place is counted in
 * millimetres and so changes with the view. The base class draws the arc first; the label follows
 * if it was asked for and the viewpoint is a 3D one.
 */
#include "VEXKy3DArcCircleRep.h"

VEXKy3DArcCircleRep::VEXKy3DArcCircleRep(const VEXMathPoint& centre, const VEXMathDirection& normal, float radius,
                                         const VEXMathDirection& reference, float startAngle, float endAngle,
                                         const VEXUnicodeString* text, unsigned flags)
    : _centre(centre), _radius(radius), _text(text), _hasLabel(flags & 2) {
  Hold(
      new VEXKy3DArcCircleGP(_centre, VEXMathVectorf(normal), radius, VEXMathVectorf(reference), startAngle, endAngle));
  // The model radius is 0, as the whole extent is in millimetres.
  VEX3DBoundingSphere around(_centre, 0, radius + 30);
  around.SetState(2);
  SetBoundingElement(around);
}

void VEXKy3DArcCircleRep::DrawShading(VEXRender& render, int second) {
  VEXKyPrimitiveRep::DrawShading(render, second);
  const auto* view = dynamic_cast<const VEX3DViewpoint*>(render.GetViewpoint());
  const VEX3DBoundingSphere everywhere; // a text may reach far beyond the arc
  if (_hasLabel && view && Get<VEXKy3DArcCircleGP>() && render.IsVisible3D(GetGraphicAttributeSet(), everywhere, this))
    DrawLabel(render, VEXKyScreenFrame(render, *view, _centre));
}

void VEXKy3DArcCircleRep::DrawLabel(VEXRender& render, const VEXKyScreenFrame& frame) const {
  const VEXKy3DArcCircleGP& arc = *Get<VEXKy3DArcCircleGP>();
  VEXUnicodeString angle;
  // An angle of half pi reads 90.00 °.
  if (!_text)
    angle.BuildFromNum(arc.GetAngle() * VEXRadianToDegree, "%4.2f °");
  // With start 0, angle 2 and radius 10 the label stands at angle 1, 12 millimetres from the
  // centre.
  const VEXMathPointf at = arc.GetPoint(frame, arc.GetStart() + arc.GetAngle() / 2, _radius + 2);
  render.Draw3DText(&at.x, _text ? *_text : angle, VEXMiddleLeft);
}
