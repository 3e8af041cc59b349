#include "VEXKyPointOnCloud.h"

#include "VEXCldBody.h"
#include "VEXCldProjectionManager.h"
#include "VEXCloudOfPoints.h"
#include "VEXMathPlane.h"
#include "VEXXHContext.h"

std::unique_ptr<VEXKyPointSupport> VEXKyPointOnCloud::Create(VEXGeometry* geometry) {
  const bool isCloud = dynamic_cast<VEXCloudOfPoints*>(geometry) || dynamic_cast<VEXCldBody*>(geometry);
  return isCloud ? std::make_unique<VEXKyPointOnCloud>(geometry) : nullptr;
}

VEXKyPointOnCloud::VEXKyPointOnCloud(VEXGeometry* cloud) : VEXKyFreePoint(cloud, {}) {
  VEXCldProjectionManager::Load(cloud);
}

VEXKyPointOnCloud::~VEXKyPointOnCloud() { VEXCldProjectionManager::Unload(_geometry); }

bool VEXKyPointOnCloud::Place(VEXKyTranslatedPoint& point, const VEXKyPlace& place) {
  const VEXMathPoint wanted = std::get<VEXMathPoint>(place);
  VEXMathPoint foot = wanted;
  VEXMathVector normal;
  bool isFound = false;
  VEXXHContext::Run([&] { isFound = VEXCldProjectionManager::Project(wanted, _geometry, foot, normal); });
  const VEXMathPlane tangent(isFound ? foot : wanted, VEXMathDirection(normal));
  point.SetDirections(tangent.GetFirstDirection(), tangent.GetSecondDirection());
  return VEXKyFreePoint::Place(point, tangent.GetOrigin());
}

void VEXKyPointOnCloud::MoveBy(VEXKyTranslatedPoint& point, const VEXMathVector& way, bool) {
  _place = point._Axis.GetOrigin() + way;
}

void VEXKyPointOnCloud::SnapTo(VEXKyPointTranslator&, const VEXMathPoint& target, short, const VEXCurve_var&,
                               VEXMathPoint& result, VEXKyPlace& place) const {
  place = result = target;
}
