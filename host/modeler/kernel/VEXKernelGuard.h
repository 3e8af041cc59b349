#pragma once

#include <OSD_Exception.hxx>
#include <Standard_Failure.hxx>
#include <Standard_OutOfMemory.hxx>
#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>

#include <type_traits>

#include "VEXError.h"
#include "VEXMathPoint.h"

inline gp_Pnt VEXToKernel(const VEXMathPoint& p) { return {p.x, p.y, p.z}; }
inline gp_Vec VEXToKernel(const VEXMathVector& v) { return {v.x, v.y, v.z}; }
inline gp_Dir VEXToKernel(const VEXMathDirection& d) { return {d.x, d.y, d.z}; }
inline VEXMathPoint VEXFromKernel(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }
inline VEXMathVector VEXFromKernel(const gp_Vec& v) { return {v.X(), v.Y(), v.Z()}; }
inline VEXMathDirection VEXFromKernel(const gp_Dir& d) { return {d.X(), d.Y(), d.Z()}; }

[[noreturn]] void VEXThrowKernelFailure(const Standard_Failure&);

/// Calls the kernel: whatever it refuses leaves as VEXError.
template <class F> auto VEXGuard(F call) -> std::invoke_result_t<F> {
  try {
    return call();
  } catch (const Standard_Failure& failure) {
    VEXThrowKernelFailure(failure);
  }
}

/// A number that must be one: the kernel answers infinities where it should fail.
inline double VEXFinite(double number) {
  if (!std::isfinite(number))
    throw VEXError("The geometry kernel gave no finite number");
  return number;
}
