#pragma once

class VEXGeometry;

/// Whether a NURBS surface or curve reaches beyond the cell that stands on it; other geometry never does.
bool VEXHidesMargins(const VEXGeometry*);
