/*
 * Draws the comb in 3D views, with sizes worked out anew for the current view. ImmediateDraw saves
 * the render's attributes, builds a Drawing for this one call, lets it draw the teeth, the labels
 * and the analysed tooth in that order, and puts the attributes back. The Drawing holds the screen
 * frame at the view's target and the scale that turns values into model lengths. GetSeen applies
 * both, so that teeth, envelope, labels and the analysed tooth agree on where a tip is.
 */
#include "VEXKy3DCombGP.h"
#include "VEXKyLabels.h"
#include "VEXKyScreenFrame.h"
#include "VEXSymbolType.h"

/// The comb as it is seen at one draw.
class VEXKy3DCombGP::Drawing {
public:
  Drawing(const VEXKy3DCombGP& comb, VEXRender& render, const VEX3DViewpoint& view)
      : _comb(comb), _render(render), _view(view), _frame(render, view, view.GetTarget()), _scale(GetScale()) {}

  void DrawTeeth() const;
  void DrawLabels() const;
  void DrawAnalysed(const Analysed&) const;

private:
  struct Seen { // a tooth
    int index;
    VEXMathPointf foot, tip;
    std::optional<unsigned> colour;
  };
  double GetScale() const; // how long a value of 1 is
  VEXMathVectorf GetSeen(const VEXMathVector& way) const;
  int Take(VEXGraphicAttributeSet look, const std::optional<unsigned>& colour) const;
  void DrawTooth(const Seen&) const;
  void DrawEnvelope(const Seen& from, const Seen& to) const;
  void DrawLine(const VEXMathPointf& from, const VEXMathPointf& to) const;
  void DrawArrow(const VEXMathPointf& tip, const VEXMathVector& way, const VEXUnicodeString& text) const;

  const VEXKy3DCombGP& _comb;
  VEXRender& _render;
  const VEX3DViewpoint& _view;
  // Must stay declared above _scale: GetScale reads it while the members are being initialised.
  const VEXKyScreenFrame _frame; // at the target
  const double _scale;
};

void VEXKy3DCombGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport*) {
  const auto* view = dynamic_cast<const VEX3DViewpoint*>(viewpoint);
  // Without teeth nothing is drawn, not even an analysed tooth.
  if (!view || _teeth.empty())
    return;
  VEXGraphicAttributeSet before;
  render.GetAttributes(before);
  const Drawing drawing(*this, render, *view);
  drawing.DrawTeeth();
  if (render.TakeAttributes(_labelLook))
    drawing.DrawLabels();
  if (_analysed)
    drawing.DrawAnalysed(*_analysed);
  render.TakeAttributes(before);
}

// The automatic scale makes the reference value a quarter of the smaller window side long. If a
// pixel is 0.1 in the model and that side has 800, the quarter is 20, so a reference of 50 gives
// 0.4. In logarithmic mode a reference of 99 counts as log10(100) = 2 and gives 10. A reference of
// 0 would divide by zero, so the set scale is kept then. Reversal is just a negative scale.
double VEXKy3DCombGP::Drawing::GetScale() const {
  double scale = _comb._scale;
  const double reference = _comb.GetReference();
  if (_comb.Has(VEXKyCombAutomaticScale) && reference != 0) {
    const double window = std::min(_render.GetGraphicWidth(), _render.GetGraphicHeight());
    const double quarter = _render.GetPixelFromModelRatio(_frame.at) * window / 4;
    scale = quarter / (_comb._isLogarithmic ? std::log10(1 + reference) : reference);
  }
  return _comb.Has(VEXKyCombReversed) ? -scale : scale;
}

// Zero has no direction and would be a divisor in logarithmic mode, and an infinite value has no
// drawable length: both give a null offset, so the tip falls on the foot. With a logarithmic scale
// of 10, a value of 9 becomes 10 long, as log10(1 + 9) is 1.
VEXMathVectorf VEXKy3DCombGP::Drawing::GetSeen(const VEXMathVector& way) const {
  const double value = way.Norm();
  if (value == 0 || VEXKyCombValues::IsInfinite(value))
    return {};
  const VEXMathVectorf seen(way * (_comb._isLogarithmic ? _scale * std::log10(1 + value) / value : _scale));
  return _frame.stretch == 1 ? seen : _frame.Squeeze(seen);
}

// Runs from the last tooth to the first. A tooth that is left out is skipped altogether, so the
// envelope spans it. An invisible one still becomes the neighbour of the next: with teeth 0 to 4
// and 2 invisible, the segments 4-3, 2-1 and 1-0 may be drawn, but not 3-2.
void VEXKy3DCombGP::Drawing::DrawTeeth() const {
  std::optional<Seen> before;
  for (int i = static_cast<int>(_comb._teeth.size()) - 1; i >= 0; --i) {
    if (_comb._values.IsLeftOut(i))
      continue;
    const VEXMathPointf foot(_comb._teeth[i].foot);
    const Seen tooth{i, foot, foot + GetSeen(_comb._teeth[i].way), _comb.GetColour(i)};
    if (_comb.IsVisible(i)) {
      DrawTooth(tooth);
      if (before)
        DrawEnvelope(*before, tooth);
    }
    before = tooth;
  }
}

// The look is a copy, so the comb's own stays as it is. Alpha is dropped here, as it only decides
// visibility: 0x336699FF gives 51, 102, 153.
int VEXKy3DCombGP::Drawing::Take(VEXGraphicAttributeSet look, const std::optional<unsigned>& colour) const {
  if (colour)
    look.SetColorRGBA(*colour >> 24, *colour >> 16 & 255, *colour >> 8 & 255);
  return _render.TakeAttributes(look);
}

