/*
 * Draws a comb in a 3D view: the feet, lines and envelope or base line of its teeth, then the
 * labels and the analysed tooth. ImmediateDraw saves the render's attributes, builds a Drawing
 * that fixes frame, scale and position before the eye for this one draw, runs its steps and puts
 * the attributes back. Teeth are first gathered into strokes of one colour, then sent stroke by
 * stroke. The drawing and GetBoundingSphere both take their scale from GetScale, so that the
 * sphere fits what is drawn.
 */
#include "VEXKy3DCombGP.h"
#include "VEXKyLabels.h"
#include "VEXKyScreenFrame.h"
#include "VEXSymbolType.h"

/// The comb as it is seen at one draw.
class VEXKy3DCombGP::Drawing {
public:
  // The order of the members matters: the scale needs the frame's point, and IsInFront reads the
  // comb, the render and the view, so these must be declared first.
  Drawing(const VEXKy3DCombGP& comb, VEXRender& render, const VEX3DViewpoint& view)
      : _comb(comb), _render(render), _view(view), _frame(render, view, view.GetTarget()),
        _scale(comb.GetScale(render, _frame.at)), _isInFront(IsInFront()) {}

  void DrawTeeth() const;
  void DrawLabels() const;
  void DrawAnalysed(const Analysed&) const;

private:
  struct Seen { // a tooth
    int index;
    VEXMathPointf foot, tip;
    std::optional<unsigned> colour;
  };
  /// What is drawn in one colour at a time: a thousand combs are many lines.
  struct Stroke {
    std::optional<unsigned> colour;
    std::vector<VEXMathPointf> points;
  };
  using Strokes = std::vector<Stroke>;
  Stroke& GetStroke(Strokes&, const std::optional<unsigned>& colour) const;
  VEXMathVectorf GetSeen(const VEXMathVector& way) const;
  int Take(VEXGraphicAttributeSet look, const std::optional<unsigned>& colour) const;
  bool HasLine(const Seen&) const;
  bool IsInFront() const;
  void DrawPieces(const std::vector<VEXMathPointf>&, std::size_t step) const;
  void AddToEnvelope(Strokes&, const Seen& from, const Seen& to) const;
  void DrawLine(const VEXMathPointf& from, const VEXMathPointf& to) const;
  void DrawArrow(const VEXMathPointf& tip, const VEXMathVector& way, const VEXUnicodeString& text) const;

  const VEXKy3DCombGP& _comb;
  VEXRender& _render;
  const VEX3DViewpoint& _view;
  const VEXKyScreenFrame _frame; // at the target
  const VEXKyToothScale _scale;
  const bool _isInFront; // of the eye, all of it
};

