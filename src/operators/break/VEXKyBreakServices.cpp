#include "VEXKyBreakServices.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <vector>

#include "VEXBreakSurface.h"
#include "VEXCellHistory.h"
#include "VEXDistanceMin.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXKyCloneManager.h"
#include "VEXKyIntersectionOper.h"
#include "VEXKyMaxDistanceComp.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySegmentationOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXProjection.h"
#include "VEXTemporary.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

// What bodies are

int VEXKyBreakServices::GetDimension(const VEXBody* body) { return body ? body->GetDimension() : -1; }

unsigned char VEXKyBreakServices::IsAValidBody(const VEXBody* body) {
  if (!body || body->GetNumberOfDomains() != 1 || body->GetDimension() < 1)
    return 0;
  const int dimension = body->GetDimension();
  VEXListPtrVEXCell borders;
  body->GetAllCells(borders, dimension - 1);
  return dimension == 2 ? borders.Size() >= 4 : borders.Size() == 2 * dimension;
}

int VEXKyBreakServices::DefineIntersectionObject(VEXGeoFactory* factory, VEXTopData* data, unsigned char mode,
                                                 const VEXMathDirection* direction, const VEXBody* first,
                                                 const VEXBody* second, VEXBody*& onFirst, VEXBody*& onSecond) {
  onFirst = onSecond = nullptr;
  const int dimensions[] = {GetDimension(first), GetDimension(second)}, apart = std::abs(dimensions[0] - dimensions[1]);
  if (std::min(dimensions[0], dimensions[1]) < 0 ||
      !(apart == 1 || (apart == 0 && (dimensions[0] == 1 || dimensions[0] == 2))))
    return 0;
  VEXKyIntersectionOper* made = nullptr;
  VEXCreateTopKyIntersectionOp(factory, data, first, second, mode, direction, made);
  if (made && made->Run() == 1)
    made->GetResultOnSecondBody(onSecond);
  Remove(made);
  return onSecond != nullptr;
}

// Cuts

unsigned char VEXKyBreakServices::IsSurfaceBreakable(VEXGeoFactory*, const VEXListPtrVEXCell& edges,
                                                     VEXListPtrVEXPCurve& curves, VEXRawCollint& places,
                                                     VEXListPtrVEXCell& cuttingEdges, const VEXSurface* surface) {
  curves.RemoveAll();
  if (edges.Size() < 4)
    return 1;
  for (int i = 1; i <= edges.Size(); ++i) {
    auto* edge = dynamic_cast<VEXEdge*>(edges[i]);
    int count = 0;
    const std::unique_ptr<VEXCurve*[]> leaves(edge ? GetCurves(edge, count) : nullptr);
    for (int k = 0; k < count; ++k)
      if (auto* curve = dynamic_cast<VEXPCurve*>(leaves[k]); curve && (!surface || curve->GetSurface() == surface)) {
        if (!IsAKindOfSurfaceBorder(curve)) {
          curves.Append(curve);
          places.Append(i);
          cuttingEdges.Append(edge);
        }
        break;
      }
  }
  return 1;
}

void VEXKyBreakServices::GetConnectedEdges(VEXEdge_var start, const VEXBody* body,
                                           const VEXListPtrVEXCell& cuttingEdges, VEXListPtrVEXPCurve& curves,
                                           VEXListPtrVEXPCurve& chainCurves, VEXListPtrVEXCell*& chainEdges,
                                           int numberOfEdges, unsigned char& cutsOneByOne) {
  constexpr double halfADegree = 0.008726646259971648;
  VEXListPtrVEXCell visited;
  visited.Append(start);
  bool isTangent = true;
  for (VEXVertex* end : {start->GetEndVertex(), start->GetStartVertex()}) // the first edge may lie in the middle
    for (VEXEdge *edge = start, *next = nullptr; edge && end; edge = next) {
      VEXListPtrVEXCell users;
      end->GetUsers(body, users);
      const auto found = std::find_if(users.begin(), users.end(), [&](VEXCell* user) {
        return cuttingEdges.Locate(user) && !visited.Locate(user);
      });
      next = found == users.end() ? nullptr : static_cast<VEXEdge*>(*found);
      if (!next)
        break;
      visited.Append(next);
      isTangent &= edge->GetContinuity(next, end, halfADegree) == 2;
      end = next->GetStartVertex() == end ? next->GetEndVertex() : next->GetStartVertex();
    }
  if (!isTangent && numberOfEdges == 4) {
    cutsOneByOne = 1;
    return;
  }
  for (VEXCell* edge : visited) {
    const int place = cuttingEdges.Locate(edge);
    if (isTangent && curves[place])
      chainCurves.Append(curves[place]);
    curves[place] = nullptr;
  }
  if (isTangent && chainEdges)
    chainEdges->Append(visited);
}

