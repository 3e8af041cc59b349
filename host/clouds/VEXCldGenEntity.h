#pragma once

#include <algorithm>
#include <iterator>
#include <span>
#include <vector>

#include "VEXGeometry.h"

/// Measured points. They are named by references, from 1 in the order of the cells; 0 in a list stands for a deleted
/// point. Arrays handed out are new[] and the caller's.
class VEXCldGenEntity : public VEXClass<VEXCldGenEntity, VEXGeometry> {
public:
  int GetNumberOfPoints() const;
  void GetPoints(int& number, int*& references) const;
  void GetCoordinates(int number, const int* references, float*& xyz) const; // VEXError for a point that isn't there
  void GetCoordinates(int number, const int* references, double*& xyz) const;
  void GetBoundingBox(VEXMathBox&) const override;

  using Run = std::span<const float>;           // packed x, y, z
  virtual std::vector<Run> GetRuns() const = 0; // where the points lie, good until the cloud changes

protected:
  // For what is made of parts
  static std::vector<Run> GetRunsOf(const auto& parts) {
    std::vector<Run> runs;
    for (const VEXCldGenEntity* part : parts)
      std::ranges::copy(part->GetRuns(), std::back_inserter(runs));
    return runs;
  }
  std::uint64_t GetChangeCountWith(const auto& parts) const {
    std::uint64_t count = VEXGeometry::GetChangeCount();
    for (const VEXCldGenEntity* part : parts)
      count = std::max(count, part->GetChangeCount());
    return count;
  }
};
