/*
 * Links nodes so that destroying one also destroys all after it, while those before it stay. To
 * delete a single node, call RemoveFromList on it first.
 */
#include "VEXKyChainedList.h"

VEXKyChainedList::~VEXKyChainedList() {
  if (_previous)
    _previous->_next = nullptr;
  for (VEXKyChainedList* node = _next; node;) { // one by one: a long chain would exhaust the stack
    VEXKyChainedList* const after = node->_next;
    // With its links cleared, the node's own destructor neither deletes the rest again nor writes
    // to a neighbour already deleted.
    node->_next = node->_previous = nullptr;
    delete node;
    node = after;
  }
}

void VEXKyChainedList::InsertAfter(VEXKyChainedList* node) {
  if (!node)
    return;
  node->_next = _next;
  node->_previous = this;
  if (_next)
    _next->_previous = node;
  _next = node;
}

void VEXKyChainedList::InsertBefore(VEXKyChainedList* node) {
  if (!node)
    return;
  node->_next = this;
  node->_previous = _previous;
  if (_previous)
    _previous->_next = node;
  _previous = node;
}

void VEXKyChainedList::RemoveFromList() {
  if (_next)
    _next->_previous = _previous;
  if (_previous)
    _previous->_next = _next;
  _next = _previous = nullptr;
}

int VEXKyChainedList::GetSize() const {
  int size = 1;
  for (const VEXKyChainedList* node = _next; node; node = node->_next)
    ++size;
  return size;
}
