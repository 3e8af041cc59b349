#pragma once

#include "VEXMathBox.h"
#include "VEXRender.h"

/// Measures what would be drawn, along the directions right, up and sight. What is sized on the screen counts as a
/// point.
class VEXMeasuringRender : public VEXClass<VEXMeasuringRender, VEXRender> {
public:
  using VEXClass::VEXClass;
  const VEXMathBox& GetBox() const { return _box; }

  int IsVisible3D(const VEXGraphicAttributeSet&, const VEX3DBoundingSphere&, VEXRep*, int = 0) override;
  void DrawFace(const VEX3DFaceGP&) override;
  void DrawPolyline(const float* points, int n, int = 0) override { Add(points, n); }
  void DrawLines(const float* points, int n, int = 0, int = 0) override { Add(points, n); }
  void DrawMarkers(const float* points, int n, int) override { Add(points, n); }
  void DrawTriangles(const float* points, int n, const std::vector<int>&, const unsigned* = nullptr) override {
    Add(points, n);
  }

protected:
  void DrawText(const Box&, const VEXUnicodeString&, float, int) override {}
  void DrawPicture(const Box&, const VEXPixelImage&) override {}

private:
  void Add(const float* points, int n);

  VEXMathBox _box;
};
