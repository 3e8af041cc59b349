#pragma once

#include "VEX3DBoundingSphere.h"
#include "VEXRep.h"

/// A rep in space.
class VEX3DRep : public VEXClass<VEX3DRep, VEXRep> {
public:
  void SetBoundingElement(const VEX3DBoundingSphere& sphere) { _bounding = sphere; }
  const VEX3DBoundingSphere& GetBoundingElement() const { return _bounding; }

  /// All that it draws stands in the placement, and with that in the matrix.
  void SetMatrix(const VEX4x4Matrix& matrix) { Set({matrix, GetPlacement()}); }
  void SetPlacement(const VEX4x4Matrix& placement) { Set({GetMatrix(), placement}); }
  VEX4x4Matrix GetMatrix() const { return _frames ? _frames->matrix : VEX4x4Matrix(); }
  VEX4x4Matrix GetPlacement() const { return _frames ? _frames->placement : VEX4x4Matrix(); }

protected:
  virtual void Arrange(); // after each change of the two
  bool IsSeenBy(VEXRender&);

private:
  struct Frames {
    VEX4x4Matrix matrix, placement;
  };
  void Set(const Frames& frames) {
    _frames = std::make_shared<const Frames>(frames);
    Arrange();
  }

  VEX3DBoundingSphere _bounding;
  std::shared_ptr<const Frames> _frames; // none: both the identity
};
