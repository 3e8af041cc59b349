#pragma once

class VEX3DRep;

/// Lets a figure made in the coordinates of the edited part stand where that part is seen.
void VEXKyShowInPart(VEX3DRep*);
