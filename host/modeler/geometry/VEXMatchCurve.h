#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

struct VEXSpline;

/// Moves one end of a NURBS curve onto a point or onto another curve, in place. Each run starts from the curve as it
/// was at creation and asks the target anew.
class VEXMatchCurve : public VEXGeoOperator {
public:
  VEXMatchCurve(VEXPointOnCurve* end, VEXNurbsCurve*, VEXPoint* target);
  VEXMatchCurve(VEXPointOnCurve* end, VEXNurbsCurve*, VEXCurve* target, const VEXCrvParam& anchor);
  ~VEXMatchCurve() override;

  void SetAnchor(const VEXCrvParam& anchor) { _anchor = anchor; } // on the target curve
  // 1 point, 2 tangent, 3 curvature. A bare point has no more than itself to give.
  void SetMatchedContinuity(int level) { _matched = level; }
  void SetFixedContinuity(int level) { _fixed = level; }       // what the other end keeps of its own
  void SetTension(double tension) { _tension = tension; }      // 0.1 to 10; at 1 the tangent keeps its length
  void SetDirection(int direction) { _direction = direction; } // 1: the curve runs as the target does, -1: against it
  int GetDirection() const { return _direction; }
  int Run() override;

private:
  VEXMatchCurve(VEXPointOnCurve* end, VEXNurbsCurve*);
  std::vector<VEXMathVector> GetOwn() const;
  std::vector<VEXMathVector> GetWanted() const;

  VEXNurbsCurve_var _curve;
  VEXPoint_var _point; // one of these two
  VEXCurve_var _target;
  VEXCrvParam _anchor;
  std::unique_ptr<const VEXSpline> _source;
  bool _atEnd = false, _isWhole = true;
  int _matched = 1, _fixed = 1, _direction = 1;
  double _tension = 1;
};

VEXMatchCurve* VEXPGMCreateMatchCurve(VEXGeoFactory*, VEXPointOnCurve* end, VEXNurbsCurve*, VEXPoint* target,
                                      VEXSkillValue);
VEXMatchCurve* VEXPGMCreateMatchCurve(VEXGeoFactory*, VEXPointOnCurve* end, VEXNurbsCurve*, VEXCurve* target,
                                      const VEXCrvParam& anchor, VEXSkillValue);
