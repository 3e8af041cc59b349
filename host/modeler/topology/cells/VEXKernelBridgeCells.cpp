/*
 * Turns kernel shapes into cells, domains and bodies. FindOrMake asks the factory for the cell of
 * a TShape and makes one only if there is none, going down from solid to vertex, so shapes that
 * share a border get cells that share it too. Edges are made without curves; these follow through
 * Members, once the faces around the edge are in place, or from the edge's own shape if it stands
 * free. At the end the cells are marked as written, so that VEXShape does not rebuild the shapes
 * they came from.
 */
#include "VEXKernelBridge.h"

#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include <algorithm>
#include <map>

#include "VEXCurvesInSpace.h"
#include "VEXEdgeParts.h"
#include "VEXTouchingGroups.h"

// From shapes to cells.

namespace {

// Declared ahead because the makers below call it for their borders and it calls them.
VEXCell_var FindOrMake(VEXGeoFactory*, const TopoDS_Shape&);

/// For new cells: known to the factory, standing for the shape.
template <class T> VEXVar<T> Introduce(VEXGeoFactory* factory, T* made, const TopoDS_Shape& shape) {
  // Take makes the new cell held from the start. Volumes pass all branches below, as they get no
  // tolerance here.
  const auto cell = VEXVar<T>::Take(made);
  if constexpr (std::is_same_v<T, VEXVertex>)
    cell->SetTolerance(BRep_Tool::Tolerance(TopoDS::Vertex(shape)));
  else if constexpr (std::is_same_v<T, VEXEdge>)
    cell->SetTolerance(BRep_Tool::Tolerance(TopoDS::Edge(shape)));
  else if constexpr (std::is_same_v<T, VEXFace>)
    cell->SetTolerance(BRep_Tool::Tolerance(TopoDS::Face(shape)));
  // Once adopted under its TShape, the cell is found by the next FindOrMake, which is what keeps a
  // shared border single.
  factory->Adopt(cell, shape.TShape().get());
  cell->SetShape(VEXKernelRef(shape.TShape().get()));
  return cell;
}

VEXCell_var MakeEdgeCell(VEXGeoFactory* factory, const TopoDS_Edge& edge) {
  TopoDS_Vertex atLow, atHigh;
  // The first vertex is the forward one, which sits at the low parameter; the shape's own
  // orientation is not regarded.
  TopExp::Vertices(edge, atLow, atHigh);
  if (atLow.IsNull() || atHigh.IsNull())
    throw VEXError("An edge without ends cannot be used");
  double low, high;
  BRep_Tool::Range(edge, low, high);
  // On a closed edge both ends have one TShape, so the second call finds the cell that the first
  // one made.
  const VEXVertex_var first = FindOrMake(factory, atLow), last = FindOrMake(factory, atHigh);
  return Introduce(factory, new VEXEdge(first, last, low, high), edge);
}

/// The curves that an edge is to have.
class Members {
public:
  // The edge must already have its shape. The list of carried curves is a reference into the
  // TShape, so a change to it changes the shape for everyone who uses it.
  explicit Members(VEXEdge* edge)
      : _edge(edge), _shape(TopoDS::Edge(VEXShapeOf(edge->GetShape(), TopAbs_EDGE))),
        _carried(Handle(BRep_TEdge)::DownCast(_shape.TShape())->ChangeCurves()) {}

  /// One for each time that a face passes the edge.
  void AddThoseOfFaces() {
    // A seam stands twice in its loop, once each way, and so brings two curves. Orientation times
    // sense restores the kernel's direction: a reversed edge of sense -1 is stored as 1, and 1
    // times -1 is below 0, hence passed backwards.
    for (const VEXDomain* domain : _edge->GetDomains())
      if (auto* face = dynamic_cast<VEXFace*>(domain->GetOwner()))
        for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
          if (domain->GetCell(i) == _edge)
            AddThatOf(face, domain->GetCellOrientation(i) * _edge->GetSense() > 0);
  }
  /// What a free edge was laid on, else what it was made from.
  void AddFreeOnes() {
    // Curves at a moved surface are passed over, since wrapping the surface alone would lose its
    // location.
    for (const Handle(BRep_CurveRepresentation) & carried : _carried)
      if (carried->IsCurveOnSurface() && carried->Location().IsIdentity())
        Add(Take(carried->PCurve(), VEXWrap(_edge->GetHome(), carried->Surface())));
    // The curve in space is a fallback, used only if the loop above added nothing.
    double low, high;
    if (const Handle(Geom_Curve) curve = BRep_Tool::Curve(_shape, low, high); _curves.empty() && !curve.IsNull())
      Add(VEXWrap(_edge->GetHome(), curve));
  }
  bool IsEmpty() const { return _curves.empty(); }

