/*
 * Keeps several curves, each with a part and a sense, and lets them act as one curve whose
 * parameters are those of the first member. SetCurves builds the members and must come before
 * evaluation. Parameters pass between members through Correspond, which tries proportion first and
 * searches by point when that misses. A part may run over the end of a closed curve: inside this
 * class its parameters then go on rising, and OnCurve and InPart translate at the border to the
 * member. The iterator at the end gathers members through GetNext and filters them.
 */
#include "VEXEdgeCurve.h"

#include <algorithm>

#include "VEXKernel.h"
#include "VEXSearch.h"

struct VEXEdgeCurve::Member {
  VEXCurve_var curve;
  double low, high;
  short orientation;
  double end = 0, turn = 0; // of a closed curve on which the part runs on over the end

  // With a curve over 0 to 10 and a part from 8 to 13, end and turn are both 10: 12 in the part is
  // 2 on the curve, and InPart takes 2 back to 12. The end itself, 10, stays 10.
  double OnCurve(double t) const { return turn > 0 && t > end ? t - turn : t; }
  double InPart(double t) const { return turn > 0 && t < low ? t + turn : t; }
  void FindTurn();
  double GetRoundingError() const;
  double Find(const VEXMathPoint&, double start) const;
};

/// Limits beyond the end of a closed curve that is not periodic begin it anew. So they do on a line round a surface,
/// unless that is periodic: there it runs on over the seam.
void VEXEdgeCurve::Member::FindTurn() {
  const auto* line = dynamic_cast<const VEXPLine*>(static_cast<VEXCurve*>(curve));
  VEXCrvLimits whole;
  line ? curve->GetLimits(whole) : curve->GetMaxLimits(whole);
  const double first = whole.GetLow().GetParam(), last = whole.GetHigh().GetParam();
  // The margin keeps a high limit that passes the end by rounding alone from counting as a turn.
  // On a range of 0 to 10 it is 1e-8.
  if (curve->IsPeriodic() || high <= last + 1e-9 * (last - first))
    return;
  if (line) {
    const Handle(Geom_Surface) surface = VEXKernelSurface(line->GetSurface());
    // A line whose ends lie apart is not closed, so turn stays 0 and its parameters are left as
    // they are.
    const double gap = line->EvalPoint(whole.GetLow()).DistanceTo(line->EvalPoint(whole.GetHigh()));
    if (surface->IsUPeriodic() || surface->IsVPeriodic() || gap > 1e-4)
      return;
  }
  end = last;
  turn = last - first;
}

/// Parameters are put on knots that lie right beside them: no small step where the part is short.
double VEXEdgeCurve::Member::GetRoundingError() const {
  const VEXKnotVector* knots = curve->GetKnotVector();
  const double whole = knots ? knots->GetKnots().back() - knots->GetKnots().front() : 0;
  // With knots over 1000 and a part of 0.5 this gives 1e-6; the part alone would give 5e-10.
  return 1e-9 * std::max(whole, high - low);
}

/// The place that is nearest to a point, at best beside a start.
double VEXEdgeCurve::Member::Find(const VEXMathPoint& point, double start) const {
  const VEXNearestOnCurve& search = VEXSearch(curve);
  std::vector<VEXNearestOnCurve::Range> parts = {{low, high}};
  // The part is cut at the end of the curve, as the search works in the curve's own parameters: 8
  // to 13 on a curve over 0 to 10 becomes 8 to 10 and 0 to 3.
  if (turn > 0)
    parts = {{low, end}, {end - turn, high - turn}};
  VEXNearestOnCurve::Answer best;
  const auto take = [&](const VEXNearestOnCurve::Answer& answer) {
    // A later answer must be nearer by more than 1e-6 to win. The searches from the start come
    // first, so where a curve passes equally near twice, the place beside the start is kept.
    if (best.distance < 0 || answer.distance < best.distance - 1e-6)
      best = answer;
  };
  for (const VEXNearestOnCurve::Range& part : parts)
    take(search.FindFrom(point, OnCurve(start), &part));
  for (const VEXNearestOnCurve::Range& part : parts)
    take(search.Find(point, &part));
  return InPart(best.parameter);
}

