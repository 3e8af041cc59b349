#include "VEXTopMeasures.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepGProp.hxx>
#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <IntTools_Context.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>
#include <set>

#include "VEXCurveLength.h"
#include "VEXEdgeSearch.h"
#include "VEXExactSpline.h"
#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"
#include "VEXShapeCopier.h"
#include "VEXSplineApproximation.h"

// Distances

namespace {

/// Whether a cell may come nearer to a point than a distance.
bool MayComeWithin(const VEXCell* cell, const VEXMathPoint& point, double distance) {
  if (cell->IsInfinite())
    return true;
  VEXMathBox box;
  cell->GetBoundingBox(box);
  const VEXMathPoint low = box.GetLow(), high = box.GetHigh();
  const VEXMathPoint nearest(std::clamp(point.x, low.x, high.x), std::clamp(point.y, low.y, high.y),
                             std::clamp(point.z, low.z, high.z));
  return nearest.DistanceTo(point) <= distance;
}

} // namespace

bool VEXDistanceMinBodyBody::MeasurePoint(int k) {
  const VEXBody *point = _bodies[k], *other = _bodies[1 - k];
  if (point->GetNumberOfDomains() != 1 || point->GetDimension() != 0 || point->GetDomain(1)->GetNumberOfCells() != 1 ||
      other->GetDimension() > 2)
    return false;
  auto* vertex = static_cast<VEXVertex*>(point->GetDomain(1)->GetCell(1));
  const VEXMathPoint from = vertex->GetMathPoint();
  Foot best;
  double least = -1;
  const auto take = [&](const VEXMathPoint& at, double distance, VEXCell* cell) {
    if (least >= 0 && distance >= least - 1e-9) // the lowest cell wins, so vertices come first
      return;
    least = distance;
    best = {at, cell};
  };
  for (int dimension = 0; dimension <= 2; ++dimension) {
    VEXListPtrVEXCell cells;
    other->GetAllCells(cells, dimension);
    for (VEXCell* cell : cells)
      if (auto* corner = dynamic_cast<VEXVertex*>(cell)) {
        take(corner->GetMathPoint(), corner->GetMathPoint().DistanceTo(from), cell);
      } else if (least >= 0 && !MayComeWithin(cell, from, least)) {
        continue;
      } else if (auto* edge = dynamic_cast<VEXEdge*>(cell)) {
        const auto foot = VEXSearch(edge).Find(from);
        take(foot.point, foot.distance, cell);
      } else if (auto* face = dynamic_cast<VEXFace*>(cell)) {
        const VEXNearestOnSurface& search = VEXSearch(face->GetSurface());
        const auto isInside = [face](const auto& foot) { return VEXPositionOnFace(face, foot.u, foot.v) < 0; };
        if (const auto nearest = search.Find(from); search.IsFoot(from, nearest, 1e-7) && isInside(nearest))
          take(nearest.point, nearest.distance, cell);
        else
          for (const auto& foot : search.FindFeet(from, 1e-7))
            if ((least < 0 || foot.distance < least) && isInside(foot))
              take(foot.point, foot.distance, cell);
      }
  }
  if (least < 0)
    return false;
  _distance = least;
  _feet[k] = {from, vertex};
  _feet[1 - k] = best;
  return true;
}

int VEXDistanceMinBodyBody::Run() {
  _distance = -1;
  VEXGuard([this] {
    if (MeasurePoint(0) || MeasurePoint(1))
      return;
    BRepExtrema_DistShapeShape between(VEXShape(_bodies[0]), VEXShape(_bodies[1]));
    if (!between.IsDone() || between.NbSolution() < 1)
      throw VEXError("These bodies have no distance");
    _distance = between.Value();
    _feet[0] = {VEXFromKernel(between.PointOnShape1(1)), VEXKnownCell(GetFactory(), between.SupportOnShape1(1))};
    _feet[1] = {VEXFromKernel(between.PointOnShape2(1)), VEXKnownCell(GetFactory(), between.SupportOnShape2(1))};
  });
  return 0;
}

double VEXDistanceMinBodyBody::GetDistance() { return Need(), _distance; }

