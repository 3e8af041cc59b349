/*
 * Joins the edges of a wire into one way and answers, for a ratio from 0 to 1, with the point or
 * the departure there. Find turns the ratio into a part and a parameter of its edge, and both
 * answers rest on it. LeaveSupport must come before Leave, and before LeaveTowards for that to
 * have an effect.
 */
#include "VEXBorderWay.h"

#include <TColStd_Array1OfReal.hxx>

#include <algorithm>

#include "VEXKernel.h"
#include "VEXMassProperties1D.h"
#include "VEXWirePath.h"

VEXBorderWay::VEXBorderWay(const VEXDomain* wire, bool byLength, bool isTurned) : _byLength(byLength) {
  const VEXWirePath path(wire);
  for (std::size_t i = 0; i < path.GetSteps().size(); ++i) {
    const VEXEdge_var& edge = path.GetSteps()[i].edge;
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
    const bool rises = path.IsRising(static_cast<int>(i)) != isTurned;
    // Here low is where the way enters the edge, even if it is the larger parameter. The last
    // length is the edge's own for now.
    _parts.push_back({edge, rises ? low : high, rises ? high : low, 0, edge->GetLength(), {}});
  }
  if (isTurned)
    std::reverse(_parts.begin(), _parts.end());
  // Lengths become places only after the reversal: edges of 2 and 3 lie at 0 to 2 and 2 to 5,
  // turned at 0 to 3 and 3 to 5.
  for (Part& part : _parts) {
    part.from = _length;
    part.to = _length += part.to;
  }
  if (!(_length > 0))
    throw VEXError("A border needs a length");
}

void VEXBorderWay::LeaveSupport(const VEXBody* support) {
  for (Part& part : _parts)
    part.departures.emplace(part.edge, support);
}

void VEXBorderWay::LeaveTowards(const VEXBorderWay& other) {
  for (Part& part : _parts)
    if (part.departures && !part.departures->HasFaceOnOneSide()) {
      // Both ways are asked at the same ratio, so they have to run in the same sense.
      const double middle = (part.from + part.to) / 2 / _length;
      const VEXDeparture there = Leave(middle);
      if (there.away * (other.GetPoint(middle) - there.from) < 0)
        part.departures->Turn();
    }
}

const VEXBorderWay::Part& VEXBorderWay::Find(double ratio, double& t) const {
  const double length = std::clamp(ratio, 0.0, 1.0) * _length;
  // A joint belongs to the part before it: with lengths 2 and 3, ratio 0.4 is the end of the
  // first. The last part is not tested, so it takes whatever rounding leaves over.
  const auto part = std::find_if(_parts.begin(), std::prev(_parts.end()), [length](const Part& one) { return length <= one.to; });
  const double gone = length - part->from, whole = part->to - part->from;
  t = part->low + gone / whole * (part->high - part->low);
  // The even share is exact at both ends, so only places between them need the search by length,
  // which runs backwards where the parameter falls.
  if (_byLength && gone > 0 && gone < whole)
    t = VEXMassProperties1D(part->edge->GetCurve(), nullptr)
            .GetParamFromLength({part->low, 0, 0}, part->high > part->low ? gone : -gone)
            .GetParam();
  return *part;
}

VEXMathPoint VEXBorderWay::GetPoint(double ratio) const {
  double t;
  const Part& part = Find(ratio, t);
  return part.edge->GetCurve()->EvalPoint({t, 0, 0});
}

VEXDeparture VEXBorderWay::Leave(double ratio) const {
  double t;
  const Part& part = Find(ratio, t);
  return part.departures->At(t);
}

std::vector<VEXFitBreak> VEXBorderWay::GetBreaks() const {
  std::vector<VEXFitBreak> breaks;
  for (const Part& part : _parts) {
    const Handle(Adaptor3d_Curve) curve = VEXAdaptor(part.edge->GetCurve());
    const VEXMassProperties1D mass(part.edge->GetCurve(), nullptr);
    // A jump in the first or second derivative gives 0, one in the third gives 1. The same place
    // can turn up for several of these.
    for (const auto& [shape, continuity] : {std::pair(GeomAbs_C1, 0), {GeomAbs_C2, 1}, {GeomAbs_C3, 2}}) {
      TColStd_Array1OfReal bounds(1, curve->NbIntervals(shape) + 1);
      curve->Intervals(bounds, shape);
      // The ends of the edge are left out, as the joints are added separately.
      for (const double t : bounds)
        if (t > std::min(part.low, part.high) && t < std::max(part.low, part.high)) {
          const double gone = _byLength ? std::abs(mass.GetLengthFromParams({part.low, 0, 0}, {t, 0, 0}))
                                        : (t - part.low) / (part.high - part.low) * (part.to - part.from);
          breaks.push_back({(part.from + gone) / _length, std::max(0, continuity - 1)}); // directions run one less
        }
    }
    breaks.push_back({part.from / _length, 0});
  }
  breaks.push_back({1, 0});
  return breaks;
}
