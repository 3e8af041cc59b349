#pragma once

#include "VEX3DRep.h"
#include "VEXKy3DAnnotationTextGP.h"
#include "VEXKyPrimitiveRep.h"

/// A label at a point of the model. Its shift is in millimetres of the screen, along a direction of the screen or of
/// the model; null keeps the direction that it had.
class VEXKy3DAnnotationTextRep
    : public VEXClass<VEXKy3DAnnotationTextRep, VEXKyPrimitiveRep<VEX3DRep, VEXKy3DAnnotationTextGP>, VEX3DRep> {
public:
  VEXKy3DAnnotationTextRep(const VEXMathPoint& point, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                           const VEXMathDirection2D* onScreen, int shift, int background, unsigned char withLeader) {
    Modify(point, text, anchor, onScreen, shift, background, withLeader);
  }
  VEXKy3DAnnotationTextRep(const VEXMathPoint& point, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                           const VEXMathDirection* inModel, int shift, int background, unsigned char withLeader) {
    Modify(point, text, anchor, inModel, shift, background, withLeader);
  }

  void Modify(const VEXMathPoint& point, const VEXUnicodeString& text, VEXAnchorPoint,
              const VEXMathDirection2D* onScreen, int shift, int background, unsigned char withLeader);
  void Modify(const VEXMathPoint& point, const VEXUnicodeString& text, VEXAnchorPoint, const VEXMathDirection* inModel,
              int shift, int background, unsigned char withLeader);
  void Modify(const VEXMathPoint&);
  void SetText(const VEXUnicodeString&); // takes the leader away
  void SetShiftDatas(const VEXMathDirection2D& onScreen, int length) {
    _shift.Set(onScreen, length);
    MoveLabel();
  }
  void SetShiftDatas(const VEXMathDirection& inModel, int length) {
    _shift.Set(inModel, length);
    MoveLabel();
  }

  void DrawShading(VEXRender&, int) override;

private:
  void Build();
  void MoveLabel();
  void SetReach();

  VEXMathPoint _point;
  VEXUnicodeString _text;
  VEXAnchorPoint _anchor = VEXBottomLeft;
  VEXKyLabelShift _shift;
  int _background = 0;
  unsigned char _withLeader = 0;
};
