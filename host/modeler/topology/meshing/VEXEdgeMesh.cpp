/*
 * Chooses the parameters at which an edge is meshed and evaluates its points, so that the faces
 * round it can share them. The lines of each neighbouring face are crossed with the edge's curve
 * on that face, near coincidences are merged, and further points are added between where the curve
 * is not an isoparametric one. All crossings must be gathered before the mesh is made, as they are
 * collected in one list that making the mesh extends and sorts. The result is kept on the edge
 * with the change count, limits and lines it came from.
 */
#include "VEXEdgeMesh.h"

#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_Line.hxx>

#include <algorithm>
#include <cmath>

#include "VEXFaceLines.h"
#include "VEXKernel.h"
#include "VEXSmoothBounds.h"
#include "VEXXHContext.h"

namespace {

struct Crossing {
  double at;
  // Measured in the parameter of the curve, not in that of the surface, so that crossings of
  // different faces can be compared.
  double reach; // further on the curve has left the line
};

/// Where a coordinate of a curve passes the lines.
class Passages {
public:
  // Samples the curve so that each piece can be tested by its two ends. A straight line needs only
  // its ends. A spline of degree 3 with two smooth intervals gets 2 * 6 pieces and so 13 places.
  // Both references must outlive this object.
  Passages(const Geom2dAdaptor_Curve& curve, std::vector<Crossing>& found) : _curve(curve), _found(found) {
    const double low = curve.FirstParameter(), high = curve.LastParameter();
    if (curve.GetType() == GeomAbs_Line)
      _at = {low, high};
    else {
      TColStd_Array1OfReal bounds(1, curve.NbIntervals(GeomAbs_CN) + 1);
      curve.Intervals(bounds, GeomAbs_CN);
      const int parts = curve.GetType() == GeomAbs_BSplineCurve ? 2 * curve.Degree() : 24;
      for (int i = 1; i < bounds.Upper(); ++i)
        for (int k = 0; k < parts; ++k)
          _at.push_back(bounds(i) + (bounds(i + 1) - bounds(i)) * k / parts);
      _at.push_back(high);
    }
    for (const double t : _at)
      _places.push_back(curve.Value(t));
  }

  void Find(const std::vector<double>& lines, double near, int coordinate) {
    for (std::size_t i = 1; i < _at.size(); ++i) {
      const double from = _places[i - 1].Coord(coordinate), to = _places[i].Coord(coordinate);
      if (std::abs(to - from) <= 1e-3 * near)
        continue; // along a line, if there is one
      const auto [low, high] = std::minmax(from, to);
      // The lines must ascend for the binary search. Dividing by the slope turns a nearness on the
      // surface into one on the curve: with near 0.01, a piece 0.5 long in parameter and a
      // coordinate that moves by 2, the reach is 0.0025. A line right at a sample is found by both
      // pieces beside it, and Params merges the two.
      for (auto line = std::lower_bound(lines.begin(), lines.end(), low); line != lines.end() && *line <= high; ++line)
        _found.push_back({Root(i, *line, coordinate), near * (_at[i] - _at[i - 1]) / std::abs(to - from)});
    }
  }

private:
  /// False position, each time with the half of the weight for an end that stays.
  double Root(std::size_t i, double line, int coordinate) const {
    // The line lies between the two ends, so the offsets differ in sign or one is zero, and a zero
    // skips the loop. With offsets -1 and 3 over parameters 0 to 4 the first guess is 0 + 4 * -1 /
    // -4 = 1, which is already exact for a straight curve.
    double a = _at[i - 1], b = _at[i];
    double atA = _places[i - 1].Coord(coordinate) - line, atB = _places[i].Coord(coordinate) - line;
    for (int step = 0, kept = 0; step < 50 && atA != 0 && atB != 0; ++step) {
      const double t = a + (b - a) * atA / (atA - atB);
      if (_curve.GetType() == GeomAbs_Line || b - a <= 1e-12 * (_at.back() - _at.front()))
        return t;
      const double here = _curve.Value(t).Coord(coordinate) - line;
      if (std::abs(here) <= 1e-12 * std::abs(_places[i].Coord(coordinate) - _places[i - 1].Coord(coordinate)))
        return t;
      if ((here > 0) == (atB > 0)) {
        b = t, atB = here;
        // Only when the same end has stayed twice running is its offset halved. This pulls the
        // next guess towards that end; plain false position could creep up from one side for all
        // 50 steps.
        atA /= kept == 1 ? 2 : 1;
        kept = 1;
      } else {
        a = t, atA = here;
        atB /= kept == 2 ? 2 : 1;
        kept = 2;
      }
    }
    return atA == 0 ? a : b;
  }

