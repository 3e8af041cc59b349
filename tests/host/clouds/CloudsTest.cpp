/*
 * Exercises clouds as containers and as targets of projection. The first tests build bodies from
 * scans and check how points are numbered, how the box follows changes and how cells are shared
 * and removed. The others bring points, lines and edges onto clouds and compare the feet with
 * values known from the shape of the cloud. Cells are made by the factory for a body but count in
 * it only after AddCell.
 */
#include <gtest/gtest.h>

#include "VEXCldProjectionManager.h"
#include "VEXCldTopProjectionOper.h"
#include "VEXCldTree.h"
#include "VEXCloudOfPoints.h"
#include "VEXCloudProjectPtOnCloud.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXTopCreation.h"

namespace {

// Type codes that GetCells takes as a filter. A scan answers to the first two and not to the
// third.
constexpr int anyCell = 0x0D200003, scans = 0x0D212005, facets = 0x0D214005;

class Clouds : public testing::Test {
protected:
  /// A scan along x that starts at the given height.
  VEXCldScan* Scan(VEXCldBody* body, int points, float z) {
    VEXCldScan* scan = make->CreateCldScan(body);
    // The points are (0, 0.5, z), (1, 0.5, z) and so on; a count of 0 leaves a scan without
    // points.
    for (int i = 0; i < points; ++i)
      scan->AddPoint(static_cast<float>(i), 0.5f, z);
    scan->Close();
    return scan;
  }
  template <class T> std::vector<T> Coordinates(const VEXCldGenEntity& cloud, std::vector<int> references) {
    // GetCoordinates allocates the array and the caller deletes it. The type of the pointer
    // selects float or double, and the references may come in whatever order the caller wants the
    // points.
    T* xyz = nullptr;
    cloud.GetCoordinates(static_cast<int>(references.size()), references.data(), xyz);
    const std::unique_ptr<T[]> owned(xyz);
    return {xyz, xyz + 3 * references.size()};
  }

  VEXGeoFactory factory;
  VEXGeoFactoryProtected* make = VEXGeoFactoryProtected::GetFactoryProtectedInterface(&factory);
};

} // namespace

TEST_F(Clouds, NumberTheirPointsThroughTheCells) {
  VEXCldBody* body = make->CreateCldBody(nullptr);
  // The body numbers points from 1 across its cells: the first scan has 1 and 2, the empty one
  // none, the last one 3 to 5. Adding the first scan again changes nothing, so neither points nor
  // cells are counted twice.
  VEXCldScan* const low = Scan(body, 2, 1);
  for (VEXCldScan* scan : {low, Scan(body, 0, 2), Scan(body, 3, 3), low})
    body->AddCell(scan);
  int number = 0;
  int* references = nullptr;
  body->GetPoints(number, references);
  const std::unique_ptr<int[]> owned(references);
  EXPECT_EQ(std::vector<int>(references, references + number), (std::vector<int>{1, 2, 3, 4, 5}));
  // Reference 5 is the third point of the last scan, 2 the second point of the first, and 3 the
  // first point of the last. The coordinates follow the order of the request.
  EXPECT_EQ(Coordinates<float>(*body, {5, 2, 3}), (std::vector<float>{2, 0.5f, 3, 1, 0.5f, 1, 0, 0.5f, 3}));
  // Asked directly, a scan numbers its own points from 1.
  EXPECT_EQ(Coordinates<double>(*low, {2}), (std::vector<double>{1, 0.5, 1}));
  // Valid references are 1 to 5. One bad reference makes the whole request fail, although the
  // other is valid.
  for (const int wrong : {0, 6, -1})
    EXPECT_THROW(Coordinates<float>(*body, {1, wrong}), VEXError) << wrong;

  VEXListPtrVEXCldCell cells;
  body->GetCells(cells, anyCell);
  // The scan without points still counts as a cell. The list is refilled by each call here and not
  // appended to, or the next size would be 6.
  EXPECT_EQ(cells.Size(), 3);
  body->GetCells(cells, scans);
  EXPECT_EQ(cells.Size(), 3);
  EXPECT_EQ(cells[1], low);
  body->GetCells(cells, facets);
  EXPECT_EQ(cells.Size(), 0);
}

