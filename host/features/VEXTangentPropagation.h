#pragma once

#include <vector>

#include "VEXBody.h"

/// Cells and their smooth continuation.
struct VEXTangentPropagation {
  static bool AreSmooth(const VEXCell*, const VEXCell*, const VEXCell* border); // across the border between them
  /// With all that joins them smoothly in the body; VEXError when nothing does.
  static std::vector<VEXCell*> Collect(const std::vector<VEXCell*>&, const VEXBody*);
  /// A new body of copies, joined where they touch.
  static VEXBody* Extract(VEXGeoFactory&, const std::vector<VEXCell*>&, VEXHDKJournalList&);
};
