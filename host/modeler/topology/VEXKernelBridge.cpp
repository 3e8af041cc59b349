#include "VEXKernelBridge.h"

#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_TFace.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Solid.hxx>

#include <algorithm>
#include <functional>
#include <map>
#include <numeric>
#include <set>

namespace {

constexpr double precision = 1e-7;

// From cells to shapes

/// The exact curve in space of a p-curve that runs along an isoparametric line, with its parameters; null otherwise.
Handle(Geom_Curve) IsoCurve(const Handle(Geom2d_Curve)& on, const Handle(Geom_Surface)& surface) {
  const auto line = Handle(Geom2d_Line)::DownCast(on);
  if (!line || !surface->IsKind(STANDARD_TYPE(Geom_BSplineSurface)))
    return {};
  const gp_Dir2d d = line->Direction();
  const gp_Pnt2d p = line->Location();
  const bool alongV = std::abs(d.X()) < 1e-12, alongU = std::abs(d.Y()) < 1e-12;
  if (!alongU && !alongV)
    return {};
  const Handle(Geom_BSplineCurve) iso = Handle(Geom_BSplineCurve)::DownCast(alongV ? surface->UIso(p.X()) : surface->VIso(p.Y()));
  if (!iso)
    return {};
  const double origin = alongV ? p.Y() : p.X(), first = iso->FirstParameter(), last = iso->LastParameter();
  const bool backwards = (alongV ? d.Y() : d.X()) < 0;
  if (backwards)
    iso->Reverse(); // t becomes first + last - t
  TColStd_Array1OfReal knots = iso->Knots();
  for (double& knot : knots)
    knot += backwards ? origin - first - last : -origin;
  iso->SetKnots(knots);
  return Handle(Geom_Curve)(iso);
}

void FollowVertices(const TopoDS_Edge& edge, const VEXEdge& cell) {
  BRep_Builder builder;
  VEXCrvParam start, end;
  cell.GetParams(start, end);
  const VEXEdgeCurve* curve = cell.GetCurve();
  for (const auto& [vertex, param] : {std::pair(cell.GetStartVertex(), start), std::pair(cell.GetEndVertex(), end)})
    if (vertex->GetShape().Get()) {
      const TopoDS_Vertex shape = TopoDS::Vertex(VEXShapeOf(vertex->GetShape(), TopAbs_VERTEX));
      const gp_Pnt point = VEXToKernel(curve->EvalPoint(param));
      if (point.Distance(BRep_Tool::Pnt(shape)) > BRep_Tool::Tolerance(shape))
        builder.UpdateVertex(shape, point, std::max(precision, BRep_Tool::Tolerance(edge)));
    }
}

/// Whether the face on a surface passes its seam forwards first: the seam has its curves in that order.
bool PassesForwardsFirst(const VEXEdge& seam, const Handle(Geom_Surface)& surface) {
  for (const VEXDomain* domain : seam.GetDomains())
    if (const auto* face = dynamic_cast<const VEXFace*>(domain->GetOwner());
        face && VEXKernelSurface(face->GetSurface()) == surface)
      for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
        if (domain->GetCell(i) == &seam)
          return domain->GetCellOrientation(i) * seam.GetSense() > 0;
  return true;
}

/// Writes the curves of an edge, as they are now, into its shape.
void Follow(const VEXEdge& cell) {
  const VEXEdgeCurve* curve = cell.GetCurve();
  const unsigned now = cell.GetChangeCount();
  if (!curve || cell.ShapeSeen() == now)
    return;
  cell.ShapeSeen() = now;
  const TopoDS_Edge edge = TopoDS::Edge(VEXShapeOf(cell.GetShape(), TopAbs_EDGE));
  BRep_Builder builder;
  VEXCrvParam start, end;
  cell.GetParams(start, end);
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  std::vector<std::pair<Handle(Geom_Surface), std::vector<Handle(Geom2d_Curve)>>> carried;
  for (VEXCurve* member = curve->GetNext(); member; member = curve->GetNext(member))
    if (const auto* on = dynamic_cast<VEXPCurve*>(member)) {
      const Handle(Geom_Surface) surface = VEXKernelSurface(on->GetSurface());
      auto place = std::find_if(carried.begin(), carried.end(), [&](const auto& entry) { return entry.first == surface; });
      if (place == carried.end())
        place = carried.insert(carried.end(), {surface, {}});
      place->second.push_back(VEXKernelCurve2d(on));
    }
  if (!carried.empty()) {
    BRep_ListOfCurveRepresentation& all = Handle(BRep_TEdge)::DownCast(edge.TShape())->ChangeCurves();
    for (BRep_ListIteratorOfListOfCurveRepresentation it(all); it.More();)
      if (it.Value()->IsCurveOnSurface())
        all.Remove(it);
      else
        it.Next();
    for (const auto& [surface, curves] : carried) {
      if (curves.size() > 1) {
        const bool inOrder = PassesForwardsFirst(cell, surface);
        builder.UpdateEdge(edge, curves[inOrder ? 0 : 1], curves[inOrder ? 1 : 0], surface, TopLoc_Location(), precision);
      } else
        builder.UpdateEdge(edge, curves[0], surface, TopLoc_Location(), precision);
      builder.Range(edge, surface, TopLoc_Location(), low, high);
    }
  }
  if (BRep_Tool::Degenerated(edge))
    return;
  builder.SameRange(edge, true);
  if (const Handle(Geom_Curve) space = VEXKernelCurve(curve)) {
    builder.UpdateEdge(edge, space, precision);
  } else if (const Handle(Geom_Curve) iso = IsoCurve(VEXKernelCurve2d(curve), carried[0].first)) {
    builder.UpdateEdge(edge, iso, precision);
  } else {
    builder.UpdateEdge(edge, Handle(Geom_Curve)(), precision);
    builder.SameParameter(edge, true);
    if (!BRepLib::BuildCurve3d(edge, 1e-5))
      throw VEXError("The curve of an edge could not follow its surface");
  }
  builder.Range(edge, low, high);
  if (carried.size() > 1 || (carried.size() == 1 && VEXKernelCurve(curve))) {
    builder.SameParameter(edge, false);
    BRepLib::SameParameter(edge, 1e-5);
  }
  FollowVertices(edge, cell);
}

/// Whether a shape is made of just the parts that domains list.
template <class Domains> bool HasParts(const TopoDS_Shape& shape, TopAbs_ShapeEnum kind, const Domains& domains) {
  std::vector<const void*> had, has;
  for (TopExp_Explorer part(shape, kind); part.More(); part.Next())
    had.push_back(part.Current().TShape().get());
  for (const VEXDomain* domain : domains)
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
      has.push_back(domain->GetCell(i)->GetShape().Get());
  std::sort(had.begin(), had.end());
  std::sort(has.begin(), has.end());
  return had == has;
}

/// The cell goes on with another shape.
void Exchange(const VEXCell& cell, const TopoDS_Shape& shape) {
  auto& changed = const_cast<VEXCell&>(cell);
  changed.SetShape(VEXKernelRef(shape.TShape().get()));
  if (VEXGeoFactory* home = cell.GetHome())
    home->Adopt(&changed, shape.TShape().get());
}

void Follow(const VEXFace& cell) {
  for (const auto& border : cell.GetBorders())
    Follow(static_cast<const VEXEdge&>(*border.cell));
  const unsigned now = cell.GetChangeCount();
  if (cell.ShapeSeen() == now)
    return;
  cell.ShapeSeen() = now;
  TopoDS_Face face = TopoDS::Face(VEXShapeOf(cell.GetShape(), TopAbs_FACE));
  std::vector<VEXLoop*> loops;
  for (int i = 1; i <= cell.GetNumberOfDomains(); ++i)
    loops.push_back(cell.GetDomain(i));
  if (!HasParts(face, TopAbs_EDGE, loops)) {
    face = TopoDS_Face();
    BRep_Builder().MakeFace(face, VEXKernelSurface(cell.GetSurface()), precision);
    for (const VEXLoop* loop : loops)
      BRep_Builder().Add(face, VEXShape(loop));
    Exchange(cell, face);
    return;
  }
  const Handle(Geom_Surface) surface = VEXKernelSurface(cell.GetSurface());
  if (Handle(BRep_TFace)::DownCast(face.TShape())->Surface() != surface)
    BRep_Builder().UpdateFace(face, surface, TopLoc_Location(), precision);
  BRepTools::Clean(face);
}

/// A solid whose shells list other faces than before gets a new shape.
void Follow(const VEXVolume& cell) {
  for (const auto& face : cell.GetBorders())
    Follow(static_cast<const VEXFace&>(*face.cell));
  const unsigned now = cell.GetChangeCount();
  if (cell.ShapeSeen() == now)
    return;
  cell.ShapeSeen() = now;
  if (HasParts(VEXShapeOf(cell.GetShape(), TopAbs_SOLID), TopAbs_FACE, cell.GetShells()))
    return;
  TopoDS_Solid solid;
  BRep_Builder().MakeSolid(solid);
  for (const VEXDomain* shell : cell.GetShells())
    BRep_Builder().Add(solid, VEXShape(shell));
  Exchange(cell, solid);
}

TopAbs_Orientation Turn(int orientation) { return orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD; }

/// The sense of a cell against the geometry that its forward shape has.
short SenseOf(const VEXCell* cell) {
  short sense = 1;
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell))
    sense = edge->GetSense();
  else if (const auto* face = dynamic_cast<const VEXFace*>(cell))
    face->GetSurface(&sense);
  return sense;
}

