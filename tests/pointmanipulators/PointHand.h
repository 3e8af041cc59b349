#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXWitness.h"

/// Tilted, turned and moved.
inline VEXMathTransformation ShownTurned() {
  return VEXMathTransformation(VEXMathVector(100, 20, 5)) *
         VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathDirection(1, 0, 0)), 30) *
         VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathDirection(0, 0, 1)), 90);
}
inline const VEXMathTransformation placements[] = {VEXMathTransformation(), ShownTurned()};

/// A part, shown as it is placed, with the compass on it: a pixel is 1 mm.
struct PointHand {
  explicit PointHand(const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    hand.Editor()->Get3DCompass()->SetPosition(placement * VEXMathOIJK);
  }
  /// What the owner has heard since the last call, without the senders.
  std::vector<std::string> Heard() {
    std::vector<std::string> classes;
    for (const std::string& line : ear.Heard())
      if (const std::string told = line.substr(line.rfind(' ') + 1); told.starts_with("VEXKy"))
        classes.push_back(told);
    return classes;
  }
  VEXDriver hand;
  VEXWitness ear;
  VEXKyGlobalUserSettings& settings = *VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
};

inline const std::string begins = "VEXKyBeginPointTranslatorModification", moves = "VEXKyPointTranslatorModification",
                         ends = "VEXKyEndPointTranslatorModification", clicked = "VEXKySelectPointTranslator";

inline void ExpectAt(const VEXMathPoint& point, const VEXMathPoint& expected, double tolerance = 0.01) {
  EXPECT_LT(point.DistanceTo(expected), tolerance) << point.x << ' ' << point.y << ' ' << point.z;
}
