#pragma once

#include "VEXCell.h"

/// Across a seam an edge has two curves on one surface, be it the border of one face or of two. This, kept with the
/// edge, tells which of them belongs to whom.
class VEXEdgeSides {
public:
  static VEXEdgeSides& Of(const VEXEdge* edge) { return edge->Keep<VEXEdgeSides>(); }
  void SetPassedBackwards(std::vector<const VEXCurve*> members) { _passedBackwards = std::move(members); }
  bool IsPassedBackwards(const VEXCurve* member) const; // by the face that it belongs to
  void Exchange(const VEXCurve* member, const VEXCurve* forOther);

  /// The curve of a face on that surface which passes the edge along its geometry, or against it; null possible.
  static VEXPCurve* FindCurve(const VEXEdge*, const VEXSurface*, bool isPassedForwards);

private:
  std::vector<const VEXCurve*> _passedBackwards;
};
