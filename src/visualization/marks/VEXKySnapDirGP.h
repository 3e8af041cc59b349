#pragma once

#include "VEXKyScreenGP.h"
#include "VEXUnicodeString.h"

/// Shows that a direction has snapped onto a line: a path from a reference to that line, there two short bars along it,
/// and a label. Bars and label keep their sizes on the screen.
class VEXKySnapDirGP : public VEXKyScreenGP {
public:
  VEXKySnapDirGP(const VEXMathPoint& reference, const VEXMathPoint& corner, const VEXMathPoint& snapped,
                 const VEXMathDirection& along, const VEXUnicodeString& label)
      : _reference(reference), _corner(corner), _snapped(snapped), _along(along), _label(label) {}

protected:
  VEXMathPointf GetAnchor() const override { return _snapped; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  const VEXMathPointf _reference, _corner, _snapped;
  const VEXMathDirectionf _along;
  const VEXUnicodeString _label;
};
