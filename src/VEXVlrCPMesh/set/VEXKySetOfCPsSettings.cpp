// What the command starts with next time.

#include "VEXKyCPButtons.h"
#include "VEXKySetOfCPs.h"
#include "VEXSettingRepository.h"

namespace {

// One table serves both loading and saving, so an option entered here is read, checked and written
// without further code. The bounds belong to the accepted range.
constexpr struct Option {
  const char* key;
  int id, byDefault, lowest, highest; // supports and filters by the panel's buttons
} options[] = {
    {"Support", VEXKyCPSupportId, 0, 0, 5},
    {"DiffusionLaw", VEXKyCPDiffusionLawId, 0, VEXKyCPNoLaw, VEXKyCPBellLaw},
    {"LinkLaws", VEXKyCPLinkLawsId, 2, 1, 2},
    {"CrossDiffusionLaw", VEXKyCPCrossDiffusionLawId, VEXKyCPNoLaw, VEXKyCPNoLaw, VEXKyCPBellLaw},
    {"ManipulationFilter", VEXKyCPFilterId, 0, 0, 2},
    {"DisplayInflexions", VEXKyCPInflexionsId, 0, 0, 1},
    {"DisplayDeviation", VEXKyCPDeviationId, 0, 0, 1},
    {"DisplayHarmonizationPlane", VEXKyCPHarmonizationPlaneId, 0, 0, 1},
    {"Global", VEXKyCPGlobalId, 0, 0, 1},
};

// Only support and filter are translated into buttons; other values pass through as they are.
int ToButton(int id, int value) {
  return id == VEXKyCPSupportId  ? VEXKyCPFindButton(VEXKyCPSupportOfButton, value)
         : id == VEXKyCPFilterId ? VEXKyCPFindButton(VEXKyCPFilterOfButton, value)
                                 : value;
}

} // namespace

HRESULT VEXKySetOfCPs::LoadSettings() {
  auto* repository = VEXSettingRepository::GetRepository(_repositoryName);
  if (!repository || !_edited.GetParameters())
    return E_FAIL;
  for (const Option& option : options) {
    int value = option.byDefault;
    repository->ReadSetting(option.key, &value);
    // A value out of range isn't moved to the nearest bound but replaced by the default: 0 for
    // "LinkLaws" becomes 2, not 1.
    const bool makesSense = value >= option.lowest && value <= option.highest;
    _edited.GetParameters()->SetParameter(option.id, makesSense ? value : option.byDefault);
  }
  return S_OK;
}

HRESULT VEXKySetOfCPs::SaveSettings() {
  constexpr int filterOfNobody = 2;
  auto* repository = VEXSettingRepository::GetRepository(_repositoryName);
  if (!repository)
    return E_FAIL;
  for (const Option& option : options) {
    // Written if the parameter can't be read. The filter then gets 2 instead of the table's 0,
    // which LoadSettings accepts as its highest value.
    int value = option.id == VEXKyCPFilterId ? filterOfNobody : option.byDefault, stored = 0;
    if (_edited.GetParameters() && SUCCEEDED(_edited.GetParameters()->GetParameter(option.id, stored)))
      value = ToButton(option.id, stored);
    repository->WriteSetting(option.key, &value);
  }
  // Stands outside the table because BuildPanel reads this setting itself, and LoadSettings
  // doesn't.
  const int mode = GetModificationMode();
  repository->WriteSetting("ModificationMode", &mode);
  repository->SaveRepository();
  return S_OK;
}
