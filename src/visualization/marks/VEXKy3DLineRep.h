/*
 * Represents a line whose size on the screen does not change with the view. The constructors and
 * Modify all go through BuildLine, which replaces the held primitive and its bounds together, so
 * the two stay in step.
 */
#pragma once

#include "VEX3DRep.h"
#include "VEXKy3DLineGP.h"
#include "VEXKyPrimitiveRep.h"

/// A line of constant length on the screen, or the bar across its end. Lengths are in millimetres.
class VEXKy3DLineRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKy3DLineGP> {
public:
  VEXKy3DLineRep(const VEXMathPoint& start, const VEXMathDirection& direction, float length) {
    BuildLine(start, direction, length);
  }
  VEXKy3DLineRep(const VEXMathPoint& start, const VEXMathDirection& direction, float length,
                 const VEXMathDirection& barDirection, float barLength) {
    BuildLine(start, direction, length, barDirection, barLength);
  }
  // Takes the form without a bar, so a representation built with one shows a plain line
  // afterwards.
  void Modify(const VEXMathPoint& start, const VEXMathDirection& direction, float length) {
    BuildLine(start, direction, length);
  }

protected:
  void BuildLine(const VEXMathPoint& start, const VEXMathDirection& direction, float length);
  void BuildLine(const VEXMathPoint& start, const VEXMathDirection& direction, float length,
                 const VEXMathDirection& barDirection, float barLength);
};
