#pragma once

#include <vector>

#include "VEXGeometry.h"
#include "VEXKernelRef.h"
#include "VEXKnotVector.h"
#include "VEXMathGridOfPoints.h"
#include "VEXParams.h"

class VEXPCurve;

/// A surface. Kinds without a class of their own, such as cylinders, are plain VEXSurface objects.
class VEXSurface : public VEXClass<VEXSurface, VEXGeometry> {
public:
  static constexpr unsigned TypeCode = 0x06000002;
  explicit VEXSurface(const VEXKernelRef& kernelSurface);

  void GetLimits(VEXSurLimits&) const;
  void GetLimits(const VEXSurParam&, VEXSurLimits&) const; // of the parameter's patch
  VEXSurParam CreateParam(double u, double v) const;

  VEXMathPoint EvalPoint(const VEXSurParam&) const;
  void EvalFirstDeriv(const VEXSurParam&, VEXMathVector& du, VEXMathVector& dv) const;
  int EvalNormal(const VEXSurParam&, VEXMathDirection&) const; // 1 done; 0 where there is none
  /// At all crossings of parameter lines, a row for each u; either result may be left out. A normal that does not exist
  /// is null. Much faster than one by one.
  void EvalGrid(const std::vector<double>& u, const std::vector<double>& v, VEXMathGridOfPoints* points,
                VEXMathGridOfVectors* normals) const;

  virtual const VEXKnotVector* GetKnotVectorU() const { return nullptr; } // null when not NURBS
  virtual const VEXKnotVector* GetKnotVectorV() const { return nullptr; }
  int GetNumberOfPatchesU() const { return GetKnotVectorU() ? GetKnotVectorU()->GetNumberOfArcs() : 1; }
  int GetNumberOfPatchesV() const { return GetKnotVectorV() ? GetKnotVectorV()->GetNumberOfArcs() : 1; }
  int IsEqualTo(const VEXSurface*) const; // the same shape with the same parameters
  VEXSurface* GetBasisSurface() { return this; }

  void GetBoundingBox(VEXMathBox&) const override;
  const VEXKernelRef& GetKernel() const { return _kernel; }

protected:
  VEXSurface() = default;
  unsigned GetTypeCode() const override;
  /// Another kernel object behind the same address; curves on the surface follow a changed range of parameters.
  void SetKernel(const VEXKernelRef&);

private:
  friend class VEXPCurve;
  VEXKernelRef _kernel;
  std::vector<VEXPCurve*> _curvesOn;
};

using VEXSurface_var = VEXVar<VEXSurface>;
using VEXListPtrVEXSurface = VEXListPtr<VEXSurface>;
