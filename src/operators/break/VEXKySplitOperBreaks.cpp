/*
 * Decides how one body can be parted by another, then parts it. GetBreakType looks at the first
 * domain of both bodies and picks a way; SplitBodyByBody takes that answer back as its break type
 * and leads to PartSurface, PartCurve or SplitTopology. The geometric ways repeat just a few of
 * the tests, so the type has to come from GetBreakType for the same two bodies. Each way hands
 * over a list of two sides, or an empty list that becomes a null result.
 */
#include "VEXBreakCurve.h"
#include "VEXBreakSurface.h"
#include "VEXKySplitOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopSplitShell.h"
#include "VEXTopSplitWire.h"
#include "VEXXHContext.h"

#include <memory>

// What can be parted how

namespace {

using Body = VEXTemporary<VEXBody>;
// These values go out through GetBreakType and come back through SplitBodyByBody, so they must
// stay as the header documents them.
constexpr unsigned nothing = 0, bySurface = 1, byIsoparametricLine = 2, byTopology = 4;

VEXKyBreakTypeError WhyNotBasic(VEXKyBasicElementType type) {
  switch (static_cast<int>(type)) {
  case 6:
    return VEXKyFaceNotBasic;
  case VEXKyOnPlane:
    return VEXKyFaceOnPlane;
  case VEXKyMoreThanFourBorders:
    return VEXKyFaceWithManyBorders;
  case VEXKyBorderNotIsoparametric:
    return VEXKyFaceBorderNotIsoparametric;
  case VEXKyBorderInsideSurface:
    return VEXKyFaceBorderInsideSurface;
  // A type without a reason of its own still leads to a split of the topology, but reports no
  // error.
  default:
    return VEXKyNoBreakTypeError;
  }
}

template <class Cell> Cell* GetOnlyCell(const VEXDomain* domain) {
  return domain->GetNumberOfCells() == 1 ? dynamic_cast<Cell*>(domain->GetCell(1)) : nullptr;
}

unsigned GetTypeOfSurfaceCut(const VEXDomain* shell, const VEXDomain* wire, VEXKyBreakTypeError& error) {
  error = VEXKyNoBreakTypeError;
  auto* face = GetOnlyCell<VEXFace>(shell);
  auto* edge = GetOnlyCell<VEXEdge>(wire);
  if (!face || !edge) {
    error = face ? VEXKySeveralCuttingEdges : VEXKySeveralCellsToBreak;
    return byTopology;
  }
  VEXKyBasicElementType type = VEXKyNoBasicElement;
  if (!IsABasicFace(face, &type)) {
    error = WhyNotBasic(type);
    return byTopology;
  }
  VEXSurface* surface = face->GetSurface();
  if (!dynamic_cast<VEXNurbsSurface*>(surface)) {
    error = VEXKyNoNurbsToBreak;
    return byTopology;
  }
  VEXCurve* curve = GetFirstCurve(edge);
  VEXCrvParam start, end;
  auto* cut = dynamic_cast<VEXPCurve*>(curve);
  // The cut must be a curve on the very surface to be parted, or on one that coincides with it.
  // Otherwise the topology is split, and the error stays at VEXKyNoBreakTypeError.
  if (!cut || !GetLimitsOfEdge(edge, curve, start, end) || !AreConfusedSurfaces(surface, cut->GetSurface()))
    return byTopology;
  if (!IsACrossPCurve(cut)) {
    error = VEXKyCutDoesNotCross;
    return byTopology;
  }
  // A cut along the border leaves no second side, so not even the topology is offered for
  // splitting here.
  if (IsAKindOfSurfaceBorder(cut)) {
    error = VEXKyCutDoesNotCross;
    return nothing;
  }
  return IsAKindOfIsopar(cut) ? byIsoparametricLine : bySurface;
}

unsigned GetTypeOfCurveCut(const VEXDomain* wire, double near, VEXKyBreakTypeError& error) {
  error = VEXKyNoBreakTypeError;
  auto* edge = GetOnlyCell<VEXEdge>(wire);
  if (!edge) {
    error = VEXKySeveralCellsToBreak;
    return byTopology;
  }
  VEXCurve* curve = GetFirstCurve(edge);
  VEXCrvParam start, end;
  if (!curve || !GetLimitsOfEdge(edge, curve, start, end)) {
    error = VEXKyEdgeIsNotWholeCurve;
    return byTopology;
  }
  if (!dynamic_cast<VEXNurbsCurve*>(curve) && !dynamic_cast<VEXPNurbs*>(curve)) {
    error = VEXKyNoNurbsToBreak;
    return byTopology;
  }
  VEXCrvLimits whole;
  curve->GetLimits(whole);
  // An edge may run against its curve, so its ends are sorted before they are compared with the
  // curve's low and high ends.
  const auto [low, high] = std::minmax(start, end);
  // Positions in space are compared, not parameters. On a straight curve from 0 to 10, an edge
  // from 2 to 10 fails at its low end and falls back to the topology.
  if (curve->EvalPoint(low).DistanceTo(curve->EvalPoint(whole.GetLow())) <= near &&
      curve->EvalPoint(high).DistanceTo(curve->EvalPoint(whole.GetHigh())) <= near)
    return byIsoparametricLine;
  error = VEXKyEdgeIsNotWholeCurve;
  return byTopology;
}

} // namespace

