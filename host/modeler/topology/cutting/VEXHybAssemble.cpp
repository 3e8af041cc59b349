/*
 * Joins the sheets and wires of several bodies into one result. Run collects their faces and edges
 * in input order, drops doubles, sews the faces, joins the edges at their ends, rejoins parts of
 * one surface or curve if asked to, and finally adds the solids and points untouched. Each step
 * notes its replacements and removals in one shared history, so that an input cell can be followed
 * through all of them. Report turns this history into journal entries and therefore needs a Run
 * before it.
 */
#include "VEXHybAssemble.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepAdaptor_Curve.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <Geom2d_Line.hxx>
#include <IntTools_Context.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_DataMapOfShapeShape.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>

#include <array>
#include <optional>
#include <tuple>

#include "VEXEdgeShapes.h"
#include "VEXKernelBridge.h"

// Defined here so that the header needs no kernel type.
struct VEXHybAssemble::History {
  Handle(BRepTools_History) changes = new BRepTools_History;
};

VEXHybAssemble::VEXHybAssemble(VEXGeoFactory* factory, VEXTopData* data, const VEXListPtrVEXBody& bodies)
    : VEXTopOperator(factory, data), _tolerance(factory->GetResolution()) {
  for (VEXBody* body : bodies)
    if (body)
      _bodies.emplace_back(body);
}

namespace {

std::vector<TopoDS_Shape> Cells(const std::vector<VEXBody_var>& bodies, int dimension) {
  std::vector<TopoDS_Shape> shapes;
  for (const VEXBody* body : bodies)
    for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
      if (const VEXDomain* domain = body->GetDomain(i); domain->GetDimension() == dimension)
        for (TopExp_Explorer cell(VEXShape(domain), dimension == 2 ? TopAbs_FACE : TopAbs_EDGE); cell.More();
             cell.Next())
          shapes.push_back(cell.Current());
  return shapes;
}

/// Solids and points can't be joined: they stay as they are.
TopoDS_Shape WithOthers(const TopoDS_Shape& joined, const std::vector<VEXBody_var>& bodies) {
  TopoDS_Compound all;
  BRep_Builder().MakeCompound(all);
  BRep_Builder().Add(all, joined);
  for (const VEXBody* body : bodies)
    for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
      if (const VEXDomain* domain = body->GetDomain(i); domain->GetDimension() == 3 || domain->GetDimension() == 0)
        BRep_Builder().Add(all, VEXShape(domain));
  return all;
}

/// Places along the borders of a face, or along an edge.
std::vector<gp_Pnt> MarksOf(const TopoDS_Shape& shape) {
  std::vector<gp_Pnt> marks;
  // A degenerated edge has no curve in space to take places from.
  for (TopExp_Explorer edge(shape, TopAbs_EDGE); edge.More(); edge.Next())
    if (!BRep_Tool::Degenerated(TopoDS::Edge(edge.Current()))) {
      const BRepAdaptor_Curve curve(TopoDS::Edge(edge.Current()));
      const double low = curve.FirstParameter(), high = curve.LastParameter();
      // The middle comes first because edges with common ends often differ there, and Covers stops
      // at the first miss. For parameters 2 to 6 the places are at 4, 2, 6, 3 and 5.
      for (const double ratio : {0.5, 0.0, 1.0, 0.25, 0.75})
        marks.push_back(curve.Value(low + ratio * (high - low)));
    }
  return marks;
}

TopoDS_Shape CompoundOfEdges(const TopoDS_Shape& shape) {
  TopoDS_Compound edges;
  BRep_Builder().MakeCompound(edges);
  for (TopExp_Explorer edge(shape, TopAbs_EDGE); edge.More(); edge.Next())
    BRep_Builder().Add(edges, edge.Current());
  return edges;
}

/// Whether shapes lie one upon the other, whatever their directions.
class Doubles {
public:
  explicit Doubles(double tolerance) : _tolerance(tolerance) {}

