/*
 * Turns a chain of edges into one way with a ratio from 0 to 1, and tells for each ratio the
 * point, the derivative and how a surface may leave the border there. Each part covers a span of
 * the ratio, and Find leads from a ratio to a part and a parameter of its edge, on which the other
 * evaluations build. Ways can be cut, joined, turned to another start or paced so that two of them
 * run evenly together. Directions of leaving need LeaveSupport first; the corrections at the
 * joints are added after that and blended along each part.
 */
#include "VEXBorderWay.h"

#include <TColStd_Array1OfReal.hxx>

#include <algorithm>
#include <array>

#include "VEXBandedLeastSquares.h"
#include "VEXEdgeLengths.h"
#include "VEXEdgeParts.h"
#include "VEXEdgeSearch.h"
#include "VEXKernel.h"
#include "VEXWirePath.h"

VEXBorderWay::VEXBorderWay(const VEXDomain* wire, bool byLength, bool isTurned) : _byLength(byLength) {
  const VEXWirePath path(wire);
  for (std::size_t i = 0; i < path.GetSteps().size(); ++i) {
    const VEXEdge_var& edge = path.GetSteps()[i].edge;
    const auto [low, high] = VEXRangeOf(edge);
    const bool rises = path.IsRising(static_cast<int>(i)) != isTurned;
    // Low is where the way enters the edge and high where it leaves, so low is the greater one if
    // the edge is passed against its parameters.
    _parts.push_back({edge, rises ? low : high, rises ? high : low, edge->GetLength()});
    _length += _parts.back().length;
  }
  std::erase_if(_parts, [this](const Part& part) { return !(part.length > 1e-9 * _length); }); // tips are no way
  if (isTurned)
    std::reverse(_parts.begin(), _parts.end());
  // If no edge has a length, the step above has removed every part, and the code below could not
  // do without a first or last one.
  if (!(_length > 0))
    throw VEXError("A border needs a length");
  SpreadByLength();
}

// Lengths of 2, 3 and 5 give the spans 0 to 0.2, 0.2 to 0.5 and 0.5 to 1. The last end is set to 1
// outright, so that rounding leaves no gap there.
void VEXBorderWay::SpreadByLength() {
  double gone = 0;
  for (Part& part : _parts) {
    part.from = gone / _length;
    gone += part.length;
    part.to = &part == &_parts.back() ? 1 : gone / _length;
  }
}

namespace {

constexpr int paceTerms = 5;

/// By how much of the edge the parameter is ahead, where that much of its length is gone. None at both ends.
double AheadAt(const std::vector<double>& pace, double gone) {
  // A polynomial evaluated from its highest term down, then multiplied by a factor that is 0 at
  // both ends. An empty pace therefore gives 0 everywhere.
  double sum = 0;
  for (std::size_t k = pace.size(); k-- > 0;)
    sum = sum * gone + pace[k];
  return sum * gone * (1 - gone);
}

/// How much of an edge is gone after each hundredth of its parameters.
using RoughLengths = std::array<double, 101>;
constexpr double slowest = 0.002; // of an edge in such a hundredth: a fifth of its mean speed

RoughLengths MeasureRoughly(const VEXEdge* edge, double low, double high) {
  RoughLengths lengths = {};
  VEXMathPoint before = edge->GetCurve()->EvalPoint({low, 0, 0});
  for (std::size_t i = 1; i <= 100; ++i) {
    const VEXMathPoint next = edge->GetCurve()->EvalPoint({low + (high - low) * double(i) / 100, 0, 0});
    lengths[i] = lengths[i - 1] + before.DistanceTo(next);
    before = next;
  }
  // The last entry is divided last, so the divisor holds until then. An edge without length gives
  // values that are not numbers, and the negated comparisons further down are written to refuse
  // those.
  for (double& length : lengths)
    length /= lengths.back();
  return lengths;
}

bool RunsByLength(const RoughLengths& lengths) {
  for (std::size_t i = 0; i <= 100; ++i)
    if (!(std::abs(lengths[i] - double(i) / 100) <= 1e-4))
      return false;
  return true;
}

/// For an edge that is passed together with a leader, which runs evenly in its parameter, or only a share of that. None
/// where it is too uneven for it.
std::vector<double> FindPace(const RoughLengths& own, const RoughLengths& leader, double share = 1) {
  // For each hundredth of its own parameters, the edge looks up where the leader has passed the
  // same share of length. The lead is fitted to the differences by least squares. If half the
  // length is gone at parameter 0.3 and the leader is even, the lead at 0.5 is -0.2.
  VEXBandedLeastSquares system(paceTerms, paceTerms, 1);
  for (std::size_t i = 1, next = 1; i < 100; ++i) {
    // Both tables rise, so the search goes on from where it stopped.
    while (next < 100 && leader[next] < own[i])
      ++next;
    const double gone = (double(next) - (leader[next] - own[i]) / (leader[next] - leader[next - 1])) / 100;
    std::vector<double> row;
    // These are the terms that AheadAt sums up, in the same order.
    for (double term = gone * (1 - gone); row.size() < paceTerms; term *= gone)
      row.push_back(term);
    system.Add(0, std::move(row), {double(i) / 100 - gone});
  }
  std::vector<double> pace = system.Solve();
  for (double& term : pace)
    term *= share;
  double last = 0;
  for (int i = 1; i <= 100; ++i) {
    // The parameter has to advance by at least 0.002 in each hundredth. Otherwise the way would
    // nearly stand still or turn back, and GoneAt could not invert it.
    const double now = double(i) / 100 + AheadAt(pace, double(i) / 100);
    if (now - last < slowest)
      return {};
    last = now;
  }
  return pace;
}

} // namespace

