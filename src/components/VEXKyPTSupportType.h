#pragma once

/// Where a manipulated point gets the directions from in which it may be moved.
enum VEXKyPTSupportType : int {
  VEXKyNoSupport = 0, // they are given
  VEXKyCompassNormal = 1,
  VEXKyCompassPlane = 2,
  VEXKyScreenPlane = 3,
  VEXKyMeshLines = 4,
  VEXKyElementNormal = 5,
  VEXKyElementTangent = 6,
  VEXKyFeatureGeometry = 7
};
