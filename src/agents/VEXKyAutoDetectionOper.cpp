#include "VEXKyAutoDetectionOper.h"
