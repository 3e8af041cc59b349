/*
 * Remembers where in the plane the pointer was last, while the notifications go on to
 * VEXIndicator.
 */
#pragma once

#include "VEX2DViewpoint.h"
#include "VEXIndicator.h"

class VEX2DIndicator : public VEXClass<VEX2DIndicator, VEXIndicator> {
public:
  VEX2DIndicator(VEXCommand* father, const VEXString& name, VEX2DViewpoint* viewpoint, int = 1, int = 1)
      : VEXClass(father, name, viewpoint) {}

  const VEXMathPoint2D& GetIndication() const { return _indication; } // where the pointer was last, in model units
  void Tell(VEXVueNotification& notification, VEXVueSender& part) override {
    // A notification without an act leaves the last place as it was. It is set before the base
    // class is told, so it is already current there.
    if (const VEXViewAct* act = notification.GetAct())
      _indication = {act->GetLine().GetOrigin().x, act->GetLine().GetOrigin().y};
    VEXIndicator::Tell(notification, part);
  }

private:
  VEXMathPoint2D _indication;
};
