/*
 * Cuts clouds of points and facets with level planes and checks the wires that come out, one for
 * each separate part of a section. Knife sets the planes and prepares the operator, Points, Tube
 * and Pyramid build clouds, and a test then calls Run and measures the edges of the result. The
 * operators of a test share the fixture's planes, journal and configuration, so one is run before
 * the next is prepared.
 */
#include <gtest/gtest.h>

#include <random>

#include "VEXDriver.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXKyCloudCuttingPlanesOper.h"
#include "VEXKySetOfPlanes.h"
#include "VEXKySoftwareModifications.h"
#include "VEXTopMeasures.h"

namespace {

class CloudSections : public testing::Test {
protected:
  VEXDriver hand;
  VEXGeoFactory* factory = hand.Factory();
  VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(factory);
  VEXSoftwareConfiguration_var configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXHDKJournalList journal;
  VEXTopData data{configuration, &journal};
  VEXKySetOfPlanes planes{factory};

  std::unique_ptr<VEXKyCloudCuttingPlanesOper> Knife(VEXCldBody* cloud, const std::vector<double>& heights) {
    VEXRawColldouble distances;
    for (const double height : heights)
      distances.Append(height);
    planes.Update(VEXMathPlane(), distances);
    std::unique_ptr<VEXKyCloudCuttingPlanesOper> cut(VEXCreateTopKyCloudCuttingPlanesOper(factory, &data));
    cut->SetCloudBody(cloud);
    cut->AddPlanes(&planes);
    return cut;
  }
  VEXCldBody* Points(const std::vector<float>& xyz) {
    VEXCldBody* body = clouds->CreateCldBody();
    VEXCldCloud* cell = clouds->CreateCldCloud(body);
    cell->SetPoints(static_cast<int>(xyz.size() / 3), xyz.data());
    body->AddCell(cell);
    return body;
  }
  /// Round the vertical axis, with a ring of points on each level.
  static std::vector<float> Tube(double radius, double height, double spacing) {
    std::vector<float> xyz;
    const double round = 2 * std::acos(-1.0);
    // Rounded down to whole points: radius 20 and spacing 1 give int(125.66) = 125 on a ring, so
    // neighbours stand slightly more than the spacing apart along the circle.
    const int along = int(round * radius / spacing);
    for (int k = 0; k <= height / spacing; ++k)
      for (int i = 0; i < along; ++i)
        xyz.insert(xyz.end(), {float(radius * std::cos(round * i / along)), float(radius * std::sin(round * i / along)),
                               float(k * spacing)});
    return xyz;
  }
  /// A pyramid of four facets, 10 high over a square from (0, 0) to (10, 10).
  VEXCldBody* Pyramid() {
    VEXCldBody* body = clouds->CreateCldBody();
    VEXCldPolygon* cell = clouds->CreateCldPolygon(body);
    const float xyz[] = {0, 0, 0, 10, 0, 0, 10, 10, 0, 0, 10, 0, 5, 5, 10};
    // Each triple is one side with the tip, point 4; the base has no facet.
    const int corners[] = {0, 1, 4, 1, 2, 4, 2, 3, 4, 3, 0, 4};
    cell->SetFacets(5, xyz, 4, corners);
    body->AddCell(cell);
    return body;
  }
};

} // namespace

TEST_F(CloudSections, AreAWireForEachPlane) {
  const double pi = std::acos(-1.0);
  const struct {
    VEXCldBody* cloud;
    double length; // at 2.5
  } cases[] = {{Points(Tube(20, 10, 1)), 40 * pi}, {Pyramid(), 4 * 7.5}};
  for (const auto& wanted : cases)
    for (const unsigned char mode : {0, 1}) {
      // At 2.5 the pyramid is 10 * (1 - 0.25) = 7.5 wide, hence 4 * 7.5. The plane at 99 passes
      // above both clouds, which leaves two wires.
      const auto cut = Knife(wanted.cloud, {2.5, 7.4, 99});
      const int before = factory->GetNumberOfObjects();
      cut->SetCurveMode(mode);
      ASSERT_EQ(cut->Run(), 1);
      VEXBody* sections = cut->GetResult();
      ASSERT_EQ(sections->GetNumberOfDomains(), 2);
      VEXListPtrVEXCell edges, vertices;
      sections->GetAllCells(edges, 1);
      sections->GetAllCells(vertices, 0);
      EXPECT_EQ(edges.Size(), 2);
      EXPECT_EQ(vertices.Size(), 2); // they are closed
      // Mode 1 is allowed 15 percent of deviation, mode 0 only 1 percent.
      EXPECT_NEAR(static_cast<VEXEdge*>(edges[1])->GetLength(), wanted.length, (mode ? 0.15 : 0.01) * wanted.length);
      VEXListPtrVEXHDKJournal orders;
      journal.GetOrders(edges[1], orders);
      EXPECT_EQ(orders.Size(), 1);
      factory->Remove(sections, 1);
      EXPECT_EQ(factory->GetNumberOfObjects(), before);
    }
}

TEST_F(CloudSections, KeepThePartsOfAPlaneApart) {
  // Two tubes 8 apart with points about 1 apart; the plane at 4.5 lies halfway between two rings
  // of points.
  std::vector<float> wall = Tube(40, 10, 1);
  const std::vector<float> inside = Tube(32, 10, 1);
  wall.insert(wall.end(), inside.begin(), inside.end());
  const auto cut = Knife(Points(wall), {4.5});
  ASSERT_EQ(cut->Run(), 1);
  VEXListPtrVEXCell edges;
  cut->GetResult()->GetAllCells(edges, 1);
  ASSERT_EQ(edges.Size(), 2);
  for (const VEXCell* edge : edges) {
    const VEXMathPoint start = static_cast<const VEXEdge*>(edge)->GetStartVertex()->GetMathPoint();
    // The radius is read from the edge's own start point, so it doesn't matter which of the two
    // comes first.
    EXPECT_NEAR(static_cast<const VEXEdge*>(edge)->GetLength(), 2 * std::acos(-1.0) * std::hypot(start.x, start.y), 1);
  }
}