TEST_F(Clouds, KnowTheirBoxWhenPointsCome) {
  VEXCldBody* body = make->CreateCldBody(nullptr);
  VEXCldScan* scan = Scan(body, 3, 1);
  VEXMathBox box;
  // The scan has points already, but they don't belong to the body before AddCell.
  body->GetBoundingBox(box);
  EXPECT_TRUE(box.IsEmpty());
  body->AddCell(scan);
  body->GetBoundingBox(box);
  EXPECT_EQ(box.GetHigh(), VEXMathPoint(2, 0.5, 1));
  // The scan changes after the body has given its box, so a box kept from the earlier call would
  // be out of date. Only x grows, from 2 to 7; y and z keep the higher values of the older points.
  scan->AddPoint(7, 0, 0);
  body->GetBoundingBox(box);
  EXPECT_EQ(box.GetHigh(), VEXMathPoint(7, 0.5, 1));
}

TEST_F(Clouds, ShareCells) {
  const VEXEventScope act;
  VEXCldBody* first = make->CreateCldBody(nullptr);
  first->AddCell(Scan(first, 4, 0));
  VEXCldScan* spare = Scan(first, 9, 0); // never added
  // Naming the first body here does not bring its cells along; they are added one by one below.
  VEXCldBody* second = make->CreateCldBody(first);
  EXPECT_EQ(second->GetNumberOfPoints(), 0);
  VEXListPtrVEXCldCell cells;
  first->GetCells(cells, anyCell);
  for (VEXCldCell* cell : cells)
    second->AddCell(cell);
  second->AddCell(Scan(second, 5, 1));
  // Two bodies, the shared scan, the spare one and the second body's own scan make five.
  EXPECT_EQ(factory.GetNumberOfObjects(), 5);
  // Takes the second body and the scan that it alone holds. The shared scan stays because the
  // first body still uses it.
  make->Remove(second, 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), 3);
  EXPECT_EQ(first->GetNumberOfPoints(), 4);
  EXPECT_EQ(cells[1]->GetContainer(), &factory);
  EXPECT_EQ(spare->GetContainer(), &factory);
  // The shared scan goes with its last body, and the spare one goes too although no body had it as
  // a cell.
  factory.Remove(first);
  EXPECT_EQ(factory.GetNumberOfObjects(), 0);
  EXPECT_EQ(make->CreateCldScan(nullptr), nullptr);
}

TEST_F(Clouds, OfTheOlderFormFillASet) {
  const double xyz[] = {1, 2, 3, -4, 5, 6};
  VEXMathSetOfPointsND points(3);
  points.ReplacePoints(2, xyz);
  const auto cloud = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(points));
  VEXMathSetOfPointsND read(3);
  // The set starts with the wrong size on purpose: GetPoints has to bring it to the number of
  // points in the cloud.
  read.Resize(7);
  cloud->GetPoints(read);
  ASSERT_EQ(read.GetNumberOfPoints(), cloud->GetNumberOfPoints());
  EXPECT_EQ(std::vector<double>(read.GetCoord(), read.GetCoord() + 6), std::vector<double>(xyz, xyz + 6));
  VEXMathBox box;
  cloud->GetBoundingBox(box);
  // The low corner takes the least value of each coordinate separately, so it is neither of the
  // two points.
  EXPECT_EQ(box.GetLow(), VEXMathPoint(-4, 2, 3));
}

