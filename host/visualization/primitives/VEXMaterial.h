#pragma once

#include <vector>

#include "VEXMappingOperator.h"
#include "VEXPixelImage.h"

class VEX3DFaceGP;
class VEXSurfacicRep;

/// How the faces of reps are painted: with an image, in which the mapping finds the place of each of their points.
class VEXMaterial : public VEXClass<VEXMaterial, VEXBaseUnknown> {
public:
  VEXMaterial(VEXMappingOperator*, VEXPixelImage*);
  VEXMaterial(const VEXMaterial&) = delete;
  ~VEXMaterial() override;

  VEXPixelImage* GetImage() const { return _image; }
  void Map(VEX3DFaceGP&) const;

private:
  friend class VEXMappingOperator;
  friend class VEXSurfacicRep;
  void MapAgain();
  void LeaveMapping();

  VEXMappingOperator_var _mapping;
  VEXVar<VEXPixelImage> _image;
  std::vector<VEXSurfacicRep*> _reps;
};
using VEXMaterial_var = VEXVar<VEXMaterial>;
