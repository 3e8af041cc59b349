#pragma once

#include "VEXError.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXTessellate.h"

class VEXISpecObject;
using VEXISpecObject_var = VEXVar<VEXISpecObject>;

/// Dissolves geometry into one growing set of points.
class VEXKyDiscretiseOper {
public:
  explicit VEXKyDiscretiseOper(VEXGeometry* = nullptr);

  void SetNbPointsInUandV(int nu, int nv) { _nu = nu, _nv = nv; } // samples of curves and surfaces, 50 unless set
  void AddElement(VEXGeometry*);                                  // a curve, a surface or a cloud
  void AddElement(VEXBody*, VEXTessSettings*, VEXFace*);
  void AddElement(VEXBody*, VEXTessSettings*, int facesOnly);
  // The part of a wire between two global ratios, or between two points.
  void AddElement(VEXBody*, VEXTessSettings*, double ratio1, double ratio2);
  void AddElement(VEXBody*, VEXTessSettings*, VEXCrvParam*, VEXCrvParam*, VEXCurve*, VEXCurve*);
  void AddElement(const VEXISpecObject_var&); // what the feature shows
  VEXMathSetOfPointsND* GetSetOfPoints();     // still the operator's; null when empty

private:
  void AddCurve(const VEXCurve*);
  void AddSurface(const VEXSurface*);
  void AddBorders(VEXBody*, VEXTessSettings*);
  bool Take(VEXTessellate&, bool withBorders); // false: an error emptied the set
  void Warn(const VEXError&);

  VEXMathSetOfPointsND _points{3, 1000};
  int _nu = 50, _nv = 50;
};
