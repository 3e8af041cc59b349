/*
 * Checks that a detection result equals the element it was made from, gives out its support both
 * as a path and as a feature, and keeps both when it is copied. The paths are built from a curve
 * and a square surface that the fixture makes afresh for each of its tests. The notifications at
 * the end need no such scene: they are made on their own and asked for their names and bases.
 */
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXIKySupportPathAccess.h"
#include "VEXKyAutoDetectResult.h"
#include "VEXKyDataForNewPoint.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyModelServices.h"

namespace {
VEXMathGridOfPoints Square() {
  VEXMathGridOfPoints net(2, 2);
  // The first index is k / 2 and the second k % 2, so k = 2 sets net(1, 0) to (100, 0, 0).
  for (int k = 0; k < 4; ++k)
    net(k / 2, k % 2) = VEXMathPoint(100 * (k / 2), 100 * (k % 2), 0);
  return net;
}
VEXPathElement_var PathTo(const VEXISpecObject_var& feature) {
  return VEXPathElement_var::Take(BuildPathFromSpec(feature, nullptr));
}

struct DetectionResultTest : testing::Test {
  VEXDriver hand;
  VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {9, 0, 0}}), sheet = hand.AddSurface(Square());
};
} // namespace

TEST_F(DetectionResultTest, ACopyLeadsToTheElementAndItsSupportWhenTheFirstIsGone) {
  const VEXPathElement_var element = PathTo(curve);
  VEXVar<VEXKyAutoDetectResult> copy;
  {
    const VEXPathElement_var support = PathTo(sheet);
    const auto first = VEXVar<VEXKyAutoDetectResult>::Take(new VEXKyAutoDetectResult(*element, support, 0, {}, 0, 0));
    copy = VEXVar<VEXKyAutoDetectResult>::Take(new VEXKyAutoDetectResult(*first));
  }
  EXPECT_TRUE(*copy == *element);
  EXPECT_TRUE(copy->GetSupportValue() == sheet);
  VEXPathElement_var read;
  const VEXIKySupportPathAccess_var access(copy); // as other libraries ask
  ASSERT_TRUE(access);
  EXPECT_EQ(access->GetSupportPath(*read.Out()), S_OK);
  // The path in read has to outlive the result that gave it out.
  copy = nullptr;
  EXPECT_TRUE(*read == *PathTo(sheet));
}

TEST_F(DetectionResultTest, WithoutASupportThereIsNoneAndNoFailure) {
  VEXKyAutoDetectResult result(*PathTo(curve), nullptr, 0, {}, 0, 0);
  // Starts non-null, so the null expected below has to come from the call.
  VEXPathElement* read = &result;
  EXPECT_EQ(result.GetSupportPath(read), S_OK);
  EXPECT_EQ(read, nullptr);
  EXPECT_FALSE(result.GetSupportValue());
  // Here there is a support path, but it is made from the data of a new point and not from a
  // feature, so the support value is empty as well.
  VEXPathElement bare(VEXVar<VEXKyDataForNewPoint>::Take(new VEXKyDataForNewPoint({}, VEXKyPointInSpace)));
  EXPECT_FALSE(VEXKyAutoDetectResult(*PathTo(curve), &bare, 0, {}, 0, 0).GetSupportValue());
}

TEST(DetectionNotificationsTest, AreKnownByTheirNameAndBase) {
  const VEXKyMoveOverElementNotif over;
  EXPECT_STREQ(over.IsA(), "VEXKyMoveOverElementNotif");
  EXPECT_TRUE(over.IsAKindOf("VEXNotification"));
  EXPECT_EQ(over.IsDeletedAfterDelivery(), 0);
  EXPECT_TRUE(VEXKyItemSelectedNotif().IsAKindOf("VEXKyNotification"));
}
