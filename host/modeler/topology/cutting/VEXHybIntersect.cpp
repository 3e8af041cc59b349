#include "VEXHybIntersect.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Section.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepGProp.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

#include "VEXCurvesInSpace.h"
#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"
#include "VEXSearch.h"
#include "VEXSmallSection.h"
#include "VEXStandInPlanes.h"

namespace {

TopTools_ListOfShape List(const TopoDS_Shape& shape) {
  TopTools_ListOfShape list;
  list.Append(shape);
  return list;
}

template <class Algorithm> void Build(Algorithm& algorithm, const TopoDS_Shape& a, const TopoDS_Shape& b, double near) {
  algorithm.SetFuzzyValue(near);
  algorithm.SetArguments(List(a));
  algorithm.SetTools(List(b));
  algorithm.SetNonDestructive(true);
  algorithm.Build();
  if (!algorithm.IsDone() || algorithm.HasErrors())
    throw VEXError("These bodies cannot be intersected");
}

/// Where the kernel's curve in space strays from the surface that it is to lie on, the one on the surface tells it.
void FollowSurface(VEXGeoFactory* factory, const TopoDS_Edge& edge) {
  double low, high;
  const Handle(Geom_Curve) space = BRep_Tool::Curve(edge, low, high);
  for (const Handle(BRep_CurveRepresentation) & carried : Handle(BRep_TEdge)::DownCast(edge.TShape())->Curves()) {
    if (!carried->IsCurveOnSurface() || carried->Surface()->IsKind(STANDARD_TYPE(Geom_Plane)))
      continue;
    constexpr int samples = 100;
    double off = 0;
    for (int i = 0; i <= samples; ++i) {
      const double t = low + (high - low) * i / samples;
      const gp_Pnt2d at = carried->PCurve()->Value(t);
      off = std::max(off, space->Value(t).Distance(carried->Surface()->Value(at.X(), at.Y())));
    }
    if (off <= factory->GetResolution() / 10)
      continue;
    const VEXPCurve_var on = VEXWrap(factory, carried->PCurve(), VEXWrap(factory, carried->Surface()));
    const VEXCurvesInSpace::Run run = VEXCurvesInSpace::Find(on, low, high);
    BRep_Builder().UpdateEdge(edge, run.curve, run.distance);
    BRep_Builder().Range(edge, low, high);
    return;
  }
}

/// The kernel's vertices may miss the ends of their curve by a rounding more than they tell.
void HoldEnds(const TopoDS_Edge& edge) {
  double low, high;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, low, high);
  for (TopExp_Explorer end(edge, TopAbs_VERTEX); end.More() && !curve.IsNull(); end.Next()) {
    const gp_Pnt point = BRep_Tool::Pnt(TopoDS::Vertex(end.Current()));
    BRep_Builder().UpdateVertex(TopoDS::Vertex(end.Current()),
                                std::min(point.Distance(curve->Value(low)), point.Distance(curve->Value(high))) + 1e-7);
  }
}

/// The kernel gives parts of lines where planes meet; others build on the lines themselves.
void TakeWholeCurves(const TopoDS_Edge& edge) {
  for (const Handle(BRep_CurveRepresentation) & carried : Handle(BRep_TEdge)::DownCast(edge.TShape())->Curves())
    if (carried->IsCurveOnSurface())
      if (const auto part = Handle(Geom2d_TrimmedCurve)::DownCast(carried->PCurve()); !part.IsNull())
        carried->PCurve(part->BasisCurve());
}

/// The ends of stretches of one or several edges; where two edges follow one another, there is none.
void AddEnds(const TopoDS_Shape& edges, TopoDS_Compound& all) {
  TopTools_IndexedDataMapOfShapeListOfShape users;
  TopExp::MapShapesAndAncestors(edges, TopAbs_VERTEX, TopAbs_EDGE, users);
  for (int i = 1; i <= users.Extent(); ++i)
    if (users(i).Extent() == 1)
      BRep_Builder().Add(all, users.FindKey(i));
}

