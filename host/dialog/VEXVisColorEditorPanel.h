#pragma once

#include "VEXDlgColorPanel.h"

/// Edits the current colour of the VEXColorManager. It ends itself with OK, with Cancel or when it is closed,
/// so that nobody need keep it.
class VEXVisColorEditorPanel : public VEXClass<VEXVisColorEditorPanel, VEXDlgColorPanel> {
public:
  using VEXClass::VEXClass;

  bool UserPick(float red, float green, float blue);
  bool UserPress(VEXDlgDiaButton) override;
  bool UserClose() override;

protected:
  void GetShownColor(int& red, int& green, int& blue) const override;
};
