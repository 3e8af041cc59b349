#pragma once

#include "VEX3DPolylineGP.h"
#include "VEX3DRep.h"
#include "VEXCurve.h"
#include "VEXKyPrimitiveRep.h"
#include "VEXMathTransformation.h"
#include "VEXSurface.h"

/// A chain of lines: through points, along a curve or along a way over a surface. Drawn for picks only, it can be hit
/// but is not seen. What is null or has fewer than two points leaves it empty.
///
/// With an axis, what lies on a surface is shown in the coordinates of that axis.
class VEXKy3DPolylineRep : public VEXClass<VEXKy3DPolylineRep, VEXKyPrimitiveRep<VEX3DRep, VEX3DPolylineGP>, VEX3DRep> {
public:
  VEXKy3DPolylineRep(const float* coordinates, int n); // one point is enough
  VEXKy3DPolylineRep(const VEXCurve* curve, const VEXCrvLimits& limits, int n, int forPicksOnly)
      : _forPicksOnly(forPicksOnly) {
    Modify(curve, limits, n);
  }
  VEXKy3DPolylineRep(const VEXCurve* curve, int n, int forPicksOnly) : _forPicksOnly(forPicksOnly) { Modify(curve, n); }
  VEXKy3DPolylineRep(const VEXMathPoint* points, int n, int forPicksOnly) : _forPicksOnly(forPicksOnly) {
    Modify(points, n);
  }
  VEXKy3DPolylineRep(const VEXSurface* surface, const VEXSurParam& from, const VEXSurParam& to, const VEXMathAxis* axis,
                     int n, int forPicksOnly)
      : _forPicksOnly(forPicksOnly) {
    Modify(surface, from, to, axis, n);
  }
  VEXKy3DPolylineRep(const VEXSurface* surface, const VEXMathPoint* points, int n, const VEXMathAxis* axis,
                     int perSegment, int forPicksOnly)
      : _forPicksOnly(forPicksOnly) {
    Modify(surface, points, n, axis, perSegment);
  }

  // Null as the first argument changes nothing.
  void Modify(const VEXCurve*, const VEXCrvLimits&, int n);
  void Modify(const VEXCurve*, int n);
  void Modify(const VEXMathPoint*, int n);
  /// Straight from one parameter to the other.
  void Modify(const VEXSurface*, const VEXSurParam& from, const VEXSurParam& to, const VEXMathAxis*, int n);
  /// Through the nearest points of the surface, with so many points from one to the next.
  void Modify(const VEXSurface*, const VEXMathPoint*, int n, const VEXMathAxis*, int perSegment);
  void SetTransformation(const VEXMathTransformation& next) { _transformation = next; } // of all that is built later

  void DrawShading(VEXRender&, int) override;

private:
  void Build(const std::vector<VEXMathPoint>&);
  void Show(const std::vector<VEXMathPoint>&);

  bool _forPicksOnly = false;
  VEXMathTransformation _transformation;
};
