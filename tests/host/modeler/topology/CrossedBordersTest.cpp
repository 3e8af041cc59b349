#include <gtest/gtest.h>

#include "VEXFaceBoundaryIntersectionChecker.h"
#include "VEXTopCreation.h"

TEST(CrossedBordersTest, AreFound) {
  VEXGeoFactory factory;
  VEXMathGridOfPoints corners(2, 2);
  for (int k = 0; k < 4; ++k)
    corners(k / 2, k % 2) = {100. * (k / 2), 100. * (k % 2), 0};
  VEXNurbsSurface* plane = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
  const struct {
    double u[4], v[4];
    int crosses;
  } cases[] = {{{0.1, 0.9, 0.9, 0.1}, {0.1, 0.1, 0.9, 0.9}, 0},
               {{0.1, 0.9, 0.1, 0.8}, {0.1, 0.1, 0.9, 0.9}, 1}}; // like an hourglass
  for (const auto& c : cases) {
    VEXPCurve* borders[4];
    for (int k = 0; k < 4; ++k) {
      const int next = (k + 1) % 4;
      const double uv[] = {c.u[k], c.v[k], c.u[next], c.v[next]};
      borders[k] = factory.CreatePNurbs(VEXKnotVector(1), 0, uv, nullptr, plane);
    }
    VEXTopData data;
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(&factory, &data, plane, 4, borders, nullptr, nullptr));
    skin->Run();
    ASSERT_TRUE(skin->GetResult());
    const std::unique_ptr<VEXFaceBoundaryIntersectionChecker> checker(
        VEXCreateFaceBoundaryIntersectionChecker(skin->GetResult()));
    checker->Run();
    EXPECT_EQ(checker->GetLogicalResult(), c.crosses);
  }
}
