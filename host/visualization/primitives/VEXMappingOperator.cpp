/*
 * Ties a mapping to its materials: they enter themselves in a list of plain pointers here, and
 * ending the mapping or notifying a change runs through that list to repaint.
 */
#include "VEXMappingOperator.h"

#include "VEXCleaner.h"
#include "VEXMaterial.h"

VEXMappingOperator::~VEXMappingOperator() {
  for (VEXMaterial* material : _materials) // none, unless it was never counted
    material->_mapping.Give();
}

void VEXMappingOperator::Destroy() {
  VEXCleaner::DeleteOnTransactionEnd(this);
  // LeaveMapping erases the material from this very list, so the loop takes the last one until
  // none is left instead of iterating.
  while (!_materials.empty())
    _materials.back()->LeaveMapping();
}

void VEXMappingOperator::ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals,
                                                   int normalCount, const float* uvs, int uvCount, float* coordinates,
                                                   VEXSurface*) const {
  ComputeTextureCoordinates(vertices, vertexCount, normals, normalCount, uvs, uvCount, coordinates);
}

void VEXMappingOperator::ComputeTextureCoordinates(const float* vertices, int vertexCount, const float* normals,
                                                   int normalCount, const float* uvs, int uvCount, float* coordinates,
                                                   const VEXBaseUnknown*) const {
  ComputeTextureCoordinates(vertices, vertexCount, normals, normalCount, uvs, uvCount, coordinates);
}

void VEXMappingOperator::SendMaterialNotification(int kind) {
  // The copy holds counted references, because repainting may end materials or change the list
  // meanwhile. Other kinds do nothing.
  if (kind == 1)
    for (const VEXVar<VEXMaterial>& material : std::vector<VEXVar<VEXMaterial>>(_materials.begin(), _materials.end()))
      material->MapAgain();
}
