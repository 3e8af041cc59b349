/*
 * Makes parameters, points, directions, planes and sub-elements in the part of a document, and
 * removes features again. A creation that needs the part opens a Bracket, which calls Init and
 * Clean; these count their users, so the factories are looked up by the outermost pair and dropped
 * by it. The creations then test the factory they need and answer null without it.
 */
#include "VEXKyExtFactory.h"

#include <algorithm>

#include "LifeCycleObject.h"
#include "VEXBRepDecode.h"
#include "VEXICutAndPastable.h"
#include "VEXIFeaturize.h"
#include "VEXIPrtContainer.h"
#include "VEXISpecAttrAccess.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyUpdateFeatures.h"
#include "VEXMsgCatalog.h"
#include "VEXOsmSUHandler.h"
#include "VEXXHContext.h"

namespace {
VEXUnicodeString Label(const char* key) { return VEXMsgCatalog::BuildMessage("VEXHybridShapeNLS", key); }
} // namespace

// These labels are read from the catalogue once, during static initialisation. A global object in
// another file must not use them in its constructor, since the order between files is not fixed.
const VEXUnicodeString VEXKyExtFactory::_LengthName = Label("Length");
const VEXUnicodeString VEXKyExtFactory::_RatioName = Label("Real");
const VEXUnicodeString VEXKyExtFactory::_XName = Label("X");
const VEXUnicodeString VEXKyExtFactory::_YName = Label("Y");
const VEXUnicodeString VEXKyExtFactory::_ZName = Label("Z");

/// One creation.
class VEXKyExtFactory::Bracket {
public:
  // Init and Clean are virtual, so an override in a derived factory runs here too. The destructor
  // calls Clean on every return path, early ones included.
  explicit Bracket(VEXKyExtFactory& factory) : _factory(factory) { factory.Init(); }
  ~Bracket() { _factory.Clean(); }
  Bracket(const Bracket&) = delete;
  Bracket& operator=(const Bracket&) = delete;

private:
  VEXKyExtFactory& _factory;
};

HRESULT VEXKyExtFactory::SetDocument(VEXDocument* document) {
  // Takes effect at the next outermost Init; factories already looked up stay those of the earlier
  // document.
  _document = document;
  return S_OK;
}

void VEXKyExtFactory::Init() {
  // Only the first user looks things up. A caller's Init makes the count 1, CreateKyPoint raises
  // it to 2 and brings it back to 1, and the caller's Clean ends at 0. The count rises even when
  // no part is found, so each Init needs its Clean.
  if (_users++)
    return;
  const VEXIPrtContainer_var part = GetPartContainer(_document);
  if (!part)
    return;
  _part = part->GetPart();
  _container = part->GetContainer();
  const bool answered = VEXXHContext::Run([this] {
    _parms = VEXIPqxParmFactory_var(_container);
    _shapes = VEXIPHKFactory_var(_container);
    _clouds = VEXICldFactory_var(_container);
  });
  // Drops all three together, so that a run reported as failed leaves no partial set behind.
  if (!answered)
    _parms = nullptr, _shapes = nullptr, _clouds = nullptr;
}

void VEXKyExtFactory::Clean() {
  // A Clean without an Init stops at the first test, which keeps the count from going below zero.
  if (!_users || --_users)
    return;
  _shapes = nullptr, _clouds = nullptr, _parms = nullptr;
  _part = nullptr, _container = nullptr;
}

// This and the four creations below give an unnamed parameter with a starting value: 1 for the
// numeric ones, False for the boolean.
VEXIPqxParm_var VEXKyExtFactory::CreateKyAngle() {
  const Bracket creation(*this);
  return _parms ? _parms->CreateAngle("", 1) : VEXIPqxParm_var();
}
VEXIPqxParm_var VEXKyExtFactory::CreateKyBoolean() {
  const Bracket creation(*this);
  return _parms ? _parms->CreateBoolean("", VEXPqx::False) : VEXIPqxParm_var();
}
VEXIPqxParm_var VEXKyExtFactory::CreateKyInteger() {
  const Bracket creation(*this);
  return _parms ? _parms->CreateInteger("", 1) : VEXIPqxParm_var();
}
VEXIPqxParm_var VEXKyExtFactory::CreateKyLength() {
  const Bracket creation(*this);
  return _parms ? _parms->CreateLength("", 1) : VEXIPqxParm_var();
}
VEXIPqxParm_var VEXKyExtFactory::CreateKyReal() {
  const Bracket creation(*this);
  return _parms ? _parms->CreateReal("", 1) : VEXIPqxParm_var();
}

// Opens no Bracket, so the caller must hold one. Without a parameter factory it answers null, and
// the point or direction is still requested with null coordinates.
VEXIPqxParm_var VEXKyExtFactory::Coordinate(const VEXUnicodeString& name, double value) {
  return _parms ? _parms->CreateLength(name, value) : VEXIPqxParm_var();
}

VEXIKyPoint_var VEXKyExtFactory::CreateKyPoint() {
  const Bracket creation(*this);
  if (!_shapes)
    return {};
  return VEXIKyPoint_var(_shapes->CreatePoint(Coordinate(_XName, 0), Coordinate(_YName, 0), Coordinate(_ZName, 0)));
}