  const Geom2dAdaptor_Curve& _curve;
  std::vector<Crossing>& _found;
  std::vector<double> _at;
  std::vector<gp_Pnt2d> _places;
};

// Faces without a container are used only when no face with one is left, so they add no lines to
// an edge still in use.
std::vector<const VEXFace*> FacesRound(const VEXEdge& edge) {
  std::vector<const VEXFace*> faces, gone;
  for (const VEXCell* user : edge.GetUserCells())
    if (const auto* face = dynamic_cast<const VEXFace*>(user))
      (face->GetContainer() ? faces : gone).push_back(face);
  return faces.empty() ? gone : faces; // what has left the part stays readable
}

class EdgeMesh {
public:
  EdgeMesh(const VEXEdge& edge, const VEXMeshLimits& limits) : _edge(edge), _limits(limits) {
    VEXCrvParam start, end;
    edge.GetParams(start, end);
    // The edge may run against its curve, so its start can have the higher parameter. Everything
    // below works from low to high.
    std::tie(_low, _high) = std::minmax(start.GetParam(), end.GetParam());
  }

  void Cross(const VEXFace& face, const VEXFaceLines& lines) {
    const VEXPCurve* former = nullptr;
    for (const short side : {1, -1}) { // a seam has two curves
      const VEXPCurve* on = _edge.GetPCurve(&face, side);
      if (!on || on == former)
        continue;
      former = on;
      const Geom2dAdaptor_Curve curve(VEXKernelCurve2d(on), _low, _high);
      Passages passages(curve, _crossings);
      passages.Find(lines.u, lines.nearU, 1);
      passages.Find(lines.v, lines.nearV, 2);
    }
  }

  VEXCurveMesh Make() {
    const VEXCurve* reference = _edge.GetCurve()->GetReferenceCurve();
    const auto* on = dynamic_cast<const VEXPCurve*>(reference);
    VEXCurveMesh mesh;
    if (!on) {
      const Handle(Adaptor3d_Curve) curve = VEXAdaptor(reference);
      mesh = Between(*curve, [&](double t) { return VEXFromKernel(curve->Value(t)); });
    } else {
      const Handle(Geom_Surface) surface = VEXKernelSurface(on->GetSurface());
      const Geom2dAdaptor_Curve curve(VEXKernelCurve2d(on), _low, _high);
      const auto pointAt = [&](double t) {
        const gp_Pnt2d uv = curve.Value(t);
        return VEXFromKernel(surface->Value(uv.X(), uv.Y()));
      };
      if (on->GetIsoType() != 0) { // between the lines it is straight enough
        // No corners are passed, so the points are just the ends and the crossings.
        mesh.params = Params({});
        for (const double t : mesh.params)
          mesh.points.push_back(pointAt(t));
      } else
        mesh = Between(curve, pointAt);
    }
    // The ends come from the vertices and not from the curve, so that neighbouring edges meet
    // exactly even if their curves miss the vertex slightly. With a positive sense the low
    // parameter belongs to the start vertex.
    const bool isForward = _edge.GetSense() > 0; // edges that meet have one point there
    mesh.points.front() = (isForward ? _edge.GetStartVertex() : _edge.GetEndVertex())->GetMathPoint();
    mesh.points.back() = (isForward ? _edge.GetEndVertex() : _edge.GetStartVertex())->GetMathPoint();
    return mesh;
  }

private:
  template <class Curve> std::vector<double> Bounds(const Curve& curve, GeomAbs_Shape sort) const {
    TColStd_Array1OfReal bounds(1, curve.NbIntervals(sort) + 1);
    curve.Intervals(bounds, sort);
    return {bounds.begin(), bounds.end()};
  }

  template <class Curve> VEXCurveMesh Between(const Curve& curve, const std::function<VEXMathPoint(double)>& pointAt) {
    return VEXMeshBetween(Params(Bounds(curve, GeomAbs_C1)),
                          VEXDivideArcs(Bounds(curve, GeomAbs_CN), VEXPartsOfArc(curve)), pointAt, _limits);
  }

