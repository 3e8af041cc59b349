// A face with two holes, then with one of them filled, then whole, on all of its surface.

#include "VEXDriver.h"
#include "VEXKyModelServices.h"
#include "VEXKyUntrimOper.h"
#include "WavySheet.h"

namespace {

/// The edges around the hole that lies there.
VEXListPtrVEXCell FindHole(const VEXBody* body, const VEXMathPoint& inside, double reach) {
  VEXListPtrVEXCell edges, around;
  body->GetAllCells(edges, 1);
  for (VEXCell* edge : edges) {
    VEXMathPoint centre;
    edge->GetCentre(centre);
    if (centre.DistanceTo(inside) < reach)
      around.Append(edge);
  }
  return around;
}

/// Without edges all of the face comes back.
VEXBody* Untrim(VEXGeoFactory* factory, const VEXBody* face, const VEXListPtrVEXCell& edges) {
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  VEXKyUntrimOper untrim(factory, &data);
  untrim.SetBody(face, edges);
  untrim.Run();
  VEXBody* result = nullptr;
  untrim.GetUntrimmedBody(result);
  return result;
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXSurface* surface = MakeSurface(driver.Factory());
  VEXBody* face = MakeHoledFace(driver.Factory(), surface);
  const VEXMathPoint inHole = surface->EvalPoint(surface->CreateParam(0.35, 0.4));
  const struct {
    const char* picture;
    VEXBody* body;
  } steps[] = {{"face_1_with_holes", face},
               {"face_2_one_hole_filled", Untrim(driver.Factory(), face, FindHole(face, inHole, 20))},
               {"face_3_whole", Untrim(driver.Factory(), face, {})}};
  for (const auto& step : steps) {
    const VEXISpecObject_var shown = driver.Add(step.body);
    driver.Look({-0.35, 0.6, -0.7}, {0, 0, 1});
    driver.Scale(0.2);
    driver.Save(folder + "/" + step.picture + ".svg");
    HideSpec(shown);
  }
}
