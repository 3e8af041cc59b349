#pragma once

constexpr double VEXPI = 3.14159265358979323846;
constexpr double VEX2PI = 2 * VEXPI;
constexpr double VEXPIBY2 = VEXPI / 2;
constexpr double VEXINVSQRT2 = 0.70710678118654752440;
constexpr double VEXDegreeToRadian = VEXPI / 180;
constexpr double VEXRadianToDegree = 180 / VEXPI;

/// Larger than every squared distance in a part, and still a number to calculate with: 2^50, exact in single precision.
constexpr double VEXMathInfinite = 1125899906842624.0;
