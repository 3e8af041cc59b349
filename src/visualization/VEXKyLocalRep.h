#pragma once

#include <vector>

#include "VEX3DBagRep.h"

/// A bag that numbers the reps it has made itself, so that a pick of one leads to what it stands for.
class VEXKyLocalRep : public VEX3DBagRep {
public:
  VEXKyLocalRep() = default;
  VEXKyLocalRep(const VEXKyLocalRep&) = delete;
  VEXKyLocalRep& operator=(const VEXKyLocalRep&) = delete;

  int GetIndex(const VEXRep*) const; // from 0; -1 for all others

protected:
  void AddOwn(VEXRep*);
  void Clean(); // ends its own reps; those that others have added stay

private:
  std::vector<VEXVar<VEXRep>> _own;
};
