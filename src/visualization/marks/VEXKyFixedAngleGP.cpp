/*
 * Draws an angle as an arc in its own plane, with an optional arrow head and text. The constructor
 * prepares the two axes of the arc and its bisector once; DrawFigure lays them down in the current
 * frame, computes flat arc points about the origin and places them in the model.
 */
#include "VEXKyFixedAngleGP.h"

#include "VEXKyArcPoints.h"
#include "VEXRender.h"

// The normal and the start side must be unit vectors at right angles, because their cross product
// serves unscaled as the second axis of the arc.
VEXKyFixedAngleGP::VEXKyFixedAngleGP(const VEXMathPoint& point, const VEXMathVector& normal,
                                     const VEXMathVector& startSide, double degrees, const char* text, float size,
                                     const VEXMathVector& offset, unsigned char withArrow)
    : _point(point), _offset(offset), _startSide(startSide), _acrossSide(normal ^ startSide),
      _bisector(VEXMathVector(startSide).Rotate(normal, degrees / 2 * VEXDegreeToRadian)),
      _angle(degrees * VEXDegreeToRadian), _size(size), _text(text), _hasArrow(withArrow != 0) {}

void VEXKyFixedAngleGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const VEXMathPointf centre = _point + frame.LayDown(_offset * frame.millimetre);
  const VEXMathVectorf x = frame.LayDown(_startSide), y = frame.LayDown(_acrossSide);
  const auto place = [&](const VEXMathVector2Df& inArc) { return centre + x * inArc.x + y * inArc.y; };
  const float radius = _size * frame.millimetre;

  std::vector<VEXMathPointf> arc;
  const std::vector<VEXMathVector2Df> points =
      VEXKyGetArcPoints(radius, 0, _angle, render.MeasureSphere({_point, radius}), 2);
  // No points means neither arc nor arrow head, but the text is still drawn.
  for (const VEXMathVector2Df& point : points)
    arc.push_back(place(point));
  if (!arc.empty())
    render.DrawPolyline(&arc[0].x, static_cast<int>(arc.size()), 1);
  if (!arc.empty() && _hasArrow) {
    const VEXMathVector2Df end = points.back(), aside(-0.025f * end.y, 0.025f * end.x);
    const VEXMathPointf head[] = {place(end * 0.9f + aside), place(end), place(end * 0.9f - aside)};
    render.DrawPolyline(&head[0].x, 3, 1);
  }
  if (_text.IsEmpty())
    return;
  // Measured from the point itself, so the offset moves the arc and not the text. A size of 10
  // puts the text at 12 millimetres.
  const VEXMathPointf beyond = _point + frame.LayDown(_bisector * ((_size + 2) * frame.millimetre));
  render.Draw3DText(&beyond.x, _text, _bisector * frame.right < 0 ? VEXMiddleRight : VEXMiddleLeft);
}
