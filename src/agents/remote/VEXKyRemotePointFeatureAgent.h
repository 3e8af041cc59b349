#pragma once

#include "VEXI3DCompass.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyAutoDetectFeatureAgent.h"

class VEXKyDataForNewPoint;
class VEXKyPositionModifyNotif;

/// Takes a point wherever the mouse is: on an element what is detected there, beside everything the place under the
/// mouse on the plane through the origin that lies as the compass does. A new point becomes a feature only when the
/// command asks for it.
class VEXKyRemotePointFeatureAgent
    : public VEXClass<VEXKyRemotePointFeatureAgent, VEXKyAutoDetectFeatureAgent, VEXKyFeatureImportAgent> {
public:
  VEXKyRemotePointFeatureAgent(const VEXString& name, std::uint64_t behaviour, unsigned long filterFlags,
                               unsigned long extraFlags);
  ~VEXKyRemotePointFeatureAgent() override;
  void CleanUpDependencies();

  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  VEXBaseUnknown_var GetFeaturizedPoint(); // the picked one or a new one; null without a value

private:
  void FollowMouse(const VEXMathLine&);
  VEXIKyPoint_var CreateCartesianPoint(const VEXMathPoint&);
  VEXIKyPoint_var CreatePointOnCurve(const VEXMathPoint&);
  VEXIKyPoint_var CreatePointOnSurface(const VEXMathPoint&);
  VEXISpecObject_var GetSupportFeature();

  VEXIKyFeaturesFactory_var _featuresFactory;
  VEXKyPositionModifyNotif* _positionModified;
  VEXI3DCompass_var _compass;
};
using VEXKyRemotePointFeatureAgent_var = VEXVar<VEXKyRemotePointFeatureAgent>;
