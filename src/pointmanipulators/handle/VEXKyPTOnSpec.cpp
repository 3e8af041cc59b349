/*
 * Keeps the point on a support geometry and takes its translation directions from there. A move is
 * first made freely; ComputePosition then brings the point back, adds the correction to
 * _moveVector and renews the directions. It searches from _referencePosition, which Reinit
 * refreshes, and is led by _lag, the way the hand is ahead of the point. When the support feature
 * changes, its geometry is fetched anew and the position computed again.
 */
#include "VEXKyPTOnSpec.h"

#include <memory>

#include "VEXGeoFactory.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyScreen.h"
#include "VEXSurface.h"

HRESULT VEXKyPTOnSpec::CleanDependencies() {
  CleanDependancies();
  _supportGeometry = nullptr;
  _supportFeature = nullptr;
  return S_OK;
}

HRESULT VEXKyPTOnSpec::SetSupport(const VEXISpecObject_var& feature) {
  constexpr int modifiedOrUndone = 3;
  // Has to come before the member is replaced, while the old feature is still known. A null
  // feature ends the reaction but leaves the last geometry in place.
  RemoveSpecReaction(_supportFeature);
  _supportFeature = feature;
  if (feature) {
    AddSpecReaction(feature, modifiedOrUndone);
    // Called directly so that the geometry is there without waiting for a change. _supportFeature
    // must already be set, as the method ignores other features.
    ManageSpecModification(feature, 1);
  }
  return S_OK;
}

void VEXKyPTOnSpec::ManageSpecModification(const VEXISpecObject_var& feature, int) {
  VEXGeometry* geometry = nullptr;
  if (!_supportFeature || !_supportFeature->IsEqual(feature) ||
      FAILED(GetGeometryFromSpec(_supportFeature, geometry, 1, 0)) || !geometry)
    return;
  SetSupport(geometry);
  ComputePosition(geometry);
}

HRESULT VEXKyPTOnSpec::SetSupport(const VEXGeometry* geometry) {
  _supportGeometry = const_cast<VEXGeometry*>(geometry);
  return S_OK;
}

HRESULT VEXKyPTOnSpec::GetSupport(VEXGeometry*& geometry) const {
  geometry = _supportGeometry;
  return geometry ? S_OK : E_FAIL;
}

HRESULT VEXKyPTOnSpec::Reinit() { return GetPosition(_referencePosition); }

HRESULT VEXKyPTOnSpec::SetPosition(const VEXMathPoint& point, unsigned char correct) {
  const HRESULT result = SetPosition(point, correct, 0, 0);
  if (FAILED(result))
    return result;
  // The placed point becomes the reference from which the search on the geometry starts.
  Reinit();
  return ComputePosition(_supportGeometry);
}

HRESULT VEXKyPTOnSpec::SetManipulationSupport(VEXKyPTSupportType support) {
  if (!_supportGeometry)
    return VEXKyPT::SetManipulationSupport(support);
  // Remembered because the base class is given VEXKyFeatureGeometry instead, while ComputePosition
  // still needs to know what was asked for.
  _requestedSupport = support;
  if (support < VEXKyCompassNormal || support > VEXKyScreenPlane)
    return VEXKyPT::SetManipulationSupport(support);
  VEXKyPT::SetManipulationSupport(VEXKyFeatureGeometry);
  Reinit();
  return ComputePosition(_supportGeometry);
}

