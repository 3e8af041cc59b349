/*
 * Cuts edges and faces inside the bodies that own them and writes to the journal what became of
 * each cell. SplitWire and SplitEdge share SplitAtBorder, which finds the parts and puts them
 * where the edge stood, and ReportSplit, which records them. DisconnectFace gives the face, its
 * neighbours and the cutting edges to one kernel splitter, separates the pieces along the cut and
 * then replaces the old cells. CutEdges remembers across that step which edge each new edge shape
 * came from.
 */
#include "VEXTopologicalOperator.h"

#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAPI_InterCurveCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>
#include <set>

#include "VEXCellHistory.h"
#include "VEXEdgeParts.h"
#include "VEXEdgeSearch.h"
#include "VEXFacePosition.h"
#include "VEXFaceStretches.h"
#include "VEXKernelBridge.h"

namespace {

// The code is the position of the middle of the edge relative to the face.
struct Part {
  VEXEdge_var edge;
  short code;
};

// Cuts in the parameter plane of the face. With no crossing, the edge itself is the single part
// and its body is left alone.
std::vector<Part> SplitAtBorder(VEXGeoFactory* factory, VEXEdge* edge, VEXFace* face) {
  return VEXGuard([&] {
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
    const Handle(Geom2d_Curve) on = VEXCurveInParameters(edge, face->GetSurface());
    const std::vector<double> at = VEXFindCrossings(on, low, high, face);
    std::vector<VEXEdge_var> pieces = at.empty() ? std::vector<VEXEdge_var>{edge} : VEXPartEdge(factory, edge, at);
    std::vector<Part> parts;
    for (const VEXEdge_var& piece : pieces) {
      VEXCrvParam from, to;
      piece->GetParams(from, to);
      // Between two crossings an edge stays on one side, so its middle speaks for the whole piece.
      // Crossings at 2 and 5 on an edge from 0 to 10 are tested at 1, 3.5 and 7.5. This relies on
      // the curve in the plane having the parameters of the edge.
      const gp_Pnt2d middle = on->Value((from.GetParam() + to.GetParam()) / 2);
      parts.push_back({piece, static_cast<short>(VEXPositionOnFace(face, middle.X(), middle.Y()))});
    }
    if (pieces.size() > 1) {
      std::vector<VEXCell_var> cells(pieces.begin(), pieces.end());
      // The pieces follow the curve, but the cells that replace the edge must follow the edge,
      // which runs against its curve here. Only the copy is turned; the parts answered stay in
      // curve order.
      if (edge->GetSense() < 0)
        std::reverse(cells.begin(), cells.end());
      VEXPutInPlaceOf(edge, cells);
    }
    return parts;
  });
}

void ReportSplit(VEXHDKJournalList* journal, VEXEdge* edge, const std::vector<Part>& parts) {
  VEXCellHistory history;
  std::vector<VEXCell*> made;
  for (const Part& part : parts) {
    history.Note(part.edge == edge ? VEXHDKJournal::Keeping : VEXHDKJournal::Division, edge, part.edge);
    made.push_back(part.edge);
  }
  history.NoteBorders(made);
  history.Write(journal);
}

/// Which edges, and how, the edges of cut faces came from.
class CutEdges {
public:
  /// A border is replaced by its pieces; an edge that cuts stays what it is.
  void Add(VEXCell* edge, const TopTools_ListOfShape& pieces, bool cuts) {
    // The splitter lists nothing for an edge it left alone, so the edge goes by its own shape.
    if (pieces.IsEmpty())
      _sources[edge->GetShape().Get()].push_back({VEXHDKJournal::Keeping, edge});
    // A border cut in two yields two divisions, a border with one new shape a modification. A
    // piece can gather several sources, for instance where a cutting edge falls on a border.
    for (const TopoDS_Shape& piece : pieces)
      _sources[piece.TShape().get()].push_back({cuts                  ? VEXHDKJournal::Creation
                                                : pieces.Extent() > 1 ? VEXHDKJournal::Division
                                                                      : VEXHDKJournal::Modification,
                                                edge});
  }
  // The copy inherits the sources of its model. A kept edge lives on in the model, so for the copy
  // it counts as created from it.
  void AddCopy(const TopoDS_Shape& of, const TopoDS_Shape& copy) {
    auto& sources = _sources[copy.TShape().get()] = _sources[of.TShape().get()];
    for (auto& [type, edge] : sources)
      type = type == VEXHDKJournal::Keeping ? VEXHDKJournal::Creation : type;
  }
  // Borders without a known source are passed over.
  void Note(VEXCellHistory& history, VEXCell* face) const {
    for (const VEXCellIterator::Entry& border : face->GetBorders())
      if (const auto known = _sources.find(border.cell->GetShape().Get()); known != _sources.end())
        for (const auto& [type, edge] : known->second)
          history.Note(type, edge, border.cell);
  }

private:
  // Keyed by the address of the shared shape, which ignores orientation. The shapes must stay
  // alive while this is read, or an address could be used anew.
  std::map<const void*, std::vector<std::pair<VEXHDKJournal::Type, VEXCell*>>> _sources;
};
} // namespace

