#pragma once

#include "VEXBaseUnknown.h"

/// With which borders of other meshes those of one mesh agree, point by point.
///
/// A border is a direction and an index: 1 is a row, 2 a column; index 0 the first, any above it the last. Orientation
/// is 1 when both run the same way, -1 when one runs backwards.
class VEXKyCPMeshLinks : public VEXBaseUnknown {
public:
  virtual void AddLink(const int& ownMesh, const int& ownDirection, const int& ownIndex, const int& otherMesh,
                       const int& otherDirection, const int& otherIndex, const int& orientation) = 0;
  /// -1, 0, -1 and 1 for a border without link.
  virtual void GetLink(int direction, int index, int& otherMesh, int& otherDirection, int& otherIndex,
                       int& orientation) const = 0;
  /// 0, -1, -1, 0, -1 and 1 when the mesh isn't linked.
  virtual void GetLinkToMesh(int mesh, int& ownDirection, int& ownIndex, int& otherMesh, int& otherDirection,
                             int& otherIndex, int& orientation) const = 0;
  /// When the mesh isn't linked, the other side of the last link.
  virtual bool GetLinkToMeshInfo(int mesh, int& otherDirection, int& otherIndex, int& orientation) const = 0;
  virtual bool IsLinkedToMesh(int mesh) const = 0;
  virtual bool IsEqual(VEXKyCPMeshLinks*) const = 0; // the same links of the same mesh
  virtual int GetMeshIndex() const = 0;
  virtual bool GetFirstLinkedBorder(int& border) const = 0; // 1 first row, 2 last, 3 first column, 4 last, else -1
};

using VEXKyCPMeshLinks_var = VEXVar<VEXKyCPMeshLinks>;
using VEXListPtrVEXKyCPMeshLinks = VEXListPtr<VEXKyCPMeshLinks>;

VEXKyCPMeshLinks* VEXCreateKyCPMeshLinks(int mesh);

/// Borders in the order of their continuities: 0 first row, 1 last, 2 first column, 3 last.
inline bool VEXKyIsBorderLinked(const VEXKyCPMeshLinks& links, int border) {
  int mesh = -1, direction = 0, index = 0, orientation = 0;
  links.GetLink(border / 2 + 1, border % 2, mesh, direction, index, orientation);
  return mesh > 0;
}
