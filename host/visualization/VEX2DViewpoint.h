#pragma once

#include "VEXViewpoint.h"

/// A flat view that lies over the scene.
class VEX2DViewpoint : public VEXClass<VEX2DViewpoint, VEXViewpoint> {
public:
  /// The origin is where the point (0, 0) appears, in pixels from the middle, y upwards; the scale is pixels for a
  /// unit.
  explicit VEX2DViewpoint(const VEXMathPoint2D& origin = {}, float scale = 1) : _origin(origin), _scale(scale) {}

  void SetOrigin(const VEXMathPoint2D& origin);
  const VEXMathPoint2D& GetOrigin() const { return _origin; }
  float GetZoom() const { return _scale; }

  /// The window that the view is made for: its size and the resolutions that VEXGraphicWindow answers. Until then it is
  /// made for any.
  void SetProjection(float width, float height, float xResolution, float yResolution);
  /// The origin that puts (0, 0) so many pixels from the lower right corner.
  VEXMathPoint2D ComputePointFromOffset(float dx, float dy, float width, float height, float xResolution,
                                        float yResolution) const;

  VEXProjector GetProjector(float width, float height, float mmInSupportUnit) const override;

private:
  VEXMathPoint2D _origin;
  float _scale, _width = 0, _height = 0;
};

using VEX2DViewpoint_var = VEXVar<VEX2DViewpoint>;
