/*
 * Makes bodies from points, curves and surfaces, and domains from cells. The operators do their
 * work in Run: curves and surfaces become kernel shapes that VEXBodyOf turns into the result,
 * while a point goes straight into a new body. Outlines serves faces with borders, sorting loose
 * curves into closed wires before the kernel fills them. The last two operators stay with cells,
 * grouping touching ones into domains or copying whole domains into another body.
 */
#include "VEXTopCreation.h"

#include <BRepAlgo_FaceRestrictor.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Precision.hxx>
#include <TopoDS.hxx>

#include "VEXCellCopies.h"
#include "VEXEdgeShapes.h"
#include "VEXKernelBridge.h"
#include "VEXTouchingGroups.h"

namespace {

/// Curves on a surface, in any order, that bound one face or several.
class Outlines {
public:
  Outlines(const Handle(Geom_Surface) & surface, double tolerance)
      : _surface(surface), _tolerance(tolerance), _corners(tolerance) {
    double uLow, uHigh, vLow, vHigh;
    surface->Bounds(uLow, uHigh, vLow, vHigh);
    // Half a round, for telling the two sides of a seam apart. On a cylinder with u from 0 to 6.28
    // this is 3.14, so points at 0 and 6.28 don't meet although they coincide in space. In a
    // direction that isn't closed, the infinite value lets the test pass.
    _halfU = surface->IsUClosed() ? (uHigh - uLow) / 2 : Precision::Infinite();
    _halfV = surface->IsVClosed() ? (vHigh - vLow) / 2 : Precision::Infinite();
  }

  void Add(const VEXPCurve* curve, double low, double high) {
    const Handle(Geom2d_Curve) on = VEXKernelCurve2d(curve);
    // The ends are kept in surface parameters, the one at low first; TakeWire relies on that order
    // to find the direction.
    _sides.push_back({VEXMakeEdgeShape(curve, low, high, _corners), {on->Value(low), on->Value(high)}});
  }

  /// An outline within another is a hole, outlines side by side bound a face each.
  TopoDS_Shape Fill() {
    TopoDS_Face whole;
    BRep_Builder builder;
    builder.MakeFace(whole, _surface, 1e-7);
    BRepAlgo_FaceRestrictor restrictor;
    // The wires lie on the surface already, so nothing is projected. The last flag has the kernel
    // see to their orientation, since TakeWire lets each run as its first side does.
    restrictor.Init(whole, false, true);
    while (!_sides.empty()) {
      TopoDS_Wire wire = TakeWire();
      restrictor.Add(wire);
    }
    restrictor.Perform();
    TopoDS_Compound faces;
    builder.MakeCompound(faces);
    for (; restrictor.IsDone() && restrictor.More(); restrictor.Next())
      builder.Add(faces, restrictor.Current());
    // An empty compound is refused as well, as the restrictor can be done without having made a
    // face.
    if (!restrictor.IsDone() || !TopoDS_Iterator(faces).More() || !BRepCheck_Analyzer(faces).IsValid())
      throw VEXError("These curves bound no face");
    return faces;
  }

private:
  struct Side {
    TopoDS_Edge edge;
    gp_Pnt2d ends[2];
  };

  /// Not on the two sides of a seam.
  bool Meet(const gp_Pnt2d& a, const gp_Pnt2d& b) const {
    // Nearness is measured in space, so the tolerance is a length whatever the scale of the
    // parameters.
    return std::abs(a.X() - b.X()) < _halfU && std::abs(a.Y() - b.Y()) < _halfV &&
           _surface->Value(a.X(), a.Y()).Distance(_surface->Value(b.X(), b.Y())) <= _tolerance;
  }

  /// The sides that close up with the first.
  TopoDS_Wire TakeWire() {
    TopoDS_Wire wire;
    BRep_Builder builder;
    builder.MakeWire(wire);
    const gp_Pnt2d start = _sides.front().ends[0];
    gp_Pnt2d at = start;
    // Tested at the end, because at equals start in the beginning. The first pass takes the front
    // side, forwards, as its own start meets itself. Every pass uses up one side, so the loop ends
    // with a closed outline or with the error.
    do {
      const auto next = std::find_if(_sides.begin(), _sides.end(), [&](const Side& side) {
        return Meet(side.ends[0], at) || Meet(side.ends[1], at);
      });
      if (next == _sides.end())
        throw VEXError("These curves bound no face: they are not closed");
      const bool forward = Meet(next->ends[0], at);
      builder.Add(wire, next->edge.Oriented(forward ? TopAbs_FORWARD : TopAbs_REVERSED));
      // The flag serves as index: a side taken forwards goes on from ends[1], a reversed one from
      // ends[0]. This must be read before the side is erased.
      at = next->ends[forward];
      _sides.erase(next);
    } while (!Meet(at, start));
    // The builder doesn't set this flag by itself when edges are added.
    wire.Closed(true);
    return wire;
  }

