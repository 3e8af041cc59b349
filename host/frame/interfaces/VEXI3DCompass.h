#pragma once

#include "VEXCallbackManager.h"
#include "VEXMathAxis.h"
#include "VEXMathPlane.h"

using VEXCompassState = int; // 0 neutral; others are passed through
using VEXCompassLook = int;

/// The compass of an editor: an axis system that people put on what they work on, with a privileged plane. It stands in
/// the scene, whatever the place of the edited part there. Each setting leaves the others alone.
class VEXI3DCompass : public VEXClass<VEXI3DCompass, VEXBaseUnknown> {
public:
  enum Event { StateChanged = 1, LookChanged = 2, SniffAsked = 4, Moved = 8 }; // place or plane

  virtual VEXCallbackManager* GetPublisher() = 0;
  virtual const char* GetEventName(int bit) = 0; // published after the change; null for an unknown one
  virtual void GetPosition(VEXMathAxis&) = 0;
  virtual void SetPosition(const VEXMathAxis&) = 0;
  virtual void SetPlaneIndex(int) = 0;  // 0, 1, 2
  virtual int GetPrivilegedPlane() = 0; // 1, 2, 3
  /// Through the origin, along the 1st and 2nd, the 2nd and 3rd or the 3rd and 1st direction.
  virtual void GetPlane(VEXMathPlane&) = 0;
  virtual VEXCompassState GetState() = 0;
  virtual void SetState(VEXCompassState) = 0;
  virtual VEXCompassLook GetLook() = 0;
  virtual void SetLook(VEXCompassLook) = 0;
  virtual int GetSniffRequest() = 0;
  virtual void SetSniffRequest(int) = 0;

  /// A hand drags it, by pixels of the current view. 2 to 4: along one of its directions, 5 to 7: in one of its planes,
  /// 9 to 11: about a direction; 12, aiming, leaves it where it is.
  virtual void UserDrag(int mode, const VEXMathPoint2Df& from, const VEXMathPoint2Df& to, int moves = 4) = 0;
};
using VEXI3DCompass_var = VEXVar<VEXI3DCompass>;
