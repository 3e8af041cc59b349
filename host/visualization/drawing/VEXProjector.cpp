/*
 * Keeps a projection as three axes and an offset, so that a pixel coordinate is an axis times the
 * point plus a number. Under folds a placement into both, and points below it cost no more than
 * others. ToModel undoes the projection for the mouse line. Measure has to follow a change of the
 * axes, as it derives the pixel sizes from them.
 */
#include "VEXProjector.h"

VEXProjector::VEXProjector(const VEXMathPoint& origin, const VEXMathVector& x, const VEXMathVector& y,
                           const VEXMathVector& depth, const VEXMathPoint2D& centre, double depthOfOrigin,
                           double eyeDistance)
    : _x(x), _y(y), _depth(depth), _centre(centre), _eye(eyeDistance) {
  const VEXMathVector from = origin - VEXMathPoint();
  _offset = {-(x * from), -(y * from), depthOfOrigin - depth * from};
  Measure();
}

VEXProjector VEXProjector::Under(const VEXMathTransformation& placement) const {
  const auto along = [&](const VEXMathVector& axis) {
    return VEXMathVector(axis * placement.GetColumn(0), axis * placement.GetColumn(1), axis * placement.GetColumn(2));
  };
  const VEXMathVector& shift = placement.GetTranslation();
  VEXProjector under = *this;
  under._x = along(_x);
  under._y = along(_y);
  under._depth = along(_depth);
  // The shift goes through the outer axes: the turned ones would apply the rotation to it twice.
  under._offset += {_x * shift, _y * shift, _depth * shift};
  under.Measure();
  return under;
}

void VEXProjector::Measure() {
  const double sideways = _x.Norm();
  _pixelLength = 1 / sideways;
  // The longer axis counts, so that sizes in pixels are not underestimated when x and y differ.
  _pixelsPerUnit = std::max(sideways, _y.Norm());
}

VEXMathPoint VEXProjector::ToModel(const VEXMathPoint& pixel) const {
  // pixel.z is the depth itself, as ToPixel leaves it; in perspective it must not be 0.
  const double scale = _eye > 0 ? _eye / pixel.z : 1;
  const double x = (pixel.x - _centre.x) / scale - _offset.x, y = (_centre.y - pixel.y) / scale - _offset.y;
  const VEXMathVector yAndDepth = _y ^ _depth;
  // Solves the three axis equations by cross products. The axes need not be perpendicular, but
  // must not lie in one plane, or the divisor is 0.
  return VEXMathPoint() + (yAndDepth * x + (_depth ^ _x) * y + (_x ^ _y) * (pixel.z - _offset.z)) / (_x * yAndDepth);
}

VEXMathLine VEXProjector::GetMouseLine(double x, double y, double nearDepth, double farDepth) const {
  return {ToModel({x, y, nearDepth}), ToModel({x, y, farDepth})};
}

VEXMathVector VEXProjector::ToScreen(const VEXMathVector& normal) const {
  return VEXMathVector(normal * _x / _x.Norm(), normal * _y / _y.Norm(), -(normal * _depth) / _depth.Norm())
      .Normalize();
}
