#pragma once

#include <Adaptor3d_Curve.hxx>

#include <vector>

#include "VEXMathPoint.h"

/// A short piece of a curve: a chord, and how far the curve may stray from it and turn.
struct VEXCurvePiece {
  double low, high;
  VEXMathPoint start, end;
  double stray, turn;
};

/// The point of a curve that is nearest to another. Samples are kept, so further questions are cheap.
class VEXNearestOnCurve {
public:
  struct Answer {
    double parameter = 0;
    VEXMathPoint point;
    double distance = -1;
  };

  struct Range {
    double low, high;
  };

  explicit VEXNearestOnCurve(const Handle(Adaptor3d_Curve) & curve);

  // Within the whole curve, or within a part of it; ends included.
  Answer Find(const VEXMathPoint&, const Range* within = nullptr) const;
  Answer FindFrom(const VEXMathPoint&, double start,
                  const Range* within = nullptr) const; // the local one next to a start
  /// Perpendicular ones, and ends that the point touches; nearest first.
  std::vector<Answer> FindFeet(const VEXMathPoint&, double tolerance, const Range* within = nullptr) const;
  const Adaptor3d_Curve& GetCurve() const { return *_curve; }
  /// The pieces of a part, made anew only when another part was asked for since.
  template <class Make> const std::vector<VEXCurvePiece>& GetPieces(const Range& part, Make make) const {
    if (_dividedPart.low != part.low || _dividedPart.high != part.high) {
      _dividedPieces = make();
      _dividedPart = part;
    }
    return _dividedPieces;
  }

private:
  double TurnsTo(const Range* within) const; // by which a part lies away from the samples of a periodic curve
  Answer Descend(const VEXMathPoint&, double start, const Range& piece) const;
  std::vector<Answer> LocalAnswers(const VEXMathPoint&, std::size_t most, const Range* within) const;
  bool IsFoot(const VEXMathPoint&, const Answer&, double tolerance, const Range& within) const;

  Handle(Adaptor3d_Curve) _curve;
  Range _whole;
  double _period = 0; // 0: none; otherwise a second turn is sampled, for parts that run over the end of the first
  std::vector<Range> _pieces; // smooth ones
  std::vector<double> _parameters;
  std::vector<VEXMathPoint> _samples;
  mutable Range _dividedPart{1, 0}; // none yet
  mutable std::vector<VEXCurvePiece> _dividedPieces;
};