// From shapes to cells

/// For new cells: known to the factory, standing for the shape.
template <class T> VEXVar<T> Introduce(VEXGeoFactory* factory, T* made, const TopoDS_Shape& shape) {
  const auto cell = VEXVar<T>::Take(made);
  factory->Adopt(cell, shape.TShape().get());
  cell->SetShape(VEXKernelRef(shape.TShape().get()));
  return cell;
}

VEXCell_var MakeEdgeCell(VEXGeoFactory* factory, const TopoDS_Edge& edge) {
  TopoDS_Vertex atLow, atHigh;
  TopExp::Vertices(edge, atLow, atHigh);
  if (atLow.IsNull() || atHigh.IsNull())
    throw VEXError("An edge without ends cannot be used");
  double low, high;
  BRep_Tool::Range(edge, low, high);
  const VEXVertex_var first = VEXCellOf(factory, atLow), last = VEXCellOf(factory, atHigh);
  return Introduce(factory, new VEXEdge(first, last, low, high), edge);
}

std::vector<TopoDS_Edge> EdgesOfWire(const TopoDS_Wire& wire, const TopoDS_Face& face) {
  std::vector<TopoDS_Edge> along, all;
  for (BRepTools_WireExplorer edge(wire, face); edge.More(); edge.Next())
    along.push_back(edge.Current());
  for (TopoDS_Iterator edge(wire); edge.More(); edge.Next())
    if (edge.Value().Orientation() == TopAbs_FORWARD || edge.Value().Orientation() == TopAbs_REVERSED)
      all.push_back(TopoDS::Edge(edge.Value()));
  return along.size() == all.size() ? along : all;
}

