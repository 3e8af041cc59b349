#pragma once

// The numbers with which the editing of control points is told what to do. They travel as int.

/// What of the engine is set, or asked for once.
enum VEXKyCPParameterId {
  VEXKyCPSupportId = 1, // set as the panel's button 0 to 5, read as VEXKyPTSupportType
  VEXKyCPDiffusionLawId = 2,
  VEXKyCPCrossDiffusionLawId = 3,
  VEXKyCPFilterId = 4, // set as the panel's button 0 to 2, read as VEXKyManipulationFilter
  VEXKyCPSelectAllId = 5,
  VEXKyCPSelectNoneId = 6,
  VEXKyCPGlobalId = 7,
  VEXKyCPInflexionsId = 8,
  VEXKyCPHarmonizeId = 10,
  VEXKyCPHarmonizationModeId = 11,
  VEXKyCPSmoothId = 12,
  VEXKyCPSymmetryId = 14,
  VEXKyCPLineProjectionId = 15,
  VEXKyCPPlaneProjectionId = 16,
  VEXKyCPLinkLawsId = 17, // 1: the cross law counts in both directions
  VEXKyCPDeviationId = 18,
  VEXKyCPHarmonizationPlaneId = 19,
  VEXKyCPDiffusionFactorId = 20, // the last two are the panel's alone
  VEXKyCPCrossFactorId = 21
};

/// How a move dies away from the point under the hand to the ends of what is selected.
enum VEXKyCPLawType {
  VEXKyCPNoLaw = -1,
  VEXKyCPConstantLaw = 0,
  VEXKyCPLinearLaw = 1,
  VEXKyCPConcaveLaw = 2,
  VEXKyCPConvexLaw = 3,
  VEXKyCPBellLaw = 4
};

enum VEXKyCPHarmonizationMode {
  VEXKyCPBlend = 0,
  VEXKyCPMeanPlanes = 1,
  VEXKyCPThreePointPlanes = 2,
  VEXKyCPScreenPlanes = 3,
  VEXKyCPNoHarmonization = 4
};

/// What a border keeps while the mesh is edited.
enum VEXKyCPContinuityLevel {
  VEXKyCPFreeLevel = -1,
  VEXKyCPPointLevel = 0,
  VEXKyCPTangentLevel = 1,
  VEXKyCPCurvatureLevel = 2,
  VEXKyCPThirdLevel = 3
};
