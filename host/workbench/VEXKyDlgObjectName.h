#pragma once

/// Each panel numbers its own objects.
using VEXKyDlgObjectName = int;
