/*
 * Builds the arrow primitive of the rep and keeps its settings. Modify makes a new primitive each
 * time, while the setters store their value and pass it to the present one, if there is one, so
 * they may be called before or after Modify.
 */
#include "VEXKyFixedArrowRep.h"

#include "VEXKyFixedArrowDumper.h"

void VEXKyFixedArrowRep::Modify(const VEXMathPointf& origin, const VEXMathDirectionf& direction, int totalLength,
                                int headLength, int baseLength, int stretchAboutOrigin, int followsDirection,
                                int type) {
  if (type != -1) {
    VEXKyFixedArrowDumper record;
    record.Set(origin, direction, totalLength, headLength, baseLength, type, "Ranlow_Rep");
    record.Dump();
  }
  auto* arrow = new VEXKyFixedArrowGP(origin, direction, totalLength, headLength, baseLength, stretchAboutOrigin,
                                      followsDirection, type);
  // The new primitive knows nothing of earlier settings; without these calls they would be lost at
  // each Modify.
  arrow->ReverseDirection(_isReversed);
  arrow->SetExtendedArea(_hasArea);
  arrow->AssociateText(_text, _background);
  Hold(arrow);
  // With lengths 20, 5 and 3 this is max(20, 8) + 30 = 50.
  VEX3DBoundingSphere around(origin, 0, std::max(totalLength, headLength + baseLength) + 30.f);
  around.SetState(2);
  SetBoundingElement(around);
}

void VEXKyFixedArrowRep::ReverseDirection(int on) {
  _isReversed = on;
  if (auto* arrow = Get<VEXKyFixedArrowGP>())
    arrow->ReverseDirection(on);
}

void VEXKyFixedArrowRep::SetExtendedArea(int on) {
  _hasArea = on;
  if (auto* arrow = Get<VEXKyFixedArrowGP>())
    arrow->SetExtendedArea(on);
}

void VEXKyFixedArrowRep::AssociateText(const VEXUnicodeString& text, int background) {
  _text = text;
  _background = background;
  if (auto* arrow = Get<VEXKyFixedArrowGP>())
    arrow->AssociateText(text, background);
}
