#pragma once

#include "VEXIVisuMode.h"

/// Shows where the arcs of a curve or the patches of a surface meet.
class VEXIKySegmentVisu : public VEXClass<VEXIKySegmentVisu, VEXIVisuMode> {};
