#include "VEXTopologicalOperator.h"

#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAPI_InterCurveCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <ShapeConstruct_ProjectCurveOnSurface.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <algorithm>
#include <set>

#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"

namespace {

/// The curve of an edge in the parameters of a surface: its own there, else its projection.
Handle(Geom2d_Curve) CurveOn(const VEXEdge* edge, const VEXSurface* surface, double low, double high) {
  if (const VEXPCurve* own = edge->GetCurve()->GetCurveOn(surface))
    return VEXKernelCurve2d(own);
  double first, last;
  Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(VEXShape(edge)), first, last); // also of a border
  Handle(Geom2d_Curve) projected;
  ShapeConstruct_ProjectCurveOnSurface project;
  project.Init(VEXKernelSurface(surface), 1e-5);
  if (!curve || !project.Perform(curve, low, high, projected) || projected.IsNull())
    throw VEXError("This edge does not lie on the face");
  return projected;
}

/// Where an edge crosses the border of a face, between its ends.
std::vector<double> Crossings(const VEXEdge* edge, const VEXFace* face, double low, double high) {
  std::vector<double> at;
  const Handle(Geom2d_Curve) curve = new Geom2d_TrimmedCurve(CurveOn(edge, face->GetSurface(), low, high), low, high);
  const auto add = [&](double t) {
    const double near = std::min(1e-7 * (high - low), 1e-6); // lines may be endless
    if (t > low + near && t < high - near && std::none_of(at.begin(), at.end(), [&](double other) { return std::abs(other - t) <= near; }))
      at.push_back(t);
  };
  for (const auto& border : face->GetBorders()) {
    const auto* other = static_cast<const VEXEdge*>(border.cell);
    for (const short side : {1, -1}) {
      VEXCrvParam start, end;
      const VEXPCurve* on = other->GetPCurve(face, side, &start, &end);
      const auto [from, to] = std::minmax({start.GetParam(), end.GetParam()});
      Geom2dAPI_InterCurveCurve meeting(curve, new Geom2d_TrimmedCurve(VEXKernelCurve2d(on), from, to), 1e-9);
      for (int i = 1; i <= meeting.NbPoints(); ++i)
        add(meeting.Intersector().Point(i).ParamOnFirst());
      for (int i = 1; i <= meeting.NbSegments(); ++i) {
        const IntRes2d_IntersectionSegment& common = meeting.Intersector().Segment(i);
        if (common.HasFirstPoint())
          add(common.FirstPoint().ParamOnFirst());
        if (common.HasLastPoint())
          add(common.LastPoint().ParamOnFirst());
      }
    }
  }
  std::sort(at.begin(), at.end());
  return at;
}

/// The pieces of an edge between parameters, on the same curves.
std::vector<VEXEdge_var> Cut(VEXGeoFactory* factory, const VEXEdge* edge, const std::vector<double>& at) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  std::vector<double> bounds = {low};
  bounds.insert(bounds.end(), at.begin(), at.end());
  bounds.push_back(high);
  const TopoDS_Edge shape = TopoDS::Edge(VEXShape(edge));
  const bool along = edge->GetSense() > 0;
  BRep_Builder builder;
  std::vector<TopoDS_Vertex> corners = {TopoDS::Vertex(VEXShape(along ? edge->GetStartVertex() : edge->GetEndVertex()))};
  for (const double t : at)
    builder.MakeVertex(corners.emplace_back(), VEXToKernel(edge->GetCurve()->EvalPoint({t, 0, 0})), 1e-7);
  corners.push_back(TopoDS::Vertex(VEXShape(along ? edge->GetEndVertex() : edge->GetStartVertex())));
  std::vector<VEXEdge_var> pieces;
  VEXListPtrVEXCurve members;
  for (VEXCurve* member = edge->GetCurve()->GetNext(); member; member = edge->GetCurve()->GetNext(member))
    members.Append(member);
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    TopoDS_Edge piece = TopoDS::Edge(shape.EmptyCopied());
    builder.Add(piece, corners[i].Oriented(TopAbs_FORWARD));
    builder.Add(piece, corners[i + 1].Oriented(TopAbs_REVERSED));
    builder.Range(piece, bounds[i], bounds[i + 1]);
    pieces.emplace_back(VEXCellOf(factory, piece));
    pieces.back()->SetSense(edge->GetSense());
    pieces.back()->SetMembers(members);
    pieces.back()->ShapeSeen() = pieces.back()->GetChangeCount();
  }
  return pieces;
}

/// Puts cells where another one stood, in every domain that lists it.
void PutInPlaceOf(VEXCell* old, const std::vector<VEXCell_var>& parts) {
  const VEXCell_var kept(old);
  for (VEXDomain* domain : std::vector(old->GetDomains())) {
    std::vector<std::pair<VEXCell_var, short>> cells;
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i) {
      VEXCell* cell = domain->GetCell(i);
      const short orientation = domain->GetCellOrientation(i);
      if (cell != old)
        cells.emplace_back(cell, orientation);
      else if (orientation > 0)
        for (const VEXCell_var& part : parts)
          cells.emplace_back(part, orientation);
      else
        for (auto part = parts.rbegin(); part != parts.rend(); ++part)
          cells.emplace_back(*part, orientation);
    }
    while (domain->GetNumberOfCells() > 0)
      domain->RemoveCell(domain->GetCell(1));
    for (const auto& [cell, orientation] : cells)
      domain->AddCell(cell, 1, orientation);
  }
}

