#include "VEXSO.h"

#include <algorithm>

std::vector<VEXPathElement_var>::const_iterator VEXSO::Find(const VEXPathElement* path) const {
  return std::find_if(_paths.begin(), _paths.end(),
                      [path](const VEXPathElement_var& one) { return path && *one == *path; });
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

unsigned char VEXSO::IsMember(const VEXPathElement* path) const { return Find(path) != _paths.end(); }

void VEXSO::AddElement(VEXPathElement* path, int) {
  if (!path || IsMember(path))
    return;
  _paths.push_back(VEXPathElement_var(path));
  Entered(*path);
}

void VEXSO::RemoveElement(VEXPathElement* path, int) {
  const auto member = Find(path);
  if (member == _paths.end())
    return;
  const VEXPathElement_var gone = *member;
  if (member - _paths.begin() < _next - 1) // a walk goes on with the next one
    --_next;
  _paths.erase(member);
  Left(*gone);
}

void VEXSO::AddSO(VEXSO* other, int replace) {
  const std::vector<VEXPathElement_var> added = other ? other->_paths : std::vector<VEXPathElement_var>();
  if (replace)
    Empty();
  for (const VEXPathElement_var& path : added)
    AddElement(path);
}

void VEXSO::Empty(int) {
  const std::vector<VEXPathElement_var> gone = std::exchange(_paths, {});
  for (const VEXPathElement_var& path : gone)
    Left(*path);
}
