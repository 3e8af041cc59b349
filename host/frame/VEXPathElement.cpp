/*
 * Walks, searches and edits a list of objects from top to leaf. A search asks what lies beside the
 * path first, then the elements from the leaf upwards, and the path's own QueryInterface falls
 * back on that search. Edits that change the list end in Edited, so that sets listing the path
 * know their index is out of date.
 */
#include "VEXPathElement.h"

#include <algorithm>

namespace {

// The reference that QueryInterface adds passes to the handle, so callers have nothing to release.
VEXBaseUnknown_var Ask(VEXBaseUnknown* element, const GUID& id) {
  void* answer = nullptr;
  if (FAILED(element->QueryInterface(id, &answer)) || !answer)
    return {};
  return VEXBaseUnknown_var::Take(static_cast<VEXBaseUnknown*>(answer));
}

auto Find(const std::vector<VEXBaseUnknown_var>& elements, const VEXBaseUnknown* object) {
  return std::find_if(elements.begin(), elements.end(),
                      [&](const VEXBaseUnknown_var& one) { return one->IsEqual(object); });
}

} // namespace

VEXBaseUnknown* VEXPathElement::GetElement(int i) const {
  return i >= 1 && i <= GetSize() ? _elements[static_cast<std::size_t>(i - 1)] : nullptr;
}

// Past the end it gives null and stays there: from the leaf of two elements _next goes 2, 1, 0 and
// rests at 0.
VEXBaseUnknown* VEXPathElement::Step(int by) {
  VEXBaseUnknown* element = GetElement(_next);
  if (element)
    _next += by;
  return element;
}

VEXBaseUnknown* VEXPathElement::InitToLeafObject() {
  InitToLeafElement();
  return Step(-1);
}

HRESULT VEXPathElement::QueryInterface(const GUID& id, void** out) {
  // The path's own interfaces come first; a null out is refused before the search would write to
  // it.
  if (SUCCEEDED(VEXClass::QueryInterface(id, out)) || !out)
    return out ? S_OK : E_INVALIDARG;
  *out = Search(id).Give();
  return *out ? S_OK : E_NOINTERFACE;
}

VEXBaseUnknown_var VEXPathElement::Search(const GUID& id) const {
  if (VEXBaseUnknown_var beside = SearchBeside(id))
    return beside;
  for (auto element = _elements.rbegin(); element != _elements.rend(); ++element)
    if (VEXBaseUnknown_var found = Ask(*element, id))
      return found;
  return {};
}

VEXBaseUnknown_var VEXPathElement::SearchObject(const char* className) const {
  const VEXMetaClass* asked = className ? VEXMetaClass::Find(className) : nullptr;
  return asked ? Search(asked->GetId()) : VEXBaseUnknown_var();
}

VEXPathElement* VEXPathElement::GetSubPath(const char* className) const {
  const VEXMetaClass* asked = className ? VEXMetaClass::Find(className) : nullptr;
  for (auto end = _elements.end(); asked && end != _elements.begin(); --end)
    if (Ask(*(end - 1), asked->GetId())) {
      // Copy is virtual, so a picked path keeps its intersection. With A, B, C where only B
      // answers, the new path holds A, B. The copy is in no set yet, hence no Edited.
      VEXPathElement* path = Copy();
      path->_elements.assign(_elements.begin(), end);
      return path;
    }
  return nullptr;
}

void VEXPathElement::AddFather(VEXBaseUnknown* father) {
  if (!father || (GetSize() && _elements.front()->IsEqual(father)))
    return;
  _elements.insert(_elements.begin(), VEXBaseUnknown_var(father));
  Edited();
}

void VEXPathElement::AddFather(VEXBaseUnknown* father, VEXBaseUnknown* below) {
  const auto at = Find(_elements, below);
  if (!father || at == _elements.end())
    return;
  _elements.insert(at, VEXBaseUnknown_var(father));
  Edited();
}

void VEXPathElement::AddChild(VEXBaseUnknown* child) {
  if (!child)
    return;
  _elements.push_back(VEXBaseUnknown_var(child));
  Edited();
}

void VEXPathElement::RemoveElement(VEXBaseUnknown* element) {
  const auto at = Find(_elements, element);
  if (at == _elements.end())
    return;
  _elements.erase(at);
  Edited();
}

bool VEXPathElement::operator==(const VEXPathElement& other) const {
  return std::equal(_elements.begin(), _elements.end(), other._elements.begin(), other._elements.end(),
                    [](const VEXBaseUnknown_var& one, const VEXBaseUnknown_var& two) { return one->IsEqual(two); });
}

// Equal paths have equal leaves, so the leaf alone will do; VEXSO::HasLeafOf relies on this.
std::size_t VEXPathElement::GetHash() const {
  return _elements.empty() ? 0 : std::hash<const VEXBaseUnknown*>()(_elements.back()->GetImpl());
}

// Any object answers for VEXBaseUnknown, so without this exception such a search would give the
// intersection instead of the leaf.
VEXBaseUnknown_var VEXGraphicPathElement::SearchBeside(const GUID& id) const {
  return _intersection && id != VEXBaseUnknown::ClassId() ? Ask(_intersection, id) : VEXBaseUnknown_var();
}
