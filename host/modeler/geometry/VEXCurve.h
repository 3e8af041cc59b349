#pragma once

#include <optional>
#include <utility>

#include "VEXGeometry.h"
#include "VEXKernelRef.h"
#include "VEXKnotVector.h"
#include "VEXParams.h"

/// What is wanted of a curve at a parameter.
enum VEXCrvEvalCommand { EvalPoint = 1, EvalUpToFirstDerivative = 3, EvalUpToSecondDerivative = 7 };

class VEXMathFunctionX;

struct VEXCrvEvalResult {
  VEXMathPoint point;
  VEXMathVector first, second;
  const VEXMathPoint& GetPoint() const { return point; }
  const VEXMathVector& GetFirstDeriv() const { return first; }
  const VEXMathVector& GetSecondDeriv() const { return second; }
};

/// A curve in space. Kinds without a class of their own, such as ellipses, are plain VEXCurve objects.
class VEXCurve : public VEXClass<VEXCurve, VEXGeometry> {
public:
  static constexpr unsigned TypeCode = 0x03000002;
  explicit VEXCurve(const VEXKernelRef& kernelCurve);

  void GetLimits(VEXCrvLimits&) const;          // present ones
  void GetMaxLimits(VEXCrvLimits&) const;       // of the whole curve
  void GetLimits(int arc, VEXCrvLimits&) const; // of one arc, from 1
  int SetLimits(const VEXCrvLimits&);
  VEXCrvParam CreateParam(double) const;                                 // a number next to a knot is put on it
  virtual const VEXKnotVector* GetKnotVector() const { return nullptr; } // null when not NURBS
  int GetNumberOfArcs() const { return GetKnotVector() ? GetKnotVector()->GetNumberOfArcs() : 1; }

  /// Evaluating beyond the whole curve throws; a rounding error is put on the end.
  void Eval(const VEXCrvParam&, VEXCrvEvalCommand, VEXCrvEvalResult&) const;
  void Eval(const VEXCrvLimits&, int n, VEXCrvEvalCommand, VEXCrvEvalResult*) const; // n evenly, ends included
  VEXMathPoint EvalPoint(const VEXCrvParam&) const;
  VEXMathVector EvalFirstDeriv(const VEXCrvParam&) const;
  /// The coordinates as functions of the parameter: the curve's own, good until it changes.
  void GetEquation(const VEXMathFunctionX*& x, const VEXMathFunctionX*& y, const VEXMathFunctionX*& z) const;

  void GetBoundingBox(VEXMathBox&) const override;
  void GetBoundingBox(const VEXCrvLimits&, VEXMathBox&) const;
  virtual VEXCurve* GetReferenceCurve() { return this; } // of an edge curve its first member

  virtual bool IsPeriodic() const; // a circle goes on for ever
  const VEXKernelRef& GetKernel() const { return _kernel; }

protected:
  VEXCurve() = default;
  unsigned GetTypeCode() const override;
  virtual void GetWhole(double& low, double& high) const;
  virtual void Evaluate(double t, VEXCrvEvalCommand, VEXCrvEvalResult&) const;
  void SetKernel(const VEXKernelRef&); // the present limits become the whole
  virtual const VEXGeometry* GetSupport() const { return nullptr; }
  double PutOnEnd(double t) const; // VEXError beyond the ends

  std::optional<std::pair<double, double>> _part; // the present limits, unless they are the whole

private:
  VEXKernelRef _kernel;
  unsigned _mark = NextMark();
  static unsigned NextMark();
};

using VEXCurve_var = VEXVar<VEXCurve>;
using VEXListPtrVEXCurve = VEXListPtr<VEXCurve>;
