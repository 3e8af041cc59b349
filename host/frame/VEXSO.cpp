/*
 * Holds distinct paths in order, with a hashed index beside the list for lookups. Paths can be
 * edited while they are in a set, so each one counts its listings, and an edit to a listed path
 * moves a counter shared by all sets; a lookup that finds the counter changed rebuilds the index
 * first. Entered and Left are called once the list has changed.
 */
#include "VEXSO.h"

#include <algorithm>

VEXSO::~VEXSO() {
  for (VEXPathElement* path : _paths)
    --path->_listings.number;
}

void VEXSO::ListAnew() const {
  if (_membersAt == VEXPathElement::_editsInSets)
    return;
  _members.clear();
  _members.insert(_paths.begin(), _paths.end());
  _membersAt = VEXPathElement::_editsInSets;
}

const VEXPathElement* VEXSO::Find(const VEXPathElement* path) const {
  if (!path)
    return nullptr;
  ListAnew();
  const auto member = _members.find(path);
  return member == _members.end() ? nullptr : *member;
}

bool VEXSO::HasLeafOf(const VEXPathElement& path) const {
  const VEXBaseUnknown* leaf = path.GetElement(path.GetSize());
  if (!leaf || _paths.empty())
    return false;
  ListAnew();
  // Other leaves may fall into the same bucket, hence the comparison.
  const std::size_t bucket = _members.bucket(&path); // paths to one leaf have one hash
  return std::any_of(_members.begin(bucket), _members.end(bucket),
                     [leaf](const VEXPathElement* one) { return leaf->IsEqual(one->GetElement(one->GetSize())); });
}

void VEXSO::List(VEXPathElement* path) {
  _members.insert(path);
  ++path->_listings.number;
}

void VEXSO::Unlist(VEXPathElement* path) {
  --path->_listings.number;
  if (_members.size() == _paths.size())
    _members.erase(path);
  else // two have become equal, and only one is listed
    _membersAt = VEXPathElement::_editsInSets - 1;
}

VEXPathElement* VEXSO::GetElement(int i) const {
  return i >= 1 && i <= GetSize() ? _paths[static_cast<std::size_t>(i - 1)] : nullptr;
}

VEXPathElement* VEXSO::NextElement() {
  VEXPathElement* path = GetElement(_next);
  if (path)
    ++_next;
  return path;
}

unsigned char VEXSO::IsMember(const VEXPathElement* path) const { return Find(path) != nullptr; }

void VEXSO::AddElement(VEXPathElement* path, int) {
  if (!path || IsMember(path))
    return;
  _paths.push_back(VEXPathElement_var(path));
  List(path);
  Entered(*path);
}

void VEXSO::RemoveElement(VEXPathElement* path, int) {
  const VEXPathElement* found = Find(path);
  if (!found)
    return;
  const auto member =
      std::find_if(_paths.begin(), _paths.end(), [found](VEXPathElement* path) { return path == found; });
  // Left still needs the path after the list has given up its reference.
  const VEXPathElement_var gone = *member;
  Unlist(gone);
  // With _next at 3, removing the first path makes it 2, while removing the third leaves it at 3;
  // both ways the walk skips nothing.
  if (member - _paths.begin() < _next - 1) // a walk goes on with the next one
    --_next;
  _paths.erase(member);
  Left(*gone);
}

void VEXSO::AddSO(VEXSO* other, int replace) {
  // A copy, because other may be this very set, which Empty would clear before the loop.
  const std::vector<VEXPathElement_var> added = other ? other->_paths : std::vector<VEXPathElement_var>();
  if (replace)
    Empty();
  for (const VEXPathElement_var& path : added)
    AddElement(path);
}

void VEXSO::Empty(int) {
  const std::vector<VEXPathElement_var> gone = std::exchange(_paths, {});
  _members.clear();
  for (VEXPathElement* path : gone)
    --path->_listings.number;
  for (const VEXPathElement_var& path : gone)
    Left(*path);
}