  Handle(Geom_Surface) _surface;
  double _tolerance, _halfU, _halfV;
  VEXCorners _corners;
  std::vector<Side> _sides;
};

} // namespace

int VEXEdgeOperator::Run() {
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  VEXGuard([&] {
    VEXCorners corners(1e-7);
    const TopoDS_Edge edge = VEXMakeEdgeShape(_curve, low, high, corners);
    SetResult(VEXBodyOf(GetFactory(), edge));
    VEXKeepMembers(GetFactory(), _curve, edge);
  });
  return 0;
}

// Null as long as there is no result. Domains and cells count from 1, and the body was made from a
// single edge.
VEXEdge* VEXEdgeOperator::GetEdge() {
  return Result() ? static_cast<VEXEdge*>(Result()->GetDomain(1)->GetCell(1)) : nullptr;
}

int VEXTopVertex::Run() {
  VEXBody* body = GetFactory()->CreateBody();
  body->AddVertex(_point);
  SetResult(body);
  return 0;
}

VEXTopWire::VEXTopWire(VEXGeoFactory* factory, VEXTopData* data, int n, VEXCurve** curves, const VEXCrvLimits* limits,
                       const short* orientations)
    : VEXTopOperator(factory, data) {
  for (int i = 0; i < n; ++i) {
    VEXCrvLimits present;
    if (limits)
      present = limits[i];
    else
      curves[i]->GetLimits(present);
    // Limits given as 5 and 2 become 2 and 5, so the direction comes from the orientation alone.
    // The braces matter: minmax of a list returns values, while its form with two arguments
    // returns references, which may dangle.
    const auto [low, high] = std::minmax({present.GetLow().GetParam(), present.GetHigh().GetParam()});
    _pieces.push_back({curves[i], low, high, orientations ? orientations[i] : short(1)});
  }
}

int VEXTopWire::Run() {
  VEXGuard([&] {
    // One set of corners is passed to all pieces, so that what one leaves there is at hand for the
    // next.
    VEXCorners corners(GetFactory()->GetResolution());
    TopoDS_Compound all;
    BRep_Builder builder;
    builder.MakeCompound(all);
    std::vector<TopoDS_Edge> edges;
    for (const Piece& piece : _pieces) {
      // Stored without the orientation, which only the copy in the compound gets. The order must
      // stay that of _pieces, since the loop below pairs them by index.
      edges.push_back(VEXMakeEdgeShape(piece.curve, piece.low, piece.high, corners));
      builder.Add(all, edges.back().Oriented(piece.orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD));
    }
    SetResult(VEXBodyOf(GetFactory(), all));
    for (std::size_t i = 0; i < edges.size(); ++i)
      VEXKeepMembers(GetFactory(), _pieces[i].curve, edges[i]);
  });
  return 0;
}

// The orientations are not read, because Outlines finds out itself which way each border runs.
VEXTopSkin::VEXTopSkin(VEXGeoFactory* factory, VEXTopData* data, VEXSurface* surface, int n, VEXPCurve** borders,
                       const VEXCrvLimits* limits, const short*)
    : VEXTopOperator(factory, data), _surface(surface) {
  for (int i = 0; i < n; ++i) {
    VEXCrvLimits present;
    if (limits)
      present = limits[i];
    else
      borders[i]->GetLimits(present);
    const auto [low, high] = std::minmax({present.GetLow().GetParam(), present.GetHigh().GetParam()});
    _borders.push_back({borders[i], low, high});
  }
}

int VEXTopSkin::Run() {
  VEXGuard([&] {
    const Handle(Geom_Surface) surface = VEXKernelSurface(_surface);
    // Without borders the limits shape the face; a single one that reaches the factory's infinite
    // is enough to take the whole surface.
    if (_borders.empty()) {
      TopoDS_Face face;
      double uLow, vLow, uHigh, vHigh;
      _limits.GetExtremities(uLow, vLow, uHigh, vHigh);
      const bool endless =
          std::max({std::abs(uLow), std::abs(uHigh), std::abs(vLow), std::abs(vHigh)}) >= GetFactory()->GetInfinite();
      if (endless) // a face without borders
        BRep_Builder().MakeFace(face, surface, 1e-7);
      else {
        // Fails, for example, when the limits lie outside the surface's own range. The last number
        // is the tolerance for degenerate edges.
        BRepBuilderAPI_MakeFace made(surface, uLow, uHigh, vLow, vHigh, 1e-7);
        if (!made.IsDone())
          throw VEXError("No face can be made on this surface");
        face = made.Face();
      }
      SetResult(VEXBodyOf(GetFactory(), face));
      // Leaves only the lambda; Run still returns 0.
      return;
    }
    Outlines outlines(surface, GetFactory()->GetResolution());
    for (const Border& border : _borders)
      outlines.Add(border.curve, border.low, border.high);
    SetResult(VEXBodyOf(GetFactory(), outlines.Fill()));
  });
  return 0;
}

