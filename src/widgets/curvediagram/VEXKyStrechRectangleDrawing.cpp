/*
 * Draws a rectangle that can be stretched, with its corner and axis texts, its cursor and a grid,
 * anew for a given mode. BuildGP picks the Look for the mode, empties the shared representations
 * and then runs the builders, which append line, text, arrow and marker primitives through small
 * helpers. Emptying has to come first, since the text, cursor and grid builders only add. The
 * texts, the cross and the grid are placed by _area, while the numbers written at the corners come
 * from _window.
 */
#include <charconv>

#include "VEX2DAnnotationTextGP.h"
#include "VEX2DArrowSymbolGP.h"
#include "VEX2DLineGP.h"
#include "VEX2DMarkerGP.h"
#include "VEXKyDiagramText.h"
#include "VEXKyMarginTextGP.h"
#include "VEXKyStrechRectangle.h"
#include "VEXKyUnicodeString.h"
#include "VEXPalette.h"

namespace {

VEXGraphicAttributeSet MakeAttributes(unsigned color, unsigned lineType = 1) {
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(color);
  attributes.SetLineType(lineType);
  return attributes;
}

const VEXGraphicAttributeSet stretched = MakeAttributes(VEXPalette::Highlight, 2),
                             usual = MakeAttributes(VEXPalette::Green), corner = MakeAttributes(VEXPalette::Red),
                             held = MakeAttributes(VEXPalette::Highlight),
                             waiting = MakeAttributes(VEXPalette::Green, 2), grid = MakeAttributes(VEXPalette::Grey, 6);
constexpr int GridParts = 10;

/// The decimal that was meant: 0.7, not what the float has beyond its digits.
VEXUnicodeString Number(float value) {
  // One digit before the point and five after it make six significant digits. The float nearest to
  // 0.7 widens to about 0.699999988; written as 7.00000e-01 and read back as a double it is 0.7
  // again. to_chars and from_chars also ignore the locale, so a decimal comma cannot upset the
  // round trip.
  constexpr int digits = 6;
  char text[32];
  const char* end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific, digits - 1).ptr;
  double meant = value;
  std::from_chars(text, end, meant);
  return VEXKyUnicodeString(meant);
}

} // namespace

// Modes without a case of their own get a value-initialised Look, so showsRatio is false for them.
VEXKyStrechRectangle::Look VEXKyStrechRectangle::GetLook(int mode) {
  switch (mode) {
  case SideTouched:
  case SideDragged:
    return {stretched, usual, stretched, corner, true};
  case SideLeft:
  case Changed:
  case CursorLeft:
    return {usual, usual, stretched, corner, false};
  case CursorTouched:
    return {usual, held, stretched, stretched, false};
  case Snapping:
    return {usual, waiting, stretched, corner, false};
  }
  return {};
}

void VEXKyStrechRectangle::BuildGP(int mode) {
  const Look look = GetLook(mode);
  // The side representations are missing here because BuildSides empties each of them just before
  // it draws the side.
  for (VEX2DCustomRep* rep : {_textRep, _cursorRep, _gridRep})
    EmptyRep(rep);
  BuildSides(look);
  BuildTexts(look, mode);
  BuildCursor(look, mode);
  BuildGrid();
  // The marker that shows where the cursor would go lies over the point that waits for the click.
  _cursorRep->SetPickMode(mode == Snapping);
}

void VEXKyStrechRectangle::AddLine(VEX2DCustomRep* rep, float x0, float y0, float x1, float y1,
                                   const VEXGraphicAttributeSet& attributes) {
  const float ends[] = {x0, y0, x1, y1};
  rep->AddGP(new VEX2DLineGP(ends, 2, 1, 0), attributes);
}

void VEXKyStrechRectangle::AddText(const VEXUnicodeString& text, float x, float y, VEXAnchorPoint anchor,
                                   const VEXGraphicAttributeSet& attributes) {
  _textRep->AddGP(new VEX2DAnnotationTextGP({x, y}, text, anchor), attributes);
}

