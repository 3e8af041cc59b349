#pragma once

#include "VEXKyCPParameters.h"

/// Flattens rows and columns of a mesh, or blends its inner points from the borders, by VEXKyCPHarmonizationMode.
class VEXKyCPHarmonizer {
public:
  explicit VEXKyCPHarmonizer(VEXKyCPParameters* parameters) : _parameters(parameters) {}
  void Init(int mesh, const VEXMathGridOfPoints&, int row, int column); // what is under the hand
  HRESULT Run();
  const VEXMathGridOfPoints& GetResult() const { return _result; }

private:
  void Blend();
  void FlattenAll();
  HRESULT FlattenThroughPoint(int row, int column);
  HRESULT FlattenAsSeen(int row, int column);

  VEXKyCPParameters_var _parameters;
  int _mesh = 0, _row = 0, _column = 0;
  VEXMathGridOfPoints _grid, _result;
};