void VEXTopologicalOperator::RemoveBody(VEXBody* body) { GetFactory()->Remove(body, 1, GetTopData()->GetJournal()); }

void VEXTopologicalOperator::ResetBoxes(VEXBody* body) {
  if (!body)
    body = _body;
  if (body)
    VEXShape(body);
}

int VEXTopologicalOperator::CalculatePosition(const VEXSurParam& param, VEXFace* face, VEXCell** border) {
  const int position = VEXPositionOnFace(face, param.GetU(), param.GetV());
  if (border)
    *border = nullptr;
  // The distances to the borders are measured only for a point on the border; otherwise the answer
  // there stays null. At a corner with equal distances the first border wins.
  if (position == 0 && border) {
    const VEXMathPoint point = face->GetSurface()->EvalPoint(param);
    double nearest = VEXMathInfinite;
    for (const auto& entry : face->GetBorders())
      if (const double distance = VEXSearch(static_cast<VEXEdge*>(entry.cell)).Find(point).distance;
          distance < nearest) {
        nearest = distance;
        *border = entry.cell;
      }
  }
  return position;
}

int VEXTopologicalOperator::SplitWire(VEXWire* wire, VEXFace* face, VEXCell**& parts, short*& codes) {
  std::vector<Part> all;
  std::vector<VEXEdge_var> edges;
  // Collected and held beforehand, as each split replaces cells of this very wire and would shift
  // the numbers.
  for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
    edges.emplace_back(static_cast<VEXEdge*>(wire->GetCell(i)));
  for (VEXEdge* edge : edges) {
    const std::vector<Part> pieces = SplitAtBorder(GetFactory(), edge, face);
    ReportSplit(GetTopData()->GetJournal(), edge, pieces);
    all.insert(all.end(), pieces.begin(), pieces.end());
  }
  parts = new VEXCell*[all.size()];
  codes = new short[all.size()];
  for (std::size_t i = 0; i < all.size(); ++i) {
    parts[i] = all[i].edge;
    codes[i] = all[i].code;
  }
  return static_cast<int>(all.size());
}

int VEXTopologicalOperator::SplitEdge(VEXEdge* edge, VEXFace* face, VEXEdge**& parts, short*& codes, VEXLoop*, int) {
  // Holds the edge while its parts take its place, since ReportSplit still needs it afterwards.
  const VEXEdge_var kept(edge);
  const std::vector<Part> all = SplitAtBorder(GetFactory(), edge, face);
  ReportSplit(GetTopData()->GetJournal(), edge, all);
  parts = new VEXEdge*[all.size()];
  codes = new short[all.size()];
  for (std::size_t i = 0; i < all.size(); ++i) {
    parts[i] = all[i].edge;
    codes[i] = all[i].code;
  }
  return static_cast<int>(all.size());
}

