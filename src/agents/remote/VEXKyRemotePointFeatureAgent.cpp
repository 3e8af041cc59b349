/*
 * Supplies a point for the mouse position, detected on an element or else lying on the compass
 * plane, and turns it into a feature on request. DecodeNotification lets the base class detect
 * first; if that finds nothing, FollowMouse computes _onTheFlyPoint and a VEXKyDataForNewPoint
 * wrapped in a result becomes the value. GetFeaturizedPoint later reads that value: it hands back
 * an existing point, or has one of the three Create methods make a feature through
 * _featuresFactory.
 */
#include "VEXKyRemotePointFeatureAgent.h"

#include "VEXCleaner.h"
#include "VEXCompanion.h"
#include "VEXFrmEditor.h"
#include "VEXIBuild.h"
#include "VEXIMfPoint.h"
#include "VEXIndicationSegment.h"
#include "VEXKyAutoDetectResult.h"
#include "VEXKyDataForNewPoint.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyStillThere.h"
#include "VEXViewer.h"
#include "VEXVueNotification.h"
#include "VEXXHContext.h"

namespace {

// The coordinates are set before the build, which needs them. Null from the factory is passed on,
// and a point without VEXIBuild is returned unbuilt.
VEXIKyPoint_var Place(const VEXIKyPoint_var& created, const VEXMathPoint& point) {
  if (!created)
    return created;
  created->SetCoordinates(point);
  if (const VEXIBuild_var unbuilt = created)
    VEXXHContext::Run([&] { unbuilt->Build(); }); // the command has it as it is
  return created;
}

} // namespace

VEXKyRemotePointFeatureAgent::VEXKyRemotePointFeatureAgent(const VEXString& name, std::uint64_t behaviour,
                                                           unsigned long filterFlags, unsigned long extraFlags)
    : VEXClass(name, VEXKyAutoDetectAcquType(0), behaviour, filterFlags, extraFlags),
      _featuresFactory(VEXIKyFeaturesFactory_var::Take(GetKyFeaturesFactory(nullptr))),
      _positionModified(new VEXKyPositionModifyNotif) {
  if (const VEXFrmEditor* editor = GetEditor())
    _compass = editor->Get3DCompass();
}

VEXKyRemotePointFeatureAgent::~VEXKyRemotePointFeatureAgent() { VEXKyRemotePointFeatureAgent::CleanUpDependencies(); }

void VEXKyRemotePointFeatureAgent::CleanUpDependencies() {
  VEXKyAutoDetectFeatureAgent::CleanUpDependencies();
  // The exchange leaves null behind, so the call from the destructor doesn't hand over the same
  // notification twice after an earlier clean-up.
  VEXCleaner::DeleteOnTransactionEnd(std::exchange(_positionModified, nullptr));
  _featuresFactory = nullptr;
}

void* VEXKyRemotePointFeatureAgent::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  const bool isClick = notification && notification->IsAKindOf(VEXActivate::ClassName());
  // Read before the base class decodes, since that may change the state. Once valued, the agent
  // answers to clicks alone, but the base class still sees the other notifications.
  const bool isValued = _valuationState == Valued;
  void* detected = VEXKyAutoDetectFeatureAgent::DecodeNotification(sender, notification);
  if (isValued && !isClick)
    return nullptr;
  if (detected || !sender || !notification)
    return detected;
  const auto underMouse = VEXGetCompanion<VEXIndicationSegment>(sender, notification);
  if (!underMouse)
    return nullptr;
  // The shown point follows the mouse on other notifications too; the value is replaced on a move
  // or a click.
  FollowMouse(underMouse->GetLine());
  if (!isClick && !notification->IsAKindOf(VEXMove::ClassName()))
    return nullptr;
  VEXPathElement toNewPoint(
      VEXVar<VEXKyDataForNewPoint>::Take(new VEXKyDataForNewPoint(_onTheFlyPoint, VEXKyPointType(0))));
  SetValue(VEXPathElement_var::Take(new VEXKyAutoDetectResult(toNewPoint, nullptr, 0, GetPathTransformation(), 0, 0)));
  if (!isClick)
    _valuationState = Hovered;
  return GetValue();
}

