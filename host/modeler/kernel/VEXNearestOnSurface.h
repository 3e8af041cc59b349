#pragma once

#include <Adaptor3d_Surface.hxx>

#include <vector>

#include "VEXMathPoint.h"

/// The point of a surface that is nearest to another, borders included. Samples are kept, so further questions are cheap.
class VEXNearestOnSurface {
public:
  struct Answer {
    double u = 0, v = 0;
    VEXMathPoint point;
    double distance = -1;
  };
  struct Limits {
    double uLow, uHigh, vLow, vHigh;
  };

  explicit VEXNearestOnSurface(const Handle(Adaptor3d_Surface)& surface);
  VEXNearestOnSurface(const Handle(Adaptor3d_Surface)& surface, const Limits&);

  Answer Find(const VEXMathPoint&) const;
  Answer FindFrom(const VEXMathPoint&, double u, double v) const; // the local one next to a start
  std::vector<Answer> FindFeet(const VEXMathPoint&, double tolerance) const; // perpendicular ones, and borders it touches; nearest first
  const Limits& GetLimits() const { return _limits; }

private:
  Answer Descend(const VEXMathPoint&, double u, double v, const Limits& patch) const;
  Answer DescendAcross(const VEXMathPoint&, double u, double v) const;
  std::vector<Answer> LocalAnswers(const VEXMathPoint&, std::size_t most) const;
  bool IsFoot(const VEXMathPoint&, const Answer&, double tolerance) const;

  Handle(Adaptor3d_Surface) _surface;
  Limits _limits;
  std::vector<double> _uBreaks, _vBreaks; // of the smooth patches, ends included
  std::vector<double> _us, _vs;
  std::vector<VEXMathPoint> _samples; // row by row, v fastest
  bool _uClosed = false, _vClosed = false;
};
