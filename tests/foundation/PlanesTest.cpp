/*
 * Checks the fitting of a plane to points, the comparison of planes by parts, and the test whether
 * points lie in a plane. The fixture opens a part in an editor, whose tolerances the comparisons
 * use; the last test does without.
 */
#include <gtest/gtest.h>

#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXKyPlaneServices.h"

namespace {

VEXMathSetOfPointsND Set(std::initializer_list<VEXMathPoint> points) {
  VEXMathSetOfPointsND set(3);
  for (const VEXMathPoint& point : points)
    set.AddPoint(point);
  return set;
}

/// Planes are compared with the tolerances of the open part.
class Planes : public testing::Test {
protected:
  VEXVar<VEXDocument> document = VEXVar<VEXDocument>::Take(VEXDocument::CreatePart("Part"));
  VEXFrmEditor editor{document, document->GetPart()};
};

} // namespace

TEST_F(Planes, LieNearestToTheirPoints) {
  const VEXMathSetOfPointsND square = Set({{0, 0, 5}, {4, 0, 5}, {4, 2, 5}, {0, 2, 5}});
  VEXMathPlane plane;
  EXPECT_EQ(ComputeMeanPlane(&square, plane), S_OK);
  EXPECT_LT(plane.GetOrigin().DistanceTo({2, 1, 5}), 1e-12);
  // The normal may point either way.
  EXPECT_NEAR(std::abs(plane.GetNormal().z), 1, 1e-12);

  const VEXMathPlane before = plane;
  const VEXMathSetOfPointsND none(3), one = Set({{1, 2, 3}, {1, 2, 3}, {1, 2, 3}}),
                                      near = Set({{0, 0, 0}, {0.01, 0, 0}, {0, 0.01, 0}});
  // No points, coincident points and points 0.01 apart define no plane; the output must stay as it
  // was.
  for (const VEXMathSetOfPointsND* points : {static_cast<const VEXMathSetOfPointsND*>(nullptr), &none, &one, &near})
    EXPECT_EQ(ComputeMeanPlane(points, plane), E_FAIL);
  EXPECT_EQ(plane.GetOrigin(), before.GetOrigin());
}

TEST_F(Planes, AreComparedByTheirParts) {
  const VEXMathPlane plane, moved({1, 0, 0}, VEXMathI, VEXMathJ), turned(VEXMathO, VEXMathJ, -VEXMathI),
      tilted(VEXMathO, VEXMathJ, VEXMathK);
  // A shift within the plane matters to bit 2, a quarter turn about the normal to bit 4, a tilt to
  // bit 1. Mask 5 leaves out bit 2, so the shift goes unseen, and mask 0 compares nothing.
  const struct {
    const VEXMathPlane& other;
    int mask, equal;
  } cases[] = {{moved, 1, 1},  {moved, 2, 0},  {moved, 5, 1},  {moved, 7, 0},  {turned, 1, 1},
               {turned, 4, 0}, {turned, 2, 1}, {tilted, 1, 0}, {tilted, 2, 1}, {tilted, 0, 1}};
  for (const auto& c : cases)
    EXPECT_EQ(IsPlaneEqual(plane, c.other, c.mask), c.equal) << &c - cases;
}

TEST_F(Planes, HoldPointsWithinTheToleranceUpToATenth) {
  const VEXMathPlane plane;
  const VEXMathSetOfPointsND flat = Set({{0, 0, 0}, {5, 5, 0.01}}), none(3), high = Set({{0, 0, 0}, {1, 1, 0.2}});
  EXPECT_EQ(AllPointsAreInThePlane(&flat, plane, 0.02), 1);
  EXPECT_EQ(AllPointsAreInThePlane(&flat, plane, 0.001), 0);
  // The tolerance of 1 is cut to 0.1, which 0.2 exceeds.
  EXPECT_EQ(AllPointsAreInThePlane(&high, plane, 1), 0);
  EXPECT_EQ(AllPointsAreInThePlane(&none, plane, 1), 0);
  EXPECT_EQ(AllPointsAreInThePlane(nullptr, plane, 1), 0);
}

TEST(PlanesWithoutADocument, CountAsEqual) {
  // With no tolerances to compare by, even tilted planes are equal under the full mask.
  EXPECT_EQ(IsPlaneEqual(VEXMathPlane(), VEXMathPlane(VEXMathO, VEXMathJ, VEXMathK), 7), 1);
}
