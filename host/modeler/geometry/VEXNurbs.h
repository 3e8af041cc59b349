#pragma once

#include <optional>

#include "VEXMathGridOfPoints.h"
#include "VEXMathSetOfPoints.h"
#include "VEXPCurve.h"

/// Which parts of a NURBS object reach beyond the cell that stands on it. Prolonging does not record it.
template <class Limits, int Sides> class VEXHiddenMargins {
public:
  int IsExtrapolated(int side) const { return side >= 0 && side < Sides && _hidden[side]; }
  void GetInitialLimits(Limits& limits) const { limits = _initial; }
  void SetExtrapolated(int side, const Limits& initial) {
    _hidden[side] = true;
    _initial = initial;
  }
  void CopyMargins(const VEXHiddenMargins& other) { *this = other; }

protected:
  int GetFlag(int lowSide) const { return (IsExtrapolated(lowSide) ? 1 : 0) + (IsExtrapolated(lowSide + 1) ? 2 : 0); }

private:
  bool _hidden[Sides] = {};
  Limits _initial;
};

/// A NURBS curve in space. Control points and weights count from 1 and are written in place.
class VEXNurbsCurve : public VEXClass<VEXNurbsCurve, VEXCurve>,
                      public VEXHiddenMargins<VEXCrvLimits, 2> { // sides: 0 start, 1 end
public:
  static constexpr unsigned TypeCode = 0x03600003;
  using VEXClass::VEXClass;

  const VEXKnotVector* GetKnotVector() const override;
  int IsRational() const;
  void GetOneControlPoint(int i, VEXMathPoint&) const;
  void SetOneControlPoint(int i, const VEXMathPoint&);
  double GetOneWeight(int i) const;
  /// All at once: control points that fit the knots and positive weights, else VEXError and nothing changed.
  void Set(const VEXKnotVector&, int rational, const VEXMathSetOfPoints&, const double* weights, int = 1);
  void Set(const VEXKernelRef& spline); // which is from now on its own

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  mutable std::optional<VEXKnotVector> _knots;
  mutable std::uint64_t _knotsAt = 0;
};
using VEXNurbsCurve_var = VEXVar<VEXNurbsCurve>;

/// A NURBS curve in the parameters of a surface.
class VEXPNurbs : public VEXClass<VEXPNurbs, VEXPCurve>, public VEXHiddenMargins<VEXCrvLimits, 2> {
public:
  static constexpr unsigned TypeCode = 0x03750004;
  using VEXClass::VEXClass;

  const VEXKnotVector* GetKnotVector() const override;
  int IsRational() const;
  void GetOneControlPoint(int i, VEXSurParam&) const;
  void SetOneControlPoint(int i, const VEXSurParam&);
  double GetOneWeight(int i) const;
  void Set(const VEXKnotVector&, int rational, const double* uv, const double* weights, VEXSurface*, int = 1);
  void Set(const VEXKernelRef& spline); // on the same surface

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  mutable std::optional<VEXKnotVector> _knots;
  mutable std::uint64_t _knotsAt = 0;
};
using VEXPNurbs_var = VEXVar<VEXPNurbs>;

/// A NURBS surface. In an array of weights U runs fastest.
class VEXNurbsSurface : public VEXClass<VEXNurbsSurface, VEXSurface>,
                        public VEXHiddenMargins<VEXSurLimits, 4> { // sides: low u, high u, low v, high v
public:
  static constexpr unsigned TypeCode = 0x06070004;
  using VEXClass::VEXClass;

  const VEXKnotVector* GetKnotVectorU() const override;
  const VEXKnotVector* GetKnotVectorV() const override;
  int IsRational() const;
  void GetOneControlPoint(int i, int j, VEXMathPoint&) const;
  void SetOneControlPoint(int i, int j, const VEXMathPoint&);
  double GetOneWeight(int i, int j) const;
  void Set(const VEXKnotVector& u, const VEXKnotVector& v, int rational, const VEXMathGridOfPoints&,
           const double* weights, int = 1);
  void Set(const VEXKernelRef& spline);

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  void ReadKnots() const;
  mutable std::optional<VEXKnotVector> _u, _v;
  mutable std::uint64_t _knotsAt = 0;
};
using VEXNurbsSurface_var = VEXVar<VEXNurbsSurface>;
using VEXListPtrVEXNurbsSurface = VEXListPtr<VEXNurbsSurface>;

/// A copy of a NURBS object hides the same margins.
void VEXCopyMargins(const VEXGeometry* from, VEXGeometry* to);
