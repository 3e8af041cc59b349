#pragma once

#include <Adaptor3d_Curve.hxx>

#include <vector>

#include "VEXMathPoint.h"

/// The point of a curve that is nearest to another. Samples are kept, so further questions are cheap.
class VEXNearestOnCurve {
public:
  struct Answer {
    double parameter = 0;
    VEXMathPoint point;
    double distance = -1;
  };

  explicit VEXNearestOnCurve(const Handle(Adaptor3d_Curve)& curve);
  VEXNearestOnCurve(const Handle(Adaptor3d_Curve)& curve, double low, double high);

  Answer Find(const VEXMathPoint&) const;                 // of the whole part, ends included
  Answer FindFrom(const VEXMathPoint&, double start) const; // the local one next to a start
  std::vector<Answer> FindFeet(const VEXMathPoint&, double tolerance) const; // perpendicular ones, and ends it touches; nearest first

private:
  struct Piece {
    double low, high;
  };
  Answer Descend(const VEXMathPoint&, double start, const Piece&) const;
  std::vector<Answer> LocalAnswers(const VEXMathPoint&, std::size_t most) const;
  bool IsFoot(const VEXMathPoint&, const Answer&, double tolerance) const;

  Handle(Adaptor3d_Curve) _curve;
  double _low, _high;
  bool _closed = false;
  std::vector<Piece> _pieces; // smooth ones
  std::vector<double> _parameters;
  std::vector<VEXMathPoint> _samples;
  std::vector<int> _pieceOf;
};
