#pragma once

#include "VEXCldGenEntity.h"
#include "VEXCloudOfPoints.h"

/// Calls with each point of a cloud, of the older or the newer form; never for other geometry.
template <class Use> void VEXVisitPoints(const VEXGeometry* cloud, Use use) {
  if (const auto* plain = dynamic_cast<const VEXCloudOfPoints*>(cloud)) {
    VEXMathSetOfPointsND set(3);
    plain->GetPoints(set);
    VEXMathPoint point;
    for (int i = 0; i < set.GetNumberOfPoints(); ++i) {
      set.GetPoint(i, point);
      use(point);
    }
  } else if (const auto* entity = dynamic_cast<const VEXCldGenEntity*>(cloud)) {
    for (const VEXCldGenEntity::Run& run : entity->GetRuns())
      for (std::size_t i = 0; i + 2 < run.size(); i += 3)
        use(VEXMathPoint(run[i], run[i + 1], run[i + 2]));
  }
}
