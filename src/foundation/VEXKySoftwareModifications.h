#pragma once

#include "VEXSoftwareConfiguration.h"

// The versioned algorithms of the library. An operator adds its modification to the configuration of its computation
// and runs the variant of the level that the configuration answers.

extern VEXSoftwareModification ModifCloudCuttingPlanes;
extern VEXSoftwareModification ModifCrvCreation;
extern VEXSoftwareModification ModifControlPointsFromVectors;
extern VEXSoftwareModification ModifDeassembleBody;
extern VEXSoftwareModification ModifGeomFilter;
extern VEXSoftwareModification ModifIsoparamTempSolution;
extern VEXSoftwareModification ModifIsoparamCurve;
extern VEXSoftwareModification ModifOneBorder;
extern VEXSoftwareModification ModifOneVertex;
extern VEXSoftwareModification ModifSurfConnectionLength;
extern VEXSoftwareModification ModifSurfCurvMap;
extern VEXSoftwareModification ModifExtractEdge;
extern VEXSoftwareModification ModifExtractFace;
extern VEXSoftwareModification ModifUntrim;

/// Adds the modification to the configuration of a computation and answers its level there; 0 without a configuration.
int VEXKyGetLevel(VEXSoftwareConfiguration*, const VEXSoftwareModification&);
