#pragma once

#include "VEX3DRep.h"
#include "VEXKyFixedCursorGP.h"
#include "VEXKyPrimitiveRep.h"

/// A cursor on a ruler, of constant size on the screen. It stands on one side of its axis; when the two directions are
/// not orthogonal, nothing is built or changed.
class VEXKyFixedCursorRep : public VEXKyPrimitiveRep<VEX3DRep, VEXKyFixedCursorGP> {
public:
  VEXKyFixedCursorRep(const VEXMathPoint& point, const VEXMathDirection& axis, const VEXMathDirection& side,
                      double value, const VEXUnicodeString* text, float cursorSize, float unitLength)
      : _size(cursorSize), _unit(unitLength) {
    Modify(point, axis, side, value, text);
  }
  void Modify(const VEXMathPoint&, const VEXMathDirection& axis, const VEXMathDirection& side, double value,
              const VEXUnicodeString* text); // null: the value
  double GetLengthInModelUnit();             // of one unit, as last drawn; -1 before the first time
  void SetPickingRenderOnly(unsigned char on) { _forPicksOnly = on != 0; } // it can be hit but is not seen

  void DrawShading(VEXRender&, int) override;

private:
  const float _size, _unit; // millimetres
  double _unitInModel = -1;
  bool _forPicksOnly = false;
};
