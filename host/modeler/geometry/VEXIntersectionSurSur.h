#pragma once

#include <vector>

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// The curves in which a plane cuts a surface. The plane may be moved, or replaced, and the operator run again, which
/// is fast enough for a hand that drags it. A surface that lies in the plane has none.
class VEXIntersectionSurSur : public VEXGeoOperator {
public:
  VEXIntersectionSurSur(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXPlane*, VEXSurface*);
  void SetPlane(VEXPlane*);
  void SetLimits(VEXSurface*, const VEXSurLimits&); // of either; those of the plane count against another plane
  int Run() override;

  int GetNumberOfCurves();
  VEXPCurve* GetCurve(int i, VEXSurface* on); // from 1, on either surface; a new one

private:
  struct Side {
    VEXSurface_var surface;
    VEXSurLimits limits;
  };
  struct Line { // of two planes, from end to end
    VEXMathPoint from, to;
  };
  static Side MakeSide(VEXSurface*);
  void Need() {
    if (!_ran)
      Run();
  }
  void MeetPlane(const VEXMathPlane&);
  VEXKernelRef PutIntoPlane(std::size_t curve) const;

  VEXGeoFactory* _factory;
  Side _plane, _other;
  std::vector<VEXKernelRef> _curves; // in the parameters of the other surface
  std::vector<Line> _lines;
  bool _ran = false;
};

VEXIntersectionSurSur* VEXCreateIntersectionPlnSur(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXPlane*, VEXSurface*,
                                                   VEXSkillValue = 0);
