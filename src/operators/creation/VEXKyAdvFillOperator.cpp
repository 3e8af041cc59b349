/*
 * Builds a contour for a filling from edges picked one after the other. TransformToGeometry turns
 * an edge into the tested side, IsConnexeEdge cuts it against the last side and accepts it, and
 * IsLoopClosed joins the last side to the first and makes the wires. Accepting uses up the tested
 * side, so each further edge needs TransformToGeometry again. The contours before each step are
 * kept in _before, from which UpdateContour goes back by one.
 */
#include "VEXKyAdvFillOperator.h"

#include "VEXDistanceMin.h"
#include "VEXIntersection.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

// The factory must not be null, as its resolution is read here. A resolution of 0.001 gives a
// tolerance of 0.01.
VEXKyAdvFillOperator::VEXKyAdvFillOperator(VEXGeoFactory* factory)
    : _factory(factory), _tolerance(10 * factory->GetResolution()) {}

VEXKyAdvFillOperator::~VEXKyAdvFillOperator() = default;

bool VEXKyAdvFillOperator::Side::IsOnSurface() const {
  return dynamic_cast<const VEXPCurve*>(static_cast<VEXCurve*>(curve));
}

double VEXKyAdvFillOperator::Side::GetLength() const {
  return std::abs(VEXMassProperties1D(curve, nullptr).GetLengthFromParams(low, high));
}

// The edge under test

void VEXKyAdvFillOperator::TransformToGeometry(VEXEdge_var& edge, VEXBody_var& body, VEXMathPoint& pick) {
  if (!edge || !body || !edge->GetCurve() || IsFull())
    return;
  Side side;
  if (body->GetDimension() >= 2)
    side.support = body;
  side.curve = GetFirstCurve(edge);
  if (side.support && GetNumberOfSupports(edge) >= 2) { // the curve on the face of this body
    int count = 0;
    const std::unique_ptr<VEXFace*[]> faces(GetFaces(edge, body, count));
    if (count > 0)
      side.curve = GetRefCurve(edge, faces[0]->GetSurface());
  }
  // Until here a return leaves an earlier tested side in place; from here on a failure leaves
  // none.
  _tested.reset();
  VEXCurve* curve = side.curve;
  VEXCrvParam start, end;
  if (!curve || !GetLimitsOfEdge(edge, curve, start, end))
    return;
  // An edge may run against its curve, so the limits are sorted, while _testedPick keeps them in
  // the direction of the edge.
  side.low = std::min(start, end);
  side.high = std::max(start, end);
  _testedPick = {edge, body, start, end};
  // The middle of the side serves as the pick unless the foot of the picked point is found below.
  _pick.SetParam(0.5, side.low, side.high);
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXDistanceMinPtCrv> foot(VEXCreateDistanceMin(_factory, pick, side.curve, 1));
    foot->SetLimits(side.GetLimits());
    foot->Run();
    _pick = foot->GetParam();
  });
  _tested = std::move(side);
}

/// Where two sides are nearest to each other; nothing when that can't be told. The gap is kept.
std::optional<VEXKyAdvFillOperator::Joint> VEXKyAdvFillOperator::FindNearest(const Side& first, const Side& second) {
  std::optional<Joint> joint;
  VEXXHContext::Run([&] {
    const VEXKyTopologicalContext context;
    const std::unique_ptr<VEXDistanceMinCrvCrv> distance(
        VEXCreateDistanceMin(_factory, context.GetSoftwareConfiguration(), first.curve, first.GetLimits(), second.curve,
                             second.GetLimits(), 1));
    distance->Run();
    const VEXMathPoint one = distance->GetMathPoint(1), other = distance->GetMathPoint(2);
    _gapPoint = one + (other - one) / 2;
    // A gap up to the resolution counts as closed.
    _gap = distance->GetDistance() > _factory->GetResolution() ? distance->GetDistance() : 0;
    joint = {distance->GetParam(1), distance->GetParam(2)};
  });
  return joint;
}

