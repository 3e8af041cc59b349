/*
 * Keeps one display of arrows in step with a support. A new support, Enable and a change of the
 * support all lead to Draw, which removes what is shown and builds it anew from the surface.
 * Disable stops following the support and removes the arrows but remembers the support, so that
 * Enable can bring them back. The show mode is kept apart from the display and outlives it.
 */
#include "VEXKyCPUVIdentificator.h"

#include "VEX3DBagRep.h"
#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKy3DLineRep.h"
#include "VEXKyGeometryReading.h"
#include "VEXKyShowInPart.h"
#include "VEXSurface.h"

namespace {

constexpr int followedSupport = 7; // changes, undo and redo of the support, and its end
constexpr float length = 10;       // both in millimetres of the screen
constexpr int shift = 5;

VEXSurParam GetPlace(const VEXSurface& surface) {
  VEXSurLimits limits;
  surface.GetLimits(limits);
  VEXSurParam place;
  place.SetParam(0.1, 0.1, limits);
  return place;
}

/// Where the surface doesn't move with its parameter there is no arrow, and the letter stands on the point.
void AddArrow(VEX3DBagRep* bag, const VEXMathPoint& from, const VEXMathVector& along, const char* letter) {
  const bool isNull = along.SquareNorm() == 0;
  const VEXMathDirection direction(along);
  bag->AddChild(new VEXKy3DLineRep(from, direction, isNull ? 0 : length));
  bag->AddChild(new VEXKy3DAnnotationTextRep(from, letter, VEXMiddleCenter, &direction, isNull ? 0 : shift, 0, 0));
}

} // namespace

VEXKyCPUVIdentificator::~VEXKyCPUVIdentificator() { CleanDependencies(); }

void VEXKyCPUVIdentificator::CleanDependencies() {
  // An empty support ends the reaction to the former one, and the Draw that follows takes its
  // arrows away.
  SetSupport({});
  Clean();
}

HRESULT VEXKyCPUVIdentificator::SetSupport(const VEXISpecObject_var& support) {
  // The former support must be let go before it is overwritten, or its changes would go on calling
  // this object.
  if (_support)
    RemoveSpecReaction(_support);
  _support = support;
  if (_support)
    AddSpecReaction(_support, followedSupport);
  Draw();
  return S_OK;
}

HRESULT VEXKyCPUVIdentificator::Enable(VEXCommand*, VEXNotification*) {
  if (_support)
    AddSpecReaction(_support, followedSupport);
  Draw();
  return E_FAIL;
}

HRESULT VEXKyCPUVIdentificator::Disable(VEXCommand*, VEXNotification*) {
  if (_support)
    RemoveSpecReaction(_support);
  RemoveDisplay();
  return E_FAIL;
}

HRESULT VEXKyCPUVIdentificator::SetShowMode(unsigned char mode) {
  _mode = mode;
  if (_display) {
    // The rep counts the other way round: mode 1 gives it 0, which shows it. Without a display the
    // mode is only remembered, for the next Draw.
    _display->GetRep()->SetShowMode(!_mode);
    _InteractiveSet->UpdateElement(_display);
  }
  return S_OK;
}

void VEXKyCPUVIdentificator::ManageSpecModification(const VEXISpecObject_var& support, int what) {
  constexpr int removed = 4;
  // A support without a father counts as removed. It is still followed, so an undo that brings it
  // back draws the arrows again.
  if (what == removed || !VEXISpecObject_var::Take(support->GetFather()))
    RemoveDisplay();
  else
    Draw();
}

void VEXKyCPUVIdentificator::RemoveDisplay() {
  if (_display && _InteractiveSet)
    _InteractiveSet->RemoveElement(_display);
  _display = nullptr; // with its reps
}

void VEXKyCPUVIdentificator::Draw() {
  RemoveDisplay();
  if (!_support || !_InteractiveSet)
    return;
  const VEXKyGeometryReading reading(_support, true);
  const auto* surface = dynamic_cast<VEXSurface*>(reading.geometry);
  // A support that is no surface ends up with no arrows, since the old ones are already gone.
  if (!surface)
    return;
  const VEXSurParam place = GetPlace(*surface);
  const VEXMathPoint point = surface->EvalPoint(place);
  VEXMathVector du, dv;
  surface->EvalFirstDeriv(place, du, dv);
  auto* arrows = new VEX3DBagRep;
  arrows->SetPickMode(1);
  arrows->SetShowMode(!_mode);
  AddArrow(arrows, point, du, "U");
  AddArrow(arrows, point, dv, "V");
  VEXKyShowInPart(arrows);
  _display = VEXKy3DISO_var::Take(new VEXKy3DISO(arrows));
  _InteractiveSet->AddElement(_display);
}
