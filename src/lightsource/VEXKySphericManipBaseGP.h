#pragma once

#include "VEXDynamicGP.h"
#include "VEXViewport.h"

/// Base of the figures round the light's sphere. They have the same size on the screen at every zoom.
class VEXKySphericManipBaseGP : public VEXClass<VEXKySphericManipBaseGP, VEXDynamicGP> {
public:
  /// Of the sphere, in the coordinates of the rep. Without a view of a document the last one.
  double ComputeRadius(VEXRender&, const VEXViewport*);

protected:
  static VEXGraphicAttributeSet MakeAttributes(unsigned colour, unsigned lineType = 1);
  /// Draws with these attributes, unless the render wants nothing that has them.
  static void DrawChain(VEXRender&, const VEXGraphicAttributeSet&, const std::vector<VEXMathPoint>&);

private:
  double _radius = 0;
};

/// The radius of the sphere on the screen, in millimetres: a part of the smaller side of what it is seen in.
double VEXKyGetSphereSize(float width, float height, float mmInSupportUnit);
std::vector<float> VEXKyFloatsOf(const std::vector<VEXMathPoint>&);