TEST_F(Clouds, TakePointsOntoThem) {
  VEXMathSetOfPointsND flat(3), line(3);
  // The ground is a grid of 41 by 41 points, 1 apart, and the row is its middle line along x.
  for (int i = -20; i <= 20; ++i) {
    line.AddPoint(VEXMathPoint(i, 0, 0));
    for (int j = -20; j <= 20; ++j)
      flat.AddPoint(VEXMathPoint(i, j, 0));
  }
  const auto ground = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(flat)),
             row = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(line)),
             empty = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(VEXMathSetOfPointsND(3)));
  VEXMathPoint foot;
  VEXMathVector normal;
  // None of these starts stands over a grid point, so the exact foot shows that a surface is
  // fitted and the nearest point isn't simply returned. The normal points up even for the start
  // below the ground.
  for (const VEXMathPoint& from : {VEXMathPoint(0.3, 0.4, 7), VEXMathPoint(1.3, 0.4, -7), VEXMathPoint(-11.7, 5, 3)}) {
    ASSERT_EQ(VEXCldProjectionManager::Project(from, ground, foot, normal), 1);
    EXPECT_LT(foot.DistanceTo({from.x, from.y, 0}), 1e-9);
    EXPECT_LT((normal - VEXMathVector(0, 0, 1)).Norm(), 1e-9);
  }
  // Past the rim the foot is a point of the cloud itself: (20, 0, 0) and not (20, 0.2, 0).
  ASSERT_EQ(VEXCldProjectionManager::Project({31, 0.2, 4}, ground, foot, normal), 1);
  EXPECT_EQ(foot, VEXMathPoint(20, 0, 0)) << "it ends at its rim";
  ASSERT_EQ(VEXCldProjectionManager::Project({3.2, 5, 0}, row, foot, normal), 1);
  EXPECT_EQ(foot, VEXMathPoint(3, 0, 0)) << "points in a row make no plane";
  EXPECT_EQ(VEXCldProjectionManager::Project({3.2, 5, 0}, empty, foot, normal), 0);

  // Among points anywhere the nearest ones are those of a plain search.
  std::vector<VEXMathPoint> points;
  // Sines of large multiples scatter the points without a random generator, so the cloud is the
  // same in every run.
  for (int i = 0; i < 500; ++i)
    points.emplace_back(std::sin(i * 12.9), std::sin(i * 78.2), std::sin(i * 37.7));
  const VEXCldTree tree(points);
  for (int i = 0; i < 40; ++i) {
    const VEXMathPoint from(std::cos(i), std::cos(2 * i), std::cos(3 * i));
    // Reorders the vector from which the tree was built, so the answers of the tree must not
    // depend on the order that vector has later.
    std::sort(points.begin(), points.end(), [&](const VEXMathPoint& a, const VEXMathPoint& b) {
      return a.SquareDistanceTo(from) < b.SquareDistanceTo(from);
    });
    // The order is compared as well: the nearest point comes first.
    EXPECT_EQ(tree.FindNearest(from, 12), std::vector(points.begin(), points.begin() + 12));
  }
}

TEST_F(Clouds, KnowTheirNearestPoint) {
  VEXCldBody* body = make->CreateCldBody(nullptr);
  // A mark that shows whether an unsuccessful projection leaves its output alone.
  VEXMathPoint nearest(7, 7, 7);
  EXPECT_EQ(body->ProjectPoint({1, 2, 3}, nearest), 0);
  EXPECT_EQ(nearest, VEXMathPoint(7, 7, 7));
  VEXCldCloud* cloud = make->CreateCldCloud(body);
  const float xyz[] = {0, 0, 0, 1, 2, 2.5f, 9, 9, 9};
  cloud->SetPoints(3, xyz);
  body->AddCell(cloud);
  EXPECT_EQ(body->ProjectPoint({1, 2, 3}, nearest), 1);
  EXPECT_EQ(nearest, VEXMathPoint(1, 2, 2.5));
  // Replaces the three points by the first one after the cloud has been searched already. The next
  // projection has to see the change without the cell being added again.
  cloud->SetPoints(1, xyz);
  body->ProjectPoint({1, 2, 3}, nearest);
  EXPECT_EQ(nearest, VEXMathPoint(0, 0, 0));
}

