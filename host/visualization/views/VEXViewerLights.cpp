/*
 * Owns the two lights of a viewer with its ambient colour and texture, and turns them into the
 * lighting that drawing uses. Take replaces the lights and ends those no longer held; See reduces
 * each light to a direction and two strengths, and blends all colours into one.
 */
#include "VEXViewerLights.h"

#include <algorithm>
#include <utility>

#include "VEX3DViewpoint.h"

namespace {

double StrongestOf(const float* colour) { return std::max({colour[0], colour[1], colour[2]}); }

/// In the directions of the view.
VEXMathVector Towards(const VEX3DLightSourceRep& light, const VEX3DViewpoint* view) {
  VEXMathPointf origin;
  VEXMathDirectionf direction;
  light.GetLocationParameters(origin, direction);
  const VEXMathVector towards = VEXMathDirection(direction.x, direction.y, direction.z);
  // A local light is already given in the directions of the view, so it follows the camera; others
  // are turned into them below.
  if (light.GetMode() == VEXLocalLight || !view)
    return towards;
  VEXMathVector right, up, sight;
  view->GetAxes(right, up, sight);
  // The third part points at the viewer, against the sight: with sight (0, 0, -1), a light towards
  // (0, 0, 1) gets 1.
  return {towards * right, towards * up, -(towards * sight)};
}

} // namespace

VEXViewerLights::VEXViewerLights() {
  std::copy_n(VEXGetGlobalAmbientCoefficient(), 3, ambient.begin());
  auto* second = new VEX3DLightSourceRep(0, VEXLocalLight, {}, VEXMathDirectionf(0.7f, -0.15f, 0.6f), 180);
  second->SetColorParameters(nullptr, VEXGetDiffuseCoefficient(2), VEXGetSpecularCoefficient(2));
  Take(new VEX3DLightSourceRep(0, VEXLocalLight, {}, VEXMathDirectionf(-0.45f, 0.6f, 0.75f), 180), second);
}

void VEXViewerLights::Take(VEX3DLightSourceRep* first, VEX3DLightSourceRep* second) {
  // Remembered first because a light may be handed in again or change places; only those not among
  // the new ones are destroyed.
  VEX3DLightSourceRep* const former[] = {_lights[0], _lights[1]};
  _lights[0] = first;
  _lights[1] = second;
  for (VEX3DLightSourceRep* light : former)
    if (light && light != first && light != second)
      light->Destroy();
}

VEXLighting VEXViewerLights::See(const VEX3DViewpoint* view) const {
  VEXLighting seen;
  seen.lights.clear();
  seen.ambient = StrongestOf(ambient.data());
  std::array<double, 3> sum{ambient[0], ambient[1], ambient[2]};
  for (const VEX3DLightSourceRep* light : _lights) {
    if (!light)
      continue;
    float diffuse[4], specular[4];
    light->GetColorParameters(nullptr, diffuse, specular);
    seen.lights.push_back({Towards(*light, view), StrongestOf(diffuse), StrongestOf(specular)});
    for (std::size_t i = 0; i < 3; ++i)
      sum[i] += diffuse[i];
  }
  // Only the hue is kept, as the strengths are stored apart: a sum of (2, 1, 0.5) gives (1, 0.5,
  // 0.25). If all is black, the colour keeps its initial value.
  const double strongest = std::max({sum[0], sum[1], sum[2]});
  for (std::size_t i = 0; i < 3 && strongest > 0; ++i)
    seen.colour[i] = sum[i] / strongest;
  return seen;
}
