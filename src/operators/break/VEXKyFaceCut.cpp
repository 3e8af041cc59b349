#include "VEXKyFaceCut.h"

#include <algorithm>

#include "VEXBreakSurface.h"
#include "VEXCellHistory.h"
#include "VEXDistanceMin.h"
#include "VEXKyBodyTools.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyTopologyServices.h"
#include "VEXProjection.h"
#include "VEXXHContext.h"

namespace {

double DistanceTo(const VEXEdge* edge, const VEXMathPoint& point) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  VEXDistanceMinPtCrv foot(nullptr, nullptr, point, edge->GetCurve());
  foot.SetLimits(VEXCrvLimits(std::min(start, end), std::max(start, end)));
  return foot.GetDistance();
}

} // namespace

VEXKyBreakServices::FaceCut::FaceCut(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body, VEXFace* face)
    : _factory(factory), _data(data), _body(body), _face(face), _edges(GetCells(body, 1)), _kept(nullptr) {
  IsSurfaceBreakable(factory, _edges, _curves, _places, _cuttingEdges, face->GetSurface());
}

/// What is exact stays so where the surface was parted along its own lines.
bool VEXKyBreakServices::FaceCut::HasParametersOf(const VEXPCurve* curve, const VEXCrvLimits& limits) const {
  const VEXSurface* surface = GetSurface();
  if (curve->GetSurface() == surface)
    return true;
  for (const double ratio : {0.0, 0.3, 0.5, 0.8, 1.0}) {
    VEXCrvParam at;
    VEXSurParam place;
    at.SetParam(ratio, limits);
    curve->EvalParam(at, place);
    bool isSame = false;
    VEXXHContext::Run([&] { isSame = surface->EvalPoint(place).DistanceTo(curve->EvalPoint(at)) < 1e-7; });
    if (!isSame)
      return false;
  }
  return true;
}

VEXKyBreakServices::FaceCut::Curve VEXKyBreakServices::FaceCut::PutOnSurface(VEXPCurve* curve, VEXEdge* edge) const {
  VEXCurve* member = curve;
  VEXCrvParam start, end;
  if (!GetLimitsOfEdge(edge, member, start, end))
    return Curve();
  const VEXCrvLimits limits(std::min(start, end), std::max(start, end));
  VEXSurface* surface = GetSurface();
  if (HasParametersOf(curve, limits)) {
    if (dynamic_cast<VEXPLine*>(curve)) {
      VEXSurParam from, to;
      curve->EvalParam(limits.GetLow(), from);
      curve->EvalParam(limits.GetHigh(), to);
      return Curve(_factory->CreatePLine(surface, from, to));
    }
    if (const auto* spline = dynamic_cast<VEXPNurbs*>(curve)) {
      Curve copy(_factory->CreatePNurbs(spline));
      copy->SetSurface(surface);
      copy->SetLimits(limits);
      return copy;
    }
  }
  VEXSurLimits box;
  surface->GetLimits(box);
  const std::unique_ptr<VEXProjection> projection(
      VEXCreateProjection(_factory, _data->GetSoftwareConfiguration(), curve, limits, surface, box, nullptr, 0));
  return Curve(projection->GetNumberOfSolutions() > 0 ? projection->GetCurve(1) : nullptr);
}

/// The side that the face lies on; null when there is none.
VEXSurface* VEXKyBreakServices::FaceCut::Part(VEXListPtrVEXPCurve& cut, int extraDegree, VEXCell* edge) const {
  const std::unique_ptr<VEXBreakSurface> parting(CreateBreakSurface(_factory, cut, 1));
  parting->SetExtraDegree(&extraDegree);
  parting->SetMode(1);
  parting->SetDefaults();
  parting->Run();
  Surface sides[] = {Surface(parting->GetSurface(1), 1), Surface(parting->GetSurface(2), 1)};
  VEXMathPoint inside;
  if (GetPointOnFace(_factory, _data, edge, _body, inside) != S_OK)
    _face->GetCentre(inside);
  double distances[] = {VEXMathInfinite, VEXMathInfinite};
  for (const int i : {0, 1})
    if (sides[i])
      distances[i] = std::unique_ptr<VEXDistanceMinPtSur>(
                         VEXCreateDistanceMin(_factory, _data->GetSoftwareConfiguration(), inside, sides[i], 1, 0))
                         ->GetDistance();
  return distances[0] == distances[1] ? nullptr : sides[distances[1] < distances[0]].Keep();
}

bool VEXKyBreakServices::FaceCut::HasFourBorders(VEXSurface* surface) const {
  VEXFace* face = nullptr;
  const VEXTemporary<VEXBody> body(CreateFaceFromSurface(_factory, surface, face));
  return body && GetCells(body, 1).Size() == 4;
}