TEST_F(CloudSections, GoOnOverTheHolesOfACloudButNotOverItsGaps) {
  std::mt19937 random(1);
  std::uniform_real_distribution<float> any(0, 100);
  std::vector<float> box, sheets, posts;
  // i % 4 picks the wall: 0 gives y = 100, 1 gives y = 0, 2 gives x = 100 and 3 gives x = 0.
  for (int i = 0; i < 10000; ++i) { // scattered on four walls
    const float along = any(random), side = i % 2 ? 0.f : 100.f;
    box.insert(box.end(), {i % 4 < 2 ? along : side, i % 4 < 2 ? side : along, any(random)});
  }
  // The rows lie 0.1 apart in height but their points 5 apart along x, and this must be bridged.
  // The 40 between the sheets and the 80 between the posts must not.
  for (int i = 0; i <= 1000; ++i) { // measured from below upwards
    const float height = float(i) / 10;
    for (int k = 0; k <= 20; ++k)
      for (const float y : {0.f, 40.f})
        sheets.insert(sheets.end(), {5.f * float(k), y, height});
    for (const float x : {0.f, 80.f, 160.f})
      posts.insert(posts.end(), {x, 0, height});
  }
  const std::pair<std::vector<float>, std::vector<double>> cases[] = {{box, {400}}, {sheets, {100, 100}}, {posts, {}}};
  for (const auto& [cloud, lengths] : cases) {
    const auto cut = Knife(Points(cloud), {50.03});
    ASSERT_EQ(cut->Run(), lengths.empty() ? 0 : 1);
    VEXListPtrVEXCell edges;
    // The posts give no section, so there may be no result to ask.
    if (cut->GetResult())
      cut->GetResult()->GetAllCells(edges, 1);
    ASSERT_EQ(edges.Size(), lengths.size());
    for (std::size_t i = 0; i < lengths.size(); ++i)
      EXPECT_NEAR(static_cast<VEXEdge*>(edges[int(i) + 1])->GetLength(), lengths[i], 0.05 * lengths[i]);
  }
}

TEST_F(CloudSections, OfSmallCloudsHaveAsManyPointsAsThese) {
  std::vector<float> sheet;
  for (int i = 0; i < 100; ++i)
    for (int j = 0; j < 100; ++j)
      sheet.insert(sheet.end(), {float(i) / 100, 0, float(j) / 100});
  // Halfway between the rows at 0.50 and 0.51. The sheet is less than 1 wide with 100 points
  // across, and at least 90 arcs must remain, so its small size must not coarsen the curve.
  const auto cut = Knife(Points(sheet), {0.505});
  ASSERT_EQ(cut->Run(), 1);
  VEXListPtrVEXCell edges;
  cut->GetResult()->GetAllCells(edges, 1);
  EXPECT_GE(static_cast<VEXEdge*>(edges[1])->GetCurve()->GetNumberOfArcs(), 90);
}

TEST_F(CloudSections, AreChainedAsFormerComputationsDid) {
  VEXCldBody* halves = clouds->CreateCldBody(); // of a roof, a little apart
  for (const float side : {0.f, 1.f}) {
    VEXCldPolygon* cell = clouds->CreateCldPolygon(halves);
    // The halves end at x = 10 and begin again at x = 10.05, a gap of 0.05.
    const float ridge = 10 + 0.05f * side, eave = 20 * side;
    const float xyz[] = {eave, 0, 0, ridge, 0, 0, ridge, 0, 9, eave, 0, 9};
    const int corners[] = {0, 1, 2, 0, 2, 3};
    cell->SetFacets(4, xyz, 2, corners);
    halves->AddCell(cell);
  }
  for (const int level : {0, 1}) {
    configuration->AddModification(ModifCloudCuttingPlanes);
    configuration->SetModificationLevel(ModifCloudCuttingPlanes, level);
    const auto cut = Knife(halves, {4});
    cut->SetCurveMode(1);
    ASSERT_EQ(cut->Run(), 1);
    // Level 0 chains the pieces across the gap into one wire, level 1 leaves two; the length stays
    // near 20 either way.
    EXPECT_EQ(cut->GetResult()->GetNumberOfDomains(), level == 0 ? 1 : 2);
    EXPECT_NEAR(VEXMassProperties3D(cut->GetResult()).GetLength(), 20, 0.1);
  }
}

TEST_F(CloudSections, NeedACloudAndAPlane) {
  EXPECT_FALSE(VEXCreateTopKyCloudCuttingPlanesOper(nullptr, &data));
  const std::unique_ptr<VEXKyCloudCuttingPlanesOper> cut(VEXCreateTopKyCloudCuttingPlanesOper(factory, &data));
  EXPECT_EQ(cut->SetCloudBody(nullptr), E_FAIL);
  EXPECT_EQ(cut->AddPlanes(nullptr), E_FAIL);
  // Neither a cloud nor a plane was taken; with the pyramid alone, further down, the plane is
  // still wanting.
  EXPECT_EQ(cut->Run(), 0);
  EXPECT_EQ(cut->SetCloudBody(Pyramid()), S_OK);
  EXPECT_EQ(cut->Run(), 0);
  EXPECT_FALSE(cut->GetResult());
}