VEXPoint* VEXDistanceMinBodyBody::PointOn(const Foot& foot) const {
  if (const auto* edge = dynamic_cast<VEXEdge*>(static_cast<VEXCell*>(foot.cell)))
    return GetFactory()->CreatePointOnCurve(edge->GetCurve(),
                                            edge->GetCurve()->CreateParam(VEXSearch(edge).Find(foot.point).parameter));
  if (const auto* face = dynamic_cast<VEXFace*>(static_cast<VEXCell*>(foot.cell))) {
    const auto on = VEXSearch(face->GetSurface()).Find(foot.point);
    return GetFactory()->CreatePointOnSurface(face->GetSurface(), face->GetSurface()->CreateParam(on.u, on.v));
  }
  return GetFactory()->CreatePoint(foot.point);
}

void VEXDistanceMinBodyBody::GetPoints(VEXPoint*& first, VEXPoint*& second) {
  Need();
  first = PointOn(_feet[0]);
  second = PointOn(_feet[1]);
}

void VEXDistanceMinBodyBody::GetSupportCells(VEXCell*& first, VEXCell*& second) {
  Need();
  first = _feet[0].cell;
  second = _feet[1].cell;
}

VEXDistanceMinBodyBody* VEXCreateDistanceMinTopo(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first,
                                                 VEXBody* second, VEXSkillValue skill) {
  return VEXReadyTop(std::make_unique<VEXDistanceMinBodyBody>(factory, data, first, second), skill);
}
VEXDistanceMinBodyBody* CreateDistanceMinTopo(VEXGeoFactory* factory, VEXBody* first, VEXBody* second,
                                              VEXSkillValue skill) {
  return VEXCreateDistanceMinTopo(factory, nullptr, first, second, skill);
}

// Along wires

namespace {

/// The edges of a wire one after the other, with the length up to each.
struct Run {
  struct Piece {
    VEXEdge* edge;
    short orientation; // in the wire
    double before, length;
  };
  std::vector<Piece> pieces;
  double length = 0;

  explicit Run(const VEXDomain* wire) {
    for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
      if (auto* edge = dynamic_cast<VEXEdge*>(wire->GetCell(i))) {
        pieces.push_back({edge, wire->GetCellOrientation(i), length, edge->GetLength()});
        length += pieces.back().length;
      }
  }
};

const Run& RunOf(const VEXDomain* wire) { // lengths are kept until the wire changes
  return wire->Derive<Run>([wire] { return std::make_shared<const Run>(wire); });
}

const VEXDomain* FirstWire(const VEXBody* body) {
  const VEXDomain* first = body ? body->GetDomain(1) : nullptr;
  return first && first->GetDimension() == 1 && first->GetNumberOfCells() > 0 ? first : nullptr;
}

/// The parameter at a part of an edge's length from its start vertex.
double ParamAt(const VEXEdge* edge, double local, double length) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  if (local <= 0 || length <= 0)
    return start.GetParam();
  if (local >= 1)
    return end.GetParam();
  return VEXParamAtLength(*VEXAdaptor(edge->GetCurve()), start.GetParam(), local * length, end.GetParam());
}

/// The edge at a length from the start of the wire, and the part of its own length from its start vertex.
std::pair<const Run::Piece*, double> PlaceAt(const Run& run, double length) {
  const Run::Piece* at = &run.pieces.front();
  for (const Run::Piece& piece : run.pieces)
    if (length >= piece.before)
      at = &piece;
  const double local = at->length > 0 ? std::clamp((length - at->before) / at->length, 0.0, 1.0) : 0;
  return {at, at->orientation < 0 ? 1 - local : local};
}

VEXMathPoint PointAt(const Run& run, double length) {
  const auto [at, local] = PlaceAt(run, length);
  return at->edge->GetCurve()->EvalPoint({ParamAt(at->edge, local, at->length), 0, 0});
}

/// The length from the start of the wire to the foot of a point; where the wire closes it is 0.
double LengthTo(const Run& run, const VEXMathPoint& point) {
  double least = PointAt(run, 0).DistanceTo(point), length = 0;
  for (const Run::Piece& piece : run.pieces) {
    const auto foot = VEXSearch(piece.edge).Find(point);
    if (foot.distance >= least - 1e-9)
      continue;
    least = foot.distance;
    VEXCrvParam start, end;
    piece.edge->GetParams(start, end);
    const double from = (piece.orientation > 0 ? start : end).GetParam();
    length = piece.before + VEXLengthBetween(*VEXAdaptor(piece.edge->GetCurve()), from, foot.parameter);
  }
  return std::min(length, run.length);
}

} // namespace

