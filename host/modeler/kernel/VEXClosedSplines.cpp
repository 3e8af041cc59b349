/*
 * Re-cuts periodic B-spline curves and surfaces where an edge or face begins, so that a part
 * crossing the seam lies in one unbroken parameter range. For a whole shape the faces go first:
 * Opener gives them cut surfaces and notes the curves of their edges, then writes those curves
 * back together, and the edges' space curves follow. Cut splines keep the parameters of the part,
 * so the ranges stored in edges stay valid. Single curves that merely end where they begin are
 * made periodic and then take the same cut.
 */
#include "VEXClosedSplines.h"

#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

#include <array>
#include <map>
#include <vector>

#include "VEXKernelGuard.h"

namespace {

struct Range {
  double low, high;
  double Length() const { return high - low; }
  // The slack comes from this range, not from the part: 0 to 4 still holds a part that ends at 4 +
  // 4e-9.
  bool Holds(const Range& part) const {
    const double near = 1e-9 * Length();
    return part.low >= low - near && part.high <= high + near;
  }
};

// All knots shift alike, so the shape stays and the parameters move. If a spline of period 4 must
// start at -1 and its cut starts at 3, every knot moves by -4.
TColStd_Array1OfReal Moved(TColStd_Array1OfReal knots, double first) { // the kernel cuts closed splines within one turn
  const double by = first - knots.First();
  for (double& knot : knots)
    knot += by;
  return knots;
}

/// The same curve, from the start of a part that runs over its own start; null where there is nothing to do.
template <class Spline, class Curve>
opencascade::handle<Spline> Opened(const opencascade::handle<Curve>& curve, const Range& part) {
  const auto spline = opencascade::handle<Spline>::DownCast(curve);
  if (spline.IsNull() || !spline->IsPeriodic() || Range{spline->FirstParameter(), spline->LastParameter()}.Holds(part))
    return {};
  const auto opened = opencascade::handle<Spline>::DownCast(spline->Copy());
  // A full turn is cut, not just the part: with period 4, a part from 3 to 5 gives a curve from 3
  // to 7. Segment works in place, hence the copy.
  opened->Segment(part.low, part.low + spline->Period());
  opened->SetKnots(Moved(opened->Knots(), part.low));
  return opened;
}

/// A closed surface, cut open so that the parts of some faces lie on it whole.
struct Sheet {
  Handle(Geom_Surface) surface;
  Range u, v;
};

/// Where a part begins; of a whole turn the middle of the rounding errors.
double StartOf(const Range& part, double period) { return part.low + std::max(0.0, part.Length() - period) / 2; }

Sheet OpenedAt(const Handle(Geom_BSplineSurface) & spline, const Sheet& whole, const Range& u, const Range& v) {
  Sheet sheet{Handle(Geom_Surface)::DownCast(spline->Copy()), whole.u, whole.v};
  // A direction that already holds the part keeps its bounds. Where a part is longer than a turn,
  // the excess is split between both ends: with period 4, a part from 0.998 to 5.002 gives a sheet
  // from 1 to 5.
  if (spline->IsUPeriodic() && !whole.u.Holds(u))
    sheet.u.low = StartOf(u, whole.u.Length()), sheet.u.high = sheet.u.low + whole.u.Length();
  if (spline->IsVPeriodic() && !whole.v.Holds(v))
    sheet.v.low = StartOf(v, whole.v.Length()), sheet.v.high = sheet.v.low + whole.v.Length();
  const auto opened = Handle(Geom_BSplineSurface)::DownCast(sheet.surface);
  opened->Segment(sheet.u.low, sheet.u.high, sheet.v.low, sheet.v.high);
  opened->SetUKnots(Moved(opened->UKnots(), sheet.u.low));
  opened->SetVKnots(Moved(opened->VKnots(), sheet.v.low));
  return sheet;
}

// Open changes the faces but only notes the curves of their edges, because a shared edge is read
// again, against its old surface, when the next face comes.
class Opener {
public:
  void Open(const TopoDS_Face& face) { // forward
    const Handle(Geom_Surface) before = BRep_Tool::Surface(face), now = SheetFor(face, before);
    if (now != before)
      BRep_Builder().UpdateFace(face, now, TopLoc_Location(), BRep_Tool::Tolerance(face));
    for (TopExp_Explorer at(face, TopAbs_EDGE); at.More(); at.Next()) {
      const TopoDS_Edge& edge = TopoDS::Edge(at.Current());
      Use use{edge, now};
      bool isStored = false;
      // The edge still has its curve under the old surface, although the face may have its new one
      // by now. A curve computed on the spot, as on a plane, isn't stored, so there is nothing to
      // replace.
      const Handle(Geom2d_Curve) curve =
          BRep_Tool::CurveOnSurface(edge, before, TopLoc_Location(), use.range.low, use.range.high, &isStored);
      if (curve.IsNull() || !isStored)
        continue;
      const Handle(Geom2d_Curve) opened = Opened<Geom2d_BSplineCurve>(curve, use.range);
      // The first visit makes the entry; a later one from the other side of a seam fills the other
      // slot. A change on either side gets both written.
      Use& known = _uses.try_emplace({edge.TShape().get(), now.get()}, use).first->second;
      known.curves[edge.Orientation() == TopAbs_REVERSED] = opened ? opened : curve;
      known.isNew |= now != before || opened;
      if (now != before)
        _left.emplace(std::pair(edge.TShape().get(), before.get()), std::pair(edge, before));
    }
  }

