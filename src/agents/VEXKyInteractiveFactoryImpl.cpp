/*
 * Builds selection agents and body representations on request and hands out the shared settings,
 * each through an output parameter with an HRESULT.
 */
#include "VEXKyInteractiveFactoryImpl.h"

#include <cstring>

#include "VEXElementAndSupportSelAgent.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyMultiSegmentBodyRep.h"

HRESULT VEXKyInteractiveFactoryImpl::CreateFeatureAndSupportsSelectionAgent(
    VEXDialogAgent*& agent, const VEXString& name, unsigned options, const char* type, std::uint64_t behaviour,
    unsigned long mode, const VEXBaseUnknown_var&, unsigned long extra) {
  // Cleared first, so an unknown or null type leaves null along with E_FAIL.
  agent = nullptr;
  const bool isCurve = type && !std::strcmp(type, VEXCurve::ClassName());
  if (!isCurve && !(type && !std::strcmp(type, VEXVertex::ClassName())))
    return E_FAIL;
  agent = new VEXElementAndSupportSelAgent(name, isCurve ? VEXCurveOnSurfaces : VEXPointOnCurves, options, mode,
                                           behaviour, extra);
  return S_OK;
}

HRESULT VEXKyInteractiveFactoryImpl::GetVorlineSettings(VEXCallbackManager*& settings) {
  // The temporary holds a reference and Give passes it on to the caller, who has to release it.
  settings = VEXVar<VEXCallbackManager>(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()).Give();
  return settings ? S_OK : E_FAIL;
}

HRESULT VEXKyInteractiveFactoryImpl::Create3DRepOnBody(VEX3DRep*& rep, const VEXBody* body, int, int,
                                                       unsigned char flagA, unsigned char flagB) {
  if (!body)
    return E_FAIL;
  // The flags become bits: A alone gives 4, B alone 8, both 12.
  rep = new VEXKyMultiSegmentBodyRep(const_cast<VEXBody*>(body), (flagA ? 4 : 0) | (flagB ? 8 : 0), 1);
  return S_OK;
}
