#include "VEX2DViewpoint.h"

#include "VEXMathBox.h"
#include "VEXVizViewer.h"

void VEX2DViewpoint::SetOrigin(const VEXMathPoint2D& origin) {
  _origin = origin;
  Changed();
}

void VEX2DViewpoint::SetZoom(float scale) {
  if (scale > 0)
    _scale = scale;
  Changed();
}

void VEX2DViewpoint::ShowRange(const VEXMathPoint2D& low, const VEXMathPoint2D& high, float width, float height) {
  const auto fit = [](double range, float pixels) { // a range of pixels, counted from 0 or 1, keeps them
    return range <= pixels && range >= pixels - 1 ? 1 : pixels / range;
  };
  const double across = high.x - low.x, upwards = high.y - low.y;
  if (!(across > 0) || !(upwards > 0) || !(width > 0) || !(height > 0))
    return;
  _scale = static_cast<float>(std::min(fit(across, width), fit(upwards, height)));
  // A range of pixels counted from 0 is one shorter than the window: it begins at the border, not half a pixel off.
  const auto middle = [this](double from, double range, float pixels) {
    return _scale == 1 && pixels - range <= 1 ? from + pixels / 2 : from + range / 2;
  };
  _origin = {-_scale * middle(low.x, across, width), -_scale * middle(low.y, upwards, height)};
  Changed();
}

void VEX2DViewpoint::Frame(const VEXMathBox& alongAxes, float width, float height, float) {
  constexpr double margin = 1.08;
  const VEXMathVector half = (alongAxes.GetHigh() - alongAxes.GetLow()) * (margin / 2);
  const VEXMathPoint middle = alongAxes.GetLow() + half / margin;
  ShowRange({middle.x - half.x, middle.y - half.y}, {middle.x + half.x, middle.y + half.y}, width, height);
}

void VEX2DViewpoint::SetProjection(float width, float height, float, float) {
  _width = width;
  _height = height;
  Changed();
}

VEXMathPoint2D VEX2DViewpoint::ComputePointFromOffset(float dx, float dy, float width, float height, float,
                                                      float) const {
  return {width / 2 - dx, dy - height / 2};
}

void VEX2DViewpoint::ComputeModelFromPixel(float x, float y, float width, float height, float, float, float& modelX,
                                           float& modelY) const {
  const VEXMathPoint at = GetProjector(width, height, 1).GetMouseLine(x, y, 0, 1).GetOrigin();
  modelX = static_cast<float>(at.x);
  modelY = static_cast<float>(at.y);
}

void VEX2DViewpoint::SetTranslationBounds(float xmin, float xmax, float ymin, float ymax) {
  _low = {xmin, ymin};
  _high = {xmax, ymax};
}

/// Puts the origin there, or as near as the bounds of what can be seen allow.
void VEX2DViewpoint::MoveTo(VEXMathPoint2D origin) {
  float width = _width, height = _height;
  if (GetViewer())
    GetViewer()->GetGraphicSize(width, height);
  const auto stop = [this](double at, double low, double high, float pixels) {
    const double least = pixels / 2 - _scale * high, most = -pixels / 2 - _scale * low;
    return least <= most ? std::clamp(at, least, most) : (least + most) / 2; // all is seen: it stays in the middle
  };
  if (_high.x > _low.x)
    origin.x = stop(origin.x, _low.x, _high.x, width);
  if (_high.y > _low.y)
    origin.y = stop(origin.y, _low.y, _high.y, height);
  SetOrigin(origin);
}

void VEX2DViewpoint::UserPan(float dx, float dy) { MoveTo({_origin.x + dx, _origin.y + dy}); }

void VEX2DViewpoint::UserZoom(float factor) {
  const float before = _scale;
  float now = before * factor;
  if (_greatestZoom > 0)
    now = std::clamp(now, _leastZoom, _greatestZoom);
  if (!(now > 0))
    return;
  BeginModification();
  SetZoom(now);
  MoveTo({_origin.x * now / before, _origin.y * now / before});
  EndModification();
}

VEXProjector VEX2DViewpoint::GetProjector(float width, float height, float) const {
  // Made for one window, it keeps its distance from the lower right corner when the window grows.
  const double x = width - (_width > 0 ? _width : width) / 2 + _origin.x;
  const double upwards = (_height > 0 ? _height : height) / 2 + _origin.y;
  return {{}, {_scale, 0, 0}, {0, _scale, 0}, {0, 0, -1}, {x, height - upwards}, 0};
}