int VEXPGMStaticGlobalRatio::VEXMathPointFromGR(const VEXBody* body, VEXTopData*, double ratio, VEXMathPoint& point) {
  const VEXDomain* wire = FirstWire(body);
  if (!wire)
    return 0;
  const Run& run = RunOf(wire);
  point = PointAt(run, std::clamp(ratio, 0.0, 1.0) * run.length);
  return 1;
}

int VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(const VEXBody* body, VEXTopData*, const VEXMathPoint& point,
                                                double& ratio) {
  const VEXDomain* wire = FirstWire(body);
  if (!wire || RunOf(wire).length <= 0)
    return 0;
  ratio = LengthTo(RunOf(wire), point) / RunOf(wire).length;
  return 1;
}

int VEXPGMStaticGlobalRatio::VEXLocaleFromGR(const VEXBody* body, double ratio, VEXEdge*& edge, double& local) {
  const VEXDomain* wire = FirstWire(body);
  constexpr double roundingError = 1e-9;
  if (!wire || !(ratio >= -roundingError && ratio <= 1 + roundingError))
    return 0;
  const Run& run = RunOf(wire);
  const auto [at, part] = PlaceAt(run, std::clamp(ratio, 0.0, 1.0) * run.length);
  edge = at->edge;
  local = part;
  return 1;
}

VEXLengthFromBodyOnWire::VEXLengthFromBodyOnWire(VEXGeoFactory* factory, VEXTopData* data, VEXVertex* from,
                                                 VEXVertex* to, VEXWire* wire, VEXSkillValue skill)
    : VEXTopOperator(factory, data), _from(from), _to(to), _wire(wire) {
  if (skill == 0)
    VEXLengthFromBodyOnWire::Run();
}

int VEXLengthFromBodyOnWire::Run() {
  const ::Run& run = RunOf(_wire);
  _distance = LengthTo(run, _to->GetMathPoint()) - LengthTo(run, _from->GetMathPoint());
  return 0;
}

VEXLengthFromBodyOnWire* VEXCreateLengthFromBodyOnWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* from,
                                                       VEXBody* to, VEXBody* body) {
  VEXListPtrVEXCell starts, ends;
  from->GetAllCells(starts, 0);
  to->GetAllCells(ends, 0);
  auto* wire = dynamic_cast<VEXWire*>(body->GetDomain(1));
  if (starts.Size() == 0 || ends.Size() == 0 || !wire)
    throw VEXError("A length is measured between two points along a wire");
  return new VEXLengthFromBodyOnWire(factory, data, static_cast<VEXVertex*>(starts[1]),
                                     static_cast<VEXVertex*>(ends[1]), wire, 0);
}

VEXBodyFromLengthOnWire::VEXBodyFromLengthOnWire(VEXGeoFactory* factory, VEXTopData* data, VEXWire* wire,
                                                 VEXVertex* from, double length, int, VEXSkillValue)
    : VEXTopOperator(factory, data) {
  const ::Run& run = RunOf(wire);
  double at = LengthTo(run, from->GetMathPoint()) + length;
  VEXVertex *start = nullptr, *end = nullptr;
  wire->GetExtremities(start, end);
  if (!start && run.length > 0) // round a closed wire
    at -= run.length * std::floor(at / run.length);
  if (at < -factory->GetResolution() || at > run.length + factory->GetResolution())
    throw VEXError("The wire ends before that length");
  VEXCartesianPoint* point = factory->CreatePoint(PointAt(run, std::clamp(at, 0.0, run.length)));
  VEXBody* body = factory->CreateBody();
  body->AddVertex(point);
  factory->Remove(point);
  SetResult(body);
}

// Mass

