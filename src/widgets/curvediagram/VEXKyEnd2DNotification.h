#pragma once

#include "VEXKyDlgCurveDiagramNotifications.h"
