/*
 * Cuts the NURBS surface of a body with exactly one face at its inner knots, along u, v or both as
 * the mode says, and makes a face body of each patch. The cutting is done on VEXFrFNurbsBipar
 * forms, which become surfaces only at the end. Run fills _results only if every patch has become
 * a body; GetResult reads them afterwards.
 */
#include "VEXKyExplodeMultiPatchSurfaceOper.h"

#include "VEXFrFNurbsBipar.h"
#include "VEXKyExplosion.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

namespace {

using Forms = std::vector<std::unique_ptr<VEXFrFNurbsBipar>>;

/// Each form cut at the knots of one direction, 1 u or 2 v.
Forms CutAt(Forms forms, const std::vector<double>& knots, int direction) {
  // Nothing to cut in this direction: the forms pass through unchanged.
  if (knots.empty())
    return forms;
  Forms cut;
  // The pieces of one form stay together, in the order of the forms.
  for (const auto& form : forms) {
    VEXFrFNurbsBipar** pieces = nullptr;
    const int count = form->Explode(knots.data(), static_cast<int>(knots.size()), direction, pieces);
    for (auto& piece : VEXKyTakePieces(pieces, count))
      cut.push_back(std::move(piece));
  }
  return cut;
}

/// A surface for each patch; they live on with what is made of them.
std::vector<VEXTemporary<VEXSurface>> PatchesOf(VEXGeoFactory* factory, VEXNurbsSurface* surface,
                                                VEXKyExplodeMode mode) {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  std::vector<double> u, v;
  // A direction the mode leaves out keeps an empty list of knots, which CutAt takes as no cut.
  if (mode != VEXKyExplodeV)
    u = VEXKyGetInnerKnots(*surface->GetKnotVectorU(), uLow, uHigh);
  if (mode != VEXKyExplodeU)
    v = VEXKyGetInnerKnots(*surface->GetKnotVectorV(), vLow, vHigh);
  std::vector<VEXTemporary<VEXSurface>> patches;
  if (u.empty() && v.empty()) {
    patches.push_back(VEXKyCopyWhole<VEXSurface>(factory, surface));
    return patches;
  }
  const VEXKyTopologicalContext context;
  Forms forms;
  forms.push_back(std::make_unique<VEXFrFNurbsBipar>(context.GetSoftwareConfiguration(), surface, &limits));
  // First u, then v, so the patches of one strip in u follow each other along v. Two strips in u,
  // each cut into three in v, give six patches.
  for (const auto& form : CutAt(CutAt(std::move(forms), u, 1), v, 2))
    patches.emplace_back(form->ConvertToNurbsSurface(factory));
  return patches;
}

} // namespace

void VEXKyExplodeMultiPatchSurfaceOper::Run() {
  _results.RemoveAll();
  VEXListPtrVEXCell faces;
  if (_factory && _body)
    _body->GetAllCells(faces, 2);
  auto* surface =
      faces.Size() == 1 ? dynamic_cast<VEXNurbsSurface*>(static_cast<VEXFace*>(faces[1])->GetSurface()) : nullptr;
  if (!surface)
    return;
  std::vector<VEXTemporary<VEXBody>> bodies;
  const bool done = VEXXHContext::Run([&] {
    for (const auto& patch : PatchesOf(_factory, surface, _mode)) {
      VEXFace* face = nullptr;
      bodies.emplace_back(CreateFaceFromSurface(_factory, patch, face, nullptr, 1), 1);
      // One patch without a body abandons them all, as the throw makes done false.
      if (!bodies.back())
        throw VEXError("A patch could not be made a face");
    }
  });
  // Only Keep makes the bodies outlast their temporaries, so after a failure none reaches the
  // results.
  for (auto& body : bodies)
    if (done)
      _results.Append(body.Keep());
}

short VEXKyExplodeMultiPatchSurfaceOper::GetResult(VEXListPtrVEXBody& bodies) const {
  bodies = _results;
  return bodies.Size() > 0;
}
