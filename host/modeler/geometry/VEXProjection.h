#pragma once

#include <optional>
#include <vector>

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"
#include "VEXWhere.h"

/// Lays a point or a curve onto a curve or a surface: along a direction, else perpendicularly. Where there is no foot
/// there is no solution; an end or a border counts when it is touched. Solutions count from 1, the nearest first; onto
/// a curve there is only that one.
class VEXProjection : public VEXGeoOperator {
public:
  VEXProjection(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXCurve* onto, const VEXMathDirection*);
  VEXProjection(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXSurface* onto, const VEXMathDirection*);
  VEXProjection(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, VEXSurface* onto, const VEXMathDirection*);

  void SetPoint(const VEXWhere&);
  void SetLimits(const VEXCrvLimits&); // of the curve
  void SetLimits(const VEXSurLimits&);
  /// 1: all hits of a point along the direction, not the nearest; all feet of a curve, not those beside its first.
  void SetMode(int mode) { _mode = mode, _ran = false; }
  int Run() override;

  int GetNumberOfSolutions();
  double GetDistance(int i = 1);
  void GetParam(int i, VEXCrvParam&);
  void GetParam(int i, VEXSurParam&);
  VEXPointOnCurve* GetPointOnCurve(int i = 1); // new ones
  VEXPointOnSurface* GetPointOnSurface(int i = 1);
  VEXPCurve* GetCurve(int i = 1);

private:
  struct Solution {
    double distance;
    double t, u, v;       // of a point
    VEXKernelRef curveOn; // of a curve
  };
  const Solution& At(int i);
  void OntoCurve();
  void OntoSurface();
  void CurveOntoSurface();

  VEXGeoFactory* _factory;
  VEXMathPoint _point;
  VEXCurve_var _curve;
  VEXSurface_var _surface;
  std::optional<VEXMathDirection> _along;
  std::optional<VEXCrvLimits> _curveLimits;
  std::optional<VEXSurLimits> _surfaceLimits;
  int _mode = 0;
  bool _ofCurve = false, _ran = false;
  std::vector<Solution> _solutions;
};

VEXProjection* VEXCreateProjection(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXCurve*,
                                   const VEXMathDirection* = nullptr, VEXSkillValue = 0);
VEXProjection* VEXCreateProjection(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXSurface*,
                                   const VEXMathDirection* = nullptr, VEXSkillValue = 0);
VEXProjection* VEXCreateProjection(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXCurve*,
                                   const VEXCrvLimits&, VEXSkillValue = 0);
VEXProjection* VEXCreateProjection(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, const VEXCrvLimits&,
                                   VEXSurface*, const VEXSurLimits&, const VEXMathDirection* = nullptr,
                                   VEXSkillValue = 0);
