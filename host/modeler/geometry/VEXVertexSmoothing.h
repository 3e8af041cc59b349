#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"
#include "VEXMathMatrix.h"

struct VEXNet;
struct VEXSpline;

/// Takes the bends out of a NURBS surface or curve, in place, by moving its control points. Each run starts from the
/// geometry as it was at creation.
class VEXVertexSmoothing : public VEXGeoOperator {
public:
  void SetFactor(double factor); // 0 nothing to 1000 nearly flat; VEXError beyond
  int Run() override;

protected:
  /// Control points where the matrix has a 1 may move; without one all may.
  VEXVertexSmoothing(VEXSoftwareConfiguration*, double factor, int rows, int columns, const VEXMathMxNFullMatrix*);
  virtual void Read(VEXNet&) const = 0;
  virtual void Write(const VEXNet&) = 0;

private:
  double _factor = 0;
  int _rows, _columns;
  std::vector<char> _mayMove;
};

class VEXSurVertexSmoothing : public VEXVertexSmoothing {
public:
  VEXSurVertexSmoothing(VEXSoftwareConfiguration*, VEXNurbsSurface*, double factor, const VEXMathMxNFullMatrix*);

private:
  void Read(VEXNet&) const override;
  void Write(const VEXNet&) override;
  VEXNurbsSurface_var _surface;
  VEXKernelRef _source;
};

class VEXCrvVertexSmoothing : public VEXVertexSmoothing { // one on a surface moves in (u, v)
public:
  VEXCrvVertexSmoothing(VEXSoftwareConfiguration*, VEXCurve*, double factor, const VEXMathMxNFullMatrix*);
  ~VEXCrvVertexSmoothing() override;

private:
  VEXCrvVertexSmoothing(VEXSoftwareConfiguration*, VEXCurve*, double factor, const VEXMathMxNFullMatrix*,
                        std::unique_ptr<const VEXSpline>);
  void Read(VEXNet&) const override;
  void Write(const VEXNet&) override;
  VEXCurve_var _curve;
  std::unique_ptr<const VEXSpline> _source;
};

VEXSurVertexSmoothing* VEXPGMCreateSurVertexSmoothing(VEXSoftwareConfiguration*, VEXNurbsSurface*, double factor,
                                                      const VEXMathMxNFullMatrix&, VEXSkillValue);
VEXSurVertexSmoothing* VEXPGMCreateSurVertexSmoothing(VEXSoftwareConfiguration*, VEXNurbsSurface*, double factor, int,
                                                      int, int, int, const VEXMathMxNFullMatrix&, VEXSkillValue);
// Operators that wait for Run
VEXCrvVertexSmoothing* VEXPGMCreateCrvVertexSmoothing(VEXSoftwareConfiguration*, VEXCurve*, double factor);
VEXCrvVertexSmoothing* VEXPGMCreateCrvVertexSmoothing(VEXSoftwareConfiguration*, VEXCurve*, double factor,
                                                      const VEXMathMxNFullMatrix&);
