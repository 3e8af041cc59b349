#pragma once

#include "VEX3DBoundingSphere.h"
#include "VEXRep.h"

/// A rep in space.
class VEX3DRep : public VEXClass<VEX3DRep, VEXRep> {
public:
  void SetBoundingElement(const VEX3DBoundingSphere& sphere) { _bounding = sphere; }
  const VEX3DBoundingSphere& GetBoundingElement() const { return _bounding; }
  void SetMatrix(const VEX4x4Matrix& placement) { Place(placement); } // of all that it draws

private:
  VEX3DBoundingSphere _bounding;
};