VEXCell_var MakeFaceCell(VEXGeoFactory* factory, const TopoDS_Face& face) {
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  if (surface->IsKind(STANDARD_TYPE(Geom_Plane)))
    for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next()) // so that they are the same each time
      BRepLib::BuildPCurveForEdgeOnPlane(TopoDS::Edge(edge.Current()), face);
  const VEXFace_var cell = Introduce(factory, new VEXFace(VEXWrap(factory, surface)), face);
  const TopoDS_Wire outer = BRepTools::OuterWire(face);
  std::vector<TopoDS_Wire> wires;
  for (TopoDS_Iterator wire(face); wire.More(); wire.Next())
    if (wire.Value().ShapeType() == TopAbs_WIRE)
      wires.insert(wire.Value().IsSame(outer) ? wires.begin() : wires.end(), TopoDS::Wire(wire.Value()));
  std::vector<VEXEdge_var> edges;
  for (const TopoDS_Wire& wire : wires) {
    const auto loop = VEXVar<VEXLoop>::Take(new VEXLoop(wire.IsSame(outer)));
    factory->Adopt(loop);
    for (const TopoDS_Edge& edge : EdgesOfWire(wire, face)) {
      edges.emplace_back(VEXCellOf(factory, edge));
      loop->AddCell(edges.back(), 1, static_cast<short>((edge.Orientation() == TopAbs_REVERSED ? -1 : 1) * SenseOf(edges.back())));
    }
    cell->AddDomain(loop);
  }
  for (VEXEdge* edge : edges) { // each gets its curve on this surface
    edge->BordersChanged();
    edge->GetCurve();
    edge->ShapeSeen() = edge->GetChangeCount();
  }
  cell->ShapeSeen() = cell->GetChangeCount();
  return cell;
}

