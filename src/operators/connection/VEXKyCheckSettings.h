#pragma once

#include <type_traits>

#include "VEXResult.h"
#include "VEXSoftwareConfiguration.h"

/// What the operators that check a connection are told. The configuration is counted or not, as its type says.
template <class Configuration> class VEXKyCheckSettings {
public:
  HRESULT SetTypeOfEvaluation(int type) { // 7 unless set, 8 more asks for the overlaps
    _evaluation = type;
    return S_OK;
  }
  HRESULT SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) {
    _configuration = configuration;
    return S_OK;
  }
  HRESULT
  GetSoftwareConfiguration(VEXSoftwareConfiguration*& configuration) const requires std::is_pointer_v<Configuration> {
    configuration = _configuration;
    return S_OK;
  }

protected:
  Configuration _configuration = nullptr;
  int _evaluation = 7;
};

/// Along a border.
template <class Configuration> class VEXKyBorderCheckSettings : public VEXKyCheckSettings<Configuration> {
public:
  int SetNumberOfPoints(int number) { // 30 unless set; the checker knows 5, 15, 30 and 45, and takes 5 for any other
    _numberOfPoints = number;
    return 1;
  }

protected:
  int _numberOfPoints = 30;
};