/// Of solids only their faces: a plane cuts wires out of them.
TopoDS_Shape WithoutSolids(const TopoDS_Shape& shape) {
  if (!TopExp_Explorer(shape, TopAbs_SOLID).More())
    return shape;
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  TopTools_IndexedMapOfShape faces;
  TopExp::MapShapes(shape, TopAbs_FACE, faces);
  for (int i = 1; i <= faces.Extent(); ++i)
    builder.Add(all, faces(i));
  for (TopExp_Explorer edge(shape, TopAbs_EDGE, TopAbs_FACE); edge.More(); edge.Next())
    builder.Add(all, edge.Current());
  for (TopExp_Explorer vertex(shape, TopAbs_VERTEX, TopAbs_EDGE); vertex.More(); vertex.Next())
    builder.Add(all, vertex.Current());
  return all;
}

/// Whether a body that has no faces but planes cuts others.
bool IsCutByPlanes(const VEXBody* body, const VEXBody* planes) {
  VEXListPtrVEXCell faces;
  planes->GetAllCells(faces, 2);
  return body->GetDimension() >= 2 && planes->GetDimension() == 2 &&
         std::all_of(faces.begin(), faces.end(),
                     [](const VEXCell* face) { return dynamic_cast<const VEXPlane*>(face->GetGeometry()); });
}

/// Whether a plane can hold a whole face, by the borders of that.
bool MayHold(const Handle(Geom_Plane) & plane, const VEXFace& face, double near) {
  const auto isNear = [&](const VEXMathPoint& point) { return plane->Pln().Distance(VEXToKernel(point)) <= near; };
  for (const VEXCellIterator::Entry& border : face.GetBorders()) {
    const auto* edge = static_cast<const VEXEdge*>(border.cell);
    VEXMathPoint centre;
    edge->GetCentre(centre);
    if (!isNear(centre) || !isNear(edge->GetStartVertex()->GetMathPoint()))
      return false;
  }
  return true;
}

/// A quick answer, since to look for common faces takes as long as the whole section.
bool MayShareFaces(const VEXBody* first, const VEXBody* second, double near) {
  VEXListPtrVEXCell ofFirst, ofSecond;
  first->GetAllCells(ofFirst, 2);
  second->GetAllCells(ofSecond, 2);
  for (VEXCell* a : ofFirst)
    for (VEXCell* b : ofSecond) {
      const auto &one = static_cast<const VEXFace&>(*a), &other = static_cast<const VEXFace&>(*b);
      const Handle(Geom_Plane) plane = VEXStandInPlanes::Find(VEXKernelSurface(one.GetSurface())),
                               otherPlane = VEXStandInPlanes::Find(VEXKernelSurface(other.GetSurface()));
      const bool mayHoldOther = !plane.IsNull() && MayHold(plane, other, near),
                 mayHoldOne = !otherPlane.IsNull() && MayHold(otherPlane, one, near);
      if ((plane.IsNull() && otherPlane.IsNull()) || mayHoldOther || mayHoldOne)
        return true;
    }
  return false;
}

/// Whether an edge runs along others.
bool RunsAlong(const TopoDS_Edge& edge, const TopoDS_Shape& others, double near) {
  const BRepAdaptor_Curve curve(edge);
  for (const double ratio : {0.3, 0.6}) {
    const gp_Pnt point = curve.Value(curve.FirstParameter() + ratio * (curve.LastParameter() - curve.FirstParameter()));
    const BRepExtrema_DistShapeShape distance(BRepBuilderAPI_MakeVertex(point).Vertex(), others);
    if (!distance.IsDone() || distance.Value() > near)
      return false;
  }
  return true;
}

