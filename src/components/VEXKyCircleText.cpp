#include "VEXKyCircleText.h"

VEXKyCircleText::VEXKyCircleText(VEXCommand* owner, const VEXISO_var& set, const VEXString& name,
                                 const VEXMathPoint& inPart, const VEXUnicodeString& text,
                                 const VEXKyCirclePlace& place, int shift, unsigned color)
    : _text(new VEXKy3DAnnotationTextRep(inPart, text, place.anchor, &place.direction, shift, 1, place.withLeader)) {
  _text->SetColor(color);
  _text->SetShowFreeMode(1);
  _handle.SetInteractiveSet(set);
  _handle.Make(owner, name, _text);
}

VEXKyCircleText::~VEXKyCircleText() {
  _handle.End();
  _text->Destroy();
}

void VEXKyCircleText::SetHighlighted(bool on) {
  _text->SetHighlightMode(on);
  _handle.Update();
}

void VEXKyCircleText::SetHidden(bool hidden) {
  _text->SetShowMode(hidden);
  _handle.Update();
}
