#pragma once

#include <array>
#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXCurveMesh.h"

/// A face dissolved into triangles. Neighbours have the same points on their common edge.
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
};

/// Each face keeps its last mesh: it is the same object until the face, its borders or the limits change.
std::shared_ptr<const VEXFaceMesh> VEXMeshOf(const VEXFace*, const VEXMeshLimits&);
void VEXForgetMesh(const VEXFace*);
/// A chain along a part of a curve.
VEXCurveMesh VEXMeshOf(const VEXCurve*, double low, double high, const VEXMeshLimits&);
