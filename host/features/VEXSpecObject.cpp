/*
 * Implements a feature: its inputs, its place in the tree and its result, which is a body or a
 * cloud together with the names of its cells. Update runs a build that puts its body aside, and
 * the feature takes it over only when the build ends without an error. Former results and places
 * go into the open transaction before they change, so that undo can exchange them. A result set
 * outside a build is also spread to the features that stand on this one.
 */
#include "VEXSpecObject.h"

#include <algorithm>

#include "VEXCallbackManager.h"
#include "VEXCloudOfPoints.h"
#include "VEXDiaNoEngine.h"
#include "VEXError.h"
#include "VEXFeatureAnnouncement.h"
#include "VEXFeatureChange.h"
#include "VEXFeatureOf.h"
#include "VEXFeatureResult.h"
#include "VEXIGeometricalElement.h"
#include "VEXMMUpdateSettings.h"
#include "VEXPartContainer.h"
#include "VEXScopeExit.h"
#include "VEXSpecTransaction.h"
#include "VEXTopologicalOperator.h"

namespace {

/// Kept with a body.
struct Owner {
  VEXSpecObject* feature = nullptr;
};
// The pointer back is not counted. A body can outlive its feature in an undo record, so DropBody
// clears the pointer before the feature is gone.
VEXSpecObject*& OwnerOf(const VEXBody& body) { return body.Keep<Owner>().feature; }

// Whoever keeps the geometry must have added a use first, as SetCloud and TakeBody do. Geometry
// without a factory is left alone.
void EndHold(VEXGeometry* geometry) {
  if (VEXGeoFactory* factory = geometry->GetHome())
    factory->Remove(geometry, 1);
}

/// The same result once more is nothing to take back, unless somebody gives it, who may write into it. Only asked for
/// where it would be recorded.
bool IsSameResult(const VEXSpecObject& feature, const VEXBody* body) {
  // The comparison of the bodies comes last, so it is made only when all the cheaper tests have
  // passed.
  return feature.HasBuild() && !VEXFeatureChange::IsFollowing(&feature) && VEXDiaNoEngine::GetCurrentTransaction() &&
         !feature.GetError() && VEXFeatureResult::IsSame(body, feature.GetBody());
}

} // namespace

/// What a feature had, kept in the factory until it is had again or forgotten.
struct VEXSpecObject::Result {
  // The uses hold body and cloud while only an undo record refers to them. ExchangeResult swaps
  // the pointers without touching the counts, since both sides own one use of what they have.
  explicit Result(const VEXSpecObject& feature)
      : body(feature._body), cloud(feature._cloud), names(feature._scope.GetNames()), error(feature._error) {
    for (VEXGeometry* used : {static_cast<VEXGeometry*>(body), static_cast<VEXGeometry*>(cloud)})
      if (used)
        used->AddUse();
  }
  // A copy would remove the same uses a second time.
  Result(const Result&) = delete;
  Result& operator=(const Result&) = delete;
  ~Result() {
    for (VEXGeometry* used : {static_cast<VEXGeometry*>(body), static_cast<VEXGeometry*>(cloud)})
      if (used)
        used->RemoveUse(1);
  }
  VEXBody_var body;
  VEXGeometry_var cloud;
  VEXBrpScope::Names names;
  int error;
};

VEXSpecObject::VEXSpecObject(VEXStartUp& type, VEXPartContainer& container, const VEXUnicodeString& name)
    : VEXSpecObject(type) {
  _container = &container;
  _name = name;
}

VEXSpecObject::VEXSpecObject(VEXStartUp& type) : _type(type), _container(nullptr) {
  for (const auto& [attribute, about] : type.GetAttributes())
    _attributes.push_back(std::make_unique<Attribute>(attribute, about.kind, about.quality));
}

VEXSpecObject::~VEXSpecObject() {
  // Children may live on through other references, and their pointer to the father is not counted.
  for (const VEXISpecObject_var& child : _children)
    static_cast<VEXSpecObject*>(child->GetImpl())->_father = nullptr;
  DropBody();
  if (_cloud)
    _cloud->RemoveUse(1);
}

