/*
 * Paints faces by asking the mapping for coordinates and handing them over with the image. When
 * the mapping changes or ends, the reps that use the material are mapped anew.
 */
#include "VEXMaterial.h"

#include <algorithm>

#include "VEX3DFaceGP.h"
#include "VEXSurfacicRep.h"

VEXMaterial::VEXMaterial(VEXMappingOperator* mapping, VEXPixelImage* image) : _mapping(mapping), _image(image) {
  if (mapping)
    mapping->_materials.push_back(this);
}

VEXMaterial::~VEXMaterial() {
  if (_mapping)
    std::erase(_mapping->_materials, this);
}

void VEXMaterial::Map(VEX3DFaceGP& face) const {
  if (!_mapping || !_image)
    return face.SetTexture(nullptr);
  const std::vector<float>&vertices = face.GetVertices(), &normals = face.GetNormals();
  const int count = static_cast<int>(vertices.size() / 3);
  const float* uvs = _mapping->NeedUVMesh() ? face.GetUVs() : nullptr;
  // Three floats for each vertex, set to 0, so a mapping that writes nothing still leaves defined
  // values.
  std::vector<float> coordinates(vertices.size());
  _mapping->ComputeTextureCoordinates(vertices.data(), count, normals.data(), static_cast<int>(normals.size() / 3), uvs,
                                      uvs ? count : 0, coordinates.data(), face.GetModelObject());
  face.SetTextureCoordinates(coordinates.data());
  face.SetTexture(_image);
}

void VEXMaterial::MapAgain() {
  // Runs over a copy, since a rep may leave _reps while another is repainted.
  for (VEXSurfacicRep* rep : std::vector(_reps))
    if (std::find(_reps.begin(), _reps.end(), rep) != _reps.end()) // still: whoever hears of the colours may end it
      rep->MapAgain();
}

void VEXMaterial::LeaveMapping() {
  // Repainting may drop the last other reference, so this one keeps the material until the end.
  const VEXMaterial_var living(this);
  std::erase(_mapping->_materials, this);
  _mapping = nullptr;
  MapAgain();
}
