#pragma once

/// Whether an analysis works, or follows the view.
enum VEXKyActivity : int { VEXKyActive = 0, VEXKyInactive = 1 };
