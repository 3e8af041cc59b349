/*
 * Adds a pair of integers to a tangency for its owner to store and read back; the pair has no
 * influence on the handles, the menus or the notifications.
 */
#pragma once

#include "VEXKyTangencyManagement.h"

/// A tangency that carries two numbers of its owner.
class VEXKyTangencyManip : public VEXKyTangencyManagement {
public:
  // Adding style bits gives an int, so a combination must be cast back to the enum here.
  VEXKyTangencyManip(VEXCommand* father, const VEXString& name, VEXKyTgMgtStyle style, const VEXMathPoint& point,
                     const VEXMathDirection& rotDir, const VEXMathDirection& startDir, double angle, double tension,
                     int angleMode, int tensionMode, const VEXListValVEXUnicodeString* angleModeTitles,
                     const VEXListValVEXUnicodeString* tensionModeTitles,
                     const VEXListValVEXUnicodeString* angleModeTexts,
                     const VEXListValVEXUnicodeString* tensionModeTexts, float size, int color)
      : VEXKyTangencyManagement(father, name, style, point, rotDir, startDir, angle, tension, angleMode, tensionMode,
                                angleModeTitles, tensionModeTitles, angleModeTexts, tensionModeTexts, size, color) {}
  // Writes two ints, so the caller's array must have room for both.
  void GetIdPosition(int* pair) const { std::copy(_IdPosition, _IdPosition + 2, pair); }
  void SetIdPosition(const int* pair) { std::copy(pair, pair + 2, _IdPosition); }

private:
  // Both are 0 until SetIdPosition copies others in.
  int _IdPosition[2] = {};
};
