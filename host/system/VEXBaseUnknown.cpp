/*
 * Counts references, finds the whole behind a part, answers interfaces and takes objects apart at
 * their end. Calls on a part climb to its whole through the record, so that count, identity and
 * callback manager are shared. The dictionary chooses who answers a query, and the parts it makes
 * are entered in the whole's record by AddPart. They stay there until the whole ends and deletes
 * them.
 */
#include "VEXBaseUnknown.h"

#include <utility>

#include "VEXCallbackManager.h"
#include "VEXDictionary.h"
#include "VEXError.h"
#include "VEXObjectRecord.h"

namespace {
/// The count of an object that is ending: handles made and given back meanwhile start no second end.
constexpr unsigned ending = 1u << 30;

/// The part that ends next. Extensions come first, so that they reach their whole through its adapters; of each kind
/// the last one made.
VEXBaseUnknown* TakeNextToEnd(std::vector<VEXObjectRecord::Part>& parts) {
  // The entry stays in the list with a null object. A question asked during the end therefore
  // still finds the key and gets null, instead of making the part anew. Of extension A, adapter B
  // and extension C, made in this order, C ends first, then A, then B.
  for (const bool adapters : {false, true})
    for (auto part = parts.rbegin(); part != parts.rend(); ++part)
      if (part->object && part->isAdapter == adapters)
        return std::exchange(part->object, nullptr);
  return nullptr;
}
} // namespace

void VEXThrowNullHandle(const char* className) {
  throw VEXError((std::string("There is no ") + className + " behind this handle").c_str());
}

VEXMetaClass* VEXBaseUnknown::MetaObject() {
  static VEXMetaClass* const meta =
      VEXMetaClass::Retrieve({.name = "VEXBaseUnknown", .id = VEXGuidOfName("VEXBaseUnknown")});
  return meta;
}

// Covers objects deleted without End. After End there are no parts left to delete, only the
// record.
VEXBaseUnknown::~VEXBaseUnknown() {
  EndRecord();
  delete _record;
}

VEXObjectRecord& VEXBaseUnknown::Record() {
  if (!_record)
    _record = new VEXObjectRecord;
  return *_record;
}

// Climbs from whole to whole until an object has none above it.
VEXBaseUnknown* VEXBaseUnknown::GetImpl() const {
  auto* self = const_cast<VEXBaseUnknown*>(this);
  return _record && _record->whole ? _record->whole->GetImpl() : self;
}

int VEXBaseUnknown::IsEqual(const VEXBaseUnknown* other) const { return other && GetImpl() == other->GetImpl(); }

unsigned VEXBaseUnknown::AddRef() {
  VEXBaseUnknown* whole = GetImpl();
  return whole == this ? ++_count : whole->AddRef();
}

unsigned VEXBaseUnknown::Release() {
  VEXBaseUnknown* whole = GetImpl();
  if (whole != this)
    return whole->Release();
  // Kept in a local, because the object may be deleted before the return.
  const unsigned left = --_count;
  if (left == 0)
    LastReferenceGone();
  return left;
}

void VEXBaseUnknown::End() {
  _count = ending;
  // Has to come before the delete: in the destructor of this base, overrides of derived classes
  // are no longer reached.
  EndSubscriptions();
  EndRecord();
  delete this;
}

void VEXBaseUnknown::EndRecord() {
  if (!_record)
    return;
  for (;;) { // a part that ends may still ask for others, or for the callback manager
    // Taken out of the record before the delete. If a part asks for the manager while it ends, a
    // new one is made, and the next pass deletes that too.
    delete std::exchange(_record->callbacks, nullptr);
    VEXBaseUnknown* part = TakeNextToEnd(_record->parts);
    if (!part)
      return;
    // Parts are deleted directly, not through End, so their subscriptions are ended here.
    part->EndSubscriptions();
    delete part;
  }
}

HRESULT VEXBaseUnknown::QueryInterface(const GUID& interfaceId, void** out) {
  if (!out)
    return E_INVALIDARG;
  *out = nullptr;
  VEXBaseUnknown* whole = GetImpl();
  if (whole != this)
    return whole->QueryInterface(interfaceId, out);
  VEXBaseUnknown* answer = VEXDictionary::Answer(*this, VEXMetaClass::Find(interfaceId));
  if (!answer)
    return E_NOINTERFACE;
  // For a part this counts on its whole, which the caller thereby keeps alive.
  answer->AddRef();
  *out = answer;
  return S_OK;
}

VEXBaseUnknown* VEXBaseUnknown::Query(const char* interfaceName) {
  GetImpl()->GetMetaObject(); // from now on its bases are known by name
  const VEXMetaClass* interface = VEXMetaClass::Find(interfaceName);
  void* answer = nullptr;
  if (interface)
    QueryInterface(interface->GetId(), &answer);
  return static_cast<VEXBaseUnknown*>(answer);
}

VEXCallbackManager* VEXBaseUnknown::GetCallbackManager() {
  VEXBaseUnknown* whole = GetImpl();
  if (whole != this)
    return whole->GetCallbackManager();
  VEXObjectRecord& record = Record();
  if (!record.callbacks) {
    record.callbacks = new VEXCallbackManager;
    // The manager counts and identifies itself as its owner, but is not in the list of parts;
    // EndRecord deletes it separately.
    record.callbacks->Record().whole = this;
  }
  return record.callbacks;
}

const VEXObjectRecord::Part* VEXObjectRecord::FindPart(const VEXBaseUnknown& whole, const void* key) {
  if (whole._record)
    for (const Part& part : whole._record->parts)
      if (part.key == key)
        return &part;
  return nullptr;
}

void VEXObjectRecord::AddPart(VEXBaseUnknown& whole, const Part& part) {
  part.object->Record().whole = &whole;
  whole.Record().parts.push_back(part);
}