int VEXTopologicalOperator::DisconnectFace(VEXFace* face, VEXBody* wire) {
  return VEXGuard([&] {
    // The neighbours take part, so that they go on sharing their borders with the pieces.
    TopTools_ListOfShape arguments, tools;
    // The face comes first and is met again in its own domains, which the search for duplicates
    // sorts out. It also keeps a neighbour from entering twice.
    std::vector<VEXCell_var> cells = {face};
    for (const VEXDomain* domain : face->GetDomains())
      for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
        if (std::find(cells.begin(), cells.end(), domain->GetCell(i)) == cells.end())
          cells.emplace_back(domain->GetCell(i));
    for (const VEXCell* cell : cells)
      arguments.Append(VEXShape(cell));
    VEXListPtrVEXCell edges;
    wire->GetAllCells(edges, 1);
    for (const VEXCell* edge : edges)
      tools.Append(VEXShape(edge));
    BRepAlgoAPI_Splitter splitter;
    splitter.SetArguments(arguments);
    splitter.SetTools(tools);
    // The arguments are shapes of living cells, so the splitter must not alter them.
    splitter.SetNonDestructive(true);
    splitter.Build();
    if (!splitter.IsDone() || splitter.HasErrors())
      throw VEXError("The face cannot be cut along this wire");
    VEXHDKJournalList* journal = GetTopData()->GetJournal();
    VEXCellHistory history;
    std::vector<VEXCell*> made;
    if (splitter.Modified(VEXShape(face)).Extent() < 2) { // a cut that separates nothing leaves the face whole
      history.Keep(face);
      history.NoteBorders({face});
      history.Write(journal);
      // No cell has been replaced up to here, so the body is as it was.
      return 1;
    }
    // Holds the cutting edges and their pieces, since an edge that was not divided can appear in
    // the result as itself.
    std::set<const void*> cut;
    for (const TopoDS_Shape& tool : tools) {
      cut.insert(tool.TShape().get());
      for (const TopoDS_Shape& piece : splitter.Modified(tool))
        cut.insert(piece.TShape().get());
    }
    CutEdges sources;
    for (VEXCell* edge : edges)
      sources.Add(edge, splitter.Modified(VEXShape(edge)), true);
    for (const VEXCell* cell : cells)
      for (const VEXCellIterator::Entry& border : cell->GetBorders())
        sources.Add(border.cell, splitter.Modified(VEXShape(border.cell)), false);
    // The first face keeps an edge of the cut, every other gets its own.
    std::set<const void*> taken;
    // Counts the pieces of the face alone, not those of its neighbours.
    int pieces = 0;
    for (VEXCell* cell : cells) {
      std::vector<VEXCell_var> parts;
      for (TopoDS_Shape piece : splitter.Modified(VEXShape(cell))) {
        // A new one for each piece keeps the replacement from reaching the others.
        BRepTools_ReShape apart;
        // An insertion that fails means an earlier piece already has this edge. If P and Q meet in
        // E, P takes E and Q gets a copy.
        for (TopExp_Explorer edge(piece, TopAbs_EDGE); edge.More(); edge.Next())
          if (const void* id = edge.Current().TShape().get(); cut.contains(id) && !taken.insert(id).second) {
            // Taken forward so that the vertices are read with the orientation they have in the
            // edge itself. EmptyCopied brings the curves without the vertices, which are therefore
            // added again.
            const TopoDS_Shape forward = edge.Current().Oriented(TopAbs_FORWARD);
            TopoDS_Shape own = forward.EmptyCopied();
            for (TopoDS_Iterator vertex(forward); vertex.More(); vertex.Next())
              BRep_Builder().Add(own, vertex.Value());
            apart.Replace(forward, own);
            sources.AddCopy(forward, own);
          }
        parts.push_back(VEXCellOf(GetFactory(), apart.Apply(piece)));
      }
      if (cell == face)
        pieces = static_cast<int>(parts.size());
      // A cell the splitter did not change has no pieces and must stay where it is.
      if (parts.empty())
        continue;
      VEXPutInPlaceOf(cell, parts);
      for (VEXCell* part : parts) {
        // A neighbour usually ends up here with one part, because only its border was divided;
        // that is a modification.
        history.Note(parts.size() > 1 ? VEXHDKJournal::Division : VEXHDKJournal::Modification, cell, part);
        sources.Note(history, part);
        made.push_back(part);
      }
    }
    // Waits for all cells, so that the borders are noted on the finished set of faces.
    history.NoteBorders(made);
    history.Write(journal);
    return pieces;
  });
}
