#pragma once

#include "VEXISO.h"
#include "VEXKy3DISO.h"

class VEX3DRep;

/// A figure in the coordinates of the edited part that all views of the current editor show until it is hidden.
class VEXKyShownFigure {
public:
  VEXKyShownFigure() = default;
  VEXKyShownFigure(const VEXKyShownFigure&) = delete;
  VEXKyShownFigure& operator=(const VEXKyShownFigure&) = delete;
  ~VEXKyShownFigure() { Hide(); }

  void Show(VEX3DRep*); // takes it over, in place of the former one; without an editor nothing is seen
  void Hide();          // and ends it
  void SetVisible(bool);
  VEX3DRep* GetRep() const;

private:
  VEXKy3DISO_var _object;
  VEXISO_var _set;
};
