/*
 * Run clears what an earlier run left and picks one of three ways by dimension: points go to the
 * nearest cell of the support, edges are cut into parts over its faces and rebuilt, or edges are
 * intersected with its wires by the kernel. Each way sets the result and the diagnostic, notes in
 * _made which cells a new cell came from, and collects in _missed the cells that gave nothing.
 * Report only reads these two, so it has something to tell after Run and not before.
 */
#include "VEXLayDownOperator.h"

#include <BRepAlgoAPI_Common.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXEdgeSearch.h"
#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"
#include "VEXLaidParts.h"
#include "VEXTemporary.h"

namespace {

/// How far an edge lies off the surfaces that it was laid on.
double FindDeviation(const Handle(Geom_Curve) & curve, const VEXLaidPart& part) {
  // Both ends are among the 25 places looked at for each support. The tenth on top allows for
  // places in between that stray farther: 0.001 measured gives 0.0011. Without any distance the
  // result is still 1e-7.
  constexpr int samples = 24;
  double most = 1e-7;
  for (const VEXLaidPart::Support& on : part.on) {
    const Handle(Geom_Surface) surface = VEXKernelSurface(on.face->GetSurface());
    for (int i = 0; i <= samples; ++i) {
      const double t = part.low + (part.high - part.low) * i / samples;
      const gp_Pnt2d foot = on.curve->Value(t);
      most = std::max(most, 1.1 * curve->Value(t).Distance(surface->Value(foot.X(), foot.Y())));
    }
  }
  return most;
}

/// Makes the edges of laid parts. Parts that follow one another share their vertices, over the ends of edges too.
class Maker {
public:
  TopoDS_Edge Make(const TopoDS_Edge& whole, const VEXLaidPart& part) {
    double low, high;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(whole, low, high);
    // The tolerance of the new edge and the least one of its vertices, so that its curves on the
    // surfaces agree with its curve in space.
    const double deviation = FindDeviation(curve, part);
    // Bounds are compared exactly, which works because neighbouring parts have the same number as
    // bound. Parts 0 to 3 and 3 to 5 of one edge share the vertex at 3; after a gap, as with 0 to
    // 3 and 4 to 5, the second part gets a vertex of its own.
    const TopoDS_Vertex first = part.low == low ? At(TopExp::FirstVertex(whole), deviation)
                                : part.low == _last.at && whole.IsSame(_last.edge)
                                    ? Widen(_last.vertex, deviation)
                                    : MakeVertex(curve->Value(part.low), deviation);
    const TopoDS_Vertex last =
        part.high == high ? At(TopExp::LastVertex(whole), deviation) : MakeVertex(curve->Value(part.high), deviation);
    TopoDS_Edge edge;
    _builder.MakeEdge(edge, curve, deviation);
    for (const VEXLaidPart::Support& on : part.on)
      _builder.UpdateEdge(edge, on.curve, VEXKernelSurface(on.face->GetSurface()), TopLoc_Location(), deviation);
    // The kernel tells start from end by orientation: forward at the low parameter, reversed at
    // the high one.
    _builder.Add(edge, first.Oriented(TopAbs_FORWARD));
    _builder.Add(edge, last.Oriented(TopAbs_REVERSED));
    // Comes after the curves on the surfaces, as it sets the range for them and for the curve in
    // space alike.
    _builder.Range(edge, part.low, part.high);
    _last = {whole, part.high, last};
    return edge;
  }

private:
  TopoDS_Vertex MakeVertex(const gp_Pnt& point, double tolerance) const {
    TopoDS_Vertex vertex;
    _builder.MakeVertex(vertex, point, tolerance);
    return vertex;
  }
  TopoDS_Vertex Widen(const TopoDS_Vertex& vertex, double tolerance) const {
    // The tolerance only grows, and copies share one vertex underneath, so edges that were built
    // with it before see the wider tolerance too.
    _builder.UpdateVertex(vertex, tolerance);
    return vertex;
  }
  /// The vertex of the input itself only when it need not change.
  TopoDS_Vertex At(const TopoDS_Vertex& given, double tolerance) {
    // Looked up regardless of orientation. Once something stands for a vertex of the input it is
    // used from then on, even where the given one would do.
    const auto known =
        std::find_if(_ends.begin(), _ends.end(), [&](const auto& end) { return end.first.IsSame(given); });
    if (known != _ends.end())
      return Widen(known->second, tolerance);
    if (BRep_Tool::Tolerance(given) >= tolerance)
      return TopoDS::Vertex(given.Oriented(TopAbs_FORWARD));
    // A new vertex at the same point, since widening the given one would change the input. A given
    // tolerance of 1e-7 and a deviation of 1e-5 lead here.
    return _ends.emplace_back(given, MakeVertex(BRep_Tool::Pnt(given), tolerance)).second;
  }