HRESULT VEXSpecObject::QueryInterface(const GUID& id, void** out) {
  const VEXMetaClass* asked = VEXMetaClass::Find(id);
  // Geometry classes are answered by the geometry of the result, so the pointer that comes out is
  // not this feature.
  if (asked && out && VEXFeatureResult::IsGeometryClass(asked)) {
    VEXBaseUnknown* geometry = VEXFeatureResult::GetGeometry(*this, asked);
    return geometry ? geometry->QueryInterface(id, out) : (*out = nullptr, E_NOINTERFACE);
  }
  if (asked && out && !VEXFeatureResult::Allows(*this, asked))
    return *out = nullptr, E_NOINTERFACE;
  return VEXClass::QueryInterface(id, out);
}

VEXISpecObject* VEXSpecObject::GetReferenceObject() {
  const VEXISpecObject_var prototype = _type.GetPrototype();
  return prototype == this ? nullptr : VEXISpecObject_var(prototype).Give();
}

VEXIContainer_var VEXSpecObject::GetContainer() { return VEXIContainer_var(_container); }

VEXISpecObject* VEXSpecObject::GetFather() {
  // The caller gets a reference of its own and has to release or adopt it.
  if (_father)
    _father->AddRef();
  return _father;
}

VEXListValVEXBaseUnknown_var* VEXSpecObject::GetObjects(const char* className) {
  const std::string_view asked = className ? className : "";
  auto objects = std::make_unique<VEXListValVEXBaseUnknown_var>();
  if (_body && (asked == VEXBody::ClassName() || asked == VEXGeometry::ClassName()))
    objects->Append(VEXBaseUnknown_var(_body));
  if (_body && asked == VEXCell::ClassName()) {
    VEXListPtrVEXCell cells;
    _body->GetAllCells(cells);
    for (VEXCell* cell : cells)
      objects->Append(VEXBaseUnknown_var(cell));
  }
  if (_cloud && asked == VEXCloudOfPoints::ClassName())
    objects->Append(VEXBaseUnknown_var(_cloud));
  // The caller owns the list. Nothing found gives null and not an empty list.
  return objects->Size() ? objects.release() : nullptr;
}

void VEXSpecObject::Update(VEXBaseUnknown*) {
  if (!CanUpdate())
    return;
  // A type that writes into another feature goes through VEXFeatureChange, except while that is
  // updating this very feature; only then does the build below run.
  if (_type.GetMoves() && !VEXFeatureChange::IsUpdating(this))
    return VEXFeatureChange::Update({this}); // others may move it again
  // The one-time build is taken out before it runs, so it is used up even when it throws.
  const auto build = nextBuild ? std::exchange(nextBuild, nullptr) : _type.GetBuild();
  Build made;
  _build = &made;
  try {
    // While _build is set, SetBody writes into made. The guard clears it on success and on
    // failure, before the catch block runs, so no pointer into this stack frame stays behind.
    const VEXScopeExit over([&] { _build = nullptr; });
    build(*this);
  } catch (const VEXError& error) {
    // Only the first failure in a row is recorded. When the error goes from 0 to 1, the record
    // keeps the last good state; a second failure finds 1 and adds nothing.
    if (!_error)
      RecordResult();
    // The same reason twice in a row is told once; a new text, or a failure after a success, is
    // told again.
    if (!_error || !(_reason == error.GetText())) {
      _reason = error.GetText();
      _isReasonTold = false;
    }
    _error = 1;
    // The feature never took this body over. Its current body is spared, since a build may have
    // handed over the same one.
    if (made.body && made.body != _body)
      EndHold(made.body);
    throw;
  }
  // A build that set a null body drops the old one, while a build that set none leaves it in
  // place.
  if (made.hasBody) {
    if (made.body != _body && !IsSameResult(*this, made.body))
      RecordResult();
    TakeBody(made.body, made.journal.get());
  }
  _error = 0;
  // Unlike Announce, this does not make the dependent features follow.
  Publish();
}

