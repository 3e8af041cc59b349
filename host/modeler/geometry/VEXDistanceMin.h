/*
 * Declares operators that find the nearest places between a point and a curve, a point and a
 * surface, or two curves. A point operator can be given a new point, limits and a start through
 * its setters, and it keeps its answer as parameter, point and distance together. The operator for
 * two curves has no setters: curves and limits come with the constructor. The free functions at
 * the end pick the operator by the types of their arguments.
 */
#pragma once

#include <optional>

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"
#include "VEXWhere.h"

// Smallest distances: ends and borders included, so every point has an answer. Made to be kept and run again at every
// mouse move. A result asked for before any run runs the operator.

class VEXDistanceMinPtCrv : public VEXGeoOperator {
public:
  VEXDistanceMinPtCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXCurve*);
  void SetPoint(const VEXWhere&);
  void SetPoint(const VEXWhere&, const VEXCrvParam& start); // searches from there
  void SetLimits(const VEXCrvLimits&);
  int Run() override;

  double GetDistance();
  VEXCrvParam GetParam();
  VEXMathPoint GetMathPoint();
  VEXPointOnCurve* GetPointOnCurve(); // a new point

private:
  void Need() {
    // Only an empty _found leads to a run, so an answer once kept serves further requests without
    // a new search.
    if (!_found)
      Run();
  }
  VEXGeoFactory* _factory;
  VEXMathPoint _point;
  VEXCurve_var _curve;
  std::optional<VEXCrvLimits> _limits;
  // Empty means that no start is set, which a plain number could not tell from a start at 0.
  std::optional<double> _start;
  struct Found {
    VEXCrvParam param;
    VEXMathPoint point;
    double distance;
  };
  std::optional<Found> _found;
};

class VEXDistanceMinPtSur : public VEXGeoOperator {
public:
  VEXDistanceMinPtSur(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXSurface*);
  void SetPoint(const VEXWhere&);
  void SetPoint(const VEXWhere&, const VEXSurParam& start);
  void SetLimits(const VEXSurLimits&);
  int Run() override;

  double GetDistance();
  VEXSurParam GetParam();
  VEXMathPoint GetMathPoint();
  VEXPointOnSurface* GetPointOnSurface(); // a new point

private:
  void Need() {
    if (!_found)
      Run();
  }
  VEXGeoFactory* _factory;
  VEXMathPoint _point;
  VEXSurface_var _surface;
  std::optional<VEXSurLimits> _limits;
  std::optional<VEXSurParam> _start;
  struct Found {
    VEXSurParam param;
    VEXMathPoint point;
    double distance;
  };
  std::optional<Found> _found;
};

class VEXDistanceMinCrvCrv : public VEXGeoOperator {
public:
  VEXDistanceMinCrvCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, const VEXCrvLimits*, VEXCurve*,
                       const VEXCrvLimits*);
  int Run() override;
  double GetDistance();
  VEXCrvParam GetParam(int curve); // 1 or 2
  VEXMathPoint GetMathPoint(int curve);

private:
  void Need() {
    // A distance of 0 is a proper answer, that of curves that touch, so only a negative one stands
    // for no answer yet.
    if (_distance < 0)
      Run();
  }
  VEXCurve_var _curves[2];
  VEXCrvLimits _limits[2];
  VEXCrvParam _params[2];
  VEXMathPoint _points[2];
  double _distance = -1;
};

VEXDistanceMinPtCrv* VEXCreateDistanceMin(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXCurve*,
                                          VEXSkillValue = 0);
VEXDistanceMinPtCrv* VEXCreateDistanceMin(VEXGeoFactory*, const VEXWhere&, VEXCurve*, VEXSkillValue = 0);
// The unnamed int comes before the skill here: a fifth argument is the int, while in the overload
// for a curve it is the skill.
VEXDistanceMinPtSur* VEXCreateDistanceMin(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXSurface*,
                                          int = 1, VEXSkillValue = 0);
VEXDistanceMinPtSur* VEXCreateDistanceMin(VEXGeoFactory*, const VEXWhere&, VEXSurface*, int = 1, VEXSkillValue = 0);
VEXDistanceMinCrvCrv* VEXCreateDistanceMin(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, VEXCurve*,
                                           VEXSkillValue = 0);
VEXDistanceMinCrvCrv* VEXCreateDistanceMin(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, const VEXCrvLimits&,
                                           VEXCurve*, const VEXCrvLimits&, VEXSkillValue = 0);
VEXDistanceMinPtSur* VEXCreateDistanceMinLim(VEXGeoFactory*, VEXSoftwareConfiguration*, const VEXWhere&, VEXSurface*,
                                             const VEXSurLimits&, int = 1, VEXSkillValue = 0);

/// The same under its other names.
template <class... A> auto CreateDistanceMin(A&&... arguments) {
  // The overload is chosen here, after forwarding. A literal 0 meant as a null pointer arrives as
  // an int and no longer converts; nullptr still does.
  return VEXCreateDistanceMin(std::forward<A>(arguments)...);
}
template <class... A> auto VEXPGMCreateDistanceMin(A&&... arguments) {
  return VEXCreateDistanceMin(std::forward<A>(arguments)...);
}
