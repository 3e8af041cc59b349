/*
 * Turns the listed edges of a body into B-spline curves and builds new wires from them. Run picks
 * the edges, one Convert finds the curve and range of an edge, the other makes the spline, and
 * AddWire joins the pieces and notes which new cell came from which old one. An exact spline is
 * taken where the bounds on degree, arcs and rationality permit it; otherwise one is fitted within
 * the tolerance, and _exact becomes false. Start has to come before the conversions.
 */
#include "VEXTopCrvToNurbsCrvOperator.h"

#include <BRep_Tool.hxx>
#include <TopoDS.hxx>

#include <optional>

#include "VEXCellCopies.h"
#include "VEXInterpolation.h"
#include "VEXKernelBridge.h"
#include "VEXMargins.h"
#include "VEXSmoothBounds.h"
#include "VEXSplines.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

VEXTopCrvToNurbsCrvOperator::VEXTopCrvToNurbsCrvOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                         const VEXListPtrVEXCell& edges)
    : VEXTopNurbsConversion(factory, data, body) {
  _cells.assign(edges.begin(), edges.end());
}

namespace {

struct SplineFigures {
  int degree, arcs;
  bool isRational;
};

// Takes a spline in space or one on a surface; the kernel object has to be one of these two. Knots
// are counted without their multiplicity, so 0, 1, 2 make two arcs however often each repeats.
SplineFigures FiguresOf(const VEXKernelRef& kernel) {
  const Handle(Standard_Transient) spline = kernel.Get();
  if (const auto inSpace = Handle(Geom_BSplineCurve)::DownCast(spline))
    return {inSpace->Degree(), inSpace->NbKnots() - 1, inSpace->IsRational()};
  const auto onSurface = Handle(Geom2d_BSplineCurve)::DownCast(spline);
  return {onSurface->Degree(), onSurface->NbKnots() - 1, onSurface->IsRational()};
}

/// The same shape, passed at an even pace: between points of equal parameter a curve that runs unevenly seems to stray
/// from a simple one that lies on it. Lengths are followed only roughly, but smoothly: exact ones would take a thousand
/// times as long. None where it nearly rests.
std::optional<VEXFitSource> AtEvenPace(VEXFitSource source) {
  std::vector<double> bounds, reached = {0};
  for (const VEXFitBreak& one : source.breaks)
    bounds.push_back(one.at);
  // Two bounds give 250 parts for their one arc; forty would give 12, which is raised to 16.
  const std::size_t parts = std::max<std::size_t>(16, 500 / bounds.size()); // of each arc
  const double low = bounds.front(), width = bounds.back() - low;
  std::vector<gp_Pnt> places;
  std::vector<double> before;
  for (const double at : VEXDivideArcs(bounds, parts)) {
    const std::vector<double> point = source.eval(at, 0);
    // Sums chords, reading three coordinates, so the source has to be a curve in space.
    if (!places.empty())
      reached.push_back(reached.back() + std::hypot(point[0] - before[0], point[1] - before[1], point[2] - before[2]));
    places.emplace_back((at - low) / width, 0, 0);
    before = point;
  }
  const double whole = reached.back();
  // Lengths are stretched onto the old range, so both ends keep their parameters. With low 2,
  // width 4 and a whole length of 8, a length of 6 becomes 5.
  for (double& length : reached)
    length = low + length * (width / whole);
  // Rounding could leave the last value just beside the bound.
  reached.back() = bounds.back();
  // Written as a negation so that NaN counts as resting too: a curve of no length divides by zero
  // above.
  const auto rests = [](double length, double next) { return !(length < next); };
  if (std::adjacent_find(reached.begin(), reached.end(), rests) != reached.end())
    return std::nullopt;
  // The spline leads from the new parameter to the share of the old range that is gone, held in X.
  const Handle(Geom_BSplineCurve) pace = VEXInterpolate(places, reached);
  // Interpolation can swing back between rising points. Poles that rise throughout rule that out,
  // so the new parameter never runs backwards.
  for (int i = 1; i < pace->NbPoles(); ++i)
    if (!(pace->Pole(i).X() < pace->Pole(i + 1).X()))
      return std::nullopt;
  // Each arc was cut into the same number of parts, so with 250 of them break 1 sits at entry 250
  // and break 2 at entry 500.
  for (std::size_t i = 0; i < bounds.size(); ++i)
    source.breaks[i].at = reached[i * parts];
  const VEXSpline spline = VEXReadSpline(pace); // the kernel would count all knots each time
  auto place = [=, basis = VEXSplineBasis(spline.knots)](double at, int derivative = 0) mutable {
    return (derivative > 0 ? 0 : low) + width * basis.Eval(spline.poles, spline.dimension, at, derivative).front();
  };
  // By the chain rule, the first derivative is multiplied by the pace: where the old parameter
  // runs twice as fast, it doubles. A second derivative would need a further term.
  source.eval = [=, eval = source.eval](double at, int derivative) mutable { // the first one at most
    std::vector<double> value = eval(place(at), derivative);
    for (double& part : value)
      part *= derivative > 0 ? place(at, 1) : 1;
    return value;
  };
  source.distance = [=, distance = source.distance](double at, const std::vector<double>& fitted) mutable {
    return distance(place(at), fitted);
  };
  return source;
}

} // namespace

