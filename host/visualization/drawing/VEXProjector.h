#pragma once

#include "VEXMathTransformation.h"

/// Takes points of a model to the pixels of a window: x to the right and y downwards from the upper left corner, z the
/// depth, away from the eye.
class VEXProjector {
public:
  VEXProjector() = default;
  /// The axes give pixels (upwards for y) and depth for a point; the centre is a pixel. With an eye distance, what lies
  /// at that depth keeps its size and the rest grows or shrinks.
  VEXProjector(const VEXMathPoint& origin, const VEXMathVector& x, const VEXMathVector& y, const VEXMathVector& depth,
               const VEXMathPoint2D& centre, double depthOfOrigin, double eyeDistance = 0);
  VEXProjector Under(const VEXMathTransformation& placement) const; // the same for points that are placed so

  template <class Point> VEXMathPoint ToPixel(const Point& p) const {
    const double depth = _depth.x * p.x + _depth.y * p.y + _depth.z * p.z + _offset.z;
    const double x = _x.x * p.x + _x.y * p.y + _x.z * p.z + _offset.x;
    const double y = _y.x * p.x + _y.y * p.y + _y.z * p.z + _offset.y;
    const double scale = _eye > 0 ? _eye / depth : 1;
    return {_centre.x + scale * x, _centre.y - scale * y, depth};
  }
  bool IsBehindEye(const VEXMathPoint& pixel) const { return _eye > 0 && pixel.z < 1e-3 * _eye; }
  bool IsPerspective() const { return _eye > 0; }

  double GetPixelLength(double depth) const {
    return (_eye > 0 ? depth / _eye : 1) * _pixelLength;
  } // measured sideways
  double GetPixelsPerUnit(double depth) const { return (_eye > 0 ? _eye / depth : 1) * _pixelsPerUnit; } // at most
  /// A depth in pixels that is linear across the screen, as x and y are.
  double GetFlatDepth(double depth) const { return (_eye > 0 ? _eye - _eye * _eye / depth : depth) / _pixelLength; }
  /// The line of all points that one pixel shows, from the nearer depth (parameter 0) to the farther one (1).
  VEXMathLine GetMouseLine(double x, double y, double nearDepth, double farDepth) const;
  VEXMathVector ToScreen(const VEXMathVector& normal) const; // a unit vector: right, up, towards the eye

private:
  void Measure();
  VEXMathPoint ToModel(const VEXMathPoint& pixel) const;

  VEXMathVector _x{1, 0, 0}, _y{0, 1, 0}, _depth{0, 0, -1}, _offset;
  VEXMathPoint2D _centre;
  double _eye = 0, _pixelLength = 1, _pixelsPerUnit = 1;
};
