#pragma once

#include "VEX3DCustomRep.h"
#include "VEXBody.h"

/// Marks where the arcs of a wire, or of a curve within limits, begin and end. It is never hit, and keeps the colour
/// that it was given.
class VEXKy3DWireArcLimitsRep : public VEX3DCustomRep {
public:
  explicit VEXKy3DWireArcLimitsRep(VEXWire&);
  VEXKy3DWireArcLimitsRep(VEXCurve*, const VEXCrvLimits*); // null limits: those of the curve; null curve: nothing yet
  VEXKy3DWireArcLimitsRep(const VEXKy3DWireArcLimitsRep&) = delete;

  void Modify(VEXWire&);
  void Modify(VEXCurve*, const VEXCrvLimits*);

private:
  VEXKy3DWireArcLimitsRep();
  void Show(const std::vector<VEXMathPoint>&);
};