/// What each of several algorithms made of the same bodies, in one.
Handle(BRepTools_History)
    Gather(const std::vector<TopoDS_Shape>& bodies, const std::vector<Handle(BRepTools_History)>& histories) {
  TopTools_IndexedMapOfShape parts;
  for (const TopoDS_Shape& body : bodies)
    for (const TopAbs_ShapeEnum kind : {TopAbs_FACE, TopAbs_EDGE, TopAbs_VERTEX})
      TopExp::MapShapes(body, kind, parts);
  Handle(BRepTools_History) all = new BRepTools_History;
  for (int i = 1; i <= parts.Extent(); ++i) {
    const TopoDS_Shape& part = parts(i);
    for (const Handle(BRepTools_History) & one : histories) {
      for (const TopoDS_Shape& made : one->Modified(part))
        all->AddModified(part, made);
      for (const TopoDS_Shape& made : one->Generated(part))
        all->AddGenerated(part, made);
    }
    if (std::ranges::all_of(histories, [&](const auto& one) { return one->IsRemoved(part); }))
      all->Remove(part);
  }
  return all;
}

double GetLength(const TopoDS_Shape& edges) {
  GProp_GProps lines;
  BRepGProp::LinearProperties(edges, lines);
  return lines.Mass();
}

/// Where a section by planes stops inside a body, a better one takes its place: one that has fewer gaps, but not
/// because it lacks whole outlines.
void CloseGaps(const TopoDS_Shape& planes, const TopoDS_Shape& body, double near, TopoDS_Shape& sections,
               Handle(BRepTools_History) & history) {
  int gaps = VEXSmallSection::CountGaps(sections, planes, body, near);
  for (const double size : {10., 1.}) {
    if (gaps == 0)
      return;
    try {
      VEXGuard([&] {
        const VEXSmallSection other(planes, body, size);
        const int left = VEXSmallSection::CountGaps(other.GetShape(), planes, body, near);
        if (left >= gaps || GetLength(other.GetShape()) < 0.999 * GetLength(sections))
          return;
        gaps = left;
        sections = other.GetShape();
        history = other.GetHistory();
      });
    } catch (const VEXError&) { // the one before stays
    }
  }
}

} // namespace

/// By hand, since the kernel takes seconds where a hand waits, and meets only what touches. False when the bodies have
/// more than points in common.
bool VEXHybIntersect::MeetInPoints() {
  const double near = GetFactory()->GetResolution();
  const auto contacts = VEXFindBodyContacts(_first, _second, near);
  if (!contacts)
    return false;
  VEXBody* body = contacts->empty() ? nullptr : GetFactory()->CreateBody();
  std::vector<VEXVertex*> vertices;
  for (const VEXBodyContact& contact : *contacts) {
    auto known = std::find_if(vertices.begin(), vertices.end(), [&](const VEXVertex* vertex) {
      return vertex->GetMathPoint().DistanceTo(contact.point) <= near; // on a common border once
    });
    if (known == vertices.end()) {
      VEXPoint* point = MakePoint(contact);
      known = vertices.insert(vertices.end(), body->AddVertex(point));
      GetFactory()->Remove(point); // it stays with its vertex
    }
    for (VEXCell* cell : contact.cells)
      _made.emplace_back(cell, *known);
  }
  SetResult(body);
  return true;
}

/// On the face that it lies in, or else on the edge.
VEXPoint* VEXHybIntersect::MakePoint(const VEXBodyContact& contact) const {
  for (VEXCell* cell : contact.cells)
    if (const auto* face = dynamic_cast<VEXFace*>(cell); face && contact.isInside)
      return GetFactory()->CreatePointOnSurface(face->GetSurface(), contact.place);
  return GetFactory()->CreatePoint(contact.point);
}

