#pragma once

#include <vector>

#include "VEXClass.h"

/// The way to an object: a list of counted objects, from the top, which is number 1, to the leaf. Paths are compared by
/// content. Asked for an interface, a path answers for itself, then for the element nearest the leaf that has it.
class VEXPathElement : public VEXClass<VEXPathElement, VEXBaseUnknown> {
public:
  VEXPathElement() = default;
  explicit VEXPathElement(VEXBaseUnknown* object) { AddFather(object); }
  explicit VEXPathElement(std::vector<VEXBaseUnknown_var> elements) : _elements(std::move(elements)) {}
  VEXPathElement(const VEXPathElement&) = default;
  VEXPathElement& operator=(const VEXPathElement& other) {
    _elements = other._elements;
    _next = other._next;
    Edited();
    return *this;
  }

  int GetSize() const { return static_cast<int>(_elements.size()); }
  VEXBaseUnknown* GetElement(int i) const; // null outside; no reference added
  const std::vector<VEXBaseUnknown_var>& GetElements() const { return _elements; }

  // One walk at a time; the list serves walks inside walks.
  void InitToTopElement() { _next = 1; }
  VEXBaseUnknown* NextChildElement() { return Step(1); } // at first the top
  void InitToLeafElement() { _next = GetSize(); }
  VEXBaseUnknown* NextFatherElement() { return Step(-1); } // at first the leaf
  VEXBaseUnknown* InitToLeafObject();
  VEXBaseUnknown* NextFatherObject() { return Step(-1); }

  HRESULT QueryInterface(const GUID&, void** out) override;
  VEXBaseUnknown_var Search(const GUID& interfaceId) const; // the element nearest the leaf that answers; null handle
  VEXBaseUnknown_var SearchObject(const char* className) const;
  /// A new one from the top down to that element; null possible. A picked one keeps where it was picked.
  VEXPathElement* GetSubPath(const char* className) const;

  void AddFather(VEXBaseUnknown*); // above the top; nothing when it is the top already
  void AddFather(VEXBaseUnknown* father, VEXBaseUnknown* below);
  void AddChild(VEXBaseUnknown*); // below the leaf
  void RemoveElement(VEXBaseUnknown*);
  bool operator==(const VEXPathElement&) const;
  std::size_t GetHash() const; // paths to one leaf have the same

protected:
  virtual VEXBaseUnknown_var SearchBeside(const GUID&) const { return {}; } // what lies beside the elements
  virtual VEXPathElement* Copy() const { return new VEXPathElement(*this); }

private:
  friend class VEXSO;
  struct Listings { // of this object, not of its copies
    Listings() = default;
    Listings(const Listings&) {}
    Listings& operator=(const Listings&) { return *this; }
    int number = 0;
  };
  /// Sets find their members by what these hold: they have to look again when it changes.
  void Edited() {
    if (_listings.number > 0)
      ++_editsInSets;
  }
  VEXBaseUnknown* Step(int by);

  static inline std::size_t _editsInSets = 0;
  std::vector<VEXBaseUnknown_var> _elements;
  int _next = 1;
  Listings _listings;
};
using VEXPathElement_var = VEXVar<VEXPathElement>;
using VEXListPtrVEXPathElement = VEXListPtr<VEXPathElement>;

/// A path picked in a view. It keeps where it was picked.
class VEXGraphicPathElement : public VEXClass<VEXGraphicPathElement, VEXPathElement> {
public:
  VEXGraphicPathElement(const VEXPathElement& path, VEXBaseUnknown* intersection)
      : VEXClass(path.GetElements()), _intersection(intersection) {}
  VEXGraphicPathElement(const VEXGraphicPathElement&) = default;

protected:
  VEXBaseUnknown_var SearchBeside(const GUID&) const override;
  VEXPathElement* Copy() const override { return new VEXGraphicPathElement(*this); }

private:
  VEXBaseUnknown_var _intersection;
};
