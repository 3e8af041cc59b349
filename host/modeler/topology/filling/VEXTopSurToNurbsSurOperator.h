#pragma once

#include "VEXTopNurbsConversion.h"

/// A copy of a body in which faces stand on NURBS surfaces. What hides margins is cut back to the face.
class VEXTopSurToNurbsSurOperator : public VEXTopNurbsConversion {
public:
  VEXTopSurToNurbsSurOperator(VEXGeoFactory*, VEXTopData*, VEXBody*, const VEXListPtrVEXCell& faces);
  int SetMaxDegree(int u, int v) { return SetMaxDegreeU(u) + SetMaxDegreeV(v); }
  int SetMaxDegreeU(int degree) { return Bound(_u.degree, degree); }
  int SetMaxDegreeV(int degree) { return Bound(_v.degree, degree); }
  int SetMaxSegmentsU(int segments) { return Bound(_u.arcs, segments); }
  int SetMaxSegmentsV(int segments) { return Bound(_v.arcs, segments); }
  /// 1: surfaces reach as far as before they were extrapolated, and others as far as they do now.
  int SetOriginalLimits(int on) { return _originalLimits = on, 0; }
  using VEXTopNurbsConversion::TakeAlone;
  int Run() override;

private:
  struct Part;
  struct Converted;
  Part PartOf(VEXSurface*) const;
  Converted Convert(VEXSurface*, const Part&) const;

  Bounds _u, _v;
  int _originalLimits = 0;
};

VEXTopSurToNurbsSurOperator* VEXCreateTopSurToNurbsSurOperator(VEXGeoFactory*, VEXTopData*, VEXBody*,
                                                               VEXCell*); // that one alone
VEXTopSurToNurbsSurOperator* VEXCreateTopSurToNurbsSurOperator(VEXGeoFactory*, VEXTopData*, VEXBody*,
                                                               const VEXListPtrVEXCell& faces); // none: all