void VEXSpecObject::Reparent(const char*, const VEXISpecObject_var& father, const char*) {
  if (father)
    SetFather(static_cast<VEXSpecObject*>(father->GetImpl()));
}

void VEXSpecObject::SetBody(VEXBody* body, const VEXHDKJournalList* journal) {
  if (_build) {
    _build->hasBody = true;
    _build->body = body;
    _build->journal.reset();
    // A copy is needed because the caller may empty its journal before the build is over.
    if (journal)
      (_build->journal = std::make_unique<VEXHDKJournalList>())->Copy(journal);
    return;
  }
  // The same body again may have been written in place. There is no other body to record, but
  // TakeBody still renames its cells and notes its change count.
  if (body != _body)
    RecordResult();
  TakeBody(body, journal);
  _error = 0;
  Announce();
}

/// Results that a feature makes by following others follow again when these go back, unless updates wait for people;
/// what it had kept since it failed does not.
void VEXSpecObject::RecordResult() {
  const bool followsAgain = VEXFeatureChange::IsFollowing(this) && VEXMMUpdateSettings::IsAutomatic() && !_error;
  VEXSpecTransaction* open = followsAgain ? nullptr : VEXSpecTransaction::GetCurrent(_container);
  // The former result is shared because std::function must be copyable and Result is not. After an
  // exchange it holds what the feature had just before, so the same record serves undo and redo.
  if (open)
    open->Record(*this, [this, former = std::make_shared<Result>(*this)] { ExchangeResult(*former); });
}

void VEXSpecObject::ExchangeResult(Result& other) {
  // With the same body _bodySeen stays as it is: if 4 was seen and the count is 6, IsWritten
  // remains true and the change can still be followed.
  const bool isOther = _body != other.body; // what was written into the same one is still to be followed
  if (isOther)
    DisownBody();
  const VEXBrpScope::Names names = _scope.GetNames();
  _scope.SetNames(other.names);
  other.names = names;
  std::swap(_body, other.body);
  std::swap(_cloud, other.cloud);
  std::swap(_error, other.error);
  if (isOther)
    OwnBody();
}

void VEXSpecObject::SetCloud(VEXGeometry* cloud) {
  if (cloud != _cloud)
    RecordResult();
  // The new use is added before the old one is removed. Setting the same cloud again takes its
  // count from 1 to 2 and back to 1, never to 0.
  const VEXGeometry_var former = _cloud;
  if (cloud) {
    cloud->AddUse();
    EndHold(cloud);
  }
  _cloud = cloud;
  if (former)
    former->RemoveUse(1);
  if (!_build)
    Announce();
}

void VEXSpecObject::GeometryChanged() {
  if (!_build && IsWritten())
    Announce();
}

/// Whether the body was written in place. Its boxes and kernel shapes follow when somebody asks for them: a dragged
/// control point only needs the picture.
bool VEXSpecObject::FollowBody() {
  if (!IsWritten())
    return false;
  // With 5 seen and a count of 7 this notes 7 and returns true; a second call returns false until
  // the body is written again.
  _bodySeen = _body->GetChangeCount();
  return true;
}

void VEXSpecObject::TakeBody(VEXBody* body, const VEXHDKJournalList* journal) {
  const VEXBody_var kept = body;
  std::vector<VEXBrpScope*> inputs;
  for (VEXSpecObject* input : GetInputs()) {
    inputs.push_back(&input->GetScope());
    VEXSpecObject* owner = VEXOwnerOf(VEXBaseUnknown_var(input)); // it keeps the names of its cells
    if (owner && owner != input)
      inputs.push_back(&owner->GetScope());
  }
  // The names are carried over while the former body is still held.
  _scope.Rename(body, journal, inputs);
  if (body) {
    // The use comes before DropBody, so a body that replaces itself keeps at least one. DropBody
    // also clears its owner, which OwnBody then sets again.
    body->AddUse();
    EndHold(body);
  }
  DropBody();
  _body = body;
  OwnBody();
}

void VEXSpecObject::OwnBody() {
  if (!_body)
    return;
  OwnerOf(*_body) = this;
  _bodySeen = _body->GetChangeCount();
}

