#pragma once

#include <vector>

#include "VEXBody.h"
#include "VEXTemporary.h"

/// Results of an operator, which leave their factory with it unless somebody has taken them.
class VEXKyUntakenBodies {
public:
  void Add(VEXBody* body) {
    _bodies.Append(body);
    _untaken.emplace_back(body, 1);
  }
  int Size() const { return _bodies.Size(); }
  const VEXListPtrVEXBody& Take() {
    for (VEXTemporary<VEXBody>& body : _untaken)
      body.Keep();
    _untaken.clear();
    return _bodies;
  }

private:
  VEXListPtrVEXBody _bodies;
  std::vector<VEXTemporary<VEXBody>> _untaken;
};
