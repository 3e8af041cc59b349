/*
 * Draws a cursor as an arrow and a line down to its editor. Each setter changes its fields and
 * calls Build, which makes both anew from them, so the drawing can't lag behind.
 */
#include "VEXKyColorRampCursorRep.h"

#include "VEX2DArrowSymbolGP.h"
#include "VEX2DLineGP.h"
#include "VEXPalette.h"

namespace {

// Unplaced passes as it is: clamped, -1 would become 0 and put the cursor at the left end. Other
// positions are limited, 1.2 to 1.
double Limit(double position) {
  return position == VEXKyColorRampCursorRep::Unplaced ? position : std::clamp(position, 0., 1.);
}

} // namespace

VEXKyColorRampCursorRep::VEXKyColorRampCursorRep(unsigned red, unsigned green, unsigned blue, int index,
                                                 double position, int symbol)
    : _red(red), _green(green), _blue(blue), _index(index), _symbol(symbol), _position(Limit(position)) {
  Build();
}

void VEXKyColorRampCursorRep::SetIndex(int index) {
  _index = index;
  Build();
}

void VEXKyColorRampCursorRep::SetPosition(double position) {
  _position = Limit(position);
  Build();
}

void VEXKyColorRampCursorRep::SetColor(unsigned red, unsigned green, unsigned blue) {
  _red = red, _green = green, _blue = blue;
  Build();
}

void VEXKyColorRampCursorRep::Build() {
  Empty();
  constexpr float rampWidth = 1020, editorWidth = 255, editorY = -80;
  // Four editor widths make 1020, so position 1 stands over editor 4. Position 0.5 with index 1
  // gives a line from x 510 down to 255; for an unplaced cursor it is upright at 255.
  const float editorX = editorWidth * static_cast<float>(_index);
  const float x = IsPlaced() ? static_cast<float>(_position) * rampWidth : editorX;
  const float tipY = IsPlaced() ? -2 : -40, lineY = IsPlaced() ? -28 : -56;

  VEXGraphicAttributeSet colour;
  colour.SetColor(VEXPalette::ByParts);
  colour.SetColorRGBA(_red, _green, _blue, 255);
  constexpr float length = 2.5, width = 10;
  AddGP(new VEX2DArrowSymbolGP({x, tipY}, VEXMathDirection2D(0, 1), length, width, _symbol, 0), colour);
  const float line[] = {x, lineY, editorX, editorY};
  AddGP(new VEX2DLineGP(line, 2), colour);
  TellChange();
}
