/*
 * Builds what is seen of the handle, a cross, a centre mark and the arrows, and keeps the arrows
 * in step with the translation directions. Three lists share one index: _givenDirections holds the
 * unit vectors that were set, _directions those in use after directions seen end-on were replaced,
 * and _filterStates the outcome for each. SetTranslationDirections fills them and
 * UpdateDirectionReps then rebuilds or adjusts the arrows. UpdateRepsForCanonical reads and
 * overwrites the states, so the filter has to run before it.
 */
#include "VEX3DCustomRep.h"
#include "VEXGeoFactory.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyPT.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyScreen.h"
#include "VEXPalette.h"

namespace {

/// A null vector stays null.
VEXMathVector GetUnit(const VEXMathVector& v) { return v.SquareNorm() > 0 ? v / v.Norm() : v; }

VEX3DCustomRep* DrawCircle(float radius) {
  auto* rep = new VEX3DCustomRep;
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(VEXPalette::Highlight);
  rep->AddGP(new VEXKyCircleOnScreenGP(VEXMathO, radius), attributes);
  return rep;
}

} // namespace

// Everything is drawn around the origin: the handle carries it to the point.

void VEXKyPT::Paint(VEXGraphicAttributeSet& attributes) const {
  attributes.SetColor(_Settings ? VEXPalette::ByParts : VEXPalette::Green);
  if (!_Settings)
    return;
  unsigned rgb[3];
  _Settings->GetTranslatorsColor(rgb);
  attributes.SetColorRGBA(rgb[0], rgb[1], rgb[2]);
}

HRESULT VEXKyPT::CreateMainRep(VEX3DRep*& rep) {
  // The cross and its kind of centre are settled once; later directions reach it through
  // ModifyDirections in UpdateDirectionReps. The colour is set again on each call.
  if (!_mainRep) {
    int centre = 0;
    if (_Settings)
      _Settings->GetTranslatorCenterType(centre);
    using Cross = VEXKy3DCrossRep;
    // With the given directions as neighbours, the result does not depend on which entries have
    // already been replaced.
    FilterDirections(_givenDirections);
    _mainRep = new Cross(VEXMathO, 3, _directions.data(), GetCount(), 15,
                         centre == 1   ? Cross::VEXKySymbol
                         : centre == 2 ? Cross::VEXKyCircle
                                       : Cross::VEXKyBranches);
  }
  VEXGraphicAttributeSet attributes;
  Paint(attributes);
  attributes.RaisePriority(4);
  _mainRep->SetGraphicAttributeSet(attributes);
  _mainRep->SetInheritanceMode(VEXRep::Priority);
  rep = _mainRep;
  return S_OK;
}

HRESULT VEXKyPT::CreateChildrenHandles(VEXKy3DVisuHandle* handle) {
  if (!handle)
    return E_FAIL;
  const bool isFirst = !_childrenRep;
  if (isFirst)
    _childrenRep = new VEX3DBagRep;
  // The loop relies on Destroy taking the child out of the bag, as nothing else here lowers the
  // count.
  while (_childrenRep->GetNbChildren() > 0)
    _childrenRep->GetChild(_childrenRep->GetNbChildren() - 1)->Destroy();
  // These pointed to the children just destroyed, so they are dropped before the new ones are
  // made.
  _centerRep = nullptr;
  _directionReps.clear();

  HRESULT result = E_FAIL;
  if (_Settings && _Settings->GetMeshPointFeedBack() == 1) {
    result = CreateCenterRep();
    _childrenRep->AddChild(_centerRep);
  }
  for (int i = 0; i < GetCount(); ++i) {
    VEXKyFixedArrowRep* arrow = nullptr;
    result = CreateDirectionRep(_directions[i], arrow);
    // A null arrow is stored too, so that _directionReps keeps the indices of _directions.
    _directionReps.push_back(arrow);
    _childrenRep->AddChild(arrow);
    VEX3DRep* rep = arrow;
    UpdateRepsForCanonical(rep, i);
  }
  // Made once for the bag; later calls refill the same bag and need no second handle.
  if (isFirst)
    new VEXKy3DVisuHandle(handle, "ChildrenHandle", 3, Geometry::NoManipulation, _childrenRep, Geometry::NoManipulation,
                          nullptr, 0);
  return result;
}

