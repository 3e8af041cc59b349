#pragma once

#include "VEXKyCheckSettings.h"
#include "VEXKyPairOfVertices.h"

struct VEXKyMeetingEnds;

/// Everything about how two curves meet at their ends. Both points must lie on edge curves.
class VEXKyVertexOper : public VEXKyCheckSettings<VEXSoftwareConfiguration_var> {
public:
  explicit VEXKyVertexOper(VEXKyPairOfVertices*);
  VEXKyVertexOper(const VEXKyVertexOper&) = delete;
  VEXKyVertexOper& operator=(const VEXKyVertexOper&) = delete;
  virtual ~VEXKyVertexOper() = default;

  VEXKyPairOfVertices* GetPairOfVertices() const { return _pair; }

  int Run(); // 1 measured
  double GetDistance() const { return _found.distance; }
  double GetCurvature() const { return _found.curvature; } // deviation, from 0 to 2
  double GetOverlap() const { return _found.overlap; }     // 1: both curves leave to the same side
  // In degrees
  double GetAngle() const { return _found.angle; }
  double GetOsulatorPlaneAngle() const { return _found.osculating; }
  double GetRectifyingPlaneAngle() const { return _found.rectifying; }
  double GetCurveCombAngle() const { return _found.comb; } // between the curvatures
  VEXMathPoint GetPoint() const { return _point; }         // of the first side
  HRESULT GetNormalVector(VEXMathVector& normal) const {
    normal = _normal;
    return S_OK;
  }
  HRESULT GetSingularityStatus(unsigned char& status) const { // 1 once a curve stood still where it meets the other
    status = _isSingular;
    return S_OK;
  }

private:
  struct Found {
    double distance = 0, angle = 0, curvature = 0, osculating = 0, overlap = 0, rectifying = 0, comb = 0;
  };
  bool Measure(const VEXKyMeetingEnds&);

  VEXGeoFactory* _factory;
  VEXKyPairOfVertices* _pair;
  Found _found;
  VEXMathPoint _point;
  VEXMathVector _normal;
  bool _isSingular = false;
};
using VEXListPtrVEXKyVertexOper = VEXListPtr<VEXKyVertexOper>;
