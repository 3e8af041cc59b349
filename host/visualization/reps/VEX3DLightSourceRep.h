#pragma once

#include <array>

#include "VEX3DRep.h"
#include "VEXMathPoint.h"

/// What a light stands in: the view, which it follows, or the model.
enum VEXLightSourceMode { VEXLocalLight = 0, VEXGlobalLight = 1 };

/// A light of a viewer. It shines from far away; a local one is given along the right, upwards and towards the eye.
class VEX3DLightSourceRep : public VEXClass<VEX3DLightSourceRep, VEX3DRep> {
public:
  VEX3DLightSourceRep(int type, VEXLightSourceMode mode, const VEXMathPointf& origin,
                      const VEXMathDirectionf& towardsLight, float angle);

  void GetLocationParameters(VEXMathPointf& origin, VEXMathDirectionf& towardsLight) const {
    origin = _origin, towardsLight = _towards;
  }
  void SetLocationParameters(const VEXMathPointf& origin, const VEXMathDirectionf& towardsLight) {
    _origin = origin, _towards = towardsLight;
  }
  VEXLightSourceMode GetMode() const { return _mode; }
  void SetMode(VEXLightSourceMode mode) { _mode = mode; }
  int GetType() const { return _type; }
  float GetAngle() const { return _angle; }
  /// Red, green, blue and alpha each; null leaves one out.
  void GetColorParameters(float* ambient, float* diffuse, float* specular) const;
  void SetColorParameters(const float* ambient, const float* diffuse, const float* specular);

private:
  using Colour = std::array<float, 4>;
  int _type;
  VEXLightSourceMode _mode;
  VEXMathPointf _origin;
  VEXMathDirectionf _towards;
  float _angle;
  Colour _ambient{0, 0, 0, 1}, _diffuse, _specular;
};

// The colours that new lights have: 1 the first of a viewer, 2 the second.
const float* VEXGetDiffuseCoefficient(int light);
void VEXSetDiffuseCoefficient(int light, const float* colour);
const float* VEXGetSpecularCoefficient(int light);
void VEXSetSpecularCoefficient(int light, const float* colour);
const float* VEXGetGlobalAmbientCoefficient(); // red, green, blue: the light that comes from everywhere in new viewers
void VEXSetGlobalAmbientCoefficient(const float* colour);
