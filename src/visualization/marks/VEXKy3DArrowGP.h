#pragma once

#include "VEXKyScreenGP.h"

/// An arrow between two points of the model. Its head has a constant size on the screen and faces the eye. It can't be
/// hit.
class VEXKy3DArrowGP : public VEXKyScreenGP {
public:
  VEXKy3DArrowGP(const VEXMathPointf& start, const VEXMathPointf& end) : _start(start), _end(end) {}
  void Modify(const VEXMathPointf& start, const VEXMathPointf& end) { _start = start, _end = end; }

protected:
  VEXMathPointf GetAnchor() const override { return _end; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  VEXMathPointf _start, _end;
};
