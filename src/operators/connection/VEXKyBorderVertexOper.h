#pragma once

#include "VEXEdge.h"
#include "VEXFace.h"

/// How an edge meets a face, at the end that lies nearer to its surface.
class VEXKyBorderVertexOper {
public:
  VEXKyBorderVertexOper(VEXFace* face, VEXEdge* edge) : _face(face), _edge(edge) {}
  VEXKyBorderVertexOper(const VEXKyBorderVertexOper&) = delete;
  VEXKyBorderVertexOper& operator=(const VEXKyBorderVertexOper&) = delete;
  virtual ~VEXKyBorderVertexOper() = default;

  HRESULT SetTypeOfEvaluation(int type); // 1 to 4, else E_FAIL
  HRESULT SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) {
    _configuration = configuration;
    return S_OK;
  }
  void GetPairOfSurfaceCrv(VEXFace*& face, VEXEdge*& edge) const; // both or none

  int Run(); // 1 measured
  int GetExecStatus() const { return _status; }
  double GetDistance() const { return _found.distance; }
  double GetAngle() const { return _found.angle; }                // to the tangent plane, in degrees
  double GetCurvature() const { return _found.curvature; }        // deviation, from 0 to 2
  unsigned char GetConvexity() const { return _found.convexity; } // 1: both bend to the same side
  VEXMathPoint GetPoint() const { return _found.point; }
  HRESULT GetTangentVector(VEXMathVector& tangent) const { // of the edge
    tangent = _found.tangent;
    return S_OK;
  }

private:
  struct Found {
    double distance = 0, angle = 0, curvature = 0;
    unsigned char convexity = 0;
    VEXMathPoint point;
    VEXMathVector tangent;
  };
  bool Measure(VEXGeoFactory*);

  VEXFace* _face;
  VEXEdge* _edge;
  VEXSoftwareConfiguration_var _configuration;
  int _evaluation = 7, _status = 0;
  Found _found;
};
using VEXListPtrVEXKyBorderVertexOper = VEXListPtr<VEXKyBorderVertexOper>;