// Paces each edge towards even length; a share of 0.5 goes half of the way there. If false comes
// back, the parts that could be paced have their new pace nevertheless.
bool VEXBorderWay::RoundLengths(double share) {
  RoughLengths even;
  for (std::size_t i = 0; i <= 100; ++i)
    even[i] = double(i) / 100;
  for (Part& part : _parts)
    part.pace = FindPace(MeasureRoughly(part.edge, part.low, part.high), even, share);
  return std::none_of(_parts.begin(), _parts.end(), [](const Part& part) { return part.pace.empty(); });
}

// The leader keeps to its parameters and this way is paced to match its progress in length. False
// means that the leader runs evenly already or that the two do not fit. All work is done on
// copies, so both ways are then unchanged.
bool VEXBorderWay::FollowLengths(VEXBorderWay& leader) {
  if (std::all_of(leader._parts.begin(), leader._parts.end(),
                  [](const Part& part) { return RunsByLength(MeasureRoughly(part.edge, part.low, part.high)); }))
    return false;
  // Each copy is cut at the joints of the other, so that parts of equal index cover the same span
  // and can be compared.
  VEXBorderWay follower = *this, even = leader;
  follower.CutAt(leader.GetJoints());
  even.CutAt(GetJoints());
  if (follower._parts.size() != even._parts.size())
    return false;
  for (std::size_t i = 0; i < even._parts.size(); ++i) {
    Part& own = follower._parts[i];
    const Part& other = even._parts[i];
    const RoughLengths lengths = MeasureRoughly(other.edge, other.low, other.high);
    const auto rests = [](double before, double after) { return !(after - before >= slowest); };
    if (std::adjacent_find(lengths.begin(), lengths.end(), rests) != lengths.end()) // the surface would, too
      return false;
    own.pace = FindPace(MeasureRoughly(own.edge, own.low, own.high), lengths);
    // An edge at rest may yield terms that are not numbers, and these pass the comparison in
    // FindPace, so they are caught here.
    if (own.pace.empty() || !std::isfinite(own.pace[0])) // an edge may rest, or have no length
      return false;
  }
  // The leader must now run by its parameter, as the pace of the follower was found against that.
  even._byLength = false;
  *this = follower;
  leader = even;
  return true;
}

void VEXBorderWay::CutAt(const std::vector<double>& joints) {
  for (const double joint : joints) {
    const Place place = Find(joint);
    // The limit of 1e-6 applies to the whole way. A part from 0.2 to 0.5 covers 0.3 of it, so its
    // own share must be 1e-6 / 0.3 away from its ends.
    const double least = 1e-6 / (place.part.to - place.part.from);
    if (place.ratio < least || place.ratio > 1 - least)
      continue;
    // Find gives a reference into the vector, from which the index follows. That reference is not
    // to be used after the insertion, which may move the parts.
    const auto before = _parts.begin() + (&place.part - _parts.data());
    Part after = *before;
    before->high = after.low = place.t;
    before->to = after.from = joint;
    before->length *= place.ratio;
    after.length -= before->length;
    _parts.insert(before + 1, after);
  }
}