unsigned int VEXKySplitOper::GetBreakType(VEXBody* body, VEXBody* cutting, VEXKyBreakTypeError& error) {
  // Only the first domains decide. When either is missing, or the dimensions fit neither case
  // below, the error keeps the value that the caller gave it.
  const VEXDomain *broken = body ? body->GetDomain(1) : nullptr, *cut = cutting ? cutting->GetDomain(1) : nullptr;
  if (!broken || !cut)
    return nothing;
  if (broken->GetDimension() == 2 && cut->GetDimension() == 1)
    return GetTypeOfSurfaceCut(broken, cut, error);
  if (broken->GetDimension() == 1 && cut->GetDimension() == 0)
    return GetTypeOfCurveCut(broken, _factory ? _factory->GetResolution() : 0.001, error);
  return nothing;
}

// Parting

namespace {

using Sides = std::vector<VEXBody*>;

Sides PartSurface(VEXGeoFactory* factory, const VEXBody* cutting, bool usesOrder, int order, bool relaxes) {
  auto* edge = GetOnlyCell<VEXEdge>(cutting->GetDomain(1));
  auto* cut = dynamic_cast<VEXPCurve*>(edge ? GetFirstCurve(edge) : nullptr);
  if (!cut)
    return {};
  VEXListPtrVEXPCurve cuts;
  cuts.Append(cut);
  const std::unique_ptr<VEXBreakSurface> parting(CreateBreakSurface(factory, cuts, 1));
  // The order is one more than the degree, so order 6 on a cut of degree 3 asks for 6 - 3 - 1 = 2
  // extra degrees. An order too low for the cut gives a negative number and is ignored, as is an
  // order below 1.
  if (usesOrder && order >= 1)
    if (const int more = order - GetDegreeAlongPCurve(cut) - 1; more >= 0)
      parting->SetExtraDegree(&more);
  parting->SetTangencyRelaxation(relaxes, relaxes);
  parting->Run();
  Sides sides;
  for (const int side : {1, 2}) {
    const VEXTemporary<VEXSurface> surface(parting->GetSurface(side)); // it stays with its face
    VEXFace* face = nullptr;
    // A side without a surface is kept as null, so the list still has two entries and the other
    // side keeps its index.
    sides.push_back(surface ? CreateFaceFromSurface(factory, surface, face) : nullptr);
  }
  return sides;
}

Sides PartCurve(VEXGeoFactory* factory, const VEXBody* wire, const VEXBody* cutting) {
  auto* edge = GetOnlyCell<VEXEdge>(wire->GetDomain(1));
  const auto* vertex = dynamic_cast<VEXVertex*>(cutting->GetDomain(1)->GetCell(1));
  VEXCurve* curve = edge ? GetFirstCurve(edge) : nullptr;
  if (!curve || !vertex)
    return {};
  // The vertex need not lie exactly on the curve: its projection is where the curve is parted.
  const VEXTemporary<VEXPointOnCurve> place(CreateProjectionOnCrv(curve, vertex->GetMathPoint()));
  if (!place)
    return {};
  const std::unique_ptr<VEXBreakCurve> parting(VEXPGMCreateBreakCurve(factory, curve, place));
  // Both curves are taken into temporaries before the number of results is tested, so a lone one
  // is removed on the early return.
  const VEXTemporary<VEXCurve> curves[] = {VEXTemporary<VEXCurve>(parting->GetCurve(1)),
                                           VEXTemporary<VEXCurve>(parting->GetCurve(2))};
  if (parting->GetNumberOfResults() != 2)
    return {};
  Sides sides;
  for (const VEXTemporary<VEXCurve>& side : curves) {
    VEXEdge* made = nullptr;
    sides.push_back(CreateEdgeFromCurve(factory, side, made));
  }
  return sides;
}

template <class Operator> VEXBody* RunSide(Operator* made) {
  const std::unique_ptr<Operator> split(made);
  split->Run();
  return split->GetResult();
}

/// Each side must be one piece.
Sides SplitTopology(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXBody* cutting, int extrapolates,
                    int& diagnostic) {
  Sides sides;
  const auto removeAll = [&] {
    // Each temporary ends at once and removes its side, with the journal if there is one.
    for (VEXBody* side : sides)
      const Body gone(side, 1, data ? data->GetJournal() : nullptr);
    sides.clear();
  };
  const int dimension = cutting->GetDomain(1)->GetDimension();
  if (dimension > 1) {
    diagnostic = 9;
    return {};
  }
  const bool isDone = VEXXHContext::Run(
      [&] {
        // A side enters the list as soon as it is made. If the second run fails, the first side is
        // therefore there for removeAll to find.
        for (const int side : {1, 4})
          sides.push_back(dimension == 1
                              ? RunSide(VEXCreateTopSplitShell(factory, data, body, cutting, side, extrapolates))
                              : RunSide(VEXCreateTopSplitWire(factory, data, body, cutting, side)));
      },
      [&](const VEXError& error) {
        // Two errors of the shell split get a diagnostic of their own, 6051 giving 108 and 6605
        // giving 109. Others leave it at 1, and the empty list alone tells of the failure.
        if (dimension == 1 && (error.GetNumber() == 6051 || error.GetNumber() == 6605))
          diagnostic = error.GetNumber() == 6051 ? 108 : 109;
      });
  if (!isDone) {
    removeAll();
    return {};
  }
  // Both sides are looked at, so if both are bad the reason of the second goes out.
  for (const VEXBody* side : sides)
    if (!side || side->GetNumberOfDomains() != 1)
      diagnostic = side ? 8 : 9;
  // One bad side spoils the split: the good one is removed too, and the caller gets no half
  // result.
  if (diagnostic != 1)
    removeAll();
  return sides;
}

} // namespace

