#include "VEXBaseUnknown.h"

#include "VEXCallbackManager.h"
#include "VEXDictionary.h"
#include "VEXError.h"
#include "VEXObjectRecord.h"

namespace {
/// The count of an object that is ending: handles made and given back meanwhile start no second end.
constexpr unsigned ending = 1u << 30;
} // namespace

void VEXThrowNullHandle(const char* className) {
  throw VEXError((std::string("There is no ") + className + " behind this handle").c_str());
}

VEXMetaClass* VEXBaseUnknown::MetaObject() {
  static VEXMetaClass* const meta =
      VEXMetaClass::Retrieve({.name = "VEXBaseUnknown", .id = VEXGuidOfName("VEXBaseUnknown")});
  return meta;
}

VEXBaseUnknown::~VEXBaseUnknown() { EndRecord(); }

VEXObjectRecord& VEXBaseUnknown::Record() {
  if (!_record)
    _record = new VEXObjectRecord;
  return *_record;
}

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
  const unsigned left = --_count;
  if (left == 0)
    LastReferenceGone();
  return left;
}

void VEXBaseUnknown::End() {
  _count = ending;
  EndSubscriptions();
  EndRecord();
  delete this;
}

void VEXBaseUnknown::EndRecord() {
  if (!_record)
    return;
  if (_record->callbacks)
    delete std::exchange(_record->callbacks, nullptr);
  while (!_record->parts.empty()) { // last made first: adapters stand on extensions
    VEXBaseUnknown* part = _record->parts.back().object;
    _record->parts.pop_back();
    part->EndSubscriptions();
    delete part;
  }
  delete std::exchange(_record, nullptr);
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
  answer->AddRef();
  *out = answer;
  return S_OK;
}

VEXBaseUnknown* VEXBaseUnknown::Query(const char* interfaceName) {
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
    record.callbacks->Record().whole = this;
  }
  return record.callbacks;
}

VEXBaseUnknown* VEXObjectRecord::FindPart(const VEXBaseUnknown& whole, const void* key) {
  if (whole._record)
    for (const Part& part : whole._record->parts)
      if (part.key == key)
        return part.object;
  return nullptr;
}

void VEXObjectRecord::AddPart(VEXBaseUnknown& whole, const void* key, VEXBaseUnknown* part) {
  part->Record().whole = &whole;
  whole.Record().parts.push_back({key, part});
}