/// As far from the middle of the edge as the face reaches on straight lines of its parameters.
HRESULT VEXKyBreakServices::GetPointOnFace(VEXGeoFactory*, VEXTopData*, VEXCell* cell, const VEXBody* body,
                                           VEXMathPoint& point) {
  const auto* edge = dynamic_cast<VEXEdge*>(cell);
  VEXListPtrVEXCell faces;
  if (edge && body)
    edge->GetUsers(body, faces);
  auto* face = dynamic_cast<VEXFace*>(faces[1]);
  VEXCrvParam start, end, middle;
  const VEXPCurve* curve = face ? edge->GetPCurve(face, 0, &start, &end) : nullptr;
  if (!curve)
    return E_FAIL;
  middle.SetParam(0.5, start, end);
  bool isFound = false;
  VEXXHContext::Run([&] {
    VEXSurParam place;
    VEXMathVector2D way;
    curve->EvalParam(middle, place, &way);
    VEXSurLimits box;
    face->GetLimits(box);
    double low[2], high[2];
    box.GetExtremities(low[0], low[1], high[0], high[1]);
    const double size[] = {high[0] - low[0], high[1] - low[1]};
    const double along[] = {way.x / size[0], way.y / size[1]}, length = std::hypot(along[0], along[1]);
    for (const double step : {0.3, 0.1, 0.03, 0.01, 0.003})
      for (const int side : {1, -1}) {
        const VEXSurParam inside = place + VEXMathVector2D(-side * step * along[1] / length * size[0],
                                                           side * step * along[0] / length * size[1]);
        if (isFound || VEXTopologicalOperator::CalculatePosition(inside, face) != -1)
          continue;
        point = face->GetSurface()->EvalPoint(inside);
        isFound = true;
      }
  });
  return isFound ? S_OK : E_FAIL;
}

HRESULT VEXKyBreakServices::ComputeEdgeDeviation(VEXGeoFactory* factory, const VEXListPtrVEXCell& edges,
                                                 const VEXRawCollint& places, int place,
                                                 const VEXMathPoint& pointOfNewEdge, VEXEdge* newEdge,
                                                 double& deviation, VEXMathPoint& deviationPoint,
                                                 const VEXRawCollPV& chains) {
  if (!factory || !places.Locate(place))
    return E_FAIL;
  VEXListPtrVEXGeometry initial;
  for (const void* held : chains)
    if (const auto* chain = static_cast<const VEXListPtrVEXCell*>(held);
        initial.Size() == 0 && chain->Locate(edges[place]))
      for (const VEXCell* edge : *chain)
        initial.Append(edge->GetGeometry());
  VEXBody* alone = nullptr;
  CreateBodyFromCell(factory, newEdge, 1, alone);
  const VEXTemporary<VEXBody> body(alone, 1);
  if (!body || initial.Size() == 0)
    return E_FAIL;
  VEXKyMaxDistanceComp distance(nullptr, body);
  distance.SetInitialSurface(initial);
  distance.Run(VEXKyFinestQuality);
  if (!distance.HasMeasured())
    return E_FAIL;
  const double least = factory->GetToleranceObject().GetLengthTolerance();
  if (distance.GetMaxDistance() > deviation || least > deviation) {
    deviation = distance.GetMaxDistance();
    deviationPoint = least > deviation ? pointOfNewEdge : distance.GetMaxDistancePoint();
  }
  return S_OK;
}

// A face on a surface of its own

namespace {

double DistanceTo(const VEXEdge* edge, const VEXMathPoint& point) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  VEXDistanceMinPtCrv foot(nullptr, nullptr, point, edge->GetCurve());
  foot.SetLimits(VEXCrvLimits(std::min(start, end), std::max(start, end)));
  return foot.GetDistance();
}

VEXListPtrVEXCell GetCells(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, dimension);
  return cells;
}

VEXBody* CopyBody(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body) {
  VEXKyCloneManager copies(factory, data, 1);
  copies.Add(body);
  copies.Run();
  return dynamic_cast<VEXBody*>(copies.ReadImage(body));
}

} // namespace

/// Cuts the surface of a face along the edges that do not lie on its borders, one cut after the other.
class VEXKyBreakServices::FaceCut {
public:
  FaceCut(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body, VEXFace* face)
      : _factory(factory), _data(data), _body(body), _face(face), _edges(GetCells(body, 1)), _kept(nullptr) {
    IsSurfaceBreakable(factory, _edges, _curves, _places, _cuttingEdges, face->GetSurface());
  }

  VEXBody* Run(int orderU, int orderV, bool keepsOrders);
  void Report(const VEXBody* made, bool measures, double& deviation, VEXMathPoint& deviationPoint) const;

private:
  using Surface = VEXTemporary<VEXSurface>;
  using Curve = VEXTemporary<VEXPCurve>;
  VEXSurface* GetSurface() const { return _kept ? static_cast<VEXSurface*>(_kept) : _face->GetSurface(); }
  Curve PutOnSurface(VEXPCurve*, VEXEdge*) const;
  bool HasParametersOf(const VEXPCurve*, const VEXCrvLimits&) const;
  VEXSurface* Part(VEXListPtrVEXPCurve& cut, int extraDegree, VEXCell* edge) const;
  bool HasFourBorders(VEXSurface*) const;
  bool IsWholeOn(const VEXBody* made) const;