  BRep_Builder _builder;
  std::vector<std::pair<TopoDS_Vertex, TopoDS_Vertex>> _ends; // of the input, and what stands for them
  struct {
    TopoDS_Edge edge;
    double at = 0;
    TopoDS_Vertex vertex;
  } _last;
};

} // namespace

VEXPoint* VEXLayDownOperator::FindPlace(const VEXMathPoint& point, VEXCell*& carrier) const {
  VEXListPtrVEXCell cells;
  _support->GetAllCells(cells, std::min(_support->GetDimension(), 2));
  // Shrinks with each hit, so the nearest cell wins and of equally near ones the last. With a
  // tolerance of 0.01 and cells at 0.004, 0.002 and 0.003, the second is taken. When nothing is
  // near enough, carrier stays as it was.
  double nearest = _tolerance;
  // Puts off making the point until the nearest cell is known, so that places which are beaten
  // later leave nothing in the factory.
  std::function<VEXPoint*()> make;
  for (VEXCell* cell : cells)
    if (auto* edge = dynamic_cast<VEXEdge*>(cell)) {
      if (const auto foot = VEXSearch(edge).Find(point); foot.distance <= nearest) {
        nearest = foot.distance, carrier = cell;
        make = [=, this] { return GetFactory()->CreatePointOnCurve(edge->GetCurve(), {foot.parameter, 0, 0}); };
      }
    } else if (auto* face = dynamic_cast<VEXFace*>(cell)) {
      VEXSurface* surface = face->GetSurface();
      const auto foot = VEXSearch(surface).Find(point);
      // A surface goes on beyond the borders of its face, so a near foot alone is not enough.
      if (foot.distance <= nearest && VEXPositionOnFace(face, foot.u, foot.v) <= 0) {
        nearest = foot.distance, carrier = cell;
        make = [=, this] { return GetFactory()->CreatePointOnSurface(surface, surface->CreateParam(foot.u, foot.v)); };
      }
    } else if (const auto* vertex = static_cast<VEXVertex*>(cell);
               vertex->GetMathPoint().DistanceTo(point) <= nearest) {
      nearest = vertex->GetMathPoint().DistanceTo(point), carrier = cell;
      make = [=, this] { return GetFactory()->CreatePoint(vertex->GetMathPoint()); };
    }
  return make ? make() : nullptr;
}

void VEXLayDownOperator::LayPoints() {
  VEXListPtrVEXCell points;
  _body->GetAllCells(points, 0);
  VEXTemporary<VEXBody> laid(GetFactory()->CreateBody());
  for (VEXCell* cell : points) {
    VEXCell* carrier = nullptr;
    VEXPoint* place = FindPlace(static_cast<VEXVertex*>(cell)->GetMathPoint(), carrier);
    if (!place) {
      _missed.emplace_back(cell);
      continue;
    }
    VEXVertex* vertex = laid->AddVertex(place);
    GetFactory()->Remove(place); // it stays with its vertex
    // One vertex has two origins: the point that was laid and the cell that carries it.
    _made.Note(VEXHDKJournal::Creation, cell, vertex);
    _made.Note(VEXHDKJournal::Creation, carrier, vertex);
  }
  _diagnostic = _missed.empty() ? 302 : 301;
  SetResult(laid->GetNumberOfDomains() > 0 ? laid.Keep() : nullptr);
}

