/*
 * Modify builds a new primitive each time and gives it the stored reversal, area and text. The
 * setters store their value first and then pass it to the primitive, if there is one, so they may
 * be called before the first Modify.
 */
#include "VEXKyFixedArrowRep.h"

#include "VEXKyFixedArrowDumper.h"
#include "VEXKyLabels.h"

void VEXKyFixedArrowRep::Modify(const VEXMathPointf& origin, const VEXMathDirectionf& direction, int totalLength,
                                int headLength, int baseLength, int stretchAboutOrigin, int followsDirection,
                                int type) {
  // The constructor passes -1, so an arrow made that way leaves no record.
  if (type != -1) {
    VEXKyFixedArrowDumper record;
    record.Set(origin, direction, totalLength, headLength, baseLength, type, "Ranlow_Rep");
    record.Dump();
  }
  auto* arrow = new VEXKyFixedArrowGP(origin, direction, totalLength, headLength, baseLength, stretchAboutOrigin,
                                      followsDirection, type);
  arrow->ReverseDirection(_isReversed);
  arrow->SetExtendedArea(_hasArea);
  arrow->AssociateText(_text, _background);
  Hold(arrow);
  // With a total of 40, a head of 10 and a base of 5 this is 40 + 30 = 70. It is kept so that a
  // new text can resize the sphere without the lengths, and must be set before SetReach reads it.
  _reach = std::max(totalLength, headLength + baseLength) + 30.f;
  SetReach(origin);
}

void VEXKyFixedArrowRep::SetReach(const VEXMathPointf& origin) {
  VEX3DBoundingSphere around(origin, 0, _reach + VEXKyGetWidthOfLabel(_text));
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
  auto* arrow = Get<VEXKyFixedArrowGP>();
  if (!arrow)
    return;
  arrow->AssociateText(text, background);
  // The centre is still the origin given to the last Modify.
  SetReach(GetBoundingElement().GetCenter());
}
