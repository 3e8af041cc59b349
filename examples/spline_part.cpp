// A part with a spline surface and a curve above it, both with their control points.

#include <cmath>

#include "VEX3DCustomRep.h"
#include "VEX3DMarkerGP.h"
#include "VEX3DPolylineGP.h"
#include "VEXDriver.h"

namespace {

VEXMathGridOfPoints Waves() {
  VEXMathGridOfPoints poles(6, 5);
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 5; ++j)
      poles.SetPoint(i, j, {20.0 * i, 20.0 * j, 18 * std::sin(i * 1.1) * std::cos(j * 0.9)});
  return poles;
}

void AddLine(VEX3DCustomRep& rep, const std::vector<VEXMathPoint>& points, unsigned colour) {
  std::vector<float> coordinates;
  for (const VEXMathPoint& point : points)
    for (const double coordinate : {point.x, point.y, point.z})
      coordinates.push_back(static_cast<float>(coordinate));
  VEXGraphicAttributeSet look;
  look.SetColor(colour);
  const int n = static_cast<int>(points.size());
  rep.AddGP(new VEX3DPolylineGP(coordinates.data(), n), look);
  rep.AddGP(new VEX3DMarkerGP(coordinates.data(), n, VEXSymbolFullCircle), look);
}

/// The control points, joined along both directions.
void AddNet(VEX3DCustomRep& rep, const VEXMathGridOfPoints& poles, unsigned colour) {
  for (int i = 0; i < poles.GetNbRows(); ++i) {
    std::vector<VEXMathPoint> line;
    for (int j = 0; j < poles.GetNbColumns(); ++j)
      line.push_back(poles(i, j));
    AddLine(rep, line, colour);
  }
  for (int j = 0; j < poles.GetNbColumns(); ++j) {
    std::vector<VEXMathPoint> line;
    for (int i = 0; i < poles.GetNbRows(); ++i)
      line.push_back(poles(i, j));
    AddLine(rep, line, colour);
  }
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
  AddNet(*controlPoints, surface, 246);
  AddLine(*controlPoints, curve, 247);
  driver.View()->AddRep(controlPoints); // to be framed with the part,
  driver.Look({-0.5, 0.75, -0.6}, {0, 0, 1});
  driver.View()->RemoveRep(controlPoints);
  driver.View()->AddRep(controlPoints, 1); // then drawn over it
  driver.View()->Draw();
  driver.Save(folder + "/spline_part.svg");
  controlPoints->Destroy();
}