VEXDomain_var MakeShell(VEXGeoFactory* factory, const std::vector<TopoDS_Shape>& faces) {
  const VEXDomain_var shell = VEXDomain_var::Take(new VEXShell);
  factory->Adopt(shell);
  for (const TopoDS_Shape& face : faces) {
    const VEXCell_var cell = VEXCellOf(factory, face);
    shell->AddCell(cell, 1, static_cast<short>((face.Orientation() == TopAbs_REVERSED ? -1 : 1) * SenseOf(cell)));
  }
  return shell;
}

VEXCell_var MakeVolumeCell(VEXGeoFactory* factory, const TopoDS_Shape& solid) {
  std::vector<VEXDomain_var> shells;
  for (TopoDS_Iterator shell(solid); shell.More(); shell.Next()) {
    std::vector<TopoDS_Shape> faces;
    for (TopExp_Explorer face(shell.Value(), TopAbs_FACE); face.More(); face.Next())
      faces.push_back(face.Current());
    if (!faces.empty())
      shells.push_back(MakeShell(factory, faces));
  }
  const VEXVar<VEXVolume> cell = Introduce(factory, new VEXVolume(std::move(shells)), solid);
  cell->ShapeSeen() = cell->GetChangeCount();
  return cell;
}

/// Groups of pieces that hang together through a border, in the order in which they are first met.
std::vector<std::vector<TopoDS_Shape>> Connected(const std::vector<TopoDS_Shape>& pieces, TopAbs_ShapeEnum border) {
  std::vector<std::size_t> group(pieces.size());
  std::iota(group.begin(), group.end(), 0);
  const std::function<std::size_t(std::size_t)> root = [&](std::size_t i) { return group[i] == i ? i : group[i] = root(group[i]); };
  std::map<const void*, std::size_t> owner;
  for (std::size_t i = 0; i < pieces.size(); ++i)
    for (TopExp_Explorer part(pieces[i], border); part.More(); part.Next()) {
      const auto [place, isNew] = owner.emplace(part.Current().TShape().get(), i);
      const std::size_t a = root(place->second), b = root(i);
      group[std::max(a, b)] = std::min(a, b);
    }
  std::map<std::size_t, std::vector<TopoDS_Shape>> groups;
  for (std::size_t i = 0; i < pieces.size(); ++i)
    groups[root(i)].push_back(pieces[i]);
  std::vector<std::vector<TopoDS_Shape>> ordered;
  for (auto& [first, members] : groups)
    ordered.push_back(std::move(members));
  return ordered;
}

