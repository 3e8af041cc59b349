#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>

#include "VEXBrpNode.h"
#include "VEXISpecAttrKey.h"
#include "VEXISpecObject.h"
#include "VEXStartUp.h"

class VEXPartContainer;

/// A feature. Its type says how it behaves, its body what it is: a result of a dimension, a point, an unlimited plane.
/// Asked for a class of geometry, a feature whose body is one such cell answers the geometry itself.
class VEXSpecObject : public VEXClass<VEXSpecObject, VEXISpecObject> {
public:
  class Attribute : public VEXISpecAttrKey {
  public:
    enum Kind { Feature = 23, List = 25 };
    Attribute(std::string name, int kind, int quality) : name(std::move(name)), kind(kind), quality(quality) {}
    int GetKind() const override { return kind; }
    int GetElementKind() const override { return Feature; }
    std::string name;
    int kind, quality;
    std::vector<VEXISpecObject_var> values;
  };

  VEXSpecObject(VEXStartUp&, VEXPartContainer&, const VEXUnicodeString& name);
  explicit VEXSpecObject(VEXStartUp&); // the prototype of a type: in no document
  ~VEXSpecObject() override;

  VEXMetaClass* GetMetaObject() const override { return _type.GetMetaObject(); }
  const char* IsA() const override { return GetMetaObject()->GetName(); }
  int IsAKindOf(const char* name) const override { return GetMetaObject()->IsAKindOf(name); }
  HRESULT QueryInterface(const GUID&, void** out) override;

  VEXUnicodeString GetType() override { return _type.GetMetaObject()->GetName(); }
  VEXIContainer_var GetContainer() override;
  VEXISpecObject* GetFather() override;
  int GetUpdateStamp() override { return _stamp; }
  VEXISpecObject* GetReferenceObject() override;
  VEXListValVEXBaseUnknown_var* GetObjects(const char* className) override;
  void Update(VEXBaseUnknown* = nullptr) override;
  void Reparent(const char* fromList, const VEXISpecObject_var& father, const char* toList) override;

  // Result
  VEXBody* GetBody() const { return _body; }
  VEXGeometry* GetCloud() const { return _cloud; }
  void SetBody(VEXBody*, const VEXHDKJournalList* = nullptr); // inside a build it counts when the build succeeds
  void SetCloud(VEXGeometry*);
  void RecordResult(); // undo brings back what it is now
  void GeometryChanged();
  bool IsWritten() const { return _body && _body->GetChangeCount() != _bodySeen; } // in place, and not announced yet
  int GetError() const { return _error; }
  void ResetError() { _error = 0; }
  /// Why it failed last, if nobody has been told yet.
  VEXUnicodeString TakeUntoldFailure() { return std::exchange(_isReasonTold, true) ? VEXUnicodeString() : _reason; }
  VEXBrpScope& GetScope() { return _scope; }

  // Inputs
  const std::vector<std::unique_ptr<Attribute>>& GetAttributes() const { return _attributes; }
  Attribute* GetAttribute(const char* name) const; // null: no such attribute
  std::vector<VEXSpecObject*> GetInputs() const;
  bool HasInput(const VEXSpecObject*) const;
  VEXSpecObject* GetMoved(); // into whose geometry its build writes; null for most

  // Tree
  VEXSpecObject* GetFatherFeature() const { return _father; }
  std::vector<VEXISpecObject_var>& GetChildren() { return _children; }
  void SetFather(VEXSpecObject*, int position = 0); // 0 appends; null takes it out
  int GetPlace() const;                             // among its brothers, from 1; 0 without a father
  VEXPartContainer* GetPartContainer() const { return _container; }
  VEXUnicodeString GetAlias() const { return _name; }

  // State
  bool IsBuilding() const { return _build; }
  bool HasBuild() const { return static_cast<bool>(_type.GetBuild()); }
  bool CanUpdate() const { return _container && (HasBuild() || nextBuild) && !isInactive && !_build; }
  std::function<void(VEXSpecObject&)> nextBuild; // once, in place of that of its type; empty for most
  int isInactive = 0, isDatum = 0, isShared = 0;
  std::map<std::string, int> properties;

  void Forget() { _container = nullptr; } // its document is gone
  /// The feature holds data of another one, null when that ends, and is neither its child nor in the document.
  void BelongTo(VEXSpecObject* whole) {
    _father = whole;
    _container = nullptr;
  }

private:
  friend class VEXPartContainer;
  friend class VEXFeatureChange;
  struct Result;
  void ExchangeResult(Result&);
  void TakeBody(VEXBody*, const VEXHDKJournalList*);
  void DropBody();
  void OwnBody();
  void DisownBody();
  bool FollowBody(); // whether there was something to follow
  void Publish();
  void Announce(); // publishes, then updates who stands on it while updates are automatic

  VEXStartUp& _type;
  VEXPartContainer* _container;
  VEXUnicodeString _name;
  VEXSpecObject* _father = nullptr;
  std::vector<VEXISpecObject_var> _children;
  std::vector<std::unique_ptr<Attribute>> _attributes;
  VEXBody_var _body;
  VEXGeometry_var _cloud;
  std::uint64_t _bodySeen = 0;
  VEXBrpScope _scope{this};
  int _stamp = 0, _error = 0;
  VEXUnicodeString _reason; // of the last failure
  bool _isReasonTold = true;
  struct Build {
    bool hasBody = false;
    VEXBody_var body;
    std::unique_ptr<VEXHDKJournalList> journal;
  };
  Build* _build = nullptr; // under way
};
using VEXSpecObject_var = VEXVar<VEXSpecObject>;
