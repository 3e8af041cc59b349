// A surface in the colours of its mean curvature, before and after one of its control points is raised. Beside it the
// scale; the extremes are written where they are.

#include <string>

#include "CurvatureColours.h"
#include "VEXDriver.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPServices.h"
#include "WavySheet.h"

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  const VEXISpecObject_var sheet = driver.Add(MakeSurface(driver.Factory()));
  driver.Look({-0.35, 0.6, -0.7}, {0, 0, 1});
  CurvatureColours analysis(driver.View());
  analysis.Colour(sheet);
  for (const char* name : {"coloured_curvature", "coloured_curvature_raised"}) {
    driver.View()->Draw();
    analysis.WriteExtremes();
    driver.Save(folder + "/" + name + ".svg");
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(sheet, poles, 1, 1);
    poles(2, 3).z += 25;
    const VEXKyCPNetData net(sheet);
    analysis.Update();
    VEXKyCPServices::ModifyGeometry(sheet, poles, net.u.get(), net.v.get(), net.rational, net.weights.get(), 1, 1);
  }
  analysis.End();
}
