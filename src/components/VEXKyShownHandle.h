#pragma once

#include "VEXISO.h"
#include "VEXKy3DVisuHandle.h"

/// The handle by which somebody's figure is shown in the view of the edited part and hears of the mouse. Its owner
/// subscribes to it. Nothing here minds that it isn't there.
class VEXKyShownHandle {
public:
  VEXKyShownHandle() = default;
  VEXKyShownHandle(const VEXKyShownHandle&) = delete;
  VEXKyShownHandle& operator=(const VEXKyShownHandle&) = delete;
  ~VEXKyShownHandle() { End(); }

  static VEXISO_var GetCurrentSet(); // the first of the current editor; null possible

  void SetInteractiveSet(const VEXISO_var& set) { _set = set; }                 // before it is made
  VEXKy3DVisuHandle* Make(VEXCommand* owner, const VEXString& name, VEX3DRep*); // in place of the former
  void Show();                                                                  // once its owner listens
  void Update();                                                                // after a change of its figure
  void End(); // the rep lives on until its owner or the handle is gone

  VEXKy3DVisuHandle* Get() const { return _handle; }
  VEXISO* GetInteractiveSet() const { return _set; }

private:
  VEXISO_var _set;
  VEXVar<VEXKy3DVisuHandle> _handle;
};

/// Hidden things cannot be picked either.
inline void VEXKySetVisible(VEX3DRep* rep, bool visible) {
  rep->SetPickMode(!visible);
  rep->SetShowFreeMode(!visible);
  rep->SetShowMode(!visible);
}