void VEXKy3DCombGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport*) {
  const auto* view = dynamic_cast<const VEX3DViewpoint*>(viewpoint);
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

VEXKyToothScale VEXKy3DCombGP::GetScale(const VEXRender& render, const VEXMathPointf& target) const {
  double scale = _scale;
  const double reference = GetReference();
  // Fit would divide by a reference of 0, so the comb keeps its own scale then. With a reference
  // of 2 and a smaller window side of 400 in the model, Fit gives 400 / 4 / 2 = 50, and a tooth of
  // 2 is drawn 100 long.
  if (Has(VEXKyCombAutomaticScale) && reference != 0) {
    const double pixels = std::min(render.GetGraphicWidth(), render.GetGraphicHeight());
    scale = VEXKyToothScale::Fit(reference, _isLogarithmic, render.GetPixelFromModelRatio(target) * pixels);
  }
  return {Has(VEXKyCombReversed) ? -scale : scale, _isLogarithmic};
}

VEXMathVectorf VEXKy3DCombGP::Drawing::GetSeen(const VEXMathVector& way) const {
  const VEXMathVectorf seen(_scale.GetDrawn(way));
  return _frame.stretch == 1 ? seen : _frame.Squeeze(seen);
}

VEXKy3DCombGP::Drawing::Stroke& VEXKy3DCombGP::Drawing::GetStroke(Strokes& strokes,
                                                                  const std::optional<unsigned>& colour) const {
  // Only the last stroke is compared, so a colour that comes back after another one starts a new
  // stroke. The reference returned holds until the next stroke is added, as the vector may move.
  if (!strokes.empty() && strokes.back().colour == colour)
    return strokes.back();
  Stroke& stroke = strokes.emplace_back(colour);
  if (strokes.size() == 1) // most often the only one
    stroke.points.reserve(2 * _comb._teeth.size());
  return stroke;
}

void VEXKy3DCombGP::Drawing::DrawTeeth() const {
  Strokes feet, teeth, envelope;
  std::optional<Seen> before;
  for (int i = static_cast<int>(_comb._teeth.size()) - 1; i >= 0; --i) {
    // A tooth left out does not become the one before, so the envelope runs straight across it.
    if (_comb._values.IsLeftOut(i))
      continue;
    const VEXMathPointf foot(_comb._teeth[i].foot);
    const Seen tooth{i, foot, foot + GetSeen(_comb._teeth[i].way), _comb.GetColour(i)};
    if (_comb.IsVisible(i)) {
      if (_comb.Has(VEXKyCombBaseMarkers))
        GetStroke(feet, tooth.colour).points.push_back(foot);
      if (HasLine(tooth))
        for (const VEXMathPointf& end : {tooth.foot, tooth.tip})
          GetStroke(teeth, tooth.colour).points.push_back(end);
      if (before)
        AddToEnvelope(envelope, *before, tooth);
    }
    // An invisible tooth is remembered too: the piece of envelope between two teeth goes with the
    // one of lower index and is drawn when that one is visible.
    before = tooth;
  }
  for (const Stroke& one : feet)
    if (Take(_comb._teethLook, one.colour))
      _render.DrawMarkers(&one.points[0].x, static_cast<int>(one.points.size()), VEXSymbolPoint);
  for (const Stroke& one : teeth)
    if (Take(_comb._teethLook, one.colour))
      DrawPieces(one.points, 2);
  for (const Stroke& one : envelope)
    if (Take(_comb._envelopeLook, one.colour))
      DrawPieces(one.points, 1);
}

/// Lines between the points, from every one (step 1) or from every second. Of a figure that reaches behind the eye
/// nothing is drawn, so a comb that does is drawn line by line.
void VEXKy3DCombGP::Drawing::DrawPieces(const std::vector<VEXMathPointf>& points, std::size_t step) const {
  const int number = static_cast<int>(points.size());
  // Four points make three lines with step 1 (0-1, 1-2, 2-3) and two with step 2 (0-1, 2-3).
  if (!_isInFront)
    for (std::size_t i = 1; i < points.size(); i += step)
      DrawLine(points[i - 1], points[i]);
  else if (step == 1)
    _render.DrawPolyline(&points[0].x, number);
  else
    _render.DrawLines(&points[0].x, number);
}

bool VEXKy3DCombGP::Drawing::IsInFront() const {
  if (_view.GetProjectionType() == VEXParallelProjection)
    return true;
  const VEX3DBoundingSphere sphere = _comb.GetBoundingSphere(_render);
  // The whole sphere must lie ahead: with its centre 50 deep along the sight, a radius of 40
  // passes and one of 60 does not.
  return (sphere.GetCenter() - _view.GetOrigin()) * _view.GetSightDirection() > sphere.GetRadius();
}

int VEXKy3DCombGP::Drawing::Take(VEXGraphicAttributeSet look, const std::optional<unsigned>& colour) const {
  // The look is a copy, so the comb's own stays as it was. 0xFF8000FF gives 255, 128, 0; the
  // lowest byte is not used.
  if (colour)
    look.SetColorRGBA(*colour >> 24, *colour >> 16 & 255, *colour >> 8 & 255);
  return _render.TakeAttributes(look);
}

bool VEXKy3DCombGP::Drawing::HasLine(const Seen& tooth) const {
  const bool isAtEnd = tooth.index == 0 || tooth.index == static_cast<int>(_comb._teeth.size()) - 1;
  const double value = _comb._values.lengths[tooth.index];
  const bool isNothing = _comb.Has(VEXKyCombSmallIsNothing) && !_comb.Has(VEXKyCombBaseLine) && !_comb._isLogarithmic &&
                         value < _comb._values.resolution;
  return (_comb.Has(VEXKyCombTeeth) || (_comb.Has(VEXKyCombEnvelope) && isAtEnd)) && !isNothing &&
         !VEXKyCombValues::IsInfinite(value);
}

void VEXKy3DCombGP::Drawing::AddToEnvelope(Strokes& envelope, const Seen& from, const Seen& to) const {
  const bool isOverTips = _comb.Has(VEXKyCombEnvelope);
  const auto isInfinite = [&](const Seen& tooth) {
    return VEXKyCombValues::IsInfinite(_comb._values.lengths[tooth.index]);
  };
  // An infinite tooth has no tip to join, but the base line goes on through its foot. Gaps are
  // measured between tips for both lines: with a box diagonal of 100, tips more than 20 apart are
  // not joined.
  if ((!isOverTips && !_comb.Has(VEXKyCombBaseLine)) || (isOverTips && (isInfinite(from) || isInfinite(to))) ||
      (_comb.Has(VEXKyCombGapsInEnvelope) && from.tip.DistanceTo(to.tip) > 0.2 * _comb._boxDiagonal))
    return;
  const VEXMathPointf &start = isOverTips ? from.tip : from.foot, &end = isOverTips ? to.tip : to.foot;
  // A new colour starts at the point where the last piece ended, so the line has no hole there.
  // Within one colour only the new end is added: teeth A, B, C give {A, B}, then {A, B, C}. After
  // a skipped piece the last point is not the start, which opens another stroke of the same
  // colour.
  if (Stroke& stroke = GetStroke(envelope, to.colour); stroke.points.empty())
    stroke.points = {start, end};
  else if (stroke.points.back() == start)
    stroke.points.push_back(end);
  else // after a gap
    envelope.push_back({to.colour, {start, end}});
}

void VEXKy3DCombGP::Drawing::DrawLine(const VEXMathPointf& from, const VEXMathPointf& to) const {
  const VEXMathPointf line[] = {from, to};
  _render.DrawPolyline(&line[0].x, 2);
}

void VEXKy3DCombGP::Drawing::DrawLabels() const {
  const bool areAtTips = _comb.Has(VEXKyCombTeeth | VEXKyCombEnvelope);
  for (const Label& label : _comb._labels) {
    const VEXMathPointf foot(label.tooth.foot);
    if (!areAtTips) {
      DrawArrow(foot, _frame.up, label.text);
      continue;
    }
    const VEXMathPointf tip = foot + GetSeen(label.tooth.way);
    // Nothing is drawn of an infinite tooth or one of length 0, so its tip is its foot and only
    // the arrow is left.
    if (tip != foot)
      DrawLine(foot, tip);
    // A reversed comb has a negative scale, so its tips lie against the way. Turned round, the
    // arrow stays beyond the tip instead of lying on the tooth.
    DrawArrow(tip, _comb.Has(VEXKyCombReversed) ? -label.tooth.way : label.tooth.way, label.text);
  }
}

void VEXKy3DCombGP::Drawing::DrawAnalysed(const Analysed& analysed) const {
  VEXGraphicAttributeSet look = _comb._labelLook;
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
  const VEXKyScreenFrame frame(_render, _view, tip);
  const VEXMathVector2Df seen = frame.GetSeen(VEXMathDirectionf(VEXMathDirection(way)));
  const VEXMathVector2Df across(-seen.y, seen.x);
  // A closed triangle: the tip comes first and last, and the two corners between lie 5 back and
  // 1.25 to each side when the way is seen in full length.
  const VEXMathPointf head[] = {tip, frame.GetPoint(seen * length + across * halfWidth),
                                frame.GetPoint(seen * length - across * halfWidth), tip};
  _render.DrawPolyline(&head[0].x, std::size(head));

  constexpr float half = 0.5f; // what points into the screen more than aside has its text below on the left
  // The anchor is on the side of the text that faces the arrow, so the text runs away from it. x
  // is asked first: (0.6, 0.8) gives the middle left, (0.4, 0.9) the bottom centre, and (0.3, 0.3)
  // falls through to the top right.
  const VEXAnchorPoint anchor = seen.x > half    ? VEXMiddleLeft
                                : seen.x < -half ? VEXMiddleRight
                                : seen.y > half  ? VEXBottomCenter
                                : seen.y < -half ? VEXTopCenter
                                                 : VEXTopRight;
  VEXKyDrawLabel(_render, frame.GetPoint(seen * toText), text, anchor);
}

VEX3DBoundingSphere VEXKy3DCombGP::GetBoundingSphere(const VEXRender& render) const {
  constexpr float label = 60; // millimetres, with its arrow
  const auto* view = dynamic_cast<const VEX3DViewpoint*>(render.GetViewpoint());
  if (!view)
    return {};
  const VEXKyToothScale scale = GetScale(render, view->GetTarget());
  const double squeezed = std::max(1.f, 1 / view->GetStretchRatio());
  const VEXMathPoint low = _feet.GetLow(), high = _feet.GetHigh(), middle = low + (high - low) / 2;
  // Half the diagonal of the box of feet plus the longest tooth as drawn: 10 and 3 give 5 + 3 = 8.
  // A stretch ratio of 0.5 counts the tooth twice, which gives 11.
  double radius = low.DistanceTo(high) / 2 + scale.GetDrawn({_longest, 0, 0}).Norm() * squeezed;
  if (_analysed) // it may stand between two others
    radius = std::max(radius, middle.DistanceTo(_analysed->tooth.foot) +
                                  scale.GetDrawn(_analysed->tooth.way).Norm() * squeezed);
  const bool isNamed = !_labels.empty() || _analysed;
  return {VEXMathPointf(middle), static_cast<float>(radius), isNamed && !render.IsPicking() ? label : 0};
}
