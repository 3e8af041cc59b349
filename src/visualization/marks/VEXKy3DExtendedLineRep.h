#pragma once

#include <optional>

#include "VEX3DLineGP.h"
#include "VEX3DRep.h"
#include "VEXKyHiddenAreaGP.h"
#include "VEXKyPrimitiveRep.h"

/// A line between two points of the model, with a hidden area around its middle.
class VEXKy3DExtendedLineRep
    : public VEXClass<VEXKy3DExtendedLineRep, VEXKyPrimitiveRep<VEX3DRep, VEX3DLineGP, VEXKyHiddenAreaGP>, VEX3DRep> {
public:
  VEXKy3DExtendedLineRep() = default;
  VEXKy3DExtendedLineRep(const VEXMathPoint& first, const VEXMathPoint& second, float areaInMillimetres) {
    Modify(first, second, areaInMillimetres);
  }

  void Modify(const VEXMathPoint& first, const VEXMathPoint& second, float areaInMillimetres);
  void GetDirection(VEXMathDirection& direction) const { direction = _second - _first; }
  void WorkWithHidenArea(int on);     // 0 takes the area away at once; 1 brings it back with the next Modify
  void WorkWithPickableLine(int on) { // 0: nothing but the area can be hit
    _isLinePickable = on != 0;
  }

  // Further points for whoever shows the line; they are not drawn. The centre starts where that of the line is first
  // shown, and stays.
  void GetAbsolutePosition(VEXMathPoint& first, VEXMathPoint& second) const {
    first = _absoluteFirst, second = _absoluteSecond;
  }
  void SetAbsolutePosition(const VEXMathPoint& first, const VEXMathPoint& second) {
    _absoluteFirst = first, _absoluteSecond = second;
  }
  VEXMathPoint GetAbsoluteCenter() const { return _absoluteCentre.value_or(VEXMathPoint()); }
  void SetAbsoluteCenter(const VEXMathPoint& centre) { _absoluteCentre = centre; }

  void DrawShading(VEXRender&, int) override;

private:
  VEXMathPoint _first, _second, _absoluteFirst, _absoluteSecond;
  std::optional<VEXMathPoint> _absoluteCentre;
  bool _hasArea = true, _isLinePickable = true;
};
