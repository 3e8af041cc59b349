#pragma once

#include "VEXMathPoint.h"
#include "VEXNotification.h"

class VEXGraphicWindow;

/// What a mouse does. The second press is that of a double click.
enum VEXMouseAct { VEXMouseMove, VEXMousePress, VEXMouseRelease, VEXMouseSecondPress, VEXMouseRightPress };

/// The keys held meanwhile, combined by or.
enum VEXKeys : unsigned { VEXNoKey = 0, VEXShift = 1, VEXControl = 4 };

/// An act of the mouse in a window.
class VEXMouseEvent : public VEXClass<VEXMouseEvent, VEXNotification> {
public:
  VEXMouseEvent(VEXGraphicWindow* window, VEXMouseAct act, const VEXMathPoint2Df& position, unsigned modifier)
      : _window(window), _act(act), _position(position), _modifier(modifier) {}
  VEXGraphicWindow* GetWindow() const { return _window; }
  VEXMouseAct GetAct() const { return _act; }
  const VEXMathPoint2Df& GetPosition() const { return _position; } // in pixels
  unsigned GetModifier() const { return _modifier; }               // VEXKeys

private:
  VEXGraphicWindow* _window;
  VEXMouseAct _act;
  VEXMathPoint2Df _position;
  unsigned _modifier;
};

class VEXMotionEvent : public VEXClass<VEXMotionEvent, VEXMouseEvent> {
public:
  using VEXClass::VEXClass;
};
