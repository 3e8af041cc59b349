#pragma once

#include "VEXTopNurbsConversion.h"

/// A body whose edges stand on NURBS curves that end where they end. What is not a wire is copied beside wires; of the
/// edges of a body without any, a wire each is made.
class VEXTopCrvToNurbsCrvOperator : public VEXTopNurbsConversion {
public:
  VEXTopCrvToNurbsCrvOperator(VEXGeoFactory*, VEXTopData*, VEXBody*, const VEXListPtrVEXCell& edges);
  int SetMaxDegree(int degree) { return Bound(_bounds.degree, degree); }
  int SetMaxSegments(int segments) { return Bound(_bounds.arcs, segments); }
  int Set3DMode(int on) { return _inSpace = on != 0, 0; } // else a curve on a surface stays there
  int SetSupportSurface(VEXSurface* surface) { return _support = surface, surface ? 0 : 1; } // which of several
  using VEXTopNurbsConversion::TakeAlone;
  int Run() override;

private:
  struct Piece {
    VEXEdge* edge;
    VEXCurve_var curve;
    VEXCrvLimits limits;
    short orientation;
  };
  bool HasCurve(const VEXEdge*) const;
  bool HasWires() const;
  Piece Convert(VEXEdge*, short orientation);
  VEXKernelRef Convert(const VEXCurve*, double low, double high);
  void AddWire(const std::vector<Piece>&, VEXBody* into);

  Bounds _bounds;
  bool _inSpace = false;
  VEXSurface_var _support;
};

VEXTopCrvToNurbsCrvOperator* VEXCreateTopCrvToNurbsCrvOperator(VEXGeoFactory*, VEXTopData*, VEXBody*,
                                                               VEXCell*); // that one alone
VEXTopCrvToNurbsCrvOperator* VEXCreateTopCrvToNurbsCrvOperator(VEXGeoFactory*, VEXTopData*, VEXBody*,
                                                               const VEXListPtrVEXCell& edges); // none: all
