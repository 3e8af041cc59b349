#pragma once

/// A node of a doubly linked list. It owns the node after it.
class VEXKyChainedList {
public:
  VEXKyChainedList() = default;
  virtual ~VEXKyChainedList(); // and all nodes after it
  VEXKyChainedList(const VEXKyChainedList&) = delete;
  VEXKyChainedList& operator=(const VEXKyChainedList&) = delete;

  VEXKyChainedList* GetNext() const { return _next; }
  VEXKyChainedList* GetPrevious() const { return _previous; }
  void InsertAfter(VEXKyChainedList* node); // a node that is in no list; null is ignored
  void InsertBefore(VEXKyChainedList* node);
  void RemoveFromList();
  int GetSize() const; // from this node to the last

private:
  VEXKyChainedList* _next = nullptr;
  VEXKyChainedList* _previous = nullptr;
};
