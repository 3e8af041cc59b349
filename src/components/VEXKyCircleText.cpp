#include "VEXKyCircleText.h"

#include <algorithm>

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

void VEXKyTellApart(std::vector<VEXUnicodeString>& texts) {
  const std::vector<VEXUnicodeString> plain = texts;
  for (std::size_t i = 0; i < plain.size(); ++i)
    if (std::count(plain.begin(), plain.end(), plain[i]) > 1) {
      const auto before = std::count(plain.begin(), plain.begin() + static_cast<std::ptrdiff_t>(i), plain[i]);
      texts[i] += VEXUnicodeString(" (") + VEXUnicodeString(VEXString(static_cast<int>(before) + 1)) + ")";
    }
}
