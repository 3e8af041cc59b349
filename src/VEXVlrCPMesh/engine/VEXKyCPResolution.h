/*
 * Gives the resolution of the current part, or the default one without a factory, and compares two
 * grids of points with it.
 */
#pragma once

#include <algorithm>

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXMathGridOfPoints.h"

/// Within which two points are one in the part that is edited.
inline double VEXKyGetPartResolution() {
  const auto factory = GetCurrentGeoFactory();
  return (factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetResolution();
}

inline bool VEXKyIsSameGrid(const VEXMathGridOfPoints& a, const VEXMathGridOfPoints& b) {
  // The sizes come first, since std::equal reads as many points from b as a has.
  if (a.GetNbRows() != b.GetNbRows() || a.GetNbColumns() != b.GetNbColumns())
    return false;
  const double resolution = VEXKyGetPartResolution();
  return std::equal(a.GetPointArray(), a.GetPointArray() + a.GetNbRows() * a.GetNbColumns(), b.GetPointArray(),
                    [resolution](const VEXMathPoint& one, const VEXMathPoint& other) {
                      // Squares on both sides spare a root for each pair.
                      return one.SquareDistanceTo(other) <= resolution * resolution;
                    });
}
