#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// One arc from a place on a curve to a place on another. It leaves each towards the nearer end of the curve, unless it
/// is turned round. Every run rewrites the same curve, since an edge may stand on it already.
class VEXBlendCurve : public VEXGeoOperator {
public:
  VEXBlendCurve(VEXGeoFactory*, VEXCurve*, const VEXCrvParam&, VEXCurve*, const VEXCrvParam&);
  // Ends 1 and 2.
  void SetOrientations(int first, int second, int = 1); // -1 turns that end round
  void SetWay(int end, int way);                        // the same by how the curve runs: 1 that way, -1 against it
  void SetContinuity(int end, int level) { At(end).level = level; } // 0 point, 1 tangent, 2 curvature
  void SetTension(int end, double tension) { At(end).tension = tension; }
  void Invert(int end) { At(end).sense = -At(end).sense; }
  void SetEndDirections(const VEXMathVector&, const VEXMathVector&) {} // the curves tell them
  void SetSupport(int end, VEXCurve*, const VEXCrvParam&);
  void SetSoftwareConfiguration(VEXSoftwareConfiguration*) {}
  int Run() override;
  VEXCurve* GetNextResult(VEXCurve* after = nullptr) const { return after ? nullptr : _result; }

private:
  struct End {
    VEXCurve_var curve;
    double at;
    int orientation = 1, sense = 1, level = 2;
    double tension = 1;
  };
  End& At(int end);

  VEXGeoFactory* _factory;
  End _ends[2];
  VEXNurbsCurve_var _result;
};

VEXBlendCurve* VEXPGMCreateBlendCurve(VEXGeoFactory*, VEXCurve*, const VEXCrvParam&, VEXCurve*, const VEXCrvParam&,
                                      VEXSkillValue = 0);
