#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXString.h"

/// Writes one grid of control points into the debug dump, when that is asked for.
class VEXQMSDumpControlPoints {
public:
  virtual ~VEXQMSDumpControlPoints() = default;
  static int IsDumpOn(); // asked once a process
  void SetControlPoints(const int& number, const VEXMathGridOfPoints&, const VEXString& name);
  void Dump();

private:
  VEXMathGridOfPoints _grid;
  int _number = -1;
  VEXString _name;
};
