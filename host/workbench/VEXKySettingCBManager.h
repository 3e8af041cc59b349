#pragma once

#include "VEXCallbackManager.h"

/// Base of the settings object: the events by which it tells other libraries of a changed setting.
class VEXKySettingCBManager : public VEXClass<VEXKySettingCBManager, VEXCallbackManager> {
public:
  static const char* const AttenuateSpeedModification;
  static const char* const AutoDetectSnapModification;
  static const char* const ContinuityShowModification;
  static const char* const ControlPointShowModification;
  static const char* const CouplingPointShowModification;
  static const char* const DashboardStyleModification;
  static const char* const KeepOriginalModification;
  static const char* const MultiModification;
  static const char* const NewOpenBodyModification;
  static const char* const OrderShowModification;
  static const char* const TemporyAnalysisModification;
  static const char* const TensionShowModification;
};
