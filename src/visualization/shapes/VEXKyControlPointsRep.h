#pragma once

#include "VEX3DCustomRep.h"
#include "VEXSymbolType.h"

class VEXGeometry;

/// The control points of a NURBS curve or surface and the net between them, to look at. The geometry is read and then
/// needed no more; one of another kind shows nothing.
///
/// Shown in passing, while something else is at work, they look as the user's settings say.
class VEXKyControlPointsRep : public VEX3DCustomRep {
public:
  VEXKyControlPointsRep(const VEXGeometry* geometry, VEXSymbolType symbol, unsigned char inPassing)
      : _symbol(symbol), _isInPassing(inPassing == 1) {
    Modify(geometry);
  }
  void Modify(const VEXGeometry*); // null changes nothing
  void SetPointType(VEXSymbolType);
  VEXKyControlPointsRep(const VEXKyControlPointsRep&) = delete;

private:
  VEXSymbolType _symbol;
  const bool _isInPassing;
};