namespace {

VEXListPtrVEXCell CellsOf(const VEXGeometry* object, int dimension) {
  VEXListPtrVEXCell cells;
  if (const auto* body = dynamic_cast<const VEXBody*>(object))
    body->GetAllCells(cells, dimension);
  else
    cells.Append(static_cast<VEXCell*>(const_cast<VEXGeometry*>(object)));
  return cells;
}

} // namespace

namespace {

/// The same face on a spline where the kernel, which integrates between the knots of splines, would miss those of
/// another surface: extruded and offset ones.
TopoDS_Face OnSpline(const TopoDS_Face& face) {
  const GeomAbs_SurfaceType type = BRepAdaptor_Surface(face, false).GetType();
  if (type != GeomAbs_SurfaceOfExtrusion && type != GeomAbs_OffsetSurface)
    return face;
  TopLoc_Location at;
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face, at);
  double u[2], v[2];
  BRepTools::UVBounds(face, u[0], u[1], v[0], v[1]);
  Handle(Geom_BSplineSurface) spline = VEXExactSpline(surface, u, v);
  if (spline.IsNull() || !VEXKeepsParameters(surface, spline, u, v, 1e-7)) {
    constexpr int mostArcs = 100;
    spline =
        VEXFitSurface(new GeomAdaptor_Surface(surface, u[0], u[1], v[0], v[1]), 5, 5, 1e-5, mostArcs, mostArcs).surface;
  }
  VEXShapeCopier copier(VEXShapeCopier::Geometry::Keep);
  copier.Replace(surface, spline);
  return TopoDS::Face(copier.Copy(face));
}

GProp_GProps PropertiesOfFaces(const TopoDS_Shape& shape) {
  GProp_GProps all;
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
    GProp_GProps one;
    BRepGProp::SurfaceProperties(OnSpline(TopoDS::Face(face.Current())), one, 1e-8); // it keeps less than it promises
    all.Add(one);
  }
  return all;
}

GProp_GProps PropertiesOfSolids(const TopoDS_Shape& shape) { // sheets beside them enclose nothing
  GProp_GProps all;
  for (TopExp_Explorer solid(shape, TopAbs_SOLID); solid.More(); solid.Next()) {
    GProp_GProps one;
    BRepGProp::VolumeProperties(solid.Current(), one);
    all.Add(one);
  }
  return all;
}

} // namespace

VEXMassProperties3D::VEXMassProperties3D(const VEXGeometry* object) {
  VEXGuard([&] {
    const auto* body = dynamic_cast<const VEXBody*>(object);
    const auto* cell = dynamic_cast<const VEXCell*>(object);
    if (!body && !cell)
      throw VEXError("Only bodies and cells have mass properties");
    const TopoDS_Shape shape = body ? VEXShape(body) : VEXShape(cell);
    const int dimension = body ? body->GetDimension() : cell->GetDimension();
    GProp_GProps lines, faces, volume;
    BRepGProp::LinearProperties(shape, lines);
    if (dimension >= 2)
      faces = PropertiesOfFaces(shape);
    if (dimension == 3)
      volume = PropertiesOfSolids(shape);
    _length = lines.Mass();
    if (dimension == 1) { // by its own count the kernel is off on bent curves
      _length = 0;
      for (const VEXCell* edge : CellsOf(object, 1))
        _length += static_cast<const VEXEdge*>(edge)->GetLength();
    }
    _area = faces.Mass();
    if (dimension == 0) {
      const VEXListPtrVEXCell points = CellsOf(object, 0);
      VEXMathVector sum;
      for (const VEXCell* point : points)
        sum += static_cast<const VEXVertex*>(point)->GetMathPoint() - VEXMathPoint();
      _centre = VEXMathPoint() + sum / std::max(1, points.Size());
    } else {
      _centre = VEXFromKernel((dimension == 3 ? volume : dimension == 2 ? faces : lines).CentreOfMass());
    }
  });
}

VEXMassProperties3D* VEXDynCreateMassProperties3D(VEXTopData*, VEXGeometry* object) {
  return new VEXMassProperties3D(object);
}
VEXMassProperties3D* VEXDynCreateMassProperties1DOnEdge(VEXTopData*, VEXEdge* edge) {
  return new VEXMassProperties3D(edge);
}

// Sharing

