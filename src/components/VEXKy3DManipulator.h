#pragma once

#include "VEX3DManipulator.h"
#include "VEXKyPartPlacement.h"

/// A manipulator that is placed in the edited part, wherever that is shown.
class VEXKy3DManipulator : public VEX3DManipulator {
public:
  using VEX3DManipulator::VEX3DManipulator;
  VEXMathAxis GetPosition() const override { return _part.ToPart(VEX3DManipulator::GetPosition()); }
  void SetPosition(const VEXMathAxis& inPart) override { VEX3DManipulator::SetPosition(_part.ToScene(inPart)); }

private:
  const VEXKyPartPlacement _part = VEXKyPartPlacement::GetCurrent();
};
