#pragma once

#include "VEXCurve.h"
#include "VEXSurface.h"

/// A curve in the parameters of a surface.
class VEXPCurve : public VEXClass<VEXPCurve, VEXCurve> {
public:
  static constexpr unsigned TypeCode = 0x03700003;
  VEXPCurve(const VEXKernelRef& kernelCurve2d, VEXSurface*);
  ~VEXPCurve() override;

  VEXSurface* GetSurface() const { return _surface; }
  void SetSurface(VEXSurface*);
  void GetBox(VEXSurLimits&) const; // in (u, v), within the present limits
  void EvalParam(const VEXCrvParam&, VEXSurParam&, VEXMathVector2D* derivative = nullptr) const;
  int GetIsoType() const; // 1 u constant, 2 v constant, 3 both, 0 none

  bool IsPeriodic() const override;
  std::uint64_t GetChangeCount() const override;

protected:
  unsigned GetTypeCode() const override;
  void GetWhole(double& low, double& high) const override;
  void Evaluate(double t, VEXCrvEvalCommand, VEXCrvEvalResult&) const override;
  const VEXGeometry* GetSupport() const override { return _surface; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  friend class VEXSurface;
  void Rescale(const double from[4], const double to[4]); // u low, u high, v low, v high

  VEXSurface_var _surface;
};

using VEXPCurve_var = VEXVar<VEXPCurve>;
using VEXListPtrVEXPCurve = VEXListPtr<VEXPCurve>;

class VEXPLine : public VEXClass<VEXPLine, VEXPCurve> {
public:
  static constexpr unsigned TypeCode = 0x03710004;
  using VEXClass::VEXClass;

  /// For the modeler. The kernel's lines have no ends of their own: they take those of the first edge that stands on
  /// them. False when this one ends with another edge, elsewhere.
  bool EndWith(const void* edge, double low, double high);

private:
  const void* _edge = nullptr;
};
using VEXPLine_var = VEXVar<VEXPLine>;
class VEXPCircle : public VEXClass<VEXPCircle, VEXPCurve> {
public:
  static constexpr unsigned TypeCode = 0x03720004;
  using VEXClass::VEXClass;
};
