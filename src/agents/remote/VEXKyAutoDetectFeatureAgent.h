#pragma once

#include <optional>

#include "VEXKyAutoDetective.h"
#include "VEXKyOnTheFlyFeatureAgent.h"
#include "VEXKySettingEar.h"
#include "VEXMathLine.h"

class VEXKyGlobalUserSettings;

/// Takes a position or an edge on what is under the mouse and marks it on the way, as the snap setting of the user
/// wants it. Its value is a detection result, which leads to the support too.
class VEXKyAutoDetectFeatureAgent : public VEXKyOnTheFlyFeatureAgent {
public:
  VEXKyAutoDetectFeatureAgent(const VEXString& name, VEXKyAutoDetectAcquType, std::uint64_t behaviour,
                              unsigned long featurizationMode, unsigned long extraFlags);
  ~VEXKyAutoDetectFeatureAgent() override;
  void CleanUpDependencies();

  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override;
  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  VEXPathElement* CheckPath(VEXPathElement*, int mode) override;
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override; // null for what is no detection result
  void PutIntoPSO() override;
  void PutIntoHSO() override;
  void RemoveFromHSO() override;

  VEXPathElement* GetSupportValue() const; // the way to the support of the value; no reference added

protected:
  void HideResult();

  VEXKyAutoDetective_var _detective; // null after the clean-up
  VEXMathPoint _detectedPoint;       // by the last detection, in the space of the picked feature

private:
  void SnappingModification(const char* event, void* publisher, VEXNotification*, void* data, int id);
  VEXPathElement* Detect(VEXPathElement*);
  void FollowMouse(VEXPathElement* picked, const VEXMathTransformation& toPart);
  void Tell(VEXPathElement* result, VEXPathElement* support);

  std::optional<VEXMathLine> _mouse; // in the edited part; none when nobody points
  VEXKyGlobalUserSettings* _settings;
  VEXKySettingEar _settingsEar;
  int _snapMode = 0;
  const VEXKyAutoDetectAcquType _type;
};
using VEXKyAutoDetectFeatureAgent_var = VEXVar<VEXKyAutoDetectFeatureAgent>;
