/*
 * Keeps what a label is made of and builds its primitive from that. A new point or text goes
 * through Build, which replaces the primitive, while SetShiftDatas goes through MoveLabel, which
 * only changes the held one. Both end in SetReach, so that the bounding element follows.
 */
#include "VEXKy3DAnnotationTextRep.h"

#include "VEXKyLabels.h"
#include "VEXKyLightOff.h"

void VEXKy3DAnnotationTextRep::Modify(const VEXMathPoint& point, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                                      const VEXMathDirection2D* onScreen, int shift, int background,
                                      unsigned char withLeader) {
  _shift.Set(onScreen, shift);
  _point = point, _text = text, _anchor = anchor, _background = background, _withLeader = withLeader;
  Build();
}

void VEXKy3DAnnotationTextRep::Modify(const VEXMathPoint& point, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                                      const VEXMathDirection* inModel, int shift, int background,
                                      unsigned char withLeader) {
  const VEXMathDirection way = inModel ? *inModel : _shift.GetInModel();
  // The null keeps the stored screen direction but makes it the one that counts; the next call
  // switches the shift, and the primitive just built, to the direction of the model.
  Modify(point, text, anchor, static_cast<const VEXMathDirection2D*>(nullptr), shift, background, withLeader);
  SetShiftDatas(way, shift);
}

void VEXKy3DAnnotationTextRep::Modify(const VEXMathPoint& point) {
  _point = point;
  Build();
}

void VEXKy3DAnnotationTextRep::SetText(const VEXUnicodeString& text) {
  _text = text;
  _withLeader = 0;
  Build();
}

void VEXKy3DAnnotationTextRep::MoveLabel() {
  if (auto* label = Get<VEXKy3DAnnotationTextGP>())
    label->SetShift(_shift);
  SetReach();
}

void VEXKy3DAnnotationTextRep::Build() {
  Hold(new VEXKy3DAnnotationTextGP(_point, _text, _shift, _anchor, 0, _background, _withLeader));
  SetReach();
}

void VEXKy3DAnnotationTextRep::SetReach() {
  // A shift may be negative, hence the absolute value. Shift -20 with 30 characters gives 20 + 60
  // = 80, raised to 100; 50 characters give 120.
  const float farthest = std::abs(_shift.GetLength()) + VEXKyGetWidthOfLabel(_text);
  SetBoundingElement({VEXMathPointf(_point), 0, std::max(100.f, farthest)});
}

void VEXKy3DAnnotationTextRep::DrawShading(VEXRender& render, int second) {
  const VEXKyLightOff lightOff(render);
  VEXClass::DrawShading(render, second);
}
