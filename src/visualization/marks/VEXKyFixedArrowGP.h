#pragma once

#include "VEXAnchorPoint.h"
#include "VEXKyScreenGP.h"
#include "VEXUnicodeString.h"

/// An arrow of constant size on the screen, with a text beside its head on demand. All lengths are millimetres; the
/// total one reaches from the origin to the tip, the base is the line before the head.
///
/// Types: 1 a filled head, 2 to 5 a handle, which is a stem and a small circle around a symbol, anything else an open
/// head.
class VEXKyFixedArrowGP : public VEXKyScreenGP {
public:
  VEXKyFixedArrowGP() : VEXKyFixedArrowGP({}, {}, 0, 0, 0, 1, 1, 0) {}
  /// In a stretched view an arrow off its origin keeps that distance, or else stands where the model would have it;
  /// with the other flag it points where its direction is seen to point there.
  VEXKyFixedArrowGP(const VEXMathPointf& origin, const VEXMathDirectionf& direction, int totalLength, int headLength,
                    int baseLength, int stretchAboutOrigin, int followsDirection, int type)
      : _origin(origin), _direction(direction), _length(totalLength), _head(headLength), _base(baseLength),
        _stretchesAboutOrigin(stretchAboutOrigin != 0), _followsDirection(followsDirection != 0), _type(type) {}

  void AssociateText(const VEXUnicodeString& text, int background) { _text = text, _background = background; }
  void ReverseDirection(int on) { _isReversed = on != 0; } // it points back at its origin
  void SetExtendedArea(int on) { _hasArea = on != 0; }     // that can be hit

protected:
  VEXMathPointf GetAnchor() const override { return _origin; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;
  VEXAnchorPoint ComputeTextPosition();

private:
  using Offset = VEXMathVector2Df; // millimetres from the origin, to the right and upwards
  void DrawHandle(VEXRender&, const VEXKyScreenFrame&, const Offset& way) const;
  void DrawArea(VEXRender&, const VEXKyScreenFrame&, const Offset& start, const Offset& way) const;

  const VEXMathPointf _origin;
  const VEXMathDirectionf _direction;
  const float _length, _head, _base;
  const bool _stretchesAboutOrigin, _followsDirection;
  const int _type;
  bool _isReversed = false, _hasArea = true;
  VEXUnicodeString _text;
  int _background = 1;
  Offset _seen; // the direction at the last draw
};
