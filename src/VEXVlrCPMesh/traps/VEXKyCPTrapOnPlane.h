#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXMathPlane.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXRawColl.h"

/// Which points of a mesh lie in a rectangle, seen in a plane whose directions are perpendicular.
class VEXKyCPTrapOnPlane {
public:
  static VEXKyCPTrapOnPlane* Create(); // the caller deletes it
  virtual ~VEXKyCPTrapOnPlane() = default;

  virtual void SetPlane(const VEXMathPlane&) = 0;
  /// Four corners, one after the other. Its sides run along the directions of the plane.
  virtual void SetTrapPoints(const VEXMathSetOfPointsND&) = 0;
  virtual void SetGrid(const VEXMathGridOfPoints&) = 0;
  virtual HRESULT Run() = 0;                                                     // E_FAIL without a mesh or a rectangle
  virtual void GetResult(VEXRawCollint& rows, VEXRawCollint& columns) const = 0; // row by row
};