/// How often two sides meet, and where they do last. Where they leave a corner in one direction they touch for a while:
/// that is once, at the corner.
int VEXKyAdvFillOperator::CountMeetings(const Side& first, const Side& second, Joint& joint) const {
  const VEXKyTopologicalContext context;
  const std::unique_ptr<VEXIntersection> meeting(
      VEXCreateIntersection(_factory, context.GetSoftwareConfiguration(), first.curve, second.curve, 1));
  meeting->SetLimits(1, first.GetLimits());
  meeting->SetLimits(2, second.GetLimits());
  meeting->SetTolerance(_factory->GetResolution());
  meeting->Run();
  const auto fromEnd = [](const Side& side, const VEXCrvParam& at) {
    return std::min(side.curve->EvalPoint(at).DistanceTo(side.curve->EvalPoint(side.low)),
                    side.curve->EvalPoint(at).DistanceTo(side.curve->EvalPoint(side.high)));
  };
  // For sides of 50 and 200 this is 5: a point within 5 of the one before belongs to the same
  // meeting.
  const double near = std::min(first.GetLength(), second.GetLength()) / 10;
  int number = 0;
  VEXMathPoint last;
  double least = 0;
  for (int i = 1; i <= meeting->GetNumberOfPoints(); ++i) {
    Joint here;
    meeting->GetParam(i, 1, here.first);
    meeting->GetParam(i, 2, here.second);
    const VEXMathPoint point = meeting->GetMathPoint(i);
    const double distance = fromEnd(first, here.first) + fromEnd(second, here.second);
    // Compares with the point just before, not with the first of the meeting, so a long touch with
    // closely spaced points still counts once.
    const bool isNew = number == 0 || point.DistanceTo(last) > near;
    number += isNew;
    last = point;
    // A new meeting replaces the joint in any case. Within a meeting the point nearest to the ends
    // of both sides wins, which is the corner.
    if (isNew || distance < least)
      joint = here, least = distance;
  }
  return number;
}

bool VEXKyAdvFillOperator::AreAtSides(const Joint& joint, const Side& first, const Side& second) {
  constexpr double margin = 0.01;
  return first.GetLimits().IsContaining(joint.first, margin) && second.GetLimits().IsContaining(joint.second, margin);
}

// The contour

int VEXKyAdvFillOperator::IsConnexeEdge() {
  if (!_tested || IsFull())
    return 0;
  _isValid = true;
  _gap = 0;
  _gapPoint = {};
  // All changes go into a copy, so a refusal at any later step leaves _contour as it was.
  Contour next = _contour;
  next.last = _testedPick;
  if (next.sides.empty()) {
    next.first = _testedPick;
    next.sides.push_back(*_tested);
    next.start = _tested->low;
    // Provisional: which end stays open is settled when the second side cuts this one.
    next.freeEnd = _tested->high;
    next.pick = _pick;
    next.shortest = _tested->GetLength();
    Accept(std::move(next));
    return 1;
  }
  Joint joint;
  const int number = CountMeetings(next.sides.back(), *_tested, joint);
  if (number == 1) {
    if (!AreAtSides(joint, next.sides.back(), *_tested) || !Join(next, joint))
      return 0;
  } else if (number == 2 && next.sides.size() == 1) {
    // Only the first side can be refused for meeting twice. With more sides, two meetings go to
    // the nearest places instead, as do none or more than two.
    _isValid = false;
    return 0;
  } else {
    const std::optional<Joint> nearest = FindNearest(next.sides.back(), *_tested);
    // The last test has to follow Join, which updates the shortest length after cutting. With a
    // tolerance of 0.01 and a shortest side of 0.1, the limit is 0.005, so a gap of 0.008 is still
    // refused.
    if (!nearest || _gap > _tolerance || !Join(next, *nearest) || _gap > 0.05 * next.shortest)
      return 0;
  }
  Accept(std::move(next));
  return 1;
}

namespace {

/// Whether a side ends where both others have an end.
template <class Side> bool IsFork(const Side& side, const Side& next, const Side& third, double tolerance) {
  const auto ends = [](const Side& of) {
    return std::array{of.curve->EvalPoint(of.low), of.curve->EvalPoint(of.high)};
  };
  const auto touches = [&](const VEXMathPoint& point, const Side& other) {
    const auto both = ends(other);
    return std::any_of(both.begin(), both.end(),
                       [&](const VEXMathPoint& end) { return end.DistanceTo(point) <= tolerance; });
  };
  const auto own = ends(side);
  return std::any_of(own.begin(), own.end(),
                     [&](const VEXMathPoint& end) { return touches(end, next) && touches(end, third); });
}

} // namespace

