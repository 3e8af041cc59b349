#pragma once

#include <vector>

#include "VEXIKyCtrlPointsVisu.h"
#include "VEXIKySegmentVisu.h"
#include "VEXISpecObject.h"
#include "VEXModelNotifications.h"
#include "VEXPathElement.h"

/// The control points and segments that features show themselves. They are away while a feature is edited: the mesh of
/// its editor stands there instead. Several may edit one: the last that lets go brings them back. Undo takes each
/// switch back.
class VEXKyCPOwnDisplay {
public:
  VEXKyCPOwnDisplay() { GetAll().push_back(this); }
  VEXKyCPOwnDisplay(const VEXKyCPOwnDisplay&) = delete;
  ~VEXKyCPOwnDisplay() { std::erase(GetAll(), this); }

  void Hide(const VEXISpecObject_var&);
  void Show(const VEXISpecObject_var&);   // what was hidden of it
  void Forget(const VEXISpecObject_var&); // what was hidden of it
  /// To a feature that is removed, which shows itself when undo brings it back, unless it is edited again.
  void GiveBack(const VEXISpecObject_var&);
  void ForgetAll();

  /// Whether the feature may draw control points at all. E_FAIL for one that has none.
  static HRESULT SetPointsDrawn(const VEXISpecObject_var&, unsigned char on);
  /// From the product that the editor shows, if there is one, down to the feature. With a reference, or null.
  static VEXPathElement* GetPath(const VEXISpecObject_var&);

private:
  struct Kind {
    const char* mode;
    VEXListValVEXISpecObject_var hidden;
  };
  static std::vector<VEXKyCPOwnDisplay*>& GetAll();
  static unsigned char Switch(const VEXISpecObject_var&, Kind&, VEXVisuModeType); // 1: it was the other way
  void Switch(const VEXISpecObject_var&, VEXVisuModeType);

  Kind _points{VEXIKyCtrlPointsVisu::ClassName()}, _segments{VEXIKySegmentVisu::ClassName()};
  VEXListValVEXISpecObject_var _edited; // now
};
