#pragma once

#include "VEXKyScreenGP.h"
#include "VEXUnicodeString.h"

/// An angle at a point: an arc of constant size on the screen, from a side about a normal, with an arrow head at its
/// end and a text beside its middle on demand.
class VEXKyFixedAngleGP : public VEXKyScreenGP {
public:
  /// The size is the radius; like the offset of the arc from the point it is in millimetres. No text when null.
  VEXKyFixedAngleGP(const VEXMathPoint& point, const VEXMathVector& normal, const VEXMathVector& startSide,
                    double degrees, const char* text, float size, const VEXMathVector& offset, unsigned char withArrow);

protected:
  VEXMathPointf GetAnchor() const override { return _point; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  const VEXMathPointf _point;
  const VEXMathVectorf _offset;
  const VEXMathVectorf _startSide, _acrossSide, _bisector;
  const double _angle; // radians
  const float _size;
  const VEXUnicodeString _text;
  const bool _hasArrow;
};
