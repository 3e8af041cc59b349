#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Polynomial curves in place of others, one for each: of as many arcs as asked, cut at given parameters, or of as many
/// as a tolerance needs. A curve on a surface stays on it. They are as smooth as their sources, up to the second
/// derivative.
class VEXSegmentation : public VEXGeoOperator {
public:
  VEXSegmentation(VEXGeoFactory*, const VEXListPtrVEXCurve&, int arcs, double tolerance, std::vector<double> cuts = {});
  int Run() override; // how many failed
  int GetNumberOfCurves() const { return static_cast<int>(_sources.size()); }
  VEXCurve** GetCurves(); // a new array in the order of the sources, null where one failed; the curves are new, too
  double GetDeviation(const int& index); // from 0

private:
  struct Result {
    VEXCurve_var curve;
    double deviation = 0;
  };
  Result Segment(const VEXCurve*) const;
  void Need();

  VEXGeoFactory* _factory;
  std::vector<VEXCurve_var> _sources;
  int _arcs; // 0: as many as the tolerance needs
  double _tolerance;
  std::vector<double> _cuts;
  std::vector<Result> _results;
};

VEXSegmentation* CreateSegmentation(VEXGeoFactory*, VEXCurve*, int arcs, VEXSkillValue);
VEXSegmentation* CreateSegmentation(VEXGeoFactory*, VEXCurve*, const double& tolerance, VEXSkillValue);
VEXSegmentation* CreateSegmentation(VEXGeoFactory*, const VEXListPtrVEXCurve&, int arcs, VEXSkillValue);
VEXSegmentation* CreateSegmentation(VEXGeoFactory*, const VEXListPtrVEXCurve&, const double& tolerance, VEXSkillValue);
// Cut at n parameters at least; those beyond the curve are left out.
VEXSegmentation* CreateSegmentation(VEXGeoFactory*, VEXCurve*, int arcs, const int& n, const VEXCrvParam*,
                                    VEXSkillValue);
VEXSegmentation* CreateSegmentation(VEXGeoFactory*, VEXCurve*, const double& tolerance, const int& n,
                                    const VEXCrvParam*, VEXSkillValue);
