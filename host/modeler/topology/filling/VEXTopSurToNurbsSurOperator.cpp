/*
 * Copies a body while the surfaces of its listed faces give way to B-splines. Run converts each
 * surface once, over the range that PartOf gathers from the listed faces on it, and registers the
 * replacements before it copies any cell. Convert takes an exact spline where the settings allow
 * it and otherwise fits one within the tolerance. The deviation of each surface is remembered, and
 * Loosen widens the copied edges and vertices by it.
 */
#include "VEXTopSurToNurbsSurOperator.h"

#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include <map>

#include "VEXCellCopies.h"
#include "VEXExactSpline.h"
#include "VEXMargins.h"
#include "VEXSplineApproximation.h"
#include "VEXTemporary.h"

VEXTopSurToNurbsSurOperator::VEXTopSurToNurbsSurOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                         const VEXListPtrVEXCell& faces)
    : VEXTopNurbsConversion(factory, data, body) {
  _cells.assign(faces.begin(), faces.end());
}

/// Ranges of u and v.
struct VEXTopSurToNurbsSurOperator::Part {
  double u[2], v[2];

  explicit Part(const VEXSurLimits& limits) { limits.GetExtremities(u[0], v[0], u[1], v[1]); }
  /// As far as another part reaches, but for rounding errors.
  void Hold(const Part& other) {
    // An end moves outwards only when the other one lies clearly beyond it. For a range of 0 to 10
    // near is 1e-5, so 10.000001 leaves the end at 10, while 12 moves it to 12.
    const auto hold = [](double mine[2], const double its[2]) {
      const double near = 1e-6 * (mine[1] - mine[0]);
      mine[0] = its[0] < mine[0] - near ? its[0] : mine[0];
      mine[1] = its[1] > mine[1] + near ? its[1] : mine[1];
    };
    hold(u, other.u);
    hold(v, other.v);
  }
  // Ends within a millionth of the other part's length become equal to its ends, so a face that
  // reaches the border of its surface gives exactly that border and no sliver beside it.
  void SnapTo(const Part& other) {
    const auto snap = [](double mine[2], const double its[2]) {
      const double near = 1e-6 * (its[1] - its[0]);
      for (const int end : {0, 1})
        if (std::abs(mine[end] - its[end]) <= near)
          mine[end] = its[end];
    };
    snap(u, other.u);
    snap(v, other.v);
  }
};

struct VEXTopSurToNurbsSurOperator::Converted {
  Handle(Geom_BSplineSurface) surface;
  double deviation;
};

namespace {

/// The curves in space of a face's edges are as far from its surface as the surface has moved, which is measured in
/// samples. An edge that ends inside the face is no border, but a part of its shape.
void Loosen(VEXGeoFactory* factory, const VEXCell* face, double deviation) {
  BRep_Builder builder;
  // The builder changes the kernel shape; a cell that the factory knows for it gets the same
  // value, so that both agree.
  const auto keep = [factory](const TopoDS_Shape& part, double tolerance) {
    if (VEXCell* cell = VEXKnownCell(factory, part))
      cell->SetTolerance(tolerance);
  };
  TopTools_IndexedMapOfShape edges;
  // A seam is met twice in its face but stands once in the map, so the deviation is added to it
  // only once.
  TopExp::MapShapes(VEXShapeOf(face->GetShape(), TopAbs_FACE), TopAbs_EDGE, edges);
  for (int i = 1; i <= edges.Extent(); ++i) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges(i));
    // The tenth on top allows for larger distances between the samples. An edge of 1e-7 on a
    // surface that moved by 1e-3 gets 0.0011001.
    const double tolerance = BRep_Tool::Tolerance(edge) + 1.1 * deviation;
    builder.UpdateEdge(edge, tolerance);
    keep(edge, tolerance);
    for (TopoDS_Iterator end(edge); end.More(); end.Next()) {
      const TopoDS_Vertex& vertex = TopoDS::Vertex(end.Value());
      builder.UpdateVertex(vertex, tolerance);
      // UpdateVertex only raises a tolerance, so the cell is given what the vertex really has now,
      // which may be more than that of this edge.
      keep(vertex, BRep_Tool::Tolerance(vertex));
    }
  }
}

} // namespace

