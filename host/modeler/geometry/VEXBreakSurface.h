#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Parts a surface along curves on it that make one cut. The cut runs on straight to the borders and becomes a border
/// of two new surfaces: side 1 has the lower parameters, side 2 the higher ones. Or it cuts out the part between four
/// curves, which is side 1 alone.
class VEXBreakSurface : public VEXGeoOperator {
public:
  VEXBreakSurface(VEXGeoFactory*, const VEXListPtrVEXPCurve&);
  void SetExtraDegree(const int* degrees) { _extraDegree = *degrees; } // by which a side may rise
  void SetClosed(int closed) { _isClosed = closed != 0; }              // the curves go around a part
  void SetMode(int) {}                                                 // sides are always NURBS surfaces
  void SetDefaults() {}                                                // that keep to the factory's resolution
  void SetTolerance(double tolerance) { _tolerance = tolerance; }      // of sides that cannot be made as exactly
  void SetTangencyRelaxation(double, double) {} // the other borders stay on the old ones, tangents included
  int Run() override;
  VEXSurface* GetSurface(int side); // null when nothing lies there
  double GetDeviation() const { return _deviation; }

private:
  VEXGeoFactory* _factory;
  std::vector<VEXPCurve_var> _cut;
  VEXSurface_var _sides[2];
  int _extraDegree = 0;
  bool _isClosed = false;
  double _tolerance = 0, _deviation = 0;
  bool _ran = false;
};

VEXBreakSurface* CreateBreakSurface(VEXGeoFactory*, VEXListPtrVEXPCurve&, VEXSkillValue = 0);