void VEXKyStrechRectangle::AddMarginText(const VEXUnicodeString& text, float x, float y, VEXAnchorPoint inMargin,
                                         VEXAnchorPoint withoutRoom, const VEXGraphicAttributeSet& attributes) {
  _textRep->AddGP(new VEXKyMarginTextGP({x, y}, text, inMargin, withoutRoom), attributes);
}

void VEXKyStrechRectangle::BuildSides(const Look& look) {
  // Five points of x and y: side 3 starts at index 6 and ends at indices 8 and 9, so each side can
  // read its end as the point that follows its start.
  float corners[10];
  BuildVertex(corners, 1);
  for (int side = 0; side < Sides; ++side) {
    const float* from = corners + 2 * side;
    EmptyRep(_sideReps[side]);
    AddLine(_sideReps[side], from[0], from[1], from[2], from[3], look.sides);
  }
}

// The number is computed from the position that GetShown gives for the mode, the same one that
// places the text and the marker, so what is written agrees with what is drawn.
VEXUnicodeString VEXKyStrechRectangle::WriteValue(const Coordinate& c, const char* key, int mode) const {
  const VEXUnicodeString text = VEXKyDiagramText(key) + Number(GetReal(c, GetShown(c, mode)));
  return c.isLocked ? text + VEXKyDiagramText("Locked") : text;
}

void VEXKyStrechRectangle::BuildTexts(const Look& look, int mode) {
  const auto [xmin, xmax, ymin, ymax] = _area;
  const float x = (xmin + xmax) / 2, y = (ymin + ymax) / 2;
  if (look.showsRatio) {
    VEXUnicodeString ratio;
    // A flat area would divide by zero, so it counts as 1. An area 20 wide and 10 high gives 2.00.
    ratio.BuildFromNum(ymin == ymax ? 1. : (xmax - xmin) / (ymax - ymin), "%2.2f");
    AddText(VEXKyDiagramText("Strech") + ratio, x, ymax, VEXBottomCenter, stretched);
  }
  const auto pair = [](float a, float b) { return VEXUnicodeString("(") + Number(a) + "," + Number(b) + ")"; };
  // _window has the same order as _area: index 0 belongs to xmin, 1 to xmax, 2 to ymin and 3 to
  // ymax. The corner at xmax and ymax gets no text.
  AddText(pair(_window[0], _window[2]), xmin, ymin, VEXTopRight, look.corners);
  AddText(pair(_window[1], _window[2]), xmax, ymin, VEXTopLeft, look.corners);
  AddMarginText(pair(_window[0], _window[3]) + " ", xmin, ymax, VEXTopRight, VEXBottomRight, look.corners);
  AddText(_xLabel, x, ymin, VEXTopCenter, look.labels);
  AddMarginText(_yLabel, xmin, y, VEXMiddleRight, VEXBottomLeft, look.labels);

  const bool snaps = mode == Snapping;
  // While snapping, both values are written even if the cursor is inactive or outside, because
  // they tell where it would go. Otherwise a value needs an active cursor that is inside in that
  // direction.
  const VEXGraphicAttributeSet& values = snaps ? held : look.cursor;
  // The comparison relies on the order of the mode constants: modes up to SideDragged leave the
  // middle above ymax to the ratio.
  if (snaps || (_isActive && mode > SideDragged && IsInside(_x))) // the ratio needs its place
    AddText(WriteValue(_x, "X", mode), GetShown(_x, mode), ymax, VEXBottomCenter, values);
  if (snaps || (_isActive && IsInside(_y)))
    AddMarginText(WriteValue(_y, "Y", mode), xmax, GetShown(_y, mode), VEXMiddleLeft, VEXBottomRight, values);
}

