// A part with a spline surface and a curve above it, both with their control points.

#include <cmath>

#include "ControlPointNet.h"
#include "VEXDriver.h"
#include "VEXPalette.h"

namespace {

VEXMathGridOfPoints Waves() {
  VEXMathGridOfPoints poles(6, 5);
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 5; ++j)
      poles.SetPoint(i, j, {20.0 * i, 20.0 * j, 18 * std::sin(i * 1.1) * std::cos(j * 0.9)});
  return poles;
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  const VEXMathGridOfPoints surface = Waves();
  const std::vector<VEXMathPoint> curve{{0, 20, 40}, {25, 50, 62}, {50, 10, 40}, {75, 70, 62}, {100, 40, 40}};
  driver.AddSurface(surface, 3, 3);
  driver.AddCurve(curve, 3);

  auto* controlPoints = new VEX3DCustomRep;
  AddNet(*controlPoints, surface, VEXPalette::Teal);
  AddLine(*controlPoints, curve, VEXPalette::Crimson);
  driver.View()->AddRep(controlPoints); // to be framed with the part,
  driver.Look({-0.5, 0.75, -0.6}, {0, 0, 1});
  driver.View()->RemoveRep(controlPoints);
  driver.View()->AddRep(controlPoints, 1); // then drawn over it
  driver.View()->Draw();
  driver.Save(folder + "/spline_part.svg");
  controlPoints->Destroy();
}
