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
  explicit VEXRevolution(const VEXKernelRef& kernelSurface, double angle = 2 * VEXPI)
      : VEXClass(kernelSurface), _angle(angle) {}
  void GetCurveLimits(VEXCrvLimits&) const; // of its profile
  double GetAngle() const { return _angle; }
  void SetAngle(double angle) { _angle = angle; }
  using VEXSurface::GetLimits;
  void GetLimits(VEXSurLimits&) const override; // up to its angle

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  double _angle;
};
