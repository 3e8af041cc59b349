/*
 * Keeps the primitives of a mark in step with its settings. A setter stores its value and then
 * runs CreateGPs, which fills the slots from the front and counts them in _put. Put reuses a
 * primitive of the right kind, Add clears the slot and all behind it first, and a last DropAfter
 * removes what is left over. The hidden area takes the slot after the figure.
 */
#include "VEXKy3DCrossRep.h"

#include "VEX3DLineGP.h"
#include "VEX3DMarkerGP.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyLightOff.h"

namespace {

constexpr float radiusOfCircle = 1, reachOfSymbol = 2; // millimetres

// A null array gives no items, and a negative count is taken as 0.
template <class Item> std::vector<Item> Copy(const Item* items, short n) {
  return items ? std::vector<Item>(items, items + std::max<short>(n, 0)) : std::vector<Item>();
}

} // namespace

VEXKy3DCrossRep::VEXKy3DCrossRep(const VEXMathPoint& origin, float length, const VEXMathPoint* towards, short n,
                                 float area, VEXKyCrossType type)
    : _origin(origin), _length(length), _area(area), _branches(Copy(towards, n)), _type(type) {
  CreateGPs();
}

VEXKy3DCrossRep::VEXKy3DCrossRep(const VEXMathPoint& origin, float length, const VEXMathVector* along, short n,
                                 float area, VEXKyCrossType type)
    : _origin(origin), _length(length), _area(area), _branches(Copy(along, n)), _type(type) {
  CreateGPs();
}

template <class Item> void VEXKy3DCrossRep::Replace(const Item* items, short n) {
  const auto* present = std::get_if<std::vector<Item>>(&_branches);
  // Null points with n = 3 on a cross that holds three vectors don't match in kind, so the
  // branches become an empty list of points.
  if (items || !present || static_cast<short>(present->size()) != n)
    _branches = Copy(items, n);
  CreateGPs();
}

void VEXKy3DCrossRep::ModifyDirections(const VEXMathVector* along, short n) { Replace(along, n); }
void VEXKy3DCrossRep::ModifyPoints(const VEXMathPoint* towards, short n) { Replace(towards, n); }

void VEXKy3DCrossRep::ModifyLength(float length) {
  _length = length;
  CreateGPs();
}

void VEXKy3DCrossRep::ModifyOrigin(const VEXMathPoint& origin) {
  _origin = origin;
  CreateGPs();
}

void VEXKy3DCrossRep::ModifySizeOfPicking(float area) {
  _area = area;
  CreateGPs();
}

void VEXKy3DCrossRep::Modify(const VEXMathPoint& origin, float length, const Branches& branches,
                             const VEXGeoFactory* part) {
  _origin = origin;
  _length = length;
  _branches = branches;
  CreateGPs(part);
}

void VEXKy3DCrossRep::CreateGPs() { CreateGPs(GetCurrentGeoFactory()); }

// Without a part the figure is left out, but the area is still made.
void VEXKy3DCrossRep::CreateGPs(const VEXGeoFactory* part) {
  _put = 0;
  const VEXMathPointf at(_origin);
  // AddBranchesTowards sets this again once it knows how far its branches reach.
  SetBoundingElement({at, 0, std::max(_area, GetScreenReach())});
  if (part && _type == VEXKyBranches) {
    if (const auto* along = std::get_if<std::vector<VEXMathVector>>(&_branches))
      AddBranchesAlong(*along, part->GetToleranceObject().GetSquaredLengthTolerance());
    else
      AddBranchesTowards(std::get<std::vector<VEXMathPoint>>(_branches));
  } else if (part && _type == VEXKyCircle)
    Add(new VEXKyCircleOnScreenGP(_origin, radiusOfCircle));
  else if (part && _type == VEXKySymbol)
    Add(new VEX3DMarkerGP(&at.x, 1, VEXSymbolPoint));
  if (_area != 0)
    Put<VEXKyHiddenAreaGP>(_origin, _area, true);
  DropAfter(_put);
}

// With _put at 1 and three primitives present, two are destroyed, the new one takes slot 1 and
// _put becomes 2.
void VEXKy3DCrossRep::Add(VEXGraphicPrimitive* gp) {
  DropAfter(_put++);
  AddGP(gp, GetGraphicAttributeSet());
}

/// Takes over the primitive that already stands there, if it is one of this kind: a moving hand waits for this.
template <class Primitive, class... Arguments> void VEXKy3DCrossRep::Put(const Arguments&... arguments) {
  auto* there = dynamic_cast<Primitive*>(GetGP(_put));
  if (!there)
    return Add(new Primitive(arguments...));
  there->Modify(arguments...);
  // A reused primitive still has the attributes of its last use.
  GetGPAttributes(_put++) = GetGraphicAttributeSet();
}

// Works from the back, so the indexes of those that stay don't shift.
void VEXKy3DCrossRep::DropAfter(int n) {
  while (GetGPSize() > n) {
    VEXGraphicPrimitive* last = GetGP(GetGPSize() - 1);
    RemoveGP(last);
    VEXGraphicPrimitive::Destroy(last);
  }
}

// Vectors within the tolerance have no usable direction and take no slot. Squares are compared to
// spare the root.
void VEXKy3DCrossRep::AddBranchesAlong(const std::vector<VEXMathVector>& along, double shortestSquare) {
  for (const VEXMathVector& way : along)
    if (way.SquareNorm() > shortestSquare)
      Put<VEXKy3DLineGP>(_origin, VEXMathDirection(way), _length);
}

void VEXKy3DCrossRep::AddBranchesTowards(const std::vector<VEXMathPoint>& points) {
  const VEXMathPointf at(_origin);
  double farthest = 0;
  for (const VEXMathPoint& point : points) {
    // With length 4 a point 10 away gets a branch of 2.5; with length 0 the factor is 1 and the
    // branch ends at the point.
    const VEXMathVector way = (point - _origin) * (_length != 0 ? 1 / _length : 1.f);
    const VEXMathPointf branch[] = {at, VEXMathPointf(_origin + way)};
    Add(new VEX3DLineGP(&branch[0].x, 2));
    farthest = std::max(farthest, way.Norm());
  }
  // These branches are lengths of the model, so their reach goes into the model radius and only
  // the area counts in millimetres.
  SetBoundingElement({at, static_cast<float>(farthest), _area});
}

// The reach in millimetres. Branches towards points have none, and a negative length reaches as
// far as a positive one.
float VEXKy3DCrossRep::GetScreenReach() const {
  switch (_type) {
  case VEXKyBranches:
    return std::holds_alternative<std::vector<VEXMathVector>>(_branches) ? std::abs(_length) : 0;
  case VEXKyCircle:
    return radiusOfCircle;
  default:
    return reachOfSymbol;
  }
}

void VEXKy3DCrossRep::DrawShading(VEXRender& render, int second) {
  // It needs a name to last until the base class has drawn.
  const VEXKyLightOff lightOff(render);
  VEXClass::DrawShading(render, second);
}
