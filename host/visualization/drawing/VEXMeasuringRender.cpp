/*
 * Collects the points of what would be drawn into one box along the axes of the scene's viewpoint.
 */
#include "VEXMeasuringRender.h"

#include "VEX3DFaceGP.h"

int VEXMeasuringRender::IsVisible3D(const VEXGraphicAttributeSet& attributes, const VEX3DBoundingSphere& sphere,
                                    VEXRep*, int) {
  if (attributes.IsNoShow() || sphere.GetState() == 2)
    return 0;
  if (!sphere.IsSet() || sphere.GetRadius() > 0)
    return 1;
  // A sphere without a radius gives its centre to the box, and its rep is not drawn.
  Add(&sphere.GetCenter().x, 1);
  return 0;
}

void VEXMeasuringRender::DrawFace(const VEX3DFaceGP& face) {
  const std::vector<float>& vertices = face.GetVertices();
  Add(vertices.data(), static_cast<int>(vertices.size() / 3));
}

void VEXMeasuringRender::Add(const float* points, int n) {
  VEXMathVector right, up, sight;
  GetSceneViewpoint()->GetAxes(right, up, sight);
  for (int i = 0; i < n; ++i) {
    // Taken to the scene first, so that points from different frames can share the box.
    const VEXMathVector p = GetFrame().toScene * VEXMathPoint(VEXMathPointf(points + 3 * i)) - VEXMathPoint();
    _box.Add(VEXMathPoint(p * right, p * up, p * sight));
  }
}
