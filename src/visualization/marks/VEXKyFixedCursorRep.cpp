/*
 * Builds a new cursor on each Modify with orthogonal directions, and carries over the length of a
 * unit that the previous one learned when it was drawn.
 */
#include "VEXKyFixedCursorRep.h"

#include "VEXKyLabels.h"
#include "VEXRender.h"

void VEXKyFixedCursorRep::Modify(const VEXMathPoint& point, const VEXMathDirection& axis, const VEXMathDirection& side,
                                 double value, const VEXUnicodeString* text) {
  if (!axis.IsOrthogonal(side))
    return;
  // Must come before Hold, after which the old cursor can no longer be asked.
  GetLengthInModelUnit(); // the new cursor knows it only when it is drawn
  auto* cursor = new VEXKyFixedCursorGP(point, axis, side, text, value, _size, _unit, 0);
  Hold(cursor);
  constexpr float gap = 3;
  // The value may be negative: -4 with unit 10 and size 5 gives 40 + 10 + 3 = 53, plus the label.
  const double reach =
      _unit * std::max(1.0, std::abs(value)) + 2 * _size + gap + VEXKyGetWidthOfLabel(cursor->GetText());
  SetBoundingElement({VEXMathPointf(point), 0, static_cast<float>(reach)});
}

double VEXKyFixedCursorRep::GetLengthInModelUnit() {
  // A cursor not drawn yet has no length, so the last known one stays.
  if (const auto* cursor = Get<VEXKyFixedCursorGP>())
    _unitInModel = cursor->GetUnitInModel().value_or(_unitInModel);
  return _unitInModel;
}

void VEXKyFixedCursorRep::DrawShading(VEXRender& render, int second) {
  if (!_forPicksOnly || render.IsPicking())
    VEXKyPrimitiveRep::DrawShading(render, second);
}
