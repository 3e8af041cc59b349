#pragma once

#include <atomic>

#include "VEXList.h"
#include "VEXMetaClass.h"
#include "VEXResult.h"

class VEXCallbackManager;
struct VEXObjectRecord;
template <class T> class VEXVar;

/// Base of every component and interface: counted, of a declared kind, answering interfaces. It is the first base of
/// every class and occurs once, so all faces of an object have one address.
///
/// Adapters and extensions are parts of a whole: counting, queries, identity and subscriptions of a part are those of
/// its whole. An object ends in this order: its subscriptions, its parts, then itself.
class VEXBaseUnknown {
public:
  VEXBaseUnknown() = default; // born with one reference
  VEXBaseUnknown(const VEXBaseUnknown&) {}
  VEXBaseUnknown& operator=(const VEXBaseUnknown&) { return *this; } // values only: never count, parts, subscriptions
  virtual ~VEXBaseUnknown();

  virtual unsigned AddRef();
  virtual unsigned Release(); // what is left; 0 ends the object

  virtual HRESULT QueryInterface(const GUID& interfaceId, void** out); // with a reference
  VEXBaseUnknown* Query(const char* interfaceName);                    // the same by name; null without answer
  VEXBaseUnknown* GetImpl() const;                                     // the whole, no reference added
  int IsEqual(const VEXBaseUnknown* other) const;

  virtual VEXMetaClass* GetMetaObject() const { return MetaObject(); }
  virtual const char* IsA() const { return ClassName(); }
  virtual int IsAKindOf(const char* name) const { return GetMetaObject()->IsAKindOf(name); }
  virtual VEXCallbackManager* GetCallbackManager(); // made at the first call, ends with the object

  static VEXMetaClass* MetaObject();
  static const char* ClassName() { return "VEXBaseUnknown"; }
  static const GUID& ClassId() { return MetaObject()->GetId(); }
  static VEXBaseUnknown* CreateItself() { return nullptr; }

protected:
  virtual void EndSubscriptions() {}          // its own, to others
  virtual void LastReferenceGone() { End(); } // an override may put the end off
  void End();                                 // subscriptions, parts, itself

private:
  friend struct VEXObjectRecord;
  VEXObjectRecord& Record();
  void EndRecord();

  std::atomic<unsigned> _count{1};
  VEXObjectRecord* _record = nullptr; // only of objects with parts or subscriptions, and of parts
};

using VEXBaseUnknown_var = VEXVar<VEXBaseUnknown>;
using VEXListPtrVEXBaseUnknown = VEXListPtr<VEXBaseUnknown>;
using VEXListValVEXBaseUnknown_var = VEXListVal<VEXBaseUnknown_var>;

#include "VEXVar.h"
