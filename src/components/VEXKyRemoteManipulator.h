#pragma once

#include "VEX3DIndicator.h"
#include "VEXKyBaseComponent.h"

/// Lets people drag a point of any registered component from anywhere in the view. The toggle key starts and ends that;
/// meanwhile the component whose mesh lies nearest to the mouse is the candidate, and a drag is its own.
///
/// Nobody makes the one object that serves all: who wants it derives a class and stores its object.
class VEXKyRemoteManipulator : public VEXKyBaseComponent {
public:
  ~VEXKyRemoteManipulator() override;
  static VEXKyRemoteManipulator* GetKyRemoteManipulator() { return _ptrKyRemoteManipulator; } // null possible

  HRESULT Register(const VEXKyBaseComponent*);
  HRESULT Unregister(const VEXKyBaseComponent*);
  void CleanDependancies();

  HRESULT CreateForeground(); // from now on the mouse is followed
  HRESULT RemoveForeground();
  void KeyboardPressed(const char*, void*, VEXNotification*, void*, int);
  void MouseMove(VEXCommand*, VEXNotification*, void*);
  void BeginManipulation(VEXCommand*, VEXNotification*, void*);
  void EndManipulation(VEXCommand*, VEXNotification*, void*);

protected:
  VEXKyRemoteManipulator();
  static VEXKyRemoteManipulator* _ptrKyRemoteManipulator;

private:
  VEXKyBaseComponent* GetCandidate() const { return _Components[_CurrentComponent]; } // null possible
  bool ChooseCandidate(const VEXMathPlane& screen, const VEXMathPoint& mouse, const VEXProjector&);
  void EndDrag();
  void LeaveCandidate();           // in the middle of whatever it does
  VEXVizViewer* GetViewer() const; // where the mouse is followed; null once it has closed

  VEXListPtr<VEXKyBaseComponent> _Components;
  int _CurrentComponent = 0; // from 1; it stays when components come and go
  int _KeyboardCallback = 0;
  VEX3DIndicator* _Indicator = nullptr;
  VEXManipulator* _activated = nullptr; // of the candidate; it may have ended
};
