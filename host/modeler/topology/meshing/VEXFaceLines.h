#pragma once

#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXCurveMesh.h"

/// The parameter lines between which a face is meshed: so close that no triangle between neighbouring ones strays
/// further from the surface than allowed.
struct VEXFaceLines {
  std::vector<double> u, v;    // the first and the last lie round the face
  double nearU = 0, nearV = 0; // what is as near to a line as this counts as lying on it
  bool operator==(const VEXFaceLines&) const = default;
};

/// The highest change count of all that a face has on its own surface. Neighbours may move without it.
std::uint64_t VEXChangesOnSurface(const VEXFace*);

/// The same object as long as nothing about it changes.
std::shared_ptr<const VEXFaceLines> VEXLinesOf(const VEXFace*, const VEXMeshLimits&);

/// Round the control points by which the face is bent. Empty where its borders tell enough.
const VEXMathBox& VEXRoughBoxOf(const VEXFace*);