HRESULT VEXKyPT::CreateCenterRep() {
  _centerRep = new VEX3DBagRep;
  _centerRep->SetShowFreeMode(1);
  // The order matters: HighlightCenterRep expects the small circle as child 0 and the wide one as
  // child 1.
  for (float radius : {1.f, 4.f})
    _centerRep->AddChild(DrawCircle(radius));
  return HighlightCenterRep(0);
}

/// Shows the wide circle in place of the small one.
HRESULT VEXKyPT::HighlightCenterRep(unsigned char on) {
  if (_mainRep)
    _mainRep->SetHighlightMode(on == 1);
  if (!_centerRep)
    return E_FAIL;
  for (int i : {0, 1}) {
    // With on = 1, child 0 gets 1 and is hidden while child 1 gets 0 and is shown; with on = 0 it
    // is the other way round.
    const int hidden = (i == 0) == (on != 0);
    _centerRep->GetChild(i)->SetShowFreeMode(hidden);
    _centerRep->GetChild(i)->SetShowMode(hidden);
  }
  return S_OK;
}

HRESULT VEXKyPT::CreateDirectionRep(const VEXMathVector& direction, VEXKyFixedArrowRep*& arrow) {
  arrow = nullptr;
  const auto factory = GetCurrentGeoFactory();
  // A direction within the tolerance gets no arrow. The caller is left with null, which the code
  // that highlights or updates arrows tests for. Squares are compared, so no root is needed.
  if (!factory || direction.SquareNorm() <= factory->GetToleranceObject().GetSquaredLengthTolerance())
    return E_FAIL;
  int length, head, base;
  GetDirectionRepDimensions(length, head, base);
  arrow =
      new VEXKyFixedArrowRep(VEXMathPointf(), VEXMathDirectionf(VEXMathDirection(direction)), length, head, base, 1, 1);
  VEXGraphicAttributeSet attributes;
  Paint(attributes);
  arrow->SetGraphicAttributeSet(attributes);
  return S_OK;
}

HRESULT VEXKyPT::GetDirectionRepDimensions(int& length, int& arrow, int& base) const {
  // One row per arrow type, in the order length, arrow, base: type 1 gives 8, 4 and 4. Without
  // settings type 0 applies.
  constexpr int types[][3] = {{8, 0, 6}, {8, 4, 4}, {8, 4, 0}, {0, 0, 0}};
  int type = 0;
  if (_Settings)
    _Settings->GetTranslatorArrowType(type);
  // These stay in force for a type outside the table. The callers in this file ignore the E_FAIL
  // and draw with them.
  length = 8, arrow = 4, base = 2;
  if (type < 0 || type >= static_cast<int>(std::size(types)))
    return E_FAIL;
  length = types[type][0], arrow = types[type][1], base = types[type][2];
  return S_OK;
}

// Directions

HRESULT VEXKyPT::GetTranslationDirections(const VEXMathVector*& directions, short& count) const {
  if (_directions.empty())
    return E_FAIL;
  // Points into _directions and is no copy, so it must not be kept across a call that sets the
  // directions again.
  directions = _directions.data();
  count = GetCount();
  return S_OK;
}

HRESULT VEXKyPT::SetTranslationDirections(const VEXMathVector* const directions, short count) {
  _givenDirections.clear();
  // Stored with length 1, as the angle test in FiltreDirection needs: (0, 0, 5) becomes (0, 0, 1).
  // Without an array the list is filled with count null vectors.
  for (int i = 0; i < count; ++i)
    _givenDirections.push_back(directions ? GetUnit(directions[i]) : VEXMathVector());
  _directions = _givenDirections;
  // Must have its new size before the filter runs, which writes one state per direction.
  _filterStates.assign(_directions.size(), 0);
  FilterDirections(_directions);
  if ((HasStyle(Geometry::AlongDirection) || (_mainHandle && _supportType == VEXKyFeatureGeometry)) &&
      IsIndex(_manipulatedDirection))
    _mainHandle->SetTranslationDirection(VEXMathDirection(_directions[_manipulatedDirection]), 1);
  const HRESULT result = UpdateDirectionReps();
  UpdateVisu();
  return result;
}

