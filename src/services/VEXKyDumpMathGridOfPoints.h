#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXRawColl.h"

/// Writes grids of points into the debug dump, when that is asked for.
class VEXKyDumpMathGridOfPoints {
public:
  virtual ~VEXKyDumpMathGridOfPoints() = default;
  static int IsDumpOn();          // asked once a process
  void Add(VEXMathGridOfPoints*); // not copied: it must outlive the dump
  void Dump();

private:
  VEXListPtr<VEXMathGridOfPoints> _grids;
};