  /// Notes a shape. True when another one like it is known.
  bool Add(const TopoDS_Shape& shape) {
    Bnd_Box box;
    BRepBndLib::Add(shape, box, false);
    // Shapes within the tolerance of each other must not be ruled out by their boxes.
    box.Enlarge(_tolerance);
    if (box.IsOpen()) // endless ones have no marks
      return false;
    // Both directions are needed. An edge from 0 to 1 lies wholly on one from 0 to 2, but the mark
    // at 2 misses the short one, so they are no doubles.
    for (const Known& known : _known)
      if (!known.box.IsOut(box) && Covers(known.shape, shape) && Covers(shape, known.shape))
        return true;
    // Only the first of several doubles is noted, and later ones are compared with that.
    _known.push_back({shape, box});
    return false;
  }

private:
  struct Known {
    TopoDS_Shape shape;
    Bnd_Box box;
  };

  bool Touches(const gp_Pnt& point, const TopoDS_Shape& shape) const {
    const BRepExtrema_DistShapeShape distance(BRepBuilderAPI_MakeVertex(point).Vertex(), shape);
    // A distance that could not be computed counts as a miss, so in doubt a shape is kept.
    return distance.IsDone() && distance.Value() <= _tolerance;
  }

  bool Covers(const TopoDS_Shape& one, const TopoDS_Shape& other) const {
    // Marks are held against the edges and not the whole face. A small face in the middle of a
    // large one would otherwise seem covered by it.
    const TopoDS_Shape edges = CompoundOfEdges(one);
    for (const gp_Pnt& mark : MarksOf(other))
      if (!Touches(mark, edges))
        return false;
    if (other.ShapeType() == TopAbs_EDGE)
      return true;
    gp_Pnt inside;
    gp_Pnt2d uv;
    const Handle(IntTools_Context) context = new IntTools_Context;
    // Equal outlines don't make equal faces: a disc and a half sphere can share their circle. So a
    // place inside the other face must lie on this one too; PointInFace returns 0 when it found
    // such a place.
    return BOPTools_AlgoTools3D::PointInFace(TopoDS::Face(other), inside, uv, context) == 0 && Touches(inside, one);
  }

  double _tolerance;
  std::vector<Known> _known;
};

/// Faces joined along their borders, in the order in which they came.
void Sew(const std::vector<TopoDS_Shape>& faces, double tolerance, TopoDS_Compound& all,
         const Handle(BRepTools_History) & changes) {
  BRepBuilderAPI_Sewing sewing(tolerance);
  for (const TopoDS_Shape& face : faces)
    if (TopExp_Explorer(face, TopAbs_EDGE).More()) // not an endless one
      sewing.Add(face);
  sewing.Perform();
  TopTools_DataMapOfShapeShape oriented; // how a face stands in the sewn shell
  // The faces are taken with the direction that they have in the sewn shape, where sewing may have
  // turned some over.
  for (TopExp_Explorer face(sewing.SewedShape(), TopAbs_FACE); face.More(); face.Next())
    oriented.Bind(face.Current().Oriented(TopAbs_FORWARD), face.Current());
  for (const TopoDS_Shape& face : faces) {
    TopoDS_Shape now = sewing.ModifiedSubShape(face);
    // Endless faces, which were not given to the sewing, end up here as well and go in unchanged.
    if (now.IsNull() || !oriented.IsBound(now.Oriented(TopAbs_FORWARD))) { // it may also be smaller than the tolerance
      BRep_Builder().Add(all, face);
      continue;
    }
    now = oriented.Find(now.Oriented(TopAbs_FORWARD));
    // Faces go in singly, in input order, and not as the sewn shell. The edges that they now share
    // still connect them.
    BRep_Builder().Add(all, now);
    if (!now.IsSame(face))
      changes->AddModified(face, now);
    // Borders replaced by a common edge are noted too, so that the edges of the inputs can be
    // followed as well as the faces.
    for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next())
      if (const TopoDS_Shape joined = sewing.ModifiedSubShape(edge.Current());
          !joined.IsNull() && !joined.IsSame(edge.Current()))
        changes->AddModified(edge.Current(), joined);
  }
}

