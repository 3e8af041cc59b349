#pragma once

#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXKyCCKLightRep.h"

/// The labels of a connection, shown by all views of the editor that was current when they were made.
class VEXKyConnectionLabels {
public:
  VEXKyConnectionLabels();
  VEXKyConnectionLabels(const VEXKyConnectionLabels&) = delete;
  VEXKyConnectionLabels& operator=(const VEXKyConnectionLabels&) = delete;
  ~VEXKyConnectionLabels();

  /// Calls change(rep), then lets the views follow.
  template <class F> void Change(F change) {
    StandInPart();
    change(*_rep);
    if (_set)
      _set->UpdateElement(_element);
  }

private:
  void StandInPart(); // the part may have been moved

  VEXISO_var _set; // null without an editor
  VEXKyCCKLightRep* _rep = new VEXKyCCKLightRep;
  VEXKy3DISO_var _element = VEXKy3DISO_var::Take(new VEXKy3DISO(_rep)); // ends the rep
};
