#include "VEX2DViewpoint.h"

void VEX2DViewpoint::SetOrigin(const VEXMathPoint2D& origin) {
  _origin = origin;
  Changed();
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

VEXProjector VEX2DViewpoint::GetProjector(float width, float height, float) const {
  // Made for one window, it keeps its distance from the lower right corner when the window grows.
  const double x = width - (_width > 0 ? _width : width) / 2 + _origin.x;
  const double upwards = (_height > 0 ? _height : height) / 2 + _origin.y;
  return {{}, {_scale, 0, 0}, {0, _scale, 0}, {0, 0, -1}, {x, height - upwards}, 0};
}
