#include <gtest/gtest.h>

#include "VEXCldProjectionManager.h"
#include "VEXCldTree.h"
#include "VEXCloudOfPoints.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXGeoFactoryProtected.h"

namespace {

constexpr int anyCell = 0x0D200003, scans = 0x0D212005, facets = 0x0D214005;

class Clouds : public testing::Test {
protected:
  /// A scan along x that starts at the given height.
  VEXCldScan* Scan(VEXCldBody* body, int points, float z) {
    VEXCldScan* scan = make->CreateCldScan(body);
    for (int i = 0; i < points; ++i)
      scan->AddPoint(static_cast<float>(i), 0.5f, z);
    scan->Close();
    return scan;
  }
  template <class T> std::vector<T> Coordinates(const VEXCldGenEntity& cloud, std::vector<int> references) {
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
  VEXCldScan* const low = Scan(body, 2, 1);
  for (VEXCldScan* scan : {low, Scan(body, 0, 2), Scan(body, 3, 3), low})
    body->AddCell(scan);
  int number = 0;
  int* references = nullptr;
  body->GetPoints(number, references);
  const std::unique_ptr<int[]> owned(references);
  EXPECT_EQ(std::vector<int>(references, references + number), (std::vector<int>{1, 2, 3, 4, 5}));
  EXPECT_EQ(Coordinates<float>(*body, {5, 2, 3}), (std::vector<float>{2, 0.5f, 3, 1, 0.5f, 1, 0, 0.5f, 3}));
  EXPECT_EQ(Coordinates<double>(*low, {2}), (std::vector<double>{1, 0.5, 1}));
  for (const int wrong : {0, 6, -1})
    EXPECT_THROW(Coordinates<float>(*body, {1, wrong}), VEXError) << wrong;

  VEXListPtrVEXCldCell cells;
  body->GetCells(cells, anyCell);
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
  body->GetBoundingBox(box);
  EXPECT_TRUE(box.IsEmpty());
  body->AddCell(scan);
  body->GetBoundingBox(box);
  EXPECT_EQ(box.GetHigh(), VEXMathPoint(2, 0.5, 1));
  scan->AddPoint(7, 0, 0);
  body->GetBoundingBox(box);
  EXPECT_EQ(box.GetHigh(), VEXMathPoint(7, 0.5, 1));
}

TEST_F(Clouds, ShareCells) {
  const VEXEventScope act;
  VEXCldBody* first = make->CreateCldBody(nullptr);
  first->AddCell(Scan(first, 4, 0));
  VEXCldScan* spare = Scan(first, 9, 0); // never added
  VEXCldBody* second = make->CreateCldBody(first);
  EXPECT_EQ(second->GetNumberOfPoints(), 0);
  VEXListPtrVEXCldCell cells;
  first->GetCells(cells, anyCell);
  for (VEXCldCell* cell : cells)
    second->AddCell(cell);
  second->AddCell(Scan(second, 5, 1));
  EXPECT_EQ(factory.GetNumberOfObjects(), 5);
  make->Remove(second, 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), 3);
  EXPECT_EQ(first->GetNumberOfPoints(), 4);
  EXPECT_EQ(cells[1]->GetContainer(), &factory);
  EXPECT_EQ(spare->GetContainer(), &factory);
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
  read.Resize(7);
  cloud->GetPoints(read);
  ASSERT_EQ(read.GetNumberOfPoints(), cloud->GetNumberOfPoints());
  EXPECT_EQ(std::vector<double>(read.GetCoord(), read.GetCoord() + 6), std::vector<double>(xyz, xyz + 6));
  VEXMathBox box;
  cloud->GetBoundingBox(box);
  EXPECT_EQ(box.GetLow(), VEXMathPoint(-4, 2, 3));
}

TEST_F(Clouds, TakePointsOntoThem) {
  VEXMathSetOfPointsND flat(3), line(3);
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
  for (const VEXMathPoint& from : {VEXMathPoint(0.3, 0.4, 7), VEXMathPoint(1.3, 0.4, -7), VEXMathPoint(-11.7, 5, 3)}) {
    ASSERT_EQ(VEXCldProjectionManager::Project(from, ground, foot, normal), 1);
    EXPECT_LT(foot.DistanceTo({from.x, from.y, 0}), 1e-9);
    EXPECT_LT((normal - VEXMathVector(0, 0, 1)).Norm(), 1e-9);
  }
  ASSERT_EQ(VEXCldProjectionManager::Project({3.2, 5, 0}, row, foot, normal), 1);
  EXPECT_EQ(foot, VEXMathPoint(3, 0, 0)) << "points in a row make no plane";
  EXPECT_EQ(VEXCldProjectionManager::Project({3.2, 5, 0}, empty, foot, normal), 0);

  // Among points anywhere the nearest ones are those of a plain search.
  std::vector<VEXMathPoint> points;
  for (int i = 0; i < 500; ++i)
    points.emplace_back(std::sin(i * 12.9), std::sin(i * 78.2), std::sin(i * 37.7));
  const VEXCldTree tree(points);
  for (int i = 0; i < 40; ++i) {
    const VEXMathPoint from(std::cos(i), std::cos(2 * i), std::cos(3 * i));
    std::sort(points.begin(), points.end(), [&](const VEXMathPoint& a, const VEXMathPoint& b) {
      return a.SquareDistanceTo(from) < b.SquareDistanceTo(from);
    });
    EXPECT_EQ(tree.FindNearest(from, 12), std::vector(points.begin(), points.begin() + 12));
  }
}