void VEXBorderWay::Append(const VEXBorderWay& next) {
  // With lengths 6 and 4 this way shrinks to 0 to 0.6, and a place at 0.5 of the next one moves to
  // 0.8.
  const double share = _length / (_length + next._length);
  for (Part& part : _parts)
    part.from *= share, part.to *= share;
  for (Part part : next._parts) {
    part.from = share + (1 - share) * part.from;
    part.to = share + (1 - share) * part.to;
    _parts.push_back(part);
  }
  _parts.back().to = 1;
  _length += next._length;
}

// Corners

namespace {

/// Of an edge at one of its parameters, in the sense of its way.
VEXMathVector TangentOf(const VEXEdge* edge, double t, double low, double high) {
  // A derivative of 0 stays 0 instead of being divided by its length.
  VEXMathVector along = edge->GetCurve()->EvalFirstDeriv({t, 0, 0});
  if (along.Norm() > 0)
    along.Normalize();
  return high > low ? along : -along;
}

} // namespace

bool VEXBorderWay::IsCorner(std::size_t before) const {
  // The joint after the last part is the one to the first, as on a closed way. The limit of 0.985
  // is the cosine of about 10 degrees, and a tangent of length 0 counts as a corner.
  const Part &one = _parts[before], &next = _parts[(before + 1) % _parts.size()];
  return TangentOf(one.edge, one.high, one.low, one.high) * TangentOf(next.edge, next.low, next.low, next.high) < 0.985;
}

bool VEXBorderWay::IsClosed() const { return GetPoint(0).DistanceTo(GetPoint(1)) <= 1e-6; }

/// Next to a corner it begins in that.
void VEXBorderWay::BeginAt(const VEXMathPoint& point) {
  std::size_t nearest = 0;
  double least = -1, t = 0;
  for (std::size_t i = 0; i < _parts.size(); ++i)
    if (const auto foot = VEXSearch(_parts[i].edge).Find(point); least < 0 || foot.distance < least)
      nearest = i, least = foot.distance, t = foot.parameter;
  Part before = _parts[nearest], after = before;
  const VEXMeasuredCurve& along = VEXLengthsAlong(before.edge);
  // Gone and left are the lengths of the nearest part before and after the foot of the point.
  const double gone = std::abs(along.GetLengthTo(t) - along.GetLengthTo(before.low)), left = before.length - gone;
  const auto isNear = [&](double distance, std::size_t joint) {
    // On a way of length 100 the start moves to a corner up to 2 away, but to a smooth joint only
    // within 0.0001.
    return distance <= _length * (IsCorner(joint) ? 0.02 : 1e-6);
  };
  const auto at = _parts.begin() + static_cast<std::ptrdiff_t>(nearest);
  // Near its own beginning the part becomes the first, and near its end the following one does.
  // Moving parts to the back like this presumes a closed way.
  if (isNear(gone, (nearest + _parts.size() - 1) % _parts.size())) {
    std::rotate(_parts.begin(), at, _parts.end());
  } else if (isNear(left, nearest)) {
    std::rotate(_parts.begin(), at + 1, _parts.end());
  } else {
    // Inside a part, the piece behind the foot opens the way and the piece before it closes it.
    // The rotation comes first, because appending may make the iterator invalid.
    before.high = after.low = t;
    before.length = gone, after.length = left;
    *at = after;
    std::rotate(_parts.begin(), at, _parts.end());
    _parts.push_back(before);
  }
  SpreadByLength();
}

std::vector<double> VEXBorderWay::GetJoints() const {
  std::vector<double> joints;
  for (std::size_t i = 0; i + 1 < _parts.size(); ++i)
    joints.push_back(_parts[i].to);
  return joints;
}

// The ends are left out, so a corner where a closed way begins is not listed.
std::vector<double> VEXBorderWay::GetCorners() const {
  std::vector<double> corners;
  for (std::size_t i = 0; i + 1 < _parts.size(); ++i)
    if (IsCorner(i))
      corners.push_back(_parts[i].to);
  return corners;
}

void VEXBorderWay::PutCorners(const std::vector<double>& at) {
  std::vector<double> was = GetCorners(), now = at;
  was.insert(was.begin(), 0), was.push_back(1);
  now.insert(now.begin(), 0), now.push_back(1);
  const auto put = [&](double ratio) {
    const auto next = std::lower_bound(was.begin() + 1, was.end() - 1, ratio) - was.begin();
    const auto i = static_cast<std::size_t>(next);
    // A corner takes its new ratio as given, without rounding, so the parts on both sides of it
    // still meet exactly.
    return ratio == was[i] ? now[i] : now[i - 1] + (ratio - was[i - 1]) / (was[i] - was[i - 1]) * (now[i] - now[i - 1]);
  };
  for (Part& part : _parts)
    part.from = put(part.from), part.to = put(part.to);
}