struct Part {
  VEXEdge_var edge;
  short code;
};

std::vector<Part> SplitAtBorder(VEXGeoFactory* factory, VEXEdge* edge, VEXFace* face) {
  return VEXGuard([&] {
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
    const Handle(Geom2d_Curve) on = CurveOn(edge, face->GetSurface(), low, high);
    const std::vector<double> at = Crossings(edge, face, low, high);
    std::vector<VEXEdge_var> pieces = at.empty() ? std::vector<VEXEdge_var>{edge} : Cut(factory, edge, at);
    std::vector<Part> parts;
    for (const VEXEdge_var& piece : pieces) {
      VEXCrvParam from, to;
      piece->GetParams(from, to);
      const gp_Pnt2d middle = on->Value((from.GetParam() + to.GetParam()) / 2);
      parts.push_back({piece, static_cast<short>(VEXPositionOnFace(face, middle.X(), middle.Y()))});
    }
    if (pieces.size() > 1) {
      std::vector<VEXCell_var> cells(pieces.begin(), pieces.end());
      if (edge->GetSense() < 0)
        std::reverse(cells.begin(), cells.end());
      PutInPlaceOf(edge, cells);
    }
    return parts;
  });
}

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
  if (position == 0 && border) {
    const VEXMathPoint point = face->GetSurface()->EvalPoint(param);
    double nearest = VEXMathInfinite;
    for (const auto& entry : face->GetBorders()) {
      auto* edge = static_cast<VEXEdge*>(entry.cell);
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      for (int i = 0; i <= 50; ++i) {
        VEXCrvParam at;
        at.SetParam(i / 50.0, start, end);
        if (const double distance = edge->GetCurve()->EvalPoint(at).DistanceTo(point); distance < nearest) {
          nearest = distance;
          *border = edge;
        }
      }
    }
  }
  return position;
}

int VEXTopologicalOperator::SplitWire(VEXWire* wire, VEXFace* face, VEXCell**& parts, short*& codes) {
  std::vector<Part> all;
  std::vector<VEXEdge_var> edges;
  for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
    edges.emplace_back(static_cast<VEXEdge*>(wire->GetCell(i)));
  for (VEXEdge* edge : edges)
    for (Part& part : SplitAtBorder(GetFactory(), edge, face))
      all.push_back(std::move(part));
  parts = new VEXCell*[all.size()];
  codes = new short[all.size()];
  for (std::size_t i = 0; i < all.size(); ++i) {
    parts[i] = all[i].edge;
    codes[i] = all[i].code;
  }
  return static_cast<int>(all.size());
}

int VEXTopologicalOperator::SplitEdge(VEXEdge* edge, VEXFace* face, VEXEdge**& parts, short*& codes, VEXLoop*, int) {
  const VEXEdge_var kept(edge);
  const std::vector<Part> all = SplitAtBorder(GetFactory(), edge, face);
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
    splitter.SetNonDestructive(true);
    splitter.Build();
    if (!splitter.IsDone() || splitter.HasErrors())
      throw VEXError("The face cannot be cut along this wire");
    if (splitter.Modified(VEXShape(face)).Extent() < 2)
      return 1; // a cut that separates nothing leaves the face whole
    std::set<const void*> cut;
    for (const TopoDS_Shape& tool : tools) {
      cut.insert(tool.TShape().get());
      for (const TopoDS_Shape& piece : splitter.Modified(tool))
        cut.insert(piece.TShape().get());
    }
    // The first face keeps an edge of the cut, every other gets its own.
    std::set<const void*> taken;
    int pieces = 0;
    VEXHDKJournalList* journal = GetTopData()->GetJournal();
    for (VEXCell* cell : cells) {
      std::vector<VEXCell_var> parts;
      for (TopoDS_Shape piece : splitter.Modified(VEXShape(cell))) {
        BRepTools_ReShape apart;
        for (TopExp_Explorer edge(piece, TopAbs_EDGE); edge.More(); edge.Next())
          if (const void* id = edge.Current().TShape().get(); cut.contains(id) && !taken.insert(id).second) {
            const TopoDS_Shape forward = edge.Current().Oriented(TopAbs_FORWARD);
            TopoDS_Shape own = forward.EmptyCopied();
            for (TopoDS_Iterator vertex(forward); vertex.More(); vertex.Next())
              BRep_Builder().Add(own, vertex.Value());
            apart.Replace(forward, own);
          }
        parts.push_back(VEXCellOf(GetFactory(), apart.Apply(piece)));
      }
      if (cell == face)
        pieces = static_cast<int>(parts.size());
      if (parts.empty())
        continue;
      PutInPlaceOf(cell, parts);
      for (VEXCell* part : parts)
        if (journal) {
          VEXListPtrVEXGeometry from, to;
          from.Append(cell);
          to.Append(part);
          journal->Report(parts.size() > 1 ? VEXHDKJournal::Division : VEXHDKJournal::Modification, from, to);
        }
    }
    return pieces;
  });
}