namespace {

/// Points over a rectangle, from -20 to 20, at a height.
template <class Height> std::vector<float> Sheet(double stepX, double stepY, Height height) {
  std::vector<float> xyz;
  // The half step of margin keeps the last row at 20 when repeated adding of a step such as 0.1
  // ends slightly above it.
  for (double x = -20; x < 20 + stepX / 2; x += stepX)
    for (double y = -20; y < 20 + stepY / 2; y += stepY)
      for (const double part : {x, y, static_cast<double>(height(x, y))})
        xyz.push_back(static_cast<float>(part));
  return xyz;
}

} // namespace

TEST_F(Clouds, AreMetAlongALine) {
  const auto ground = [](double, double) { return 0.0; };
  const auto slope = [](double x, double y) { return 3 * x - y; };
  const auto noise = [](double x, double y) { return 0.05 * std::sin(97 * x + 71 * y); };
  // The wall has points 1 apart both ways. The scan lines are dense along y, 0.1, but 5 apart
  // along x, so a line can fall far from the nearest points.
  std::vector<float> wall = Sheet(1, 1, ground), lines = Sheet(5, 0.1, ground);
  for (auto* both : {&wall, &lines}) { // and the other side of the wall
    // A copy is needed because the insertion below makes the vector grow, which would invalidate
    // its references and move the end of the loop. The second side gets the same x and y at height
    // 3.
    const std::vector<float> front = *both;
    for (std::size_t i = 0; i < front.size(); i += 3)
      both->insert(both->end(), {front[i], front[i + 1], 3});
  }
  // An empty met means that nothing may be found. The slant from (0, 0, 10) along (1, 0, -2)
  // reaches height 0 after 5 steps, at x = 5. The steep slope has height 3 * 0.3 - 0.4 = 0.5
  // there. A direction needs no unit length, and a cloud behind the start is met as well. With two
  // sides in reach, the direction decides which one counts.
  const struct {
    const char* what;
    std::vector<float> xyz;
    VEXMathPoint from;
    VEXMathVector way;
    std::optional<VEXMathPoint> met;
    // The rough sheet gets a wider limit of its own, 0.06, because its heights vary by up to 0.05.
    double within = 1e-5;
  } cases[] = {
      {"straight down", Sheet(1, 1, ground), {0.3, 0.4, 10}, {0, 0, -1}, VEXMathPoint(0.3, 0.4, 0)},
      {"behind", Sheet(1, 1, ground), {0.3, 0.4, 10}, {0, 0, 7}, VEXMathPoint(0.3, 0.4, 0)},
      {"at a slant", Sheet(1, 1, ground), {0, 0, 10}, {1, 0, -2}, VEXMathPoint(5, 0, 0)},
      {"beside", Sheet(1, 1, ground), {40, 0, 10}, {0, 0, -1}, VEXMathPoint(40, 0, 0)},
      {"too far beside", Sheet(1, 1, ground), {50, 0, 10}, {0, 0, -1}, std::nullopt},
      {"steep", Sheet(1, 1, slope), {0.3, 0.4, 90}, {0, 0, -1}, VEXMathPoint(0.3, 0.4, 0.5)},
      {"rough", Sheet(0.1, 0.1, noise), {0.33, 0.44, 10}, {0, 0, -1}, VEXMathPoint(0.33, 0.44, 0), 0.06},
      {"the upper side", wall, {0.3, 0.4, 10}, {0, 0, -1}, VEXMathPoint(0.3, 0.4, 3)},
      {"the lower side", wall, {0.3, 0.4, -10}, {0, 0, 1}, VEXMathPoint(0.3, 0.4, 0)},
      {"from inside", wall, {0.3, 0.4, 1}, {0, 0, 1}, VEXMathPoint(0.3, 0.4, 3)},
      {"scan lines", lines, {1.7, 0.44, 10}, {0, 0, -1}, VEXMathPoint(1.7, 0.44, 3)},
      {"one point", {1, 2, 3}, {1.5, 2, 10}, {0, 0, -1}, VEXMathPoint(1, 2, 3)},
      {"nothing", {}, {0, 0, 10}, {0, 0, -1}, std::nullopt},
      {"no way", Sheet(1, 1, ground), {0, 0, 10}, {0, 0, 0}, std::nullopt},
  };
  for (const auto& one : cases) {
    VEXCloudProjectPtOnCloud projection(one.xyz.data(), static_cast<int>(one.xyz.size() / 3), &one.from.x, &one.way.x,
                                        25);
    projection.Run();
    // Without a result these values must stay as they are; they are compared with the same 7, 7, 7
    // below.
    float met[3] = {7, 7, 7};
    ASSERT_EQ(projection.GetResult(met), one.met ? 1 : 0) << one.what;
    EXPECT_LT(VEXMathPoint(VEXMathPointf(met)).DistanceTo(one.met.value_or(VEXMathPoint(7, 7, 7))), one.within)
        << one.what << ": " << met[0] << " " << met[1] << " " << met[2];
  }
}

