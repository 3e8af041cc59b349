#pragma once

#include "VEXClass.h"
#include "VEXString.h"

class VEX3DRep;
class VEXBody;
class VEXCallbackManager;
class VEXDialogAgent;

/// Makes interactive pieces of this library for others that do not link to it.
class VEXKyInteractiveFactoryImpl : public VEXClass<VEXKyInteractiveFactoryImpl, VEXBaseUnknown> {
public:
  /// For curves with their surfaces ("VEXCurve") or points with their curves ("VEXVertex").
  HRESULT CreateFeatureAndSupportsSelectionAgent(VEXDialogAgent*&, const VEXString& name, unsigned options,
                                                 const char* type, std::uint64_t behaviour, unsigned long mode,
                                                 const VEXBaseUnknown_var&, unsigned long extra);
  HRESULT GetVorlineSettings(VEXCallbackManager*&); // with a reference
  virtual HRESULT Create3DRepOnBody(VEX3DRep*&, const VEXBody*, int, int, unsigned char flagA, unsigned char flagB);
};