int VEXHybIntersect::Run() {
  _made.clear();
  _history.reset();
  if (MeetInPoints())
    return 0;
  VEXGuard([this] {
    const double near = GetFactory()->GetResolution() * (1 + 1e-6); // just that far is near, whatever the rounding
    const TopoDS_Shape first = WithoutSolids(VEXShape(_first)), second = WithoutSolids(VEXShape(_second));
    const bool isFirstKnife = IsCutByPlanes(_second, _first), isSecondKnife = IsCutByPlanes(_first, _second);
    constexpr double nearPlane = 1e-5; // with more, whole outlines get lost beside short edges
    const double fuzzy = isFirstKnife || isSecondKnife ? nearPlane : near;
    VEXStandInPlanes planes;
    Handle(BRepTools_History) history = new BRepTools_History, ofFaces = new BRepTools_History;
    TopoDS_Shape flatFirst = first, flatSecond = second;
    if (isFirstKnife)
      flatFirst = planes.LayOnFaces(first, _first, _second, near, *history);
    else if (isSecondKnife)
      flatSecond = planes.LayOnFaces(second, _second, _first, near, *history);

    TopoDS_Compound all, outline; // of common faces
    BRep_Builder builder;
    builder.MakeCompound(all);
    builder.MakeCompound(outline);
    bool hasOutline = false;
    if (MayShareFaces(_first, _second, near)) {
      BRepAlgoAPI_Common common;
      Build(common, flatFirst, flatSecond, fuzzy);
      ofFaces->Merge(history);
      ofFaces->Merge(common.History());
      for (TopExp_Explorer face(common.Shape(), TopAbs_FACE); face.More(); face.Next()) {
        planes.Return(TopoDS::Face(face.Current()));
        builder.Add(all, face.Current());
        for (TopExp_Explorer edge(face.Current(), TopAbs_EDGE); edge.More(); edge.Next())
          builder.Add(outline, edge.Current());
        hasOutline = true;
      }
    }

    flatFirst = planes.ReplaceSheets(flatFirst, *history);
    flatSecond = planes.ReplaceSheets(flatSecond, *history);
    BRepAlgoAPI_Section section;
    section.Approximation(true);
    section.ComputePCurveOn1(true);
    section.ComputePCurveOn2(true);
    Build(section, flatFirst, flatSecond, fuzzy);
    TopoDS_Shape sections = section.Shape();
    Handle(BRepTools_History) ofSections = section.History();
    if (isFirstKnife)
      CloseGaps(flatFirst, flatSecond, near, sections, ofSections);
    else if (isSecondKnife)
      CloseGaps(flatSecond, flatFirst, near, sections, ofSections);
    history->Merge(ofSections);
    if (_ends && _first->GetDimension() == 1 && _second->GetDimension() == 1)
      AddEnds(sections, all);
    else
      for (TopExp_Explorer it(sections, TopAbs_EDGE); it.More(); it.Next()) {
        const TopoDS_Edge& edge = TopoDS::Edge(it.Current());
        if (hasOutline && RunsAlong(edge, outline, near))
          continue;
        planes.Return(edge);
        if (!VEXKnownCell(GetFactory(), edge)) {
          TakeWholeCurves(edge);
          FollowSurface(GetFactory(), edge);
          HoldEnds(edge);
        }
        builder.Add(all, edge);
      }
    for (TopExp_Explorer vertex(sections, TopAbs_VERTEX, TopAbs_EDGE); vertex.More(); vertex.Next())
      builder.Add(all, vertex.Current());
    if (hasOutline)
      history = Gather({first, second}, {ofFaces, history});
    _history = std::make_shared<Handle(BRepTools_History)>(history);
    SetResult(VEXBodyOf(GetFactory(), all));
  });
  return 0;
}

void VEXHybIntersect::Report(VEXHDKJournalList* journal) {
  for (const auto& [from, vertex] : _made)
    journal->ReportCreation(from, vertex);
  if (!_history)
    return;
  VEXReportHistory(journal, GetFactory(), {_first, _second}, Result(),
                   *std::static_pointer_cast<Handle(BRepTools_History)>(_history));
}

VEXHybIntersect* VEXCreateTopIntersect(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second) {
  return new VEXHybIntersect(factory, data, first, second);
}
