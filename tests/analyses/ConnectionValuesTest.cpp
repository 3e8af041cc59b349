/*
 * Checks the texts that show the distance, angle and curvature of a connection: their wording,
 * units, place and lifetime. The fixture sets up a view where pixels and millimetres agree. The
 * tests compare one string that joins the texts in drawing order, with the place and a blank
 * behind each.
 */
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKyCCKLightDisplay.h"
#include "VEXKyConnectCheckerLightRep.h"
#include "VEXPqxSettings.h"
#include "VEXViewer.h"

namespace {

/// A view with one pixel a millimetre and the origin in its middle.
class ConnectionValues : public testing::Test {
protected:
  ConnectionValues() {
    hand.Scale(1);
    hand.Centre({});
  }
  // Units are global settings, so inches and grads would otherwise reach the next test.
  ~ConnectionValues() override { VEXPqxSettings::Reset(); }

  /// What is written, each text with its place from the middle.
  std::string Read() {
    std::string all;
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        all += std::string(item.text.ConvertToChar()) + "@" + std::to_string(std::lround(item.pixels[0].x - 400)) +
               "," + std::to_string(std::lround(300 - item.pixels[0].y)) + " ";
    return all;
  }

  VEXDriver hand;
  VEXMathPoint left{-50, 0, 0}, middle{0, 20, 0}, right{50, 0, 0};
};

} // namespace

TEST_F(ConnectionValues, EachStandsWhereItWasMeasuredInTheUnitsOfTheUser) {
  VEXKyConnectCheckerLightRep labels;
  labels.SetType(VEXKyCCKSurfaces);
  EXPECT_EQ(Read(), "");
  labels.SetDistance(25.4, &left);
  EXPECT_EQ(Read(), "25.4mm@-50,0 ");
  VEXPqxSettings::SetCurrentUnit("LENGTH", "in");
  VEXPqxSettings::SetCurrentUnit("ANGLE", "grad");
  labels.SetDistance(25.4, nullptr);
  labels.SetAngle(90, &middle);
  labels.SetCurvature(2.675, &right);
  // The bits are 1 for the distance, 2 for the angle and 4 for the curvature.
  labels.SetDisplay(7);
  EXPECT_EQ(Read(), "1in@-50,0 100grad@0,20 2.68%@50,0 ");
  labels.SetVisibility(0); // has no say here
  EXPECT_NE(Read(), "");
}

TEST_F(ConnectionValues, AtOnePointTheyAreStackedAndCanBeHidden) {
  VEXKyConnectCheckerLightRep labels;
  labels.SetType(VEXKyCCKCurves);
  labels.SetAngle(3, nullptr);
  labels.SetCurvature(-0.126, &middle);
  labels.SetDisplay(6);
  // The angle has no point and shares that of the curvature, which moves 20 pixels down; shown
  // alone, the curvature takes the upper place.
  EXPECT_EQ(Read(), "3deg@0,20 -0.13%@0,0 ");
  labels.SetVisibility(0);
  EXPECT_EQ(Read(), "");
  labels.SetVisibility(1);
  labels.SetDisplay(4);
  EXPECT_EQ(Read(), "-0.13%@0,20 ");
}

TEST_F(ConnectionValues, CurvaturesTooLargeToBeRoundedAreWrittenAsTheyAre) {
  VEXKyConnectCheckerLightRep labels;
  labels.SetDisplay(4);
  // As a double, 1.005 is stored slightly too low, so two decimals give 1 and not 1.01.
  for (const auto& [value, text] : {std::pair(99.995, "100%"), {1.005, "1%"}, {3e11, "3e+11%"}}) {
    labels.SetCurvature(value, &middle);
    EXPECT_EQ(Read(), std::string(text) + "@0,20 ");
  }
}

TEST_F(ConnectionValues, TheyMoveWithThePartAndGoWithTheirOwner) {
  hand.Place(VEXMathTransformation(VEXMathVector(100, 0, 0)));
  {
    VEXKyCCKLightDisplay plain;
    plain.SetDistance(1.5, &left);
    VEXKyConnectCheckerLightRep labels;
    labels.SetDistance(2, &right);
    EXPECT_EQ(Read(), " 1.500mm@50,0 2mm@150,0 ");
    hand.Place(VEXMathTransformation(VEXMathVector(0, 70, 0)));
    plain.SetDistance(1.5, &left);
    // Without a point the one given before is kept, in the part's coordinates: (50, 0) now stands
    // at (50, 70).
    labels.SetDistance(3, nullptr);
    EXPECT_EQ(Read(), " 1.500mm@-50,70 3mm@50,70 ");
  }
  EXPECT_EQ(Read(), "");
  VEXKyCCKLightDisplay late;
  hand.CloseEditor();
  // The display outlives the editor here and has to take a value without one.
  late.SetDistance(1, &left);
}
