#pragma once

#include "VEXIKyDatumFactory.h"
#include "VEXKyBackUp.h"
#include "VEXKyNurbsShape.h"

/// The saved shape of a NURBS geometry, to be put back, and the feature that hears of it.
class VEXKyGeometryBackUp : public VEXKyBackUp {
public:
  VEXKyGeometryBackUp();
  VEXKyGeometryBackUp(VEXGeometry*, const VEXISpecObject_var& feature);
  void SetGeometry(VEXGeometry*, const VEXISpecObject_var& feature);
  void SetUndoRedoContext(unsigned char context) { _undoRedoContext = context; }
  /// Puts the shape of another geometry of the same kind into the own one, and saves it.
  void CopyGeometryFrom(VEXGeometry* other);

  void Refresh() override;
  virtual void Refresh(VEXGeometry*);      // backs this one up from now on
  VEXKyBackUp* Duplicate() const override; // with the shape that the geometry has now
  void Copy(const VEXKyBackUp* other) override;
  int IsEqual(const VEXKyBackUp*) const override { return -1; } // unknown
  VEXString ClassName() const override { return "VEXKyGeometryBackUp"; }

private:
  VEXIKyDatumFactory_var _factory;
  VEXGeometry_var _geometry;
  VEXISpecObject_var _feature;
  VEXKyNurbsShape _shape;
  unsigned char _undoRedoContext = 1;
};