  void Give() const {
    VEXListPtrVEXCurve members;
    for (const VEXCurve_var& curve : _curves)
      members.Append(curve);
    // An edge that has exactly these curves already is left untouched; an empty list never takes
    // its curves away.
    if (!IsEmpty() && !HasEdgeThese())
      _edge->SetMembers(members, _backwards);
    double low, high;
    // The shape's curve in space is handed on with its range and tolerance, tied to the first
    // member, if that one lies on a surface.
    if (const Handle(Geom_Curve) space = BRep_Tool::Curve(_shape, low, high); !IsEmpty() && !space.IsNull())
      if (const auto* on = dynamic_cast<VEXPCurve*>(static_cast<VEXCurve*>(_curves[0])))
        VEXCurvesInSpace::Keep(on, {space, low, high, BRep_Tool::Tolerance(_shape)});
  }

private:
  // Two passes can bring the same curve, for instance in faces on one surface; it is to be a
  // member once.
  void Add(const VEXCurve_var& curve) {
    if (!std::count(_curves.begin(), _curves.end(), curve))
      _curves.push_back(curve);
  }

  /// The edge's own, as the kernel may have put another one into the shape; on a seam only the shape tells them apart.
  void AddThatOf(VEXFace* face, bool isPassedForwards) {
    const TopoDS_Face on = TopoDS::Face(VEXShapeOf(face->GetShape(), TopAbs_FACE));
    // On a seam the kernel picks one of two curves by the orientation of the edge, so the edge is
    // turned the way the face passes it.
    const TopoDS_Edge passed = TopoDS::Edge(_shape.Oriented(isPassedForwards ? TopAbs_FORWARD : TopAbs_REVERSED));
    VEXCurve_var curve = _edge->FindCurve(face->GetSurface(), isPassedForwards);
    double low, high;
    // The shape is asked if the edge has no curve on this surface yet, and always on a seam. If it
    // has none either, a curve found before stays.
    if (!curve || BRep_Tool::IsClosed(passed, on))
      if (const Handle(Geom2d_Curve) carried = BRep_Tool::CurveOnSurface(passed, on, low, high); !carried.IsNull())
        curve = Take(carried, face->GetSurface());
    if (!curve)
      return;
    Add(curve);
    if (!isPassedForwards)
      _backwards.push_back(curve);
  }

  /// Edges that were split from one share its lines: whoever comes later gets a line of its own, in its shape as well.
  VEXCurve_var Take(const Handle(Geom2d_Curve) & common, VEXSurface* surface) const {
    // The line that comes back is either the known one, and then the shape needs no change, or
    // another for this edge alone.
    const VEXPCurve_var known = VEXWrap(_edge->GetHome(), common, surface);
    const VEXCurve_var own = VEXLineOf(_edge, known);
    for (const Handle(BRep_CurveRepresentation) & carried : _carried) {
      if (own == known || !carried->IsCurveOnSurface() || carried->Surface() != VEXKernelSurface(surface))
        continue;
      // The shape has to name the new line too, or a later look into it would bring the shared one
      // back. Seams hold a second curve, which is compared separately below.
      if (carried->PCurve() == common)
        carried->PCurve(VEXKernelCurve2d(own));
      if (carried->IsCurveOnClosedSurface() && carried->PCurve2() == common)
        carried->PCurve2(VEXKernelCurve2d(own));
    }
    return own;
  }

