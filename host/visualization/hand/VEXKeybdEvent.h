#pragma once

#include "VEXNotification.h"

/// A key goes down or up while a window has the keyboard.
class VEXKeybdEvent : public VEXClass<VEXKeybdEvent, VEXNotification> {
public:
  VEXKeybdEvent(int code, int state) : _code(code), _state(state) {}
  int GetCode() const { return _code; }   // 0xF00000: the toggle key
  int GetState() const { return _state; } // 1 pressed

private:
  int _code, _state;
};