// Starts from the original limits where the size is to be kept, otherwise from the box of the
// first listed face on the surface, and widens that by the boxes of the others. The surface has to
// belong to a listed face of the body, or there may be no range to return; Run sees to that.
VEXTopSurToNurbsSurOperator::Part VEXTopSurToNurbsSurOperator::PartOf(VEXSurface* surface) const {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  const Part whole(limits);
  const bool cutBack = VEXHidesMargins(surface);
  if (cutBack)
    static_cast<VEXNurbsSurface*>(surface)->GetInitialLimits(limits);
  // Where no margins are hidden, limits still holds the whole surface, and original equals whole.
  const Part original(limits);
  const double endless = GetFactory()->GetInfinite();
  const auto isEndless = [endless](const double range[2]) { return range[0] <= -endless || range[1] >= endless; };
  // Hidden margins come back to the original size only on request. Other surfaces with knots keep
  // their size in any case; those without need the request and finite ranges, so an endless plane
  // is cut to its faces.
  const bool keepsSize =
      cutBack ? _originalLimits != 0
              : surface->GetKnotVectorU() || (_originalLimits && !isEndless(whole.u) && !isEndless(whole.v));

  std::optional<Part> part;
  if (keepsSize)
    part = original;
  VEXListPtrVEXCell faces;
  _body->GetAllCells(faces, 2);
  for (const VEXCell* cell : faces) // every face on the surface has to fit
    if (const auto* face = static_cast<const VEXFace*>(cell); face->GetSurface() == surface && IsListed(face)) {
      face->GetLimits(limits);
      Part box(limits);
      box.SnapTo(original);
      if (part)
        part->Hold(box);
      else
        part = box;
    }
  for (double* range : {part->u, part->v}) { // never beyond the surface
    // The comparison is one of addresses and tells the pass for u from that for v. Surfaces
    // without knots are not clamped, as their faces alone may set the range.
    const double* most = range == part->u ? whole.u : whole.v;
    if (surface->GetKnotVectorU())
      range[0] = std::max(range[0], most[0]), range[1] = std::min(range[1], most[1]);
  }
  return *part;
}

// A deviation of 0 means an exact form here; Run builds its report on that and leaves the
// tolerances of such faces alone.
VEXTopSurToNurbsSurOperator::Converted VEXTopSurToNurbsSurOperator::Convert(VEXSurface* surface,
                                                                            const Part& part) const {
  const Handle(Geom_Surface) source = VEXKernelSurface(surface);
  const Handle(Geom_BSplineSurface) exact = VEXExactSpline(source, part.u, part.v);
  // Curves on a surface stay right only when its points keep their parameters.
  if (!exact.IsNull() && VEXKeepsParameters(source, exact, part.u, part.v, 1e-7)) {
    const bool isRational = exact->IsURational() || exact->IsVRational();
    const bool isBounded = _u.degree || _u.arcs || _v.degree || _v.arcs;
    // Without a tolerance the exact form is taken whatever its degrees and arcs are. With one it
    // has to keep within the bounds, where 4 distinct knots count as 3 arcs, and a rational one
    // passes only if margins are cut back and no bound is set.
    if (!IsPolynomialWanted() ||
        (_u.Allow(exact->UDegree(), exact->NbUKnots() - 1) && _v.Allow(exact->VDegree(), exact->NbVKnots() - 1) &&
         (!isRational || (VEXHidesMargins(surface) && !isBounded))))
      return {exact, 0};
  }
  constexpr int mostArcs = 100;
  const Handle(GeomAdaptor_Surface) whole = new GeomAdaptor_Surface(source, part.u[0], part.u[1], part.v[0], part.v[1]);
  const auto fitWith = [&](int derivatives, bool keepsWays) {
    return VEXFitSurfaceSimply(whole, GetTolerance(), _u.GetDegree(), _v.GetDegree(), _u.GetArcs(mostArcs),
                               _v.GetArcs(mostArcs), derivatives, keepsWays);
  };
  const auto isGood = [&](const VEXFittedSurface& fit) { return fit.deviation <= GetTolerance(); };
  VEXFittedSurface fit = fitWith(2, _continuity > 0);
  if (!isGood(fit)) { // as smooth as possible, but no less than asked for; where the loosest fails, all would
    fit = fitWith(_continuity, false);
    if (!isGood(fit))
      throw VEXError("The surface cannot become a spline of these degrees and segments within this tolerance");
    // The loosest fit has held, so two smoother ones are tried: one derivative with keepsWays,
    // then two without. The first good one wins; if neither is, the loosest stays.
    if (_continuity == 1)
      for (const bool keepsWays : {true, false})
        if (const VEXFittedSurface smoother = fitWith(keepsWays ? 1 : 2, keepsWays); isGood(smoother)) {
          fit = smoother;
          break;
        }
  }
  // A fit may measure 0 and still be no exact form. The floor keeps the two apart.
  return {fit.surface, std::max(fit.deviation, 1e-12)};
}

