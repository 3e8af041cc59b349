/*
 * Brings a NURBS surface with hidden margins back to its initial limits. A second surface is
 * fitted within those limits, and its knots, weights and points are then written into the first,
 * so the face keeps the same surface object.
 */
#include <memory>

#include "VEXKyCPServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMargins.h"
#include "VEXScopeExit.h"
#include "VEXSurFittingToNurbsSur.h"
#include "VEXXHContext.h"

unsigned char DesextrapolateSurface(VEXGeoFactory* factory, VEXFace* face) {
  auto* surface = dynamic_cast<VEXNurbsSurface*>(face ? face->GetSurface() : nullptr);
  // 0 means that there were no margins to remove; past this point the answer is 1, even when no
  // fitted surface comes back and the original stays unchanged.
  if (!VEXHidesMargins(surface))
    return 0;
  VEXSurLimits initial;
  VEXXHContext::Run([&] { surface->GetInitialLimits(initial); });
  const VEXKyTopologicalContext context;
  VEXSurFittingToNurbsSur* fitting = VEXCreateSurFittingToNurbsSur(
      factory, context.GetSoftwareConfiguration(), surface, initial, factory ? factory->GetResolution() : 0.0, 1, 1);
  // Removes the operator on each way out, the early return included.
  const VEXScopeExit done([&] { Remove(fitting); });
  fitting->Run();
  const VEXTemporary<VEXSurface> fitted(fitting->GetSurface());
  if (!fitted)
    return 1;
  VEXKnotVector *u = nullptr, *v = nullptr;
  unsigned char rational = 0;
  double* weights = nullptr;
  VEXKyCPServices::DecodeGeometryData(fitted, u, v, rational, weights);
  const std::unique_ptr<VEXKnotVector> ownU(u), ownV(v);
  const std::unique_ptr<double[]> ownWeights(weights);
  VEXMathGridOfPoints grid; // a grid of patches would not fit the knots
  VEXKyCPServices::DecodeGeometryGrid(fitted, grid);
  VEXKyCPServices::ModifyGeometry(surface, grid, u, v, rational, weights, 0, 1);
  return 1;
}
