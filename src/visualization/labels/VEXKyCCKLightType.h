#pragma once

/// Of what a quick check of a connection tells. Between surfaces the worst gap, angle and curvature lie each at a place
/// of its own, between curves all at one.
enum VEXKyCCKLightType : int { VEXKyCCKNothing, VEXKyCCKSurfaces, VEXKyCCKCurves };
