// A vaulted shell with a hole of five sides, and the surface that fills it, with gap and angle at each border.

#include <cstdio>

#include "EdgeLines.h"
#include "VEX3DAnnotationTextGP.h"
#include "VEXDriver.h"
#include "VEXKyAdvFillOperator.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyTopologyServices.h"

namespace {

constexpr int NumberOfSides = 5;

/// Round the middle, by angle and distance.
VEXMathPoint PointAt(double side, double distance) {
  // Corners lie on a circle of radius 1, turned by 0.3 radians; the distance is applied later.
  const auto corner = [](int i) {
    const double angle = 2 * M_PI * i / NumberOfSides + 0.3;
    return VEXMathVector(std::cos(angle), std::sin(angle), 0);
  };
  // The whole part of side picks a side, and the rest goes straight along it: 2.5 is halfway
  // between corners 2 and 3. The distance is therefore that of the corners; at 25 the middle of a
  // side is only about 20.2 from the centre.
  const int i = static_cast<int>(side);
  const VEXMathVector place = (corner(i) + (corner(i + 1) - corner(i)) * (side - i)) * distance;
  // The height depends on x and y alone, so neighbouring pieces have the same height wherever they
  // meet.
  return {place.x, place.y, 18 * std::cos(place.x / 28) * std::cos(place.y / 34)};
}

/// A piece of the shell outside one side of the hole.
VEXBody* MakePiece(VEXGeoFactory* factory, int side) {
  constexpr int n = 6;
  VEXMathGridOfPoints poles(n, n);
  // Rows run along the side and columns outwards, from 25 to 55. The last row stops at 0.9999999
  // of the side, so that PointAt still counts it to this side; that is less than 0.00001 short of
  // the corner.
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < n; ++j)
      poles.SetPoint(i, j, PointAt(side + (i == n - 1 ? 0.9999999 : i / (n - 1.0)), 25 + 6.0 * j));
  VEXFace* face = nullptr;
  // Six poles with degree 5 make a single span in each direction.
  return CreateFaceFromSurface(factory, factory->CreateNurbsSurface(VEXKnotVector(n - 1), VEXKnotVector(n - 1), 0, poles, nullptr), face);
}

/// The border of a piece that is nearest to the middle.
VEXEdge* FindInnerBorder(const VEXBody* piece, VEXMathPoint& middle) {
  VEXListPtrVEXCell edges;
  piece->GetAllCells(edges, 1);
  VEXEdge* inner = nullptr;
  for (VEXCell* edge : edges) {
    VEXMathPoint centre;
    edge->GetCentre(centre);
    // Distance is taken from the vertical axis, without the height. The middle holds the best so
    // far as well as the answer; its incoming value is not read, because the first edge is taken
    // unseen.
    if (!inner || std::hypot(centre.x, centre.y) < std::hypot(middle.x, middle.y))
      inner = static_cast<VEXEdge*>(edge), middle = centre;
  }
  return inner;
}

// The lines are destroyed after the picture is saved, so the caller must not touch them again.
void Draw(VEXDriver& driver, VEX3DRep* lines, const std::string& file) {
  driver.View()->AddRep(lines, 1);
  driver.Look({-0.1, 0.5, -0.8}, {0, 0, 1});
  driver.Save(file);
  lines->Destroy();
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 700);
  VEXKyAdvFillOperator fill(driver.Factory());
  VEXBody_var pieces[NumberOfSides];
  VEXMathPoint middles[NumberOfSides];
  // Two representations, because Draw destroys what it is given: one for the open hole, the other
  // collecting borders and labels until the end.
  auto *open = new VEX3DCustomRep, *filled = new VEX3DCustomRep;
  for (int i = 0; i < NumberOfSides; ++i) {
    pieces[i] = MakePiece(driver.Factory(), i);
    driver.Add(pieces[i]);
    VEXEdge_var border = FindInnerBorder(pieces[i], middles[i]);
    AddEdge(*open, border, Paint(200, 30, 40, 4));
    AddEdge(*filled, border, Paint(30, 60, 200, 2));
    fill.TransformToGeometry(border, pieces[i], middles[i]);
    // Each side has to connect to those already given, so the pieces are made in order round the
    // hole.
    if (!fill.IsConnexeEdge())
      return 1;
  }
  Draw(driver, open, folder + "/shell_1_with_hole.svg");
  if (!fill.IsLoopClosed() || !fill.Compute(0))
    return 1;
  driver.Add(fill.GetResultBody());
  for (int i = 0; i < NumberOfSides; ++i) {
    // The whole filling is checked against one piece at a time, which gives a gap and an angle for
    // each border.
    VEXKyConnectCheckerLightOper joint(fill.GetResultBody(), pieces[i]);
    joint.Run();
    char text[80];
    std::snprintf(text, sizeof text, "%.4f mm  %.2f deg", joint.GetDistance(), joint.GetAngle());
    std::printf("border %d: %s\n", i + 1, text);
    filled->AddGP(new VEX3DAnnotationTextGP(VEXMathPointf(middles[i]), text, VEXMiddleCenter, 0, 1), Paint(0, 0, 0));
  }
  Draw(driver, filled, folder + "/shell_2_filled.svg");
}
