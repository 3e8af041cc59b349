#pragma once

#include <vector>

#include "VEXClass.h"

/// A curve of a diagram: everything is copied.
class VEXKy2DDiagramCurveData : public VEXClass<VEXKy2DDiagramCurveData, VEXBaseUnknown> {
public:
  VEXKy2DDiagramCurveData(const float* xy, int pointCount, const int* particular, int particularCount, unsigned colour,
                          unsigned featureColour, int number, int planar, int showMode);
  void SetCrvLimitIndexPts(const int* indices, int count); // where the curves it is made of begin and end

  int GetNumberOfPoints() const { return static_cast<int>(_points.size() / 2); }
  const float* GetPoints() const { return _points.data(); }              // pairs of x and y
  const std::vector<int>& GetParticulars() const { return _particular; } // indices of points, from 0, as the limits
  const std::vector<int>& GetLimits() const { return _limits; }
  unsigned GetColor() const { return _colour; } // 0xRRGGBBAA
  unsigned GetFeatureColor() const { return _featureColour; }
  int GetNumber() const { return _number; } // among the curves of the diagram, from 1
  int IsPlanar() const { return _planar; }
  int GetShowMode() const { return _showMode; }

private:
  std::vector<float> _points;
  std::vector<int> _particular, _limits;
  unsigned _colour, _featureColour;
  int _number, _planar, _showMode;
};
using VEXKy2DDiagramCurveData_var = VEXVar<VEXKy2DDiagramCurveData>;
