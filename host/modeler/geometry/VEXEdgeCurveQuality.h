#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// How far two curves that count as one lie apart between two points.
class VEXEdgeCurveQuality : public VEXHDKVirtual {
public:
  VEXEdgeCurveQuality(VEXGeoFactory*, VEXEdgeCurve* together, VEXPoint* start, VEXPoint* end, VEXCurve*, VEXCurve*);
  void SetReconvergeMaxGap() {} // the greatest gap is always searched between the samples too
  double ComputeMaxGap(VEXCrvParam* where = nullptr, int = 0) const; // on the edge curve

private:
  double GapAt(double parameter) const;

  VEXVar<VEXEdgeCurve> _together;
  VEXCurve_var _curves[2];
  double _start, _end;
};
