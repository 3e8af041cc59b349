/*
 * Gives bodies to a range of operators, removes the bodies from the factory, and only then runs
 * the operators, which must work all the same. An operator therefore has to secure what it needs
 * while it is being set up. Each row of the table sets up one operator and returns its run as a
 * closure. The loop at the end makes fresh bodies for a row, calls its setup, removes the bodies
 * and calls the closure, with giving and running in separate event scopes.
 */
#include <gtest/gtest.h>

#include <functional>

#include "VEXEventScope.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXKyCloudCuttingPlanesOper.h"
#include "VEXKyCuttingPlanesOper.h"
#include "VEXKyExplodeMultiSegmentBodyOper.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKyIntersectionOper.h"
#include "VEXKyIsoparamCurveOper.h"
#include "VEXKyIsoparamCurveOperR15.h"
#include "VEXKyIsoparamDataDecodeOper.h"
#include "VEXKyOrientNormalsOper.h"
#include "VEXKySetOfPlanes.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUntrimOper.h"

namespace {

class GivenBodies : public testing::Test {
protected:
  // The order of these members matters: the context is built from the configuration and the
  // journal, and the planes from the factory. They are destroyed the other way round, so the
  // factory goes last.
  VEXGeoFactory factory;
  VEXHDKJournalList journal;
  VEXSoftwareConfiguration_var configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXTopData context{configuration, &journal};
  VEXKySetOfPlanes planes{&factory};

  /// Of straight borders from a corner on.
  VEXBody* Sheet(const VEXMathPoint& corner, const VEXMathVector& along, const VEXMathVector& across) {
    // The corners are corner + i * along + j * across. The knife below, from (5, -5, -5) with 20
    // along y and 10 along z, thus stands upright at x = 5 and passes right through a sheet that
    // spans 0 to 10 at z = 0.
    VEXMathGridOfPoints grid(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = corner + i * along + j * across;
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr), face);
  }
  VEXCldBody* Facet() {
    VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(&factory);
    VEXCldBody* body = clouds->CreateCldBody();
    VEXCldPolygon* cell = clouds->CreateCldPolygon(body);
    // Three coordinates for each point. One corner lies below z = 0 and two above, so a plane at
    // that level cuts the triangle in a single segment, from (5, 0, 0) to (0, 5, 0).
    const float xyz[] = {0, 0, -5, 10, 0, 5, 0, 10, 5};
    const int corners[] = {0, 1, 2};
    cell->SetFacets(3, xyz, 1, corners);
    body->AddCell(cell);
    return body;
  }
  static VEXListPtrVEXBody List(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return list;
  }
};

} // namespace