void VEXSpecObject::DisownBody() { // unless it is another's by now
  if (_body && OwnerOf(*_body) == this)
    OwnerOf(*_body) = nullptr;
}

void VEXSpecObject::DropBody() {
  if (!_body)
    return;
  DisownBody();
  _body->RemoveUse(1);
  _body = nullptr;
}

/// Announcements may be kept back until a step has gone back, but not from those that follow meanwhile.
void VEXSpecObject::Announce() {
  if (VEXFeatureChange::IsFollowing(this) || !VEXFeatureAnnouncement::KeepBack(*this))
    VEXFeatureChange::Spread(*this);
}

void VEXSpecObject::Publish() {
  // An announcement that is kept back leaves the stamp alone, so the stamp rises only together
  // with one that is sent.
  if (VEXFeatureAnnouncement::KeepBack(*this))
    return;
  ++_stamp;
  VEXFeatureAnnouncement::Send(*this);
}

VEXSpecObject::Attribute* VEXSpecObject::GetAttribute(const char* name) const {
  for (const auto& attribute : _attributes)
    if (name && attribute->name == name)
      return attribute.get();
  return nullptr;
}

// Only attributes of quality 1 count as inputs. A feature that is referred to twice is listed
// twice.
std::vector<VEXSpecObject*> VEXSpecObject::GetInputs() const {
  std::vector<VEXSpecObject*> inputs;
  for (const auto& attribute : _attributes)
    for (const VEXISpecObject_var& value : attribute->values)
      if (value && attribute->quality == 1)
        inputs.push_back(static_cast<VEXSpecObject*>(value->GetImpl()));
  return inputs;
}

bool VEXSpecObject::HasInput(const VEXSpecObject* input) const {
  const auto isInput = [input](VEXISpecObject* value) { return value && value == input; };
  return std::any_of(_attributes.begin(), _attributes.end(), [&](const auto& attribute) {
    return attribute->quality == 1 && std::any_of(attribute->values.begin(), attribute->values.end(), isInput);
  });
}

VEXSpecObject* VEXSpecObject::GetMoved() {
  const auto& moves = _type.GetMoves();
  const VEXISpecObject_var moved = moves ? moves(*this) : VEXISpecObject_var();
  return moved ? static_cast<VEXSpecObject*>(moved->GetImpl()) : nullptr;
}

int VEXSpecObject::GetPlace() const {
  for (std::size_t i = 0; _father && i < _father->_children.size(); ++i)
    if (static_cast<VEXISpecObject*>(_father->_children[i]) == this)
      return static_cast<int>(i) + 1;
  // Also reached when BelongTo has set a father that does not list this feature among its
  // children.
  return 0;
}

void VEXSpecObject::SetFather(VEXSpecObject* father, int position) {
  // The list of the old father may hold the last reference, so this one keeps the feature alive
  // between erase and insert.
  const VEXISpecObject_var self = this;
  // The whole line of fathers is checked before anything changes, so a throw leaves the tree as it
  // was.
  for (VEXSpecObject* at = father; at; at = at->_father)
    if (at == this)
      throw VEXError("A feature cannot be put below itself.");
  if (father && father == _father && position == 0 && father->_children.back()->GetImpl() == this)
    return; // it is the last one already
  // The record reads the present father and place, so it has to be made before the erase.
  if (VEXSpecTransaction* open = VEXSpecTransaction::GetCurrent(_container))
    open->RecordMove(*this);
  if (const int place = GetPlace())
    _father->_children.erase(_father->_children.begin() + place - 1);
  _father = father;
  if (!father)
    return;
  auto& brothers = father->_children;
  // The position counts after the removal. Among A, B, C, moving A to 2 gives B, A, C; for 3 only
  // two brothers are left, so A is appended.
  const bool isPlace = position >= 1 && position <= static_cast<int>(brothers.size());
  brothers.insert(isPlace ? brothers.begin() + position - 1 : brothers.end(), self);
}

VEXISpecObject_var VEXIGeometricalElement::FindOwner(const VEXBody* body) {
  return VEXISpecObject_var(body ? OwnerOf(*body) : nullptr);
}
