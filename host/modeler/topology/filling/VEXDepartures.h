#pragma once

#include <optional>

#include "VEXBody.h"

/// How something leaves a surface across an edge on it, at a place of the edge.
struct VEXDeparture {
  VEXMathPoint from;
  VEXMathVector away, normal; // unit vectors
  double curvature;           // of the surface that way, towards the normal
};

/// The departures along an edge: away from the face when that lies on one side only.
class VEXDepartures {
public:
  /// Without a support: from the surface that the curve of the edge lies on.
  VEXDepartures(const VEXEdge*, const VEXBody* support);
  bool HasFaceOnOneSide() const { return _oneSide; }
  void Turn() { _sign = -_sign; }
  VEXDeparture At(double t, double turn = 0) const; // turned from the right angle, about the normal
  /// Where another border of the face runs on beyond an end of the edge.
  std::optional<VEXMathVector> FindSide(double t) const;
  VEXPCurve* GetCurveOnSurface() const; // null when the edge only lies near it

private:
  struct Frame {
    VEXMathPoint point;
    VEXSurParam at = {};
    VEXMathVector along = {}, du = {}, dv = {}, normal = {};
    double GetWidth() const { return normal.Norm() / std::max({du * du, dv * dv, 1e-300}); } // by its length
    bool HasPlane() const { return GetWidth() > 1e-7 && along.Norm() > 1e-12; }
  };
  Frame GetFrame(double t) const;
  void LookAtCorners();
  void TakePlaneFromBeside(double t, Frame&) const;

  const VEXEdge* _edge;
  const VEXFace* _face = nullptr;
  VEXSurface* _surface;
  double _sign = 1;
  bool _oneSide = false;
  bool _isDrawnTogether[2] = {}; // the side at an end of the edge, nearly to a point
};
