/*
 * Gives bodies a mesh interface in which saving and loading do nothing, while Reset forgets the
 * mesh of each face, the faces being the body's cells of dimension 2.
 */
#include "VEXFaceMesh.h"
#include "VEXFillDictionary.h"
#include "VEXISavedMesh.h"

namespace {

class MeshOfBody : public VEXClass<MeshOfBody, VEXISavedMesh> {
public:
  static constexpr const char* Extends = "VEXBody";
  void Save() override {}
  void Load() override {}
  void Reset() override {
    VEXListPtrVEXCell faces;
    static_cast<VEXBody*>(GetImpl())->GetAllCells(faces, 2);
    for (const VEXCell* face : faces)
      VEXForgetMesh(static_cast<const VEXFace*>(face));
  }
};
const VEXFillDictionary boundMesh(MeshOfBody::MetaObject(), VEXISavedMesh::MetaObject());

} // namespace
