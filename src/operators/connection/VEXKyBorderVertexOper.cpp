/*
 * Measures how an edge meets the surface of a face at one of its ends. Run clears the last result,
 * then the distance of both end points to the surface decides which end counts. The point and
 * tangent are taken there, and a checker of curve against surface gives distance, angle and
 * curvature, which are cleaned of rounding before they are kept.
 */
#include "VEXKyBorderVertexOper.h"

#include <memory>

#include "VEXConnectCheckerInterfaceOfCurveSurface.h"
#include "VEXDistanceMin.h"
#include "VEXKyCleanValue.h"
#include "VEXXHContext.h"

HRESULT VEXKyBorderVertexOper::SetTypeOfEvaluation(int type) {
  // A refused type leaves the current one in force.
  if (type < 1 || type > 4)
    return E_FAIL;
  _evaluation = type;
  return S_OK;
}

void VEXKyBorderVertexOper::GetPairOfSurfaceCrv(VEXFace*& face, VEXEdge*& edge) const {
  face = _edge ? _face : nullptr;
  edge = _face ? _edge : nullptr;
}

int VEXKyBorderVertexOper::Run() {
  _status = 0;
  _found = {};
  VEXGeoFactory* factory = _edge ? _edge->GetContainer() : nullptr;
  if (factory && _face)
    VEXXHContext::Run([&] { _status = Measure(factory); });
  return _status;
}

bool VEXKyBorderVertexOper::Measure(VEXGeoFactory* factory) {
  VEXSurface* surface = _face->GetSurface();
  VEXEdgeCurve* curve = _edge->GetCurve();
  VEXPointOnEdgeCurve* ends[2] = {};
  if (_edge->GetStartVertex() && _edge->GetEndVertex()) {
    ends[0] = _edge->GetStartVertex()->GetPointOnEdge(_edge, 1);
    ends[1] = _edge->GetEndVertex()->GetPointOnEdge(_edge, -1);
  }
  if (!surface || !curve || !ends[0] || !ends[1])
    return false;
  const std::unique_ptr<VEXDistanceMinPtSur> nearest(VEXCreateDistanceMin(factory, _configuration, ends[0], surface));
  const double fromStart = nearest->GetDistance();
  // The same search serves the other end; it has to run again before its distance holds for the
  // new point.
  nearest->SetPoint(ends[1]);
  nearest->Run();
  // With 0.3 at the start and 0.1 at the end the end is taken; it also wins when both are equally
  // far.
  VEXPointOnEdgeCurve* end = nearest->GetDistance() > fromStart ? ends[0] : ends[1];
  _found.tangent = _edge->GetTangent(end->GetParam());
  _found.point = curve->EvalPoint(end->GetParam());

  VEXSurLimits limits;
  surface->GetLimits(limits);
  const std::unique_ptr<VEXConnectCheckerInterfaceOfCurveSurface> checker(
      VEXCreateConnectChecker(factory, _configuration, curve, ends, end, surface, &limits));
  checker->SetTypeOfEvaluation(_evaluation);
  checker->Run();
  if (!checker->IsRunOK())
    return false;
  // The curvature arrives raw and is cleaned below, while the convexity is kept as given.
  checker->GetCurvatureAndConvexity(_found.curvature, _found.convexity);
  _found.distance = VEXKyCleanValue(checker->GetDistance(), factory->GetResolution());
  _found.angle = VEXKyCleanValue(checker->GetAngle() * VEXRadianToDegree, VEXKyLeastAngle);
  _found.curvature = VEXKyCleanValue(_found.curvature, VEXKyLeastCurvature);
  return true;
}
