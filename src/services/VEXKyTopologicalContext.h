#pragma once

#include <optional>

#include "VEXTemporary.h"
#include "VEXTopologicalOperator.h"

/// The context of a topological computation: the one that the caller gives, else a private one without journal.
class VEXKyTopologicalContext {
public:
  explicit VEXKyTopologicalContext(VEXTopData* given = nullptr) : _data(given) {
    if (!given)
      _data = &_own.emplace(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  }
  VEXKyTopologicalContext(const VEXKyTopologicalContext&) = delete;
  VEXKyTopologicalContext& operator=(const VEXKyTopologicalContext&) = delete;

  operator VEXTopData*() const { return _data; }
  VEXSoftwareConfiguration* GetSoftwareConfiguration() const { return _data->GetSoftwareConfiguration(); }

  /// A body that is removed at the end of the block: with the geometry that only it stands on, or without (mode 0).
  VEXTemporary<VEXBody> Temporary(VEXBody* body, int mode = 1) const {
    return VEXTemporary<VEXBody>(body, mode, _data->GetJournal());
  }

private:
  std::optional<VEXTopData> _own;
  VEXTopData* _data;
};
