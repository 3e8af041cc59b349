#pragma once

#include "VEXIPqxParm.h"
#include "VEXKyUnitSuffixDisplay.h"
#include "VEXMutex.h"

/// Converts between the model's millimetres and the user's unit of length. Only when the variable
/// "VEXKyUnitManagementServices" was defined as the library was loaded; otherwise values pass unchanged.
class VEXKyUnitManagementServicesImpl : public VEXClass<VEXKyUnitManagementServicesImpl, VEXBaseUnknown> {
public:
  HRESULT Init(); // neither this nor Clean while another thread converts
  HRESULT Clean();
  HRESULT GetLengthInCurrentUnit(double lengthInMM, VEXSysTSUnicodeString& text, VEXKyUnitSuffixDisplay);
  HRESULT GetLengthInCurrentUnit(double lengthInMM, double& length);
  HRESULT GetLengthInMM(double length, double& lengthInMM);
  HRESULT GetNumberInCurrentNumericalNotation(double value, VEXSysTSUnicodeString& text);

private:
  static const bool _on;

  VEXIPqxMagnitude_var _lengthMagnitude;
  VEXIPqxParm_var _lengthParameter;
  VEXMutex _mutex;
};
VEXBaseUnknown* CreateTIEVEXIKyUnitManagementServicesVEXKyUnitManagementServicesImpl(VEXBaseUnknown*);