struct Link {
  TopoDS_Edge edge;
  bool forward; // along the chain
};

/// Edges one after the other, from a free end if there is one; what does not fit into the chain follows as it is.
std::vector<Link> Chain(std::vector<TopoDS_Shape> edges) {
  const auto ends = [](const TopoDS_Shape& edge) {
    TopoDS_Vertex first, last;
    TopExp::Vertices(TopoDS::Edge(edge), first, last, true);
    return std::pair<const void*, const void*>(first.TShape().get(), last.TShape().get());
  };
  std::map<const void*, int> uses;
  for (const TopoDS_Shape& edge : edges) {
    ++uses[ends(edge).first];
    ++uses[ends(edge).second];
  }
  // Best an edge that leaves a free end, then one that arrives there, then the first.
  auto start = std::find_if(edges.begin(), edges.end(), [&](const auto& edge) { return uses[ends(edge).first] == 1; });
  bool forward = true;
  if (start == edges.end()) {
    start = std::find_if(edges.begin(), edges.end(), [&](const auto& edge) { return uses[ends(edge).second] == 1; });
    forward = start == edges.end();
    if (forward)
      start = edges.begin();
  }
  std::vector<Link> chain;
  while (start != edges.end()) {
    chain.push_back({TopoDS::Edge(*start), forward});
    const void* at = forward ? ends(*start).second : ends(*start).first;
    edges.erase(start);
    start = std::find_if(edges.begin(), edges.end(), [&](const auto& edge) { return ends(edge).first == at; });
    forward = start != edges.end();
    if (!forward)
      start = std::find_if(edges.begin(), edges.end(), [&](const auto& edge) { return ends(edge).second == at; });
  }
  for (const TopoDS_Shape& edge : edges)
    chain.push_back({TopoDS::Edge(edge), true});
  return chain;
}

VEXDomain_var MakeWire(VEXGeoFactory* factory, const std::vector<TopoDS_Shape>& edges) {
  const VEXDomain_var wire = VEXDomain_var::Take(new VEXWire);
  factory->Adopt(wire);
  for (const Link& link : Chain(edges)) {
    const VEXEdge_var edge = VEXCellOf(factory, link.edge);
    const short along = (link.edge.Orientation() == TopAbs_REVERSED) == link.forward ? short(-1) : short(1);
    if (edge->GetUserCells().empty() && edge->GetDomains().empty())
      edge->SetSense(along); // an edge that stands only here takes the direction of its wire
    wire->AddCell(edge, 1, static_cast<short>(along * edge->GetSense()));
    edge->GetCurve();
    edge->ShapeSeen() = edge->GetChangeCount();
  }
  return wire;
}

std::vector<TopoDS_Shape> Pieces(const TopoDS_Shape& shape, TopAbs_ShapeEnum kind, TopAbs_ShapeEnum but) {
  std::vector<TopoDS_Shape> pieces;
  TopTools_MapOfShape seen;
  for (TopExp_Explorer piece(shape, kind, but); piece.More(); piece.Next())
    if (seen.Add(piece.Current()))
      pieces.push_back(piece.Current());
  return pieces;
}

} // namespace

TopoDS_Shape VEXShapeOf(const VEXKernelRef& ref, TopAbs_ShapeEnum kind) {
  TopoDS_Shape shape;
  switch (kind) {
  case TopAbs_VERTEX:
    shape = TopoDS_Vertex();
    break;
  case TopAbs_EDGE:
    shape = TopoDS_Edge();
    break;
  case TopAbs_FACE:
    shape = TopoDS_Face();
    break;
  default:
    break;
  }
  shape.TShape(Handle(TopoDS_TShape)(static_cast<TopoDS_TShape*>(ref.Get())));
  shape.Orientation(TopAbs_FORWARD);
  return shape;
}

