#pragma once

/// Whether a value is written with the symbol of its unit.
enum VEXKyUnitSuffixDisplay : int { VEXKyWithoutUnitSuffix, VEXKyWithUnitSuffix };
