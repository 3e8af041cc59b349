#pragma once

/// Where the lines of a wire frame run, with others between them.
enum VEXKy3DWireSurfaceMode : int { VEXKyWiresAlongLimits = 1, VEXKyWiresAlongKnots = 2 };
