// A vase cut by planes: first the body, then the points that were measured on it.

#include "EdgeLines.h"
#include "VEX3DMarkerGP.h"
#include "VEXDriver.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXKyCloudCuttingPlanesOper.h"
#include "VEXKyCuttingPlanesOper.h"
#include "VEXKySetOfPlanes.h"
#include "VEXKyTopologyServices.h"

namespace {

/// The wall of the vase, outside and inside, turned round the vertical axis.
VEXSurface* MakeVase(VEXGeoFactory* factory) {
  const double wall[][2] = {{0, 0},    {22, 0},  {30, 10}, {44, 40}, {14, 70}, {18, 92}, {26, 102},
                            {22, 104}, {13, 92}, {9, 70},  {39, 40}, {26, 13}, {20, 5},  {0, 5}};
  std::vector<VEXMathPoint> poles;
  for (const auto& [radius, height] : wall)
    poles.emplace_back(radius, 0, height);
  const int n = static_cast<int>(poles.size());
  return factory->CreateRevolution(factory->CreateNurbsCurve({3, 0, n - 3}, 0, {n, poles.data()}, nullptr),
                                   VEXMathLine(VEXMathO, VEXMathK), 2 * std::acos(-1.0));
}

VEXCldBody* Measure(VEXGeoFactory* factory, VEXSurface* surface) {
  std::vector<float> xyz;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  for (int i = 0; i < 150; ++i)
    for (int j = 2; j < 49; ++j) { // the outside
      VEXSurParam at;
      at.SetParam(i / 150.0, j / 100.0, limits);
      const VEXMathPoint point = surface->EvalPoint(at);
      xyz.insert(xyz.end(), {float(point.x), float(point.y), float(point.z)});
    }
  VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(factory);
  VEXCldBody* cloud = clouds->CreateCldBody();
  VEXCldCloud* points = clouds->CreateCldCloud(cloud);
  points->SetPoints(static_cast<int>(xyz.size() / 3), xyz.data());
  cloud->AddCell(points);
  return cloud;
}

VEX3DRep* Show(VEXDriver& driver, const VEXBody* sections, const VEXGraphicAttributeSet& paint) {
  auto* lines = new VEX3DCustomRep;
  VEXListPtrVEXCell edges;
  sections->GetAllCells(edges, 1);
  for (VEXCell* edge : edges)
    AddEdge(*lines, static_cast<VEXEdge*>(edge), paint);
  driver.View()->AddRep(lines, 1);
  return lines;
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 700);
  VEXGeoFactory* factory = driver.Factory();
  VEXSurface* surface = MakeVase(factory);
  VEXFace* face = nullptr;
  VEXBody* vase = CreateFaceFromSurface(factory, surface, face);
  const VEXISpecObject_var feature = driver.Add(vase);
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXTopData data(configuration);
  VEXKySetOfPlanes planes(factory);
  VEXListPtrVEXGeometry shapes;
  shapes.Append(vase);

  std::vector<VEX3DRep*> lines;
  VEXMathPlane level, upright(VEXMathO, VEXMathDirection(0.5, 1, 0));
  for (VEXMathPlane* across : {&level, &upright}) {
    planes.Update(*across, shapes, 3, across == &level ? 8 : 100, 0);
    VEXListPtrVEXBody faces;
    planes.GetPlaneBodies(faces);
    VEXBody* knife = factory->CreateBody();
    for (const VEXBody* plane : faces)
      knife->AddDomain(plane->GetDomain(1));
    const std::unique_ptr<VEXKyCuttingPlanesOper> cut(VEXCreateTopKyCuttingPlanesOp(factory, &data));
    cut->SetCuttingBody(knife);
    cut->AddBodyToCut(vase);
    cut->Run();
    lines.push_back(Show(driver, cut->GetResult(), across == &level ? Paint(30, 60, 200, 2) : Paint(200, 30, 40, 3)));
  }
  driver.Look({-0.3, 0.8, -0.45}, {0, 0, 1});
  driver.Scale(0.2);
  driver.Save(folder + "/sections_1_of_a_body.svg");

  for (VEX3DRep* rep : lines) {
    driver.View()->RemoveRep(rep);
    rep->Destroy();
  }
  planes.Update(level, shapes, 3, 8, 0);
  VEXCldBody* cloud = Measure(factory, surface);
  const std::unique_ptr<VEXKyCloudCuttingPlanesOper> cut(VEXCreateTopKyCloudCuttingPlanesOper(factory, &data));
  cut->SetCloudBody(cloud);
  cut->AddPlanes(&planes);
  cut->SetCurveMode(1);
  cut->Run();
  Show(driver, cut->GetResult(), Paint(30, 60, 200, 3));
  driver.Save(folder + "/sections_2_of_a_cloud.svg");
}
