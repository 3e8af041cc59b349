#pragma once

#include <Adaptor3d_Curve.hxx>

#include <vector>

/// The parameters that part a stretch of a curve into smooth arcs, rising; both ends of the stretch included.
std::vector<double> VEXSmoothBounds(const Adaptor3d_Curve&, double low, double high, GeomAbs_Shape = GeomAbs_CN);

/// In how many parts an arc is looked at, so that it cannot leave a straight line between them unseen.
template <class Curve> int VEXPartsOfArc(const Curve& curve) {
  switch (curve.GetType()) {
  case GeomAbs_BezierCurve:
  case GeomAbs_BSplineCurve:
    return curve.Degree();
  case GeomAbs_OffsetCurve:
  case GeomAbs_OtherCurve:
    return 6;
  default:
    return 1;
  }
}

/// The bounds of arcs, and what parts each of them evenly.
std::vector<double> VEXDivideArcs(const std::vector<double>& bounds, int parts);
