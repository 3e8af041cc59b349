/*
 * Holds what the compass is set to and tells listeners about it. The setters go through Set, which
 * stores first and dispatches afterwards under the name that GetEventName gives for the event.
 */
#pragma once

#include "VEXI3DCompass.h"

/// The compass that every editor has.
class VEX3DCompass : public VEXClass<VEX3DCompass, VEXI3DCompass> {
public:
  VEXCallbackManager* GetPublisher() override { return GetCallbackManager(); }
  const char* GetEventName(int bit) override;
  void GetPosition(VEXMathAxis& axis) override { axis = _axis; }
  void SetPosition(const VEXMathAxis& axis) override { Set(_axis, axis, Moved); }
  void SetPlaneIndex(int index) override;
  // Counted from 1, while SetPlaneIndex counts from 0: index 2 is plane 3.
  int GetPrivilegedPlane() override { return _plane + 1; }
  void GetPlane(VEXMathPlane&) override;
  VEXCompassState GetState() override { return _state; }
  void SetState(VEXCompassState state) override { Set(_state, state, StateChanged); }
  VEXCompassLook GetLook() override { return _look; }
  void SetLook(VEXCompassLook look) override { Set(_look, look, LookChanged); }
  int GetSniffRequest() override { return _sniffRequest; }
  void SetSniffRequest(int request) override { Set(_sniffRequest, request, SniffAsked); }
  void UserDrag(int mode, const VEXMathPoint2Df& from, const VEXMathPoint2Df& to, int moves = 4) override;

private:
  // A listener that asks back already reads the new value. There is no comparison, so setting an
  // equal value dispatches again.
  template <class T> void Set(T& value, const T& now, Event event) {
    value = now;
    GetCallbackManager()->DispatchCallbacks(GetEventName(event));
  }
  VEXMathAxis _axis;
  int _plane = 0;
  VEXCompassState _state = 0;
  VEXCompassLook _look = 0;
  int _sniffRequest = 0;
};
