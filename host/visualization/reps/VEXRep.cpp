/*
 * Keeps the state of a rep and its ties to the lists in which it stands. Rep and list know each
 * other, so leaving goes through the list, which updates both sides. Destroy cuts these ties at
 * once but leaves the deletion to the end of the transaction. Setters also note in _own what was
 * set.
 */
#include "VEXRep.h"

#include <algorithm>

#include "VEXCleaner.h"

VEXRep::VEXRep(const VEXRep& other) : VEXClass(other) { *this = other; }

// Leaves _lists, _showFree and _ended as they are, so a copy starts outside all lists and not
// ended.
VEXRep& VEXRep::operator=(const VEXRep& other) {
  _attributes = other._attributes;
  _own = other._own;
  _passedOn = other._passedOn;
  _highlighted = other._highlighted;
  _lowlighted = other._lowlighted;
  _hidden = other._hidden;
  _unpickable = other._unpickable;
  _matrix = other._matrix ? std::make_unique<const VEX4x4Matrix>(*other._matrix) : nullptr;
  _id = other._id;
  return *this;
}

VEXRep::~VEXRep() {
  // Remove takes the list out of _lists, which is what ends this loop.
  while (!_lists.empty())
    _lists.back()->Remove(this);
}

void VEXRep::Destroy() {
  if (_ended)
    return;
  // Set before any list is told, so that a call coming back from there returns at once.
  _ended = true;
  while (!_lists.empty())
    _lists.back()->Remove(this);
  if (VEXRepList* children = GetChildren()) {
    // Copied because Clear empties the list. Only after Clear does IsShownSomewhere answer for the
    // other places of a child alone.
    std::vector<VEXRep*> reps;
    for (int i = 0; i < children->Size(); ++i)
      reps.push_back((*children)[i]);
    children->Clear();
    for (VEXRep* rep : reps)
      if (!rep->IsShownSomewhere())
        rep->Destroy();
  }
  VEXCleaner::DeleteOnTransactionEnd(this);
}

void VEXRep::TakePlaceOf(VEXRep* other) {
  if (!other || other == this)
    return;
  // Walks a copy, since Replace takes the list out of other->_lists.
  for (VEXRepList* list : std::vector(other->_lists))
    list->Replace(other, this);
  TakeHighlightsOf(*other);
}

void VEXRep::TakeHighlightsOf(const VEXRep& other) {
  // Only adds: a rep that is highlighted already stays so when the other one is not.
  if (other._highlighted)
    SetHighlightMode(1);
}

void VEXRep::SetHighlightMode(int on, int) { _highlighted = on != 0; }

void VEXRep::SetLowlightMode(unsigned on) { _lowlighted = on != 0; }

void VEXRep::SetGraphicAttributeSet(const VEXGraphicAttributeSet& attributes) {
  _attributes = attributes;
  // The whole set counts as own from here on, so nothing in it is left to a father.
  _own = Colour | Thickness | LineType | Priority;
}

void VEXRep::SetColor(unsigned index) {
  _attributes.SetColor(index);
  _own |= Colour;
}

void VEXRep::SetColorRGBA(unsigned r, unsigned g, unsigned b, unsigned a) {
  _attributes.SetColorRGBA(r, g, b, a);
  _own |= Colour;
}

void VEXRep::SetThickness(unsigned thickness) {
  _attributes.SetThickness(thickness);
  _own |= Thickness;
}

void VEXRep::SetLineType(unsigned type) {
  _attributes.SetLineType(type);
  _own |= LineType;
}

void VEXRep::TellChange() const {
  for (const VEXRepList* list : _lists)
    list->TellChange();
}

int VEXRep::GetNbParents() const {
  int fathers = 0;
  for (const VEXRepList* list : _lists)
    fathers += list->GetFather() != nullptr;
  return fathers;
}

VEXManipulator* VEXRep::GetManipulator() const {
  // Backwards, because lists are appended as the rep enters them.
  for (auto list = _lists.rbegin(); list != _lists.rend(); ++list)
    if (VEXManipulator* manipulator = (*list)->GetManipulator())
      return manipulator;
  return nullptr;
}

bool VEXRep::IsShownSomewhere() const {
  // A manipulator's list shows nothing, so a child that stands only there ends with its bag.
  return std::any_of(_lists.begin(), _lists.end(), [](const VEXRepList* list) { return !list->GetManipulator(); });
}

void VEXRep::Place(const VEX4x4Matrix& matrix) {
  _matrix = matrix.IsIdentity() ? nullptr : std::make_unique<const VEX4x4Matrix>(matrix);
  TellChange();
}
