#pragma once

#include "VEXKyNurbsShape.h"
#include "VEXMathAxis.h"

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
  const VEXMathGridOfPoints* GetArrayOfPoints() const {
    return _shape.GetPoints();
  }                                                                          // of a surface or a curve, else null
  const VEXSurParam* GetArrayOfParams() const { return _shape.GetParams(); } // of a curve on a surface, else null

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
  VEXGeometry_var _geometry;
  VEXKyNurbsShape _shape;
  Watched<VEXMathAxis> _axis;
  Watched<VEXSurParam> _param;
  Watched<int> _integer;
};