void VEXKyStrechRectangle::AddCross(float x, float y, bool vertical, bool horizontal,
                                    const VEXGraphicAttributeSet& attributes) {
  const auto [xmin, xmax, ymin, ymax] = _area;
  if (vertical)
    AddLine(_cursorRep, x, ymin, x, ymax, attributes);
  if (horizontal)
    AddLine(_cursorRep, xmin, y, xmax, y, attributes);
}

void VEXKyStrechRectangle::BuildCursor(const Look& look, int mode) {
  const auto [xmin, xmax, ymin, ymax] = _area;
  VEXGraphicAttributeSet axes = look.sides;
  // The axes share the colour of the sides but not their line type, so the arrows stay at type 1
  // when the sides are drawn with type 2.
  axes.SetLineType(1);
  _cursorRep->AddGP(new VEX2DArrowSymbolGP({xmax, ymin}, {1, 0}, 3, 0.5, VEXSymbolArrowUp), axes);
  _cursorRep->AddGP(new VEX2DArrowSymbolGP({xmin, ymax}, {0, 1}, 3, 0.5, VEXSymbolArrowUp), axes);

  // cursor is where the cursor stands, shown is where this mode puts it; BuildSnap needs both to
  // draw the way between them.
  const VEXMathPoint2Df cursor(_x.cursor, _y.cursor), shown(GetShown(_x, mode), GetShown(_y, mode));
  if (_isActive) {
    // Each line of the cross appears only if its own coordinate is inside. While snapping this
    // cross steps back to the usual look, as BuildSnap adds a second one at the snap point.
    AddCross(cursor.x, cursor.y, IsInside(_x), IsInside(_y), mode == Snapping ? usual : look.cursor);
    // The marker reads its point as an array of floats starting at x, so y has to follow x
    // directly in the point.
    _cursorRep->AddGP(new VEX2DMarkerGP(&shown.x, 1, VEXSymbolCircle), look.cursor);
  }
  if (mode == Snapping)
    BuildSnap(cursor, shown);
}

void VEXKyStrechRectangle::BuildSnap(const VEXMathPoint2Df& cursor, const VEXMathPoint2Df& snap) {
  AddCross(snap.x, snap.y, true, true, stretched);
  // An inactive cursor has no place to start from, so the cross at the snap point is all that is
  // drawn, without hint or arrow.
  if (!_isActive)
    return;
  // The hint depends on both locks: X locked and Y free gives useXlocked, both locked gives
  // useXYlocked.
  const char* hint = _x.isLocked   ? (_y.isLocked ? "useXYlocked" : "useXlocked")
                     : _y.isLocked ? "useYlocked"
                                   : "useNolocked";
  _cursorRep->AddGP(new VEX2DAnnotationTextGP(cursor, VEXKyDiagramText(hint), VEXBottomCenter, 0, 1), stretched);
  const VEXMathVector2D way(snap.x - cursor.x, snap.y - cursor.y);
  // A way of length zero has no direction that an arrow could take.
  if (way.Norm() == 0) // both are locked, or it is there already
    return;
  _cursorRep->AddGP(new VEX2DArrowSymbolGP(snap, way, 7, 0.25, VEXSymbolArrowUp), held);
  AddLine(_cursorRep, cursor.x, cursor.y, snap.x, snap.y, stretched);
}

void VEXKyStrechRectangle::BuildGrid() {
  const auto [xmin, xmax, ymin, ymax] = _area;
  const float dx = (xmax - xmin) / GridParts, dy = (ymax - ymin) / GridParts;
  // Starts at 1 and stops before GridParts, since the sides already draw the border. A width of 50
  // gives dx 5 and vertical lines at 5, 10 and so on up to 45 from xmin.
  for (int i = 1; i < GridParts; ++i) {
    const float x = xmin + static_cast<float>(i) * dx, y = ymin + static_cast<float>(i) * dy;
    AddLine(_gridRep, xmin, y, xmax, y, grid);
    AddLine(_gridRep, x, ymin, x, ymax, grid);
  }
}
