/*
 * Cuts a cloud by a set of planes and assembles the sections into one result, as polylines or as
 * smooth curves. Run decides whether loose points or facets are cut; either way the sections
 * become scans in a working body, are oriented together and are then turned into wires. The cloud
 * and at least one plane have to be set before Run, or there is no result.
 */
#include "VEXKyCloudCuttingPlanesOper.h"

#include "VEXCldGeoServices.h"
#include "VEXCldTopServices.h"
#include "VEXCrvQuinticInterpolation.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXInterpolPtToPNurbs.h"
#include "VEXKyCloudPlanarSectionOper.h"
#include "VEXKyCloudPolygonCutOper.h"
#include "VEXKySectionBodies.h"
#include "VEXKySectionPoints.h"
#include "VEXKySetOfPlanes.h"
#include "VEXKySoftwareModifications.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

constexpr int everyCell = 0x0D200003;

/// Five times the mean distance of the points over the widest side of their box.
double ComputeSectionStep(const VEXCldBody& points) {
  VEXMathBox box;
  VEXXHContext::Run([&] { points.GetBoundingBox(box); });
  const VEXMathVector size = box.GetHigh() - box.GetLow();
  double sides[] = {size.x, size.y, size.z};
  // Puts the two widest sides at 1 and 2; their product stands for the area over which the points
  // are spread.
  std::sort(std::begin(sides), std::end(sides));
  // Without a second extent or without points there is no mean distance, and the step is 1. The
  // negated test also catches a side that is not a number.
  if (!(sides[1] > 0) || points.GetNumberOfPoints() == 0)
    return 1;
  // For a box of 100 by 40 by 10 with 1000 points the mean distance is the root of 4000 / 1000, so
  // 2, and the step is 10.
  const double step = 5 * std::sqrt(sides[1] * sides[2] / points.GetNumberOfPoints());
  // Above 1 the step is rounded up to a whole number. The small subtraction keeps a 10 that came
  // out a hair too great from becoming 11. A step of 0.5 stays, as rounding would double it.
  return step > 1 ? std::ceil(step - 1e-9) : step;
}

class VEXKyCloudCuttingPlanesOperImpl : public VEXKyCloudCuttingPlanesOper {
public:
  using VEXKyCloudCuttingPlanesOper::VEXKyCloudCuttingPlanesOper;
  HRESULT SetCloudBody(VEXCldBody*) override;
  HRESULT AddPlanes(VEXKySetOfPlanes*) override;
  HRESULT SetCurveMode(unsigned char mode) override {
    _isSmooth = mode != 0;
    return S_OK;
  }
  int Run() override;

private:
  using Sections = std::vector<VEXTemporary<VEXBody>>;

  void CutPoints(VEXCldBody* points, VEXCldBody* into, VEXCldSetOfScans*) const;
  void CutFacets(VEXCldBody* into, VEXCldSetOfScans*) const;
  static void AddScan(VEXCldBody* into, VEXCldSetOfScans*, const float* xyz, int number, VEXMathPlane*);
  Sections CreatePolylines(const VEXListPtrVEXCldCell& scans) const;
  Sections CreateCurves(const VEXListPtrVEXCldCell& scans);
  VEXTemporary<VEXCurve> Interpolate(const VEXMathSetOfPointsND&, int level);
  VEXGeoFactoryProtected* Clouds() const { return VEXGeoFactoryProtected::GetFactoryProtectedInterface(GetFactory()); }

  VEXCldBody_var _cloud;
  // Bare pointers, so the planes have to live until Run has finished.
  std::vector<VEXMathPlane*> _planes;
  bool _isSmooth = false;
};

HRESULT VEXKyCloudCuttingPlanesOperImpl::SetCloudBody(VEXCldBody* cloud) {
  if (!cloud)
    return E_FAIL;
  _cloud = cloud;
  return S_OK;
}

HRESULT VEXKyCloudCuttingPlanesOperImpl::AddPlanes(VEXKySetOfPlanes* planes) {
  if (!planes)
    return E_FAIL;
  // Sets add up over several calls and are not compared: a plane given twice is cut twice.
  for (int i = 0; i < planes->GetNumberOfPlanes(); ++i)
    _planes.push_back(planes->GetPlane(i));
  return S_OK;
}

