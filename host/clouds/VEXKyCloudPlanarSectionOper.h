#pragma once

#include <span>
#include <vector>

#include "VEXMathPlane.h"

/// Cuts bare points by planes, one after the other. Points within half a step of the plane count, each with the nearest
/// one on the other side; what they give is thinned out and put in order, in one run.
class VEXKyCloudPlanarSectionOper {
public:
  VEXKyCloudPlanarSectionOper(float step, const float* xyz, int n) // the points must outlive it
      : _step(step), _xyz(xyz, 3 * static_cast<std::size_t>(n)) {}
  void SetPlane(const VEXMathPlane* plane) { _plane = plane; }
  void Run();
  float* GetResult(int& number) const; // packed, new[], the caller's; null without any. The first closes a round run

private:
  void Thin(std::vector<VEXMathPoint>&) const;
  void PutInOrder(std::vector<VEXMathPoint>&) const;

  double _step;
  std::span<const float> _xyz;
  const VEXMathPlane* _plane = nullptr;
  std::vector<VEXMathPoint> _section;
};