VEXTopVertex* VEXCreateTopVertex(VEXGeoFactory* factory, VEXTopData* data, VEXPoint* point) {
  return new VEXTopVertex(factory, data, point);
}
VEXTopWire* VEXCreateTopWire(VEXGeoFactory* factory, VEXTopData* data, int n, VEXCurve** curves, VEXCrvLimits* limits,
                             short* orientations) {
  return new VEXTopWire(factory, data, n, curves, limits, orientations);
}
VEXTopSkin* VEXCreateTopSkin(VEXGeoFactory* factory, VEXTopData* data, VEXSurface* surface,
                             const VEXSurLimits& limits) {
  return new VEXTopSkin(factory, data, surface, limits);
}
VEXTopSkin* VEXCreateTopSkin(VEXGeoFactory* factory, VEXTopData* data, VEXSurface* surface, int n, VEXPCurve** borders,
                             VEXCrvLimits* limits, short* orientations) {
  return new VEXTopSkin(factory, data, surface, n, borders, limits, orientations);
}

VEXTopCreateDomains::VEXTopCreateDomains(VEXBody* body, const VEXListPtrVEXCell& cells, VEXListPtrVEXDomain& out,
                                         VEXTopData* data)
    : VEXTopOperator(body->GetHome(), data), _cells(cells), _out(out) {}

// The answer is the list, which is emptied first; no result body is set.
int VEXTopCreateDomains::Run() {
  _out.RemoveAll();
  // Cells belong together through the borders they share: faces through a common edge, edges
  // through a common vertex.
  const auto groups = VEXTouchingGroups<std::vector<VEXCell*>>(_cells, [](const VEXCell* cell, auto add) {
    for (const VEXCellIterator::Entry& border : cell->GetBorders())
      add(border.cell);
  });
  for (const std::vector<VEXCell*>& group : groups) {
    // The first cell decides the kind of domain for its whole group.
    const int dimension = group[0]->GetDimension();
    const VEXDomain_var made = VEXDomain_var::Take(dimension == 1   ? static_cast<VEXDomain*>(new VEXWire)
                                                   : dimension == 2 ? new VEXShell
                                                                    : static_cast<VEXDomain*>(new VEXVertexInVolume));
    _out.Append(GetFactory()->Hold<VEXDomain>(made));
    for (VEXCell* cell : group)
      made->AddCell(cell);
  }
  return 0;
}

VEXTopCreateDomains* VEXCreateTopCreateDomains(VEXBody* body, VEXListPtrVEXCell& cells, VEXRawCollint&,
                                               VEXListPtrVEXDomain& out, VEXTopData* data) {
  return new VEXTopCreateDomains(body, cells, out, data);
}

VEXTopDuplicateDomains::VEXTopDuplicateDomains(VEXBody* source, const VEXListPtrVEXDomain& domains, VEXTopData* data,
                                               VEXBody* into)
    : VEXTopOperator(source->GetHome(), data), _domains(domains), _into(into) {}

// One set of copies serves all domains and is reported once, after the last. Each copy is inverted
// before it is added, and the result is the body that was passed in, not a new one.
int VEXTopDuplicateDomains::Run() {
  VEXCellCopies copies(VEXShapeCopier::Geometry::Keep);
  for (const VEXDomain* domain : _domains) {
    const VEXDomain_var copy = copies.Copy(GetFactory(), domain);
    copy->Invert();
    _into->AddDomain(copy);
  }
  copies.Report(GetTopData()->GetJournal());
  SetResult(_into);
  return 0;
}

VEXTopDuplicateDomains* VEXPGMCreateTopToolsDuplicateDomains(VEXBody* source, short, short,
                                                             VEXListPtrVEXDomain& domains, VEXTopData* data,
                                                             VEXBody* into, int) {
  return new VEXTopDuplicateDomains(source, domains, data, into);
}
