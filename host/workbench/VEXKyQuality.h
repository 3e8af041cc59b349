#pragma once

/// How exactly an analysis computes: coarsely while the view moves.
enum VEXKyQuality : int { VEXKyCoarse = 0, VEXKyExact = 1 };
