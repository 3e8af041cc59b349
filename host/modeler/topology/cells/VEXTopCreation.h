#pragma once

#include "VEXTopOperator.h"

// Bodies made of geometry.

/// An edge on a curve within its present limits.
class VEXEdgeOperator : public VEXTopOperator {
public:
  VEXEdgeOperator(VEXGeoFactory* factory, VEXTopData* data, VEXCurve* curve, VEXBody* = nullptr)
      : VEXTopOperator(factory, data), _curve(curve) {}
  int Run() override;
  VEXEdge* GetEdge(); // null before the run

private:
  VEXCurve_var _curve;
};

/// A vertex.
class VEXTopVertex : public VEXTopOperator {
public:
  VEXTopVertex(VEXGeoFactory* factory, VEXTopData* data, VEXPoint* point)
      : VEXTopOperator(factory, data), _point(point) {}
  int Run() override;

private:
  VEXPoint_var _point;
};

/// Edges joined at equal ends.
class VEXTopWire : public VEXTopOperator {
public:
  VEXTopWire(VEXGeoFactory*, VEXTopData*, int n, VEXCurve** curves, const VEXCrvLimits* limits,
             const short* orientations);
  int Run() override;

private:
  struct Piece {
    VEXCurve_var curve;
    double low, high;
    short orientation;
  };
  std::vector<Piece> _pieces;
};

/// A face on a surface, within limits or inside curves on it.
class VEXTopSkin : public VEXTopOperator {
public:
  VEXTopSkin(VEXGeoFactory* factory, VEXTopData* data, VEXSurface* surface, const VEXSurLimits& limits)
      : VEXTopOperator(factory, data), _surface(surface), _limits(limits) {}
  VEXTopSkin(VEXGeoFactory*, VEXTopData*, VEXSurface*, int n, VEXPCurve** borders, const VEXCrvLimits*,
             const short* orientations);
  int Run() override;

private:
  struct Border {
    VEXPCurve_var curve;
    double low, high;
    short orientation;
  };
  VEXSurface_var _surface;
  VEXSurLimits _limits;
  std::vector<Border> _borders;
};

VEXTopVertex* VEXCreateTopVertex(VEXGeoFactory*, VEXTopData*, VEXPoint*);
VEXTopWire* VEXCreateTopWire(VEXGeoFactory*, VEXTopData*, int n, VEXCurve**, VEXCrvLimits*, short* orientations);
VEXTopSkin* VEXCreateTopSkin(VEXGeoFactory*, VEXTopData*, VEXSurface*, const VEXSurLimits&);
VEXTopSkin* VEXCreateTopSkin(VEXGeoFactory*, VEXTopData*, VEXSurface*, int n, VEXPCurve**, VEXCrvLimits*,
                             short* orientations);

/// Domains of cells: one for each connected group. They outlive the body they are made with.
class VEXTopCreateDomains : public VEXTopOperator {
public:
  VEXTopCreateDomains(VEXBody*, const VEXListPtrVEXCell&, VEXListPtrVEXDomain& out, VEXTopData*);
  int Run() override;

private:
  VEXListPtrVEXCell _cells;
  VEXListPtrVEXDomain& _out;
};
VEXTopCreateDomains* VEXCreateTopCreateDomains(VEXBody*, VEXListPtrVEXCell&, VEXRawCollint& ones,
                                               VEXListPtrVEXDomain& out, VEXTopData*);

/// A reversed duplicate of domains, put into another body.
class VEXTopDuplicateDomains : public VEXTopOperator {
public:
  VEXTopDuplicateDomains(VEXBody* source, const VEXListPtrVEXDomain&, VEXTopData*, VEXBody* into);
  int Run() override;

private:
  VEXListPtrVEXDomain _domains;
  VEXBody* _into;
};
VEXTopDuplicateDomains* VEXPGMCreateTopToolsDuplicateDomains(VEXBody*, short dimension, short orientation,
                                                             VEXListPtrVEXDomain&, VEXTopData*, VEXBody* into, int = 1);
