#pragma once

#include "VEXDlgCombo.h"
#include "VEXDlgLabel.h"
#include "VEXI3DCompass.h"
#include "VEXMathPlane.h"

/// What the set of control points adds to its panel: what is selected, where points are led, and the choice between
/// dynamic and static modification. Each is there once it has been added.
class VEXKyCPPanelInfo {
public:
  void AddSelection(VEXDialog* panel);
  void AddSupport(VEXDialog* panel);
  void AddModes(VEXDialog* panel, int mode);

  /// Position -1 stands for all meshes. Of less than no points, or more than all, there is no count.
  HRESULT ShowSelection(int position, int total, int selected) const;
  void ShowSupport(int support, const VEXI3DCompass_var&, const VEXMathPlane& screen) const; // VEXKyPTSupportType
  int GetMode() const { return _modes ? _modes->GetSelect() : 0; }                           // 0 dynamic, 1 static

private:
  VEXVar<VEXDlgLabel> _selection, _support;
  VEXVar<VEXDlgCombo> _modes;
};
