/*
 * Converts between places on a wire and lengths along it, either absolute or as a ratio of the
 * whole. A MeasuredRun, derived from the wire and kept with it, lists the edges with the length
 * before each. PlaceAt and PointAt go from a length to an edge and a point, while LengthTo goes
 * from a point to a length. The static ratio functions and the two operators are built on these.
 */
#include <algorithm>

#include "VEXCurveLength.h"
#include "VEXEdgeSearch.h"
#include "VEXKernelBridge.h"
#include "VEXTopMeasures.h"

namespace {

/// The edges of a wire one after the other, with the length up to each.
struct MeasuredRun {
  struct Piece {
    VEXEdge* edge;
    short orientation; // in the wire
    double before, length;
  };
  std::vector<Piece> pieces;
  double length = 0;

  explicit MeasuredRun(const VEXDomain* wire) {
    for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
      if (auto* edge = dynamic_cast<VEXEdge*>(wire->GetCell(i))) {
        // Edges 3 and 4 long get 0 and 3 as the length before them, and the run ends at 7.
        pieces.push_back({edge, wire->GetCellOrientation(i), length, edge->GetLength()});
        length += pieces.back().length;
      }
  }
};

const MeasuredRun& RunOf(const VEXDomain* wire) { // lengths are kept until the wire changes
  return wire->Derive<MeasuredRun>([wire] { return std::make_shared<const MeasuredRun>(wire); });
}

// Only the first domain is considered. Null is returned for no body, for a domain that is not a
// wire, and for an empty one.
const VEXDomain* FirstWire(const VEXBody* body) {
  const VEXDomain* first = body ? body->GetDomain(1) : nullptr;
  return first && first->GetDimension() == 1 && first->GetNumberOfCells() > 0 ? first : nullptr;
}

/// The parameter at a part of an edge's length from its start vertex.
double ParamAt(const VEXEdge* edge, double local, double length) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  // The ends are returned as they are, without a search along the curve, and an edge without
  // length gives its start.
  if (local <= 0 || length <= 0)
    return start.GetParam();
  if (local >= 1)
    return end.GetParam();
  return VEXParamAtLength(*VEXAdaptor(edge->GetCurve()), start.GetParam(), local * length, end.GetParam());
}

/// The edge at a length from the start of the wire, and the part of its own length from its start vertex.
std::pair<const MeasuredRun::Piece*, double> PlaceAt(const MeasuredRun& run, double length) {
  // Takes the last edge that begins at or before the length, so at a joint the later one wins; the
  // run must not be empty. With edges 3 and 4 long, a length of 4 falls on the second at (4 - 3) /
  // 4 = 0.25, or at 0.75 if the wire runs through it backwards.
  const MeasuredRun::Piece* at = &run.pieces.front();
  for (const MeasuredRun::Piece& piece : run.pieces)
    if (length >= piece.before)
      at = &piece;
  const double local = at->length > 0 ? std::clamp((length - at->before) / at->length, 0.0, 1.0) : 0;
  return {at, at->orientation < 0 ? 1 - local : local};
}

VEXMathPoint PointAt(const MeasuredRun& run, double length) {
  const auto [at, local] = PlaceAt(run, length);
  return at->edge->GetCurve()->EvalPoint({ParamAt(at->edge, local, at->length), 0, 0});
}

/// The length from the start of the wire to the foot of a point; where the wire closes it is 0.
double LengthTo(const MeasuredRun& run, const VEXMathPoint& point) {
  // The start of the wire is the first candidate, which gives 0 rather than the full length where
  // a closed wire meets itself.
  double least = PointAt(run, 0).DistanceTo(point), length = 0;
  for (const MeasuredRun::Piece& piece : run.pieces) {
    const auto foot = VEXSearch(piece.edge).Find(point);
    // At a joint both edges have the same foot; the margin leaves it to the earlier one.
    if (foot.distance >= least - 1e-9)
      continue;
    least = foot.distance;
    VEXCrvParam start, end;
    piece.edge->GetParams(start, end);
    // The end at which the wire enters the edge, so that the length is counted along the wire for
    // reversed edges too.
    const double from = (piece.orientation > 0 ? start : end).GetParam();
    length = piece.before + VEXLengthBetween(*VEXAdaptor(piece.edge->GetCurve()), from, foot.parameter);
  }
  // Lengths that are summed and measured separately may overshoot the total by rounding.
  return std::min(length, run.length);
}

} // namespace