  /// The ends, the corners and the crossings. Of those that all but coincide for one of the faces that stays which has
  /// the least reach: the other lines take it for theirs.
  std::vector<double> Params(const std::vector<double>& corners) {
    const double least = 1e-9 * (_high - _low);
    for (const double t : corners)
      _crossings.push_back({t, least});
    std::sort(_crossings.begin(), _crossings.end(), [](const Crossing& a, const Crossing& b) { return a.at < b.at; });
    std::vector<Crossing> kept = {{_low, 0}};
    for (const Crossing& crossing : _crossings) {
      // The high end is appended last in any case, so whatever is too close to it gives way.
      if (_high - crossing.at <= std::max(crossing.reach, least))
        continue;
      // With 0.30 of reach 0.02 kept and 0.31 of reach 0.01 next, the gap of 0.01 is within 0.02,
      // and 0.31 replaces 0.30. The low end has reach 0, so nothing can replace it.
      if (crossing.at - kept.back().at > std::max({crossing.reach, kept.back().reach, least}))
        kept.push_back(crossing);
      else if (crossing.reach < kept.back().reach)
        kept.back() = crossing;
    }
    std::vector<double> params;
    for (const Crossing& crossing : kept)
      params.push_back(crossing.at);
    params.push_back(_high);
    return params;
  }

  const VEXEdge& _edge;
  const VEXMeshLimits& _limits;
  double _low, _high;
  std::vector<Crossing> _crossings;
};

struct KeptEdgeMesh {
  std::uint64_t at = 0; // the change count
  VEXMeshLimits limits;
  std::vector<std::shared_ptr<const VEXFaceLines>> lines;
  std::shared_ptr<const VEXCurveMesh> mesh;
};

} // namespace

std::shared_ptr<const VEXCurveMesh> VEXMeshOf(const VEXEdge* edge, const VEXMeshLimits& limits) {
  if (!edge->GetCurve())
    throw VEXError("This edge has no curve");
  auto& kept = edge->Keep<KeptEdgeMesh>();
  const std::vector<const VEXFace*> faces = FacesRound(*edge);
  std::vector<std::shared_ptr<const VEXFaceLines>> lines;
  // A null entry keeps the lines in step with the faces, which are paired by index below.
  for (const VEXFace* face : faces)
    if (!VEXXHContext::Run([&] { lines.push_back(VEXLinesOf(face, limits)); }))
      lines.push_back(nullptr); // a damaged neighbour, which has no mesh itself
  // The lines are compared as pointers. This works because VEXLinesOf returns the same object as
  // long as its lines stay equal.
  if (kept.mesh && kept.at == edge->GetChangeCount() && kept.limits == limits && kept.lines == lines)
    return kept.mesh;
  VEXCurveMesh mesh = VEXGuard([&] {
    EdgeMesh made(*edge, limits);
    for (std::size_t i = 0; i < faces.size(); ++i)
      if (lines[i])
        made.Cross(*faces[i], *lines[i]);
    return made.Make();
  });
  // An equal mesh leaves the old object in place, so callers can tell by the pointer that no point
  // moved. The keys below are renewed even so, to spare the next call the work.
  if (!kept.mesh || !(*kept.mesh == mesh))
    kept.mesh = std::make_shared<const VEXCurveMesh>(std::move(mesh));
  kept.at = edge->GetChangeCount();
  kept.limits = limits;
  kept.lines = std::move(lines);
  return kept.mesh;
}

namespace {
struct RoughBox {
  VEXMathBox box;
};
} // namespace

const VEXMathBox& VEXRoughBoxOf(const VEXEdge* edge) {
  const VEXEdgeCurve* curve = edge->GetCurve();
  if (!curve)
    throw VEXError("This edge has no curve");
  return edge
      ->Derive<RoughBox>([&] {
        constexpr int parts = 8;
        const auto rough = std::make_shared<RoughBox>();
        VEXCrvParam start, end;
        edge->GetParams(start, end);
        // Nine points at even steps: from 2 to 6 they are 0.5 apart. The curve may bulge out of
        // the box between them, so it is an estimate of size and no bound.
        for (int i = 0; i <= parts; ++i)
          rough->box.Add(curve->EvalPoint({start.GetParam() + (end.GetParam() - start.GetParam()) * i / parts, 0, 0}));
        return rough;
      })
      .box;
}
