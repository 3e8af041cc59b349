#pragma once

#include "VEXSysSettingRepository.h"