// How it is left

void VEXBorderWay::LeaveSupport(const VEXBody* support) {
  for (Part& part : _parts)
    part.departures.emplace(part.edge, support);
}

void VEXBorderWay::LeaveTowards(const std::function<VEXMathPoint(double ratio)>& target) {
  for (Part& part : _parts)
    if (part.departures && !part.departures->HasFaceOnOneSide()) {
      // Where a face lies on one side the direction is settled. Elsewhere either side is possible,
      // and the middle of the part decides which one faces the target.
      const double middle = (part.from + part.to) / 2;
      const VEXDeparture there = Leave(middle);
      if (there.away * (target(middle) - there.from) < 0)
        part.departures->Turn();
    }
}

namespace {

/// How far a departure has to turn in its tangent plane.
double AngleTo(const VEXDeparture& leave, const VEXMathVector& direction) {
  // The part of the direction along the normal drops out, as both axes lie in the tangent plane.
  return std::atan2(direction * (leave.normal ^ leave.away), direction * leave.away);
}

constexpr double steepest = 1.4; // a line that leaves at a smaller angle to its border would run along it

} // namespace

void VEXBorderWay::Meet(Part& before, Part& after) {
  // Both departures are taken at the same joint, once as the end of one part and once as the start
  // of the next.
  const VEXDeparture one = before.departures->At(before.high), other = after.departures->At(after.low);
  const VEXMathVector both = one.away + other.away, common = one.normal ^ other.normal;
  VEXMathVector direction = both;
  // That line belongs to both planes, so one direction can be tangent to both sides. Of its two
  // senses the one nearer to the sum is taken. Nearly parallel planes give no reliable line, and
  // the sum serves instead.
  if (common.Norm() > 0.01) // two tangent planes meet in a line
    direction = common * both < 0 ? -common : common;
  if (std::abs(AngleTo(one, direction)) > steepest || std::abs(AngleTo(other, direction)) > steepest)
    direction = both;
  before.bends[1].turn = AngleTo(one, direction);
  after.bends[0].turn = AngleTo(other, direction);
  // Taken again after the turn, since the curvature depends on the direction.
  const VEXDeparture left = before.departures->At(before.high, before.bends[1].turn),
                     right = after.departures->At(after.low, after.bends[0].turn);
  // The two sides agree on the mean of their curvature vectors, and each notes what it lacks. With
  // equal normals and curvatures 2 and 4, the corrections are +1 and -1.
  const VEXMathVector bend = (left.normal * left.curvature + right.normal * right.curvature) / 2;
  before.bends[1].curvature = bend * left.normal - left.curvature;
  after.bends[0].curvature = bend * right.normal - right.curvature;
}

void VEXBorderWay::MeetAtJoints(const bool followSides[2]) {
  for (std::size_t i = 0; i + 1 < _parts.size(); ++i)
    Meet(_parts[i], _parts[i + 1]);
  for (const int end : {0, 1}) {
    Part& part = end == 0 ? _parts.front() : _parts.back();
    const double t = end == 0 ? part.low : part.high;
    if (!followSides[end])
      continue;
    // The outer ends have no neighbour, so they may follow the side found there instead. A side
    // too close to the border is ignored, and the end stays unturned.
    if (const auto side = part.departures->FindSide(t))
      if (const double turn = AngleTo(part.departures->At(t), *side); std::abs(turn) < steepest)
        part.bends[end].turn = turn;
  }
}

// Evaluation

VEXBorderWay::Place VEXBorderWay::Find(double ratio) const {
  ratio = std::clamp(ratio, 0.0, 1.0);
  // A ratio right at a joint belongs to the part before it. The last part is the fallback and is
  // not tested.
  const auto part =
      std::find_if(_parts.begin(), std::prev(_parts.end()), [ratio](const Part& one) { return ratio <= one.to; });
  const double gone = std::clamp((ratio - part->from) / (part->to - part->from), 0.0, 1.0);
  // At the end the parameter is high itself, not a rounded sum, so neighbouring parts meet in the
  // same point.
  double t = gone == 1 ? part->high : part->low + gone * (part->high - part->low);
  // A pace takes precedence over running by length.
  if (!part->pace.empty())
    t += AheadAt(part->pace, gone) * (part->high - part->low);
  else if (_byLength && gone > 0 && gone < 1) {
    const VEXMeasuredCurve& along = VEXLengthsAlong(part->edge);
    // On an edge passed backwards the length measured along its curve decreases, hence the minus.
    t = along.GetParam(along.GetLengthTo(part->low) + (part->high > part->low ? gone : -gone) * part->length);
  }
  return {*part, t, gone};
}

