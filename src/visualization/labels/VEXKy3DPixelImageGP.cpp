/*
 * Draws an image at a point or pushed off from it, with an arrow and a caption if wanted. _way
 * decides which placement counts: with a direction FindOffset uses it and _length, without one it
 * uses _shift. DrawFigure hands that offset to the arrow, to the pick zone or the caption, and to
 * the image, so they move together. GetReach is built on the same half zone as picking and has to
 * be asked again after each change of image or placement.
 */
#include "VEXKy3DPixelImageGP.h"

#include "VEXKyLabels.h"
#include "VEXKyPickZone.h"
#include "VEXMsgCatalog.h"

void VEXKy3DPixelImageGP::Take(const VEXMathPoint& location, const VEXPixelImage* image) {
  _location = location;
  _image = const_cast<VEXPixelImage*>(image); // to be looked at
}

void VEXKy3DPixelImageGP::Modify(const VEXMathPoint& location, const VEXPixelImage* image, int toTheRight,
                                 int upwards) {
  Take(location, image);
  _way.reset();
  _shift = VEXMathVector2Df(toTheRight, upwards);
}

void VEXKy3DPixelImageGP::Modify(const VEXMathPoint& location, const VEXPixelImage* image, const VEXMathDirection* way,
                                 int length) {
  Take(location, image);
  // With a null way the former _shift counts again. It is zero if a direction was in force before,
  // since giving one clears it.
  _way.reset();
  if (way) {
    _way = *way;
    _length = length;
    _shift = {};
  }
}

void VEXKy3DPixelImageGP::SetText(const VEXString& catalogue, const VEXString& key, VEXKyTextPosition position,
                                  int background) {
  SetText(VEXMsgCatalog::BuildMessage(catalogue, key), position, background);
}

void VEXKy3DPixelImageGP::SetText(const VEXUnicodeString& text, VEXKyTextPosition position, int background) {
  _text = text;
  _textPosition = position;
  _textBackground = background;
}

float VEXKy3DPixelImageGP::GetReach() const {
  const float enlarged = _image ? std::max({1.f, _image->GetXPixelSize(), _image->GetYPixelSize()}) : 1;
  // An image of 48 x 32 pixels has the half zone (8, 6), whose corner is 10 away; with the shift
  // (3, 4) and no enlargement the reach is 5 + 10 = 15.
  return (_way ? std::abs(_length) : _shift.Norm()) + GetHalfZone().Norm() * enlarged;
}

VEXMathVector2Df VEXKy3DPixelImageGP::GetHalfZone() const {
  int width = 0, height = 0;
  if (_image)
    _image->GetSize(width, height);
  constexpr int pixelsPerHalfMillimetre = 8, margin = 2;
  // Whole division drops the rest: 20 pixels give 20 / 8 + 2 = 4. Without an image the margin
  // alone remains.
  return VEXMathVector2Df(width / pixelsPerHalfMillimetre + margin, height / pixelsPerHalfMillimetre + margin);
}

VEXMathVector2Df VEXKy3DPixelImageGP::FindOffset(const VEXKyScreenFrame& frame) const {
  if (!_way)
    return _shift;
  const VEXMathVector2D way = frame.GetWay(*_way);
  // A direction that points at the eye has no way on the screen, so the image is then pushed
  // upwards.
  return VEXMathVector2Df(way == VEXMathVector2D() ? VEXMathVector2D(0, 1) : way) * _length;
}

void VEXKy3DPixelImageGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport* viewport) {
  static const VEX3DViewpoint facing; // a flat view is seen like this
  // The cast also fails for a null viewpoint, which is then replaced by the facing one too.
  const bool isInSpace = dynamic_cast<const VEX3DViewpoint*>(viewpoint) != nullptr;
  VEXKyScreenGP::ImmediateDraw(render, isInSpace ? viewpoint : &facing, viewport);
}

void VEXKy3DPixelImageGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const VEXMathVector2Df offset = FindOffset(frame);
  const bool isPicking = render.IsPicking();
  // The offset must not be zero here, as VEXKyDrawLeader divides by its length. The arrow comes
  // before the test of the image size, so it is drawn even without an image.
  if (_hasArrow && !isPicking && offset != VEXMathVector2Df())
    VEXKyDrawLeader(render, frame, offset);
  int width = 0, height = 0;
  if (_image)
    _image->GetSize(width, height);
  // DrawCaption uses _image without a test of its own and relies on this return.
  if (width == 0 || height == 0)
    return;
  if (isPicking)
    DrawZone(render, frame, offset);
  else
    DrawCaption(render, frame, offset);
  const VEXMathPointf middle = frame.GetPoint(offset);
  render.DrawImage(&middle.x, _image, 0, 0, 1);
}

void VEXKy3DPixelImageGP::DrawZone(VEXRender& render, const VEXKyScreenFrame& frame,
                                   const VEXMathVector2Df& offset) const {
  const VEXMathVector2Df half = GetHalfZone(), other(half.x, -half.y);
  // The corners go round the rectangle; in another order its edges would cross.
  const VEXMathPointf corners[] = {frame.GetPoint(offset + half), frame.GetPoint(offset + other),
                                   frame.GetPoint(offset - half), frame.GetPoint(offset - other)};
  VEXKyDrawPickZone(render, corners, frame.sight);
}

void VEXKy3DPixelImageGP::DrawCaption(VEXRender& render, const VEXKyScreenFrame& frame,
                                      const VEXMathVector2Df& offset) const {
  enum Side { Below, Above, Left, Right };
  if (_textPosition < VEXKyBelowLeft || _textPosition > VEXKyRightBottom)
    return;
  int width = 0, height = 0;
  _image->GetSize(width, height);
  // The positions have to be numbered by threes, in the order of Side. Position 7 is Left with
  // place 1: column 2, row 1, so anchor 5, and for a width of 32 the text ends at x = -17, one
  // pixel off the image.
  const int side = _textPosition / 3, place = _textPosition % 3; // from the left, or from the top
  const bool isBeside = side == Left || side == Right;
  // The point of each line's box that is put on its place: columns from the left, rows from the bottom.
  const int column = isBeside ? (side == Left ? 2 : 0) : place, row = isBeside ? 2 - place : (side == Below ? 2 : 0);
  const int x = isBeside ? (side == Left ? -1 : 1) * (width / 2 + 1) : (place - 1) * (width / 2);
  const int y = isBeside ? (1 - place) * (height / 2) : (side == Below ? -1 : 1) * (height / 2 + 1);

  constexpr int lineHeight = 16; // pixels
  const std::vector<VEXUnicodeString> lines = _text.Split('\n');
  // Three lines above the image (row 0) start 2 lines up, so that the last one ends at the place;
  // below it (row 2) they start at the place and run down.
  const int above = (static_cast<int>(lines.size()) - 1) * (2 - row) / 2; // lines over the place
  // Turns pixels into the millimetres that the offset is in, so the caption keeps to the edge of
  // the image.
  const float pixel = render.GetPixelFromModelRatio(frame.at) / frame.millimetre;
  VEXMathVector2Df at(x, y + lineHeight * above);
  for (const VEXUnicodeString& line : lines) {
    VEXKyDrawLabel(render, frame.GetPoint(offset + at * pixel), line, VEXAnchorPoint(column + 3 * row),
                   _textBackground);
    at.y -= lineHeight;
  }
}
