// A measured cloud, a face that lies in it, and the points of the cloud that belong to the face.

#include <algorithm>

#include "VEX3DCustomRep.h"
#include "VEX3DMarkerGP.h"
#include "VEXDriver.h"
#include "VEXKyAutoTrapOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXPalette.h"
#include "VEXViewer.h"
#include "WavySheet.h"

namespace {

/// The sheet goes on flat beyond its borders; above one corner another part was measured too.
VEXMathSetOfPointsND Measure(VEXSurface* surface) {
  VEXMathSetOfPointsND cloud(3);
  // Steps of 4 are exact in a double, so both ends are reached: 47 values of x by 42 of y.
  for (double x = -32; x <= 152; x += 4)
    for (double y = -32; y <= 132; y += 4) {
      // Outside of 0 to 120 and 0 to 100 the parameter stays on the border, and the two lines
      // below add what was cut off. For x = 152 the surface is asked at 1 and the point then moves
      // on by 32; for x within the sheet nothing is added.
      VEXMathPoint point =
          surface->EvalPoint(surface->CreateParam(std::clamp(x / 120, 0.0, 1.0), std::clamp(y / 100, 0.0, 1.0)));
      point.x += x - std::clamp(x, 0.0, 120.0);
      point.y += y - std::clamp(y, 0.0, 100.0);
      cloud.AddPoint(point);
    }
  // 11 by 8 points at the height 60, over the sheet but not part of it: the trap has to tell them
  // from those of the face.
  for (double x = 70; x <= 110; x += 4)
    for (double y = 10; y <= 40; y += 4)
      cloud.AddPoint(VEXMathPoint(x, y, 60));
  return cloud;
}

// Shows the points with one colour and one symbol. The coordinates lie packed by threes and are
// narrowed to float on the way into the vector. The caller gets the marks and has to destroy them.
VEX3DCustomRep* Mark(VEXDriver& driver, const VEXMathSetOfPointsND& points, unsigned color, VEXSymbolType symbol) {
  const std::vector<float> xyz(points.GetCoord(), points.GetCoord() + 3 * points.GetNumberOfPoints());
  VEXGraphicAttributeSet look;
  look.SetColor(color);
  auto* marks = new VEX3DCustomRep;
  marks->AddGP(new VEX3DMarkerGP(xyz.data(), points.GetNumberOfPoints(), symbol), look);
  driver.View()->AddRep(marks, 1);
  return marks;
}

} // namespace

// Draws the whole cloud first, then lets the trap pick the points of the face and draws these over
// it in another colour.
int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXNurbsSurface* surface = MakeSurface(driver.Factory());
  VEXFace* face = nullptr;
  // The call also sets face, which the trap needs further down.
  driver.Add(CreateFaceFromSurface(driver.Factory(), surface, face));
  VEXMathSetOfPointsND cloud = Measure(surface), found(3);
  VEX3DCustomRep* all = Mark(driver, cloud, VEXPalette::Crimson, VEXSymbolPoint);
  driver.Look({-0.35, 0.6, -0.7}, {0, 0, 1});
  driver.Scale(0.32);
  driver.Save(folder + "/trapped_points_1_cloud.svg");

  // The cloud is handed over by its address, so it must stay alive and unchanged until the points
  // have been fetched.
  VEXKyAutoTrapOper trap(face, &cloud, 0);
  trap.Run(1, 5);
  trap.GetPoints(found, 0);
  VEX3DCustomRep* taken = Mark(driver, found, VEXPalette::Highlight, VEXSymbolFullCircle);
  // The view doesn't move after these marks are added, as it did after the first ones, so it is
  // told to draw.
  driver.View()->Draw();
  driver.Save(folder + "/trapped_points_2_over_the_face.svg");
  for (VEX3DCustomRep* marks : {all, taken})
    marks->Destroy();
}
