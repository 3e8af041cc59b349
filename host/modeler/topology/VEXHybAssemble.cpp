/*
 * Joins the faces and wires of several bodies into one body. Faces are sewn along their borders,
 * edges are tied together by common vertices, and both end in one compound that can then be
 * simplified. Each step writes what it replaced into one kernel history, from which Report tells
 * the journal how input cells became cells of the result. Report therefore needs a Run before it.
 */
#include "VEXHybAssemble.h"

#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_DataMapOfShapeShape.hxx>
#include <TopoDS.hxx>

#include "VEXKernelBridge.h"

// Made anew by each Run, so that no changes of an earlier one are reported.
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

// The dimension is that of the domain: asked for 1 it gives the edges of wires, not those that
// border faces. Domains of points are not asked for by Run.
std::vector<TopoDS_Shape> Cells(const std::vector<VEXBody_var>& bodies, int dimension) {
  std::vector<TopoDS_Shape> shapes;
  for (const VEXBody* body : bodies)
    for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
      if (const VEXDomain* domain = body->GetDomain(i); domain->GetDimension() == dimension)
        for (TopExp_Explorer cell(VEXShape(domain), dimension == 2 ? TopAbs_FACE : TopAbs_EDGE); cell.More(); cell.Next())
          shapes.push_back(cell.Current());
  return shapes;
}

/// Faces joined along their borders, in the order in which they came.
void Sew(const std::vector<TopoDS_Shape>& faces, double tolerance, TopoDS_Compound& all, const Handle(BRepTools_History)& changes) {
  BRepBuilderAPI_Sewing sewing(tolerance);
  for (const TopoDS_Shape& face : faces)
    sewing.Add(face);
  sewing.Perform();
  // The sewing may turn faces round so that neighbours agree. The shape that it answers for a
  // single face does not tell this, so the orientation is looked up in the sewn result.
  TopTools_DataMapOfShapeShape oriented; // how a face stands in the sewn shell
  for (TopExp_Explorer face(sewing.SewedShape(), TopAbs_FACE); face.More(); face.Next())
    oriented.Bind(face.Current().Oriented(TopAbs_FORWARD), face.Current());
  // Walks the input, not the sewn shape, since that is what keeps the order.
  for (const TopoDS_Shape& face : faces) {
    const TopoDS_Shape now = sewing.ModifiedSubShape(face), key = now.Oriented(TopAbs_FORWARD);
    BRep_Builder().Add(all, oriented.IsBound(key) ? oriented.Find(key) : now);
    // IsSame disregards orientation, so a face that was merely turned does not count as modified.
    if (!now.IsSame(face))
      changes->AddModified(face, now);
    for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next())
      if (const TopoDS_Shape joined = sewing.ModifiedSubShape(edge.Current()); !joined.IsSame(edge.Current()))
        changes->AddModified(edge.Current(), joined);
  }
}

/// Edges whose ends touch share a vertex.
void Chain(const std::vector<TopoDS_Shape>& edges, double tolerance, bool dropDoubles, TopoDS_Compound& all, const Handle(BRepTools_History)& changes) {
  // Works in two passes: first all vertices are matched, then the edges are rebuilt, so that each
  // edge meets the full set of replacements.
  BRep_Builder builder;
  std::vector<TopoDS_Vertex> corners;
  BRepTools_ReShape reshape;
  for (const TopoDS_Shape& edge : edges)
    for (TopExp_Explorer end(edge, TopAbs_VERTEX); end.More(); end.Next()) {
      const TopoDS_Vertex vertex = TopoDS::Vertex(end.Current().Oriented(TopAbs_FORWARD));
      const gp_Pnt point = BRep_Tool::Pnt(vertex);
      // An end is measured against the first vertex of a corner, not the nearest one joined to it.
      // With a tolerance of 0.001 and ends at 0, 0.0008 and 0.0016 on a line, the second joins the
      // first and the third starts a corner of its own.
      const auto near = std::find_if(corners.begin(), corners.end(), [&](const TopoDS_Vertex& other) { return BRep_Tool::Pnt(other).Distance(point) <= tolerance; });
      if (near == corners.end()) {
        corners.push_back(vertex);
      } else if (!near->IsSame(vertex) && !reshape.IsRecorded(vertex)) {
        TopoDS_Vertex shared = *near;
        // The vertex that stays must reach the end it takes over: at a distance of 0.0008 its
        // tolerance becomes at least 0.0008001. The copy shares its data with the entry in
        // corners.
        builder.UpdateVertex(shared, BRep_Tool::Pnt(shared).Distance(point) + 1e-7);
        reshape.Replace(vertex, shared);
        changes->AddModified(vertex, shared);
      }
    }
  std::vector<gp_Pnt> middles;
  for (const TopoDS_Shape& edge : edges) {
    double low, high;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(edge), low, high);
    // Doubles are told by the point at the middle parameter alone, and the first edge there stays.
    // Edges without a curve in space have no such point and pass through.
    if (dropDoubles && !curve.IsNull()) {
      const gp_Pnt middle = curve->Value((low + high) / 2);
      if (std::any_of(middles.begin(), middles.end(), [&](const gp_Pnt& other) { return other.Distance(middle) <= tolerance; })) {
        changes->Remove(edge);
        continue;
      }
      middles.push_back(middle);
    }
    const TopoDS_Shape now = reshape.Apply(edge);
    if (!now.IsSame(edge))
      changes->AddModified(edge, now);
    builder.Add(all, now);
  }
}

} // namespace

int VEXHybAssemble::Run() {
  _history = std::make_shared<History>();
  VEXGuard([this] {
    TopoDS_Compound all;
    BRep_Builder().MakeCompound(all);
    const std::vector<TopoDS_Shape> faces = Cells(_bodies, 2), edges = Cells(_bodies, 1);
    if (!faces.empty())
      Sew(faces, _tolerance, all, _history->changes);
    if (!edges.empty())
      Chain(edges, _tolerance, _suppress, all, _history->changes);
    TopoDS_Shape result = all;
    if (_simplify) {
      ShapeUpgrade_UnifySameDomain unify(all, true, true, true);
      unify.Build();
      result = unify.Shape();
      // The unifying knows the sewn and chained shapes, not the input. Merging its history onto
      // the earlier one links the input directly to the final shapes.
      _history->changes->Merge(unify.History());
    }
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
