/*
 * Declares two kinds of surface, each with its own type code: one hands out its mathematical plane
 * and takes a new one, the other tells the limits of the curve it is made from.
 */
#pragma once

#include "VEXMathPlane.h"
#include "VEXSurface.h"

class VEXPlane : public VEXClass<VEXPlane, VEXSurface> {
public:
  static constexpr unsigned TypeCode = 0x06050004;
  using VEXClass::VEXClass;
  VEXMathPlane GetMathPlane() const;
  void SetMathPlane(const VEXMathPlane&); // operators made on it can run again

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
};

class VEXRevolution : public VEXClass<VEXRevolution, VEXSurface> {
public:
  static constexpr unsigned TypeCode = 0x060A0004;
  using VEXClass::VEXClass;
  void GetCurveLimits(VEXCrvLimits&) const; // of its profile

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
};
