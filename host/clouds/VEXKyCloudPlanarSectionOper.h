#pragma once

#include <array>
#include <span>
#include <vector>

#include "VEXCldTree.h"
#include "VEXMathPlane.h"

/// Cuts bare points by planes, one after the other. Points near the plane count, each with the nearest one on the other
/// side; what they give is thinned out and put in order, in a run for each part.
class VEXKyCloudPlanarSectionOper {
public:
  VEXKyCloudPlanarSectionOper(float step, const float* xyz, int n) // the points must outlive it
      : _step(step), _xyz(xyz, 3 * static_cast<std::size_t>(n)) {}
  void SetPlane(const VEXMathPlane* plane) { _plane = plane; }
  void Run();
  /// One run after the other, then null: packed, new[], the caller's. Its first point closes a round one.
  float* GetResult(int& number);

private:
  using Sides = std::array<VEXCldTree, 2>; // the points near the plane, above and below

  void Thin(std::vector<VEXMathPoint>&) const;
  void PutInOrder(std::vector<VEXMathPoint>&, const Sides&);

  double _step;
  std::span<const float> _xyz;
  const VEXMathPlane* _plane = nullptr;
  std::vector<std::vector<VEXMathPoint>> _runs;
  std::size_t _next = 0;
};
