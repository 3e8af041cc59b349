#pragma once

class VEX3DRep;

/// Lets a figure made in the coordinates of the edited part stand where that part is seen. What a VEXKyShownHandle
/// shows stands there already.
void VEXKyShowInPart(VEX3DRep*);
