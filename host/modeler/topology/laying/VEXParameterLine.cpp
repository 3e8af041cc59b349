/*
 * Makes an edge along a parameter line of a face, through the foot of a point and in the parameter
 * direction closer to a given vector. The line first spans the parameter box of the face;
 * VEXFindStretches then cuts it at the borders, and the stretch around the foot becomes the
 * result.
 */
#include "VEXParameterLine.h"

#include <cmath>

#include "VEXDistanceMin.h"
#include "VEXError.h"
#include "VEXFaceStretches.h"
#include "VEXKernel.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

namespace {

double CosineBetween(const VEXMathVector& a, const VEXMathVector& b) {
  // Opposite vectors count as parallel: (1,0,0) and (-2,0,0) give 1. A vector without length gives
  // 0 instead of a division by zero.
  const double lengths = a.Norm() * b.Norm();
  return lengths > 0 ? std::abs(a * b) / lengths : 0;
}

} // namespace

VEXBody* VEXCreateParameterLine(VEXGeoFactory* factory, const VEXFace* face, const VEXMathPoint& through,
                                const VEXMathVector& along) {
  VEXSurface* surface = face->GetSurface();
  VEXDistanceMinPtSur foot(factory, nullptr, through, surface);
  const VEXSurParam at = foot.GetParam();
  VEXMathVector du, dv;
  surface->EvalFirstDeriv(at, du, dv);
  // U wins a tie, also when the given vector is zero.
  const bool isAlongU = CosineBetween(du, along) >= CosineBetween(dv, along);
  VEXSurLimits limits;
  face->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  const VEXTemporary<VEXPLine> line(isAlongU ? factory->CreatePLine(surface, surface->CreateParam(uLow, at.GetV()),
                                                                    surface->CreateParam(uHigh, at.GetV()))
                                             : factory->CreatePLine(surface, surface->CreateParam(at.GetU(), vLow),
                                                                    surface->CreateParam(at.GetU(), vHigh)));
  VEXCrvLimits whole;
  line->GetLimits(whole);
  const double low = whole.GetLow().GetParam(), high = whole.GetHigh().GetParam();
  // Carries the foot over to the parameters of the line by its share of the box: with u from 2 to
  // 6 and the foot at 3, a quarter of the way.
  const double place =
      low + (high - low) * (isAlongU ? (at.GetU() - uLow) / (uHigh - uLow) : (at.GetV() - vLow) / (vHigh - vLow));
  // Lets a foot right on a border count in spite of rounding.
  const double tolerance = 1e-6 * (high - low);
  for (const auto& [from, to] : VEXFindStretches(VEXKernelCurve2d(line), low, high, face))
    if (place >= from - tolerance && place <= to + tolerance) {
      line->SetLimits(VEXCrvLimits(line->CreateParam(from), line->CreateParam(to)));
      VEXTopData data;
      VEXEdgeOperator edge(factory, &data, line);
      edge.Run();
      return edge.GetResult();
    }
  // Also reached when the foot lies in a hole, between two stretches.
  throw VEXError("The point is outside the face.");
}
