#pragma once

#include "VEXKyScreenGP.h"

/// An arc of constant radius on the screen about a point of the model, with as many points as the zoom asks for.
class VEXKy3DArcCircleGP : public VEXKyScreenGP {
public:
  /// The radius in millimetres, the angles in radians from the reference about the normal. It turns forwards from the
  /// start to the end.
  VEXKy3DArcCircleGP(const VEXMathPointf& centre, const VEXMathVectorf& normal, float radius,
                     const VEXMathVectorf& reference, float startAngle, float endAngle);

  double GetStart() const { return _start; }
  double GetAngle() const { return _angle; }
  /// The place at an angle and so many millimetres from the centre.
  VEXMathPointf GetPoint(const VEXKyScreenFrame&, double angle, double distance) const;

protected:
  VEXMathPointf GetAnchor() const override { return _centre; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  const VEXMathPointf _centre;
  const VEXMathDirectionf _x, _y;
  const float _radius;
  const double _start, _angle;
};
