#pragma once

#include "VEXISpecObject.h"
#include "VEXMathPoint.h"

/// A direction that a curve has to take at one of its points, first or second derivative.
class VEXIKyDirectionOnGeom : public VEXClass<VEXIKyDirectionOnGeom, VEXBaseUnknown> {
public:
  virtual int GetState() = 0; // 0 unset, 1 set
  virtual HRESULT SetState(int) = 0;
  virtual HRESULT GetVector(VEXMathVector&) = 0; // an unset one has a vector too
  virtual HRESULT SetVector(const VEXMathVector&) = 0;
  virtual HRESULT SetSupport(const VEXISpecObject_var&) = 0;
  virtual HRESULT SetPoint(const VEXISpecObject_var&) = 0;
  virtual HRESULT SetOrder(int) = 0; // 1 tangent, 2 curvature
  virtual HRESULT SetActive(int) = 0;
};
using VEXIKyDirectionOnGeom_var = VEXVar<VEXIKyDirectionOnGeom>;
