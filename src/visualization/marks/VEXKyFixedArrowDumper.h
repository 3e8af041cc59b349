#pragma once

#include "VEXMathPoint.h"
#include "VEXString.h"

/// Writes down how an arrow was made, for whoever looks for a fault. Does nothing unless the dump is requested by its
/// name, "VEXKyDumpFixedArrowRep".
class VEXKyFixedArrowDumper {
public:
  VEXKyFixedArrowDumper() = default;
  virtual ~VEXKyFixedArrowDumper() = default;

  void Set(const VEXMathPointf& begin, const VEXMathDirectionf&, int lengthInMillimetres, int headLength,
           int baseLength, int type, const VEXString& label);
  void Dump() const;
  static int IsDumpRequested(); // asked once

private:
  VEXMathPointf _begin;
  VEXMathDirectionf _direction;
  int _length = 0, _head = 0, _base = 0, _type = 0;
  VEXString _label;
};
