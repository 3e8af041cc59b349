#pragma once

#include "VEXString.h"

/// One piece of state that can be saved and put back: a selection, a grid of control points, a place of the compass.
class VEXKyBackUp {
public:
  virtual ~VEXKyBackUp() = default;
  virtual void Refresh() = 0;                      // puts the saved state back where it came from
  virtual VEXKyBackUp* Duplicate() const = 0;      // a new record with the same state, for the caller; null possible
  virtual void Copy(const VEXKyBackUp* other) = 0; // takes over the state of a record of the same kind
  virtual int IsEqual(const VEXKyBackUp* other) const = 0;
  virtual VEXString ClassName() const = 0;
};
