/*
 * Draws many lines, or a chain through the places where they stop, and puts the render's
 * attributes back afterwards.
 */
#include "VEXKySetOf3DLinesGP.h"

VEXMathPointf VEXKySetOf3DLinesGP::GetEnd(int line) const {
  const VEXMathPoint start(_starts + 3 * line), end(_ends + 3 * line);
  return VEXMathPointf(start + (end - start) * _part);
}

void VEXKySetOf3DLinesGP::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) {
  if (!_starts || !_ends || _count < 1)
    return;
  VEXGraphicAttributeSet before;
  render.GetAttributes(before);
  const bool isChain = _type != VEXKySeparateLines;
  const std::uint32_t* colour = nullptr; // in force
  // A chain of n places has n - 1 pieces, so it begins at n - 2, where i + 1 is still a line; a
  // single place draws nothing.
  for (int i = _count - (isChain ? 2 : 1); i >= 0; --i) {
    const VEXMathPointf line[] = {isChain ? GetEnd(i + 1) : VEXMathPointf(VEXMathPoint(_starts + 3 * i)), GetEnd(i)};
    if (_colours && (!colour || *colour != _colours[i])) {
      colour = _colours + i;
      render.SetAttributeValue(*colour);
    }
    render.DrawLines(&line[0].x, 2);
  }
  render.TakeAttributes(before);
}
