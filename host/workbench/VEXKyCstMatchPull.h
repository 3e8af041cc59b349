#pragma once

#include <functional>
#include <vector>

#include "VEXNurbs.h"
#include "VEXSurfaceSide.h"

/// A side of a surface that a match holds, and so many rows of control points beside it.
struct VEXKyMatchedBorder {
  VEXSurfaceSide side;
  int rows;
};

/// A hand pulls at control points of a surface, and in the same step writes them anew from where it began.
class VEXKyCstMatchPull {
public:
  using FindBorders = std::function<std::vector<VEXKyMatchedBorder>()>;

  /// A surface was moved, turned, mirrored, stretched or sheared.
  static bool IsOfTheWhole(const VEXNurbsSurface& before, const VEXNurbsSurface& pulled);
  /// All go the same share of their way from what matches have left, so far that none that they hold comes too near to
  /// another. Where none is held, or the whole surface has moved, it goes where the matches let it.
  void Stop(const VEXVar<VEXNurbsSurface>& left, const FindBorders&, VEXNurbsSurface& pulled);

private:
  VEXVar<VEXNurbsSurface> _from; // null before the first pull
  int _step = 0;                 // in which it is pulled
};