void VEXKy3DCombGP::Drawing::DrawTooth(const Seen& tooth) const {
  // With an envelope but no teeth, the first and last tooth are still drawn, to join its ends to
  // the curve.
  const bool isAtEnd = tooth.index == 0 || tooth.index == static_cast<int>(_comb._teeth.size()) - 1;
  const bool hasLine = _comb.Has(VEXKyCombTeeth) || (_comb.Has(VEXKyCombEnvelope) && isAtEnd);
  const double value = _comb._values.lengths[tooth.index];
  const bool isNothing = _comb.Has(VEXKyCombSmallIsNothing) && !_comb.Has(VEXKyCombBaseLine) && !_comb._isLogarithmic &&
                         value < _comb._values.resolution;
  if (!Take(_comb._teethLook, tooth.colour))
    return;
  if (_comb.Has(VEXKyCombBaseMarkers))
    _render.DrawMarkers(&tooth.foot.x, 1, VEXSymbolPoint);
  if (hasLine && !isNothing && !VEXKyCombValues::IsInfinite(value))
    DrawLine(tooth.foot, tooth.tip);
}

void VEXKy3DCombGP::Drawing::DrawEnvelope(const Seen& from, const Seen& to) const {
  const bool isOverTips = _comb.Has(VEXKyCombEnvelope);
  const auto isInfinite = [&](const Seen& tooth) {
    return VEXKyCombValues::IsInfinite(_comb._values.lengths[tooth.index]);
  };
  // Without an envelope the base line runs through the feet instead. Gaps are measured between the
  // tips in both cases: with a box diagonal of 100, a segment is dropped when they are more than
  // 20 apart. Take comes last, so that the attributes change only for what is drawn.
  if ((!isOverTips && !_comb.Has(VEXKyCombBaseLine)) || (isOverTips && (isInfinite(from) || isInfinite(to))) ||
      (_comb.Has(VEXKyCombGapsInEnvelope) && from.tip.DistanceTo(to.tip) > 0.2 * _comb._boxDiagonal) ||
      !Take(_comb._envelopeLook, to.colour))
    return;
  if (isOverTips)
    DrawLine(from.tip, to.tip);
  else
    DrawLine(from.foot, to.foot);
}

void VEXKy3DCombGP::Drawing::DrawLine(const VEXMathPointf& from, const VEXMathPointf& to) const {
  const VEXMathPointf line[] = {from, to};
  _render.DrawPolyline(&line[0].x, 2);
}

// Relies on the caller having taken the label look. Without teeth or envelope there are no tips to
// point at, so the arrow stands on the foot and goes up the screen.
void VEXKy3DCombGP::Drawing::DrawLabels() const {
  const bool areAtTips = _comb.Has(VEXKyCombTeeth | VEXKyCombEnvelope);
  for (const Label& label : _comb._labels) {
    const VEXMathPointf foot(label.tooth.foot);
    if (!areAtTips) {
      DrawArrow(foot, _frame.up, label.text);
      continue;
    }
    const VEXMathPointf tip = foot + GetSeen(label.tooth.way);
    if (tip != foot)
      DrawLine(foot, tip);
    // A reversed tooth lies on the other side of its foot, so the arrow has to turn with it.
    DrawArrow(tip, _comb.Has(VEXKyCombReversed) ? -label.tooth.way : label.tooth.way, label.text);
  }
}

void VEXKy3DCombGP::Drawing::DrawAnalysed(const Analysed& analysed) const {
  VEXGraphicAttributeSet look = _comb._labelLook;
  // Here the colour is an index of the palette, not 0xRRGGBBAA as for the other teeth.
  if (analysed.colour)
    look.SetColor(*analysed.colour);
  if (!_render.TakeAttributes(look))
    return;
  const VEXMathPointf foot(analysed.tooth.foot), tip = foot + GetSeen(analysed.tooth.way);
  if (_comb.Has(VEXKyCombBaseMarkers))
    _render.DrawMarkers(&tip.x, 1, VEXSymbolPoint);
  if (_comb.Has(VEXKyCombTeeth))
    DrawLine(foot, tip);
  const bool isAlongTooth = _comb.Has(VEXKyCombTeeth | VEXKyCombEnvelope);
  DrawArrow(tip, isAlongTooth ? analysed.tooth.way : _frame.up, analysed.text);
}

void VEXKy3DCombGP::Drawing::DrawArrow(const VEXMathPointf& tip, const VEXMathVector& way,
                                       const VEXUnicodeString& text) const {
  constexpr float length = 5, halfWidth = 1.25f, toText = 7.5f; // millimetres
  // Measured at the tip itself, as the length of a millimetre may differ from that at the target.
  const VEXKyScreenFrame frame(_render, _view, tip);
  // The projection is not made a unit vector, so the head shrinks as it turns into the screen:
  // full size is 5 by 2.5 millimetres, and a seen length of 0.6 gives 3 by 1.5.
  const VEXMathVector2Df seen = frame.GetSeen(VEXMathDirectionf(VEXMathDirection(way)));
  const VEXMathVector2Df across(-seen.y, seen.x);
  const VEXMathPointf head[] = {tip, frame.GetPoint(seen * length + across * halfWidth),
                                frame.GetPoint(seen * length - across * halfWidth), tip};
  _render.DrawPolyline(&head[0].x, std::size(head));

  constexpr float half = 0.5f; // what points into the screen more than aside has its text below on the left
  const VEXAnchorPoint anchor = seen.x > half    ? VEXMiddleLeft
                                : seen.x < -half ? VEXMiddleRight
                                : seen.y > half  ? VEXBottomCenter
                                : seen.y < -half ? VEXTopCenter
                                                 : VEXTopRight;
  VEXKyDrawLabel(_render, frame.GetPoint(seen * toText), text, anchor);
}
