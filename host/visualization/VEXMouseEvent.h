#pragma once

#include "VEXMathPoint.h"
#include "VEXNotification.h"

class VEXGraphicWindow;

/// An act of the mouse in a window.
class VEXMouseEvent : public VEXClass<VEXMouseEvent, VEXNotification> {
public:
  enum Act { Move, Press, Release, SecondPress, RightPress }; // the second press of a double click

  VEXMouseEvent(VEXGraphicWindow* window, Act act, const VEXMathPoint2Df& position, unsigned modifier)
      : _window(window), _act(act), _position(position), _modifier(modifier) {}
  VEXGraphicWindow* GetWindow() const { return _window; }
  Act GetAct() const { return _act; }
  const VEXMathPoint2Df& GetPosition() const { return _position; } // in pixels
  unsigned GetModifier() const { return _modifier; }               // 1 Shift, 4 Control

private:
  VEXGraphicWindow* _window;
  Act _act;
  VEXMathPoint2Df _position;
  unsigned _modifier;
};

class VEXMotionEvent : public VEXClass<VEXMotionEvent, VEXMouseEvent> {
public:
  using VEXClass::VEXClass;
};
