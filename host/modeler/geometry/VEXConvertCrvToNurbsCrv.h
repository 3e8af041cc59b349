#pragma once

#include "VEXCurveConversion.h"

/// The same curve as a NURBS curve. Conics then run at another pace between their ends.
class VEXConvertCrvToNurbsCrv : public VEXCurveConversion {
public:
  VEXConvertCrvToNurbsCrv(VEXGeoFactory*, VEXCurve*);
  void SetOption(int option) { _option = option; } // below 0: points keep their parameters, conics are fitted then

protected:
  VEXKernelRef Convert() const override;

private:
  bool KeepsParameters(const VEXKernelRef& spline) const;
  int _option = 0;
};

VEXConvertCrvToNurbsCrv* CreateConvertCrvToNurbsCrv(VEXGeoFactory*, VEXCurve*, VEXSkillValue);
