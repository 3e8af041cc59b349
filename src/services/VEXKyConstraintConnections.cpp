// Whether elements are connected smoothly, and lengths along them.

#include <memory>

#include "VEXGmoUtilitiesBody.h"
#include "VEXHybAssemble.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXXHContext.h"

// Joins bodies and tells from the join whether two pieces meet smoothly, and converts between
// parameters, ratios and lengths. The curve and edge forms of IsConnectionG1 wrap their input in
// temporary bodies and go on to the body form, which has AssembleBodies join them and then tests
// the resulting wire. Much of the geometry work runs inside VEXXHContext::Run, whose false answer
// becomes E_FAIL or leaves a preset value in place, so callers should set their outputs
// beforehand.
HRESULT AssembleBodies(VEXListPtrVEXBody& bodies, VEXBody*& result, VEXGeoFactory* factory) {
  if (!factory)
    return E_FAIL;
  const VEXKyTopologicalContext context;
  const bool done = VEXXHContext::Run([&] {
    const std::unique_ptr<VEXHybAssemble> assembly(VEXCreateTopAssemble(factory, context, bodies));
    assembly->SetSuppressMode(1);
    assembly->SetSimplifyMode(1);
    assembly->Run();
    result = assembly->GetResult();
  });
  return done ? S_OK : E_FAIL;
}

unsigned char IsConnectionG1(VEXBody* first, VEXBody* second, VEXGeoFactory* factory) {
  if (!first || !second || !factory)
    return 0;
  VEXListPtrVEXBody bodies;
  bodies.Append(second);
  bodies.Append(first);
  VEXBody* joined = nullptr;
  AssembleBodies(bodies, joined, factory);
  const VEXTemporary<VEXBody> temporary(joined);
  // Starts below zero so that a test that does not finish counts as not smooth, just as an answer
  // of 0 does.
  int smooth = -1;
  VEXXHContext::Run(
      [&] { smooth = VEXGmoUtilitiesBody::IsAContinuousWire(VEXGeoFactory_var(factory), VEXBody_var(joined)); });
  return smooth > 0;
}

unsigned char IsConnectionG1(VEXCurve* first, VEXCurve* second) {
  // An empty factory stands for a missing curve as well as for no current factory, so the one test
  // below covers both.
  const auto factory = first && second ? GetCurrentGeoFactory() : VEXGeoFactory_var();
  if (!factory)
    return 0;
  VEXEdge* edge = nullptr;
  const VEXTemporary<VEXBody> one(CreateEdgeFromCurve(factory, first, edge)),
      other(CreateEdgeFromCurve(factory, second, edge));
  return IsConnectionG1(one, other, factory);
}

namespace {

/// A body that holds one edge of another.
VEXBody* BodyAround(VEXGeoFactory& factory, VEXEdge* edge) {
  VEXBody* body = factory.CreateBody(1, "Unknown", 0, 0);
  VEXDomain* wire = body->CreateDomain(1);
  body->AddDomain(wire, 3);
  wire->AddCell(edge, 1);
  return body;
}

} // namespace

unsigned char IsConnectionG1(VEXEdge* first, VEXEdge* second) {
  const auto factory = first && second ? GetCurrentGeoFactory() : VEXGeoFactory_var();
  if (!factory)
    return 0;
  const VEXTemporary<VEXBody> one(BodyAround(*factory, first)), other(BodyAround(*factory, second));
  return IsConnectionG1(one, other, factory);
}

HRESULT ComputeLength(VEXCurve*& curve, VEXCrvParam& start, VEXCrvParam& end, double& length) {
  const bool done = curve && VEXXHContext::Run([&] {
                      // The absolute value makes the sign of the measured length irrelevant: -12.5
                      // is returned as 12.5.
                      length = std::abs(VEXMassProperties1D(curve, nullptr).GetLengthFromParams(start, end));
                    });
  return done ? S_OK : E_FAIL;
}

HRESULT CorrectionInParam(VEXCurve* curve, double length, VEXCrvParam& start, VEXCrvParam& result) {
  const bool done = curve && VEXXHContext::Run([&] {
                      result = VEXMassProperties1D(curve, nullptr).GetParamFromLength(start, length);
                    });
  return done ? S_OK : E_FAIL;
}

void ConvertEdgeRatioIntoMM(VEXEdge* edge, VEXFace* face, double ratio, double& length) {
  constexpr double reach = 0.75; // of the face across the edge
  const auto factory = GetCurrentGeoFactory();
  const VEXTemporary<VEXPLine> line(factory ? CreatePLineOnBasicSurface(factory, edge, face) : nullptr);
  // Without a factory or a line, length keeps the caller's value.
  if (!line)
    return;
  const VEXSurface* surface = line->GetSurface();
  VEXSurLimits limits;
  surface->GetLimits(limits);
  if (face && !surface->GetKnotVectorU()) // it may go on far beyond
    face->GetLimits(limits);
  VEXSurParam from, to;
  from.SetParam(0, 0, limits);
  // The step goes across the edge, so a line along V is measured in U and any other in V.
  const bool isAlongV = line->GetIsoType() == 1;
  to.SetParam(isAlongV ? 1 : 0, isAlongV ? 0 : 1, limits);
  // This is the straight distance between two corners of the limits, not the length along the
  // surface: 40 across at a ratio of 0.5 gives 40 * 0.5 * 0.75 = 15.
  length = surface->EvalPoint(from).DistanceTo(surface->EvalPoint(to)) * ratio * reach;
}

unsigned char IsElementValidForConstraint(const VEXCell* cell) {
  VEXListPtrVEXGeometry carried;
  if (!cell || !DecodeGeometryInTopology(const_cast<VEXCell*>(cell), carried))
    return 0;
  VEXGeometry* geometry = carried[1];
  // A curve on a surface is settled here, so one that is not a border is refused without reaching
  // the general test at the end.
  if (auto* border = dynamic_cast<VEXPCurve*>(geometry))
    return IsAKindOfSurfaceBorder(border) && dynamic_cast<VEXNurbsSurface*>(border->GetSurface());
  if (const auto* point = dynamic_cast<VEXPointOnCurve*>(geometry))
    return dynamic_cast<VEXNurbsCurve*>(point->GetCurve()->GetReferenceCurve()) != nullptr;
  return dynamic_cast<VEXNurbsSurface*>(geometry) || dynamic_cast<VEXNurbsCurve*>(geometry);
}
