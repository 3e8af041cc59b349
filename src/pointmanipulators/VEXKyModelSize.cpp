/*
 * Compares the size of each coordinate with the model size of the current factory, or of the
 * default tolerance without one; an empty list passes.
 */
#include "VEXKyModelSize.h"

#include <algorithm>
#include <cmath>

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"

bool VEXKyAreInModel(const VEXMathPoint* points, int count) {
  const auto factory = GetCurrentGeoFactory();
  const double limit = (factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetModelSize();
  return std::all_of(points, points + count, [limit](const VEXMathPoint& point) {
    return std::abs(point.x) <= limit && std::abs(point.y) <= limit && std::abs(point.z) <= limit;
  });
}
