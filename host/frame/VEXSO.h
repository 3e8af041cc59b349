#pragma once

#include "VEXPathElement.h"

/// An ordered set of paths. It knows its members by content.
class VEXSO : public VEXClass<VEXSO, VEXBaseUnknown> {
public:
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

private:
  std::vector<VEXPathElement_var>::const_iterator Find(const VEXPathElement*) const;
  std::vector<VEXPathElement_var> _paths;
  int _next = 1;
};
using VEXSO_var = VEXVar<VEXSO>;
