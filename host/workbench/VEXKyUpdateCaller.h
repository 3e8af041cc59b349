#pragma once

/// What makes an analysis look at its elements again.
enum VEXKyUpdateCaller : int {
  VEXKyBatchCaller = 0, // several events at once, or something unknown
  VEXKyViewerCaller = 1,
  VEXKyPlainCaller = 2,
  VEXKyFeatureCaller = 3
};
