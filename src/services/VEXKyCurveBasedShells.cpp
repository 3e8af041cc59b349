/*
 * Finds points and normals on the shell that forms a body's first domain, and a point on the faces
 * just beside an edge. The two normal functions share EvalOnShell and differ only in whether the
 * surface parameter is estimated or given. The edge function instead cuts the neighbouring faces
 * with a plane and steps a short way along a resulting curve. Unusable bodies and edges are turned
 * down before VEXKyTry runs the geometry.
 */
#include <algorithm>
#include <memory>

#include "VEXHybIntersect.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyTry.h"
#include "VEXTopMeasures.h"

namespace {

VEXShell* ShellOf(const VEXBody* body) { return body ? dynamic_cast<VEXShell*>(body->GetDomain(1)) : nullptr; }

// Locate both checks that the face belongs to the shell and fills inShell, so it has to run before
// the normal is signed. A null face, or one outside the shell, fails with the outputs untouched.
bool EvalOnShell(const VEXShell* shell, const VEXSurParam& param, VEXFace* face, VEXMathPoint& point,
                 VEXMathDirection& normal) {
  short inShell = 1, ofSurface = 1;
  const VEXSurface* surface = face ? face->GetSurface(&ofSurface) : nullptr;
  if (!surface || !shell->Locate(face, inShell))
    return false;
  point = surface->EvalPoint(param);
  VEXMathDirection direction;
  // Two reversals cancel: -1 on the surface and -1 in the shell leave the surface's normal as it
  // is, while a single -1 flips it. Where the surface has no normal the point still counts, with a
  // default direction.
  normal = surface->EvalNormal(param, direction) ? VEXMathDirection(direction * double(ofSurface * inShell))
                                                 : VEXMathDirection();
  return true;
}

} // namespace

HRESULT GetShellCenterNormaleUI(const VEXBody_var& body, VEXMathPoint& centre, VEXMathDirection& normal,
                                VEXFace* face) {
  VEXShell* shell = ShellOf(body);
  if (!shell)
    return E_FAIL;
  return VEXKyTry([&] {
    VEXSurParam middle;
    // A parameter means nothing without its surface, so the estimate on the shell is also handed
    // the null face to choose one; if it stays null, EvalOnShell fails.
    if (face)
      middle = VEXCXTools::EstimateCenterParamOnFace(face);
    else
      VEXCXTools::EstimateCenterParamOnShell(shell, face, middle);
    return EvalOnShell(shell, middle, face, centre, normal);
  });
}

HRESULT GetShellNormalAtParam(const VEXBody_var& body, const VEXSurParam& param, VEXFace* face, VEXMathPoint& point,
                              VEXMathDirection& normal) {
  const VEXShell* shell = ShellOf(body);
  return shell ? VEXKyTry([&] { return EvalOnShell(shell, param, face, point, normal); }) : E_FAIL;
}

namespace {

/// The faces of a body that an edge bounds, in a body of their own; null without any.
VEXBody* CreateBodyBeside(const VEXEdge* edge, const VEXBody* body) {
  VEXListPtrVEXCell faces;
  edge->GetUsers(body, faces);
  if (!edge->GetContainer() || faces.Size() == 0)
    return nullptr;
  // A separate body limits the cut to the faces at this edge; the plane is not bounded to its
  // surroundings and could cross others far away.
  VEXBody* beside = edge->GetContainer()->CreateBody();
  VEXDomain* shell = beside->CreateDomain(2);
  for (VEXCell* face : faces)
    shell->AddCell(face);
  beside->AddDomain(shell);
  return beside;
}

} // namespace

HRESULT GetPointClosestToEdgeAndOnFace(VEXGeoFactory* factory, VEXTopData* data, VEXCell* cell, const VEXBody* body,
                                       VEXMathPoint& point) {
  auto* edge = dynamic_cast<VEXEdge*>(cell);
  if (!factory || !body || !edge || !edge->GetCurve())
    return E_FAIL;
  return VEXKyTry([&] {
    VEXCrvParam start, end, middle;
    edge->GetParams(start, end);
    middle.SetParam(0.5, start, end);
    VEXCrvEvalResult at;
    edge->GetCurve()->Eval(middle, EvalUpToFirstDerivative, at);
    // The plane across the edge cuts the faces beside it in curves that begin there.
    const VEXKyTopologicalContext context(data);
    const VEXTemporary<VEXBody> faces = context.Temporary(CreateBodyBeside(edge, body));
    const VEXTemporary<VEXPlane> plane(
        factory->CreatePlane(VEXMathPlane(at.GetPoint(), VEXMathDirection(at.GetFirstDeriv()))), 1);
    VEXFace* face = nullptr;
    const VEXTemporary<VEXBody> across = context.Temporary(CreateFaceFromSurface(factory, plane, face, nullptr, 1));
    if (!faces || !across)
      return false;
    const std::unique_ptr<VEXHybIntersect> intersect(VEXCreateTopIntersect(factory, context, faces, across));
    intersect->Run();
    const VEXTemporary<VEXBody> common = context.Temporary(intersect->GetResult());
    // An edge of length 50 allows 0.05, unless the factory's resolution is larger.
    const double near = std::max(factory->GetResolution(), edge->GetLength() / 1000); // the faces may meet with a gap
    VEXListPtrVEXCell curves;
    if (common)
      common->GetAllCells(curves, 1);
    for (const VEXCell* candidate : curves) {
      const auto* beside = static_cast<const VEXEdge*>(candidate);
      beside->GetParams(start, end);
      // Either tip of a cut curve may be the one at the edge. The point is taken a tenth of the
      // parameter range inwards from it: on a curve from 0 to 20, at 2 from the start or at 18
      // from the end.
      for (const auto& [tip, ratio] : {std::pair(start, 0.1), std::pair(end, 0.9)})
        if (beside->GetCurve()->EvalPoint(tip).DistanceTo(at.GetPoint()) <= near) {
          middle.SetParam(ratio, start, end);
          point = beside->GetCurve()->EvalPoint(middle);
          return true;
        }
    }
    return false;
  });
}
