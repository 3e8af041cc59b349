#include "VEXKyPointerAcquisition.h"

#include "VEXCompanion.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"
#include "VEXIndicationSegment.h"
#include "VEXTolerance.h"
#include "VEXViewer.h"
#include "VEXVueNotification.h"

namespace {
const VEX3DViewpoint* GetCurrentCamera() {
  const VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  VEXFrmWindow* window = layout ? layout->GetCurrentWindow() : nullptr;
  const VEXViewer* viewer = window ? window->GetViewer() : nullptr;
  return viewer ? viewer->GetMain3DViewpoint() : nullptr;
}
} // namespace

VEXNotifPropagationMode VEXKyPointerAcquisition::AnalyseNotification(VEXCommand* sender,
                                                                     VEXNotification* notification) {
  if (!sender || !notification || !notification->IsAKindOf(VEXMove::ClassName()))
    return VEXNotifTransmit;
  const auto underMouse = VEXGetCompanion<VEXIndicationSegment>(sender, notification);
  const VEX3DViewpoint* camera = GetCurrentCamera();
  if (!underMouse || !camera)
    return VEXNotifTransmit;
  const VEXMathDirection sight(camera->GetSightDirection()), up(camera->GetUpDirection());
  _projection = camera->GetProjectionType();
  _eye = VEXMathPoint(camera->GetOrigin());
  _plane = VEXMathPlane(_eye + sight * ((camera->GetNearPlane() + camera->GetFarPlane()) * 0.5), sight ^ up, up);
  _u = _v = 0;
  double way;
  Intersect(underMouse->GetLine(), _plane, VEXGetDefaultTolerance().GetIntersectionTolerance(), way, &_u, &_v);
  Accept();
  return VEXNotifDontTransmit;
}

void VEXKyPointerAcquisition::GetData(VEXMathPlane& plane, double& u, double& v, VEXMathPoint& eye,
                                      VEXProjectionType& type) const {
  plane = _plane;
  u = _u;
  v = _v;
  eye = _eye;
  type = _projection;
}
