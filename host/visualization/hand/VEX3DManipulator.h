#pragma once

#include "VEX3DRep.h"
#include "VEXManipulationGeometry.h"
#include "VEXManipulator.h"

/// A manipulator in space. While its reps are dragged it stands where the hand has led it from its place at the
/// beginning, whatever it was set to meanwhile; it moves no rep.
class VEX3DManipulator : public VEXClass<VEX3DManipulator, VEXManipulator>, public VEXManipulationGeometry {
public:
  VEX3DManipulator(VEXCommand* father, const VEXString& name, VEX3DRep* rep, ManipulationStyle first,
                   ManipulationStyle second)
      : VEXClass(father, name, rep), _firstStyle(first), _secondStyle(second) {}

  virtual VEXMathAxis GetPosition() const { return _position; }
  virtual void SetPosition(const VEXMathAxis& position) { _position = position; }
  ManipulationStyle GetStyle() const { return _firstStyle; } // the one in force

  VEXManipulator* GetTarget() override; // lent to a handle, it acts as that
  DragStart GetDragStart(const VEXVueSender&) const override {
    return _firstStyle ? DragStart::AtPress : DragStart::Never;
  }
  void Tell(VEXVueNotification&, VEXVueSender& part) override;

protected:
  ManipulationStyle _firstStyle, _secondStyle;

private:
  VEXMathAxis _position, _start;
};