  /// Once all faces are open: an edge has one curve on a surface, or two where its faces lie on both sides of a seam.
  void WriteCurves() const {
    BRep_Builder builder;
    for (const auto& [key, use] : _uses) {
      if (!use.isNew)
        continue;
      const auto& [forward, reversed] = use.curves;
      const double tolerance = BRep_Tool::Tolerance(use.edge);
      // Both curves of a seam go in with one call, since an update with a single curve replaces
      // all that the edge had on that surface.
      if (forward && reversed && forward != reversed)
        builder.UpdateEdge(use.edge, forward, reversed, use.surface, TopLoc_Location(), tolerance);
      else
        builder.UpdateEdge(use.edge, forward ? forward : reversed, use.surface, TopLoc_Location(), tolerance);
      builder.Range(use.edge, use.surface, TopLoc_Location(), use.range.low, use.range.high);
    }
    // The curve on the old surface goes, unless a face that stayed there still uses the edge,
    // which an entry in _uses shows. A null curve removes it, and the tolerance of 0 has no
    // effect, as the kernel only raises tolerances here.
    for (const auto& [key, left] : _left)
      if (!_uses.contains(key))
        builder.UpdateEdge(left.first, Handle(Geom2d_Curve)(), left.second, TopLoc_Location(), 0);
  }

private:
  struct Use {
    TopoDS_Edge edge;
    Handle(Geom_Surface) surface;
    Range range{};
    std::array<Handle(Geom2d_Curve), 2> curves{}; // where the edge runs forward, and where it is reversed
    bool isNew = false;
  };
  using Key = std::pair<const void*, const void*>; // edge and surface

  // Faces share a sheet where they can. On a surface closed in u from 0 to 4, a face from 3 to 5
  // gets a sheet from 3 to 7, a face from 5 to 6.5 joins it, and one from 1 to 2 stays on the
  // original.
  Handle(Geom_Surface) SheetFor(const TopoDS_Face& face, const Handle(Geom_Surface) & surface) {
    const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface);
    if (spline.IsNull() || !(spline->IsUPeriodic() || spline->IsVPeriodic()))
      return surface;
    Range u{}, v{};
    BRepTools::UVBounds(face, u.low, u.high, v.low, v.high);
    std::vector<Sheet>& sheets = _sheets[surface.get()];
    if (sheets.empty()) {
      Sheet& whole = sheets.emplace_back(Sheet{surface, {}, {}});
      surface->Bounds(whole.u.low, whole.u.high, whole.v.low, whole.v.high);
    }
    for (const Sheet& sheet : sheets)
      if (sheet.u.Holds(u) && sheet.v.Holds(v))
        return sheet.surface;
    return sheets.emplace_back(OpenedAt(spline, sheets.front(), u, v)).surface;
  }

  // The keys are bare addresses. The handles and edges kept in the values hold those objects
  // alive, so no address is reused while the maps exist.
  std::map<const void*, std::vector<Sheet>> _sheets; // of each closed surface, itself first
  std::map<Key, Use> _uses;
  std::map<Key, std::pair<TopoDS_Edge, Handle(Geom_Surface)>> _left;
};

} // namespace

void VEXOpenClosedSplines(const TopoDS_Shape& shape) {
  VEXGuard([&] {
    Opener opener;
    TopTools_IndexedMapOfShape faces, edges;
    TopExp::MapShapes(shape, TopAbs_FACE, faces);
    TopExp::MapShapes(shape, TopAbs_EDGE, edges);
    for (int i = 1; i <= faces.Extent(); ++i)
      opener.Open(TopoDS::Face(faces(i).Oriented(TopAbs_FORWARD)));
    opener.WriteCurves();
    for (int i = 1; i <= edges.Extent(); ++i) {
      const TopoDS_Edge& edge = TopoDS::Edge(edges(i));
      Range range{};
      const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, range.low, range.high);
      if (const Handle(Geom_Curve) opened = Opened<Geom_BSplineCurve>(curve, range))
        BRep_Builder().UpdateEdge(edge, opened, BRep_Tool::Tolerance(edge));
    }
  });
}

namespace {

template <class Spline> bool EndsAtStart(const Standard_Transient* curve, double near) {
  const auto* spline = dynamic_cast<const Spline*>(curve);
  return spline && !spline->IsPeriodic() && spline->StartPoint().Distance(spline->EndPoint()) <= near;
}

template <class Spline, class Curve>
opencascade::handle<Curve> RunOn(const opencascade::handle<Curve>& curve, const Range& part) {
  const Range whole = {curve->FirstParameter(), curve->LastParameter()};
  // A part longer than the whole turn can't fit on one either and gets the curve back unchanged,
  // as does a spline that is periodic already. The curve must not be null.
  if (whole.Holds(part) || part.Length() > whole.Length() * (1 + 1e-9) || !VEXEndsAtStart(curve.get()))
    return curve;
  return VEXGuard([&]() -> opencascade::handle<Curve> {
    const auto ring = opencascade::handle<Spline>::DownCast(curve->Copy());
    // From 0 to 4 the ring has period 4, so a part from 3 to 5 is cut from 3 to 7 and passes the
    // old end at 4.
    ring->SetPeriodic();
    return Opened<Spline, Curve>(ring, part);
  });
}

} // namespace

// Null, other kinds of curve and periodic splines give false. The gap allowed is tighter for plane
// curves, which are measured in the parameters of a surface.
bool VEXEndsAtStart(const Standard_Transient* curve) {
  return EndsAtStart<Geom_BSplineCurve>(curve, 1e-7) || EndsAtStart<Geom2d_BSplineCurve>(curve, 1e-9);
}

Handle(Geom_Curve) VEXRunOn(const Handle(Geom_Curve) & curve, double low, double high) {
  return RunOn<Geom_BSplineCurve>(curve, {low, high});
}

Handle(Geom2d_Curve) VEXRunOn(const Handle(Geom2d_Curve) & curve, double low, double high) {
  return RunOn<Geom2d_BSplineCurve>(curve, {low, high});
}
