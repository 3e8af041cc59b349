/*
 * Holds the colours of lights and the defaults they start from. The defaults are shared by the
 * whole program, and a light copies its diffuse and specular colours when it is made. Changing a
 * default later therefore leaves existing lights as they are.
 */
#include "VEX3DLightSourceRep.h"

#include <algorithm>

namespace {

using Colour = std::array<float, 4>;

struct {
  Colour diffuse[2]{{0.56f, 0.56f, 0.56f, 1}, {0.24f, 0.24f, 0.24f, 1}};
  Colour specular[2]{{0.3f, 0.3f, 0.3f, 1}, {0, 0, 0, 1}};
  Colour ambient{0.42f, 0.42f, 0.42f, 1};
} theCoefficients;

// Light 2 has the second entry; any other number falls back on the first.
Colour& Of(Colour (&colours)[2], int light) { return colours[light == 2 ? 1 : 0]; }

// Null leaves the colour as it was, and with fewer parts the rest stays.
void Read(const float* from, Colour& colour, int parts = 4) {
  if (from)
    std::copy_n(from, parts, colour.begin());
}

} // namespace

// Each light starts with the first entry of the defaults; a second light gets its own colours only
// through SetColorParameters.
VEX3DLightSourceRep::VEX3DLightSourceRep(int type, VEXLightSourceMode mode, const VEXMathPointf& origin,
                                         const VEXMathDirectionf& towardsLight, float angle)
    : _type(type), _mode(mode), _origin(origin), _towards(towardsLight), _angle(angle),
      _diffuse(theCoefficients.diffuse[0]), _specular(theCoefficients.specular[0]) {}

void VEX3DLightSourceRep::GetColorParameters(float* ambient, float* diffuse, float* specular) const {
  // Each target that is not null must have room for four floats.
  const std::pair<float*, const Colour*> all[] = {{ambient, &_ambient}, {diffuse, &_diffuse}, {specular, &_specular}};
  for (const auto& [to, colour] : all)
    if (to)
      std::copy(colour->begin(), colour->end(), to);
}

void VEX3DLightSourceRep::SetColorParameters(const float* ambient, const float* diffuse, const float* specular) {
  Read(ambient, _ambient);
  Read(diffuse, _diffuse);
  Read(specular, _specular);
}

const float* VEXGetDiffuseCoefficient(int light) { return Of(theCoefficients.diffuse, light).data(); }
void VEXSetDiffuseCoefficient(int light, const float* colour) { Read(colour, Of(theCoefficients.diffuse, light)); }
const float* VEXGetSpecularCoefficient(int light) { return Of(theCoefficients.specular, light).data(); }
void VEXSetSpecularCoefficient(int light, const float* colour) { Read(colour, Of(theCoefficients.specular, light)); }
const float* VEXGetGlobalAmbientCoefficient() { return theCoefficients.ambient.data(); }
// Only three parts are read, so alpha stays 1.
void VEXSetGlobalAmbientCoefficient(const float* colour) { Read(colour, theCoefficients.ambient, 3); }
