#pragma once

#include "VEXString.h"

/// The file of a bitmap, searched along the folders of "VEXGraphicPath" or, when that isn't set, where the library was
/// installed with its bitmaps. Empty when there is none.
VEXString VEXKyFindGraphic(const VEXString& name);
