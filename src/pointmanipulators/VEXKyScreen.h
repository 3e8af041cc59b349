#pragma once

#include "VEXKyManipulationFunctions.h"
#include "VEXViewer.h"

/// The current view: its plane along (up x sight) and up, and what pixels are measured with. In the scene.
struct VEXKyScreen {
  VEXKyScreen() { GetScreenCharacteristics(plane, width, height, mmInSupportUnit, stretchRatio, viewpoint); }
  float GetSquarePixelDistance(const VEXMathPoint& a, const VEXMathPoint& b) const {
    const VEXMathPoint2Df from = GetPixel(a), to = GetPixel(b);
    return from.SquareDistanceTo(to);
  }

  bool IsPerspective() const { return viewpoint.GetProjectionType() == VEXConicProjection; }
  /// The line of sight through a place: from the eye in perspective, else from the place.
  VEXMathLine GetSight(const VEXMathPoint& place) const {
    const VEXMathPoint eye(viewpoint.GetOrigin());
    return IsPerspective() ? VEXMathLine(eye, VEXMathDirection(place - eye))
                           : VEXMathLine(place, VEXMathDirection(viewpoint.GetSightDirection()));
  }

  VEXMathPlane plane;
  float width = 0, height = 0, mmInSupportUnit = 0, stretchRatio = 1;
  VEX3DViewpoint viewpoint;

private:
  VEXMathPoint2Df GetPixel(const VEXMathPoint& point) const {
    VEXMathPoint2Df pixel;
    viewpoint.ComputePixelFromModel(point, width, height, mmInSupportUnit, pixel.x, pixel.y, stretchRatio);
    return pixel;
  }
};