int VEXPGMStaticGlobalRatio::VEXMathPointFromGR(const VEXBody* body, VEXTopData*, double ratio, VEXMathPoint& point) {
  const VEXDomain* wire = FirstWire(body);
  if (!wire)
    return 0;
  const MeasuredRun& run = RunOf(wire);
  // Ratios out of range are drawn to the nearer end, so 1.5 gives the end of the wire.
  point = PointAt(run, std::clamp(ratio, 0.0, 1.0) * run.length);
  return 1;
}

int VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(const VEXBody* body, VEXTopData*, const VEXMathPoint& point,
                                                double& ratio) {
  const VEXDomain* wire = FirstWire(body);
  // A wire without length has no ratio, and dividing by it is avoided.
  if (!wire || RunOf(wire).length <= 0)
    return 0;
  ratio = LengthTo(RunOf(wire), point) / RunOf(wire).length;
  return 1;
}

int VEXPGMStaticGlobalRatio::VEXLocaleFromGR(const VEXBody* body, double ratio, VEXEdge*& edge, double& local) {
  const VEXDomain* wire = FirstWire(body);
  constexpr double roundingError = 1e-9;
  // Here a ratio out of range is refused, apart from rounding: 1 + 5e-10 passes and is clamped
  // below. Written as a negation, the test refuses NaN as well.
  if (!wire || !(ratio >= -roundingError && ratio <= 1 + roundingError))
    return 0;
  const MeasuredRun& run = RunOf(wire);
  const auto [at, part] = PlaceAt(run, std::clamp(ratio, 0.0, 1.0) * run.length);
  edge = at->edge;
  // Counted from the start vertex of the edge, even where the wire runs the other way.
  local = part;
  return 1;
}

VEXLengthFromBodyOnWire::VEXLengthFromBodyOnWire(VEXGeoFactory* factory, VEXTopData* data, VEXVertex* from,
                                                 VEXVertex* to, VEXWire* wire, VEXSkillValue skill)
    : VEXTopOperator(factory, data), _from(from), _to(to), _wire(wire) {
  // With any other skill the caller has to call Run before the distance is there.
  if (skill == 0)
    VEXLengthFromBodyOnWire::Run();
}

int VEXLengthFromBodyOnWire::Run() {
  const ::MeasuredRun& run = RunOf(_wire);
  // Has a sign: it is negative if the second vertex comes before the first along the wire.
  _distance = LengthTo(run, _to->GetMathPoint()) - LengthTo(run, _from->GetMathPoint());
  return 0;
}

VEXLengthFromBodyOnWire* VEXCreateLengthFromBodyOnWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* from,
                                                       VEXBody* to, VEXBody* body) {
  VEXListPtrVEXCell starts, ends;
  from->GetAllCells(starts, 0);
  to->GetAllCells(ends, 0);
  auto* wire = dynamic_cast<VEXWire*>(body->GetDomain(1));
  if (starts.Size() == 0 || ends.Size() == 0 || !wire)
    throw VEXError("A length is measured between two points along a wire");
  // Only the first vertex of each body is used. A skill of 0 makes the constructor measure at
  // once.
  return new VEXLengthFromBodyOnWire(factory, data, static_cast<VEXVertex*>(starts[1]),
                                     static_cast<VEXVertex*>(ends[1]), wire, 0);
}

VEXBodyFromLengthOnWire::VEXBodyFromLengthOnWire(VEXGeoFactory* factory, VEXTopData* data, VEXWire* wire,
                                                 VEXVertex* from, double length, int, VEXSkillValue)
    : VEXTopOperator(factory, data) {
  const ::MeasuredRun& run = RunOf(wire);
  // A negative length goes back against the direction of the wire.
  double at = LengthTo(run, from->GetMathPoint()) + length;
  VEXVertex *start = nullptr, *end = nullptr;
  wire->GetExtremities(start, end);
  // A wire without a start vertex counts as closed, and the length is brought into one turn: on a
  // wire 10 long, 23 becomes 3 and -2 becomes 8.
  if (!start && run.length > 0) // round a closed wire
    at -= run.length * std::floor(at / run.length);
  // An open wire may be overrun by the resolution of the factory; the clamp below then puts the
  // point on its end.
  if (at < -factory->GetResolution() || at > run.length + factory->GetResolution())
    throw VEXError("The wire ends before that length");
  VEXCartesianPoint* point = factory->CreatePoint(PointAt(run, std::clamp(at, 0.0, run.length)));
  VEXBody* body = factory->CreateBody();
  body->AddVertex(point);
  factory->Remove(point);
  SetResult(body);
}
