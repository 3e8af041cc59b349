#pragma once

#include <optional>

#include "VEXKyScreenGP.h"
#include "VEXUnicodeString.h"

/// A cursor on a ruler that begins at a point: a small triangle, and beside it its value or a text.
class VEXKyFixedCursorGP : public VEXKyScreenGP {
public:
  /// Sizes are in millimetres; the value counts units along the axis.
  VEXKyFixedCursorGP(const VEXMathPoint& point, const VEXMathDirection& axis, const VEXMathDirection& side,
                     const VEXUnicodeString* text, double value, float cursorSize, float unitLength, int background);
  const VEXUnicodeString& GetText() const { return _text; }
  /// The length of a unit in the model, as last drawn.
  const std::optional<float>& GetUnitInModel() const { return _unitInModel; }

protected:
  VEXMathPointf GetAnchor() const override { return _point; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  const VEXMathPointf _point;
  const VEXMathVectorf _axis, _side;
  const float _value, _size, _unit;
  const int _background;
  VEXUnicodeString _text;
  std::optional<float> _unitInModel;
};