TEST_F(Clouds, TakeEdgesOntoThem) {
  const VEXEventScope act;
  const auto hill = [](double x, double y) { return 5 * std::cos(x / 6) * std::cos(y / 6); };
  const std::vector<float> xyz = Sheet(0.5, 0.5, hill);
  VEXCldBody* body = make->CreateCldBody(nullptr);
  VEXCldCloud* cloud = make->CreateCldCloud(body);
  cloud->SetPoints(static_cast<int>(xyz.size() / 3), xyz.data());
  body->AddCell(cloud);
  VEXListPtrVEXCell edges;
  for (const double y : {3.0, 90.0}) { // the second one passes by
    VEXCurve* line = factory.CreateLine(VEXMathPoint(-15, y, 30), VEXMathPoint(15, y, 30));
    // The line is 30 long, so these limits keep it between its two end points.
    line->SetLimits({line->CreateParam(0), line->CreateParam(30)});
    VEXEdgeOperator edge(&factory, nullptr, line);
    edge.Run();
    VEXListPtrVEXCell made;
    edge.GetResult()->GetAllCells(made, 1);
    edges.Append(made);
  }
  // Counted after the edges are made, so the comparison at the end concerns just what the
  // projections leave behind.
  const int before = factory.GetNumberOfObjects();
  VEXCldBody* laid = VEXCldTopProjectionOper(&factory).Run(1, 0.1, 5, 0, 1, body, {0, 0, -1}, edges);
  ASSERT_NE(laid, nullptr);
  VEXListPtrVEXCldCell found;
  laid->GetCells(found, scans);
  // One scan for two edges: the edge that passes by adds no empty scan.
  ASSERT_EQ(found.Size(), 1);
  // A run is a flat list of x, y, z, so its last x stands three places before the end.
  const VEXCldCell::Run run = found[1]->GetRuns()[0];
  EXPECT_EQ(run[0], -15);
  EXPECT_EQ(run[run.size() - 3], 15);
  for (std::size_t i = 0; i < run.size(); i += 3) {
    EXPECT_NEAR(run[i + 1], 3, 1e-5);
    EXPECT_NEAR(run[i + 2], hill(run[i], 3), 0.05);
    if (i > 0) {
      // Compares the middle of each chord with the hill. Points that were right but too far apart
      // would pass the checks above and cut across the curve here.
      const double middle = (run[i] + run[i - 3]) / 2;
      EXPECT_NEAR((run[i + 2] + run[i - 1]) / 2, hill(middle, 3), 0.15) << "too few points at " << middle;
    }
  }
  factory.Remove(laid);
  // Removes the edge that was met, leaving the one that misses. With nothing to lay down there is
  // no body, and no object remains in the factory.
  edges.RemovePosition(1);
  EXPECT_EQ(VEXCldTopProjectionOper(&factory).Run(1, 0.1, 5, 0, 1, body, {0, 0, -1}, edges), nullptr);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}
