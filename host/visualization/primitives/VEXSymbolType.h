#pragma once

/// The shape of a marker. Each has one of its own; these are the ones with a role.
enum VEXSymbolType {
  VEXSymbolCross = 1,
  VEXSymbolPlus = 2,
  VEXSymbolCircle = 3,
  VEXSymbolFullCircle = 5,
  VEXSymbolSquare = 6,
  VEXSymbolPoint = 8,          // the ordinary point
  VEXSymbolDetectedPoint = 12, // what lies under the mouse
  VEXSymbolArrowRight = 15,
  VEXSymbolArrowUp = 16,
  VEXSymbolArrowLeft = 17
};
