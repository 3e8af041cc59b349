#pragma once

// Measured values that only come from rounding count as nothing.

constexpr double VEXKyLeastAngle = 0.01;     // degrees
constexpr double VEXKyLeastCombAngle = 0.1;  // degrees, between curvatures
constexpr double VEXKyLeastCurvature = 0.02; // a deviation, from 0 to 2

constexpr double VEXKyCleanValue(double value, double least) { return value < least ? 0 : value; }
