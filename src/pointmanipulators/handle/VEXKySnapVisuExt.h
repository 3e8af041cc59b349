#pragma once

#include "VEXKySelManipulatorExt.h"

class VEX3DRep;

/// A component one of whose points can be put onto a target. The agent that does so freezes the point under the mouse,
/// gives targets, shows the figures and has the snap computed.
class VEXKySnapVisuExt : public VEXClass<VEXKySnapVisuExt, VEXKySelManipulatorExt, VEXKyBaseComponent> {
public:
  using VEXClass::VEXClass;
  ~VEXKySnapVisuExt() override;

  virtual HRESULT CreateHighlightSnapRep(VEX3DRep*&) { return E_FAIL; }
  virtual HRESULT CreateSelectSnapRep(VEX3DRep*&) { return E_FAIL; }
  /// Drops the targets. With both flags the point under the mouse is from now on the one to snap; else E_FAIL.
  virtual HRESULT FreezeSnapSelection(unsigned char freeze, unsigned char confirm);
  virtual HRESULT SetTargetMode(unsigned char) { return E_FAIL; }
  virtual HRESULT GetSnapMode(unsigned char&) const = 0;
  virtual HRESULT SetSnapMode(unsigned char) = 0;
  virtual HRESULT ComputeSnap() { return E_FAIL; }

  HRESULT SetSnapTarget(VEXMathPoint* targets, int count); // takes over what malloc gave

protected:
  /// Lets the running selection see the mouse on a disabled component.
  HRESULT SendNotificationToSelector(VEXNotification*);

  int _frozenRow = -1, _frozenColumn = -1;
  int _snapTargetCount = -1;
  VEXMathPoint* _snapTargets = nullptr;
};