VEXMathPoint VEXBorderWay::GetPoint(double ratio) const {
  const Place place = Find(ratio);
  return place.part.edge->GetCurve()->EvalPoint({place.t, 0, 0});
}

VEXMathVector VEXBorderWay::GetDerivative(double ratio) const {
  const auto& [part, t, gone] = Find(ratio);
  const double share = part.to - part.from;
  // By length the speed is constant: a part of length 3 that covers 0.3 of the ratio is passed at
  // speed 10.
  if (_byLength && part.pace.empty())
    return TangentOf(part.edge, t, part.low, part.high) * (part.length / share);
  constexpr double step = 1e-5;
  // The slope of the lead is taken by central difference. Without a pace it is 0 and the speed
  // stays 1.
  const double speed = 1 + (AheadAt(part.pace, gone + step) - AheadAt(part.pace, gone - step)) / (2 * step);
  return part.edge->GetCurve()->EvalFirstDeriv({t, 0, 0}) * (speed * (part.high - part.low) / share);
}

VEXDeparture VEXBorderWay::Leave(double ratio) const {
  const auto& [part, t, gone] = Find(ratio);
  // The turn changes linearly along the part: from 0.2 to 0.4, it is 0.25 after a quarter. A
  // curvature correction has fallen to 1/256 in the middle.
  const Bend &start = part.bends[0], &end = part.bends[1];
  VEXDeparture leave = part.departures->At(t, start.turn + gone * (end.turn - start.turn));
  // Curvatures that differ at a joint meet half way, and soon are what they were.
  leave.curvature += start.curvature * std::pow(1 - gone, 8) + end.curvature * std::pow(gone, 8);
  return leave;
}

/// What of an edge is gone at one of its parameters.
double VEXBorderWay::GoneAt(const Part& part, double t) const {
  // The inverse of Find within one part. The share is positive on falling parts too, as both
  // differences change their sign.
  const double wanted = (t - part.low) / (part.high - part.low);
  if (_byLength && part.pace.empty()) {
    const VEXMeasuredCurve& along = VEXLengthsAlong(part.edge);
    return std::abs(along.GetLengthTo(t) - along.GetLengthTo(part.low)) / part.length;
  }
  double low = 0, high = 1;
  // Halving is sound because FindPace admits no pace on which the parameter falls back from one
  // hundredth to the next.
  while (high - low > 1e-13) {
    const double middle = (low + high) / 2;
    (middle + AheadAt(part.pace, middle) < wanted ? low : high) = middle;
  }
  return (low + high) / 2;
}

std::vector<VEXFitBreak> VEXBorderWay::GetBreaks() const {
  std::vector<VEXFitBreak> breaks;
  for (const Part& part : _parts) {
    const Handle(Adaptor3d_Curve) curve = VEXAdaptor(part.edge->GetCurve());
    // A bound of the C2 pieces has continuity 1 as a point but 0 as a direction, and it is the
    // direction that the blend uses. The list is neither sorted nor free of repeats; FitLines
    // passes it through VEXSortBreaks.
    for (const auto& [shape, continuity] : {std::pair(GeomAbs_C1, 0), {GeomAbs_C2, 1}, {GeomAbs_C3, 2}}) {
      TColStd_Array1OfReal bounds(1, curve->NbIntervals(shape) + 1);
      curve->Intervals(bounds, shape);
      for (const double t : bounds)
        if (t > std::min(part.low, part.high) && t < std::max(part.low, part.high)) // directions run one less
          breaks.push_back({part.from + GoneAt(part, t) * (part.to - part.from), std::max(0, continuity - 1)});
    }
    breaks.push_back({part.from, 0});
  }
  breaks.push_back({1, 0});
  return breaks;
}

// The range is that of the first part even if null is returned, and from is greater than to where
// the edge is passed backwards.
const VEXEdge* VEXBorderWay::GetOnlyEdge(double& from, double& to) const {
  from = _parts.front().low;
  to = _parts.front().high;
  return _parts.size() == 1 ? static_cast<VEXEdge*>(_parts.front().edge) : nullptr;
}
