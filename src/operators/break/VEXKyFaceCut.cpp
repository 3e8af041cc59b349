/*
 * Cuts the surface under a face back to the edges of that face and builds a new face on what is
 * left. Run tries one closed cut around a face with four edges, and otherwise cuts along one chain
 * of edges after another, each time on the surface that the last cut left in _kept. The curves are
 * first put on that current surface, by copy or by projection. MakeFace refuses a result that has
 * lost part of the old edges. Report comes after Run, since it needs the surface in _kept.
 */
#include "VEXKyFaceCut.h"

#include <algorithm>

#include "VEXCellHistory.h"
#include "VEXDistanceMin.h"
#include "VEXKyBodyTools.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathBox.h"
#include "VEXProjection.h"
#include "VEXXHContext.h"

namespace {

double DistanceTo(const VEXEdge* edge, const VEXMathPoint& point) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  VEXDistanceMinPtCrv foot(nullptr, nullptr, point, edge->GetCurve());
  // An edge may run against its curve, say from 5 to 2, but the limits need the lower parameter
  // first.
  foot.SetLimits(VEXCrvLimits(std::min(start, end), std::max(start, end)));
  return foot.GetDistance();
}

bool RunsAlongBorder(const VEXPCurve* curve) {
  VEXCrvLimits all;
  curve->GetLimits(all);
  return RunsAlongSurfaceBorder(curve, all);
}

} // namespace

// Tests the four borders one by one at seven places of the curve. One coordinate is replaced by
// that of the border and the two points are compared in space: for the border u = 0, the place
// (0.2, 0.7) is measured against (0, 0.7). All seven must lie near the same border, so a curve
// that turns a corner from one border to the next does not count.
bool RunsAlongSurfaceBorder(const VEXPCurve* curve, const VEXCrvLimits& part) {
  const VEXSurface* surface = curve->GetSurface();
  const double near = curve->GetHome()->GetResolution();
  VEXSurLimits limits;
  surface->GetLimits(limits);
  double low[2], high[2];
  limits.GetExtremities(low[0], low[1], high[0], high[1]);
  const auto runsAlong = [&](int direction, double border) {
    for (const double ratio : {0.0, 0.1, 0.3, 0.5, 0.7, 0.9, 1.0}) {
      VEXCrvParam at;
      VEXSurParam place;
      at.SetParam(ratio, part);
      curve->EvalParam(at, place);
      const VEXSurParam there =
          surface->CreateParam(direction == 0 ? border : place.GetU(), direction == 1 ? border : place.GetV());
      if (surface->EvalPoint(there).DistanceTo(curve->EvalPoint(at)) > near)
        return false;
    }
    return true;
  };
  return runsAlong(0, low[0]) || runsAlong(0, high[0]) || runsAlong(1, low[1]) || runsAlong(1, high[1]);
}

