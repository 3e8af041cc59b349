#pragma once

#include "VEXCldGenEntity.h"

/// A part of a cloud. Several bodies may hold it, and it goes with the last of them.
class VEXCldCell : public VEXClass<VEXCldCell, VEXCldGenEntity> {
public:
  static constexpr unsigned TypeCode = 0x0D200003;
  void Close() { _xyz.shrink_to_fit(); } // all points are there
  std::vector<Run> GetRuns() const override { return {Run(_xyz)}; }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

  std::vector<float> _xyz;
};
using VEXCldCell_var = VEXVar<VEXCldCell>;
using VEXListPtrVEXCldCell = VEXListPtr<VEXCldCell>;
