#pragma once

#include "VEXGeometry.h"
#include "VEXMathSetOfPointsND.h"

/// The older form of a cloud: nothing but its points.
class VEXCloudOfPoints : public VEXClass<VEXCloudOfPoints, VEXGeometry> {
public:
  static constexpr unsigned TypeCode = 0x0D100003;
  explicit VEXCloudOfPoints(const VEXMathSetOfPointsND& points) : _points(3) { _points.AddSet(points); }

  int GetNumberOfPoints() const { return _points.GetNumberOfPoints(); }
  void GetPoints(VEXMathSetOfPointsND&) const; // in place of what the set held
  void GetBoundingBox(VEXMathBox&) const override;

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  VEXMathSetOfPointsND _points;
};
using VEXCloudOfPoints_var = VEXVar<VEXCloudOfPoints>;
