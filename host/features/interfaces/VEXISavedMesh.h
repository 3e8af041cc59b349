#pragma once

#include "VEXClass.h"

/// The triangles in which a body is shown.
class VEXISavedMesh : public VEXClass<VEXISavedMesh, VEXBaseUnknown> {
public:
  // The triangles are kept while nothing changes and made when they are needed.
  virtual void Save() = 0;
  virtual void Load() = 0;
  virtual void Reset() = 0; // drops them
};
using VEXISavedMesh_var = VEXVar<VEXISavedMesh>;
