#pragma once

#include <array>
#include <vector>

#include "VEXBody.h"

/// A face dissolved into triangles.
struct VEXFaceMesh {
  struct Border {
    VEXEdge* edge;
    std::vector<int> points; // along the edge's geometry
  };
  std::vector<VEXMathPoint> points;
  std::vector<VEXMathDirection> normals; // of the surface, with the sense of the face
  std::vector<VEXMathPoint2D> params;
  std::vector<std::array<int, 3>> triangles; // round their normal
  std::vector<Border> borders;               // a seam has two

  /// Points and normals anew on the same parameters, while poles move.
  void Follow(const VEXFace*);
};

VEXFaceMesh VEXMeshFace(const VEXFace*, double sag, double angle, double step);
/// Parameters along a curve that keep the sag, the angle and the step.
std::vector<double> VEXMeshCurve(const VEXCurve*, double low, double high, double sag, double angle, double step);
