#pragma once

#include <optional>

#include "VEXKyScreenGP.h"

/// A line of constant length on the screen, or the bar that stands across its end. Lengths are in millimetres, and what
/// points into the screen is laid down on it.
class VEXKy3DLineGP : public VEXKyScreenGP {
public:
  VEXKy3DLineGP(const VEXMathPoint& start, const VEXMathDirection& direction, float length)
      : _start(start), _way(VEXMathVectorf(direction) * length) {}
  /// The bar alone, its middle at the end of the line.
  VEXKy3DLineGP(const VEXMathPoint& start, const VEXMathDirection& direction, float length,
                const VEXMathDirection& barDirection, float barLength)
      : _start(start), _way(VEXMathVectorf(direction) * length),
        _halfBar(VEXMathVectorf(barDirection) * (barLength / 2)) {}
  void Modify(const VEXMathPoint& start, const VEXMathDirection& direction, float length) { // the bar keeps its own
    _start = VEXMathPointf(start);
    _way = VEXMathVectorf(direction) * length;
  }

protected:
  VEXMathPointf GetAnchor() const override { return _start; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  VEXMathPointf _start;
  VEXMathVectorf _way;
  const std::optional<VEXMathVectorf> _halfBar;
};
