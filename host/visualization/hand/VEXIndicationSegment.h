#pragma once

#include "VEXClass.h"
#include "VEXMathLine.h"

/// What lies under the pointer: from the near end of the view to the far one, in the scene.
class VEXIndicationSegment : public VEXClass<VEXIndicationSegment, VEXBaseUnknown> {
public:
  explicit VEXIndicationSegment(const VEXMathLine& line) : _line(line) {}
  VEXMathPoint GetFirstPoint() const { return _line.EvalPoint(0); } // near
  VEXMathPoint GetSecondPoint() const { return _line.EvalPoint(1); }
  const VEXMathLine& GetLine() const { return _line; }

private:
  VEXMathLine _line;
};
using VEXIndicationSegment_var = VEXVar<VEXIndicationSegment>;
