#pragma once

#include "VEXFrmDialog.h"

class VEXDlgProgress;
class VEXFrmWindow;

/// A small panel in which a long computation shows how far it has come. It is shown at once.
class VEXKyProgressBar : public VEXFrmDialog {
public:
  VEXKyProgressBar(VEXFrmWindow* parent, int width, int height, int minimum, int maximum, int step);
  VEXKyProgressBar(const VEXKyProgressBar&) = delete;

  void IncrementProgress();
  void SetProgressRangeStep(int minimum, int maximum, int step);

private:
  VEXDlgProgress* _progress;
};
