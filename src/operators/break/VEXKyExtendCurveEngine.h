#pragma once

#include <vector>

#include "VEXBody.h"
#include "VEXTemporary.h"

/// An end of an edge that moves along the curve under it.
struct VEXKyExtendCurveSideData {
  VEXVertex* vertex = nullptr;
  bool isHigh = false;    // on the curve
  VEXCrvParam end, limit; // of the edge, and of its curve beyond it
  double length = 0;      // asked, and after the change the one reached
  double existing = 0;    // how far the curve runs on beyond the edge

  double GetDelta() const { return length - existing; } // what the curve lacks, or below 0 has too much
};

/// Makes an open edge longer or shorter at both ends.
class VEXKyExtendCurveEngine {
public:
  enum Side { Start, End };

  /// The start is the end of the edge that lies at a point. Each end goes on by the formula of its last arc when it is
  /// parametric, else smoothly.
  VEXKyExtendCurveEngine(VEXGeoFactory*, VEXEdge*, const VEXMathPoint& start, bool isParametric);
  VEXKyExtendCurveEngine(const VEXKyExtendCurveEngine&) = delete;
  VEXKyExtendCurveEngine& operator=(const VEXKyExtendCurveEngine&) = delete;
  ~VEXKyExtendCurveEngine();

  bool IsReady() const { return _curve != nullptr; } // not for a closed edge, nor for a start that is no end of it
  void SetLengths(double start, double end);
  double GetLength(Side side) const { return _sides[side].length; }
  /// Shortens less where next to nothing would be left. That side gives way.
  void LeaveSomething(Side);

  VEXBody* ApplyLengths(); // a new wire that runs like the edge
  /// What the edge and its start have become in the new wire, and its end if wanted.
  void ReportJournal(VEXHDKJournalList*, const VEXBody* wire, bool withEnd) const;

private:
  using SideData = VEXKyExtendCurveSideData;
  struct Stretch { // becomes an edge
    VEXCurve* curve;
    VEXCrvLimits limits;
  };

  void Measure(const VEXMathPoint& start);
  void MeasureLimits();
  double Measure(VEXCurve*, const VEXCrvParam& from, const VEXCrvParam& to) const; // signed
  void ConvertToNurbs();
  bool Grow(SideData&);
  VEXNurbsCurve* ExtrapolateEnd(const SideData&) const;
  VEXNurbsCurve* ExtendEndParametrically(const SideData&) const;
  VEXCrvLimits TrimEnds(VEXCurve*);
  bool EndsWithWire() const;
  VEXBody* FinishCurveOnSurface();
  VEXBody* CreateWire(std::vector<Stretch>) const;

  VEXGeoFactory* _factory;
  VEXEdge* _edge;
  bool _isParametric;
  VEXCurve* _curve = nullptr;       // a copy of the edge's
  VEXNurbsCurve* _longer = nullptr; // the same as a spline in space that runs on
  VEXCrvParam _endsOnLonger[2];
  SideData _sides[2];
};
