#pragma once

#include <vector>

#include "VEXClass.h"

class VEXMaterial;
class VEXSurface;

/// Tells for the points of a face where in an image the colour of each lies. The materials made with it keep it.
class VEXMappingOperator : public VEXClass<VEXMappingOperator, VEXBaseUnknown> {
public:
  VEXMappingOperator() = default;
  VEXMappingOperator(const VEXMappingOperator& other) : VEXClass(other) {} // no material has the copy
  VEXMappingOperator& operator=(const VEXMappingOperator&) { return *this; }
  ~VEXMappingOperator() override;
  virtual void Destroy(); // nothing is painted by it any more

  /// The numbers count vertices; one normal may serve all. Each vertex gets three coordinates, of which the first runs
  /// along the image from 0 to 1. A face comes with the cell that it shows; the others serve those who override that.
  virtual void ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals, int normalCount,
                                         const float* uvs, int uvCount, float* coordinates) const {}
  virtual void ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals, int normalCount,
                                         const float* uvs, int uvCount, float* coordinates, VEXSurface*) const;
  virtual void ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals, int normalCount,
                                         const float* uvs, int uvCount, float* coordinates,
                                         const VEXBaseUnknown* cell) const;
  virtual int NeedUVMesh() const { return 0; } // 1: it needs the parameters of the vertices

  /// 1: all faces that are shown in its colours get them anew, at once.
  void SendMaterialNotification(int kind);

private:
  friend class VEXMaterial;
  std::vector<VEXMaterial*> _materials;
};
using VEXMappingOperator_var = VEXVar<VEXMappingOperator>;
