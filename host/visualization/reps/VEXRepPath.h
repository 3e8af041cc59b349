#pragma once

#include <vector>

#include "VEXViewpoint.h"

/// The way to a rep, from the root of what a viewer shows. Good for one event.
class VEXRepPath : public VEXClass<VEXRepPath, VEXBaseUnknown> {
public:
  VEXRepPath(VEXViewpoint* viewpoint, VEXRep* rep) : _viewpoint(viewpoint), _reps{rep} {}
  /// To something picked; the walk begins below the rep that is manipulated, if there is one.
  explicit VEXRepPath(std::vector<VEXRep*> reps);

  VEXRep* NextChildRep() { return _next < _reps.size() ? _reps[_next++] : nullptr; } // down to the one hit, then null
  VEXRep* GetRep() const { return _reps.empty() ? nullptr : _reps.back(); }
  VEXViewpoint* GetViewpoint() const { return _viewpoint; } // null: the main one

  void SetFurtive(int) {} // the viewer knows which of its paths are

private:
  VEXViewpoint_var _viewpoint;
  std::vector<VEXRep*> _reps;
  std::size_t _next = 0;
};

class VEXPickPath : public VEXClass<VEXPickPath, VEXRepPath> {
public:
  explicit VEXPickPath(VEXRep* rep) : VEXClass(nullptr, rep) {}
  VEXPickPath(std::vector<VEXRep*> reps, const VEXMathPoint& point) : VEXClass(std::move(reps)), _point(point) {}

  const VEXMathPoint& GetIntersectionPoint() const { return _point; } // in the scene
  void SetZBuffer(int) {}                                             // what is furtive lies over the scene anyway

private:
  VEXMathPoint _point;
};
