#pragma once

#include "VEXMathPoint.h"

class VEX3DViewpoint;
class VEXRender;

/// The screen as it is seen at a point of the model. What has a size on the screen is built with it, at each draw anew.
class VEXKyScreenFrame {
public:
  VEXKyScreenFrame(const VEXRender&, const VEX3DViewpoint&, const VEXMathPointf& at);
  VEXKyScreenFrame(const VEX3DViewpoint&, const VEXMathPointf& at, float millimetre);

  /// So many millimetres of the screen to the right and upwards, as an offset in the model.
  VEXMathVectorf GetOffset(float toTheRight, float upwards) const {
    return right * (toTheRight * millimetre) + up * (upwards * millimetre / stretch);
  }
  VEXMathPointf GetPoint(float toTheRight, float upwards) const { return at + GetOffset(toTheRight, upwards); }
  VEXMathPointf GetPoint(const VEXMathVector2Df& offset) const { return GetPoint(offset.x, offset.y); }
  /// An offset in the model laid into the plane of the screen, and as short as it has to be where the view is
  /// stretched.
  VEXMathVectorf LayDown(VEXMathVectorf offset) const;
  /// The same, but what goes into the screen still does.
  VEXMathVectorf Squeeze(const VEXMathVectorf& offset) const { return LayDown(offset) + sight * (offset * sight); }
  /// What of a direction of the model is seen: to the right and upwards.
  VEXMathVector2Df GetSeen(const VEXMathVectorf& direction) const { return {direction * right, direction * up}; }
  /// Where a direction of the model is seen to go, as a unit vector; a null one when it points at the eye.
  VEXMathVector2D GetWay(const VEXMathDirection&) const;
  /// A unit vector of the model as it is seen to point where the view is stretched; it leans into the screen as before.
  VEXMathVector2Df GetSeenStretched(const VEXMathVectorf& unit) const;
  void DrawCircle(VEXRender&, float radiusInMillimetres, const VEXMathVector2Df& aside = {}) const;

  const VEXMathPointf at;
  const VEXMathDirectionf sight, up, right; // the first goes into the scene
  const float stretch;                      // exactly 1 where the view is not stretched
  const float millimetre;                   // its length in the model, to the right
};