  VEXGeoFactory* _factory;
  VEXTopData* _data;
  const VEXBody* _body;
  VEXFace* _face;
  VEXListPtrVEXCell _edges, _cuttingEdges;
  VEXListPtrVEXPCurve _curves;
  VEXRawCollint _places;
  VEXVar<VEXSurface> _kept; // what is left of the surface
  std::vector<std::unique_ptr<VEXListPtrVEXCell>> _chains;
};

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

// Relimiting

HRESULT VEXKyBreakServices::ConvertToNurbsBody(VEXGeoFactory*& factory, VEXTopData*& data, VEXBody*& body,
                                               VEXBody*& converted) {
  converted = nullptr;
  if (!factory || !body || GetCells(body, 2).Size() != 1 || dynamic_cast<VEXNurbsSurface*>(GetSurfaceFromBody(body)))
    return E_FAIL;
  int report = 0;
  VEXKySegmentationOper conversion(factory, body, nullptr, report, data);
  conversion.Run();
  converted = conversion.GetResult();
  return converted ? S_OK : E_FAIL;
}

/// On the part of its curve that it covers.
VEXBody* VEXKyBreakServices::BreakEdge(VEXGeoFactory* factory, VEXTopData* data, VEXEdge* edge) {
  VEXCurve* curve = GetFirstCurve(edge);
  VEXCrvParam start, end;
  if (!dynamic_cast<VEXNurbsCurve*>(curve) || !GetLimitsOfEdge(edge, curve, start, end))
    return nullptr;
  const VEXCrvLimits part(std::min(start, end), std::max(start, end));
  VEXBody* made = nullptr;
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXCurve> own(
        IsABasicEdge(edge)
            ? nullptr
            : VEXFrFNurbsMultiForm(data->GetSoftwareConfiguration(), curve, &part).ConvertToNurbsCurve(factory));
    VEXEdge* newEdge = nullptr;
    made = CreateEdgeFromCurve(factory, own ? static_cast<VEXCurve*>(own) : curve, newEdge, nullptr, data);
    if (!made || !data->GetJournal())
      return;
    VEXCellHistory history;
    history.Note(VEXHDKJournal::Modification, edge, newEdge);
    history.NoteBorders({newEdge});
    history.Write(data->GetJournal());
  });
  return made;
}

int VEXKyBreakServices::BreakBody(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body, int orderU, int orderV,
                                  VEXBody*& made, unsigned char computeDeviation, double& deviation,
                                  VEXMathPoint& deviationPoint, unsigned char keepOwnOrders) {
  made = nullptr;
  deviation = 0;
  if (!factory || !data || !body)
    return 0;
  const VEXListPtrVEXCell faces = GetCells(body, 2), edges = GetCells(body, 1);
  if (faces.Size() == 0 && edges.Size() == 1)
    made = BreakEdge(factory, data, static_cast<VEXEdge*>(edges[1]));
  if (faces.Size() != 1)
    return made != nullptr;
  VEXXHContext::Run([&] {
    auto *given = const_cast<VEXBody*>(body), *converted = given;
    if (!dynamic_cast<VEXNurbsSurface*>(static_cast<VEXFace*>(faces[1])->GetSurface()) &&
        ConvertToNurbsBody(factory, data, given, converted) != S_OK)
      return;
    const VEXTemporary<VEXBody> temporary(converted == given ? nullptr : converted, 1, data->GetJournal());
    FaceCut cut(factory, data, converted, static_cast<VEXFace*>(GetCells(converted, 2)[1]));
    made = cut.Run(orderU, orderV, keepOwnOrders != 0);
    if (made)
      cut.Report(made, computeDeviation != 0, deviation, deviationPoint);
  });
  return made != nullptr;
}

int VEXKyBreakServices::RelimitBodiesGeometry(VEXGeoFactory* factory, VEXTopData* data, const VEXListPtrVEXBody& bodies,
                                              int orderU, int orderV, VEXListPtrVEXBody& made,
                                              unsigned char computeDeviation, double& deviation,
                                              VEXMathPoint& deviationPoint, unsigned char keepOwnOrders,
                                              VEXListPtrVEXPieceToKeep** pieces) {
  VEXListPtrVEXPieceToKeep* kept = pieces ? *pieces : nullptr;
  int answer = 0, place = 1; // of the record that goes with the body
  for (const VEXBody* body : bodies) {
    VEXBody* relimited = nullptr;
    if (IsAValidBody(body))
      answer = BreakBody(factory, data, body, orderU, orderV, relimited, computeDeviation, deviation, deviationPoint,
                         keepOwnOrders);
    if (relimited) {
      made.Append(relimited);
      ++place;
    } else if (kept && place <= kept->Size()) {
      delete (*kept)[place];
      kept->RemovePosition(place);
    }
  }
  return answer;
}
