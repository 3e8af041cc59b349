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
  // Pairs of radius and height. They start on the axis at height 0, go up the outside to the rim
  // at 104 and come down the inside to the axis at height 5, which leaves a floor between the two
  // ends.
  const double wall[][2] = {{0, 0},    {22, 0},  {30, 10}, {44, 40}, {14, 70}, {18, 92}, {26, 102},
                            {22, 104}, {13, 92}, {9, 70},  {39, 40}, {26, 13}, {20, 5},  {0, 5}};
  std::vector<VEXMathPoint> poles;
  for (const auto& [radius, height] : wall)
    poles.emplace_back(radius, 0, height);
  const int n = static_cast<int>(poles.size());
  // A cubic with n poles has n - 3 spans: the 14 poles here give 11. Whoever adds a pole to the
  // wall need not change this line.
  return factory->CreateRevolution(factory->CreateNurbsCurve({3, 0, n - 3}, 0, {n, poles.data()}, nullptr),
                                   VEXMathLine(VEXMathO, VEXMathK), 2 * std::acos(-1.0));
}

VEXCldBody* Measure(VEXGeoFactory* factory, VEXSurface* surface) {
  std::vector<float> xyz;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  // Stops at 149/150, because after a full turn 1 would repeat the points at 0. From 0.02 to 0.48,
  // j stays in the first half of the profile. That makes 150 * 47 = 7050 points.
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
  // SetPoints wants the number of points, and each has three floats: 21150 floats are 7050 points.
  points->SetPoints(static_cast<int>(xyz.size() / 3), xyz.data());
  cloud->AddCell(points);
  return cloud;
}

/// Lines of a view, for as long as this object.
class Lines {
public:
  Lines(VEXViewer* view, const VEXBody* sections, const VEXGraphicAttributeSet& paint, bool isInFront) : _view(view) {
    VEXListPtrVEXCell edges;
    sections->GetAllCells(edges, 1);
    for (VEXCell* edge : edges)
      AddEdge(*_rep, static_cast<VEXEdge*>(edge), paint);
    _view->AddRep(_rep, isInFront ? 1 : 0);
  }
  // A copy would remove and destroy the same representation a second time.
  Lines(const Lines&) = delete;
  Lines& operator=(const Lines&) = delete;
  ~Lines() {
    // Taken out of the view first, so that the view does not keep a pointer to something
    // destroyed. The view must therefore outlive this object, which holds where the driver is
    // declared before it.
    _view->RemoveRep(_rep);
    _rep->Destroy();
  }

private:
  VEXViewer* _view;
  VEX3DCustomRep* _rep = new VEX3DCustomRep;
};

void Look(VEXDriver& driver) {
  driver.Look({-0.3, 0.8, -0.45}, {0, 0, 1});
  driver.Scale(0.2);
}

// Both kinds of cut get its address. At namespace scope it outlives each of them.
VEXTopData context(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));

VEXBody* Cut(VEXGeoFactory* factory, VEXBody* body, VEXMathPlane plane, double step) {
  VEXKySetOfPlanes planes(factory);
  VEXListPtrVEXGeometry shapes;
  shapes.Append(body);
  planes.Update(plane, shapes, 3, step, 0);
  VEXListPtrVEXBody faces;
  planes.GetPlaneBodies(faces);
  // The operator takes a single cutting body, so the faces of all the planes are gathered in one,
  // each as a domain of its own.
  VEXBody* knife = factory->CreateBody();
  for (const VEXBody* face : faces)
    knife->AddDomain(face->GetDomain(1));
  const std::unique_ptr<VEXKyCuttingPlanesOper> cut(VEXCreateTopKyCuttingPlanesOp(factory, &context));
  cut->SetCuttingBody(knife);
  cut->AddBodyToCut(body);
  cut->Run();
  return cut->GetResult();
}

void SaveBody(const std::string& file) {
  VEXDriver driver(900, 700);
  VEXFace* face = nullptr;
  VEXBody* vase = CreateFaceFromSurface(driver.Factory(), MakeVase(driver.Factory()), face);
  driver.Add(vase);
  Look(driver);
  // Both sets of lines need a name: an unnamed object would take its lines out of the view again
  // before the picture is saved.
  const Lines level(driver.View(), Cut(driver.Factory(), vase, VEXMathPlane(), 8), Paint(250, 230, 90, 2), false);
  // The normal is horizontal and the plane goes through the origin, so it contains the axis of the
  // vase. The radius is at most 44, so with a step of 100 a parallel plane would miss the vase.
  const Lines upright(driver.View(), Cut(driver.Factory(), vase, {VEXMathO, VEXMathDirection(0.5, 1, 0)}, 100),
                      Paint(200, 30, 40, 3), true);
  driver.Save(file);
}

void SaveCloud(const std::string& file) {
  VEXDriver driver(900, 700);
  VEXCldBody* cloud = Measure(driver.Factory(), MakeVase(driver.Factory()));
  VEXMathPlane level;
  VEXListPtrVEXGeometry shapes;
  shapes.Append(cloud);
  VEXKySetOfPlanes planes(driver.Factory());
  planes.Update(level, shapes, 3, 8, 0);
  const std::unique_ptr<VEXKyCloudCuttingPlanesOper> cut(
      VEXCreateTopKyCloudCuttingPlanesOper(driver.Factory(), &context));
  cut->SetCloudBody(cloud);
  cut->AddPlanes(&planes);
  cut->SetCurveMode(1);
  cut->Run();
  const Lines lines(driver.View(), cut->GetResult(), Paint(200, 30, 40, 3), true);
  auto* points = new VEX3DCustomRep;
  // The pointer is that of the first run, but the count below is that of the whole cloud, so all
  // points have to lie in one run. Measure fills just one cell, with one call.
  const VEXCldCell::Run xyz = cloud->GetRuns().front();
  points->AddGP(new VEX3DMarkerGP(xyz.data(), cloud->GetNumberOfPoints(), VEXSymbolPoint), Paint(40, 60, 110));
  driver.View()->AddRep(points);
  // Comes after the points are added, since the cloud is not given to the driver as a feature and
  // the points are what there is to look at.
  Look(driver);
  driver.Save(file);
  driver.View()->RemoveRep(points);
  points->Destroy();
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  SaveBody(folder + "/sections_1_of_a_body.svg");
  SaveCloud(folder + "/sections_2_of_a_cloud.svg");
}
