#pragma once

#include "VEXCldCell.h"

/// Triangles between measured points.
class VEXCldPolygon : public VEXClass<VEXCldPolygon, VEXCldCell> {
public:
  static constexpr unsigned TypeCode = 0x0D214005;
  /// In place of what it had: n points, and for each of the m triangles three of their ranks, from 0. VEXError for a
  /// rank without a point.
  void SetFacets(int n, const float* xyz, int m, const int* corners);
  const std::vector<int>& GetCorners() const { return _corners; }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  std::vector<int> _corners;
};
using VEXCldPolygon_var = VEXVar<VEXCldPolygon>;