/// Each edge of the face lies on a border of the new one.
bool VEXKyBreakServices::FaceCut::IsWholeOn(const VEXBody* made) const {
  const VEXListPtrVEXCell borders = GetCells(made, 1);
  const double near = 10 * _factory->GetResolution();
  for (VEXCell* cell : _edges) {
    const auto* edge = static_cast<const VEXEdge*>(cell);
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    for (const double ratio : {0.02, 0.25, 0.5, 0.75, 0.98}) {
      VEXCrvParam at;
      at.SetParam(ratio, start, end);
      const VEXMathPoint point = edge->GetCurve()->EvalPoint(at);
      if (std::none_of(borders.begin(), borders.end(), [&](const VEXCell* border) {
            return DistanceTo(static_cast<const VEXEdge*>(border), point) <= near;
          }))
        return false;
    }
  }
  return true;
}

VEXBody* VEXKyBreakServices::FaceCut::Run(int orderU, int orderV, bool keepsOrders) {
  VEXListPtrVEXCell deferred;
  unsigned char cutsOneByOne = 0;
  const auto release = [this] { _factory->Remove(_kept, 1); };
  for (int i = 1; i <= _curves.Size(); ++i) {
    if (!_curves[i])
      continue;
    auto* edge = static_cast<VEXEdge*>(_cuttingEdges[i]);
    auto chain = std::make_unique<VEXListPtrVEXCell>();
    VEXListPtrVEXPCurve curves;
    if (!cutsOneByOne) {
      VEXListPtrVEXCell* chainEdges = chain.get();
      GetConnectedEdges(edge, _body, _cuttingEdges, _curves, curves, chainEdges, _edges.Size(), cutsOneByOne);
    }
    if (cutsOneByOne) {
      curves.Append(_curves[i]);
      chain->Append(edge);
    }
    std::vector<Curve> placed;
    VEXListPtrVEXPCurve cut;
    for (int k = 1; k <= curves.Size(); ++k)
      if (Curve curve = PutOnSurface(curves[k], static_cast<VEXEdge*>((*chain)[k])); curve)
        cut.Append(placed.emplace_back(std::move(curve)));
    const bool isComplete = cut.Size() > 0 && cut.Size() == curves.Size();
    if (isComplete && std::all_of(cut.begin(), cut.end(), [](VEXPCurve* one) { return IsAKindOfSurfaceBorder(one); })) {
      _chains.push_back(std::move(chain));
      continue;
    }
    const VEXKnotVector *u = GetSurface()->GetKnotVectorU(), *v = GetSurface()->GetKnotVectorV();
    const int extra =
        keepsOrders || !u || !v ? 0 : std::max(0, std::min(orderU - u->GetDegree(), orderV - v->GetDegree()) - 1);
    VEXSurface* side = nullptr;
    if (!isComplete || !VEXXHContext::Run([&] { side = Part(cut, extra, edge); }) || !side) {
      release();
      return nullptr;
    }
    if (cutsOneByOne && i < _curves.Size() && !deferred.Locate(edge) && !HasFourBorders(side)) { // still closed
      _factory->Remove(side, 1);
      deferred.Append(edge);
      const auto toEnd = [i](auto& list) { std::rotate(list.begin() + i - 1, list.begin() + i, list.end()); };
      toEnd(_curves);
      toEnd(_cuttingEdges);
      toEnd(_places);
      --i;
      continue;
    }
    release();
    _kept = side;
    _chains.push_back(std::move(chain));
  }
  if (!_kept)
    return CopyBody(_factory, _data, _body);
  VEXFace* face = nullptr;
  VEXTemporary<VEXBody> made(CreateFaceFromSurface(_factory, _kept, face, nullptr, 1,
                                                   VEXKyRWQLevelManager::GetKyBreakFeature() ? _data : nullptr),
                             1);
  release(); // it stays with its face
  return made && IsWholeOn(made) ? made.Keep() : nullptr;
}

/// Each old edge became the new one that it lies on.
void VEXKyBreakServices::FaceCut::Report(const VEXBody* made, bool measures, double& deviation,
                                         VEXMathPoint& deviationPoint) const {
  if (!_data->GetJournal() || !_kept)
    return;
  VEXRawCollPV chains;
  for (const auto& chain : _chains)
    chains.Append(chain.get());
  const VEXListPtrVEXCell borders = GetCells(made, 1), faces = GetCells(made, 2);
  VEXCellHistory history;
  history.Note(VEXHDKJournal::Modification, _face, faces[1]);
  for (int i = 1; i <= _edges.Size(); ++i) {
    VEXMathPoint centre, newCentre;
    _edges[i]->GetCentre(centre);
    VEXCell* border = *std::min_element(borders.begin(), borders.end(), [&](VEXCell* a, VEXCell* b) {
      return DistanceTo(static_cast<VEXEdge*>(a), centre) < DistanceTo(static_cast<VEXEdge*>(b), centre);
    });
    history.Note(VEXHDKJournal::Modification, _edges[i], border);
    border->GetCentre(newCentre);
    if (measures)
      ComputeEdgeDeviation(_factory, _edges, _places, i, newCentre, static_cast<VEXEdge*>(border), deviation,
                           deviationPoint, chains);
  }
  history.NoteBorders({faces[1]});
  history.Write(_data->GetJournal());
}