namespace {

/// Whether a wire lies where surfaces of others meet: it can't follow all of them.
bool LiesBetweenOthers(const VEXIsolateAnalysis& analysis, const VEXBody* body, const VEXListPtrVEXCell& cells) {
  if (body->GetDimension() != 1)
    return false;
  for (const VEXCell* cell : cells) {
    const auto* several = dynamic_cast<const VEXEdgeCurve*>(cell->GetGeometry());
    std::set<const VEXSurface*> surfaces;
    for (const VEXCurve* curve = several ? several->GetNext() : nullptr; curve; curve = several->GetNext(curve))
      if (const auto* on = dynamic_cast<const VEXPCurve*>(curve))
        surfaces.insert(on->GetSurface());
    if (surfaces.size() > 1 && std::any_of(surfaces.begin(), surfaces.end(),
                                           [&](const VEXSurface* surface) { return !analysis.IsIsolated(surface); }))
      return true;
  }
  return false;
}

} // namespace

int VEXIsolateAnalysis::IsIsolated() const {
  for (int i = 1; i <= _body->GetNumberOfDomains(); ++i)
    if (_body->GetDomain(i)->GetBodies().size() > 1)
      return 0;
  VEXListPtrVEXCell cells;
  _body->GetAllCells(cells);
  for (const VEXCell* cell : cells)
    for (const VEXDomain* domain : cell->GetDomains())
      if (domain->GetContainer() && !domain->IsIn(_body))
        return 0;
  return LiesBetweenOthers(*this, _body, cells) ? 0 : 1;
}

int VEXIsolateAnalysis::IsIsolated(const VEXGeometry* geometry) const {
  if (!geometry || !geometry->GetHome())
    return 0;
  VEXListPtrVEXCell mine;
  _body->GetAllCells(mine);
  // Whatever in the part stands on this geometry must belong to the body.
  for (const VEXGeometry* member : geometry->GetHome()->GetMembers()) {
    const auto* cell = dynamic_cast<const VEXCell*>(member);
    if (!cell || mine.Locate(const_cast<VEXCell*>(cell)))
      continue;
    const VEXGeometry* stands = cell->GetGeometry();
    bool uses = stands == geometry;
    if (const auto* several = dynamic_cast<const VEXEdgeCurve*>(stands))
      for (const VEXCurve* curve = several->GetNext(); curve && !uses; curve = several->GetNext(curve)) {
        const auto* on = dynamic_cast<const VEXPCurve*>(curve);
        uses = curve == geometry || (on && on->GetSurface() == geometry);
      }
    if (uses)
      return 0;
  }
  return 1;
}

// Centres

VEXSurParam VEXCXTools::EstimateCenterParamOnFace(VEXFace* face) {
  VEXSurLimits limits;
  face->GetLimits(limits);
  VEXSurParam middle;
  middle.SetParam(0.5, 0.5, limits);
  if (VEXPositionOnFace(face, middle.GetU(), middle.GetV()) < 0)
    return face->GetSurface()->CreateParam(middle.GetU(), middle.GetV());
  return VEXGuard([&] {
    gp_Pnt inside;
    gp_Pnt2d uv;
    const Handle(IntTools_Context) context = new IntTools_Context;
    if (BOPTools_AlgoTools3D::PointInFace(TopoDS::Face(VEXShape(face)), inside, uv, context) != 0)
      throw VEXError("No point was found inside this face");
    return face->GetSurface()->CreateParam(uv.X(), uv.Y());
  });
}

void VEXCXTools::EstimateCenterParamOnShell(VEXShell* shell, VEXFace*& face, VEXSurParam& param) {
  VEXMathBox box;
  shell->GetBoundingBox(box);
  const VEXMathPoint centre = box.GetLow() + (box.GetHigh() - box.GetLow()) / 2;
  double least = -1;
  for (int i = 1; i <= shell->GetNumberOfCells(); ++i) {
    auto* candidate = static_cast<VEXFace*>(shell->GetCell(i));
    const VEXSurParam at = EstimateCenterParamOnFace(candidate);
    const double distance = candidate->GetSurface()->EvalPoint(at).DistanceTo(centre);
    if (least >= 0 && distance >= least)
      continue;
    least = distance;
    face = candidate;
    param = at;
  }
}