/// Takes the given directions again and replaces those that are seen from their end. The neighbour of each is the one
/// before it; the list may be that of the results, which then are neighbours themselves.
void VEXKyPT::FilterDirections(const std::vector<VEXMathVector>& neighbours) {
  if (_directions.empty())
    return;
  const VEXKyScreen screen;
  for (int i = 0; i < GetCount(); ++i) {
    // Starting from the given direction lets a replaced one return once the view has turned.
    _directions[i] = _givenDirections[i];
    // If the neighbours are _directions itself, entry 0 of four sees entry 3 as the last pass left
    // it, while entries 1 to 3 see one already treated in this pass.
    FiltreDirection(screen, neighbours[i > 0 ? i - 1 : GetCount() - 1], i);
  }
}

void VEXKyPT::FiltreDirection(const VEXKyScreen& screen, const VEXMathVector& neighbour, int index) {
  int& state = _filterStates[index];
  state = 0;
  // Outside the two compass supports only a pair of directions is filtered; others keep state 0
  // and stay as given.
  if (_supportType != VEXKyCompassNormal && _supportType != VEXKyCompassPlane && GetCount() != 2)
    return;
  float degrees = 5;
  if (_Settings)
    _Settings->GetDumbbellsFeedBack(degrees);
  VEXMathVector& direction = _directions[index];
  const auto see = [this](const VEXMathDirectionf& inScene) { return _part.ToPart(VEXMathDirection(inScene)); };
  const double along = direction * see(screen.viewpoint.GetSightDirection());
  // Both vectors have length 1, so the product is the cosine of the angle between them. For 5
  // degrees the limit is about 0.996: a product of 0.999 is replaced, one of 0.99 stays.
  const double limit = std::cos(degrees * VEXDegreeToRadian);
  if (std::abs(along) <= limit)
    return;
  // Noted before the direction is replaced, as the sign of the product cannot be recovered from it
  // afterwards: 2 points along the sight, 3 against it.
  state = along > 0 ? 2 : 3;

  const VEXMathVector right = see(screen.viewpoint.GetRightDirection()), up = see(screen.viewpoint.GetUpDirection());
  // Takes the axis in the sense nearer to the direction; byDefault settles an exact tie.
  const auto turnTo = [&](const VEXMathVector& axis, bool byDefault) {
    const double side = direction * axis;
    direction = (side > 0 || (side == 0 && byDefault)) ? axis : -axis;
  };
  if (GetCount() == 2) {
    // In a tie, index 0 goes right and index 1 left, so the pair stays opposed.
    turnTo(right, index % 2 == 0);
  } else if (GetCount() == 4) { // the one that the neighbour leaves free
    // A neighbour lying along right gives 1 or -1, so this direction takes up; one lying along up
    // gives 0, so it takes right. The bound 0.7 is close to the cosine of 45 degrees.
    const double taken = right * neighbour;
    turnTo(std::abs(taken) < 0.7 ? right : up, taken > 0);
  } else {
    direction = VEXMathI;
  }
}

HRESULT VEXKyPT::UpdateDirectionReps() {
  if (!_mainHandle || _directions.empty())
    return E_FAIL;
  HRESULT result = S_OK;
  // A changed number of directions needs new arrows throughout; otherwise the existing ones are
  // adjusted in place.
  if (_directionReps.size() != _directions.size()) {
    result = CreateChildrenHandles(_mainHandle);
  } else if (const auto factory = GetCurrentGeoFactory()) {
    const double null = factory->GetToleranceObject().GetSquaredLengthTolerance();
    // Follows a view that has turned, and also brings the states back to 0, 2 or 3 after
    // UpdateRepsForCanonical has written its own values into them.
    FilterDirections(_directions);
    for (int i = 0; i < GetCount(); ++i) {
      VEXKyFixedArrowRep*& arrow = _directionReps[i];
      if (_directions[i].SquareNorm() <= null) {
        // The slot stays in the list with null, so the indices of the other arrows do not shift.
        if (arrow)
          std::exchange(arrow, nullptr)->Destroy();
        continue;
      }
      if (!arrow) {
        CreateDirectionRep(_directions[i], arrow);
        _childrenRep->AddChild(arrow);
      }
      VEX3DRep* rep = arrow;
      UpdateRepsForCanonical(rep, i);
    }
  }
  if (_mainRep)
    _mainRep->ModifyDirections(_directions.data(), GetCount());
  return result;
}

