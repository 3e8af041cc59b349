#pragma once

#include <algorithm>
#include <vector>

#include "VEXClass.h"

/// Vectors from a base point to an end point, from 1, such as distances that were measured.
class VEXCldVectors : public VEXClass<VEXCldVectors, VEXBaseUnknown> {
public:
  int GetNumberOfVectors(int = 1) const { return static_cast<int>(_vectors.size()); }
  int GetStatus(int i) const { return At(i).status; } // 2: to the negative side
  void GetBasePoint(int i, float* point) const { std::copy_n(At(i).base, 3, point); }
  void GetEndPoint(int i, float* point) const { std::copy_n(At(i).end, 3, point); }
  void Append(const float* base, const float* end, int status) {
    _vectors.push_back({{base[0], base[1], base[2]}, {end[0], end[1], end[2]}, status});
  }

private:
  struct Vector {
    float base[3], end[3];
    int status;
  };
  const Vector& At(int i) const { return _vectors.at(static_cast<std::size_t>(i - 1)); }

  std::vector<Vector> _vectors;
};
using VEXCldVectors_var = VEXVar<VEXCldVectors>;