VEXEdgeCurve::VEXEdgeCurve() = default;
// Defined here because the unique_ptr members need the complete Member type to delete it.
VEXEdgeCurve::~VEXEdgeCurve() = default;

const VEXEdgeCurve::Member* VEXEdgeCurve::Find(const VEXCurve* curve) const {
  for (const auto& member : _members)
    if (member->curve == curve)
      return member.get();
  return nullptr;
}

void VEXEdgeCurve::SetCurves(const VEXListPtrVEXCurve& curves, const VEXCrvLimits* limits,
                             const VEXRawCollint& orientations) {
  std::vector<std::unique_ptr<Member>> members;
  for (int i = 1; i <= curves.Size(); ++i) {
    // Locate gives the first position of a curve, so a repeated one is skipped along with its
    // limits and orientation. The lists and orientations count from 1, the limits array from 0.
    if (curves.Locate(curves[i]) != i) // a curve is a member once
      continue;
    auto member = std::make_unique<Member>();
    member->curve = curves[i];
    VEXCrvLimits present;
    if (limits)
      present = limits[i - 1];
    else
      curves[i]->GetLimits(present);
    present.GetExtremities(member->low, member->high);
    if (member->low > member->high)
      std::swap(member->low, member->high);
    member->orientation = orientations[i] < 0 ? -1 : 1;
    // This needs the limits in order, since it compares high with the end of the curve.
    member->FindTurn();
    members.push_back(std::move(member));
  }
  // Thrown before _members is touched, so a failed call leaves the former curves in place.
  if (members.empty())
    throw VEXError("An edge curve needs a curve");
  // The new curves gain their use before the old ones lose theirs, so a curve in both sets is not
  // without a use in between. After the swap, members holds the old set. Outside a container no
  // uses are counted; Enter adds them later.
  if (GetContainer())
    for (const auto& member : members)
      member->curve->AddUse();
  members.swap(_members);
  if (GetContainer())
    for (const auto& member : members)
      member->curve->RemoveUse();
  _part = {_members[0]->low, _members[0]->high};
  Change();
}

VEXCurve* VEXEdgeCurve::GetNext(const VEXCurve* after) const {
  std::size_t i = 0;
  if (after)
    while (i < _members.size() && _members[i++]->curve != after)
      ;
  return i < _members.size() ? static_cast<VEXCurve*>(_members[i]->curve) : nullptr;
}

VEXPCurve* VEXEdgeCurve::GetCurveOn(const VEXSurface* surface) const {
  for (const auto& member : _members)
    if (auto* on = dynamic_cast<VEXPCurve*>(static_cast<VEXCurve*>(member->curve)); on && on->GetSurface() == surface)
      return on;
  return nullptr;
}

short VEXEdgeCurve::GetRelativeOrientation(const VEXCurve* curve) const {
  const Member* member = Find(curve);
  return member ? static_cast<short>(member->orientation * _members[0]->orientation) : short(0);
}

void VEXEdgeCurve::GetMemberLimits(const VEXCurve* curve, VEXCrvLimits& limits) const {
  if (const Member* member = Find(curve))
    limits = VEXCrvLimits(curve->CreateParam(member->low), curve->CreateParam(member->high));
}

double VEXEdgeCurve::Correspond(const Member& from, const Member& to, double t) const {
  if (&from == &to)
    return t;
  const bool sameSense = from.orientation == to.orientation;
  const double ratio = (t - from.low) / (from.high - from.low);
  // From a part 0 to 10 to a part 2 to 4, t = 2.5 has the ratio 0.25 and gives 2.5 in the same
  // sense, 3.5 in the opposite one.
  const double there = sameSense ? to.low + ratio * (to.high - to.low) : to.high - ratio * (to.high - to.low);
  // Ends correspond whatever the distance between them, so no search can move them inward. The
  // clamp takes off what a t just outside its part would add.
  if (const double near = from.GetRoundingError(); std::abs(t - from.low) <= near || std::abs(t - from.high) <= near)
    return std::clamp(there, to.low, to.high); // end to end
  const VEXMathPoint point = from.curve->EvalPoint({from.OnCurve(t), 0, 0});
  if (point.DistanceTo(to.curve->EvalPoint({to.OnCurve(there), 0, 0})) <= 1e-6)
    return there; // one parameter serves both
  return to.Find(point, there);
}