VEXKyBreakServices::FaceCut::FaceCut(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body, VEXFace* face)
    : _factory(factory), _data(data), _body(body), _face(face), _edges(GetCells(body, 1)), _kept(nullptr) {
  // The lists run side by side: _curves[i] belongs to _cuttingEdges[i], and a null curve marks an
  // entry that CutAlongEdges passes over.
  IsSurfaceBreakable(factory, _edges, _curves, _places, _cuttingEdges, face->GetSurface());
  VEXMathBox box;
  body->GetBoundingBox(box);
  // With a resolution of 0.001, a diagonal of 1000 gives 0.05, while one of 100 would give 0.005
  // and is raised to 0.01.
  _tolerance = std::max(10 * factory->GetResolution(), box.GetDiagonal() / 20000);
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
    // Stays false if the evaluation breaks off, so a place that the current surface can't evaluate
    // counts as a difference.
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
  // Where the parameters still fit, a line is drawn anew between its two end places and a spline
  // is copied, moved to the current surface and limited to the edge. Other kinds of curve go on to
  // the projection, as do those whose parameters no longer fit.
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

/// All of them, or none.
std::vector<VEXKyBreakServices::FaceCut::Curve>
VEXKyBreakServices::FaceCut::PutOnSurface(const VEXListPtrVEXPCurve& curves, const VEXListPtrVEXCell& edges) const {
  // Curve i must belong to edge i. One failure gives up the curves placed so far, and both callers
  // take an empty list as "can't cut".
  std::vector<Curve> placed;
  for (int i = 1; i <= curves.Size(); ++i)
    if (!placed.emplace_back(PutOnSurface(curves[i], static_cast<VEXEdge*>(edges[i]))))
      return {};
  return placed;
}

int VEXKyBreakServices::FaceCut::GetExtraDegree(int orderU, int orderV, bool keepsOrders) const {
  const VEXKnotVector *u = GetSurface()->GetKnotVectorU(), *v = GetSurface()->GetKnotVectorV();
  // An order is the degree plus one, hence the last subtraction. With greatest orders 6 and 6 and
  // degrees 3 and 4, the smaller room is 2, which leaves 1 extra degree; the result has degrees 4
  // and 5 and keeps within both orders. A surface without knot vectors gets none.
  return keepsOrders || !u || !v ? 0 : std::max(0, std::min(orderU - u->GetDegree(), orderV - v->GetDegree()) - 1);
}

VEXBreakSurface* VEXKyBreakServices::FaceCut::PrepareParting(const std::vector<Curve>& curves, int extraDegree) const {
  VEXListPtrVEXPCurve cut;
  for (VEXPCurve* curve : curves)
    cut.Append(curve);
  // The caller owns the parting and has to run it; CutOut still closes it before that.
  VEXBreakSurface* parting = CreateBreakSurface(_factory, cut, 1);
  parting->SetExtraDegree(&extraDegree);
  parting->SetMode(1);
  parting->SetDefaults();
  parting->SetTolerance(_tolerance);
  return parting;
}

/// The side that the face lies on; null when there is none.
VEXSurface* VEXKyBreakServices::FaceCut::Part(const std::vector<Curve>& cut, int extraDegree, VEXCell* edge) const {
  const std::unique_ptr<VEXBreakSurface> parting(PrepareParting(cut, extraDegree));
  parting->Run();
  // Both sides are held as temporaries, so the one that isn't chosen goes when the method ends.
  Surface sides[] = {Surface(parting->GetSurface(1), 1), Surface(parting->GetSurface(2), 1)};
  VEXMathPoint inside;
  // The centre of the face stands in when no point on it is found near the edge.
  if (GetPointOnFace(_factory, _data, edge, _body, inside) != S_OK)
    _face->GetCentre(inside);
  // A missing side stays infinitely far away and so loses to one that exists.
  double distances[] = {VEXMathInfinite, VEXMathInfinite};
  for (const int i : {0, 1})
    if (sides[i])
      distances[i] = std::unique_ptr<VEXDistanceMinPtSur>(
                         VEXCreateDistanceMin(_factory, _data->GetSoftwareConfiguration(), inside, sides[i], 1, 0))
                         ->GetDistance();
  // The comparison serves as the index: distances 0 and 2.5 pick side 0, 2.5 and 0 pick side 1.
  // Equal distances, as when both sides are missing, tell nothing and give null.
  return distances[0] == distances[1] ? nullptr : sides[distances[1] < distances[0]].Keep();
}

/// The part between the four edges of the face.
VEXSurface* VEXKyBreakServices::FaceCut::CutOut(int extraDegree, double& deviation) const {
  // Filled in the order of _edges, because PutOnSurface pairs the two lists by number.
  VEXListPtrVEXPCurve borders;
  for (VEXCell* edge : _edges)
    borders.Append(static_cast<VEXEdge*>(edge)->GetPCurve(_face));
  const std::vector<Curve> around = PutOnSurface(borders, _edges);
  if (around.empty())
    return nullptr;
  const std::unique_ptr<VEXBreakSurface> parting(PrepareParting(around, extraDegree));
  parting->SetClosed(1);
  parting->Run();
  deviation = parting->GetDeviation();
  return Surface(parting->GetSurface(1), 1).Keep();
}

/// Each edge of the face lies on a border of the new one.
bool VEXKyBreakServices::FaceCut::IsWholeOn(const VEXBody* made) const {
  const VEXListPtrVEXCell borders = GetCells(made, 1);
  for (VEXCell* cell : _edges) {
    const auto* edge = static_cast<const VEXEdge*>(cell);
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    // The samples keep off the ends of the edge, and each may find a different border.
    for (const double ratio : {0.02, 0.25, 0.5, 0.75, 0.98}) {
      VEXCrvParam at;
      at.SetParam(ratio, start, end);
      const VEXMathPoint point = edge->GetCurve()->EvalPoint(at);
      if (std::none_of(borders.begin(), borders.end(), [&](const VEXCell* border) {
            return DistanceTo(static_cast<const VEXEdge*>(border), point) <= _tolerance;
          }))
        return false;
    }
  }
  return true;
}

void VEXKyBreakServices::FaceCut::Keep(VEXSurface* surface) {
  // The old surface leaves the factory here, so curves and partings on it must be done with before
  // the call. A null surface makes GetSurface fall back to that of the face.
  _factory->Remove(_kept, 1);
  _kept = surface;
}

bool VEXKyBreakServices::FaceCut::CutAlongEdges(int orderU, int orderV, bool keepsOrders) {
  for (int i = 1; i <= _curves.Size(); ++i) {
    if (!_curves[i])
      continue;
    auto* edge = static_cast<VEXEdge*>(_cuttingEdges[i]);
    VEXListPtrVEXPCurve curves;
    VEXListPtrVEXCell chain, *chainEdges = &chain;
    unsigned char hasCorner = 0; // then there are no curves to cut along
    GetConnectedEdges(edge, _body, _cuttingEdges, _curves, curves, chainEdges, _edges.Size(), hasCorner);
    const std::vector<Curve> cut = PutOnSurface(curves, chain);
    // A corner in the chain also ends here, as it leaves no curves; Run then falls back on the cut
    // around the face.
    if (cut.empty())
      return false;
    // An earlier cut may have made this chain a border already. If that holds for all chains from
    // the start, _kept stays null and Run copies the body.
    if (std::all_of(cut.begin(), cut.end(), [](const Curve& one) { return RunsAlongBorder(one); }))
      continue;
    VEXSurface* side = nullptr;
    VEXXHContext::Run([&] { side = Part(cut, GetExtraDegree(orderU, orderV, keepsOrders), edge); });
    Keep(side);
    if (!side)
      return false;
  }
  return true;
}

/// On what is left of the surface; null when that isn't the face.
VEXBody* VEXKyBreakServices::FaceCut::MakeFace() {
  VEXFace* face = nullptr;
  VEXTemporary<VEXBody> made(CreateFaceFromSurface(_factory, _kept, face, nullptr, 1,
                                                   VEXKyRWQLevelManager::GetKyBreakFeature() ? _data : nullptr),
                             1);
  _factory->Remove(_kept, 1); // it stays with its face
  return made && IsWholeOn(made) ? made.Keep() : nullptr;
}

/// Cut out in one go, a large face may come less exact than by one cut after the other.
VEXBody* VEXKyBreakServices::FaceCut::Run(int orderU, int orderV, bool keepsOrders) {
  Surface around;
  double deviation = 0;
  if (_edges.Size() == 4 && _curves.Size() > 0)
    VEXXHContext::Run([&] { around = Surface(CutOut(GetExtraDegree(orderU, orderV, keepsOrders), deviation), 1); });
  // With a resolution of 0.001, a deviation of 0.02 is too much: the single cuts get their chance,
  // while the first result waits in reserve.
  if (!around || deviation > 10 * _factory->GetResolution()) {
    const bool isCut = CutAlongEdges(orderU, orderV, keepsOrders);
    if (isCut && !_kept)
      return CopyBody(_factory, _data, _body);
    if (VEXBody* made = isCut ? MakeFace() : nullptr)
      return made;
  }
  // Either the closed cut was exact enough or the single cuts failed. Without a closed cut this
  // clears _kept and the answer is null.
  Keep(around.Keep());
  return _kept ? MakeFace() : nullptr;
}

/// Each old edge became the new one that it lies on.
void VEXKyBreakServices::FaceCut::Report(const VEXBody* made, bool measures, double& deviation,
                                         VEXMathPoint& deviationPoint) const {
  if (!_data->GetJournal() || !_kept)
    return;
  const VEXListPtrVEXCell borders = GetCells(made, 1), faces = GetCells(made, 2);
  VEXCellHistory history;
  history.Note(VEXHDKJournal::Modification, _face, faces[1]);
  std::vector<VEXListPtrVEXCell> along(static_cast<std::size_t>(borders.Size())); // the old edges on each border
  for (VEXCell* edge : _edges) {
    VEXMathPoint centre;
    edge->GetCentre(centre);
    // The centre of the old edge decides. Several old edges may go to one border, which is why
    // they are gathered in lists.
    const auto border = std::min_element(borders.begin(), borders.end(), [&](VEXCell* a, VEXCell* b) {
      return DistanceTo(static_cast<VEXEdge*>(a), centre) < DistanceTo(static_cast<VEXEdge*>(b), centre);
    });
    history.Note(VEXHDKJournal::Modification, edge, *border);
    along[static_cast<std::size_t>(border - borders.begin())].Append(edge);
  }
  VEXRawCollPV chains;
  // These are pointers into the vector, which must not grow from here on.
  for (VEXListPtrVEXCell& edges : along)
    chains.Append(&edges);
  for (int i = 1; measures && i <= borders.Size(); ++i) {
    VEXMathPoint centre;
    borders[i]->GetCentre(centre);
    // One successful comparison is enough for a border, so the other old edges on it are skipped.
    for (VEXCell* edge : along[static_cast<std::size_t>(i - 1)])
      if (ComputeEdgeDeviation(_factory, _edges, _places, _edges.Locate(edge), centre,
                               static_cast<VEXEdge*>(borders[i]), deviation, deviationPoint, chains) == S_OK)
        break;
  }
  history.NoteBorders({faces[1]});
  history.Write(_data->GetJournal());
}
