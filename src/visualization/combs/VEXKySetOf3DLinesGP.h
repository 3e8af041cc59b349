#pragma once

#include <cstdint>

#include "VEXDynamicGP.h"

enum TypeOfDisplay : int { VEXKySeparateLines = 0, VEXKyChainOfLines = 1 };

/// Many lines from arrays of coordinates, each drawn up to the same part of its length; as a chain, the places where
/// they stop are joined. Each may have a colour, 0xRRGGBBAA. The arrays stay the caller's, who keeps them as long.
class VEXKySetOf3DLinesGP : public VEXDynamicGP {
public:
  VEXKySetOf3DLinesGP(const double* starts, const double* ends, const std::uint32_t* colours, int count, double part,
                      TypeOfDisplay type)
      : _starts(starts), _ends(ends), _colours(colours), _count(count), _part(part), _type(type) {}
  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;
  VEXKySetOf3DLinesGP(const VEXKySetOf3DLinesGP&) = delete;

private:
  VEXMathPointf GetEnd(int line) const;

  const double *_starts, *_ends;
  const std::uint32_t* _colours;
  const int _count;
  const double _part;
  const TypeOfDisplay _type;
};
