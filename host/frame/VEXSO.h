#pragma once

#include <unordered_set>

#include "VEXPathElement.h"

/// An ordered set of paths. It knows its members by content.
class VEXSO : public VEXClass<VEXSO, VEXBaseUnknown> {
public:
  ~VEXSO() override;
  int GetSize() const { return static_cast<int>(_paths.size()); }
  VEXPathElement* GetElement(int i) const; // from 1; null outside; no reference added
  const std::vector<VEXPathElement_var>& GetElements() const { return _paths; }
  void InitElementList() { _next = 1; }
  VEXPathElement* NextElement();
  unsigned char IsMember(const VEXPathElement*) const;

  void AddElement(VEXPathElement*, int = 1);
  void RemoveElement(VEXPathElement*, int = 1);
  void Append(VEXPathElement* path) { AddElement(path); }
  void Gather(VEXSO* other) { AddSO(other, 0); }
  void AddSO(VEXSO*, int replace); // 1: in place of what it held
  void Empty(int = 0);

protected:
  virtual void Entered(VEXPathElement&) {}
  virtual void Left(VEXPathElement&) {}
  bool HasLeafOf(const VEXPathElement&) const; // maybe by a longer or shorter way

private:
  struct Content {
    std::size_t operator()(const VEXPathElement* path) const { return path->GetHash(); }
    bool operator()(const VEXPathElement* a, const VEXPathElement* b) const { return *a == *b; }
  };
  void ListAnew() const;                                   // when some path in a set leads elsewhere now
  const VEXPathElement* Find(const VEXPathElement*) const; // the member that is equal; null
  void List(VEXPathElement*);
  void Unlist(VEXPathElement*);

  std::vector<VEXPathElement_var> _paths;
  mutable std::unordered_set<const VEXPathElement*, Content, Content> _members;
  mutable std::size_t _membersAt = 0; // the edits of members that they know of
  int _next = 1;
};
using VEXSO_var = VEXVar<VEXSO>;
using VEXListPtrVEXSO = VEXListPtr<VEXSO>;