  // Walks both lists in step, so the order counts as well as the direction of each curve.
  bool HasEdgeThese() const {
    const VEXEdgeCurve* present = _edge->GetCurve();
    VEXCurve* member = present ? present->GetNext() : nullptr;
    for (const VEXCurve_var& curve : _curves) {
      const bool isBackwards = std::count(_backwards.begin(), _backwards.end(), curve) > 0;
      if (member != curve || _edge->IsPassedBackwards(member) != isBackwards)
        return false;
      member = present->GetNext(member);
    }
    // Members left over mean a difference: an edge with A and B does not match a wanted A alone.
    return !member;
  }

  VEXEdge* _edge;
  TopoDS_Edge _shape;
  BRep_ListOfCurveRepresentation& _carried;
  std::vector<VEXCurve_var> _curves;
  std::vector<const VEXCurve*> _backwards;
};

/// An edge that stands alone gets its curves from its shape.
void NeedCurves(VEXEdge* edge) {
  // An edge that has curves keeps them, so calling this again does no harm.
  if (edge->GetCurve())
    return;
  Members members(edge);
  members.AddFreeOnes();
  members.Give();
}

// The explorer follows the connections but can stop early in a wire with gaps or odd branches. If
// it finds 4 of 5 edges, all 5 are taken in the order in which they are stored.
std::vector<TopoDS_Edge> EdgesOfWire(const TopoDS_Wire& wire, const TopoDS_Face& face) {
  std::vector<TopoDS_Edge> along, all;
  for (BRepTools_WireExplorer edge(wire, face); edge.More(); edge.Next())
    along.push_back(edge.Current());
  // Internal and external edges bound nothing and are left out.
  for (TopoDS_Iterator edge(wire); edge.More(); edge.Next())
    if (edge.Value().Orientation() == TopAbs_FORWARD || edge.Value().Orientation() == TopAbs_REVERSED)
      all.push_back(TopoDS::Edge(edge.Value()));
  return along.size() == all.size() ? along : all;
}

VEXCell_var MakeFaceCell(VEXGeoFactory* factory, const TopoDS_Face& face) {
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  // The kernel lets edges on a plane go without a stored curve and computes one on request.
  if (surface->IsKind(STANDARD_TYPE(Geom_Plane)))
    for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next()) // so that they are the same each time
      BRepLib::BuildPCurveForEdgeOnPlane(TopoDS::Edge(edge.Current()), face);
  const VEXFace_var cell = Introduce(factory, new VEXFace(VEXWrap(factory, surface)), face);
  const TopoDS_Wire outer = BRepTools::OuterWire(face);
  std::vector<TopoDS_Wire> wires;
  // The outer wire goes to the front and others to the back: hole, outer, hole becomes outer,
  // hole, hole.
  for (TopoDS_Iterator wire(face); wire.More(); wire.Next())
    if (wire.Value().ShapeType() == TopAbs_WIRE)
      wires.insert(wire.Value().IsSame(outer) ? wires.begin() : wires.end(), TopoDS::Wire(wire.Value()));
  std::vector<VEXEdge_var> edges;
  for (const TopoDS_Wire& wire : wires) {
    const auto loop = VEXVar<VEXLoop>::Take(new VEXLoop(wire.IsSame(outer)));
    factory->Adopt(loop);
    for (const TopoDS_Edge& edge : EdgesOfWire(wire, face)) {
      edges.emplace_back(FindOrMake(factory, edge));
      // Kernel orientation is against the geometry, the loop's against the cell, so the sense is
      // multiplied in: reversed with sense -1 gives 1. VEXShape of a domain undoes this with the
      // same product.
      loop->AddCell(edges.back(), 1,
                    static_cast<short>((edge.Orientation() == TopAbs_REVERSED ? -1 : 1) * VEXSenseOf(edges.back())));
    }
    cell->AddDomain(loop);
  }
  // Has to wait until all loops belong to the face, because the way from an edge to its surface
  // leads through the owner of its domains. Edges known from earlier faces collect the curves of
  // those again.
  for (VEXEdge* edge : edges) { // each gets its curve on this surface
    Members members(edge);
    members.AddThoseOfFaces();
    members.Give();
    NeedCurves(edge);
  }
  return cell;
}

