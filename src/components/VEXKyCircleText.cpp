/*
 * Shows a text at a distance from a point, with a handle that makes it react to the mouse, and
 * arranges a group of such texts. A text works out its box in millimetres relative to the point;
 * VEXKyBringIntoView joins the boxes, finds one way that brings them inside, and gives it to every
 * text, so that they keep their places relative to each other. VEXKyTellApart works on the plain
 * strings and belongs before the texts are made, as their width is measured in the constructor.
 */
#include "VEXKyCircleText.h"

#include <algorithm>
#include <cmath>

#include "VEXTextWidth.h"
#include "VEXViewer.h"

namespace {

/// How far to go for a stretch to lie inside of a view of this size; of a longer one the start does.
double FindWayInside(double low, double high, double size) {
  constexpr double margin = 1;
  // In a view of 100, a stretch from 80 to 110 goes by -11 and ends at 99; one from -5 to 20 goes
  // by 6. One from -5 to 120 cannot fit, and the outer max lets the start win: 6 again.
  return std::max(std::min(0., size - margin - high), margin - low);
}

} // namespace

VEXKyCircleText::VEXKyCircleText(VEXCommand* owner, const VEXISO_var& set, const VEXString& name,
                                 const VEXMathPoint& inPart, const VEXUnicodeString& text,
                                 const VEXKyCirclePlace& place, int shift, unsigned color)
    : _point(inPart), _place(place), _shift(shift), _width(VEXGetTextWidth(text)),
      _text(new VEXKy3DAnnotationTextRep(inPart, text, place.anchor, &place.direction, shift, 1, place.withLeader)) {
  _text->SetColor(color);
  _text->SetShowFreeMode(1);
  _handle.SetInteractiveSet(set);
  _handle.Make(owner, name, _text);
}

VEXKyCircleText::~VEXKyCircleText() {
  // The handle was made with this text, so it ends before the text is destroyed.
  _handle.End();
  _text->Destroy();
}

void VEXKyCircleText::SetHighlighted(bool on) {
  _text->SetHighlightMode(on);
  _handle.Update();
}

void VEXKyCircleText::SetHidden(bool hidden) {
  // The flag is passed on as it is, not negated: true hides.
  _text->SetShowMode(hidden);
  _handle.Update();
}

VEXKyCircleText::Box VEXKyCircleText::GetBox(double pixelsInMillimetre) const {
  constexpr double height = 4, halfWidthToClick = 5, halfHeightToClick = 2;
  const double width = _width / pixelsInMillimetre;
  const VEXMathVector2D at = GetOffset();
  // The anchor counts in rows of three: the remainder is the column, the quotient the row, each
  // step half a size. Anchor 4 is column 1, row 1: a text 20 wide starts 10 to the left and 2
  // below. The box then grows to at least 5 to each side and 2 up and down from the anchored spot,
  // so a short text keeps its room for clicks.
  const double left = at.x - _place.anchor % 3 * width / 2, low = at.y - _place.anchor / 3 * height / 2;
  return {std::min(left, at.x - halfWidthToClick), std::max(left + width, at.x + halfWidthToClick),
          std::min(low, at.y - halfHeightToClick), std::max(low + height, at.y + halfHeightToClick)};
}

void VEXKyCircleText::SetMoved(const VEXMathVector2D& way) {
  // Starts from the text's own place, not from where it was moved last, so calls do not add up.
  // With direction (0, 1), shift 8 and way (6, 0) the offset is (6, 8), length 10. A length
  // rounded to 0 has no use for a new direction and keeps the old one.
  const VEXMathVector2D offset = GetOffset() + way;
  const auto length = static_cast<int>(std::lround(offset.Norm()));
  _text->SetShiftDatas(length ? VEXMathDirection2D(offset) : _place.direction, length);
  _handle.Update();
}

void VEXKyBringIntoView(const std::vector<VEXKyCircleText*>& texts) {
  const VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  const VEX3DViewpoint* camera = viewer ? viewer->GetMain3DViewpoint() : nullptr;
  if (!camera || texts.empty())
    return;
  float width, height;
  viewer->GetGraphicSize(width, height);
  const double unit = viewer->GetMMInSupportUnit();
  // Only the first text's point is projected and stands for all, so the texts must share one
  // point.
  const VEXMathPoint pixel = camera->GetProjector(width, height, viewer->GetMMInSupportUnit())
                                 .ToPixel(VEXKyPartPlacement::GetCurrent().ToScene(texts.front()->GetPoint()));
  // Pixels count downwards from the top and the boxes upwards, hence height minus y; dividing by
  // the unit gives millimetres.
  const VEXMathVector2D at(pixel.x / unit, (height - pixel.y) / unit);
  VEXKyCircleText::Box all = texts.front()->GetBox(unit);
  for (const VEXKyCircleText* text : texts) {
    const VEXKyCircleText::Box box = text->GetBox(unit);
    all = {std::min(all.left, box.left), std::max(all.right, box.right), std::min(all.low, box.low),
           std::max(all.high, box.high)};
  }
  const VEXMathVector2D way(FindWayInside(at.x + all.left, at.x + all.right, width / unit),
                            FindWayInside(at.y + all.low, at.y + all.high, height / unit));
  for (VEXKyCircleText* text : texts)
    text->SetMoved(way);
}

void VEXKyTellApart(std::vector<VEXUnicodeString>& texts) {
  // Counting is done in an untouched copy, as numbered texts would no longer match: A, B, A
  // becomes A (1), B, A (2).
  const std::vector<VEXUnicodeString> plain = texts;
  for (std::size_t i = 0; i < plain.size(); ++i)
    if (std::count(plain.begin(), plain.end(), plain[i]) > 1) {
      const auto before = std::count(plain.begin(), plain.begin() + static_cast<std::ptrdiff_t>(i), plain[i]);
      texts[i] += VEXUnicodeString(" (") + VEXUnicodeString(VEXString(static_cast<int>(before) + 1)) + ")";
    }
}