int VEXKyCloudCuttingPlanesOperImpl::Run() {
  // The level is not used here. CreateCurves asks for it again, and polylines do not depend on it.
  VEXKyGetLevel(GetTopData()->GetSoftwareConfiguration(), ModifCloudCuttingPlanes); // noted for a replay
  // Drops an earlier result first, so that a return of 0 leaves none behind.
  SetResult(nullptr);
  if (!_cloud || _planes.empty())
    return 0;
  const VEXTemporary<VEXCldBody> points(Clouds()->CreateCldBody(_cloud), 1), sections(Clouds()->CreateCldBody(), 1);
  VEXCldSetOfScans* set = Clouds()->CreateCldSetOfScans(sections);
  VEXListPtrVEXCldCell cells;
  _cloud->GetCells(cells, everyCell);
  for (VEXCldCell* cell : cells)
    if (!dynamic_cast<VEXCldPolygon*>(cell))
      points->AddCell(cell);
  // Loose points take precedence: in a cloud that has both, they alone are cut and the facets are
  // passed over. The facets are cut from the cloud itself, not from the working body.
  if (points->GetNumberOfPoints() > 0)
    CutPoints(points, sections, set);
  else
    CutFacets(sections, set);
  VEXCldGeoServices::ScansOrientation(set);
  sections->AddCell(set);
  sections->Close();
  sections->GetCells(cells, static_cast<int>(VEXCldScan::TypeCode));
  SetResult(VEXKyAssembleSections(GetFactory(), _isSmooth ? CreateCurves(cells) : CreatePolylines(cells)));
  VEXKyReportSections(Result(), GetTopData()->GetJournal());
  return Result() ? 1 : 0;
}

void VEXKyCloudCuttingPlanesOperImpl::AddScan(VEXCldBody* into, VEXCldSetOfScans* set, const float* xyz, int number,
                                              VEXMathPlane* plane) {
  // Being static, this has no operator to ask for a factory and takes the one that holds the
  // target body.
  VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(into->GetContainer());
  VEXCldScan* scan = clouds->CreateCldScan(into);
  // `number` counts points of three coordinates each, so 4 points read 12 floats.
  for (int i = 0; i < number; ++i, xyz += 3)
    scan->AddPoint(xyz[0], xyz[1], xyz[2]);
  scan->AttachPlane(plane);
  scan->Close();
  set->AddScan(scan);
}

void VEXKyCloudCuttingPlanesOperImpl::CutPoints(VEXCldBody* points, VEXCldBody* into, VEXCldSetOfScans* set) const {
  int number = 0;
  int* references = nullptr;
  float* xyz = nullptr;
  points->GetPoints(number, references);
  const std::unique_ptr<int[]> ownReferences(references);
  points->GetCoordinates(number, references, xyz);
  // The cut gets the bare pointer to the coordinates. Declared after their owner, it is destroyed
  // before them.
  const std::unique_ptr<float[]> ownCoordinates(xyz);
  VEXKyCloudPlanarSectionOper cut(static_cast<float>(ComputeSectionStep(*points)), xyz, number);
  for (VEXMathPlane* plane : _planes)
    VEXXHContext::Run([&] {
      cut.SetPlane(plane);
      cut.Run();
      int count = 0;
      // Each call hands over one section and writes its number of points to count; null ends the
      // loop. The array is freed before the next one is fetched.
      while (const std::unique_ptr<float[]> section{cut.GetResult(count)})
        AddScan(into, set, section.get(), count, plane);
    });
}

void VEXKyCloudCuttingPlanesOperImpl::CutFacets(VEXCldBody* into, VEXCldSetOfScans* set) const {
  VEXKyCloudPolygonCutOper cut(_cloud);
  for (VEXMathPlane* plane : _planes)
    VEXXHContext::Run([&] {
      cut.Run(plane);
      // Unlike the operator in CutPoints, this one has the reading of its results started
      // explicitly after each run.
      cut.InitGetResult();
      int count = 0;
      while (const std::unique_ptr<float[]> section{cut.GetResult(count)})
        AddScan(into, set, section.get(), count, plane);
    });
}