/// What lies upon another one goes.
void DropDoubles(std::vector<TopoDS_Shape>& shapes, double tolerance, const Handle(BRepTools_History) & changes) {
  Doubles doubles(tolerance);
  std::erase_if(shapes, [&](const TopoDS_Shape& shape) {
    const bool isDouble = doubles.Add(shape);
    if (isDouble)
      changes->Remove(shape);
    return isDouble;
  });
}

/// By how much the parameters of an edge rise when it goes on after another one on the same curves; nothing when it
/// doesn't.
std::optional<double> FindRise(const TopoDS_Edge& first, const TopoDS_Edge& second) {
  // Lists what an edge lies on: its curve in space and its curves on surfaces, by identity. Lines
  // on a surface are compared by position and direction instead. The list is sorted because two
  // edges may hold the same curves in different order.
  const auto carriers = [](const TopoDS_Edge& edge) {
    std::vector<std::tuple<const void*, const void*, std::array<double, 4>>> curves;
    for (const Handle(BRep_CurveRepresentation) & carried : Handle(BRep_TEdge)::DownCast(edge.TShape())->Curves())
      if (carried->IsCurve3D() && !carried->Curve3D().IsNull())
        curves.push_back({carried->Curve3D().get(), nullptr, {}});
      else if (const auto line = Handle(Geom2d_Line)::DownCast(
                   carried->IsCurveOnSurface() ? carried->PCurve() : Handle(Geom2d_Curve)())) // each edge has its own
        curves.push_back({nullptr,
                          carried->Surface().get(),
                          {line->Location().X(), line->Location().Y(), line->Direction().X(), line->Direction().Y()}});
      else if (carried->IsCurveOnSurface())
        curves.push_back({carried->PCurve().get(), carried->Surface().get(), {}});
    std::sort(curves.begin(), curves.end());
    return curves;
  };
  const auto ofFirst = carriers(first);
  if (ofFirst.empty() || ofFirst != carriers(second))
    return std::nullopt;
  double low, high, next, last;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(first, low, high);
  BRep_Tool::Range(second, next, last);
  // The span is negative when the second edge starts over on a closed curve, hence the absolute
  // value below. For parts 0 to 2 and 2 to 5 the ends meet at 2 and the rise is 0.
  const double near = 1e-9 * (last - low);
  if (std::abs(next - high) <= std::abs(near))
    return 0;
  // On a circle, a part from 3 to 6.283 is followed by one from 0 to 1. Its parameters must rise
  // by the period of 6.283 to go on from there.
  if (!curve.IsNull() && curve->IsPeriodic() && std::abs(next + curve->Period() - high) <= 1e-9 * curve->Period())
    return curve->Period();
  return std::nullopt;
}

/// Parts of one surface become one face.
TopoDS_Shape RejoinFaces(const TopoDS_Shape& shape, const Handle(BRepTools_History) & changes) {
  // Unifies faces but not edges, which RejoinEdges handles by its own rule.
  ShapeUpgrade_UnifySameDomain unify(shape, false, true, false);
  TopTools_IndexedDataMapOfShapeListOfShape facesAt;
  TopExp::MapShapesAndUniqueAncestors(shape, TopAbs_EDGE, TopAbs_FACE, facesAt);
  // Faces merge only if they refer to the same surface object. An edge between two separate
  // surfaces is kept, even if these happen to coincide.
  for (int i = 1; i <= facesAt.Extent(); ++i)
    if (facesAt(i).Extent() == 2 &&
        BRep_Tool::Surface(TopoDS::Face(facesAt(i).First())) != BRep_Tool::Surface(TopoDS::Face(facesAt(i).Last())))
      unify.KeepShape(facesAt.FindKey(i));
  unify.Build();
  changes->Merge(unify.History());
  return unify.Shape();
}

