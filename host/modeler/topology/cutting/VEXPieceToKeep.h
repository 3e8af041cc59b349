#pragma once

#include "VEXList.h"
#include "VEXMathPoint.h"

/// Says which piece of a shell that is cut is to stay: the one that this point lies in.
class VEXPieceToKeep {
public:
  VEXPieceToKeep(int shell, const VEXMathPoint& inside) : _shell(shell), _inside(inside) {}
  int GetShellIndex() const { return _shell; } // from 1
  const VEXMathPoint& GetPoint() const { return _inside; }

private:
  int _shell;
  VEXMathPoint _inside;
};
using VEXListPtrVEXPieceToKeep = VEXListPtr<VEXPieceToKeep>;
