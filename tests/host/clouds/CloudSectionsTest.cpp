/*
 * Cuts clouds with planes, both bare points and facets, and checks the resulting runs of points by
 * position, length and closure. An operator is run first and then drained: GetResult hands over
 * one run as x, y, z triples, and an empty run marks the end. Take wraps that call and LengthOf
 * measures what it returns. The last test covers two neighbouring services, turning scans to a
 * common direction and making a polyline edge from coordinates.
 */
#include <gtest/gtest.h>

#include <memory>
#include <random>

#include "VEXCldGeoServices.h"
#include "VEXCldTopServices.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXKyCloudPlanarSectionOper.h"
#include "VEXKyCloudPolygonCutOper.h"

namespace {

using Points = std::vector<VEXMathPointf>;

// Takes over the array that GetResult allocates and copies it into points. A count of zero gives
// an empty list, which the tests read as "no further run".
template <class Cut> Points Take(Cut& cut) {
  int number = 0;
  const std::unique_ptr<float[]> xyz(cut.GetResult(number));
  Points points;
  for (int i = 0; i < number; ++i)
    points.emplace_back(&xyz[3 * std::size_t(i)]);
  return points;
}

// Adds up the gaps between successive points. A closed run repeats its first point at the end, so
// its closing side is included; fewer than two points give 0.
double LengthOf(const Points& points) {
  double length = 0;
  for (std::size_t i = 1; i < points.size(); ++i)
    length += points[i].DistanceTo(points[i - 1]);
  return length;
}

class CloudSections : public testing::Test {
protected:
  /// A cube of twelve facets from a corner on, its sides 1 long, each facet with points of its own or all with the
  /// same.
  VEXCldPolygon* Cube(VEXCldBody* body, float x, bool hasOwnPoints) {
    std::vector<float> corners;
    // The bits of k are the offsets along x, y and z: k = 5 is binary 101 and gives the corner (x
    // + 1, 0, 1).
    for (int k = 0; k < 8; ++k)
      corners.insert(corners.end(), {x + float(k & 1), float(k >> 1 & 1), float(k >> 2)});
    std::vector<int> facets = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                               2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    // Gives the facets 36 separate points in place of 8 shared ones. Neighbouring facets then have
    // no index in common, so a cut can join its pieces only by position.
    if (hasOwnPoints) {
      std::vector<float> all;
      for (int& corner : facets) {
        all.insert(all.end(), &corners[3 * std::size_t(corner)], &corners[3 * std::size_t(corner)] + 3);
        // Redirects the facet to the copy just appended; the first facet 0, 2, 1 becomes 0, 1, 2.
        corner = static_cast<int>(all.size() / 3) - 1;
      }
      corners = all;
    }
    VEXCldPolygon* cube = make->CreateCldPolygon(body);
    cube->SetFacets(static_cast<int>(corners.size() / 3), corners.data(), 12, facets.data());
    return cube;
  }

  // Members are destroyed in reverse order, so the scope opened here outlasts the factory. The
  // factory must also stay above the pointer that is obtained from it.
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXGeoFactoryProtected* make = VEXGeoFactoryProtected::GetFactoryProtectedInterface(&factory);
};

} // namespace

TEST_F(CloudSections, OfBarePointsLieInThePlaneAndInOrder) {
  std::vector<float> sheet;
  // A sheet of 20 by 30 points, 1 apart. Since 7 and 30 share no factor, j * 7 % 30 meets each y
  // from 0 to 29 once but in jumps of 7, so the cut cannot rely on the order of the input.
  for (int i = 0; i < 20; ++i)
    for (int j = 0; j < 30; ++j)
      sheet.insert(sheet.end(), {float(i), float(j * 7 % 30), 0});
  VEXKyCloudPlanarSectionOper cut(5, sheet.data(), 600);
  // Before a plane is set and run there is nothing to fetch.
  EXPECT_TRUE(Take(cut).empty());
  const VEXMathPlane across({3.2, 0, 0}, VEXMathI), beyond({99, 0, 0}, VEXMathI);
  cut.SetPlane(&across);
  cut.Run();
  const Points row = Take(cut);
  ASSERT_EQ(row.size(), 30);
  // The row may run either way along y; the sign of the first step decides which, and the later
  // steps must keep to it.
  const float way = row[1].y > row[0].y ? 1.f : -1.f;
  for (std::size_t i = 0; i < row.size(); ++i) {
    EXPECT_FLOAT_EQ(row[i].x, 3.2f);
    if (i > 0)
      EXPECT_NEAR((row[i].y - row[i - 1].y) * way, 1, 1e-5);
  }
  // The same operator is used again, and a plane that misses must not leave the former row as its
  // result.
  cut.SetPlane(&beyond);
  cut.Run();
  EXPECT_TRUE(Take(cut).empty());
}

