#pragma once

#include "VEXMathTransformation.h"

/// Where the edited part is shown, and the way back. Mouse, picks, sight and compass are in the scene; features and all
/// geometry are in the part.
class VEXKyPartPlacement {
public:
  VEXKyPartPlacement() = default; // the part is where the scene is
  static VEXKyPartPlacement GetCurrent();

  bool IsMoved() const { return _isMoved; }
  const VEXMathTransformation& GetTransformation() const { return _toScene; }
  template <class T> T ToScene(const T& inPart) const { return _isMoved ? _toScene * inPart : inPart; }
  template <class T> T ToPart(const T& inScene) const { return _isMoved ? _toPart * inScene : inScene; }

private:
  VEXMathTransformation _toScene, _toPart;
  bool _isMoved = false;
};