/// At a border it waits for the hand, as far as that is seen to have gone on.
HRESULT VEXKyPTOnSpec::HandleManipulated() {
  constexpr int typed = 0, dragged = 3;
  if (_manipulationState == typed)
    Reinit();
  VEXMathPoint led, reached;
  if (_manipulationState != dragged || _manipulateCount <= 1 || IsMagnetic())
    _lag = VEXMathVector();
  if (FAILED(GetPosition(led)))
    return E_FAIL;
  // If the hand is at 10 and the geometry ends at 6, the lag is 4. A next step back to 5 puts the
  // hand at 9, so the point stays at 6 and the lag shrinks to 3.
  const VEXMathPoint hand = led + _lag;
  const VEXMathDirection sight = _part.ToPart(VEXKyScreen().GetSight(_part.ToScene(hand))).GetDirection();
  HRESULT result = S_OK;
  for (int i = _manipulationState == dragged ? 6 : 1; i > 0; --i) { // on a slope each foot is nearer to the hand
    result = ComputePosition(_supportGeometry, _lag);
    GetPosition(reached);
    _lag = hand - reached;
    // Depth along the sight cannot be seen and is taken out: with sight (0, 0, 1) a lag of (3, 0,
    // 4) becomes (3, 0, 0).
    _lag -= sight * (_lag * sight);
  }
  return result;
}

/// Back onto the geometry; the arrows follow it there.
HRESULT VEXKyPTOnSpec::ComputePosition(const VEXGeometry* geometry, const VEXMathVector& lag) {
  VEXMathPoint led, onGeometry;
  VEXMathVector* found = nullptr;
  short count = 0;
  const VEXKyManipulationType type =
      _requestedSupport == VEXKyCompassNormal ? VEXKyDragAlongFirstLine : _manipulationType;
  if (FAILED(GetPosition(led)) || FAILED(GetElementDirections(geometry, _referencePosition, led + lag,
                                                              _requestedSupport, type, onGeometry, found, count)))
    return E_FAIL;
  // The array found is owned here and released with delete[] on the returns that follow.
  const std::unique_ptr<VEXMathVector[]> directions(found);
  // Correct is 0, because the directions still belong to the last place and could pull the point
  // off the geometry.
  if (const HRESULT moved = VEXKyPT::SetPosition(onGeometry, 0, 0, 0); FAILED(moved))
    return moved;
  _moveVector += onGeometry - led;
  // On a surface the requested support decides how many directions are used; 0 leaves the present
  // ones untouched.
  if (dynamic_cast<const VEXSurface*>(geometry))
    count = _requestedSupport == VEXKyCompassNormal                                           ? 2
            : _requestedSupport == VEXKyCompassPlane || _requestedSupport == VEXKyScreenPlane ? 4
                                                                                              : 0;
  return directions && count > 0 ? SetTranslationDirections(directions.get(), count) : S_OK;
}

HRESULT VEXKyPTOnSpec::SetTranslationDirections(const VEXMathVector* const directions, short count) {
  const auto* surface = dynamic_cast<const VEXSurface*>(static_cast<VEXGeometry*>(_supportGeometry));
  if (count <= 0 || !directions)
    return E_FAIL;
  if (!surface)
    return VEXKyPT::SetTranslationDirections(directions, count);
  VEXMathPoint position, foot;
  VEXMathVector* found = nullptr;
  short ways = 0;
  if (FAILED(GetPosition(position)) || FAILED(ComputePositionOnSurface(surface, position, foot, found, ways)))
    return E_FAIL;
  const std::unique_ptr<VEXMathVector[]> alongSurface(found);
  // Entries 0 and 2 span the tangent plane, so they must not be parallel.
  const VEXMathPlane tangent(foot, VEXMathDirection(alongSurface[0]), VEXMathDirection(alongSurface[2]));
  const auto factory = GetCurrentGeoFactory();
  std::vector<VEXMathVector> laid(static_cast<std::size_t>(count));
  // Lays each direction flat: with the foot at the origin and the xy plane as tangent, (0.6, 0,
  // 0.8) becomes (0.6, 0, 0), which the base class brings to length 1. One that is too short stays
  // null at its index, so count and order hold.
  for (std::size_t i = 0; factory && i < laid.size(); ++i)
    if (directions[i].SquareNorm() > factory->GetToleranceObject().GetSquaredLengthTolerance())
      laid[i] = tangent.Project(position + directions[i]) - foot;
  return VEXKyPT::SetTranslationDirections(laid.data(), count);
}
