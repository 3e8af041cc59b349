#pragma once

#include "PointHand.h"
#include "VEXKyTangencyManagement.h"

/// A tangency at the origin, seen from above: its ruler and the radius of its arc are 160 mm long.
struct TangencyHand : PointHand {
  explicit TangencyHand(int style, const VEXMathTransformation& placement = {}, int modes = 0, double angle = 30)
      : PointHand(placement) {
    hand.Look(placement * -VEXMathK, placement * VEXMathJ);
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    const VEXUnicodeString names[] = {"Free", "Tangent", "Normal"};
    VEXListValVEXUnicodeString list;
    for (int i = 0; i < modes; ++i)
      list.Append(names[i]);
    tangency = new VEXKyTangencyManagement(&ear, "Tangency", style, {0, 0, 0}, VEXMathK, VEXMathI, angle, 0.5, 0, 0,
                                           &list, &list, &list, &list, 40, 246);
  }
  static VEXMathPoint OnArc(double degrees, double radius = 160) {
    return {radius * std::cos(degrees * VEXDegreeToRadian), radius * std::sin(degrees * VEXDegreeToRadian), 0};
  }
  static VEXMathPoint OnText(double degrees) { return OnArc(degrees, 174); } // all that is left of a closed arc
  static VEXMathPoint OnCursor(double tension) { return {160 * tension, -14, 0}; }
  void Attenuate() { // by half
    settings.SetAttenuateCoefficient(0.5f, 1);
    settings.SetAttenuateSpeed(2, 1);
  }
  /// "VEXKyAngleBeginManipNotif" as "AngleBeginManip".
  std::vector<std::string> Told() {
    std::vector<std::string> told = Heard();
    for (std::string& each : told)
      each = each.substr(5, each.size() - 10);
    return told;
  }
  VEXKyTangencyManagement* tangency;
};
