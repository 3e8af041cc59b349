/*
 * Swaps the held image and label as the icon's name or state changes. ShowImage is the one path to
 * the screen: it reloads the named image and replaces both primitives, so a call without a label
 * also takes a former label away.
 */
#include "VEXKy2DPixelImageRep.h"

#include "VEXKyLoadImage.h"

void VEXKy2DPixelImageRep::SetImageName(const VEXString& name, unsigned char showNow) {
  _imageName = name;
  if (showNow)
    ShowImage(_imageName);
}

// Leaving highlight asks IsLowlighted(), so an icon that is still dimmed gets its lowlight image
// back.
void VEXKy2DPixelImageRep::SetHighlightMode(int on, int second) {
  if (on)
    ShowImage(_highlightImageName, _text);
  else
    ShowImage(IsLowlighted() ? _lowlightImageName : _imageName);
  VEXRep::SetHighlightMode(on, second);
}

void VEXKy2DPixelImageRep::SetLowlightMode(unsigned on) {
  ShowImage(on ? _lowlightImageName : _imageName);
  VEXRep::SetLowlightMode(on);
}

void VEXKy2DPixelImageRep::ShowImage(const VEXString& name, const VEXUnicodeString& label) {
  const VEXVar<VEXPixelImage> image = VEXKyLoadImage(name);
  int width = 0, height = 0;
  VEX2DImagePixelGP* shown = nullptr;
  if (image) {
    image->GetSize(width, height);
    shown = new VEX2DImagePixelGP(_position, image);
    shown->SetMode(1); // a pixel of the image is one of the screen
  }
  Hold(shown);
  constexpr float above = 5, size = 14;
  // Position (10, 20) and width 32 put the label at (26, 25); without an image the width is 0 and
  // x stays 10.
  const VEXMathPoint2Df at(_position.x + width / 2, _position.y + above);
  Hold(label.IsEmpty() ? nullptr : new VEX2DAnnotationTextGP(at, label, VEXTopCenter, size));
}
