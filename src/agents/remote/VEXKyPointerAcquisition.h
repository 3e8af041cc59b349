#pragma once

#include "VEX3DViewpoint.h"
#include "VEXDialogAgent.h"
#include "VEXMathPlane.h"

/// Valued by each move of the mouse with its place on a plane that faces the eye, halfway through the view. All is in
/// the scene.
class VEXKyPointerAcquisition : public VEXDialogAgent {
public:
  explicit VEXKyPointerAcquisition(const VEXString& name) : VEXDialogAgent(name) {}

  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;
  void GetData(VEXMathPlane& plane, double& u, double& v, VEXMathPoint& eye, VEXProjectionType& type) const;

private:
  VEXMathPoint _eye;
  VEXMathPlane _plane;
  VEXProjectionType _projection = VEXParallelProjection;
  double _u = 0, _v = 0;
};
using VEXKyPointerAcquisition_var = VEXVar<VEXKyPointerAcquisition>;