TopoDS_Shape VEXShape(const VEXCell* cell) {
  return VEXGuard([&]() -> TopoDS_Shape {
    if (const auto* face = dynamic_cast<const VEXFace*>(cell)) {
      Follow(*face);
      return VEXShapeOf(cell->GetShape(), TopAbs_FACE);
    }
    if (const auto* edge = dynamic_cast<const VEXEdge*>(cell)) {
      Follow(*edge);
      return VEXShapeOf(cell->GetShape(), TopAbs_EDGE);
    }
    if (const auto* volume = dynamic_cast<const VEXVolume*>(cell)) {
      Follow(*volume);
      return VEXShapeOf(cell->GetShape(), TopAbs_SOLID);
    }
    const auto* vertex = static_cast<const VEXVertex*>(cell);
    if (!vertex->GetShape().Get()) { // vertices cost no kernel call until one is needed
      TopoDS_Vertex made;
      BRep_Builder().MakeVertex(made, VEXToKernel(vertex->GetMathPoint()), precision);
      const_cast<VEXVertex*>(vertex)->SetShape(VEXKernelRef(made.TShape().get()));
      if (VEXGeoFactory* home = vertex->GetHome())
        home->Adopt(const_cast<VEXVertex*>(vertex), made.TShape().get());
    }
    for (const VEXCell* edge : vertex->GetUserCells())
      Follow(static_cast<const VEXEdge&>(*edge));
    const TopoDS_Vertex shape = TopoDS::Vertex(VEXShapeOf(vertex->GetShape(), TopAbs_VERTEX));
    if (vertex->GetUserCells().empty())
      BRep_Builder().UpdateVertex(shape, VEXToKernel(vertex->GetMathPoint()), precision);
    return shape;
  });
}

TopoDS_Shape VEXShape(const VEXDomain* domain) {
  return VEXGuard([&]() -> TopoDS_Shape {
    BRep_Builder builder;
    TopoDS_Shape all;
    if (domain->GetDimension() == 1) {
      TopoDS_Wire wire;
      builder.MakeWire(wire);
      all = wire;
    } else if (domain->GetDimension() == 2) {
      TopoDS_Shell shell;
      builder.MakeShell(shell);
      all = shell;
    } else {
      TopoDS_Compound compound;
      builder.MakeCompound(compound);
      all = compound;
    }
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i) {
      const VEXCell* cell = domain->GetCell(i);
      builder.Add(all, VEXShape(cell).Oriented(Turn(domain->GetCellOrientation(i) * SenseOf(cell))));
    }
    return all;
  });
}

TopoDS_Shape VEXShape(const VEXBody* body) {
  if (body->GetNumberOfDomains() == 1)
    return VEXShape(body->GetDomain(1));
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    builder.Add(all, VEXShape(body->GetDomain(i)));
  return all;
}

VEXCell* VEXKnownCell(VEXGeoFactory* factory, const TopoDS_Shape& shape) {
  return shape.IsNull() ? nullptr : static_cast<VEXCell*>(factory->FindByKernel(shape.TShape().get()));
}

VEXCell_var VEXCellOf(VEXGeoFactory* factory, const TopoDS_Shape& given) {
  const TopoDS_Shape shape = given.Oriented(TopAbs_FORWARD);
  if (!shape.Location().IsIdentity())
    throw VEXError("A shape with a location cannot become a cell");
  if (VEXCell* known = VEXKnownCell(factory, shape))
    return known;
  switch (shape.ShapeType()) {
  case TopAbs_VERTEX:
    return Introduce(factory, new VEXVertex, shape);
  case TopAbs_EDGE:
    return MakeEdgeCell(factory, TopoDS::Edge(shape));
  case TopAbs_FACE:
    return MakeFaceCell(factory, TopoDS::Face(shape));
  case TopAbs_SOLID:
    return MakeVolumeCell(factory, shape);
  default:
    throw VEXError("Only vertices, edges, faces and solids are cells");
  }
}