// Faces that are known already are reused, so two shells can share one; each shell keeps its own
// orientation of it.
VEXDomain_var MakeShell(VEXGeoFactory* factory, const std::vector<TopoDS_Shape>& faces) {
  const VEXDomain_var shell = VEXDomain_var::Take(new VEXShell);
  factory->Adopt(shell);
  for (const TopoDS_Shape& face : faces) {
    const VEXCell_var cell = FindOrMake(factory, face);
    shell->AddCell(cell, 1, static_cast<short>((face.Orientation() == TopAbs_REVERSED ? -1 : 1) * VEXSenseOf(cell)));
  }
  return shell;
}

// Shells without faces are left out. The faces come from an explorer, which works the shell's
// orientation into theirs.
VEXCell_var MakeVolumeCell(VEXGeoFactory* factory, const TopoDS_Shape& solid) {
  std::vector<VEXDomain_var> shells;
  for (TopoDS_Iterator shell(solid); shell.More(); shell.Next()) {
    std::vector<TopoDS_Shape> faces;
    for (TopExp_Explorer face(shell.Value(), TopAbs_FACE); face.More(); face.Next())
      faces.push_back(face.Current());
    if (!faces.empty())
      shells.push_back(MakeShell(factory, faces));
  }
  return Introduce(factory, new VEXVolume(std::move(shells)), solid);
}

/// Groups of pieces that hang together through a border, in the order in which they are first met.
std::vector<std::vector<TopoDS_Shape>> Connected(const std::vector<TopoDS_Shape>& pieces, TopAbs_ShapeEnum border) {
  // Borders are compared by TShape, whatever their orientation. Faces are grouped by edges, so two
  // that meet only in a vertex end up in different shells.
  return VEXTouchingGroups<std::vector<TopoDS_Shape>>(pieces, [&](const TopoDS_Shape& piece, auto add) {
    for (TopExp_Explorer part(piece, border); part.More(); part.Next())
      add(part.Current().TShape().get());
  });
}

struct Link {
  TopoDS_Edge edge;
  bool forward; // along the chain
};

/// Edges one after the other, from a free end if there is one; what does not fit into the chain follows as it is.
std::vector<Link> Chain(std::vector<TopoDS_Shape> edges) {
  // Ends in the direction of the oriented edge: a reversed one starts at its high end.
  const auto ends = [](const TopoDS_Shape& edge) {
    TopoDS_Vertex first, last;
    TopExp::Vertices(TopoDS::Edge(edge), first, last, true);
    return std::pair<const void*, const void*>(first.TShape().get(), last.TShape().get());
  };
  // Counts how many edge ends meet at each vertex. A count of 1 marks a free end; a closed edge
  // counts its vertex twice and so has none.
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
    // The vertex to go on from is read before the edge is erased, as erasing invalidates start.
    // After A to B, an edge C to B is taken against its direction and the chain goes on from C.
    const void* at = forward ? ends(*start).second : ends(*start).first;
    edges.erase(start);
    // An edge that leaves this vertex is preferred; one that arrives there is turned round. If
    // there is neither, start is at the end and the chain stops.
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
    const VEXEdge_var edge = FindOrMake(factory, link.edge);
    // Compares the chain's direction with the edge's geometry. Forward along the chain gives 1,
    // reversed along it -1, and reversed but passed backwards 1 again.
    const short along = (link.edge.Orientation() == TopAbs_REVERSED) == link.forward ? short(-1) : short(1);
    // Has to be asked before AddCell, which puts the edge into this wire. With the sense set to
    // along, the product below is 1.
    if (edge->GetUserCells().empty() && edge->GetDomains().empty())
      edge->SetSense(along); // an edge that stands only here takes the direction of its wire
    wire->AddCell(edge, 1, static_cast<short>(along * edge->GetSense()));
    NeedCurves(edge);
  }
  return wire;
}

