/*
 * Helpers that the labels share, for their background, anchor, width, text and arrow.
 * VEXKyDrawLabel asks VEXKyGetLabelBackground at each draw, so a changed user setting shows at the
 * next one.
 */
#include "VEXKyLabels.h"

#include "VEXKyGlobalUserSettings.h"
#include "VEXKyLightOff.h"
#include "VEXKyScreenFrame.h"

int VEXKyGetLabelBackground(int wanted) {
  // Stays 0 when there are no settings, and the wanted background is then used.
  int transparent = 0;
  if (VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings())
    settings->Get3DTagsTransparentBackgroundMode(transparent);
  return transparent == 1 ? 0 : wanted;
}

VEXAnchorPoint VEXKyGetAnchorBeside(double toTheRight, double upwards) {
  // Straight directions are tested first and give the middle of a side, the rest a corner: (0.8,
  // -0.6) gives VEXTopLeft. A zero direction falls through to VEXTopRight.
  constexpr double whole = 1 - 1e-6; // directions of a turned view are that exact
  if (toTheRight >= whole)
    return VEXMiddleLeft;
  if (toTheRight <= -whole)
    return VEXMiddleRight;
  if (upwards >= whole)
    return VEXBottomCenter;
  if (upwards <= -whole)
    return VEXTopCenter;
  if (toTheRight < 0 && upwards > 0)
    return VEXBottomRight;
  if (toTheRight > 0)
    return upwards > 0 ? VEXBottomLeft : VEXTopLeft;
  return VEXTopRight;
}

void VEXKyDrawLabel(VEXRender& render, const VEXMathPointf& at, const VEXUnicodeString& text, VEXAnchorPoint anchor,
                    int background) {
  const VEXKyLightOff lightOff(render);
  render.Draw3DText(&at.x, text, anchor, 0, VEXKyGetLabelBackground(background));
}

float VEXKyGetWidthOfLabel(const VEXUnicodeString& text) {
  constexpr float widthOfCharacter = 2;
  return widthOfCharacter * static_cast<float>(text.GetLength());
}

void VEXKyDrawLeader(VEXRender& render, const VEXKyScreenFrame& frame, const VEXMathVector2Df& offset) {
  constexpr float headLength = 2, halfHeadWidth = 0.5f;
  // The offset must not be zero, since it is divided by its length.
  const VEXMathVector2Df way = offset / offset.Norm(), across(-way.y * halfHeadWidth, way.x * halfHeadWidth);
  const VEXMathPointf neck = frame.GetPoint(way * headLength);
  // One stroke draws it all, passing the neck twice to close the head. For the offset (10, 0) it
  // runs from there to (2, 0), (2, 0.5), the tip at the point, (2, -0.5) and back to (2, 0).
  const VEXMathPointf line[] = {frame.GetPoint(offset),
                                neck,
                                frame.GetPoint(way * headLength + across),
                                frame.at,
                                frame.GetPoint(way * headLength - across),
                                neck};
  render.DrawPolyline(&line[0].x, std::size(line));
}
