#pragma once

#include "VEXAnchorPoint.h"
#include "VEXKyScreenGP.h"
#include "VEXUnicodeString.h"

/// A circle of constant size that faces the eye, with a text beside it on demand.
class VEXKyCircleOnScreenGP : public VEXKyScreenGP {
public:
  VEXKyCircleOnScreenGP(const VEXMathPoint& centre, float radiusInMillimetres)
      : _centre(centre), _radius(radiusInMillimetres) {}
  void SetOrigin(const VEXMathPoint& centre) { _centre = VEXMathPointf(centre); }
  // The text lies in a direction of the screen, to the right and upwards, or of the model.
  void AssociateText(const VEXUnicodeString&, const VEXMathDirection2D&);
  void AssociateText(const VEXUnicodeString&, const VEXMathDirection&);

protected:
  VEXMathPointf GetAnchor() const override { return _centre; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;
  VEXAnchorPoint ComputeTextPosition(double toTheRight, double upwards);

private:
  VEXMathPointf _centre;
  const float _radius;
  VEXUnicodeString _text;
  bool _isTextOnScreen = false; // which of the two directions counts
  VEXMathVector2D _onScreen;
  VEXMathVectorf _inModel;
};