VEXKernelRef VEXTopCrvToNurbsCrvOperator::Convert(const VEXCurve* curve, double low, double high) {
  const bool inSpace = _inSpace || !VEXIsOnSurface(curve);
  const VEXKernelRef exact = VEXExactSpline(curve, low, high, inSpace);
  if (exact.Get()) {
    const auto [degree, arcs, isRational] = FiguresOf(exact);
    // A rational spline may still pass when the curve hides margins and neither degree nor arcs
    // are bounded.
    const bool onlyCutBack = VEXHidesMargins(curve) && _bounds.degree == 0 && _bounds.arcs == 0;
    if (!IsPolynomialWanted() || (_bounds.Allow(degree, arcs) && (!isRational || onlyCutBack)))
      return exact;
  }
  VEXFitSource source = VEXMendBreaks(VEXFitSourceOf(curve, low, high, inSpace));
  source.smoothness = _continuity;
  source.keepsWays = _continuity > 0 && _bounds.GetDegree() >= VEXLeastDegreeForWays;
  const auto isGood = [&](const VEXFitted& fit) { return fit.deviation <= GetTolerance(); };
  // The second try happens only if the ways were being kept. It leaves keepsWays false in the
  // source it was given, which tells the caller that they were lost.
  const auto convert = [&](VEXFitSource& from, int mostArcs, bool mayLoseWays) {
    VEXFitted fit = VEXFitSimply(from, GetTolerance(), _bounds.GetDegree(), mostArcs);
    if (!isGood(fit) && mayLoseWays && std::exchange(from.keepsWays, false))
      fit = VEXFitSimply(from, GetTolerance(), _bounds.GetDegree(), mostArcs);
    return fit;
  };
  const int mostArcs = _bounds.GetArcs(VEXMostFitArcs);
  // A copy, since convert may change it; the even source below has to start with the ways still
  // wanted.
  VEXFitSource own = source;
  VEXFitted fit = convert(own, mostArcs, true);
  const bool wasGood = isGood(fit);
  if (!VEXIsOnSurface(curve) && (!wasGood || fit.knots.CountArcs() > 1))
    if (std::optional<VEXFitSource> even = AtEvenPace(source)) {
      // After a good first fit this one may use no more arcs, and may drop the ways only if the
      // first did not keep them. It then wins only with fewer poles.
      VEXFitted other = convert(*even, wasGood ? fit.knots.CountArcs() : mostArcs, !wasGood || !own.keepsWays);
      if (isGood(other) && (!wasGood || other.knots.CountPoles() < fit.knots.CountPoles()))
        fit = std::move(other);
    }
  if (!isGood(fit))
    throw VEXError("The curve cannot become a spline of this degree and so many segments within this tolerance");
  _exact = false;
  return VEXSplineOf(fit);
}

VEXTopCrvToNurbsCrvOperator::Piece VEXTopCrvToNurbsCrvOperator::Convert(VEXEdge* edge, short orientation) {
  VEXEdgeCurve* own = edge->GetCurve();
  if (!own)
    throw VEXError("An edge without a curve cannot be converted");
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  const short along = static_cast<short>(orientation * edge->GetSense());
  // An edge that is not listed keeps its curve, so that its wire stays whole; only its limits are
  // put in rising order.
  if (!IsListed(edge))
    return {edge, own, start < end ? VEXCrvLimits(start, end) : VEXCrvLimits(end, start), along};
  VEXCurve* source = _support ? own->GetCurveOn(_support) : nullptr;
  short turn = 1;
  if (source) {
    turn = own->GetRelativeOrientation(source);
    // The parameter is passed as a copy because the result overwrites it.
    own->GetParamOn(source, VEXCrvParam(start), start);
    own->GetParamOn(source, VEXCrvParam(end), end);
  } else {
    source = own->GetReferenceCurve();
  }
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  const VEXCurve_var made = VEXWrapSpline(GetFactory(), Convert(source, low, high), source);
  VEXCrvLimits limits;
  made->GetLimits(limits);
  return {edge, made, limits, static_cast<short>(along * turn)};
}