/// Adds the tested side. Both are cut at the joint and keep the part that was picked.
bool VEXKyAdvFillOperator::Join(Contour& contour, const Joint& joint) {
  Side &previous = contour.sides.back(), added = *_tested;
  // The pick tells which part stays. For a side from 0 to 10 cut at 3, a pick at 7 keeps 3 to 10
  // and a pick at 2 keeps 0 to 3. If the first side loses its low end, the open start of the
  // contour moves to its high end.
  if (joint.first < contour.pick) {
    previous.low = joint.first;
    if (contour.sides.size() == 1)
      contour.start = previous.high;
  } else {
    previous.high = joint.first;
  }
  const bool isLowCut = joint.second < _pick;
  (isLowCut ? added.low : added.high) = joint.second;
  contour.freeEnd = isLowCut ? added.high : added.low;
  // Three sides from one corner form no chain. The gap is set to four times the tolerance, so it
  // reads as too wide although the sides touch.
  if (contour.sides.size() >= 2 && IsFork(contour.sides.end()[-2], previous, added, _tolerance)) {
    _gap = 4 * _tolerance;
    return false;
  }
  const double shortest = std::min(previous.GetLength(), added.GetLength());
  if (shortest <= _factory->GetResolution()) // nothing is left of it
    return false;
  contour.shortest = std::min(contour.shortest, shortest);
  contour.pick = _pick;
  // Comes last, as push_back may move the sides in memory and end the reference to the previous
  // one.
  contour.sides.push_back(std::move(added));
  return true;
}

void VEXKyAdvFillOperator::Accept(Contour next) {
  _before.push_back(std::exchange(_contour, std::move(next)));
  _tested.reset();
  _wires.reset();
  _isFilled = _isCentreKnown = false; // it was that of another contour
}

void VEXKyAdvFillOperator::UpdateContour() {
  if (_before.empty())
    return;
  _contour = std::move(_before.back());
  _before.pop_back();
  _wires.reset();
  _isFilled = _isCentreKnown = false;
  // Drops entries beyond the sides that are left; a shorter list is not filled up.
  _continuities.resize(std::min(_continuities.size(), _contour.sides.size()));
}

int VEXKyAdvFillOperator::IsLoopClosed() {
  if (_contour.sides.size() < 3)
    return 0;
  _gap = 0;
  _gapPoint = {};
  // Works on copies; the contour changes only once both sides are known to keep some length.
  Side first = _contour.sides.front(), last = _contour.sides.back();
  Joint joint;
  const int number = CountMeetings(first, last, joint);
  if (number > 1 || (number == 1 && !AreAtSides(joint, first, last)))
    return 0;
  if (number == 0) {
    const std::optional<Joint> nearest = FindNearest(first, last);
    // Besides the tolerance, the gap must stay below a fifth of the shortest side: 0.008 for one
    // of 0.04.
    if (!nearest || _gap > _tolerance || _gap >= _contour.shortest / 5)
      return 0;
    joint = *nearest;
  }
  // The open ends are found by exact comparison, which works because start and freeEnd are copies
  // of these very limits. Whoever changes a limit of the first or last side must change them too.
  VEXCrvParam& start = _contour.start == first.low ? first.low : first.high;
  VEXCrvParam& end = _contour.freeEnd == last.low ? last.low : last.high;
  start = joint.first;
  end = joint.second;
  if (std::min(first.GetLength(), last.GetLength()) <= _factory->GetResolution())
    return 0;
  _contour.start = joint.first;
  _contour.freeEnd = joint.second;
  _contour.sides.front() = first;
  _contour.sides.back() = last;
  MakeWires();
  return 1;
}

void VEXKyAdvFillOperator::MakeWires() {
  const VEXKyTopologicalContext context;
  _wires = std::make_shared<Wires>();
  for (const Side& side : _contour.sides) {
    VEXCurve* curve = side.curve;
    VEXCrvLimits limits = side.GetLimits();
    short orientation = 1;
    // Each side becomes a wire of its own, in the order of the contour. The wire is given the
    // addresses of locals, so it is run within the same pass of the loop.
    const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(_factory, context, 1, &curve, &limits, &orientation));
    wire->Run();
    _wires->push_back(context.Temporary(wire->GetResult()));
  }
}