int VEXEdgeCurve::GetParamOn(const VEXCurve* curve, const VEXCrvParam& own, VEXCrvParam& on) const {
  const Member* member = Find(curve);
  if (member)
    on = curve->CreateParam(member->OnCurve(Correspond(*_members[0], *member, own.GetParam())));
  return member != nullptr;
}

int VEXEdgeCurve::GetParamFrom(const VEXCurve* curve, const VEXCrvParam& on, VEXCrvParam& own) const {
  const Member* member = Find(curve);
  // InPart comes first, as Correspond measures t from the low limit of the part. The result is not
  // turned back, because Evaluate does that for the edge curve's own parameters.
  if (member)
    own = CreateParam(Correspond(*member, *_members[0], member->InPart(on.GetParam())));
  return member != nullptr;
}

VEXCurve* VEXEdgeCurve::GetReferenceCurve() {
  return _members.empty() ? this : _members[0]->curve->GetReferenceCurve();
}

const VEXKnotVector* VEXEdgeCurve::GetKnotVector() const {
  return _members.empty() ? nullptr : _members[0]->curve->GetKnotVector();
}

std::uint64_t VEXEdgeCurve::GetChangeCount() const {
  std::uint64_t count = VEXCurve::GetChangeCount();
  for (const auto& member : _members)
    count = std::max(count, member->curve->GetChangeCount());
  return count;
}

void VEXEdgeCurve::GetWhole(double& low, double& high) const {
  const Member& reference = *_members.at(0);
  VEXCrvLimits whole;
  reference.curve->GetMaxLimits(whole);
  whole.GetExtremities(low, high);
  // The range must reach as far as the part does, or parameters past the end of the closed curve
  // would fall outside it.
  if (reference.turn > 0)
    high = reference.high;
}

bool VEXEdgeCurve::IsPeriodic() const { return _members.at(0)->curve->IsPeriodic(); }

void VEXEdgeCurve::Evaluate(double t, VEXCrvEvalCommand command, VEXCrvEvalResult& result) const {
  const Member& reference = *_members.at(0);
  reference.curve->Eval({reference.OnCurve(t), 0, 0}, command, result);
}

void VEXEdgeCurve::Enter() {
  for (const auto& member : _members)
    member->curve->AddUse();
}

void VEXEdgeCurve::Leave(int mode, VEXHDKJournalList* journal) {
  for (const auto& member : _members)
    member->curve->RemoveUse(mode, journal);
}

bool VEXEdgeCurveIterator::IsWanted(VEXCurve* curve) const {
  const auto* on = dynamic_cast<VEXPCurve*>(curve);
  // Once surfaces are named, a curve that is not a VEXPCurve is left out, since it has no surface
  // to compare.
  const bool carried = _surfaces.empty() || (on && std::count(_surfaces.begin(), _surfaces.end(), on->GetSurface()));
  return carried && curve->IsATypeOf(_target) && (_repetitions || !std::count(_found.begin(), _found.end(), curve));
}

void VEXEdgeCurveIterator::Collect(VEXEdgeCurve* curve) {
  for (VEXCurve* member = curve->GetNext(); member; member = curve->GetNext(member)) {
    // In a leaf scan an edge curve gives way to its members and is not listed itself, even if its
    // type is the wanted one.
    auto* further = dynamic_cast<VEXEdgeCurve*>(member);
    if (further && _leaves)
      Collect(further);
    else if (IsWanted(member))
      _found.push_back(member);
  }
}

VEXCurve* VEXEdgeCurveIterator::Next() {
  // The members are gathered once, at the first call. Later changes to the edge curve show only
  // after a Reset.
  if (!_searched && _curve)
    Collect(_curve);
  _searched = true;
  return _next < _found.size() ? _found[_next++] : nullptr;
}