/// Parts of one curve become one edge where nothing else ends between them.
TopoDS_Shape RejoinEdges(TopoDS_Shape shape, const Handle(BRepTools_History) & changes) {
  // Each join rebuilds the shape and makes the map of vertices stale, so the search starts again.
  // Every join uses up a vertex, which ends the loop: three parts in a row take two joins and a
  // last round that finds nothing.
  for (bool isDone = false; !isDone;) {
    isDone = true;
    TopTools_IndexedDataMapOfShapeListOfShape edgesAt;
    TopExp::MapShapesAndUniqueAncestors(shape, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
    for (int i = 1; i <= edgesAt.Extent() && isDone; ++i) {
      // Where a third edge ends, the vertex is still needed. A closed edge counts once at its
      // vertex, so a ring joined from two halves is left alone.
      if (edgesAt(i).Extent() != 2)
        continue;
      // Set forward, so that first and last vertex follow the rising parameters of the curve.
      TopoDS_Edge first = TopoDS::Edge(edgesAt(i).First().Oriented(TopAbs_FORWARD)),
                  second = TopoDS::Edge(edgesAt(i).Last().Oriented(TopAbs_FORWARD));
      // The map gives the two edges in no particular order along the curve. If the second doesn't
      // go on from the first at this vertex, the opposite order is tried, and the check below
      // decides on it.
      if (!TopExp::LastVertex(first).IsSame(edgesAt.FindKey(i)) || !FindRise(first, second))
        std::swap(first, second);
      const std::optional<double> rise = FindRise(first, second);
      if (!rise || !TopExp::LastVertex(first).IsSame(edgesAt.FindKey(i)))
        continue;
      double low, high, next, last;
      BRep_Tool::Range(first, low, high);
      BRep_Tool::Range(second, next, last);
      TopoDS_Edge whole = TopoDS::Edge(first.EmptyCopied());
      BRep_Builder builder;
      builder.Add(whole, TopExp::FirstVertex(first).Oriented(TopAbs_FORWARD));
      builder.Add(whole, TopExp::LastVertex(second).Oriented(TopAbs_REVERSED));
      // Parts from 3 to 6.283 and from 0 to 1, with a rise of 6.283, give one edge from 3 to
      // 7.283.
      builder.Range(whole, low, last + *rise);
      BRepTools_ReShape reshape;
      reshape.Replace(first, whole);
      reshape.Remove(second);
      shape = reshape.Apply(shape);
      const Handle(BRepTools_History) step = reshape.History();
      // The reshape knows the second edge as removed. Naming the whole as its successor lets both
      // parts be followed to it.
      step->AddModified(second, whole);
      changes->Merge(step);
      isDone = false;
    }
  }
  return shape;
}

} // namespace

int VEXHybAssemble::Run() {
  // A fresh history for each run, so that replacements of an earlier one don't mix in.
  _history = std::make_shared<History>();
  VEXGuard([this] {
    TopoDS_Compound all;
    BRep_Builder().MakeCompound(all);
    std::vector<TopoDS_Shape> faces = Cells(_bodies, 2), edges = Cells(_bodies, 1);
    // Doubles go before the joining, so that a border isn't offered to the sewing by two faces in
    // the same place.
    if (_suppress)
      DropDoubles(faces, _tolerance, _history->changes);
    DropDoubles(edges, _tolerance, _history->changes);
    if (!faces.empty())
      Sew(faces, _tolerance, all, _history->changes);
    if (!edges.empty())
      VEXJoinEnds(edges, _tolerance, all, _history->changes);
    TopoDS_Shape result = all;
    if (_simplify) {
      // Faces come before edges. Where two rectangles meet, three edges end at a corner of their
      // common border; once that border is gone, two remain and can be joined.
      if (!faces.empty())
        result = RejoinFaces(all, _history->changes);
      result = RejoinEdges(result, _history->changes);
    }
    // Added after the rejoining, which would otherwise change the edges of solids too.
    result = WithOthers(result, _bodies);
    VEXBody* body = VEXBodyOf(GetFactory(), result);
    if (!body)
      throw VEXError("There is nothing to assemble");
    SetResult(body);
  });
  return 0;
}

void VEXHybAssemble::Report(VEXHDKJournalList* journal) {
  std::vector<const VEXBody*> inputs(_bodies.begin(), _bodies.end());
  VEXReportHistory(journal, GetFactory(), inputs, Result(), _history->changes);
}

VEXHybAssemble* VEXCreateTopAssemble(VEXGeoFactory* factory, VEXTopData* data, VEXListPtrVEXBody& bodies) {
  return new VEXHybAssemble(factory, data, bodies);
}