void VEXTopCrvToNurbsCrvOperator::AddWire(const std::vector<Piece>& pieces, VEXBody* into) {
  std::vector<VEXCurve*> curves;
  std::vector<VEXCrvLimits> limits;
  std::vector<short> orientations;
  for (const Piece& piece : pieces) {
    curves.push_back(piece.curve);
    limits.push_back(piece.limits);
    orientations.push_back(piece.orientation);
  }
  VEXTopWire wire(GetFactory(), GetTopData(), static_cast<int>(pieces.size()), curves.data(), limits.data(),
                  orientations.data());
  wire.Run();
  const VEXTemporary<VEXBody> made(wire.GetResult());
  VEXListPtrVEXCell edges;
  made->GetAllCells(edges, 1);
  for (int i = 1; i <= made->GetNumberOfDomains(); ++i)
    into->AddDomain(made->GetDomain(i));
  // Relies on the new edges coming in the order of the pieces. The list counts from 1, the vector
  // from 0.
  for (int i = 1; i <= edges.Size() && i <= static_cast<int>(pieces.size()); ++i) {
    auto* to = static_cast<VEXEdge*>(edges[i]);
    VEXEdge* from = pieces[static_cast<std::size_t>(i) - 1].edge;
    // The new edge may run against the old one, so vertices are paired by distance. On a closed
    // edge both distances are equal, and it counts as running the same way.
    const bool sameWay = from->GetStartVertex()->GetMathPoint().DistanceTo(to->GetStartVertex()->GetMathPoint()) <=
                         from->GetEndVertex()->GetMathPoint().DistanceTo(to->GetStartVertex()->GetMathPoint());
    Note(from, to);
    Note(from->GetStartVertex(), sameWay ? to->GetStartVertex() : to->GetEndVertex());
    Note(from->GetEndVertex(), sameWay ? to->GetEndVertex() : to->GetStartVertex());
  }
}

/// The edge of a pole runs on its surface, but in space it is a point.
bool VEXTopCrvToNurbsCrvOperator::HasCurve(const VEXEdge* edge) const {
  return !_inSpace || !BRep_Tool::Degenerated(TopoDS::Edge(VEXShape(edge)));
}

bool VEXTopCrvToNurbsCrvOperator::HasWires() const {
  for (int i = 1; i <= _body->GetNumberOfDomains(); ++i)
    if (_body->GetDomain(i)->GetDimension() == 1)
      return true;
  return false;
}

int VEXTopCrvToNurbsCrvOperator::Run() {
  Start();
  return VEXGuard([this] {
    VEXTemporary<VEXBody> body(GetFactory()->CreateBody());
    // With wires, each domain is copied or rebuilt; otherwise each listed edge gets a wire of its
    // own.
    if (HasWires() && !_alone) {
      VEXCellCopies others(VEXShapeCopier::Geometry::Copy);
      for (int i = 1; i <= _body->GetNumberOfDomains(); ++i) {
        VEXDomain* wire = _body->GetDomain(i);
        if (wire->GetDimension() != 1) {
          body->AddDomain(others.Copy(GetFactory(), wire));
          continue;
        }
        std::vector<Piece> pieces;
        for (int k = 1; k <= wire->GetNumberOfCells(); ++k)
          if (auto* edge = dynamic_cast<VEXEdge*>(wire->GetCell(k)); edge && HasCurve(edge))
            pieces.push_back(Convert(edge, wire->GetCellOrientation(k)));
        if (!pieces.empty())
          AddWire(pieces, body);
      }
      for (const auto& [from, to] : others.GetCells())
        Note(static_cast<VEXCell*>(static_cast<VEXGeometry*>(from)), static_cast<VEXCell*>(to));
    } else {
      VEXListPtrVEXCell edges;
      _body->GetAllCells(edges, 1);
      for (VEXCell* edge : edges)
        if (IsListed(edge) && HasCurve(static_cast<VEXEdge*>(edge)))
          AddWire({Convert(static_cast<VEXEdge*>(edge), 1)}, body);
    }
    // Nothing was converted or copied: 1 is returned and no result is set.
    if (body->GetNumberOfDomains() == 0)
      return 1;
    SetResult(body.Keep());
    return 0;
  });
}

VEXTopCrvToNurbsCrvOperator* VEXCreateTopCrvToNurbsCrvOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                               VEXCell* edge) {
  VEXListPtrVEXCell edges;
  edges.Append(edge);
  // Held by a unique_ptr so that it is deleted if TakeAlone throws; afterwards the caller owns it.
  auto converter = std::make_unique<VEXTopCrvToNurbsCrvOperator>(factory, data, body, edges);
  converter->TakeAlone();
  return converter.release();
}

VEXTopCrvToNurbsCrvOperator* VEXCreateTopCrvToNurbsCrvOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                               const VEXListPtrVEXCell& edges) {
  return new VEXTopCrvToNurbsCrvOperator(factory, data, body, edges);
}
