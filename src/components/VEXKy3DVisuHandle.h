#pragma once

#include "VEX3DVisuHandle.h"
#include "VEXKyPartPlacement.h"

class VEXKy3DStyleManipulator;

/// A handle that is placed and led in the edited part, wherever that is shown. A style manipulator that it is given
/// switches it on and off.
class VEXKy3DVisuHandle : public VEX3DVisuHandle {
public:
  /// With `inPart` its reps too stand in the part; without, the part's placement is left out of everything.
  VEXKy3DVisuHandle(VEXCommand* father, const VEXString& name, int, int, int, VEX3DRep* rep, ManipulationStyle style,
                    int inPart, VEXManipulator* manipulator = nullptr);
  VEXKy3DVisuHandle(VEXCommand* father, const VEXString& name, int, ManipulationStyle first, VEX3DRep* firstRep,
                    ManipulationStyle second, VEX3DRep* secondRep, int inPart, VEXManipulator* manipulator = nullptr);

  // E_FAIL without a style manipulator. What is switched off wakes up with its first style.
  HRESULT Activate();
  HRESULT Desactivate();
  HRESULT GetFirstStyle(ManipulationStyle&) const;
  HRESULT GetSecondStyle(ManipulationStyle&) const;
  HRESULT SetStyle(ManipulationStyle first, ManipulationStyle second);

  // In the part when `inPart` is set, else in the scene. The position is always read in the part.
  void SetPosition(const VEXMathAxis&, int inPart);
  VEXMathAxis GetPosition() const override;
  void SetTranslationDirection(const VEXMathDirection&, int inPart);
  VEXMathDirection GetTranslationDirection(int inPart) const;
  void SetTranslationPlane(const VEXMathPlane&, int inPart);
  VEXMathPlane GetTranslationPlane(int inPart) const;

  /// The handle of this chain to which something has happened last; null when it was none.
  VEXKy3DVisuHandle* GetCurrentHandle() {
    return _isItselfCurrent ? this : static_cast<VEXKy3DVisuHandle*>(_currentPart);
  }
  VEX3DRep* GetCurrentRep() const { return _currentRep; } // last under the pointer; null possible
  void UnreferenceCurrentRep() { _currentRep = nullptr; }

  void SwitchVisibilityOn(VEXCommand* from, VEXNotification* notification, void* data) {
    SwitchVisibility(from, notification, data);
  }
  void InterpretNotification(VEXCommand* from, VEXNotification*, void*) override;

private:
  void StandInPart(int inPart);
  VEXKy3DStyleManipulator* GetStyles() const;

  VEXKyPartPlacement _part;
  ManipulationStyle _firstStyle;
  bool _isActive = true, _isItselfCurrent = false;
  VEXVar<VEXKy3DVisuHandle> _currentPart; // never itself
  VEXVar<VEX3DRep> _currentRep;
};
