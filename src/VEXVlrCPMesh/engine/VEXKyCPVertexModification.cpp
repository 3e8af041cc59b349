/*
 * Moves control points by letting the modeler's operators work on a copy, so that the caller's
 * geometry stays unchanged. VEXKyMoveControlPoints checks the sizes, has VEXKyCopyWithPoints build
 * the copy with the source points, applies the operator for a surface or a curve to it, and reads
 * the result back as a grid. Copies are created and operators applied inside VEXXHContext::Run.
 * For a curve on a surface the displacements are first turned into the surface's parameters.
 */
#include "VEXKyCPVertexModification.h"

#include "VEXCrvVertexG2Modification.h"
#include "VEXKyCPNetData.h"
#include "VEXSurVertexG2Modification.h"
#include "VEXXHContext.h"

namespace {

/// The part of a displacement that a curve on the surface can take, in the surface's parameters.
VEXMathVector GetInParameters(const VEXSurface& surface, const VEXSurParam& at, const VEXMathVector& displacement) {
  VEXMathVector u, v;
  surface.EvalFirstDeriv(at, u, v);
  // Solves the two equations of a least-squares fit, which drops the part along the normal. With u
  // = (2, 0, 0), v = (0, 1, 0) and a displacement of (4, 3, 5), du is 8, dv is 3 and the
  // determinant is 4, which gives (2, 3, 0).
  const double uu = u * u, uv = u * v, vv = v * v, determinant = uu * vv - uv * uv;
  // The determinant over uu * vv is the squared sine of the angle between u and v, so the bound
  // doesn't depend on their lengths. It also catches a null derivative.
  if (determinant <= 1e-12 * uu * vv)
    return {};
  const double du = displacement * u, dv = displacement * v;
  return {(vv * du - uv * dv) / determinant, (uu * dv - uv * du) / determinant, 0};
}

VEXGeometry* Copy(const VEXGeometry* like) {
  VEXGeoFactory* factory = like ? like->GetContainer() : nullptr;
  if (!factory)
    return nullptr;
  if (const auto* surface = dynamic_cast<const VEXNurbsSurface*>(like))
    return factory->CreateNurbsSurface(surface);
  if (const auto* curve = dynamic_cast<const VEXNurbsCurve*>(like))
    return factory->CreateNurbsCurve(curve);
  const auto* onSurface = dynamic_cast<const VEXPNurbs*>(like);
  return onSurface ? factory->CreatePNurbs(onSurface) : nullptr;
}

/// As they are to be given to the modeler: of a curve on a surface, in its parameters.
VEXMathSetOfVectors GetDisplacements(const VEXCurve* curve, const VEXMathGridOfVectors& displacements) {
  VEXMathSetOfVectors given(displacements.GetNbRows(), displacements.GetVectorArray());
  if (const auto* onSurface = dynamic_cast<const VEXPNurbs*>(curve))
    for (int i = 0; i < displacements.GetNbRows(); ++i) {
      VEXSurParam at;
      // Control points are counted from 1 here, displacements from 0.
      onSurface->GetOneControlPoint(i + 1, at);
      given.SetVector(i, GetInParameters(*onSurface->GetSurface(), at, displacements(i, 0)));
    }
  return given;
}

} // namespace

VEXTemporary<VEXGeometry> VEXKyCopyWithPoints(const VEXGeometry* like, const VEXMathGridOfPoints& points) {
  VEXGeometry* copy = nullptr;
  const VEXKyCPNetData data(like);
  const bool fits = data.Fits(points), isSurface = dynamic_cast<const VEXNurbsSurface*>(like);
  VEXXHContext::Run([&] {
    copy = fits && isSurface && like->GetContainer() // at once: a hand waits
               ? like->GetContainer()->CreateNurbsSurface(*data.u, *data.v, data.rational, points, data.weights.get())
               : Copy(like);
  });
  // A curve gets its points only now, on the finished copy. Where they don't fit, the copy is left
  // as Copy made it.
  if (fits && !isSurface)
    VEXKyCPServices::ModifyGeometry(copy, points, data.u.get(), nullptr, data.rational, data.weights.get(), 1, 0);
  return VEXTemporary<VEXGeometry>(copy);
}

HRESULT VEXKyMoveControlPoints(const VEXGeometry* geometry, const int (&levels)[4],
                               const VEXMathGridOfVectors& displacements, const VEXMathGridOfPoints& source,
                               VEXMathGridOfPoints& result) {
  if (displacements.GetNbRows() != source.GetNbRows() || displacements.GetNbColumns() != source.GetNbColumns() ||
      !VEXKyCPNetData(geometry).Fits(source))
    return E_FAIL;
  const VEXTemporary<VEXGeometry> copy = VEXKyCopyWithPoints(geometry, source);
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  // The surface operator takes the V levels before the U levels and is started by its own Run; the
  // curve operator is created and deleted without one.
  const bool isMoved = VEXXHContext::Run([&] {
    if (auto* surface = dynamic_cast<VEXNurbsSurface*>(static_cast<VEXGeometry*>(copy)))
      std::unique_ptr<VEXSurVertexG2Modification>(CreateSurVertexG2Modification(copy->GetContainer(), configuration,
                                                                                surface, levels[2], levels[3],
                                                                                levels[0], levels[1], displacements))
          ->Run();
    else if (auto* curve = dynamic_cast<VEXCurve*>(static_cast<VEXGeometry*>(copy)))
      delete VEXCreateCrvVertexG2Modification(copy->GetContainer(), configuration, curve, levels[0], levels[1],
                                              GetDisplacements(curve, displacements), 0);
  });
  return isMoved ? VEXKyCPServices::DecodeManipulatedGrid(copy, result) : E_FAIL;
}
