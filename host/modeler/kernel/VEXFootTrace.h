#pragma once

#include <gp_Pnt.hxx>

#include <functional>
#include <optional>
#include <vector>

#include "VEXNearestOnSurface.h"

/// Where a point of a curve comes to lie on a surface.
struct VEXFoot {
  double t, u, v, distance;
};

/// How the points of a curve get onto a surface: anywhere, or next to a known place.
struct VEXFootFinder {
  std::function<std::vector<VEXFoot>(double t)> find;
  std::function<std::optional<VEXFoot>(double t, const VEXFoot& next)> follow;
  std::function<gp_Pnt(double u, double v)> place;
  /// How far another place strays from a foot.
  std::function<double(const VEXFoot&, double u, double v)> stray;
  /// The fold of the surface next to a foot, where its way turns back: steps never get there.
  std::function<std::optional<VEXFoot>(const VEXFoot& last)> findFold;
  /// Whether to look for others at a step while these are followed.
  std::function<bool(std::size_t step, const std::vector<VEXFoot>&)> looksAround;
  /// Where else to look for feet, apart from some steps.
  std::function<std::vector<double>(const std::vector<double>& steps)> findShort;
  /// How much faster than the curve a foot moves; where it is too fast, it jumps.
  std::function<double(const VEXFoot& from, const VEXFoot& to)> speed;
};

/// Follows the feet of a curve, in steps so small that no jump is taken for a stretch.
class VEXFootTrace {
public:
  using Run = std::vector<VEXFoot>;
  /// Stretches of the curve up to a length in its parameters don't count.
  VEXFootTrace(const VEXFootFinder&, const VEXNearestOnSurface::Limits&, double low, double high, double shortest);

  std::vector<Run> FindRuns(const std::vector<double>& at) const;
  /// Where a run ends at a fold, the way goes on beyond it, back along the curve.
  std::optional<Run> TurnBack(const Run&, bool atEnd, const std::vector<double>& at) const;
  bool IsOn(const Run&, const VEXFoot&) const;
  bool IsShort(const Run& run) const { return run.size() < 2 || run.back().t - run.front().t <= _shortest; }
  /// Between two feet of a run, searched from a part of the way from one to the other and never far from there.
  VEXFoot FindBetween(const VEXFoot& before, const VEXFoot& after, double t, double part) const;

private:
  double Apart(double du, double dv) const { return std::hypot(du / _width, dv / _height); }
  bool IsOne(const VEXFoot&, const VEXFoot&) const; // also on either side of a seam
  bool IsStep(const VEXFoot& from, const VEXFoot& to) const;
  bool Reach(Run& run, double to) const; // false: the run ends before

  const VEXFootFinder& _finder;
  double _width, _height, _least, _shortest;
};
