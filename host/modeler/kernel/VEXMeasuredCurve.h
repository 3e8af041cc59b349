#pragma once

#include <Adaptor3d_Curve.hxx>

#include <vector>

/// A curve whose arcs were measured once, so that places at a length are soon found.
class VEXMeasuredCurve {
public:
  explicit VEXMeasuredCurve(const Handle(Adaptor3d_Curve) &);

  double GetLength() const { return _lengths.back(); }
  double GetLengthTo(double parameter) const; // from its start
  double GetParam(double length) const;       // at a length from its start; beyond its ends these

private:
  Handle(Adaptor3d_Curve) _curve;
  std::vector<double> _bounds, _lengths; // of the arcs, and from the start to each bound
};
