#pragma once

#include "VEXBody.h"

/// Copies a body's cells into another one; the new cells stand on the same geometry.
class VEXBodyDuplicate {
public:
  VEXBodyDuplicate(VEXBody* into, const VEXBody* source, VEXTopData*);
  ~VEXBodyDuplicate();
  void Add(VEXGeometry*); // a domain or a cell of the source; without any, all of it is copied
  int Run();              // 0 done
  VEXGeometry* GetImage(const VEXGeometry*) const; // null for what was not copied

private:
  struct State;
  std::unique_ptr<State> _state;
};