VEXBody** VEXKySplitOper::SplitBodyByBody(VEXBody* body, VEXBody* cutting, unsigned int breakType, int order,
                                          VEXMathPoint*, int& count, int& diagnostic, VEXMathVector& way) {
  count = 0;
  diagnostic = 1;
  if (!_factory || !body || !body->GetDomain(1) || !cutting || !cutting->GetDomain(1))
    return nullptr;
  Sides sides;
  if (breakType == byTopology)
    sides = SplitTopology(_factory, _data, body, cutting, _extrapolates, diagnostic);
  else if (breakType == bySurface || breakType == byIsoparametricLine)
    VEXXHContext::Run([&] {
      const int dimension = cutting->GetDomain(1)->GetDimension();
      // The dimension of the cutting body tells the two geometric ways apart, since
      // byIsoparametricLine stands both for a line on a surface and for a point on a curve. The
      // order counts only for bySurface.
      if (dimension == 1)
        sides = PartSurface(_factory, cutting, breakType == bySurface, order, _relaxesTangency);
      else if (dimension == 0)
        sides = PartCurve(_factory, body, cutting);
    });
  if (sides.empty())
    return nullptr;
  count = static_cast<int>(sides.size());
  // The list has two entries here, but one may be null after a geometric parting. Then the way
  // stays as the caller passed it, while the count is still 2.
  if (sides[0] && sides[1]) {
    VEXMathPoint centres[2];
    for (const int i : {0, 1})
      EstimateBodyGravity(_factory, sides[static_cast<std::size_t>(i)], centres[i]);
    way = centres[1] - centres[0];
  }
  auto** result = new VEXBody*[sides.size()];
  std::copy(sides.begin(), sides.end(), result);
  return result;
}
