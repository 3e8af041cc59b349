#pragma once

#include "VEX2DBoundingBox.h"
#include "VEXRep.h"

/// A rep in the plane of a flat view.
class VEX2DRep : public VEXClass<VEX2DRep, VEXRep> {
public:
  void SetBoundingElement(const VEX2DBoundingBox& box) { _bounding = box; }
  const VEX2DBoundingBox& GetBoundingElement() const { return _bounding; }
  void SetMatrix(const VEXMathVector2Df& shift) { // of all that it draws
    Place({{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {shift.x, shift.y, 0}});
  }

protected:
  bool IsSeenBy(VEXRender&);

private:
  VEX2DBoundingBox _bounding;
};

using VEXListPtrVEX2DRep = VEXListPtr<VEX2DRep>;