int VEXTopSurToNurbsSurOperator::Run() {
  Start();
  return VEXGuard([this] {
    VEXListPtrVEXCell faces;
    _body->GetAllCells(faces, 2);
    VEXCellCopies copies(VEXShapeCopier::Geometry::Copy);
    std::map<const VEXSurface*, double> deviations;
    for (VEXCell* cell : faces) {
      VEXSurface* surface = static_cast<VEXFace*>(cell)->GetSurface();
      // Faces that share a surface need no second conversion, since PartOf has allowed for all the
      // listed ones.
      if (!surface || !IsListed(cell) || deviations.count(surface))
        continue;
      const Converted made = Convert(surface, PartOf(surface));
      copies.Replace(VEXKernelSurface(surface), made.surface);
      deviations[surface] = made.deviation;
      // One fitted surface is enough to make the whole result inexact.
      _exact &= made.deviation == 0;
    }
    if (deviations.empty())
      return 1;
    VEXTemporary<VEXBody> body(GetFactory()->CreateBody());
    // This takes the first listed cell, so TakeAlone needs a list that is not empty.
    if (_alone) {
      VEXDomain* shell = body->CreateDomain(2);
      shell->AddCell(copies.Copy(GetFactory(), _cells[0]));
      body->AddDomain(shell);
    }
    for (int i = 1; !_alone && i <= _body->GetNumberOfDomains(); ++i)
      body->AddDomain(copies.Copy(GetFactory(), _body->GetDomain(i)));
    for (const auto& [from, to] : copies.GetCells()) {
      Note(static_cast<VEXCell*>(static_cast<VEXGeometry*>(from)), static_cast<VEXCell*>(to));
      const auto* face = dynamic_cast<VEXFace*>(static_cast<VEXGeometry*>(from));
      const auto converted = face ? deviations.find(face->GetSurface()) : deviations.end();
      // Cells other than converted faces are only noted for the journal.
      if (converted == deviations.end())
        continue;
      if (auto* surface = dynamic_cast<VEXNurbsSurface*>(static_cast<VEXFace*>(to)->GetSurface()))
        surface->CopyMargins({});
      if (converted->second > 0)
        Loosen(GetFactory(), static_cast<VEXFace*>(to), converted->second);
    }
    SetResult(body.Keep());
    return 0;
  });
}

VEXTopSurToNurbsSurOperator* VEXCreateTopSurToNurbsSurOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                               VEXCell* face) {
  VEXListPtrVEXCell faces;
  faces.Append(face);
  auto converter = std::make_unique<VEXTopSurToNurbsSurOperator>(factory, data, body, faces);
  converter->TakeAlone();
  return converter.release();
}

VEXTopSurToNurbsSurOperator* VEXCreateTopSurToNurbsSurOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                               const VEXListPtrVEXCell& faces) {
  return new VEXTopSurToNurbsSurOperator(factory, data, body, faces);
}