/// Mouse and compass are both in the scene. Where the plane is seen from its edge, or in a perspective lies behind the
/// eye, the last place is kept.
void VEXKyRemotePointFeatureAgent::FollowMouse(const VEXMathLine& mouse) {
  VEXMathPlane plane;
  if (_compass)
    _compass->GetPlane(plane);
  // The compass gives the plane its orientation but not its place, so dragging it without turning
  // it changes nothing here.
  plane.SetOrigin(VEXMathPoint());
  const VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  const VEX3DViewpoint* camera = viewer ? viewer->GetMain3DViewpoint() : nullptr;
  const auto isBehindEye = [camera](double way) { // the line of the mouse begins at the near plane
    // A way of 0 is the near plane and 1 the far plane. With the planes at 10 and 110, a way of
    // -0.2 gives 10 - 20 = -10, behind the eye, while -0.05 gives 5, before the near plane but
    // still in front of the eye.
    return camera && camera->GetProjectionType() == VEXConicProjection &&
           camera->GetNearPlane() + way * (camera->GetFarPlane() - camera->GetNearPlane()) <= 0;
  };
  double way;
  if (!Intersect(mouse, plane, VEXGetDefaultTolerance().GetIntersectionTolerance(), way) || isBehindEye(way))
    return;
  _onTheFlyPoint = VEXKyPartPlacement::GetCurrent().ToPart(mouse.EvalPoint(way));
  if (_detective)
    _detective->ShowPointOnSpace(_onTheFlyPoint);
}

// The feature

VEXBaseUnknown_var VEXKyRemotePointFeatureAgent::GetFeaturizedPoint() {
  VEXPathElement* value = GetValue();
  if (!VEXKyIsStillThere(value)) {
    HideResult();
    return {};
  }
  VEXBaseUnknown* leaf = value->GetElement(value->GetSize());
  const auto* wanted = dynamic_cast<VEXKyDataForNewPoint*>(leaf);
  if (!wanted) { // the corner of an existing point is that point
    VEXPathElement* support = GetSupportValue();
    VEXBaseUnknown* below = support ? support->GetElement(support->GetSize()) : nullptr;
    return VEXIMfPoint_var(below) ? below : leaf;
  }
  // Nothing is remembered about the feature made from here on, so asking twice with the same value
  // creates two features.
  const VEXMathPoint point = GetPathTransformation() * wanted->GetMathPoint();
  switch (static_cast<int>(wanted->GetPointType())) {
  case 0:
    return CreateCartesianPoint(point);
  case 1:
    return CreatePointOnCurve(point);
  case 2:
    return CreatePointOnSurface(point);
  default:
    return {};
  }
}

/// Null when there is none, or none any more.
VEXISpecObject_var VEXKyRemotePointFeatureAgent::GetSupportFeature() {
  if (!VEXKyIsStillThere(GetSupportValue()))
    return {};
  // FeaturizedElement gives a path that this method has to release, hence Take; the feature is its
  // last element.
  const auto support = VEXPathElement_var::Take(FeaturizedElement(GetSupportValue()));
  return support ? support->GetElement(support->GetSize()) : nullptr;
}

VEXIKyPoint_var VEXKyRemotePointFeatureAgent::CreateCartesianPoint(const VEXMathPoint& point) {
  return _featuresFactory ? Place(_featuresFactory->CreateCartesianPoint(), point) : VEXIKyPoint_var();
}

VEXIKyPoint_var VEXKyRemotePointFeatureAgent::CreatePointOnCurve(const VEXMathPoint& point) {
  const VEXISpecObject_var curve = GetSupportFeature();
  // Without a support feature the point becomes a free one at the same coordinates, so the command
  // still gets its place. Without a factory the result is null.
  if (!curve || !_featuresFactory)
    return CreateCartesianPoint(point);
  return Place(_featuresFactory->CreatePointOnCurve(curve, 0), point);
}

VEXIKyPoint_var VEXKyRemotePointFeatureAgent::CreatePointOnSurface(const VEXMathPoint& point) {
  const VEXISpecObject_var surface = GetSupportFeature();
  if (!surface || !_featuresFactory)
    return CreateCartesianPoint(point);
  const VEXIKyPoint_var created = _featuresFactory->CreatePointOnSurface();
  // The support has to be set before Place, because Place builds the feature.
  if (created)
    created->SetSupport(surface);
  return Place(created, point);
}
