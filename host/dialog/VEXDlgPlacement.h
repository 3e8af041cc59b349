#pragma once

class VEXDialog;

/// The justification of a widget that is stretched both ways.
constexpr int VEXFillsCell = 30;

/// Where a widget stands among its siblings. Lines divide the parent from left to right and from top to bottom.
struct VEXDlgPlacement {
  struct Sides { // the lines of its two sides; -1: free
    int first = -1, second = -1;
    bool IsFree() const { return first < 0 && second < 0; }
  };
  Sides across, down;
  int justification = 0;            // 2 left, 4 right, 8 top, 16 bottom; both sides: stretched, none: centred
  const VEXDialog* after = nullptr; // follows this sibling; else they come in order of creation
  bool fills = false;               // the whole parent, to its edges
  bool isOut = false;               // taken out until it is placed again
};