std::vector<VEXDomain_var> VEXDomainsOf(VEXGeoFactory* factory, const TopoDS_Shape& shape) {
  std::vector<VEXDomain_var> domains;
  if (shape.IsNull())
    return domains;
  return VEXGuard([&] {
    for (const TopoDS_Shape& solid : Pieces(shape, TopAbs_SOLID, TopAbs_SHAPE)) {
      domains.push_back(VEXDomain_var::Take(new VEXDomain(3)));
      factory->Adopt(domains.back());
      domains.back()->AddCell(VEXCellOf(factory, solid));
    }
    for (const auto& faces : Connected(Pieces(shape, TopAbs_FACE, TopAbs_SOLID), TopAbs_EDGE))
      domains.push_back(MakeShell(factory, faces));
    for (const auto& edges : Connected(Pieces(shape, TopAbs_EDGE, TopAbs_FACE), TopAbs_VERTEX))
      domains.push_back(MakeWire(factory, edges));
    for (const TopoDS_Shape& vertex : Pieces(shape, TopAbs_VERTEX, TopAbs_EDGE)) {
      const VEXVertex_var cell = VEXCellOf(factory, vertex);
      cell->NeedOwnPoint();
      domains.push_back(VEXDomain_var::Take(new VEXVertexInVolume));
      factory->Adopt(domains.back());
      domains.back()->AddCell(cell);
    }
    return domains;
  });
}

VEXBody* VEXBodyOf(VEXGeoFactory* factory, const TopoDS_Shape& shape) {
  const std::vector<VEXDomain_var> domains = VEXDomainsOf(factory, shape);
  if (domains.empty())
    return nullptr;
  VEXBody* body = factory->CreateBody();
  for (VEXDomain* domain : domains)
    body->AddDomain(domain);
  return body;
}

void VEXReportHistory(VEXHDKJournalList* journal, VEXGeoFactory* factory, const std::vector<const VEXBody*>& inputs,
                      const VEXBody* result, const Handle(BRepTools_History)& history) {
  if (!journal || history.IsNull())
    return;
  const auto known = [&](const TopoDS_Shape& shape) -> VEXCell* {
    VEXCell* cell = VEXKnownCell(factory, shape);
    return cell && (!result || cell->BelongsTo(result)) ? cell : nullptr;
  };
  const auto report = [&](VEXHDKJournal::Type type, VEXCell* from, VEXCell* to) {
    VEXListPtrVEXGeometry first, last;
    first.Append(from);
    last.Append(to);
    journal->Report(type, first, last);
  };
  std::set<VEXCell*> done;
  for (const VEXBody* input : inputs)
    for (int dimension = 2; dimension >= 0; --dimension) {
      VEXListPtrVEXCell cells;
      input->GetAllCells(cells, dimension);
      for (VEXCell* cell : cells) {
        if (!done.insert(cell).second)
          continue;
        const TopoDS_Shape shape = VEXShape(cell);
        std::vector<VEXCell*> modified;
        for (const TopoDS_Shape& next : history->Modified(shape))
          if (VEXCell* to = known(next); to && to != cell && !std::count(modified.begin(), modified.end(), to))
            modified.push_back(to);
        for (VEXCell* to : modified)
          report(modified.size() > 1 ? VEXHDKJournal::Division : VEXHDKJournal::Modification, cell, to);
        for (const TopoDS_Shape& next : history->Generated(shape))
          if (VEXCell* to = known(next); to && to != cell)
            report(VEXHDKJournal::Creation, cell, to);
        if (result && cell->BelongsTo(result))
          journal->ReportKeeping(cell);
        else if (modified.empty() && history->IsRemoved(shape)) {
          VEXListPtrVEXGeometry gone;
          gone.Append(cell);
          journal->ReportDeletion(gone);
        }
      }
    }
}
