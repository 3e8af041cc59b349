#pragma once

#include "VEXIVisuMode.h"

/// Shows the control points of a feature.
class VEXIKyCtrlPointsVisu : public VEXClass<VEXIKyCtrlPointsVisu, VEXIVisuMode> {};
