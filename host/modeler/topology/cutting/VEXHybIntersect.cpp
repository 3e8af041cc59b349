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

#include <array>
#include <optional>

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

/// What two bodies have in common, found by the kernel.
class KernelMeeting {
public:
  KernelMeeting(VEXGeoFactory* factory, const VEXBody* first, const VEXBody* second)
      : _factory(factory), _near(factory->GetResolution() * (1 + 1e-6)), // just that far is near, whatever the rounding
        _bodies{first, second}, _shapes{WithoutSolids(VEXShape(first)), WithoutSolids(VEXShape(second))} {
    BRep_Builder().MakeCompound(_common);
    BRep_Builder().MakeCompound(_outline);
    PlaceKnife();
  }

  void FindFaces() {
    if (!MayShareFaces(_bodies[0], _bodies[1], _near))
      return;
    BRepAlgoAPI_Common common;
    Build(common);
    Remember(common.History());
    for (TopExp_Explorer face(common.Shape(), TopAbs_FACE); face.More(); face.Next()) {
      _planes.Return(TopoDS::Face(face.Current()));
      BRep_Builder().Add(_common, face.Current());
      for (TopExp_Explorer edge(face.Current(), TopAbs_EDGE); edge.More(); edge.Next())
        BRep_Builder().Add(_outline, edge.Current());
    }
  }
  /// And points. Of wires perhaps only the ends.
  void FindWires(bool onlyEnds) {
    const TopoDS_Shape sections = Cut();
    if (onlyEnds)
      AddEnds(sections, _common);
    else
      for (TopExp_Explorer edge(sections, TopAbs_EDGE); edge.More(); edge.Next())
        AddEdge(TopoDS::Edge(edge.Current()));
    for (TopExp_Explorer vertex(sections, TopAbs_VERTEX, TopAbs_EDGE); vertex.More(); vertex.Next())
      BRep_Builder().Add(_common, vertex.Current());
  }
  const TopoDS_Shape& GetShape() const { return _common; }
  Handle(BRepTools_History) GetHistory() const {
    return Gather({VEXShape(_bodies[0]), VEXShape(_bodies[1])}, _histories);
  }

private:
  /// A plane that cuts a body is laid on the flat face that it hardly misses.
  void PlaceKnife() {
    for (const std::size_t i : {0, 1})
      if (!_knife && IsCutByPlanes(_bodies[1 - i], _bodies[i])) {
        _knife = i;
        _shapes[i] = _planes.LayOnFaces(_shapes[i], _bodies[i], _bodies[1 - i], _near, *_placing);
      }
  }
  template <class Algorithm> void Build(Algorithm& algorithm) const {
    constexpr double nearPlane = 1e-5; // with more, whole outlines get lost beside short edges
    algorithm.SetFuzzyValue(_knife ? nearPlane : _near);
    algorithm.SetArguments(List(_shapes[0]));
    algorithm.SetTools(List(_shapes[1]));
    algorithm.SetNonDestructive(true);
    algorithm.Build();
    if (!algorithm.IsDone() || algorithm.HasErrors())
      throw VEXError("These bodies cannot be intersected");
  }
  TopoDS_Shape Cut() {
    for (TopoDS_Shape& shape : _shapes)
      shape = _planes.ReplaceSheets(_planes.PartAtCreases(shape, *_placing), *_placing);
    BRepAlgoAPI_Section section;
    section.Approximation(true);
    section.ComputePCurveOn1(true);
    section.ComputePCurveOn2(true);
    Build(section);
    TopoDS_Shape sections = section.Shape();
    Handle(BRepTools_History) history = section.History();
    if (_knife)
      CloseGaps(_shapes[*_knife], _shapes[1 - *_knife], _near, sections, history);
    Remember(history);
    return sections;
  }
  /// The outline of a common face is there with the face.
  void AddEdge(const TopoDS_Edge& edge) {
    if (_outline.NbChildren() > 0 && RunsAlong(edge, _outline, _near))
      return;
    _planes.Return(edge);
    if (!VEXKnownCell(_factory, edge)) {
      TakeWholeCurves(edge);
      FollowSurface(_factory, edge);
      HoldEnds(edge);
    }
    BRep_Builder().Add(_common, edge);
  }
  void Remember(const Handle(BRepTools_History) & made) {
    _histories.push_back(new BRepTools_History);
    _histories.back()->Merge(_placing);
    _histories.back()->Merge(made);
  }

  VEXGeoFactory* _factory;
  double _near;
  std::array<const VEXBody*, 2> _bodies;
  std::array<TopoDS_Shape, 2> _shapes; // as they are cut
  std::optional<std::size_t> _knife;   // which of them is made of planes
  VEXStandInPlanes _planes;
  Handle(BRepTools_History) _placing = new BRepTools_History; // of these
  std::vector<Handle(BRepTools_History)> _histories;
  TopoDS_Compound _common, _outline; // the latter of common faces
};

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
    KernelMeeting meeting(GetFactory(), _first, _second);
    meeting.FindFaces();
    meeting.FindWires(_ends && _first->GetDimension() == 1 && _second->GetDimension() == 1);
    _history = std::make_shared<Handle(BRepTools_History)>(meeting.GetHistory());
    SetResult(VEXBodyOf(GetFactory(), meeting.GetShape()));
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