TEST_F(CloudSections, OfAScannedBallAreClosed) {
  std::mt19937 random(5);
  std::normal_distribution<double> any;
  std::vector<float> ball;
  for (int i = 0; i < 20000; ++i) {
    // Normalising three normally distributed values spreads the directions evenly over the ball.
    // Its surface is about 31416, so 20000 points have some 1.57 each and lie about 1.25 apart.
    const VEXMathVector out = VEXMathDirection(any(random), any(random), any(random)) * 50;
    ball.insert(ball.end(), {float(out.x), float(out.y), float(out.z)});
  }
  VEXKyCloudPlanarSectionOper cut(7, ball.data(), 20000); // some five times the distance between the points
  const VEXMathPlane plane({0, 0, 30}, VEXMathK);
  cut.SetPlane(&plane);
  cut.Run();
  const Points ring = Take(cut);
  ASSERT_FALSE(ring.empty());
  EXPECT_EQ(ring.front(), ring.back());
  // At height 30 a ball of radius 50 has a circle of radius 40, since 50² - 30² = 40², and so a
  // length of 80 times pi, about 251.
  EXPECT_NEAR(LengthOf(ring), 80 * std::acos(-1.0), 10);
}

TEST_F(CloudSections, OfFacetsAreARunForEachPart) {
  for (const bool haveOwnPoints : {false, true}) {
    VEXCldBody* cubes = make->CreateCldBody();
    cubes->AddCell(Cube(cubes, 0, haveOwnPoints));
    cubes->AddCell(Cube(cubes, 5, haveOwnPoints));
    VEXKyCloudPolygonCutOper cut(cubes);
    // The slanted plane has z = 0.5 - 0.1x. Across the first cube it falls from 0.5 to 0.4, giving
    // two sides of 1 and two of the root of 1.01. At x = 5 it reaches z = 0 and merely touches the
    // bottom edge of the second cube, hence the length 0.
    const VEXMathPlane flat({0, 0, 0.5}, VEXMathK), slanted({0, 0, 0.5}, VEXMathDirection(0.1, 0, 1)),
        above({0, 0, 9}, VEXMathK);
    for (const auto& [plane, lengths] :
         {std::pair(flat, std::vector{4.0, 4.0}), std::pair(slanted, std::vector{2 + 2 * std::sqrt(1.01), 0.0})}) {
      cut.Run(&plane);
      // InitGetResult goes back to the first run, so the second round reads the same results
      // without another Run.
      for (int again = 0; again < 2; ++again) {
        cut.InitGetResult();
        for (const double length : lengths) {
          const Points run = Take(cut);
          EXPECT_NEAR(LengthOf(run), length, 1e-5);
          if (!run.empty())
            EXPECT_EQ(run.front(), run.back());
        }
        EXPECT_TRUE(Take(cut).empty());
      }
    }
    cut.Run(&above);
    EXPECT_TRUE(Take(cut).empty());
  }
  // Three points allow the corners 0 to 2, so corner 3 has to be refused.
  const int corners[] = {0, 1, 3};
  const float xyz[9] = {};
  EXPECT_THROW(make->CreateCldPolygon(make->CreateCldBody())->SetFacets(3, xyz, 1, corners), VEXError);
}

TEST_F(CloudSections, AreTurnedLikeTheirNeighboursAndBecomeLines) {
  VEXCldBody* body = make->CreateCldBody();
  VEXCldSetOfScans* set = make->CreateCldSetOfScans(body);
  for (int k = 0; k < 3; ++k) {
    VEXCldScan* scan = make->CreateCldScan(body);
    // The middle scan runs from x = 3 down to 0, against its two neighbours.
    for (int i = 0; i < 4; ++i)
      scan->AddPoint(float(k == 1 ? 3 - i : i), float(k), 0);
    set->AddScan(scan);
  }
  body->AddCell(set);
  // Turns the scans in place: they are read back through the body afterwards, with no new set
  // added.
  VEXCldGeoServices::ScansOrientation(set);
  VEXListPtrVEXCldCell scans;
  body->GetCells(scans, static_cast<int>(VEXCldScan::TypeCode));
  ASSERT_EQ(scans.Size(), 3);
  for (const VEXCldCell* scan : scans)
    EXPECT_EQ(scan->GetRuns()[0][0], 0) << "it starts at the other end";
  // Turning keeps the three times four points.
  EXPECT_EQ(body->GetNumberOfPoints(), 12);

  // The second and third points coincide. The parts are 5, 0 and 2 long, and the repeated point
  // must neither break the line nor split it into further edges.
  const double xyz[] = {0, 0, 0, 3, 4, 0, 3, 4, 0, 3, 4, 2};
  const VEXBody* line = VEXCldTopServices::CreatePolyline(&factory, 4, xyz, 0);
  VEXListPtrVEXCell edges;
  line->GetAllCells(edges, 1);
  ASSERT_EQ(edges.Size(), 1);
  // These lists count from 1.
  EXPECT_NEAR(static_cast<VEXEdge*>(edges[1])->GetLength(), 7, 1e-9);
  EXPECT_EQ(VEXCldTopServices::CreatePolyline(&factory, 1, xyz, 0), nullptr);
}