// Directions along the axes of the part are marked

struct VEXKyPT::CompassMarks {
  bool isCanonical = false; // the compass stands along the axes of the part
  bool isSeenSo = false;    // and the screen along those of the compass
};

VEXKyPT::CompassMarks VEXKyPT::FindCompassMarks() const {
  CompassMarks marks;
  if (!_Compass)
    return marks;
  VEXMathAxis inScene;
  _Compass->GetPosition(inScene);
  // Brought into the part first, because I, J and K below are the axes of the part.
  const VEXMathAxis axis = _part.ToPart(inScene);
  const VEXMathVector axes[] = {axis.GetFirstDirection(), axis.GetSecondDirection(), axis.GetThirdDirection()};
  const int plane = _Compass->GetPrivilegedPlane();
  // Only the compass axis that belongs to the privileged plane is tested. For plane 1 the third
  // one must be parallel to K, while the other two may be turned about it.
  marks.isCanonical = (plane == 1 && axes[2].IsParallel(VEXMathK)) || (plane == 2 && axes[0].IsParallel(VEXMathI)) ||
                      (plane == 3 && axes[1].IsParallel(VEXMathJ));

  VEXMathPlane screen;
  GetScreenPlane(screen);
  screen = _part.ToPart(screen);
  const auto find = [&](const VEXMathVector& direction) {
    for (int i = 0; i < 3; ++i)
      if (axes[i].IsParallel(direction))
        return i;
    return -1;
  };
  const int first = find(screen.GetFirstDirection()), second = find(screen.GetSecondDirection());
  // The two screen axes must match two different compass axes: 0 and 2 will do, -1 and 2 will not.
  marks.isSeenSo = first >= 0 && second >= 0 && first != second;
  return marks;
}

HRESULT VEXKyPT::UpdateRepsForCanonical(VEX3DRep*& rep, int index) {
  auto* arrow = dynamic_cast<VEXKyFixedArrowRep*>(rep);
  if (!arrow || !IsIndex(index))
    return S_OK;
  // Type -1 is passed on unchanged if the level check below is not met; the filter states then
  // have no influence.
  int length, head, base, type = -1;
  GetDirectionRepDimensions(length, head, base);
  if (VEXKyRWQLevelManager::GetNQRR19SP6()) {
    int& state = _filterStates[index];
    // An arrow that was replaced because it is seen end-on has a fixed size, whatever the settings
    // say.
    if (state == 2 || state == 3)
      length = 8, head = 4, base = 2;
    const bool isOfCompass = _supportType == VEXKyCompassNormal || _supportType == VEXKyCompassPlane;
    const CompassMarks marks = FindCompassMarks();
    // Marks the canonical case on top of the filter result: 0 becomes 1, 2 becomes 4 and 3 becomes
    // 5. Running this again on a 4 would give 1, so the states have to come fresh from the filter.
    if (marks.isCanonical && (isOfCompass || (_supportType == VEXKyScreenPlane && marks.isSeenSo)))
      state = state == 2 ? 4 : state == 3 ? 5 : 1;
    else if (GetCount() > 2 && !isOfCompass && !(_supportType == VEXKyScreenPlane && marks.isCanonical))
      state = 0;
    unsigned char growsWhenDragged = 0;
    if (_Settings)
      _Settings->GetCanoDirections3DFeedBack(growsWhenDragged);
    // The arrow being manipulated doubles, 8, 4, 2 becoming 16, 8, 4, unless its state shows that
    // it was replaced.
    if (growsWhenDragged && index == _manipulatedDirection && state <= 1)
      length *= 2, head *= 2, base *= 2;
    type = state;
  }
  arrow->Modify(VEXMathPointf(), VEXMathDirectionf(VEXMathDirection(_directions[index])), length, head, base, 1, 1,
                type);
  return S_OK;
}
