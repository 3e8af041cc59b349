#pragma once

/// The lines that attributes name by a number.
namespace VEXLineType {

constexpr unsigned Solid = 1, Dashed = 2, Dotted = 3, FineDots = 6;

} // namespace VEXLineType
