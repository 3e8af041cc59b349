#pragma once

#include <optional>
#include <vector>

#include "VEXMathAxis.h"
#include "VEXMathGridOfPoints.h"
#include "VEXNurbs.h"

/// The control points, weights and knots of a NURBS surface, curve or curve on a surface, as they were when the buffer
/// was made, to be written back. Or an axis and a surface parameter.
class VEXKyBufferOfGeometry {
public:
  /// Other kinds of geometry leave the buffer empty. The integer is the caller's and goes back with the rest.
  VEXKyBufferOfGeometry(VEXGeometry*, int* integer);
  VEXKyBufferOfGeometry(VEXMathAxis*, VEXSurParam*);
  virtual ~VEXKyBufferOfGeometry();
  VEXKyBufferOfGeometry(const VEXKyBufferOfGeometry&) = delete;
  VEXKyBufferOfGeometry& operator=(const VEXKyBufferOfGeometry&) = delete;

  void Apply();
  const VEXMathGridOfPoints* GetArrayOfPoints() const; // of a surface or a curve, else null
  const VEXSurParam* GetArrayOfParams() const;         // of a curve on a surface, else null

private:
  template <class T> struct Watched { // a variable of the caller and what it held
    T* variable = nullptr;
    T saved{};
    explicit Watched(T* from = nullptr) : variable(from), saved(from ? *from : T{}) {}
    void Restore() const {
      if (variable)
        *variable = saved;
    }
  };
  void Read(const VEXNurbsSurface&);
  void Read(const VEXNurbsCurve&);
  void Read(const VEXPNurbs&);

  VEXNurbsSurface_var _surface;
  VEXNurbsCurve_var _curve;
  VEXPNurbs_var _pcurve;
  Watched<VEXMathAxis> _axis;
  Watched<VEXSurParam> _param;
  Watched<int> _integer;

  std::optional<VEXKnotVector> _knots, _knotsV;
  std::optional<VEXMathGridOfPoints> _points;
  std::vector<VEXSurParam> _params;
  std::vector<double> _weights; // as the modeler takes them: along U first
  int _rational = 0;
};
