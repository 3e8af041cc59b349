/*
 * Each call makes a new line primitive and a bound centred on the start, sized by the lengths
 * given.
 */
#include "VEXKy3DLineRep.h"

void VEXKy3DLineRep::BuildLine(const VEXMathPoint& start, const VEXMathDirection& direction, float length) {
  Hold(new VEXKy3DLineGP(start, direction, length));
  SetBoundingElement({VEXMathPointf(start), 0, length});
}

void VEXKy3DLineRep::BuildLine(const VEXMathPoint& start, const VEXMathDirection& direction, float length,
                               const VEXMathDirection& barDirection, float barLength) {
  Hold(new VEXKy3DLineGP(start, direction, length, barDirection, barLength));
  // A length of 10 with a bar of 3 gives 13 here.
  SetBoundingElement({VEXMathPointf(start), 0, length + barLength});
}
