/*
 * Declares the start-ups for parts, geometrical sets and datums, each by its name and all from the
 * one catalogue.
 */
#include "VEXFeatureTypes.h"

namespace {
constexpr const char* catalogue = "VEXPartStartUps.feat";
}

VEXStartUp& VEXFeatureTypes::Part() { return VEXStartUp::Declare("VEXPart", catalogue); }
VEXStartUp& VEXFeatureTypes::GeometricalSet() { return VEXStartUp::Declare("VEXGeometricalSet", catalogue); }
VEXStartUp& VEXFeatureTypes::Datum() { return VEXStartUp::Declare("VEXDatum", catalogue); }
