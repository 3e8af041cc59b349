#pragma once

class VEX3DBagRep;
class VEXBody;
class VEXKyGlobalUserSettings;

/// What the settings for passing displays ask for beside the control points of a body: free borders, segmentation and
/// parameter lines. Each goes into its bag; these may be the same one.
void VEXKyAddPassingAids(VEXKyGlobalUserSettings*, VEXBody*, VEX3DBagRep* freeBorders, VEX3DBagRep* segmentation,
                         VEX3DBagRep* isoCurves);
