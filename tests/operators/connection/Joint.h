#pragma once

#include "VEXError.h"
#include "VEXKyPairOfCurves.h"
#include "host/modeler/topology/TopOperators.h"

/// Sheets that end at x = 10, at the height: lift + slope t + bend t² / 2 at a distance t from there.
class Joint : public TopOperators {
protected:
  struct Shape {
    double start = 0, length = 10, lift = 0, slope = 0, bend = 0;
    double growth = 0; // of the slope, from start to end
    double bulge = 0;  // how much higher the middle is than start and end
    int turn = 0;      // 1: u runs the other way, 2: v, 3: both; 4 more: the face is the wrong side up
    int away = 1;      // -1: towards lower x
  };
  struct Sheet {
    VEXFace* face;
    VEXEdge* edge; // the border at x = 10
    VEXPCurve* curve;
  };
  Sheet Make(const Shape& shape) {
    VEXMathGridOfPoints poles(3, 3);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j)
        poles(shape.turn & 1 ? 2 - i : i,
              shape.turn & 2 ? 2 - j : j) = {10.0 + 5 * i * shape.away, shape.start + j * shape.length / 2,
                                             shape.lift + 5 * i * (shape.slope + j * shape.growth / 2) +
                                                 (i == 2 ? 50 * shape.bend : 0) + (j == 1 ? 2 * shape.bulge : 0)};
    VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, poles, nullptr);
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const VEXBody* body = Run(VEXCreateTopSkin(&factory, &data, surface, limits));
    auto* face = dynamic_cast<VEXFace*>(All(body, 2)[1]);
    if (shape.turn & 4)
      face->GetDomain(1)->Invert(), face->SetSurface(surface, -1);
    for (VEXCell* cell : All(body, 1)) {
      VEXMathPoint middle;
      cell->GetCentre(middle);
      if (auto* edge = dynamic_cast<VEXEdge*>(cell); std::abs(middle.x - 10) < 1e-6)
        return {face, edge, edge->GetPCurve(face)};
    }
    throw VEXError("A sheet without border");
  }
  static VEXKyPairOfCurves Pair(const Sheet& first, const Sheet& second, double tolerance = 0.3) {
    VEXKyPairOfCurves pair(first.curve, second.curve);
    pair.SetSurface1(first.face->GetSurface());
    pair.SetSurface2(second.face->GetSurface());
    pair.SetNeighborsTolerance(tolerance);
    pair.SetEdgeAndFace1(first.edge, first.face);
    pair.SetEdgeAndFace2(second.edge, second.face);
    return pair;
  }
};
