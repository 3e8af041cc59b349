#pragma once

#include "VEXList.h"
#include "VEXResult.h"
#include "VEXUnicodeString.h"

using VEXRawCollint = VEXList<int>;
using VEXRawCollVEXLONG32 = VEXList<VEXLONG32>;
using VEXRawColldouble = VEXList<double>;
using VEXRawCollfloat = VEXList<float>;
using VEXRawCollPV = VEXList<void*>;
using VEXListValVEXString = VEXListVal<VEXString>;
using VEXListValVEXUnicodeString = VEXListVal<VEXUnicodeString>;
