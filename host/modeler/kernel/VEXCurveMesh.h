#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "VEXMathPoint.h"

class Adaptor3d_Curve;

/// How far straight pieces may stray from what they stand for: in space, by how much they may turn, and how long they
/// may be; 0 leaves the length open.
struct VEXMeshLimits {
  VEXMeshLimits() = default;
  VEXMeshLimits(double sag, double angle, double step = 0)
      : sag(std::max(sag, 1e-9)), angle(std::clamp(angle, 0.02, 1.5)), step(step) {}
  bool operator==(const VEXMeshLimits&) const = default;
  double sag = 1, angle = 0.2, step = 0;
};

/// Parameters and points of a chain along a curve.
struct VEXCurveMesh {
  std::vector<double> params;
  std::vector<VEXMathPoint> points;
  bool operator==(const VEXCurveMesh&) const = default;
};

double VEXDistanceToChord(const VEXMathPoint&, const VEXMathPoint& start, const VEXMathPoint& end);

/// Puts points between the given parameters until the chain keeps the limits. Watched parameters get no point of their
/// own accord: the curve may bend there, and between them nothing is to hide.
VEXCurveMesh VEXMeshBetween(const std::vector<double>& params, const std::vector<double>& watched,
                            const std::function<VEXMathPoint(double)>& pointAt, const VEXMeshLimits&);

/// A whole curve, from corner to corner.
VEXCurveMesh VEXMeshOf(const Adaptor3d_Curve&, double low, double high, const VEXMeshLimits&);