VEXIKyDirection_var VEXKyExtFactory::CreateKyDirection() {
  const Bracket creation(*this);
  if (!_shapes)
    return {};
  return VEXIKyDirection_var(
      _shapes->CreateDirection(Coordinate(_XName, 0), Coordinate(_YName, 0), Coordinate(_ZName, 1)));
}

VEXIKyPlane_var VEXKyExtFactory::CreateKyPlane() {
  const Bracket creation(*this);
  return _shapes ? VEXIKyPlane_var(_shapes->CreatePlane({0, 0, 0}, {1, 0, 0}, {0, 1, 0})) : VEXIKyPlane_var();
}

VEXIKyPointOnCurve_var VEXKyExtFactory::CreateKyPointOnCurve(const VEXISpecObject_var& curve, double ratio) {
  const Bracket creation(*this);
  if (!_shapes)
    return {};
  VEXIPqxParm_var place;
  // A ratio of 1.3 becomes 1 and -0.2 becomes 0.
  if (_parms)
    place = _parms->CreateReal(_RatioName, std::clamp(ratio, 0.0, 1.0));
  return VEXIKyPointOnCurve_var(_shapes->CreatePointOnCurve(curve, {}, place, 1, 0));
}

VEXIKyPointOnSurface_var VEXKyExtFactory::CreateKyPointOnSurface() {
  const Bracket creation(*this);
  if (!_shapes)
    return {};
  // Without the parameter factory these four stay null and the creation goes on. Otherwise the
  // direction is 0, 0, 1 and the length 0.
  VEXIPqxParm_var length, x, y, z;
  if (_parms) {
    length = _parms->CreateLength(_LengthName, 0);
    x = _parms->CreateReal(_XName, 0);
    y = _parms->CreateReal(_YName, 0);
    z = _parms->CreateReal(_ZName, 1);
  }
  const VEXIPHKDirection_var direction(_shapes->CreateDirection(x, y, z));
  return VEXIKyPointOnSurface_var(_shapes->CreatePointOnSurface({}, {}, direction, length));
}

VEXIKyPointOnCloud_var VEXKyExtFactory::CreateKyPointOnCloud() {
  const Bracket creation(*this);
  return _clouds ? VEXIKyPointOnCloud_var(_clouds->CreatePointOnCloud()) : VEXIKyPointOnCloud_var();
}

// Works from the feature and the cell alone, so it needs neither a Bracket nor a document.
VEXISpecObject_var VEXKyExtFactory::CreateSubElement(const VEXISpecObject_var& feature, VEXCell* cell) {
  const VEXIGeometricalElement_var element(feature);
  if (!element || !cell)
    return {};
  const VEXIFeaturize_var access(VEXBRepDecode(VEXCell_var(cell), element));
  return access ? access->Featurize(MfLastFeatureSupport | MfPermanentBody) : VEXISpecObject_var();
}

HRESULT VEXKyExtFactory::OSMKyStartUpHandler(const VEXUnicodeString& catalogue, const VEXUnicodeString& type,
                                             VEXISpecObject_var& made) {
  const Bracket creation(*this);
  return VEXOsmSUHandler(type, "", catalogue).Instanciate(made, _container, "");
}

// On answer 1 the caller's handle is untouched; on 0 it is null, so it no longer refers to the
// removed feature.
int VEXKyExtFactory::Remove(VEXISpecObject_var& feature) {
  const Bracket removal(*this);
  const VEXICutAndPastable_var cutter(_container);
  if (!feature || !cutter)
    return 1;
  VEXListValVEXBaseUnknown_var asked, all;
  asked.Append(VEXBaseUnknown_var(feature));
  // Extract fills the second list from the one feature asked for, and that fuller list is what
  // gets removed.
  cutter->Extract(asked, all, nullptr);
  cutter->Remove(all, nullptr);
  feature = nullptr;
  return 0;
}

HRESULT VEXKyExtFactory::RemoveUnAggregatedObject(VEXISpecObject_var& feature) {
  if (!feature)
    return E_FAIL;
  // A feature with a father stays, and the answer is still S_OK. The handle tells the cases apart:
  // it is null only after a removal.
  if (VEXISpecObject_var::Take(feature->GetFather()))
    return S_OK;
  const LifeCycleObject_var life(feature);
  if (!life)
    return E_FAIL;
  life->remove(0);
  feature = nullptr;
  return S_OK;
}

HRESULT VEXKyExtFactory::SetSpecObject(const VEXISpecObject_var& feature, const char* attribute,
                                       const VEXISpecObject_var& value) {
  const VEXISpecAttrAccess_var access(feature);
  VEXISpecAttrKey* key = access && attribute ? access->GetKey(attribute) : nullptr;
  if (!key)
    return E_FAIL;
  // A null value leaves the attribute as it is and still answers S_OK, so this method cannot clear
  // an attribute.
  if (value)
    access->SetSpecObject(key, value);
  return S_OK;
}

// Hands over the range of the list and does not empty it, so a second call updates the same
// features again.
void VEXKyExtFactory::Update() { VEXKyUpdateFeatures({_toUpdate.begin(), _toUpdate.end()}, 1, true); }
