#pragma once

#include "VEXNearestOnSurface.h"

/// The nearest places to points that lie one beside the other: each search starts from the last answer, which is much
/// faster, unless that leads to a wrong place.
class VEXNearestFollower {
public:
  /// With a reuse, only for points whose squared distance to the one before is at most that.
  explicit VEXNearestFollower(const VEXNearestOnSurface& search, double reuse = 0) : _search(search), _reuse(reuse) {}

  VEXNearestOnSurface::Answer Find(const VEXMathPoint& point) {
    VEXNearestOnSurface::Answer answer;
    if (_last.distance >= 0 && (_reuse == 0 || point.SquareDistanceTo(_point) <= _reuse))
      answer = _search.FindFrom(point, _last.u, _last.v);
    if (answer.distance < 0 || !_search.IsFoot(point, answer, 1e-7) || !_search.IsNearest(point, answer))
      answer = _search.Find(point);
    _point = point;
    _last = answer;
    return answer;
  }

private:
  const VEXNearestOnSurface& _search;
  double _reuse;
  VEXMathPoint _point;
  VEXNearestOnSurface::Answer _last; // none yet without a distance
};