void VEXLayDownOperator::LayWiresOnFaces() {
  VEXListPtrVEXCell cells;
  _support->GetAllCells(cells, 2);
  std::vector<VEXFace*> faces;
  for (VEXCell* cell : cells)
    faces.push_back(static_cast<VEXFace*>(cell));
  Maker maker;
  TopoDS_Compound all;
  BRep_Builder().MakeCompound(all);
  // Cells can be looked up for the shapes once the body is made, so the origins wait here. An edge
  // over the border of two faces has three entries: its source and both faces.
  std::vector<std::pair<TopoDS_Edge, VEXCell*>> sources;
  _diagnostic = 302;
  for (TopExp_Explorer piece(VEXShape(_body), TopAbs_EDGE); piece.More(); piece.Next()) {
    // Parts are built along the parameters; the orientation in the wire is put back when they are
    // added.
    const TopoDS_Edge whole = TopoDS::Edge(piece.Current().Oriented(TopAbs_FORWARD));
    auto* edge = static_cast<VEXEdge*>(VEXKnownCell(GetFactory(), whole));
    if (BRep_Tool::Degenerated(whole)) { // at a pole: nothing of it can be laid, or be missing
      _missed.emplace_back(edge);
      continue;
    }
    const std::vector<VEXLaidPart> parts = VEXFindLaidParts(edge, faces, _tolerance);
    double at, end;
    BRep_Tool::Range(whole, at, end);
    for (const VEXLaidPart& part : parts) {
      const TopoDS_Edge made = maker.Make(whole, part);
      BRep_Builder().Add(all, made.Oriented(piece.Current().Orientation()));
      sources.emplace_back(made, edge);
      for (const VEXLaidPart::Support& on : part.on)
        sources.emplace_back(made, on.face);
      // Here at is where the part before ended. For an edge from 0 to 10, parts 0 to 4 and 6 to 10
      // leave a gap and give 301, while 0 to 4 and 4 to 10 keep 302.
      if (part.low != at)
        _diagnostic = 301;
      at = part.high;
    }
    // Catches a missing end, and an edge without parts, for which at is still the start.
    if (at != end)
      _diagnostic = 301;
    if (parts.empty())
      _missed.emplace_back(edge);
  }
  if (sources.empty())
    _diagnostic = 301;
  SetResult(VEXBodyOf(GetFactory(), all));
  std::vector<VEXCell*> made;
  for (const auto& [shape, from] : sources) {
    made.push_back(VEXKnownCell(GetFactory(), shape));
    _made.Note(VEXHDKJournal::Creation, from, made.back());
  }
  _made.NoteBorders(made);
}

void VEXLayDownOperator::LayWiresOnWires() {
  BRepAlgoAPI_Common common;
  TopTools_ListOfShape what, onto;
  what.Append(VEXShape(_body));
  onto.Append(VEXShape(_support));
  common.SetFuzzyValue(_tolerance);
  common.SetArguments(what);
  common.SetTools(onto);
  // Keeps the kernel from changing the shapes of the body and the support while it intersects
  // them.
  common.SetNonDestructive(true);
  common.Build();
  if (!common.IsDone() || common.HasErrors())
    throw VEXError("This wire cannot be laid onto the other one");
  SetResult(VEXBodyOf(GetFactory(), common.Shape()));
  VEXListPtrVEXCell edges;
  _body->GetAllCells(edges, 1);
  // The length not laid yet, over all edges together: whole edges add to it and pieces in the
  // result take away. Of an edge of 10 with a piece of 4 laid, 6 remain.
  double missing = 0;
  std::vector<VEXCell*> made;
  for (VEXCell* cell : edges) {
    missing += static_cast<VEXEdge*>(cell)->GetLength();
    const TopoDS_Shape whole = VEXShape(cell);
    TopTools_ListOfShape parts = common.Modified(whole);
    // An edge that comes through uncut is neither modified nor deleted, and so is its own only
    // part.
    if (parts.IsEmpty() && !common.IsDeleted(whole))
      parts.Append(whole);
    bool isMissed = true;
    for (const TopoDS_Shape& part : parts)
      if (VEXCell* piece = VEXKnownCell(GetFactory(), part); piece && Result() && piece->BelongsTo(Result())) {
        missing -= static_cast<VEXEdge*>(piece)->GetLength();
        _made.Note(piece == cell ? VEXHDKJournal::Keeping : VEXHDKJournal::Creation, cell, piece);
        made.push_back(piece);
        isMissed = false;
      }
    if (isMissed)
      _missed.emplace_back(cell);
  }
  _made.NoteBorders(made);
  // The sum counts, not the single edge: three edges that each lack 0.004 make 0.012 and give 301
  // at a tolerance of 0.01.
  _diagnostic = missing <= _tolerance ? 302 : 301;
}

int VEXLayDownOperator::Run() {
  _made = {};
  _missed.clear();
  _diagnostic = 301;
  SetResult(nullptr);
  VEXGuard([this] {
    if (_body->GetDimension() == 0)
      LayPoints();
    else if (_support->GetDimension() >= 2)
      LayWiresOnFaces();
    else
      LayWiresOnWires();
  });
  // The same whether all, some or nothing was laid; the diagnostic tells these apart.
  return 0;
}

void VEXLayDownOperator::Report(VEXHDKJournalList* journal) {
  _made.Write(journal);
  // An edge laid in part is not among these. Degenerated edges are, though they don't turn the
  // diagnostic to 301.
  for (VEXCell* cell : _missed) {
    VEXListPtrVEXGeometry gone;
    gone.Append(cell);
    journal->ReportDeletion(gone);
  }
}

VEXLayDownOperator* VEXCreateTopLayDown(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXBody* support) {
  return new VEXLayDownOperator(factory, data, body, support);
}