VEXKyCloudCuttingPlanesOperImpl::Sections
VEXKyCloudCuttingPlanesOperImpl::CreatePolylines(const VEXListPtrVEXCldCell& scans) const {
  Sections sections;
  for (const VEXCldCell* scan : scans) {
    // Only the first run is read, and there has to be one. Its coordinates lie in one sequence, so
    // 12 numbers make 4 points.
    const VEXCldCell::Run run = scan->GetRuns().front();
    const std::vector<double> xyz(run.begin(), run.end());
    // A scan that yields no polyline is left out without stopping the others.
    if (VEXBody* line =
            VEXCldTopServices::CreatePolyline(GetFactory(), static_cast<int>(xyz.size() / 3), xyz.data(), 0))
      sections.emplace_back(line, 1);
  }
  return sections;
}

VEXKyCloudCuttingPlanesOperImpl::Sections
VEXKyCloudCuttingPlanesOperImpl::CreateCurves(const VEXListPtrVEXCldCell& scans) {
  VEXSoftwareConfiguration* configuration = GetTopData()->GetSoftwareConfiguration();
  // Curves need the configuration for the level and for their wires. Without it the list is empty,
  // whereas polylines can do without.
  if (!configuration)
    return {};
  const int level = VEXKyGetLevel(configuration, ModifCloudCuttingPlanes);
  const double tolerance = GetFactory()->GetResolution();
  VEXKySectionPoints sets;
  for (const VEXCldCell* scan : scans) {
    const VEXCldCell::Run run = scan->GetRuns().front();
    const std::vector<double> xyz(run.begin(), run.end());
    sets.emplace_back(3).ReplacePoints(static_cast<int>(xyz.size() / 3), xyz.data());
  }
  // Level 0 chains the sections first and interpolates them by quintics; a higher level leaves
  // them unchained and uses the NURBS operator. Closing follows in both cases, after the chaining,
  // so that it gets joined sections and not their pieces.
  if (level == 0)
    VEXKyChainSections(sets, tolerance);
  VEXKyCloseSections(sets, tolerance);
  Sections sections;
  for (const VEXMathSetOfPointsND& set : sets)
    VEXXHContext::Run([&] {
      const VEXTemporary<VEXCurve> made = Interpolate(set, level);
      VEXCurve* curve = made;
      // Leaves the lambda and not the loop: a section without a curve is skipped, and the next one
      // follows.
      if (!curve)
        return;
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      short along = 1;
      VEXTopData data(configuration);
      const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(GetFactory(), &data, 1, &curve, &limits, &along));
      wire->Run();
      sections.emplace_back(wire->GetResult(), 1);
    });
  return sections;
}

// Both operators are released on return, while the curve goes to the caller in its own holder.
VEXTemporary<VEXCurve> VEXKyCloudCuttingPlanesOperImpl::Interpolate(const VEXMathSetOfPointsND& set, int level) {
  if (level > 0) {
    const std::unique_ptr<VEXInterpolPtToNurbsCrv> through(
        VEXPGMCreateInterpolPtToNurbsCrv(GetFactory(), &set, 0, 1, 2, 0));
    return VEXTemporary<VEXCurve>(through->GetCurve(), 1);
  }
  const std::unique_ptr<VEXCrvQuinticInterpolation> through(VEXCreateCrvQuinticInterpolation(
      GetTopData()->GetSoftwareConfiguration(), &set, nullptr, nullptr, nullptr, nullptr, 0));
  return VEXTemporary<VEXCurve>(through->GetCurve(GetFactory()), 1);
}

} // namespace

VEXKyCloudCuttingPlanesOper* VEXCreateTopKyCloudCuttingPlanesOper(VEXGeoFactory* factory, VEXTopData* data) {
  // Refusing a null factory or null data here is what lets the methods use both without a test.
  // The caller owns the new operator.
  return factory && data ? new VEXKyCloudCuttingPlanesOperImpl(factory, data) : nullptr;
}
