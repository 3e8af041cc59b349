/*
 * Measures each tooth, lets VEXKyFindParticularTeeth choose the notable ones and adds their feet
 * to the caller's sets. The state decides whether local extremes and inflections are wanted.
 */
#include "VEXKyCombParameters.h"

#include "VEXGeoFactory.h"
#include "VEXKyCombState.h"
#include "VEXKyDocumentServices.h"

VEXKyCombParameters::VEXKyCombParameters(VEXMathSetOfPointsND* feet, VEXMathSetOfPointsND* tips,
                                         VEXMathSetOfLongs* signs, int state)
    : _feet(feet), _tips(tips), _signs(signs), _state(static_cast<unsigned>(state)) {
  const auto factory = GetCurrentGeoFactory();
  _resolution = factory ? factory->GetResolution() : VEXGetDefaultTolerance().GetResolution();
}

void VEXKyCombParameters::SetMinMax(double least, double greatest) {
  // Rounded with the resolution of this moment, so SetResolution has to come first. With 0.001, a
  // least value of -0.0004 becomes 0 and -0.004 stays.
  _least = std::abs(least) < _resolution ? 0 : least;
  _greatest = std::abs(greatest) < _resolution ? 0 : greatest;
}

void VEXKyCombParameters::GetParticulars(VEXMathSetOfPointsND** sets) {
  if (!_feet || !_tips || !sets)
    return;
  VEXKyCombValues values{.least = _least,
                         .greatest = _greatest,
                         .longest = _longest,
                         .resolution = _resolution,
                         .smallIsNothing = (_state & VEXKyCombSmallIsNothing) && !_isLogarithmic};
  if (_signs)
    values.signs.assign(_signs->GetLongArray(), _signs->GetLongArray() + _signs->GetNumberOfLongs());
  VEXMathPoint foot, tip;
  // If one set is longer, its surplus points are ignored.
  for (int i = 0; i < std::min(_feet->GetNumberOfPoints(), _tips->GetNumberOfPoints()); ++i) {
    _feet->GetPoint(i, foot);
    _tips->GetPoint(i, tip);
    const double length = foot.DistanceTo(tip);
    values.lengths.push_back(VEXKyCombValues::IsInfinite(length) ? VEXMathInfinite : length);
  }
  if (values.lengths.size() > 2) {
    // After the loop foot is still the last one, and tip is reused for the first. The comb is
    // closed if these two coincide within the length tolerance, which is tested from three teeth
    // on.
    _feet->GetPoint(0, tip);
    values.isClosed = foot.DistanceTo(tip) <= VEXGetDefaultTolerance().GetLengthTolerance();
  }
  // Which states ask for it, by kind; the global ones are always found.
  constexpr unsigned wanted[] = {VEXKyCombLocalExtremes | VEXKyCombLocalMinima,
                                 VEXKyCombLocalExtremes | VEXKyCombLocalMaxima, 0, 0, VEXKyCombInflections};
  for (const VEXKyParticularTooth& found : VEXKyFindParticularTeeth(values)) {
    // The kind for a single value has no set of its own, so its tooth goes to the global maxima.
    const VEXKyParticularKind kind = found.kind == VEXKyOnlyValue ? VEXKyGlobalMaximum : found.kind;
    const bool isGlobal = kind == VEXKyGlobalMinimum || kind == VEXKyGlobalMaximum;
    if (!sets[kind] || !(isGlobal || (_state & wanted[kind])))
      continue;
    _feet->GetPoint(found.tooth, foot);
    sets[kind]->AddPoint(foot);
  }
}
