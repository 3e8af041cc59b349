/*
 * Computes how large the light's sphere must be in model coordinates to keep its size on the
 * screen, and gives figures what they need to draw chains of points. ComputeRadius remembers its
 * last result and falls back on it when no size can be found.
 */
#include "VEXKySphericManipBaseGP.h"

#include "VEXNavigation3DViewer.h"

// With 1000 by 500 and 2 mm to the unit this is 0.4 * 500 / 2 = 100. The last argument must not be
// 0.
double VEXKyGetSphereSize(float width, float height, float mmInSupportUnit) {
  constexpr double partOfView = 0.4;
  return partOfView * std::min(width, height) / mmInSupportUnit;
}

std::vector<float> VEXKyFloatsOf(const std::vector<VEXMathPoint>& points) {
  std::vector<float> floats;
  floats.reserve(3 * points.size());
  for (const VEXMathPoint& point : points)
    for (const double coordinate : {point.x, point.y, point.z})
      floats.push_back(static_cast<float>(coordinate));
  return floats;
}

double VEXKySphericManipBaseGP::ComputeRadius(VEXRender& render, const VEXViewport* viewport) {
  const auto* viewer = dynamic_cast<VEXNavigation3DViewer*>(VEXViewer::GetCurrentViewer());
  if (!viewer)
    return _radius;
  float width = 0, height = 0;
  // A viewport of nothing but zeros counts as not given.
  if (viewport && (viewport->x || viewport->y || viewport->width || viewport->height))
    width = viewport->width, height = viewport->height;
  else
    viewer->GetGraphicSize(width, height);
  // A view without extent gives 0, and the last radius stays.
  if (const double size = VEXKyGetSphereSize(width, height, viewer->GetMMInSupportUnit()))
    _radius = render.GetMMFromModelRatio(VEXMathPointf()) * size;
  return _radius;
}

VEXGraphicAttributeSet VEXKySphericManipBaseGP::MakeAttributes(unsigned colour, unsigned lineType) {
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(colour);
  attributes.SetThickness(1);
  attributes.SetLineType(lineType);
  return attributes;
}

void VEXKySphericManipBaseGP::DrawChain(VEXRender& render, const VEXGraphicAttributeSet& attributes,
                                        const std::vector<VEXMathPoint>& points) {
  // The temporary floats live until the call returns, so the pointer holds while drawing.
  if (render.TakeAttributes(attributes))
    render.DrawPolyline(VEXKyFloatsOf(points).data(), static_cast<int>(points.size()));
}
