#pragma once

#include "VEXEdge.h"

/// How two curves meet, without the host's checker: curve A, on the far side, against curve B. What it is given stays
/// the caller's and is used by every run.
class VEXKyCrvCrvOper {
public:
  /// The point is where both meet, on the near side. Orientations are 1 or -1 and multiply the tangents.
  VEXKyCrvCrvOper(VEXGeoFactory*, VEXPointOnCurve* onA, VEXMathPoint* point, VEXPointOnCurve* onB, short orientationA,
                  short orientationB, VEXVertex* vertexA, VEXVertex* vertexB, VEXEdge* edgeA, VEXEdge* edgeB);
  VEXKyCrvCrvOper(const VEXKyCrvCrvOper&) = delete;
  VEXKyCrvCrvOper& operator=(const VEXKyCrvCrvOper&) = delete;

  void SetOperParams(VEXGeoFactory*, VEXPointOnCurve* onA, VEXMathPoint* point, VEXPointOnCurve* onB,
                     short orientationA, short orientationB, VEXVertex* vertexA, VEXVertex* vertexB, VEXEdge* edgeA,
                     VEXEdge* edgeB);

  int Run(); // 1 measured
  double GetDistance() const { return _distance; }
  double GetAngle() const { return _angle; }         // degrees
  double GetCurvature() const { return _curvature; } // deviation in percent, up to 200
  double GetOverlap() const { return _overlap; }     // 1: an end lies beside the other curve, -1: none does
  VEXMathPoint* GetPoint() const { return _point; }
  VEXMathVector* GetNormalVector() { return &_normal; } // the main one, of curve B if it bends

private:
  struct Side {
    VEXPointOnCurve* point;
    short orientation;
    VEXVertex* vertex;
    VEXEdge* edge;
  };
  bool Overlaps(const Side& end, const Side& other) const;

  VEXGeoFactory* _factory = nullptr;
  Side _a{}, _b{};
  VEXMathPoint* _point = nullptr;
  double _distance = 100000, _angle = 90, _curvature = 200, _overlap = -1;
  VEXMathVector _normal;
};
