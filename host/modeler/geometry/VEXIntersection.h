#pragma once

#include <vector>

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Where a curve meets a curve or a surface, each place once. Curves meet where they come within the tolerance; of a
/// common stretch the ends are given.
class VEXIntersection : public VEXGeoOperator {
public:
  VEXIntersection(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, VEXCurve* other, VEXSurface* surface);
  void SetTolerance(double tolerance) { _tolerance = tolerance, _ran = false; }
  void SetLimits(int curve, const VEXCrvLimits&); // 1 or 2
  int Run() override;

  int GetNumberOfPoints();
  void GetParam(int i, int which, VEXCrvParam&); // point i from 1, on curve 1 or 2
  void GetParam(int i, int which, VEXSurParam&);
  VEXMathPoint GetMathPoint(int i);
  VEXPoint* GetPoint(int i); // a new point

private:
  struct Place {
    VEXMathPoint point;
    double t1, t2, u, v;
  };
  void Need() {
    if (!_ran)
      Run();
  }
  const Place& At(int i);
  void MeetCurve();
  void MeetSurface();
  void Add(const Place&);

  VEXGeoFactory* _factory;
  VEXCurve_var _curves[2];
  VEXSurface_var _surface;
  VEXCrvLimits _limits[2];
  double _tolerance;
  std::vector<Place> _places;
  bool _ran = false;
};

VEXIntersection* VEXCreateIntersection(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, VEXCurve*,
                                       VEXSkillValue = 0);
VEXIntersection* VEXCreateIntersection(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, VEXSurface*,
                                       VEXSkillValue = 0);
VEXIntersection* CreateIntersection(VEXGeoFactory*, VEXCurve*, VEXSurface*, VEXSkillValue = 0);
