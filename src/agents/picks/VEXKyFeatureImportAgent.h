#pragma once

#include "VEXMmuPartAgent.h"

/// Takes geometry as features, also from other parts. What kinds of geometry it takes can be chosen: setting one
/// replaces the kinds before, adding one keeps them.
class VEXKyFeatureImportAgent : public VEXClass<VEXKyFeatureImportAgent, VEXMmuPartAgent> {
public:
  /// The flags say how picked elements become features.
  VEXKyFeatureImportAgent(const VEXString& name, const char* typeName, std::uint64_t behaviour,
                          unsigned long filterFlags, const VEXBaseUnknown_var& filter, unsigned long extraFlags);
  VEXKyFeatureImportAgent(const VEXKyFeatureImportAgent&) = delete;
  VEXKyFeatureImportAgent& operator=(const VEXKyFeatureImportAgent&) = delete;

  void SetPointAcq();
  void SetCurveAcq();
  void SetSurfaceAcq();
  void SetVolumeAcq();
  void SetCloudAcq();
  void SetAllGeometryAcq(); // but no clouds
  void AddPointAcq();
  void AddCurveAcq();
  void AddSurfaceAcq();
  void AddVolumeAcq();
  void AddCloudAcq();

  VEXPathElement* PrecheckPath(VEXPathElement*) override;
  /// Where the value was picked, in the edited part; E_FAIL and the origin when it comes from no view.
  HRESULT GetPickPoint(VEXMathPoint&) const;
  virtual HRESULT GetSelection(VEXSO*&); // a new set, or null without a value
  HRESULT GetModifierKey(int&);
};
using VEXKyFeatureImportAgent_var = VEXVar<VEXKyFeatureImportAgent>;
