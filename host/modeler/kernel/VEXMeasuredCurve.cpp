/*
 * Turns parameters into lengths and back by measuring each smooth arc once and keeping running
 * sums, so that a question measures at most a part of one arc.
 */
#include "VEXMeasuredCurve.h"

#include <algorithm>

#include "VEXCurveLength.h"
#include "VEXKernelGuard.h"
#include "VEXSmoothBounds.h"

VEXMeasuredCurve::VEXMeasuredCurve(const Handle(Adaptor3d_Curve) & curve)
    : _curve(curve), _bounds(VEXSmoothBounds(*curve, curve->FirstParameter(), curve->LastParameter())), _lengths{0} {
  for (std::size_t i = 0; i + 1 < _bounds.size(); ++i)
    _lengths.push_back(_lengths.back() + VEXLengthBetween(*curve, _bounds[i], _bounds[i + 1]));
}

double VEXMeasuredCurve::GetLengthTo(double parameter) const {
  // Both ends are left out of the search, so a parameter before the start finds the first arc and
  // adds nothing.
  const auto next = std::upper_bound(_bounds.begin() + 1, _bounds.end() - 1, parameter);
  const double from = *std::prev(next);
  const double before = _lengths[static_cast<std::size_t>(next - _bounds.begin()) - 1];
  return parameter > from ? before + VEXLengthBetween(*_curve, from, std::min(parameter, _bounds.back())) : before;
}

double VEXMeasuredCurve::GetParam(double length) const {
  if (length <= 0)
    return _bounds.front();
  if (length >= _lengths.back())
    return _bounds.back();
  // With sums 0, 2 and 5, a length of 3 finds index 2: the place lies 1 beyond the second bound.
  const auto next = std::lower_bound(_lengths.begin(), _lengths.end(), length) - _lengths.begin();
  const auto i = static_cast<std::size_t>(next);
  return VEXGuard([&] { return VEXParamInArc(*_curve, _bounds[i - 1], length - _lengths[i - 1], _bounds[i]); });
}
