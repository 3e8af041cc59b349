/*
 * Keeps a text, a unit and a point for each kind of value and shows the chosen ones as labels.
 * SetText, SetDisplay and SetVisibility store their part and call Refresh, which empties the rep
 * and builds its labels again.
 */
#include "VEXKyCCKLightRep.h"

#include "VEXMsgCatalog.h"

VEXKyCCKLightRep::VEXKyCCKLightRep() {
  // Indexed by Kind, so the order has to be that of the enum.
  const char* const titles[] = {"Frm1.UnitMillimeter.Title", "Frm1.UnitDegree.Title", "Frm1.UnitPercent.Title"};
  for (const Kind kind : {Distance, Angle, Curvature})
    _values[kind].unit = VEXMsgCatalog::BuildMessage("VEXKyConnectCheckerDialog", titles[kind]);
}

void VEXKyCCKLightRep::Set(Kind kind, double value, const VEXMathPoint* point) {
  VEXUnicodeString text;
  text.BuildFromNum(value, kind == Distance ? "%6.3f" : "%5.1f");
  SetText(kind, text + _values[kind].unit, point);
}

void VEXKyCCKLightRep::SetText(Kind kind, const VEXUnicodeString& text, const VEXMathPoint* point) {
  _values[kind].text = text;
  if (point)
    (_type == VEXKyCCKSurfaces ? _values[kind].point : _commonPoint) = *point;
  Refresh();
}

void VEXKyCCKLightRep::SetDisplay(int which) {
  _shown = which;
  Refresh();
}

void VEXKyCCKLightRep::SetVisibility(int visible) {
  _isVisible = visible != 0;
  Refresh();
}

void VEXKyCCKLightRep::Refresh() {
  constexpr int step = 5; // millimetres from one label to the next
  EmptyGPs();
  for (const Kind kind : {Distance, Angle, Curvature})
    if (_shown & 1 << kind) {
      const Value& value = _values[kind];
      const bool isApart = _type == VEXKyCCKSurfaces;
      // GetGPSize() counts the labels already added, so hidden kinds leave no gap: with _shown = 5
      // the distance is at 0 and the curvature at -5.
      AddGP(new VEXKy3DAnnotationTextGP(isApart ? value.point : _commonPoint, value.text, VEXMathDirection2D(0, 1),
                                        isApart ? 0 : -step * GetGPSize(), VEXTopRight, 0, 0, 0),
            VEXGraphicAttributeSet());
    }
  if (_type != VEXKyCCKSurfaces)
    SetShowMode(!_isVisible);
}
