/*
 * Projects edges and points onto a cloud of points shaped like a hill. The setup builds the cloud
 * as a cell of a body and creates the projection from that body, the factory and a mean plane at
 * half the hill's height. An edge is laid onto the cloud as a new curve that the caller removes
 * from the factory; a point follows a given direction until it meets the cloud. Failures answer
 * with an error code and leave the output variables as they were.
 */
#include <gtest/gtest.h>

#include "VEXEventScope.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXIKyCloudProjection.h"
#include "VEXTopCreation.h"

namespace {

/// A hill 10 high, over a square of 100.
class CloudProjection : public testing::Test {
protected:
  void SetUp() override {
    VEXGeoFactoryProtected* make = VEXGeoFactoryProtected::GetFactoryProtectedInterface(&factory);
    body = make->CreateCldBody();
    VEXCldCloud* cloud = make->CreateCldCloud(body);
    std::vector<float> xyz;
    // A grid of 101 by 101 points at a spacing of 1, stored as floats. The tolerances in the tests
    // allow for this spacing.
    for (int i = 0; i <= 100; ++i)
      for (int j = 0; j <= 100; ++j)
        for (const double part : {i * 1.0, j * 1.0, Height(i, j)})
          xyz.push_back(static_cast<float>(part));
    cloud->SetPoints(static_cast<int>(xyz.size() / 3), xyz.data());
    body->AddCell(cloud);
    // Has to start as null: the creator refuses a pointer that is already set.
    VEXIKyCloudProjection* made = nullptr;
    ASSERT_EQ(VEXCreateKyCloudProjection(body, &factory, meanPlane, made), S_OK);
    projection = VEXIKyCloudProjection_var::Take(made);
  }
  static double Height(double x, double y) { return 10 * std::sin(x / 100 * VEXPI) * std::sin(y / 100 * VEXPI); }
  VEXEdge* Line(const VEXMathPoint& from, const VEXMathPoint& to) {
    VEXCurve* line = factory.CreateLine(from, to);
    // The line is cut to the part between the two points, so that the edge gets ends there.
    line->SetLimits({line->CreateParam(0), line->CreateParam(from.DistanceTo(to))});
    VEXEdgeOperator edge(&factory, nullptr, line);
    edge.Run();
    VEXListPtrVEXCell cells;
    edge.GetResult()->GetAllCells(cells, 1);
    return static_cast<VEXEdge*>(cells[1]);
  }

  // Members are destroyed in reverse order, so the projection goes before the factory that holds
  // its body.
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXCldBody* body = nullptr;
  VEXMathPlane meanPlane{VEXMathPoint(0, 0, 5), VEXMathI, VEXMathJ};
  VEXIKyCloudProjection_var projection;
};

} // namespace

TEST_F(CloudProjection, AnEdgeFollowsTheCloud) {
  // The second one's middle lies in the mean plane.
  for (const double height : {60.0, 5.0}) {
    // Seen from above the edge follows y = 15 + x / 2, from (10, 20) to (90, 60). Its height must
    // not matter, even when it lies in the mean plane and cuts through the hill.
    VEXEdge* edge = Line({10, 20, height}, {90, 60, height});
    const int before = factory.GetNumberOfObjects();
    VEXCurve* laid = nullptr;
    ASSERT_EQ(projection->ProjectEdgeOnCldBody(edge, laid), S_OK) << height;
    VEXCrvLimits limits;
    laid->GetLimits(limits);
    // Adding 0.05 may overshoot 1 by rounding and skip the last step, so the far end is checked
    // separately below.
    for (double ratio = 0; ratio <= 1; ratio += 0.05) {
      VEXCrvParam at;
      at.SetParam(ratio, limits);
      const VEXMathPoint point = laid->EvalPoint(at);
      EXPECT_NEAR(point.y, 15 + point.x / 2, 1e-3);
      EXPECT_NEAR(point.z, Height(point.x, point.y), 0.12) << height;
    }
    EXPECT_LT(laid->EvalPoint(limits.GetHigh()).DistanceTo({90, 60, Height(90, 60)}), 0.02);
    factory.Remove(laid);
    // Once the curve is removed the count is back to what it was, so the projection leaves no
    // helpers behind.
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(CloudProjection, APointFollowsTheDirection) {
  VEXMathPoint from(50, 50, 80), met;
  VEXMathVector way(0, 0, -1), aside(1, 0, 0);
  ASSERT_EQ(projection->ProjectPointOnCldBody(from, way, met), S_OK);
  EXPECT_LT(met.DistanceTo({50, 50, 10}), 0.02);
  // Going sideways at z = 80 the ray passes over the hill and meets nothing. The point found
  // before must still be there afterwards.
  EXPECT_EQ(projection->ProjectPointOnCldBody(from, aside, met), E_FAIL);
  EXPECT_LT(met.DistanceTo({50, 50, 10}), 0.02);
}

TEST_F(CloudProjection, WithoutItsInputsItFails) {
  VEXIKyCloudProjection* other = projection;
  EXPECT_EQ(VEXCreateKyCloudProjection(body, &factory, meanPlane, other), E_INVALIDARG);
  EXPECT_EQ(other, projection);
  VEXCurve* laid = nullptr;
  EXPECT_EQ(projection->ProjectEdgeOnCldBody(nullptr, laid), E_FAIL);
  EXPECT_EQ(projection->ProjectEdgeOnCldBody(Line({500, 0, 60}, {600, 0, 60}), laid), E_FAIL) << "beside the cloud";
  // This edge stands upright on the mean plane, so its projection has no length and gives no
  // direction to cut the cloud along.
  EXPECT_EQ(projection->ProjectEdgeOnCldBody(Line({50, 50, 20}, {50, 50, 60}), laid), E_FAIL) << "seen as a point";
  projection->SetCldBody(nullptr);
  // The same course succeeds in the first test at this height; only the body is missing now.
  EXPECT_EQ(projection->ProjectEdgeOnCldBody(Line({10, 20, 60}, {90, 60, 60}), laid), E_FAIL);
  VEXMathPoint from, met;
  VEXMathVector way(0, 0, 1);
  EXPECT_EQ(projection->ProjectPointOnCldBody(from, way, met), E_FAIL);
  // Checked once at the end, which covers the four failed calls above that were given this
  // pointer.
  EXPECT_EQ(laid, nullptr);
}
