#pragma once

#include "VEXBaseUnknown.h"

class VEXBody;
class VEXCell;
class VEXSpecObject;

/// What a feature is by its result.
struct VEXFeatureResult {
  static bool IsGeometryClass(const VEXMetaClass*);
  /// The geometry of a body that is one cell, or the cloud, if it is of this class; no reference added.
  static VEXBaseUnknown* GetGeometry(VEXSpecObject&, const VEXMetaClass*);
  /// The cell itself or its geometry, likewise.
  static VEXBaseUnknown* GetGeometry(VEXCell&, const VEXMetaClass*);
  /// Whether the result lets a feature answer this interface; true for those that no result decides.
  static bool Allows(VEXSpecObject&, const VEXMetaClass* interface);
  static int GetDimension(VEXSpecObject&);            // -1 without a result
  static bool IsSame(const VEXBody*, const VEXBody*); // in shape, cell by cell
};
