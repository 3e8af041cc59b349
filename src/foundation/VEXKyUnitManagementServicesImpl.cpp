/*
 * Converts lengths between millimetres and the user's current unit by way of metres, the base unit
 * that the unit objects work in, and writes lengths and plain numbers as text. Init fetches the
 * length magnitude and one parameter that later calls reuse, and Clean drops both. With _on false,
 * each conversion hands its input back and needs no Init. Otherwise the mutex lets one conversion
 * run at a time.
 */
#include "VEXKyUnitManagementServicesImpl.h"

#include "VEXIKyUnitManagementServices.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXParmDictionary.h"
#include "VEXPqxNumbersDisplay.h"

const bool VEXKyUnitManagementServicesImpl::_on = VEXKyRWQLevelManager::GetUnitManagementServices();

namespace {
constexpr double metresPerMM = 0.001;
} // namespace

HRESULT VEXKyUnitManagementServicesImpl::Init() {
  if (!_on)
    return S_OK;
  _lengthMagnitude = VEXParmDictionary::LengthType();
  const VEXIPqxParmFactory_var factory = VEXParmDictionary::GetVolatileFactory();
  if (factory)
    _lengthParameter = factory->CreateLength("", 0);
  return S_OK;
}

HRESULT VEXKyUnitManagementServicesImpl::Clean() {
  _lengthParameter = nullptr;
  _lengthMagnitude = nullptr;
  return S_OK;
}

HRESULT VEXKyUnitManagementServicesImpl::GetLengthInCurrentUnit(double mm, VEXSysTSUnicodeString& text,
                                                                VEXKyUnitSuffixDisplay suffix) {
  if (!_on) {
    text.BuildFromNum(mm);
    return S_OK;
  }
  const std::lock_guard lock(_mutex);
  if (!_lengthParameter)
    return E_FAIL;
  // Setting the value and reading its text must stay under one lock, because the parameter is
  // shared: another thread could otherwise put its own length in between. 25 mm is set as 0.025.
  _lengthParameter->SetValue(mm * metresPerMM);
  text = suffix == VEXKyWithoutUnitSuffix ? _lengthParameter->GetTextWithoutUnit() : _lengthParameter->GetText();
  return S_OK;
}

HRESULT VEXKyUnitManagementServicesImpl::GetLengthInCurrentUnit(double mm, double& length) {
  if (!_on) {
    length = mm;
    return S_OK;
  }
  const std::lock_guard lock(_mutex);
  if (const VEXIPqxUnit_var unit = _lengthMagnitude ? _lengthMagnitude->GetCurrentUnit() : nullptr)
    length = unit->FromBase(mm * metresPerMM);
  return S_OK;
}

HRESULT VEXKyUnitManagementServicesImpl::GetLengthInMM(double length, double& mm) {
  if (!_on) {
    mm = length;
    return S_OK;
  }
  const std::lock_guard lock(_mutex);
  // The way back: one inch gives 0.0254 from ToBase, and divided by 0.001 that is 25.4 mm.
  if (const VEXIPqxUnit_var unit = _lengthMagnitude ? _lengthMagnitude->GetCurrentUnit() : nullptr)
    mm = unit->ToBase(length) / metresPerMM;
  return S_OK;
}

HRESULT VEXKyUnitManagementServicesImpl::GetNumberInCurrentNumericalNotation(double value,
                                                                             VEXSysTSUnicodeString& text) {
  if (!_on) {
    text.BuildFromNum(value);
    return S_OK;
  }
  const std::lock_guard lock(_mutex);
  // The magnitude only decides the number of decimals here; the value itself is not converted.
  const VEXUnicodeString written =
      VEXPqxNumbersDisplay::DoubleToUString(value, VEXPqxNumbersDisplay::GetRWDecimalsNbProperty(_lengthMagnitude),
                                            VEXPqxNumbersDisplay::GetShowTrailingZerosProperty());
  if (!written.IsEmpty())
    text = written;
  return S_OK;
}

VEXBaseUnknown* CreateTIEVEXIKyUnitManagementServicesVEXKyUnitManagementServicesImpl(VEXBaseUnknown* services) {
  return new TIEVEXIKyUnitManagementServices<VEXKyUnitManagementServicesImpl>(services);
}
