#pragma once

#include <cmath>

#include "VEXSurface.h"

/// One axis of a surface, which may go round and meet itself.
class VEXKyRoundAxis {
public:
  VEXKyRoundAxis(const VEXSurface& surface, bool isU) {
    VEXSurLimits limits;
    surface.GetLimits(limits);
    const VEXSurParam low = limits.GetLow(), high = limits.GetHigh();
    _low = isU ? low.GetU() : low.GetV();
    _high = isU ? high.GetU() : high.GetV();
    const double across = isU ? (low.GetV() + high.GetV()) / 2 : (low.GetU() + high.GetU()) / 2;
    const auto at = [&](double t) {
      return surface.EvalPoint(isU ? surface.CreateParam(t, across) : surface.CreateParam(across, t));
    };
    _isClosed = limits.GetStatus() == 0 && // it has ends
                at(_low).DistanceTo(at(_high)) <= VEXGetDefaultTolerance().GetLengthTolerance() &&
                at(_low).DistanceTo(at((_low + _high) / 2)) > VEXGetDefaultTolerance().GetLengthTolerance();
    const double beyond = (_high - _low) / 4;
    _endsAtSeam =
        _isClosed && at(_low + beyond).DistanceTo(at(_high + beyond)) > VEXGetDefaultTolerance().GetLengthTolerance();
  }
  /// What is closed may also go on past its ends, for ever.
  bool EndsAtSeam() const { return _endsAtSeam; }
  double GetLow() const { return _low; }
  double GetHigh() const { return _high; }
  /// The same place, reached the shorter way.
  double BringNear(double to, double from) const {
    const double period = _high - _low;
    return _isClosed && std::abs(to - from) > period / 2 ? to - std::copysign(period, to - from) : to;
  }
  double BringIn(double t) const {
    const double period = _high - _low;
    return !_isClosed ? t : t < _low ? t + period : t > _high ? t - period : t;
  }

private:
  double _low, _high;
  bool _isClosed, _endsAtSeam;
};
