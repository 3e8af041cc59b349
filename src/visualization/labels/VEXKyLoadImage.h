#pragma once

#include "VEXPixelImage.h"

/// The image of a bitmap file, searched as VEXKyFindGraphic does and else taken as it is named. Null when there is none
/// or it is broken.
VEXVar<VEXPixelImage> VEXKyLoadImage(const VEXString& name);
