#pragma once

#include <vector>

#include "VEXTemporary.h"
#include "VEXTopData.h"

/// One body with the domains of all these: the only one itself, else a new one in their place. Null without any.
VEXBody* VEXKyAssembleSections(VEXGeoFactory*, std::vector<VEXTemporary<VEXBody>>);

/// Reports the edges and vertices of sections as created, from nothing that was there. Without a journal it does
/// nothing.
void VEXKyReportSections(const VEXBody*, VEXHDKJournalList*);
