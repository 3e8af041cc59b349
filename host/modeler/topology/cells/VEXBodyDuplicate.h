#pragma once

#include "VEXBody.h"

/// Copies a body's cells into another one; the new cells stand on the same geometry.
class VEXBodyDuplicate {
public:
  VEXBodyDuplicate(VEXBody* into, const VEXBody* source, VEXTopData*);
  ~VEXBodyDuplicate();
  /// A domain, cell, border or loop of the source brings the domain it stands in; without any, all is copied.
  void Add(VEXGeometry*);
  int Run();                                       // 0 done
  VEXGeometry* GetImage(const VEXGeometry*) const; // null for what was not copied

private:
  struct State;
  std::unique_ptr<State> _state;
};
