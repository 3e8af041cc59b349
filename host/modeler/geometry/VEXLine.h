#pragma once

#include "VEXCurve.h"
#include "VEXMathLine.h"

/// A line whose parameter is the length from its origin. It ends at the size of the model.
class VEXLine : public VEXClass<VEXLine, VEXCurve> {
public:
  static constexpr unsigned TypeCode = 0x03310004;
  using VEXClass::VEXClass;
  VEXMathLine GetMathLine() const;

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
};

class VEXCircle : public VEXClass<VEXCircle, VEXCurve> {
public:
  static constexpr unsigned TypeCode = 0x03320004;
  using VEXClass::VEXClass;

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
};
