#pragma once

#include "VEX3DRep.h"
#include "VEXKyFixedArrowGP.h"
#include "VEXKyPrimitiveRep.h"

/// An arrow of constant size on the screen. Lengths in millimetres, flags and types are those of its primitive.
class VEXKyFixedArrowRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKyFixedArrowGP> {
public:
  VEXKyFixedArrowRep() = default; // nothing is seen until it is told where
  VEXKyFixedArrowRep(const VEXMathPointf& origin, const VEXMathDirectionf& direction, int totalLength, int headLength,
                     int baseLength, int stretchAboutOrigin, int followsDirection) {
    Modify(origin, direction, totalLength, headLength, baseLength, stretchAboutOrigin, followsDirection, -1);
  }
  void Modify(const VEXMathPointf& origin, const VEXMathDirectionf&, int totalLength, int headLength, int baseLength,
              int stretchAboutOrigin, int followsDirection, int type);

  // Settings that outlive a Modify.
  void ReverseDirection(int);
  void SetExtendedArea(int);
  void AssociateText(const VEXUnicodeString&, int background);

private:
  void SetReach(const VEXMathPointf& origin);

  float _reach = 0; // of the arrow
  int _isReversed = 0, _hasArea = 1, _background = 1;
  VEXUnicodeString _text;
};
