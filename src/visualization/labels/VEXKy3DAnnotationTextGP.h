#pragma once

#include "VEXAnchorPoint.h"
#include "VEXKyLabelShift.h"
#include "VEXKyScreenGP.h"
#include "VEXUnicodeString.h"

/// A label that lies off its point, with an arrow back to the point on demand. Shifted along a direction of the model,
/// it turns to its point the side that is nearest as seen, at each draw.
class VEXKy3DAnnotationTextGP : public VEXKyScreenGP {
public:
  VEXKy3DAnnotationTextGP(const VEXMathPoint& point, const VEXUnicodeString& text, const VEXKyLabelShift&,
                          VEXAnchorPoint, float size, int background, unsigned char withLeader);
  VEXKy3DAnnotationTextGP(const VEXMathPoint& point, const VEXUnicodeString& text, const VEXMathDirection2D& onScreen,
                          int shift, VEXAnchorPoint anchor, float size, int background, unsigned char withLeader)
      : VEXKy3DAnnotationTextGP(point, text, {onScreen, shift}, anchor, size, background, withLeader) {}
  VEXKy3DAnnotationTextGP(const VEXMathPoint& point, const VEXUnicodeString& text, const VEXMathDirection& inModel,
                          int shift, VEXAnchorPoint anchor, float size, int background, unsigned char withLeader)
      : VEXKy3DAnnotationTextGP(point, text, {inModel, shift}, anchor, size, background, withLeader) {}

  void SetShift(const VEXKyLabelShift& shift) { _shift = shift; }
  void SetShiftDatas(const VEXMathDirection2D& onScreen, int length) { _shift.Set(onScreen, length); }
  void SetShiftDatas(const VEXMathDirection& inModel, int length) { _shift.Set(inModel, length); }

protected:
  VEXMathPointf GetAnchor() const override { return _point; }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  VEXMathVector2Df FindWay(const VEXKyScreenFrame&);

  const VEXMathPointf _point;
  const VEXUnicodeString _text;
  VEXKyLabelShift _shift;
  VEXAnchorPoint _anchor;
  const float _size;
  const int _background;
  const bool _hasLeader;
};