TEST_F(GivenBodies, MayLeaveThePartBeforeTheRun) {
  VEXRawColldouble distances;
  distances.Append(0);
  planes.Update(VEXMathPlane(), distances);
  using RunLater = std::function<bool()>; // whether all went well
  // The setups differ in what they need, so each gets all three bodies and ignores the rest. The
  // closure turns the outcome into a bool, since some operators return 1 for success and others
  // S_OK.
  const struct {
    const char* operation;
    std::function<RunLater(VEXBody* sheet, VEXBody* knife, VEXCldBody* cloud)> give;
  } cases[] = {
      {"break",
       [&](VEXBody* sheet, VEXBody* knife, VEXCldBody*) -> RunLater {
         // Shared because std::function needs a closure that can be copied. The closure holds
         // nothing but the operator, and so keeps it alive after the setup has returned.
         const std::shared_ptr<VEXKyGlobalBreakOper> oper(VEXCreateTopKyGlobalBreakOp(&factory, &context));
         oper->SetElementsToBreak(List({sheet}));
         oper->SetCuttingElements(List({knife}));
         return [oper] { return oper->Run() == 1; };
       }},
      {"intersection",
       [&](VEXBody* sheet, VEXBody* knife, VEXCldBody*) -> RunLater {
         VEXKyIntersectionOper* made = nullptr;
         VEXCreateTopKyIntersectionOp(&factory, &context, sheet, knife, 0, nullptr, made);
         const std::shared_ptr<VEXKyIntersectionOper> oper(made);
         return [oper] { return oper->Run() == 1; };
       }},
      {"line of constant parameter",
       [&](VEXBody* sheet, VEXBody*, VEXCldBody*) -> RunLater {
         const std::shared_ptr<VEXKyIsoparamCurveOper> oper(VEXCreateKyIsoparamCurveOper(&factory, &context));
         oper->SetSupport(sheet);
         oper->SetPoint({3, 4, 0});
         return [oper] { return oper->Run() == 1; };
       }},
      {"the same as an older release made it",
       [&](VEXBody* sheet, VEXBody*, VEXCldBody*) -> RunLater {
         const std::shared_ptr<VEXKyIsoparamCurveOperR15> oper(VEXCreateKyIsoparamCurveOperR15(&factory, &context));
         oper->SetSupport(sheet);
         oper->SetBody(sheet);
         oper->SetPoint({3, 4, 0});
         return [oper] { return oper->Run() == 1; };
       }},
      {"neighbours",
       [&](VEXBody* sheet, VEXBody*, VEXCldBody*) -> RunLater {
         const std::shared_ptr<VEXKyIsoparamDataDecodeOper> oper(VEXCreateKyIsoparamDataDecodeOper(&factory, &context));
         // The cell is looked up while the sheet exists and goes away together with it, so the
         // operator loses its cell and face as well as its body.
         VEXCell* cell = sheet->GetDomain(1)->GetCell(1);
         oper->SetBody(sheet);
         oper->SetCell(cell);
         oper->SetFace(static_cast<VEXFace*>(cell));
         return [oper] { return oper->Run() == 1; };
       }},
      {"untrim",
       [&](VEXBody* sheet, VEXBody*, VEXCldBody*) -> RunLater {
         const auto oper = std::make_shared<VEXKyUntrimOper>(&factory, &context);
         oper->SetBody(sheet, {});
         return [oper] { return oper->Run() == S_OK; };
       }},
      {"patches",
       [&](VEXBody* sheet, VEXBody*, VEXCldBody*) -> RunLater {
         const auto oper = std::make_shared<VEXKyExplodeMultiSegmentBodyOper>(&factory, sheet, VEXKyExplodeUV);
         return [oper] {
           VEXListPtrVEXBody patches;
           oper->Run();
           // What counts is that patches can be fetched, not what Run returns.
           return oper->GetResult(patches) == 1;
         };
       }},
      {"cut back geometry",
       [&](VEXBody* sheet, VEXBody*, VEXCldBody*) -> RunLater {
         const auto oper = std::make_shared<VEXKyGeomFilter>(&factory, &context);
         oper->SetBody(sheet, nullptr);
         return [oper] { return oper->Run() == E_FAIL; }; // it reaches no further
       }},
      {"normals",
       [&](VEXBody* sheet, VEXBody* knife, VEXCldBody*) -> RunLater {
         const auto oper = std::make_shared<VEXKyOrientNormalsOper>(&factory, &context);
         oper->SetBodies(List({sheet, knife}));
         return [oper] { return oper->Run() == S_OK; };
       }},
      {"sections",
       [&](VEXBody* sheet, VEXBody* knife, VEXCldBody*) -> RunLater {
         const std::shared_ptr<VEXKyCuttingPlanesOper> oper(VEXCreateTopKyCuttingPlanesOp(&factory, &context));
         oper->AddBodyToCut(sheet);
         oper->SetCuttingBody(knife);
         return [oper] { return oper->Run() == 1; };
       }},
      {"sections of a cloud", [&](VEXBody*, VEXBody*, VEXCldBody* cloud) -> RunLater {
         const std::shared_ptr<VEXKyCloudCuttingPlanesOper> oper(
             VEXCreateTopKyCloudCuttingPlanesOper(&factory, &context));
         oper->SetCloudBody(cloud);
         // The planes belong to the fixture and stay; only the cloud is removed before the run.
         oper->AddPlanes(&planes);
         return [oper] { return oper->Run() == 1; };
       }}};
  for (const auto& c : cases) {
    // Declared outside the block, so that the operator outlasts the scope in which it was given
    // its bodies.
    RunLater run;
    {
      const VEXEventScope act;
      VEXBody *sheet = Sheet({0, 0, 0}, {10, 0, 0}, {0, 10, 0}), *knife = Sheet({5, -5, -5}, {0, 20, 0}, {0, 0, 10});
      VEXCldBody* cloud = Facet();
      run = c.give(sheet, knife, cloud);
      // This has to come after the setup and before the run, or the row would prove nothing.
      factory.Remove(sheet, 1);
      factory.Remove(knife, 1);
      factory.Remove(cloud, 1);
    }
    const VEXEventScope act;
    EXPECT_TRUE(run()) << c.operation;
  }
}
