/*
 * Saves the shape of a geometry and writes it back into the same object, so pointers to that
 * object stay good. SetGeometry fills the geometry, the feature and the shape that Refresh and
 * CopyGeometryFrom work with. Both of these write in place and then announce the change to the
 * feature.
 */
#include "VEXKyGeometryBackUp.h"

#include "VEXKyDocumentServices.h"
#include "VEXKyGeometryAnnouncement.h"

VEXKyGeometryBackUp::VEXKyGeometryBackUp() : _factory(VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr))) {}

VEXKyGeometryBackUp::VEXKyGeometryBackUp(VEXGeometry* geometry, const VEXISpecObject_var& feature)
    : VEXKyGeometryBackUp() {
  SetGeometry(geometry, feature);
}

void VEXKyGeometryBackUp::SetGeometry(VEXGeometry* geometry, const VEXISpecObject_var& feature) {
  _geometry = geometry;
  _feature = feature;
  _shape = VEXKyNurbsShape(geometry);
}

void VEXKyGeometryBackUp::CopyGeometryFrom(VEXGeometry* other) {
  if (!other)
    return;
  VEXKyNurbsShape(other).WriteInto(_geometry);
  VEXKyAnnounceGeometry(_feature, _factory, _undoRedoContext);
  // Read again after the write, so a later Refresh returns to the copied shape.
  _shape = VEXKyNurbsShape(_geometry);
}

void VEXKyGeometryBackUp::Refresh() {
  _shape.PutBackInto(_geometry);
  VEXKyAnnounceGeometry(_feature, _factory, _undoRedoContext);
}

void VEXKyGeometryBackUp::Refresh(VEXGeometry* geometry) {
  if (geometry)
    _geometry = geometry;
  Refresh();
}

VEXKyBackUp* VEXKyGeometryBackUp::Duplicate() const { return new VEXKyGeometryBackUp(_geometry, _feature); }

void VEXKyGeometryBackUp::Copy(const VEXKyBackUp* other) {
  const auto* same = dynamic_cast<const VEXKyGeometryBackUp*>(other);
  // A backup of another class leaves an empty shape, while geometry and feature stay.
  _shape = same ? same->_shape : VEXKyNurbsShape();
  if (same)
    _geometry = same->_geometry, _feature = same->_feature;
}
