#pragma once

#include <memory>
#include <vector>

#include "VEXBreakSurface.h"
#include "VEXKyBreakServices.h"
#include "VEXTemporary.h"

/// All of a curve, in space, between two corners too.
bool RunsAlongSurfaceBorder(const VEXPCurve*, const VEXCrvLimits&);

/// Cuts the surface of a face along the edges that do not lie on its borders: one cut after the other, or around the
/// face where they have corners.
class VEXKyBreakServices::FaceCut {
public:
  FaceCut(VEXGeoFactory*, VEXTopData*, const VEXBody*, VEXFace*);

  VEXBody* Run(int orderU, int orderV, bool keepsOrders);
  void Report(const VEXBody* made, bool measures, double& deviation, VEXMathPoint& deviationPoint) const;

private:
  using Surface = VEXTemporary<VEXSurface>;
  using Curve = VEXTemporary<VEXPCurve>;
  VEXSurface* GetSurface() const { return _kept ? static_cast<VEXSurface*>(_kept) : _face->GetSurface(); }
  Curve PutOnSurface(VEXPCurve*, VEXEdge*) const;
  bool HasParametersOf(const VEXPCurve*, const VEXCrvLimits&) const;
  std::vector<Curve> PutOnSurface(const VEXListPtrVEXPCurve&, const VEXListPtrVEXCell& edges) const;
  int GetExtraDegree(int orderU, int orderV, bool keepsOrders) const;
  VEXBreakSurface* PrepareParting(const std::vector<Curve>&, int extraDegree) const;
  VEXSurface* Part(const std::vector<Curve>& cut, int extraDegree, VEXCell* edge) const;
  VEXSurface* CutOut(int extraDegree, double& deviation) const;
  bool CutAlongEdges(int orderU, int orderV, bool keepsOrders);
  void Keep(VEXSurface*); // instead of the last one
  VEXBody* MakeFace();
  bool IsWholeOn(const VEXBody* made) const;

  VEXGeoFactory* _factory;
  VEXTopData* _data;
  const VEXBody* _body;
  VEXFace* _face;
  VEXListPtrVEXCell _edges, _cuttingEdges;
  VEXListPtrVEXPCurve _curves;
  VEXRawCollint _places;
  VEXVar<VEXSurface> _kept; // what is left of the surface
  double _tolerance;        // grows with the face
};