VEXCell_var FindOrMake(VEXGeoFactory* factory, const TopoDS_Shape& given) {
  // Orientation belongs to the use of a shape, not to the cell, so callers keep it in their
  // domains.
  const TopoDS_Shape shape = given.Oriented(TopAbs_FORWARD);
  // Cells are looked up by TShape alone, so two placements of one shape would fall together.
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

// Matching counts tell VEXShape that nothing needs writing. The borders are marked too, as each is
// checked on its own.
void MarkAsWritten(const VEXCell* cell) {
  for (const auto& border : cell->GetBorders())
    MarkAsWritten(border.cell);
  cell->ShapeSeen() = cell->GetChangeCount();
}

// Finds shapes of one kind that are not inside the other, so faces without solids are the free
// ones; TopAbs_SHAPE excludes nothing. The map ignores orientation, so a shared piece comes once,
// as it was first met.
std::vector<TopoDS_Shape> Pieces(const TopoDS_Shape& shape, TopAbs_ShapeEnum kind, TopAbs_ShapeEnum but) {
  std::vector<TopoDS_Shape> pieces;
  TopTools_MapOfShape seen;
  for (TopExp_Explorer piece(shape, kind, but); piece.More(); piece.Next())
    if (seen.Add(piece.Current()))
      pieces.push_back(piece.Current());
  return pieces;
}

} // namespace

VEXCell* VEXKnownCell(VEXGeoFactory* factory, const TopoDS_Shape& shape) {
  return shape.IsNull() ? nullptr : static_cast<VEXCell*>(factory->FindByKernel(shape.TShape().get()));
}

// A known cell is returned as it stands, without new curves or marks.
VEXCell_var VEXCellOf(VEXGeoFactory* factory, const TopoDS_Shape& shape) {
  if (VEXCell* known = VEXKnownCell(factory, shape))
    return known;
  const VEXCell_var cell = FindOrMake(factory, shape);
  if (auto* edge = dynamic_cast<VEXEdge*>(static_cast<VEXCell*>(cell)))
    NeedCurves(edge);
  // After the curves are given, so that the count recorded includes that change.
  MarkAsWritten(cell);
  return cell;
}

// Solids come first, then shells of free faces, wires of free edges and single vertices. Each step
// leaves out what an earlier kind contains, so a face of a solid makes no shell of its own.
std::vector<VEXDomain_var> VEXDomainsOf(VEXGeoFactory* factory, const TopoDS_Shape& shape) {
  std::vector<VEXDomain_var> domains;
  if (shape.IsNull())
    return domains;
  return VEXGuard([&] {
    for (const TopoDS_Shape& solid : Pieces(shape, TopAbs_SOLID, TopAbs_SHAPE)) {
      if (!TopExp_Explorer(solid, TopAbs_FACE).More())
        continue; // nothing is in it
      domains.push_back(VEXDomain_var::Take(new VEXDomain(3)));
      factory->Adopt(domains.back());
      domains.back()->AddCell(FindOrMake(factory, solid));
    }
    for (const auto& faces : Connected(Pieces(shape, TopAbs_FACE, TopAbs_SOLID), TopAbs_EDGE))
      domains.push_back(MakeShell(factory, faces));
    for (const auto& edges : Connected(Pieces(shape, TopAbs_EDGE, TopAbs_FACE), TopAbs_VERTEX))
      domains.push_back(MakeWire(factory, edges));
    for (const TopoDS_Shape& vertex : Pieces(shape, TopAbs_VERTEX, TopAbs_EDGE)) {
      const VEXVertex_var cell = FindOrMake(factory, vertex);
      cell->NeedOwnPoint();
      domains.push_back(VEXDomain_var::Take(new VEXVertexInVolume));
      factory->Adopt(domains.back());
      domains.back()->AddCell(cell);
    }
    for (const VEXDomain* domain : domains) // later faces have changed the borders of earlier ones
      for (const VEXCell* cell : domain->Collect(-1))
        cell->ShapeSeen() = cell->GetChangeCount();
    return domains;
  });
}

VEXBody* VEXBodyOf(VEXGeoFactory* factory, const TopoDS_Shape& shape) {
  const std::vector<VEXDomain_var> domains = VEXDomainsOf(factory, shape);
  // Checked before the body is created, so an empty shape leaves none behind in the factory.
  if (domains.empty())
    return nullptr;
  VEXBody* body = factory->CreateBody();
  for (VEXDomain* domain : domains)
    body->AddDomain(domain);
  return body;
}
