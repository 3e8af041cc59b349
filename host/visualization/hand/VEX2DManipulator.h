#pragma once

#include "VEX2DRep.h"
#include "VEXManipulator.h"

/// A manipulator in a flat view. While its reps are dragged it stands where the hand has led it from its place at the
/// beginning, whatever it was set to meanwhile; it moves no rep.
class VEX2DManipulator : public VEXClass<VEX2DManipulator, VEXManipulator> {
public:
  VEX2DManipulator(VEXCommand* father, const VEXString& name, VEX2DRep* rep, int style, int = 0)
      : VEXClass(father, name, rep), _style(style) {}

  void SetPosition(const VEXMathAxis2D& position) { _position = position; }
  const VEXMathAxis2D& GetPosition() const { return _position; }
  void SetTranslationDirection(const VEXMathDirection2D& direction) {
    _direction = direction;
  } // it is free all the same
  const VEXMathDirection2D& GetTranslationDirection() const { return _direction; }

  DragStart GetDragStart(const VEXVueSender&) const override {
    return _style ? DragStart::AtFirstMove : DragStart::Never;
  }
  void Tell(VEXVueNotification&, VEXVueSender& part) override;

private:
  int _style;
  VEXMathAxis2D _position, _start;
  VEXMathDirection2D _direction;
};
